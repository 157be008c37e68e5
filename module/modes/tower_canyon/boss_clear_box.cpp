/*
 * Reads a row of percentages per boss from the scripts and draws a box for each person who can
 * earn one. The first three bosses give a graded box, the others a chance box that needs the last
 * column.
 */
#include "modes/tower_canyon/boss_clear_box.h"

#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/script_rows.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cstdlib>

void CAI3BossClearBoxSystem::Reset() {
    *this = {};
    // Without such a difficulty the table stays at zero, so each draw gives -1: box 1 from a
    // graded boss, and no chance box.
    if (!HasDifficultyInGroupOf5()) return;
    const int difficulty = GetDifficultyInGroupOf5();
    for (int boss = 0; boss < kBosses; ++boss) {
        CallScriptFunction("GetRiveRarivBossClearBoxPercent", boss, difficulty);
        const std::vector<std::string> row = ReadScriptRow("AI3_RiveRariv_BossClearBoxPercent");
        // A short row leaves zeros and surplus cells are ignored.
        for (std::size_t i = 0; i < std::min<std::size_t>(row.size(), kColumns); ++i)
            m_anPercent[boss][i] = std::atoi(row[i].c_str());
    }
}

/// The percentages are stacked from the last column to the first. -1 for a draw above all of them.
int CAI3BossClearBoxSystem::DrawColumn(int boss, int extraChance) const {
    double draw = GetRandomClosed() * 100;
    std::int64_t sum = 0;
    for (int column = kColumns - 1; column >= 0; --column) {
        const int percent = m_anPercent[boss][column];
        if (percent <= 0) continue;
        sum += percent;
        // Lowering the draw widens this column: at 5 percent with a bonus of 10, a draw of 12
        // becomes 2 and wins. A column at 0 percent was skipped above, so no bonus helps there.
        if (column == kChanceColumn) draw -= extraChance;
        if (static_cast<double>(sum) >= draw) return column;
    }
    return -1;
}

void CAI3BossClearBoxSystem::DrawBoxes(int boss) {
    if (boss < 0 || boss >= kBosses) return;
    constexpr int kGradedBosses = kBosses / 2;
    ForEachPerson<CAI3Base_PlayerController>(CanEarn, [&](CAI3Base_PlayerController& player) {
        if (boss < kGradedBosses) {
            const int column = DrawColumn(boss, 0);
            // Columns 1 and 2 give boxes 2 and 3; column 0, column 3 and -1 give box 1.
            player.m_anGradedBox[boss] = static_cast<std::uint8_t>(IsOneOf(column, 1, 2) ? column + 1 : 1);
        } else if (const int box = boss - kGradedBosses;
                   DrawColumn(boss, player.m_anExtraChance[box]) == kChanceColumn) {
            player.m_anChanceBox[box] = 1;
        }
    });
}
