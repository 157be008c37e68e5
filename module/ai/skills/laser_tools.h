// What lasers, beams and breaths share.
#pragma once

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "rules/ai_levels.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

class CCharacter;

/// Milliseconds since a reading of the clock. A span below 0 is none.
bool HasPassed(std::uint32_t start, std::int64_t span);

/// Living players in the order of their slots, from slot 8 on. For one call: the next hit may change them.
class LivingPlayers {
public:
    explicit LivingPlayers(int lastSlot = kLastAIModeSlot);

    CCharacter* Draw();  ///< with `Rand`, and it is out of the list. Null for an empty one
    void KeepBelow(float height);
    bool IsEmpty() const { return m_nCount == 0; }
    std::span<CCharacter* const> Get() const { return std::span(m_Players).first(m_nCount); }

private:
    std::array<CCharacter*, kLastAIModeSlot - kFirstAIModeSlot + 1> m_Players{};
    std::size_t m_nCount = 0;
};

/// Whether a beam from there through a point meets a sphere before it ends.
bool BeamHitsSphere(const LTVector& origin, const LTVector& through, const LTVector& centre, float radius);

/// Damage that gathers while somebody stands in a beam, and hurts in portions. A hit can end the skill.
void ExposeToBeam(const AIServerObject& owner, const CCharacter& victim, float& exposure, float gain);

/// One that the skill stopped goes on along its way.
template <class Info>
class LaserSkill : public TunedSkill<Info> {
public:
    using TunedSkill<Info>::TunedSkill;

    bool End() override {
        if (this->HasOwner()) this->m_pOwner->m_bMoving = true;
        return ServerSkill::End();
    }
};
