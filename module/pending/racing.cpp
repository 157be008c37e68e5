/*
 * Sets up CGameRuleAIRacing through EMPTY_RULE and gives the racing helpers weak bodies that
 * register nothing.
 */
#include "modes/arcade/racing.h"

#include "modes/aimode/ai_mode_rule_ex.h"
#include "modes/arcade/racing_rule.h"
#include "pending/empty_rule.h"

EMPTY_RULE(CGameRuleAIRacing, CGameRule_AIMode)

[[gnu::weak]] bool IsFirstCheckPointPass(HOBJECT volume) { return false; }
[[gnu::weak]] void RegisterTwister(HOBJECT twister) {}
[[gnu::weak]] void CGameRuleAIRacing::AddFlagObject(AIFlagObject* flag) {}
