/*
 * Picks the point an AI object should move to next. GetMovePosition settles the plain cases and
 * leaves the owners whose move type goes around others to SteerAroundBlocker, which turns the way
 * aside or refuses the step. The chosen side is kept between calls until a refusal or
 * ResetAvoidSide changes it.
 */
#include "ai/path_util.h"

#include "ai/server_object_base.h"
#include "rules/rule_hooks.h"
#include "shell/math.h"
#include "shell/random.h"

#include <cmath>

namespace {

constexpr int kWaveSoldier = 1;  // AI object type
constexpr int kGoesAround = 1;   // move type

}  // namespace

AIObjectPathUtil::~AIObjectPathUtil() = default;

LTVector AIObjectPathUtil::GetMovePosition(AIServerObjectBase& owner, const LTVector& wanted, const LTVector& fallback,
                                           Move& move, bool check, bool bypass) {
    move = Move::Go;
    if (owner.GetAIObjectType() == kWaveSoldier) return wanted;
    if (!IsFinite(wanted)) return fallback;
    return owner.GetMoveType() == kGoesAround ? SteerAroundBlocker(owner, wanted, fallback, move, check, bypass)
                                              : wanted;
}

LTVector AIObjectPathUtil::SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted,
                                              const LTVector& fallback, Move& move, bool check, bool bypass) {
    move = Move::Go;
    LTVector place;
    // With bypass nobody counts as a blocker, but the way must still be reachable.
    const AIServerObjectBase* const blocker = bypass ? nullptr : owner.FindBlockingAIObject(fallback, wanted, place);
    if (!blocker) {
        if (owner.IsReachable(fallback, wanted, check)) return wanted;
        // A refused step swaps the side, so the next detour tries the other one; from 0 it becomes
        // 1.
        m_nAvoidSide = m_nAvoidSide == 1 ? 2 : 1;
        move = Move::Refused;
        return fallback;
    }

    const float distance = VectorDistance(fallback, place);
    // The racing factor scales distances.
    const float reach = (blocker->m_fBodyRadius + owner.m_fBodyRadius) * RuleHook_GetRacingFactor63();
    // Past this test reach / distance is at most 1, as asin needs.
    if (!(distance >= reach) || distance == 0) return wanted;  // they stand in each other already
    if (m_nAvoidSide == 0) m_nAvoidSide = 1 + Rand() % 2;
    // The angle at which the way just touches a circle of radius reach around the blocker: reach
    // 50 at distance 100 gives asin(0.5), 30 degrees, negated for side 2.
    const float angle = std::asin(reach / distance) * (m_nAvoidSide == 2 ? -1.0f : 1.0f);
    move = Move::Detour;
    const LTVector way = WayOverGround(fallback, wanted);
    return fallback + RotateVector(QuaternionFromAxisAngle({0, 1, 0}, angle), way);
}
