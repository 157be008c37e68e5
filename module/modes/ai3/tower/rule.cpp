#include "modes/ai3/tower/rule.h"

#include "modes/mode_rules.h"
#include "script/script_host.h"

template <>
GameRule& RuleObject<CAI3RiveRariv_GameRule>() {
    static CAI3RiveRariv_GameRule rule;
    return rule;
}

CAI3RiveRariv_GameRule::CAI3RiveRariv_GameRule() { m_strMapName = "RiveRariv"; }

int CAI3RiveRariv_GameRule::GetMaxRound() { return 0; }
bool CAI3RiveRariv_GameRule::IsPastMaxRound() { return false; }
