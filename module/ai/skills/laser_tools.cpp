/*
 * Finds where a beam of fixed length crosses a sphere, and turns gathered exposure into hits of
 * fixed size.
 */
#include "ai/skills/laser_tools.h"

#include "ai/server_object.h"
#include "ai/skills/skill_routines.h"
#include "shell/math.h"

#include <cmath>

bool BeamHitsSphere(const LTVector& origin, const LTVector& through, const LTVector& centre, float radius) {
    constexpr float kBeamLength = 50000;
    const LTVector direction = Normalized(through - origin);
    if (direction == LTVector{}) return false;
    const LTVector way = centre - origin;
    const float nearest = DotProduct3(way, direction);  // how far along the beam it passes the centre
    // Radius 5 with the centre 3 off the line leaves 16, so the crossings lie 4 before and after
    // `nearest`.
    const float rest = radius * radius - VectorLengthSqr(way - direction * nearest);
    if (!(rest >= 0)) return false;
    const float half = std::sqrt(rest);
    const auto isOnBeam = [](float place) { return place > 0 && place < kBeamLength; };
    return isOnBeam(nearest - half) || isOnBeam(nearest + half);
}

void ExposeToBeam(const AIServerObject& owner, const CCharacter& victim, float& exposure, float gain) {
    constexpr float kPortion = 10;
    exposure += gain;
    if (!(exposure > kPortion)) return;
    // Subtracted before the hit, which can end the skill. 9 plus 4 gives one hit and leaves 3.
    exposure -= kPortion;
    ApplyArenaHit(owner.m_hObject, victim.m_hObject, kPortion);
}
