/*
 * Applies EMPTY_RULE to GameRule_SheepMode, with GameRule as the second argument.
 */
#include "pending/empty_rule.h"

EMPTY_RULE(GameRule_SheepMode, GameRule)
