/*
 * Holds the tower's one rule object, loads its respawn rows and map points after the shared ones,
 * and reads the round limit for the chosen difficulty from the scripts.
 */
#include "modes/ai3/tower/rule.h"

#include "modes/mode_rules.h"
#include "script/script_host.h"
#include "shell/room_info.h"

template <>
GameRule& RuleObject<CAI3RiveRariv_GameRule>() {
    static CAI3RiveRariv_GameRule rule;
    return rule;
}

CAI3RiveRariv_GameRule::CAI3RiveRariv_GameRule() { m_strMapName = "RiveRariv"; }

void CAI3RiveRariv_GameRule::LoadRespawnData() {
    CAI3Base_GameRule::LoadRespawnData();
    CallScriptFunction("RiveRariv_SetRespawnData", m_RespawnRows);
    ReadPointGroups("AI3RiveRariv_MaxMapPoint", "AI3RiveRariv_MapPoint");
}

int CAI3RiveRariv_GameRule::GetMaxRound() {
    constexpr const char* kDifficulties[] = {"EASY", "NORMAL", "HARD", "ASCETICISM", "NIGHTMARE"};
    const int difficulty = GetDifficultyInGroupOf5();
    int level = 0;
    // Difficulty 2 reads AI3_RIVERARIV_MAX_ROUND_HARD. A number outside 0 to 4 would reach past
    // the table, so it is kept out and the limit is 0.
    if (difficulty >= 0 && difficulty <= 4)
        ReadScriptValues({{std::string("AI3_RIVERARIV_MAX_ROUND_") + kDifficulties[difficulty], &level}});
    return level;
}

bool CAI3RiveRariv_GameRule::IsPastMaxRound() { return false; }
