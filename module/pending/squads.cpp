/*
 * Declares the bot team match rule through EMPTY_RULE, with GameRule as the second argument.
 */
#include "pending/empty_rule.h"

EMPTY_RULE(BotMode::GameRule_BotMode_TeamMatch, GameRule)
