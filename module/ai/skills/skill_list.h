// The skills of one monster.
#pragma once

#include "ai/skills/skill.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class AIServerObject;
class ServerSkill;

struct SkillCondition {
    float m_fThreshold = 0;  ///< of health, which the weakness skill reads as percent, or of a distance
    float m_fChance = 0;     ///< 1 is always
};

enum SkillConditionKind : std::uint32_t {
    kSkillByHealth = 0,  ///< the first threshold that its health doesn't exceed
    kSkillByTargetDistance = 1,
    kSkillByFirstPlayerDistance = 2,
    kSkillAlways = 3,
    kSkillByNearPlayer = 6,
    kSkillByPlayerHeight = 7,  ///< somebody at that height, without a chance
};

struct AISkillSlot {
    bool CanUse() const;  ///< may draw a random number

    ServerSkill* m_pSkill = nullptr;     ///< the skill manager owns it
    float m_fRate = 0;                   ///< how often it is chosen; 1 is always
    std::uint32_t m_nConditionKind = 0;  ///< a SkillConditionKind
    std::vector<SkillCondition> m_Conditions;
};

class AISkillList {
public:
    /// Fills a cleared list, by the owner's skill set. What the tables lack is named in the log, and left out.
    bool Init(AIServerObject* owner);
    void Clear();   ///< whatever the skills hold goes free
    void Forget();  ///< the same for a monster that is being destroyed: nothing else happens
    void EndActiveSkills();

    // Null for none.

    Skill* GetSkill(std::uint32_t type);
    AISkillSlot* FindSlot(std::uint32_t type);
    Skill* ChooseSkill();  ///< the one to use now; it is up to the caller to do so

    void SetRate(std::uint32_t type, float percent);
    void SetCoolDown(std::uint32_t type, std::uint32_t milliseconds);

    bool IsEnabled() const { return m_bEnabled; }  ///< has it a skill at all

private:
    bool AddSkill(AIServerObject& owner, AISkillSlot& slot, int skillId);
    static Skill* PickWeighted(std::span<AISkillSlot* const> candidates);

    bool m_bEnabled = false;
    std::array<AISkillSlot, 4> m_Slots;  ///< those without a skill are empty
};

/// Gives a skill the values of its row, and of the scripts. False without a row.
bool ConfigureSkill(ServerSkill& skill);
