/*
 * Weak defaults: values set for a captain match are dropped, and the getters read 0.
 */
#include "modes/team/captain_match.h"

[[gnu::weak]] void SetCaptainMatchValues(CCharacter*, const std::array<std::int16_t, 4>&) {}
[[gnu::weak]] int GetCaptainState(const CCharacter*) { return 0; }
[[gnu::weak]] int GetBattlePoints(const CCharacter*) { return 0; }
