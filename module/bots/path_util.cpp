/*
 * Decides whether a bot goes on, steps aside or is refused, and remembers the side between calls
 * so that a detour keeps to it.
 */
#include "bots/path_util.h"

#include "ai/server_object_base.h"
#include "shell/math.h"

LTVector AIObjectPathUtil_Bot::SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted,
                                                  const LTVector& fallback, Move& move, bool check, bool bypass) {
    move = Move::Go;
    LTVector place;
    AIServerObjectBase* const blocker = bypass ? nullptr : owner.FindBlockingAIObject(fallback, wanted, place);
    if (!blocker) {
        if (owner.IsReachable(fallback, wanted, check)) return wanted;
        // A refusal swaps the side, so the next detour tries the other way round. Before any side
        // was chosen, this makes it Left.
        m_eSide = m_eSide == Side::Left ? Side::Right : Side::Left;
        move = Move::Refused;
        return fallback;
    }
    const LTVector way = Normalized(WayOverGround(fallback, wanted));
    const float reach = blocker->m_fBodyRadius + owner.m_fBodyRadius;
    if (VectorDistance(fallback, place) < reach || way == LTVector{})
        return wanted;  // they stand in each other already
    blocker->OnBlocked(way);
    if (m_eSide == Side::None) m_eSide = Side::Right;
    move = Move::Detour;
    // The way turned by a quarter over the ground: (0, 0, 1) gives (1, 0, 0).
    const LTVector right{way.z, 0, -way.x};
    return m_eSide == Side::Right ? fallback + right : fallback - right;
}
