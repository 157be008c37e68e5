/*
 * Repeats the weak, empty AddFlagObject also defined in racing.cpp; two weak definitions can link
 * together.
 */
#include "modes/arcade/racing_rule.h"

[[gnu::weak]] void CGameRuleAIRacing::AddFlagObject(AIFlagObject* flag) {}
