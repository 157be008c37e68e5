/*
 * Finds the rows of the host tables that describe a match against monsters, and converts figures
 * from them. The keys are the current map with the room's stage, and for levels and bonus missions
 * the level, too; map rows go by difficulty instead of stage.
 */
#include "rules/ai_levels.h"

#include "data/host_tables.h"
#include "data/table_searches.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// A table that isn't loaded gives an empty row, so callers need only one test for both cases.
HostRow FindLevelRow(int id, int level) {
    const HostTable* const table = g_pServer->GetHostTable(id);
    return table ? table->FindRowByKey3(GetCurrentMapIndex(), GetRoomInfo()->nStage, level) : HostRow{};
}

}  // namespace

bool HasAILevels() { return g_pServer->GetHostTable(kAILevelTable) != nullptr; }
HostRow FindAILevel(int level) { return FindLevelRow(kAILevelTable, level); }
HostRow FindAIBonusMission(int level) { return FindLevelRow(kAIBonusMissionTable, level); }

HostRow FindAISection() {
    const HostTable* const table = g_pServer->GetHostTable(kAISectionTable);
    return table ? table->FindRowByKeyPair(GetCurrentMapIndex(), GetRoomInfo()->nStage) : HostRow{};
}

HostRow FindAIMap() {
    return FindRowByKey2(g_pServer->GetHostTable(kAIMapTable), GetCurrentMapIndex(), GetDifficultyInGroupOf3());
}

// Cuts off instead of rounding: a reward of 1.25 becomes 12 points.
int ToAIPoints(double reward) { return TruncateToInt32(reward * 10); }

int ToLives(int tableValue) { return std::clamp(tableValue, 0, 255); }
