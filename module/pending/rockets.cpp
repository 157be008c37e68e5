/*
 * Applies EMPTY_RULE to two rules based on GameRule; HasBonusRocket denies the bonus to any
 * character.
 */
#include "modes/arcade/rocket_round.h"
#include "pending/empty_rule.h"

EMPTY_RULE(SpecialRpgKnifeInfo, GameRule)
EMPTY_RULE(GhostMatch2, GameRule)

[[gnu::weak]] bool HasBonusRocket(const CCharacter* character) { return false; }
