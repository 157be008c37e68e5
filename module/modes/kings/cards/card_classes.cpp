/*
 * Keeps a table with one maker for each kind, filled by MissionCardClass constructors; a kind
 * without a maker gets a plain CMissionCard.
 */
#include "modes/kings/cards/mission_card.h"

namespace {

// Constant initialization puts the table in place before any registering constructor runs.
constinit std::array<MissionCardClass::Maker, kMissionCardKinds> s_Makers{};

}  // namespace

MissionCardClass::MissionCardClass(MissionCardKind kind, Maker make) {
    s_Makers[static_cast<std::size_t>(kind)] = make;
}

std::unique_ptr<CMissionCard> CreateMissionCard(int kind) {
    if (kind < 0 || kind >= kMissionCardKinds) return nullptr;
    const MissionCardClass::Maker make = s_Makers[static_cast<std::size_t>(kind)];
    return make ? make() : std::make_unique<CMissionCard>();
}
