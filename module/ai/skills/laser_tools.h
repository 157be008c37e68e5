// What lasers, beams and breaths share.
#pragma once

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"

class CCharacter;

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
