// Two teams with tech cards shoot each other.
#include "host/modes/tech_cards.h"

namespace host {

namespace {

const ModeFor<WithTechCards<ModePlay>> kSuperSoldiers({kGameTypeSuperSoldierTD});

}  // namespace

}  // namespace host
