// The table of game money.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct TPBute {
    std::int32_t GameStartTP = 0;
    std::int32_t MaxTP = 0;
    std::int32_t MinTP = 0;
    std::int32_t WinTP = 0;
    std::array<std::int32_t, 5> LoseTP{};  ///< for the first, second ... lost round in a row
    std::int32_t C4TP = 0;
    std::int32_t C4WinTP = 0;
    std::int32_t KillTP = 0;
    std::int32_t TeamKillTP = 0;
};
static_assert(sizeof(TPBute) == 52);

bool LoadTPButeTable();
void ClearTPButeTable();
const TPBute* GetTPBute();  ///< null when it is not loaded
