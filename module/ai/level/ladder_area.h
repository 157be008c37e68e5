// Where the ladders of a level stand. Players move up and down there without a jump or a fall.
#pragma once

#include "shell/math.h"

#include <vector>

class LadderAreaTable {
public:
    void Reset();  ///< before a world starts
    void Add(const LTVector& position, const LTVector& halfExtents);
    bool IsInLadderArea(const LTVector& point) const;  ///< or 3 m beside one

private:
    std::vector<Box> m_Areas;
};
