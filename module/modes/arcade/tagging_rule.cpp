/*
 * Creates the single tagging rule at its first use and returns it through `RuleObject`.
 */
#include "modes/arcade/tagging_rule.h"

#include "modes/mode_rules.h"

GameRule_TM2& GameRule_TM2::GetInstance() {
    static GameRule_TM2 rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_TM2>() {
    return GameRule_TM2::GetInstance();
}
