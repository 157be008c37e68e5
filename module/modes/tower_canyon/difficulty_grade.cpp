/*
 * Makes monsters stronger by values that the map's scripts give for the current difficulty. Reset
 * must run first: it calls a script function named after the map and reads its row, and ApplyGrade
 * then puts the values on each monster it is given.
 */
#include "modes/tower_canyon/difficulty_grade.h"

#include "ai/kinds.h"
#include "modes/tower_canyon/script_rows.h"
#include "modes/tower_canyon/server_object.h"
#include "script/script_host.h"
#include "shell/numbers.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cstdlib>

void CAI3DifficultyGradeSystem::Reset(const std::string& map) {
    *this = {};
    m_strMap = map;
    // Without such a difficulty the values stay 0, and ApplyGrade adds no bonus.
    if (!HasDifficultyInGroupOf5()) return;
    CallScriptFunction("Get" + map + "LevelGrade", GetDifficultyInGroupOf5());
    const std::vector<std::string> tokens = ReadScriptRow("AI3_" + map + "_GradeInfo");
    // The order is that of the script's row. A shorter row leaves the rest at 0, and further
    // tokens are ignored.
    int* const values[] = {&m_nHealthBonus, &m_nDamageTaken, &m_nPlayerBonus, &m_nWeaponDamage};
    for (std::size_t i = 0; i < std::min(tokens.size(), std::size(values)); ++i)
        *values[i] = std::atoi(tokens[i].c_str());
}

void CAI3DifficultyGradeSystem::ApplyGrade(AI3ServerObject& monster, float healthRate) const {
    constexpr float kPercent = 0.01f;
    if (monster.GetAIKind() == kPenguinKind) return;
    // Reckoned in double, so that the sum can't overflow an int. Health 1000 with bonus 500 and
    // rate 1.5 gives 2250; the result is at least 1.
    double health = double{1} * monster.m_nHealth + m_nHealthBonus;
    if (healthRate > 0) health *= healthRate;
    monster.SetHealth(std::max(TruncateToInt32(health), 1));
    if (m_nDamageTaken > 0) monster.m_AIData.fDamageScale = static_cast<float>(m_nDamageTaken) * kPercent;
    if (m_nPlayerBonus > 0) monster.m_fPlayerBonusScale = static_cast<float>(m_nPlayerBonus) * kPercent;
    monster.SetWeaponBonusDamage(m_nWeaponDamage);
    if (monster.m_bBoss && HasDifficultyInGroupOf5()) AddSkillDamage(monster);
}

/// Pairs of a skill's name and its damage. A last name without one gets that of the pair before it.
void CAI3DifficultyGradeSystem::AddSkillDamage(AI3ServerObject& boss) const {
    CallScriptFunction("Get" + m_strMap + "AddSkillDamage", boss.m_strTypeName, GetDifficultyInGroupOf5());
    const std::vector<std::string> tokens = ReadScriptRow("AI3_" + m_strMap + "SkillDamageInfo");
    int damage = 0;
    for (std::size_t i = 0; i < tokens.size(); i += 2) {
        // The tokens A, 10, B give 10 to both A and B.
        if (i + 1 < tokens.size()) damage = std::atoi(tokens[i + 1].c_str());
        boss.SetNamedValue(tokens[i], damage);
    }
}
