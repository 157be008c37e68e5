#include "rules/ai_levels.h"

#include "data/table_searches.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

namespace {

constexpr int kMapTable = 24;
constexpr int kLevelTable = 27;
constexpr int kBonusMissionTable = 53;
constexpr int kSectionTable = 54;

HostRow FindLevelRow(int id, int level) {
    const HostTable* const table = g_pServer->GetHostTable(id);
    return table ? table->FindRowByKey3(GetCurrentMapIndex(), GetRoomInfo()->nStage, level) : HostRow{};
}

}  // namespace

bool HasAILevels() { return g_pServer->GetHostTable(kLevelTable) != nullptr; }
HostRow FindAILevel(int level) { return FindLevelRow(kLevelTable, level); }
HostRow FindAIBonusMission(int level) { return FindLevelRow(kBonusMissionTable, level); }

HostRow FindAISection() {
    const HostTable* const table = g_pServer->GetHostTable(kSectionTable);
    return table ? table->FindRowByKeyPair(GetCurrentMapIndex(), GetRoomInfo()->nStage) : HostRow{};
}

HostRow FindAIMap() {
    return FindRowByKey2(g_pServer->GetHostTable(kMapTable), GetCurrentMapIndex(), GetDifficultyInGroupOf3());
}

int ToAIPoints(double reward) { return TruncateToInt32(reward * 10); }
