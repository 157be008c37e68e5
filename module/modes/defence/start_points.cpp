/*
 * Keeps the level's start points by team and hands out places for monsters, either in turn or by a
 * random draw among the marked ones. The flags for taken, marked and selectable are on the points
 * themselves; the manager holds handles and turns them into pointers at each use. Points must be
 * registered before BeginMatch, which resets the flags of those it knows.
 */
#include "modes/defence/start_points.h"

#include "ai/level/way_point.h"
#include "shell/object_list.h"
#include "shell/random.h"

#include <algorithm>
#include <iterator>

namespace {

AI2StartPoint* ToStartPoint(HOBJECT object) { return FindObject<AI2StartPoint>(object); }

// Both ways of picking end here, so a point drawn by its mark also counts as taken when the turns
// go on.
void Take(AI2StartPoint& point, MonsterPlace& place) {
    point.m_bTaken = true;
    place = {.position = point.GetPosition(),
             .rotation = point.GetRotation(),
             .groupType = point.GetGroupType(),
             .number = point.GetStartNumber()};
}

}  // namespace

void AI2StartPointMgr::Register(HOBJECT object) {
    const AI2StartPoint* const point = ToStartPoint(object);
    if (!point) return;
    std::vector<HOBJECT>& points = m_Points[point->GetTeamIndex()];
    // A second entry for the same point would give it two chances in each random draw.
    if (std::ranges::find(points, object) == points.end()) points.push_back(object);
}

void AI2StartPointMgr::Clear() {
    m_Points.clear();
    m_Disabled.clear();
}

// The points come in the order in which they were registered. Handles that no longer lead to a
// start point are dropped, so callers needn't check for null; an unknown team gives an empty list.
std::vector<AI2StartPoint*> AI2StartPointMgr::PointsOf(int team) const {
    std::vector<AI2StartPoint*> points;
    if (const auto found = m_Points.find(team); found != m_Points.end())
        std::ranges::transform(found->second, std::back_inserter(points), ToStartPoint);
    std::erase(points, nullptr);
    return points;
}

// Takes the first free point in order of registration. With points A, B and C, all selectable, the
// calls give A, B, C and then A again.
bool AI2StartPointMgr::PickStartPoint(int team, MonsterPlace& place) {
    const std::vector<AI2StartPoint*> points = PointsOf(team);
    const auto isFree = [](const AI2StartPoint* point) { return point->m_bSelectable && !point->m_bTaken; };
    auto chosen = std::ranges::find_if(points, isFree);
    if (chosen == points.end()) {
        // Everything is taken or switched off, so a new turn begins. If there is still no free
        // point after this, none is selectable, and place stays as it was.
        for (AI2StartPoint* const point : points) point->m_bTaken = false;
        chosen = std::ranges::find_if(points, isFree);
    }
    if (chosen == points.end()) return false;
    Take(**chosen, place);
    return true;
}

bool AI2StartPointMgr::PickMarkedStartPoint(int team, MonsterPlace& place) {
    constexpr int kTries = 3;
    const std::vector<AI2StartPoint*> points = PointsOf(team);
    if (points.empty()) return false;
    // The draws are independent and may hit the same point twice, so this can fail although a
    // marked point exists: with one marked among four, three draws find it in about 58 of 100
    // cases.
    for (int i = 0; i < kTries; ++i) {
        AI2StartPoint& point = *points[GetRandomInt(0, static_cast<int>(points.size()) - 1)];
        if (!point.m_bMarked) continue;
        Take(point, place);
        // The point can't be drawn here again until MarkStartPoints or BeginMatch marks it anew.
        point.m_bMarked = false;
        return true;
    }
    return false;
}

// Numbers needn't be unique within a team: each point that bears the number is marked, while
// GetStartPointPosition takes the first.
void AI2StartPointMgr::MarkStartPoints(int team, int number) {
    for (AI2StartPoint* const point : PointsOf(team))
        if (point->GetStartNumber() == number) point->m_bMarked = true;
}

LTVector AI2StartPointMgr::GetStartPointPosition(int team, int number) const {
    for (const AI2StartPoint* const point : PointsOf(team))
        if (point->GetStartNumber() == number) return point->GetPosition();
    return {};
}

void AI2StartPointMgr::DisableStartPoints(int number) {
    for (const auto& [team, objects] : m_Points)
        for (AI2StartPoint* const point : PointsOf(team))
            if (point->GetStartNumber() == number) {
                point->m_bSelectable = false;
                // The handle is noted, not the pointer, as the point may be gone when it is
                // restored. Disabling a number twice lists its points twice, which changes
                // nothing, since restoring just sets the flag.
                m_Disabled.push_back(point->m_hObject);
            }
}

void AI2StartPointMgr::RestoreDisabledStartPoints() {
    for (const HOBJECT object : m_Disabled)
        if (AI2StartPoint* const point = ToStartPoint(object)) point->m_bSelectable = true;
    m_Disabled.clear();
}

void AI2StartPointMgr::BeginMatch() {
    RestoreDisabledStartPoints();
    for (const auto& [team, objects] : m_Points)
        for (AI2StartPoint* const point : PointsOf(team)) {
            point->m_bTaken = false;
            point->m_bMarked = true;
        }
}
