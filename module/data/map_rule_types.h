// What is played on a map.
#pragma once

#include <array>
#include <cstdint>

/// "MapRuleType", as far as the code asks for it.
enum MapRule : int {
    kMapRuleDeathMatch = 1,
    kMapRuleNoGuns = 6,
    kMapRuleNoPrimary = 7,
    kMapRuleSnipers = 8,
    kMapRuleNano = 9,
    kMapRuleMonsters = 12,
    kMapRuleNano3 = 13,
    kMapRuleZeda4Expansion = 15,
    kMapRuleShotguns = 17,
    kMapRuleWave = 18,
    kMapRuleZeda4 = 21,
    kMapRuleVazu6 = 22,
    kMapRuleSuperSoldierTD = 23,
    kMapRuleDefence = 27,
    kMapRuleSuperSoldierTM = 28,
    kMapRuleAI3 = 35,
};

/// "MapRuleType" to the game type that is played on such maps, 0 for none.
constexpr int MapRuleTypeToGameType(int ruleType) {
    constexpr std::array<std::uint8_t, 40> kGameTypes{1,  4,  2,  0,  3,  10, 6,  6,  6,  5,  7,  9,  11, 12,
                                                      13, 14, 0,  0,  15, 16, 17, 18, 19, 20, 21, 22, 23, 24,
                                                      25, 26, 27, 28, 29, 30, 32, 31, 33, 34, 35, 36};
    return ruleType >= 0 && ruleType < static_cast<int>(kGameTypes.size())
               ? kGameTypes[static_cast<std::size_t>(ruleType)]
               : 0;
}
