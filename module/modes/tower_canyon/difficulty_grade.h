// How much stronger the monsters of tower and canyon are at each difficulty.
#pragma once

#include <string>

class AI3ServerObject;

class CAI3DifficultyGradeSystem {
public:
    void Reset(const std::string& map);  ///< reads the scripts' values; the map as in their names
    void ApplyGrade(AI3ServerObject& monster, float healthRate) const;  ///< to one that was just placed

private:
    void AddSkillDamage(AI3ServerObject& boss) const;

    std::string m_strMap;
    int m_nHealthBonus = 0;
    int m_nDamageTaken = 0;   ///< percent; 0: as the monster has it, like the next one
    int m_nPlayerBonus = 0;   ///< percent of what players' growth adds
    int m_nWeaponDamage = 0;  ///< on each of its hits
};
