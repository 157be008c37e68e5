/*
 * Loads the odds of each mission from the scripts and rolls the boxes with them. Reset has to run
 * first, since AwardBoxes only reads the table that Reset fills. The results go into the
 * controllers of the players who pass CanEarn, in the slot of the reward; nothing of a draw is
 * kept here.
 */
#include "modes/tower_canyon/mission_clear_box.h"

#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/script_rows.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <cstdlib>

void CAI3MissionClearBoxSystem::Reset() {
    *this = {};
    // Without such a difficulty the odds stay zero: each grade draw then ends at 1.
    if (!HasDifficultyInGroupOf5()) return;
    const int difficulty = GetDifficultyInGroupOf5();
    for (int mission = 0; mission < kMissions; ++mission) {
        CallScriptFunction("GetDezivIdovurMissionClearBoxPercent", mission, difficulty);
        std::vector<std::string> row = ReadScriptRow("AI3_DezivIdovur_MissionClearBoxPercent");
        // A short row is filled up with zeros, so that the indices 0 to 3 exist.
        row.resize(4, "0");
        Odds& odds = m_Odds[mission];
        for (std::size_t grade = 0; grade < odds.m_anGrade.size(); ++grade)
            odds.m_anGrade[grade] = std::atoi(row[grade].c_str());
        odds.m_nChanceBox = std::atoi(row[3].c_str());
    }
}

/// The best grade comes first; 1 when none is drawn.
int CAI3MissionClearBoxSystem::Odds::DrawGrade() const {
    const double draw = GetRandomClosed() * 100;
    std::int64_t sum = 0;
    for (int grade = 3; grade >= 1; --grade) {
        const int percent = m_anGrade[grade - 1];
        // With 50, 30 and 20 percent for the grades 1 to 3, a draw of 45 fails at 20 and stops at
        // 20 + 30, grade 2. A grade of 0 percent is skipped, or a draw of 0 would pick it.
        if (percent > 0 && static_cast<double>(sum += percent) >= draw) return grade;
    }
    return 1;
}

void CAI3MissionClearBoxSystem::AwardBoxes(int mission, int reward, bool isSubMissionCleared) {
    if (mission < 1 || mission >= kMissions) return;
    const Odds& odds = m_Odds[mission];
    ForEachPerson<CAI3Base_PlayerController>(CanEarn, [&](CAI3Base_PlayerController& player) {
        // The bonus lowers the draw: with a chance of 20 and a bonus of 10, a draw of 25 counts as
        // 15 and wins.
        const double draw = GetRandomClosed() * 100 - player.m_anExtraChance[reward];
        if (isSubMissionCleared && odds.m_nChanceBox > draw) player.m_anChanceBox[reward] = 1;
        // The bonus is used up by now, so this has to follow the draw; the slot then holds 1 or 0
        // for the sub-mission.
        player.m_anExtraChance[reward] = isSubMissionCleared;
        player.m_anGradedBox[reward] = static_cast<std::uint8_t>(odds.DrawGrade());
    });
}
