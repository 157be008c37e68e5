/*
 * Loads the current map's places for soldiers and for mutants, and hands them out. Each kind has a
 * Turn that begins at a random place and goes round its list; a query with a position gets the
 * nearest place instead. Until LoadMapStartPoints has succeeded the lists are empty and
 * GetStartPoint finds nothing.
 */
#include "modes/nano/vazu6/start_points.h"

#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/start_points.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <string>

namespace {

std::optional<StartPlace> FindNearest(const std::vector<StartPlace>& places, const LTVector& position) {
    std::optional<StartPlace> nearest;
    float best = 999999.9f;
    for (const StartPlace& place : places) {
        const float distance = VectorDistance(place.m_vPosition, position);
        // Of equally distant places the first stays, and one that is 999999.9 or more away is
        // never chosen.
        if (distance >= best) continue;
        best = distance;
        nearest = place;
    }
    return nearest;
}

/// Rows that aren't there are left out.
template <class Find>
std::vector<StartPlace> Collect(int count, std::string_view prefix, Find find) {
    std::vector<StartPlace> places;
    for (int i = 0; i < count; ++i)
        if (const StartPointInfo* const info = find(std::string(prefix) + std::to_string(i)))
            places.push_back({info->m_vPosition, info->m_rRotation});
    return places;
}

}  // namespace

bool GameStartPoint_Vazu6::LoadMapStartPoints() {
    if (m_bLoaded) return true;
    const int index = GetCurrentMapIndex();
    const MapBute* const map = index > 0 ? GetMapBute(index) : nullptr;
    // m_bLoaded stays false here, so a later call tries again.
    if (!map || map->MapRuleType != kMapRuleVazu6) return false;
    const std::string file(map->MapFileName.View());
    // The returned count sets the names that Collect looks up: 3 asks for the prefix with 0, 1 and
    // 2.
    const int soldiers = LoadStartPointTable("VAZU6_DSTARTPOINT_" + file, kPlacePrefix, GetShellMapOffset());
    m_Soldiers.Fill(Collect(soldiers, kPlacePrefix, FindStartPointInfo));
    const int nanos = LoadNanoStartPointTable("VAZU6_NanoStartPoint_" + file, kNanoPrefix, GetShellMapOffset());
    m_Nanos.Fill(Collect(nanos, kNanoPrefix, GetNanoStartPointInfo));
    return m_bLoaded = true;
}

/// For a mutant the nearest place is a turn like any other.
std::optional<StartPlace> GameStartPoint_Vazu6::GetStartPoint(std::uint8_t, const StartPointQuery& query) {
    Turn& turn = query.m_bNano ? m_Nanos : m_Soldiers;
    if (!query.m_vNear) return turn.Take();
    const std::optional<StartPlace> nearest = FindNearest(turn.m_Places, *query.m_vNear);
    // Only moves m_nNext on; the place it returns is dropped.
    if (nearest && query.m_bNano) turn.Take();
    return nearest;
}

void GameStartPoint_Vazu6::Turn::Fill(std::vector<StartPlace> places) {
    m_Places = std::move(places);
    // An empty list must not reach the modulo, which would divide by zero.
    m_nNext = m_Places.empty() ? 0 : static_cast<std::size_t>(Rand()) % m_Places.size();
}

std::optional<StartPlace> GameStartPoint_Vazu6::Turn::Take() {
    if (m_Places.empty()) return {};
    const StartPlace& place = m_Places[m_nNext];
    // Wraps round at the end: of 3 places, index 2 is followed by 0.
    m_nNext = (m_nNext + 1) % m_Places.size();
    return place;
}
