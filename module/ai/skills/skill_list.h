// The skills of one monster.
#pragma once

#include "ai/skills/skill.h"

#include <array>
#include <cstdint>
#include <vector>

class AIServerObject;

struct SkillCondition {
    int m_nThreshold = 0;  ///< of health: percent
    int m_nChance = 0;
};

struct AISkillSlot {
    Skill* m_pSkill = nullptr;           ///< the skill manager owns it
    float m_fRate = 0;                   ///< how often it is chosen
    std::uint32_t m_nConditionKind = 0;  ///< 0 health
    std::vector<SkillCondition> m_Conditions;
};

class AISkillList {
public:
    bool Init(AIServerObject* owner);  ///< fills a cleared list, by the owner's skill set
    void Clear();
    void EndActiveSkills();

    // Null for none.

    Skill* GetSkill(std::uint32_t type);
    AISkillSlot* FindSlot(std::uint32_t type);
    Skill* ChooseSkill();

    bool IsEnabled() const { return m_bEnabled; }  ///< has it a skill at all

    bool m_bEnabled = false;
    std::array<AISkillSlot, 4> m_Slots;
};
