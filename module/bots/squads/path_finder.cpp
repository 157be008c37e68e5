/*
 * Turns a straight path over the navigation mesh into corners at standing height and hands them
 * out one by one. FindPath fills the list, NextWaypoint moves the index past the corners reached,
 * and both use IsSamePoint to skip those that need no walking.
 */
#include "bots/squads/path_finder.h"

#include "bots/jump.h"
#include "nav/nav_mesh_manager.h"
#include "shell/math.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace BotMode {

namespace {

/// Also where who stands at one of them is lifted to the other.
bool IsSamePoint(const LTVector& a, const LTVector& b) {
    const auto height = [](const LTVector& place) { return AIBot::FindStandHeight(place).value_or(place.y); };
    return HorizontalDistanceSqr(a, b) <= 1 && (std::abs(a.y - b.y) <= 1 || std::abs(height(a) - height(b)) <= 1);
}

}  // namespace

void PathFinder_Navi::FindPath(const LTVector& from, const LTVector& to) {
    constexpr unsigned kMesh = 0;
    NavMeshManager* const meshes = GetNavigationManager();
    if (!meshes || !meshes->FindStraightPath(from, to, kMesh, 1, {}, {}) || !meshes->GetSample(kMesh)) return;
    const auto count = static_cast<std::size_t>(std::max(meshes->GetSample(kMesh)->GetPathPointCount(), 0));
    if (count == 0) return;
    // Cleared only now that there is a path: a search that fails returns above and leaves the old
    // corners and the index.
    m_Corners.clear();
    m_nNext = 0;
    LTVector last = from;
    for (std::size_t i = 0; i < std::min(count, meshes->resultPoints.size()); ++i) {
        LTVector corner = meshes->resultPoints[i];
        const std::optional<float> height = AIBot::FindStandHeight(corner);
        // A corner where nobody can stand is left out; the next one then follows directly.
        if (!height) continue;
        corner.y = *height;
        if (IsSamePoint(corner, last)) continue;
        m_Corners.push_back(corner);
        last = corner;
    }
}

LTVector PathFinder_Navi::NextWaypoint(const LTVector& place) {
    while (m_nNext < m_Corners.size() && IsSamePoint(m_Corners[m_nNext], place)) ++m_nNext;
    return m_nNext < m_Corners.size() ? m_Corners[m_nNext] : place;
}

}  // namespace BotMode
