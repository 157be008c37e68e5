// The other queries: a path in small steps, a ray over the ground, the nearest wall, and polygons nearby.
#include "nav/query_tool.h"

#include "shell/math.h"

#include <algorithm>
#include <cmath>
#include <limits>

void NavMeshTesterTool::FindWall(const LTVector& start) {
    if (!m_nStartPoly) return;
    // The library leaves the point alone when no wall is near enough.
    LTVector hit{std::numeric_limits<float>::quiet_NaN(), 0, 0};
    if (dtStatusFailed(m_pMesh->Query().findDistanceToWall(m_nStartPoly, &start.x, wallSearchRadius, &m_pMesh->Filter(),
                                                           &wallDistance, &hit.x, &wallNormal.x)))
        return;
    // A point still not finite means no wall: wallHit stays empty, and the normal is zeroed rather
    // than left at a meaningless direction. The distance is then the search radius.
    if (IsFinite(hit))
        wallHit = hit;
    else
        wallNormal = {};
}

void NavMeshTesterTool::CastRay(const LTVector& start, const LTVector& end) {
    // The end needs no polygon, since a ray may well leave the mesh before it gets there.
    if (!m_nStartPoly) return;
    NavMesh::PolyPath polys;
    int count = 0;
    float time = 0;
    if (dtStatusFailed(m_pMesh->Query().raycast(m_nStartPoly, &start.x, &end.x, &m_pMesh->Filter(), &time,
                                                &wallNormal.x, polys.data(), &count, NavMesh::kMaxPath)))
        return;
    // The time is the part of the way up to the wall, and a huge number if nothing is in the way.
    // From x 0 to x 10, a time of 0.25 gives 2.5, and a free ray is cut to 1 and gives 10.
    LTVector hit = start + (end - start) * std::min(time, 1.0f);
    // The ray ignores height, so the point is set on the ground of the last polygon it crossed. If
    // that fails, the height on the straight line stays.
    if (count > 0) m_pMesh->Query().getPolyHeight(polys[static_cast<std::size_t>(count - 1)], &hit.x, &hit.y);
    wallHit = hit;
    AddPoint({.position = start, .flag = kStart});
    AddPoint({.position = hit, .flag = kEnd});
}

void NavMeshTesterTool::FindPolysAround(const LTVector& start, const LTVector& end) {
    if (!m_nStartPoly) return;
    NavMesh::PolyPath polys;
    int count = 0;
    // The end point serves only to give the radius. The status isn't needed: after a failure the
    // count is 0 and the list stays empty.
    m_pMesh->Query().findPolysAroundCircle(m_nStartPoly, &start.x, HorizontalDistance(start, end), &m_pMesh->Filter(),
                                           polys.data(), nullptr, nullptr, &count, NavMesh::kMaxPath);
    polysAround.assign(polys.begin(), polys.begin() + count);
}

// ---- Small steps

namespace {

constexpr float kStepSize = 0.5f, kArrived = 0.01f;

// A flat cylinder rather than a sphere, so that height can be judged more loosely than distance.
bool IsNear(const LTVector& a, const LTVector& b, float radius, float height) {
    return HorizontalDistanceSqr(a, b) < radius * radius && std::abs(a.y - b.y) < height;
}

/// The polygons that are still ahead.
class Corridor {
public:
    Corridor(const NavMesh& mesh, const NavMesh::PolyPath& polys, int count)
        : m_Mesh(mesh), m_Polys(polys.begin(), polys.begin() + count) {}

    bool IsEmpty() const { return m_Polys.empty(); }
    // Needs a corridor that isn't empty; FindSmoothPath checks this before each round.
    dtPolyRef First() const { return m_Polys.front(); }

    struct Steer {
        LTVector point;
        unsigned char flags;
        dtPolyRef ref;
    };
    /// The next corner that isn't reached yet.
    std::optional<Steer> FindSteer(const LTVector& position, const LTVector& target) const {
        constexpr int kCorners = 3;
        // So large that in effect the horizontal distance alone decides whether a corner is
        // reached.
        constexpr float kSameFloor = 1000;
        std::array<LTVector, kCorners> corners;
        std::array<unsigned char, kCorners> flags;
        std::array<dtPolyRef, kCorners> refs;
        int count = 0;
        m_Mesh.Query().findStraightPath(&position.x, &target.x, m_Polys.data(), static_cast<int>(m_Polys.size()),
                                        &corners[0].x, flags.data(), refs.data(), &count, kCorners);
        for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
            // The first corner is usually the position itself and is skipped as reached. A
            // connection is answered even at no distance, or it would never be crossed. The corner
            // takes the height of the position, which makes the step level.
            if ((flags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) || !IsNear(corners[i], position, kArrived, kSameFloor))
                return Steer{{corners[i].x, position.y, corners[i].z}, flags[i], refs[i]};
        }
        // Nothing is left to walk to, as when start and target are the same point.
        return {};
    }

    /// Moves over the ground, and leaves behind what was walked through.
    LTVector Walk(const LTVector& from, const LTVector& to) {
        constexpr int kMostVisited = 16;
        std::array<dtPolyRef, kMostVisited> visited;
        int count = 0;
        LTVector result = from;
        // Keeps the step on the mesh, sliding along its edges, so the result can fall short of the
        // wish. The height isn't corrected by this call.
        m_Mesh.Query().moveAlongSurface(First(), &from.x, &to.x, &m_Mesh.Filter(), &result.x, visited.data(), &count,
                                        kMostVisited);
        // Must come before the height is read, since it makes the polygon where the step ended the
        // first one.
        Merge(std::span(visited).first(static_cast<std::size_t>(count)));
        m_Mesh.Query().getPolyHeight(First(), &result.x, &result.y);
        return result;
    }

    /// Drops everything up to that polygon, and answers the one before it.
    dtPolyRef DropUpTo(dtPolyRef ref) {
        dtPolyRef previous = 0;
        // With 5, 7, 9, 12 and a wanted 9, it drops the first three, answers 7 and leaves 12. The
        // answer is 0 if the wanted one is first; if it isn't there at all, the corridor ends up
        // empty.
        while (!m_Polys.empty()) {
            const dtPolyRef first = m_Polys.front();
            m_Polys.erase(m_Polys.begin());
            if (first == ref) break;
            previous = first;
        }
        return previous;
    }

private:
    /// The way begins where the walk has ended, by the last polygon that both have.
    void Merge(std::span<const dtPolyRef> visited) {
        // Searched from the far end, so that as much as possible is cut. With 1, 2, 3, 4 ahead and
        // 1, 2, 8 visited, the last shared one is 2: the corridor becomes 8, 2, 3, 4, which leads
        // back from the detour. If nothing is shared, it stays as it is.
        for (std::size_t i = m_Polys.size(); i-- > 0;) {
            const auto met = std::find(visited.rbegin(), visited.rend(), m_Polys[i]);
            if (met == visited.rend()) continue;
            m_Polys.erase(m_Polys.begin(), m_Polys.begin() + static_cast<std::ptrdiff_t>(i) + 1);
            const std::vector<dtPolyRef> ahead(visited.rbegin(), met + 1);
            m_Polys.insert(m_Polys.begin(), ahead.begin(), ahead.end());
            return;
        }
    }

    const NavMesh& m_Mesh;
    std::vector<dtPolyRef> m_Polys;
};

}  // namespace

void NavMeshTesterTool::FindSmoothPath(const LTVector& start, const LTVector& end) {
    if (!m_nStartPoly || !m_nEndPoly) return;
    NavMesh::PolyPath polys;
    const int count = m_pMesh->FindPolyPath(m_nStartPoly, m_nEndPoly, start, end, polys);
    if (count == 0) return;
    const dtNavMeshQuery& query = m_pMesh->Query();
    LTVector position, target;
    query.closestPointOnPoly(polys[0], &start.x, &position.x, nullptr);
    // Taken on the last polygon of the path, so the target is a place that the corridor leads to.
    query.closestPointOnPoly(polys[static_cast<std::size_t>(count - 1)], &end.x, &target.x, nullptr);
    const auto add = [&](const LTVector& point) {
        // Has its own, higher limit and so goes past AddPoint, which stops at 256.
        if (route.size() < kMaxSmoothPath) route.push_back({.position = point});
    };

    Corridor corridor(*m_pMesh, polys, count);
    add(position);
    // Each round adds a point or leaves the loop, so the limit on points also ends a walk that
    // gets stuck.
    while (!corridor.IsEmpty() && route.size() < kMaxSmoothPath) {
        const auto steer = corridor.FindSteer(position, target);
        if (!steer) break;
        const bool isEnd = steer->flags & DT_STRAIGHTPATH_END;
        const bool isConnection = steer->flags & DT_STRAIGHTPATH_OFFMESH_CONNECTION;
        const LTVector way = steer->point - position;
        const float length = VectorLength(way);
        // With 2 to go the part is 0.25, a step of 0.5. With 0.3 to go to the end or a connection
        // it is 1, which lands on it instead of beyond. That also avoids dividing by 0 when
        // already standing on a connection.
        const float part = (isEnd || isConnection) && length < kStepSize ? 1 : kStepSize / length;
        position = corridor.Walk(position, position + way * part);

        if (isEnd && IsNear(position, steer->point, kArrived, 1)) {
            add(target);
            break;
        }
        if (isConnection && IsNear(position, steer->point, kArrived, 1)) {
            // The polygon before the connection tells the library from which side it is entered,
            // and so which end is the near one.
            const dtPolyRef previous = corridor.DropUpTo(steer->ref);
            LTVector from, to;
            if (dtStatusSucceed(
                    m_pMesh->Mesh().getOffMeshConnectionPolyEndPoints(previous, steer->ref, &from.x, &to.x))) {
                add(from);
                // With 6 points so far, the first add makes 7 and the second 8, so the far side
                // begins a new pair.
                if (route.size() % 2 == 1) add(from);  // whoever draws the path takes two points for a line
                position = to;
                if (!corridor.IsEmpty()) query.getPolyHeight(corridor.First(), &position.x, &position.y);
            }
        }
        add(position);
    }
}
