// Items that lie about in a match.
#pragma once

#include "data/record_types.h"

#include <vector>

/// The fields have the names of their keys in the table.
struct MatchItemBute {
    FixedText<128> MatchItemName;
    std::uint32_t Number = 0;
    std::int32_t UsedType = 0;
    std::int32_t MaxUsedTime = 0;
    float ItemValue = 0;
};
static_assert(sizeof(MatchItemBute) == 144);

inline constexpr int kMatchItems = 10;

bool LoadMatchItemButeTable();
void ClearMatchItemButeTable();
const MatchItemBute* GetMatchItemBute(int number);

/// Holds each item as often as its weight says: an even draw from the list gives a weighted one. Null for a group
/// outside 0 to 9.
using MatchItemGroup = std::vector<const MatchItemBute*>;
const MatchItemGroup* GetMatchItemGroup(int group);
