// The way points of a defence map, on which its monsters walk.
#pragma once

#include "engine/types.h"

class AI2MapWayPoint;

class AI2WayPointData {
public:
    // -1 and null for none.

    int FindNearest(const LTVector& point, int except = -1) const;
    int PickNext(const LTVector& point);  ///< drawn by the nearest one
    AI2MapWayPoint* Get(int index) const;
};
