// Straight paths: walks over the mesh, and between them ways along walls.
#include "nav/query_tool.h"

#include "shell/math.h"

#include <algorithm>

namespace {

constexpr LTVector kPickExtents{400, 800, 400};
// Smaller than the box for picking, so a point off the mesh may find a polygon in Recalc and none
// in HasPath.
constexpr LTVector kReachExtents{100, 200, 100};
constexpr LTVector kStep{0, 200, 0};

}  // namespace

dtPolyRef NavMeshTesterTool::FindPoly(const LTVector& point) const {
    return m_pMesh->FindNearestMeshPoly(point, kPickExtents);
}

void NavMeshTesterTool::Recalc(const LTVector& start, const LTVector& end, const CurrentPath& current) {
    // Emptied before the mesh is tested, so that without a mesh no old route is taken for a new
    // one.
    route.clear();
    polysAround.clear();
    wallHit = {};
    wallDistance = 0;
    if (!m_pMesh) return;
    m_pMesh->ForgetSearch();
    // Both are looked up for every mode. 0 stands for none, and the queries that depend on one
    // test it themselves.
    m_nStartPoly = FindPoly(start);
    m_nEndPoly = FindPoly(end);
    switch (mode) {
        case kSmoothPath: return FindSmoothPath(start, end);
        case kStraightPath: return FindRoute(start, end, current);
        case kRaycast: return CastRay(start, end);
        case kWallDistance: return FindWall(start);
        case kPolysAround: return FindPolysAround(start, end);
        default: return;
    }
}

bool NavMeshTesterTool::HasPath(const LTVector& from, const LTVector& to) {
    if (!m_pMesh) return false;
    // Shares the search state with Recalc, but leaves the results of the last query alone.
    m_pMesh->ForgetSearch();
    NavMesh::PolyPath polys;
    return m_pMesh->FindPolyPath(m_pMesh->FindNearestMeshPoly(from, kReachExtents),
                                 m_pMesh->FindNearestMeshPoly(to, kReachExtents), from, to, polys) > 0;
}

bool NavMeshTesterTool::IsPointOnMesh(const LTVector& point) const {
    return m_pMesh && m_pMesh->HasGroundAt(point, kStep, kStep);
}

bool NavMeshTesterTool::IsPointBlocked(const LTVector& point) const {
    // The groups are asked first, which spares the search for the nearest polygon on maps without
    // any.
    return m_pMesh && m_pMesh->groups.HasPolygons() && m_pMesh->IsNearestPolyBlocked(point, kPickExtents);
}

void NavMeshTesterTool::FindRoute(LTVector start, const LTVector& end, const CurrentPath& current) {
    // The start is a copy that ResumeLink may move to the end of the wall, so this has to come
    // before the walk is planned.
    const int node = ResumeLink(start, end, current);
    if (node != -1 && AddWayFromLink(node, start, end)) return;
    AddWalk(m_nStartPoly, m_nEndPoly, start, start, end);
}

/// Whoever is on a wall goes on from the node that he has passed: to the end of the wall, where the rest begins. The
/// answer is the node there, -1 for everybody else.
int NavMeshTesterTool::ResumeLink(LTVector& start, const LTVector& end, const CurrentPath& current) {
    // The shortest of the lists and the route limit decides, so the index is good for both lists.
    const int count = static_cast<int>(std::min({current.flags.size(), current.keys.size(), kMaxRoute}));
    // The last point is left out too, as no way goes on from it.
    if (current.index < 0 || current.index >= count - 1) return -1;
    if (current.flags[static_cast<std::size_t>(current.index)] != kWallLink) return -1;
    // Points between two nodes have the key -1. With keys 4, -1, -1 and index 2, this goes back to
    // 0 and finds node 4.
    int passed = current.index;
    while (passed > 0 && current.keys[static_cast<std::size_t>(passed)] == -1) --passed;
    const int node = current.keys[static_cast<std::size_t>(passed)];
    // With no way along the wall, the start stays where it is and the node itself is the answer.
    if (!links.PathToRandomGroupMember(node, end, m_LinkPath)) return node;
    start = m_LinkPath.back().position;
    // Kept apart, because AddWayFromLink fills the same list again.
    const int last = m_LinkPath.back().key;
    AddLinks(m_LinkPath);
    return last;
}

/// False when the mesh has no way from there.
bool NavMeshTesterTool::AddWayFromLink(int node, const LTVector& start, const LTVector& end) {
    if (!links.GetNodeByIndex(node)) return false;
    LTVector from = start;
    // Without a way to a group member, the walk simply begins at the start.
    if (links.PathToRandomGroupMember(node, end, m_LinkPath)) {
        AddLinks(m_LinkPath);
        from = m_LinkPath.back().position;
    }
    return AddWalk(FindPoly(from), FindPoly(end), start, from, end);
}

/// False when there is no way.
bool NavMeshTesterTool::AddWalk(dtPolyRef from, dtPolyRef to, const LTVector& searchStart, const LTVector& start,
                                const LTVector& end) {
    NavMesh::PolyPath polys;
    // The polygons are searched from one point and the corners laid from another: after a wall,
    // these are its beginning and its end.
    const int polyCount = m_pMesh->FindPolyPath(from, to, searchStart, end, polys);
    if (polyCount == 0) return false;
    std::array<LTVector, kMaxRoute> points;
    std::array<unsigned char, kMaxRoute> flags;
    std::array<dtPolyRef, kMaxRoute> refs;
    int count = 0;
    m_pMesh->Query().findStraightPath(&start.x, &end.x, polys.data(), polyCount, &points[0].x, flags.data(),
                                      refs.data(), &count, kMaxRoute);
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        // The library's flags for start, end and connection are 1, 2 and 4, the same as in
        // PointFlag, so they are stored as they come.
        if (flags[i] == DT_STRAIGHTPATH_OFFMESH_CONNECTION)
            AddOffMeshPoint(points[i], refs[i]);
        else
            AddPoint({.position = points[i], .flag = flags[i]});
    }
    return true;
}

/// A connection that leads to a wall becomes the way along it.
void NavMeshTesterTool::AddOffMeshPoint(const LTVector& point, dtPolyRef connection) {
    int entry = -1, exit = -1;
    // Wall links go by the number of the polygon within its tile, not by the whole reference.
    const std::uint32_t key = m_pMesh->Mesh().decodePolyIdPoly(connection);
    // If either step fails, the connection stays a plain one, and the path is still whole.
    if (!links.FindEntryExitNodes(key, point, entry, exit) || !links.BuildNodePath(entry, exit, m_LinkPath))
        return AddPoint({.position = point, .flag = kOffMesh});
    // The way begins on the ground, so its first point gets the upright normal that points off a
    // wall have.
    m_LinkPath.front().normal = {0, 1, 0};
    AddLinks(m_LinkPath);
}

void NavMeshTesterTool::AddLinks(std::span<const NavLinkPoint> points) {
    // The key goes along because ResumeLink needs it when this route comes back as the current
    // path.
    for (const NavLinkPoint& point : points)
        AddPoint({.position = point.position, .flag = kWallLink, .linkVector = point.normal, .linkKey = point.key});
}
