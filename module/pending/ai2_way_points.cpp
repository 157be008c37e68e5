/*
 * Weak defaults that know no way points: callers must expect -1 and null.
 */
#include "modes/ai2/way_points.h"

[[gnu::weak]] int AI2WayPointData::FindNearest(const LTVector& point, int except) const { return -1; }
[[gnu::weak]] int AI2WayPointData::PickNext(const LTVector& point) { return -1; }
[[gnu::weak]] AI2MapWayPoint* AI2WayPointData::Get(int index) const { return nullptr; }
