// The air strike of the Kings mode: it never comes.
#include "modes/kings/air_strike.h"

[[gnu::weak]] bool CKingsMode_AirStrikeManager::Fire(CCharacter* character, const LTVector& target, float aimingTime) {
    return false;
}
[[gnu::weak]] void CKingsMode_AirStrikeManager::ClearStrikes() {}
