// What is played on a map.
#pragma once

#include <array>
#include <cstdint>

/// "MapRuleType" to the game type that is played on such maps, 0 for none.
constexpr int MapRuleTypeToGameType(int ruleType) {
    constexpr std::array<std::uint8_t, 40> kGameTypes{1,  4,  2,  0,  3,  10, 6,  6,  6,  5,  7,  9,  11, 12,
                                                      13, 14, 0,  0,  15, 16, 17, 18, 19, 20, 21, 22, 23, 24,
                                                      25, 26, 27, 28, 29, 30, 32, 31, 33, 34, 35, 36};
    return ruleType >= 0 && ruleType < static_cast<int>(kGameTypes.size())
               ? kGameTypes[static_cast<std::size_t>(ruleType)]
               : 0;
}
