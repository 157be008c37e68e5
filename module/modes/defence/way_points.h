// The way points of a defence map, on which its monsters walk.
#pragma once

#include "engine/types.h"

#include <string_view>
#include <vector>

class AI2MapWayPoint;

class AI2WayPointData {
public:
    void Add(HOBJECT point);  ///< each once
    void Clear() { m_Points.clear(); }
    bool IsEmpty() const { return m_Points.empty(); }
    /// Gives every point the bag of those that may follow it, which the script text of `prefix` and its index lists.
    void Load(std::string_view prefix);

    // -1 and null for none.

    int FindNearest(const LTVector& point, int except = -1) const;
    int PickNext(const LTVector& point);  ///< drawn by the nearest one
    AI2MapWayPoint* Get(int index) const;

private:
    struct Point {
        HOBJECT object;
        LTVector position;  ///< they don't move
        int index = 0;
    };
    const Point* FindNearestPoint(const LTVector& point, int except) const;

    std::vector<Point> m_Points;
};
