// Where the ladders of a level stand.
#pragma once

#include "engine/types.h"

class LadderAreaTable {
public:
    void Reset();  ///< before a world starts
    bool IsInLadderArea(const LTVector& point) const;
};
