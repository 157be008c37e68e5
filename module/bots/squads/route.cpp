/*
 * Turns an order into a list of positions to walk through and tracks how far the leader has got
 * along it. Build picks an end point at a site, from a group of routes or anywhere, and the point
 * manager fills in the way there from the flag point nearest to the leader. A current index then
 * moves along m_Points. The kept group and route survive Clear and last until ForgetChoice, so
 * that a squad whose order is built again can stay on its route.
 */
#include "bots/squads/route.h"

#include "bots/bot_points.h"
#include "bots/squads/squad_match.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>

namespace {

constexpr int kTries = 6;

AIBotPointManagerEx& Points() { return AIBotPointManagerEx::GetInstance(); }

/// The routes that an order chooses from; -1 for an order without any.
int GetGroupOfOrder(int order) {
    // Routes fixed by the order need no table: the order minus kOrderFirstRoute is the group, so
    // 15 gives 0 and 19 gives 4. kOrderRoam1, which is 18, would come out as 3, a sniper group, so
    // it needs its own case.
    switch (order) {
        case kOrderSniper: return 3;
        case kOrderSniper1: return 7;
        case kOrderFirstSite: return 8;
        case kOrderLastSite: return 9;
        case kOrderRoam: return GetRandomInt(0, 2);
        case kOrderRoam1: return GetRandomInt(4, 6);
        default: return order >= kOrderFirstRoute && order <= kOrderLastRoute1 ? order - kOrderFirstRoute : -1;
    }
}

// The count must be at least 1, since 0 would ask for a number from 0 to -1; callers test for an
// empty list first.
int DrawIndex(std::size_t count) { return GetRandomInt(0, static_cast<int>(count) - 1); }

}  // namespace

void SquadPathList::Build(const LTVector& from, int order, int site, int freshRoute) {
    Clear();
    const AIBotPointFlag* const start = Points().FindNearestFlagPoint(from);
    if (!start) return;
    if (order == kOrderTour) return BuildTour();
    if (IsOneOf(order, kOrderCarryC4, kOrderNextStep)) {
        if (const AIBotPointFlag* const end = FindSitePoint(site)) AppendWay(*start, *end);
    } else if (order != kOrderFallback) {
        BuildFromGroup(*start, GetGroupOfOrder(order), freshRoute != 0);
    }
    // Orders without a group, such as kOrderDefuse, end up here, as do draws that found no way.
    // The tour has returned before this and stays empty if none of its points exist.
    if (m_Points.empty()) BuildAnywhere(*start);
}

void SquadPathList::AppendWay(const AIBotPointFlag& start, const AIBotPointFlag& end) {
    // A start that is also the end still yields one point, so that the way isn't taken for a
    // missing one.
    if (start.id == end.id)
        m_Points.push_back(start.GetPosition());
    else
        Points().GetFlagRoutePositions(start.id, end.id, m_Points);
}

void SquadPathList::BuildFromGroup(const AIBotPointFlag& start, int group, bool fresh) {
    if (group < 0) return;
    const bool isKept = !fresh && group != 3 && group != 7;  // snipers choose anew each time
    // A kept group wins over the one asked for: once group 1 is kept, an order for group 4 still
    // uses 1 until ForgetChoice. A fresh draw neither reads nor changes what is kept.
    if (isKept) {
        if (m_nKeptGroup == -1) m_nKeptGroup = group;
        group = m_nKeptGroup;
    }
    const AIBotPointManagerEx::FlagGroup& routes = Points().GetFlagGroup(group);
    if (routes.empty()) return;
    if (isKept && m_nKeptRoute == -1) m_nKeptRoute = DrawIndex(routes.size());
    const auto index = static_cast<std::size_t>(isKept ? m_nKeptRoute : DrawIndex(routes.size()));
    if (index >= routes.size() || routes[index].empty()) return;
    const std::vector<AIBotPointFlag*>& route = routes[index];
    // The route serves as a pool of end points. A null point, the start itself or an end without a
    // way costs a try, and after kTries the list stays empty, which sends Build on to
    // BuildAnywhere.
    for (int i = 0; i < kTries && m_Points.empty(); ++i) {
        const AIBotPointFlag* const end = route[static_cast<std::size_t>(DrawIndex(route.size()))];
        if (end && end->id != start.id) AppendWay(start, *end);
    }
}

void SquadPathList::BuildAnywhere(const AIBotPointFlag& start) {
    const int count = Points().GetFlagPointCount();
    for (int i = 0; i < kTries && m_Points.empty(); ++i) {
        // An id between 1 and the count that has no point costs a try, too.
        const AIBotPointFlag* const end = Points().FindFlagPoint(GetRandomInt(1, count));
        if (end && end->id != start.id) AppendWay(start, *end);
    }
    if (m_Points.empty()) PrintLog(PrintLevel::Error, "[AIBOT] : Fail get path list");
}

void SquadPathList::BuildTour() {
    // The member pointer lets one loop look up flag points and jump points. The ids stand in
    // walking order, and those that the map lacks are left out.
    const auto append = [&](std::initializer_list<int> ids, AIBotPointFlag* (AIBotPointManagerEx::*find)(int)) {
        for (const int id : ids)
            if (const AIBotPointFlag* const point = (Points().*find)(id)) m_Points.push_back(point->GetPosition());
    };
    append({47, 46, 94, 45}, &AIBotPointManagerEx::FindFlagPoint);
    append({3201, 3202, 3206}, &AIBotPointManagerEx::FindJumpPoint);
    append({42, 2}, &AIBotPointManagerEx::FindFlagPoint);
}

bool SquadPathList::BuildBetween(const LTVector& from, const LTVector& to) {
    Clear();
    const AIBotPointFlag* const start = Points().FindNearestFlagPoint(from);
    const AIBotPointFlag* const end = Points().FindNearestFlagPoint(to);
    // Unlike Build, this tries no other goal: without a way the list stays empty and the result is
    // false.
    if (start && end) AppendWay(*start, *end);
    return !m_Points.empty();
}

void SquadPathList::AppendUnique(const LTVector& position) {
    constexpr float kSamePlace = 100;
    for (const LTVector& point : m_Points)
        if (VectorDistance(point, position) < kSamePlace) return;
    m_Points.push_back(position);
}

void SquadPathList::Clear() {
    m_Points.clear();
    m_nCurrent = 0;
}

void SquadPathList::DropLast() {
    if (m_Points.size() >= 2) m_Points.pop_back();
}

LTVector SquadPathList::LastPoint() const { return m_Points.empty() ? LTVector{} : m_Points.back(); }
LTVector SquadPathList::SecondLastPoint() const { return m_Points.size() < 2 ? LTVector{} : m_Points.end()[-2]; }

LTVector SquadPathList::CurrentPoint() const {
    // The index may lie past the end, as AdvanceFrom can leave it there; the last point then stays
    // the goal.
    return m_nCurrent >= 0 && m_nCurrent < GetPointCount() ? m_Points[static_cast<std::size_t>(m_nCurrent)]
                                                           : LastPoint();
}

int SquadPathList::NearestIndex(const LTVector& position) const {
    const auto nearest = std::ranges::min_element(
        m_Points, {}, [&](const LTVector& point) { return VectorDistanceSqr(point, position); });
    return nearest != m_Points.end() ? static_cast<int>(nearest - m_Points.begin()) : 0;
}

void SquadPathList::AdvanceFrom(const LTVector& position) {
    // The nearest point decides, not the old index, so the leader can also be sent back. With 5
    // points, current index 2 and nearest index 4, the index becomes 5, for which CurrentPoint
    // gives the last point.
    if (m_nCurrent < GetPointCount() - 1) m_nCurrent = NearestIndex(position) + 1;
}

int SquadPathList::CurrentPointId() const {
    const AIBotPointFlag* const point = IsEmpty() ? nullptr : Points().FindNearestPoint(CurrentPoint());
    return point ? point->id : -1;
}

int SquadPathList::PointIdAt(const LTVector& position) const {
    const AIBotPointFlag* const point = Points().FindNearestFlagPoint(position);
    return point ? point->id : -1;
}

AIBotPointCover* SquadPathList::StandBySpotOf(int pointId, int index) const {
    const AIBotPointFlag* const point = Points().FindFlagPoint(pointId);
    if (!point || index < 0 || index >= std::ssize(point->coverLinks)) return nullptr;
    return point->coverLinks[static_cast<std::size_t>(index)];
}
