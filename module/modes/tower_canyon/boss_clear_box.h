// The boxes that players draw when a boss of the tower dies.
#pragma once

#include <array>

class CAI3BossClearBoxSystem {
public:
    static constexpr int kBosses = 6, kColumns = 4;

    void Reset();              ///< reads the scripts' odds for the room's difficulty
    void DrawBoxes(int boss);  ///< `AI3ServerObject::m_nBossIndex`: 0 to 2 have graded boxes, 3 to 5 chance boxes

private:
    static constexpr int kChanceColumn = kColumns - 1;  ///< wins a chance box

    int DrawColumn(int boss, int extraChance) const;

    std::array<std::array<int, kColumns>, kBosses> m_anPercent{};
};
