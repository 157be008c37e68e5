/*
 * Holds one Detour mesh of a single tile and answers which polygon lies nearest to a point,
 * whether a vertical line meets ground, and which polygons lead from a start to a goal. The point
 * queries take candidates from QueryPolysAround and measure them here. FindPolyPath runs an A*
 * search: Search takes the cheapest node from the queue, Expand prices its neighbours, and the way
 * is read back through the parents and cut at the first closed polygon. The nodes live in m_Nodes
 * and m_Open, which the next search clears, so two searches can't share a mesh at the same time.
 */
#include "nav/nav_mesh.h"

#include "nav/reach.h"
#include "shell/math.h"

#include <algorithm>
#include <limits>

namespace {

constexpr int kMaxCandidates = 128;
// Just under 1, while no cost in the table below is less than 1, so the estimate stays under the
// cost of a straight line to the goal.
constexpr float kHeuristicScale = 0.999f;
// Cost for a unit of length, by area number: 10 units cost 100 in area 1 and 15 in area 5. Areas
// past the table keep the library's default of 1.
constexpr float kAreaCosts[] = {1, 10, 1, 1, 2, 1.5f};

LTVector ToVector(const float* point) { return {point[0], point[1], point[2]}; }
void SetPlace(dtNode& node, const LTVector& place) {
    node.pos[0] = place.x;
    node.pos[1] = place.y;
    node.pos[2] = place.z;
}

bool IsPassable(const dtPoly& poly, const dtQueryFilter& filter) {
    return (poly.flags & filter.getIncludeFlags()) && !(poly.flags & filter.getExcludeFlags());
}

/// The line from `top` to `bottom`, met from the side that the triangle faces.
bool MeetsTriangle(const LTVector& top, const LTVector& bottom, const LTVector& a, const LTVector& b,
                   const LTVector& c) {
    const LTVector way = top - bottom, normal = CrossProduct(b - a, c - a);
    const float depth = DotProduct3(way, normal);
    // Zero means that the line runs along the plane or the triangle has no area, negative that it
    // comes from behind. The negated test drops NaN too.
    if (!(depth > 0)) return false;
    const float time = DotProduct3(top - a, normal);
    if (time < 0 || time > depth) return false;
    const LTVector side = CrossProduct(way, top - a);
    const float v = DotProduct3(c - a, side), w = -DotProduct3(b - a, side);
    // The weights are scaled by depth as well, so their sum is held against depth and not 1. A hit
    // on an edge counts.
    return v >= 0 && w >= 0 && v + w <= depth;
}

}  // namespace

NavMesh::NavMesh() {
    for (int area = 0; area < static_cast<int>(std::size(kAreaCosts)); ++area)
        m_Filter.setAreaCost(area, kAreaCosts[area]);
}

std::unique_ptr<NavMesh> NavMesh::Create(std::vector<std::byte> data, std::string& problem) {
    std::unique_ptr<NavMesh> mesh(new NavMesh);
    // The bytes move in before init, because the library keeps pointers into them. The flags of 0
    // below leave freeing them to m_Data.
    mesh->m_Data = std::move(data);
    const dtStatus status = mesh->m_Mesh.init(reinterpret_cast<unsigned char*>(mesh->m_Data.data()),
                                              static_cast<int>(mesh->m_Data.size()), 0);
    // The query keeps the address of m_Mesh, so the object must stay where it was made.
    if (dtStatusSucceed(status) && dtStatusSucceed(mesh->m_Query.init(&mesh->m_Mesh, kSearchNodes))) return mesh;
    problem = "Could not init Detour navmesh";
    return nullptr;
}

std::span<const dtPolyRef> NavMesh::QueryPolysAround(const LTVector& centre, const LTVector& halfExtents,
                                                     std::span<dtPolyRef> refs) const {
    if (!IsInReach(centre)) return {};
    // Stays 0 if the library refuses the query, which makes the answer empty. The answer is a view
    // of the caller's buffer.
    int count = 0;
    m_Query.queryPolygons(&centre.x, &halfExtents.x, &m_Filter, refs.data(), &count, static_cast<int>(refs.size()));
    return refs.first(static_cast<std::size_t>(count));
}

dtPolyRef NavMesh::FindNearestMeshPoly(const LTVector& centre, const LTVector& halfExtents) const {
    std::array<dtPolyRef, kMaxCandidates> refs;
    dtPolyRef nearest = 0;
    float best = std::numeric_limits<float>::max();
    for (const dtPolyRef ref : QueryPolysAround(centre, halfExtents, refs)) {
        // Cheap test first, to save the library call. It drops only polygons that are farther away
        // than the best so far.
        if (IsFartherAside(PolyOf(ref), centre, best)) continue;
        const float distance = DistanceSqr(ref, centre);
        if (!(distance <= best)) continue;  // of equal ones the last
        best = distance;
        nearest = ref;
    }
    return nearest;
}

/// Bots ask for many places in every frame. So this measures the few closed polygons first: one open polygon that is
/// nearer than they are decides, and those that lie too far aside need no closer look.
bool NavMesh::IsNearestPolyBlocked(const LTVector& centre, const LTVector& halfExtents) const {
    std::array<dtPolyRef, kMaxCandidates> buffer;
    const std::span<const dtPolyRef> refs = QueryPolysAround(centre, halfExtents, buffer);
    float best = std::numeric_limits<float>::max();
    std::size_t nearest = refs.size();
    for (std::size_t i = 0; i < refs.size(); ++i) {
        if (!IsPolyBlocked(refs[i])) continue;
        const float distance = DistanceSqr(refs[i], centre);
        if (!(distance <= best)) continue;
        best = distance;
        nearest = i;
    }
    if (nearest == refs.size()) return false;
    for (std::size_t i = 0; i < refs.size(); ++i) {
        if (IsPolyBlocked(refs[i]) || IsFartherAside(PolyOf(refs[i]), centre, best)) continue;
        const float distance = DistanceSqr(refs[i], centre);
        // Ties go to the later one, as in FindNearestMeshPoly: if the closed polygon has index 2,
        // an equally distant open one wins at index 5 but not at index 1.
        if (distance < best || (distance == best && i > nearest)) return false;
    }
    return true;
}

/// Infinite for one that the library refuses.
float NavMesh::DistanceSqr(dtPolyRef ref, const LTVector& point) const {
    LTVector closest;
    // Infinity loses each comparison with the callers' best, which starts at the largest finite
    // number.
    if (dtStatusFailed(m_Query.closestPointOnPoly(ref, &point.x, &closest.x, nullptr)))
        return std::numeric_limits<float>::infinity();
    return VectorDistanceSqr(closest, point);
}

/// Seen from above, the whole polygon is surely farther away than that.
bool NavMesh::IsFartherAside(const dtPoly& poly, const LTVector& point, float distanceSqr) const {
    constexpr float kRounding = 1;
    constexpr float kFar = std::numeric_limits<float>::max();
    float left = kFar, right = -kFar, near = kFar, far = -kFar;
    for (const unsigned short corner : std::span(poly.verts, poly.vertCount)) {
        const float* const place = &Tile().verts[corner * 3];
        left = std::min(left, place[0]);
        right = std::max(right, place[0]);
        near = std::min(near, place[2]);
        far = std::max(far, place[2]);
    }
    // The slack of 1 keeps rounding from dropping a polygon that is really nearer. For corners
    // from x 10 to 20 and a point at x 4, the gap of 6 counts as 5, so this axis adds 25 and not
    // 36. Between the corners it adds 0.
    const float x = std::max({left - point.x, point.x - right, kRounding}) - kRounding;
    const float z = std::max({near - point.z, point.z - far, kRounding}) - kRounding;
    return x * x + z * z > distanceSqr;
}

bool NavMesh::HasGroundAt(const LTVector& point, const LTVector& below, const LTVector& above) const {
    if (!IsInReach(point)) return false;
    const LTVector top{point.x, point.y + above.y, point.z}, bottom{point.x, point.y - below.y, point.z};
    const dtMeshTile& tile = Tile();
    std::array<dtPolyRef, kMaxCandidates> refs;
    // The box spans the line exactly in height: with 10 below and 50 above, its centre lies 20
    // over the point and its half height is 30. Its width only gathers candidates.
    for (const dtPolyRef ref : QueryPolysAround(point + (above - below) * 0.5f, (above + below) * 0.5f, refs)) {
        const dtPoly& poly = PolyOf(ref);
        const dtPolyDetail& detail = tile.detailMeshes[m_Mesh.decodePolyIdPoly(ref)];
        const auto corner = [&](unsigned char index) {
            // Indices count the polygon's own corners first, then its extra detail vertices. With
            // 5 corners and a vertBase of 40, index 3 is the polygon's corner 3 and index 6 is
            // detail vertex 41.
            return ToVector(index < poly.vertCount ? &tile.verts[poly.verts[index] * 3]
                                                   : &tile.detailVerts[(detail.vertBase + index - poly.vertCount) * 3]);
        };
        for (unsigned i = 0; i < detail.triCount; ++i) {
            const unsigned char* const triangle = &tile.detailTris[(detail.triBase + i) * 4];
            if (MeetsTriangle(top, bottom, corner(triangle[0]), corner(triangle[1]), corner(triangle[2]))) return true;
        }
    }
    return false;
}

// ---- Ways

/// The middle of what two neighbours share: an edge, or the end of a connection.
bool NavMesh::GetPortalMiddle(dtPolyRef from, const dtLink& link, LTVector& middle) const {
    const dtMeshTile& tile = Tile();
    const dtPoly &poly = PolyOf(from), &next = PolyOf(link.ref);
    const auto corner = [&](const dtPoly& of, unsigned index) { return ToVector(&tile.verts[of.verts[index] * 3]); };
    if (poly.getType() == DT_POLYTYPE_OFFMESH_CONNECTION) {
        middle = corner(poly, link.edge);
        return true;
    }
    if (next.getType() == DT_POLYTYPE_OFFMESH_CONNECTION) {
        // The ground polygon's link doesn't tell which end of the connection it touches, so the
        // connection's own link back to it has to. Without one, Expand skips this neighbour.
        for (unsigned i = next.firstLink; i != DT_NULL_LINK; i = tile.links[i].next) {
            if (tile.links[i].ref != from) continue;
            middle = corner(next, tile.links[i].edge);
            return true;
        }
        return false;
    }
    // Edge i runs from corner i to the next, and the last wraps round: edge 4 of 5 joins corners 4
    // and 0.
    middle = (corner(poly, link.edge) + corner(poly, (link.edge + 1u) % poly.vertCount)) * 0.5f;
    return true;
}

int NavMesh::FindPolyPath(dtPolyRef start, dtPolyRef goal, const LTVector& startPos, const LTVector& goalPos,
                          PolyPath& path) {
    if (!m_Mesh.isValidPolyRef(start) || !m_Mesh.isValidPolyRef(goal)) return 0;
    goalReached = true;
    blockedPolyMet = false;
    startPolyBlocked = IsPolyBlocked(start);
    if (startPolyBlocked) return 0;
    if (start == goal) {
        path[0] = start;
        return 1;
    }

    std::array<const dtNode*, kSearchNodes> way;
    std::size_t length = 0;
    // Runs from the end of the way to the start, whose parent index of 0 yields null and ends the
    // loop.
    for (const dtNode* node = Search(start, goal, startPos, goalPos); node && length < way.size();
         node = m_Nodes.getNodeAtIdx(node->pidx))
        way[length++] = node;

    goalReached = false;
    int count = 0;
    // Read backwards, so the start comes first. The goal counts as reached only if it gets into
    // the path: of a way of 300 polygons 256 are returned, and goalReached stays false.
    while (length > 0 && count < kMaxPath) {
        const dtPolyRef ref = way[--length]->id;
        if (IsPolyBlocked(ref)) break;
        if (ref == goal) goalReached = true;
        path[static_cast<std::size_t>(count++)] = ref;
    }
    return count;
}

/// The node that is the goal, or the nearest to it.
const dtNode* NavMesh::Search(dtPolyRef start, dtPolyRef goal, const LTVector& startPos, const LTVector& goalPos) {
    m_Nodes.clear();
    m_Open.clear();
    dtNode* const first = m_Nodes.getNode(start);
    first->pidx = 0;
    first->cost = 0;
    first->total = VectorDistance(startPos, goalPos) * kHeuristicScale;
    first->flags = DT_NODE_OPEN;
    SetPlace(*first, startPos);
    m_Open.push(first);

    const dtNode* best = first;
    float bestCost = first->total;
    while (!m_Open.empty()) {
        dtNode& node = *m_Open.pop();
        node.flags = DT_NODE_CLOSED;
        // Tested before the goal, so a closed goal is never returned as found. Closed polygons are
        // queued like others but not expanded, so no way leads through them.
        if (IsPolyBlocked(node.id)) {
            blockedPolyMet = true;
            continue;
        }
        if (node.id == goal) return &node;
        Expand(node, goal, goalPos, best, bestCost);
    }
    return best;
}

void NavMesh::Expand(dtNode& node, dtPolyRef goal, const LTVector& goalPos, const dtNode*& best, float& bestCost) {
    const dtMeshTile& tile = Tile();
    const dtPoly& poly = PolyOf(node.id);
    const dtNode* const parent = m_Nodes.getNodeAtIdx(node.pidx);
    const float areaCost = m_Filter.getAreaCost(poly.getArea());
    for (unsigned i = poly.firstLink; i != DT_NULL_LINK; i = tile.links[i].next) {
        const dtLink& link = tile.links[i];
        LTVector portal;
        if (!link.ref || (parent && link.ref == parent->id) || !IsPassable(PolyOf(link.ref), m_Filter) ||
            !GetPortalMiddle(node.id, link, portal))
            continue;
        // The stretch up to the portal lies in this node's polygon and is priced by its area: 3
        // units in area 1 add 30.
        float cost = node.cost + VectorDistance(ToVector(node.pos), portal) * areaCost, heuristic = 0;
        // The goal gets its last stretch as real cost and no estimate, so its total is the price
        // of the whole way.
        if (link.ref == goal)
            cost += VectorDistance(portal, goalPos) * m_Filter.getAreaCost(PolyOf(goal).getArea());
        else
            heuristic = VectorDistance(portal, goalPos) * kHeuristicScale;
        const float total = cost + heuristic;

        dtNode* const next = m_Nodes.getNode(link.ref);
        // Null means that the pool is full: the neighbour is left out and the search goes on with
        // the nodes it has. Flags of 0 mark a fresh node. Others, even closed ones, are taken up
        // again only for a strictly lower total.
        if (!next || (next->flags != 0 && total >= next->total)) continue;
        next->pidx = m_Nodes.getNodeIdx(&node);
        next->cost = cost;
        next->total = total;
        SetPlace(*next, portal);
        // A node that is still queued must be moved, since a second push would queue it twice.
        // Moving works towards the front only, which fits because its total has just dropped.
        if (next->flags == DT_NODE_OPEN) {
            m_Open.modify(next);
        } else {
            next->flags = DT_NODE_OPEN;
            m_Open.push(next);
        }
        // Only the estimate counts here, not the cost so far. The goal has 0, so a closed goal
        // still becomes the best end, and FindPolyPath then cuts the way in front of it.
        if (heuristic < bestCost) {
            bestCost = heuristic;
            best = next;
        }
    }
}
