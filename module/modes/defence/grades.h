// How strong each kind of monster is in each round.
#pragma once

#include <array>
#include <map>
#include <string>

struct AI2GradeValues {
    float hp = 1;           ///< factor
    float speed = 1;        ///< factor
    float damageTaken = 1;  ///< factor
    int damageBonus = 0;    ///< on every hit
};

class AI2GradeInfoTable {
public:
    static constexpr int kRounds = 15;

    /// Asks the scripts for all kinds (class name to row of host table 22). `map` is "Shipyard" or empty.
    void Build(const std::map<std::string, int>& kinds, const std::string& map);
    AI2GradeValues GetGradeValues(int kind, int round) const;  ///< rounds from 0

private:
    std::map<int, std::array<AI2GradeValues, kRounds>> m_Grades;
};
