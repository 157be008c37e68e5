/*
 * Holds the canyon's one rule object, names its map and script class, and gives 0 as its round
 * limit.
 */
#include "modes/ai3/canyon/rule.h"

#include "modes/mode_rules.h"

template <>
GameRule& RuleObject<CAI3DezivIdovur_GameRule>() {
    static CAI3DezivIdovur_GameRule rule;
    return rule;
}

CAI3DezivIdovur_GameRule::CAI3DezivIdovur_GameRule() {
    m_strMapName = "DezivIdovur";
    m_strScriptClass = "AI3DezivIdovur";
}

int CAI3DezivIdovur_GameRule::GetMaxRound() { return 0; }
