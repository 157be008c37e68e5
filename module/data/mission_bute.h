// The missions of each rank.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct MissionBute {
    std::int32_t Use1 = 0;
    std::int32_t Use2 = 0;
    std::int32_t MissionType1 = 0;
    std::int32_t MissionType2 = 0;
    std::int32_t GoalNum1 = 0;
    std::int32_t GoalNum2 = 0;
};
static_assert(sizeof(MissionBute) == 24);

inline constexpr int kMaxRankTypes = 55;

bool LoadMissionButeTable();
void ClearMissionButeTable();
const MissionBute* GetMissionBute(std::uint8_t rankType);
