/*
 * Weak defaults: no character has a big head and no team is in show time.
 */
#include "modes/arcade/big_head.h"
#include "pending/empty_rule.h"

EMPTY_RULE(GameRule_BigHead, GameRule)

[[gnu::weak]] bool IsTeamInShowTime(const CPlayerObj* player) { return false; }
// A factor of 1 leaves a multiplied speed unchanged.
[[gnu::weak]] float GetShowTimeSpeedFactor() { return 1; }
[[gnu::weak]] bool IsBigHead(const CCharacter* character) { return false; }
