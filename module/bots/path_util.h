// How bots get past each other.
#pragma once

#include "ai/path_util.h"

class AIObjectPathUtil_Bot : public AIObjectPathUtil {
public:
    LTVector SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted, const LTVector& fallback, Move& move,
                                bool check, bool bypass) override;
};
