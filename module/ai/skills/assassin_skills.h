// What the assassin of the boss arena does to heal.
#pragma once

#include "ai/skills/server_skill.h"

#include <array>
#include <cstddef>

/// He vanishes, heals, and then strikes: when he is whole, has had enough, or the players have hurt him too much.
class ServerAssassinInvisibleSkill : public TunedSkill<AssassinInvisibleSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

    void OnDamageTaken(int damage);  ///< in every frame: all that he has taken since it began

private:
    static constexpr std::size_t kMarks = 4;

    void SetPhase(int phase);
    void Appear();
    float GetShareOfHealth(float percent) const;

    int m_nPhase = 0;
    float m_fHealed = 0;
    float m_fCarry = 0;  ///< less than one point of health
    std::array<float, kMarks> m_afMarks{};
    std::size_t m_nNextMark = kMarks;
};
