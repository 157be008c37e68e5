/*
 * Sets up two bot rules through EMPTY_RULE, both over GameRule.
 */
#include "pending/empty_rule.h"

EMPTY_RULE(GameRule_AIBotTeamDeathMatch, GameRule)
EMPTY_RULE(GameRule_AIBot_TDMix, GameRule)
