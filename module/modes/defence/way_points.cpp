/*
 * Keeps way points by object, position and index, and answers which one is nearest to a place or
 * comes next on a walk. Load turns each point's script text into a weighted bag of followers;
 * PickNext then finds the nearest point and lets it draw from that bag. Positions are copied at
 * Add, but the object is looked up again at each use, so one that no longer resolves gives null or
 * -1.
 */
#include "modes/defence/way_points.h"

#include "ai/level/way_point.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace {

constexpr float kLevelHeight = 1000;  ///< what is higher or lower lies on another floor

/// These are the ends of side ways: nobody begins there.
constexpr bool IsPassedOver(int index) { return index >= 305 && index <= 312; }

AI2MapWayPoint* ToWayPoint(HOBJECT object) { return FindObject<AI2MapWayPoint>(object); }

/// Pairs of next index and weight.
void FillBag(AI2MapWayPoint& point, std::string text) {
    // Commas become blanks, so the stream reads plain integers: "12,3,14,1" gives point 12 with
    // weight 3 and point 14 with weight 1.
    std::ranges::replace(text, ',', ' ');
    std::istringstream pairs(text);
    int next = 0, weight = 0;
    while (pairs >> next) {
        if (!(pairs >> weight)) {
            // Pairs read before this one stay in the bag.
            PrintLog(PrintLevel::Error, "Way point %d: the last next point has no weight", point.GetIndex());
            return;
        }
        point.AddToBag(next, weight);
    }
}

}  // namespace

void AI2WayPointData::Add(HOBJECT object) {
    const AI2MapWayPoint* const point = ToWayPoint(object);
    if (point && std::ranges::find(m_Points, object, &Point::object) == m_Points.end())
        m_Points.push_back({object, point->GetPosition(), point->GetIndex()});
}

void AI2WayPointData::Load(std::string_view prefix) {
    for (const Point& entry : m_Points) {
        AI2MapWayPoint* const point = ToWayPoint(entry.object);
        if (!point) continue;
        point->ClearBag();
        const std::string name = std::string(prefix) + std::to_string(entry.index);
        std::string text;
        if (HasScriptValue(name)) GetScriptString(name, text);
        // Without a text the point's own next index is the only follower, so the bag isn't left
        // empty.
        if (text.empty())
            point->AddToBag(point->GetNextIndex(), 1);
        else
            FillBag(*point, text);
    }
}

const AI2WayPointData::Point* AI2WayPointData::FindNearestPoint(const LTVector& position, int except) const {
    const Point* nearest = nullptr;
    float best = 0;
    for (const Point& point : m_Points) {
        if (point.index == except || IsPassedOver(point.index)) continue;
        // Height needs its own test, since the distance below is horizontal: a point on the floor
        // beneath would win with distance 0.
        if (std::abs(point.position.y - position.y) >= kLevelHeight) continue;
        const float distance = HorizontalDistanceSqr(point.position, position);
        // Of points equally far away, the one added first stays.
        if (nearest && distance >= best) continue;
        nearest = &point;
        best = distance;
    }
    return nearest;
}

int AI2WayPointData::FindNearest(const LTVector& position, int except) const {
    const Point* const point = FindNearestPoint(position, except);
    return point ? point->index : -1;
}

int AI2WayPointData::PickNext(const LTVector& position) {
    const Point* const nearest = FindNearestPoint(position, -1);
    AI2MapWayPoint* const point = nearest ? ToWayPoint(nearest->object) : nullptr;
    return point ? point->DrawFromBag() : -1;
}

AI2MapWayPoint* AI2WayPointData::Get(int index) const {
    const auto point = std::ranges::find(m_Points, index, &Point::index);
    return point == m_Points.end() ? nullptr : ToWayPoint(point->object);
}
