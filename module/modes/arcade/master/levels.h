// What the scripts say of the weapon master's levels. They decide how many there are.
//
// Each level up to the one before the last has weapons of its own. At the last one with weapons everybody draws a
// single one from a pool. Whoever gets beyond it has won.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

inline constexpr int kMasterSlots = 4;  ///< that a level fills: 0 to 3

struct MasterLevel {
    std::array<std::uint16_t, kMasterSlots> m_Weapons{kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};
    int m_nSelected = 0;  ///< slot that comes into the hand
};

class MasterLevels {
public:
    void Load();  ///< and draws the weapons of a match

    int GetTop() const { return m_nTop; }  ///< who reaches it wins
    int GetPoolLevel() const { return m_nTop - 1; }
    const MasterLevel* Find(int level) const;  ///< null where the scripts have none
    const std::vector<std::uint16_t>& GetPool() const { return m_Pool; }

    int GetLevelAt(int points) const;  ///< from 1
    bool IsTopAt(int points) const { return m_nTop > 1 && GetLevelAt(points) == m_nTop; }
    int GetStart(int level) const;  ///< the points with which it begins
    int GetEnd(int level) const;    ///< and those with which the next one does

    int m_nKillPoints = 0;

private:
    using Groups = std::map<int, std::vector<std::uint16_t>>;

    void LoadPoints();
    void LoadWeapons(int choice, Groups& groups);

    int m_nTop = 1;
    std::vector<MasterLevel> m_Levels;
    std::vector<std::uint16_t> m_Pool;
    std::vector<std::int32_t> m_Ends;
};
