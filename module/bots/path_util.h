// How bots get past each other.
#pragma once

#include "ai/path_util.h"

class AIObjectPathUtil_Bot : public AIObjectPathUtil {
public:
    /// A detour is a step aside, of which only the direction counts.
    LTVector SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted, const LTVector& fallback, Move& move,
                                bool check, bool bypass) override;

private:
    enum class Side { None, Left, Right } m_eSide = Side::None;
};
