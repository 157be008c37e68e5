// How much stronger the monsters of tower and canyon are at each difficulty.
#pragma once

#include <string>

class AI3ServerObject;

class CAI3DifficultyGradeSystem {
public:
    void Reset(const std::string& map);  ///< reads the scripts' values; the map as in their names
    void ApplyGrade(AI3ServerObject& monster, float healthRate) const;  ///< to one that was just placed

private:
    std::string m_strMap;
};
