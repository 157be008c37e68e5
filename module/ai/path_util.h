// How those that walk on a navigation mesh get past each other.
#pragma once

#include "engine/types.h"

class AIServerObjectBase;

class AIObjectPathUtil {
public:
    enum class Move {
        Go,
        Detour,   ///< the answer is a point beside the way
        Refused,  ///< the answer is the place where it stands
    };

    virtual ~AIObjectPathUtil();

    virtual LTVector SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted, const LTVector& fallback,
                                        Move& move, bool check, bool bypass);
    LTVector GetMovePosition(AIServerObjectBase& owner, const LTVector& wanted, const LTVector& fallback, Move& move,
                             bool check, bool bypass);
    void ResetAvoidSide() { m_nAvoidSide = 0; }

private:
    int m_nAvoidSide = 0;  ///< 0 not chosen yet, 1 or 2
};
