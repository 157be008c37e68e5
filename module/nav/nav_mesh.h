// One navigation mesh with its polygon groups. Points are in its own space: NavMeshManager converts them.
//
// Ways and nearest polygons are searched here and not by the library, because closed polygons end a way, and monsters
// want to know how a search went.
#pragma once

#include "engine/types.h"
#include "nav/polygon_groups.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourNode.h>

#include <array>
#include <cstddef>
#include <memory>
#include <span>
#include <vector>

class NavMesh {
public:
    static constexpr int kMaxPath = 256;
    using PolyPath = std::array<dtPolyRef, kMaxPath>;

    /// Takes the bytes that ConvertMesh has made. Null, with the reason, when the library refuses them.
    static std::unique_ptr<NavMesh> Create(std::vector<std::byte> data, std::string& problem);

    /// Within a box around the point; 0 for none.
    dtPolyRef FindNearestMeshPoly(const LTVector& centre, const LTVector& halfExtents) const;
    bool IsNearestPolyBlocked(const LTVector& centre, const LTVector& halfExtents) const;
    /// Ground somewhere on the vertical line from `below` under the point to `above` over it.
    bool HasGroundAt(const LTVector& point, const LTVector& below, const LTVector& above) const;
    /// How many polygons the way has; 0 for none. It ends as near to the goal as one gets.
    int FindPolyPath(dtPolyRef start, dtPolyRef goal, const LTVector& startPos, const LTVector& goalPos,
                     PolyPath& path);
    bool IsPolyBlocked(dtPolyRef ref) const { return groups.IsPolyBlocked(ref); }

    const dtNavMesh& Mesh() const { return m_Mesh; }
    const dtNavMeshQuery& Query() const { return m_Query; }
    const dtQueryFilter& Filter() const { return m_Filter; }

    PolygonGroupTable groups;

    // How the last FindPolyPath went. One that has no ground at either end leaves them alone.

    bool goalReached = false;
    bool blockedPolyMet = false;
    bool startPolyBlocked = false;
    void ForgetSearch() { goalReached = blockedPolyMet = startPolyBlocked = false; }

private:
    static constexpr int kSearchNodes = 2048;

    NavMesh();
    std::span<const dtPolyRef> QueryPolysAround(const LTVector& centre, const LTVector& halfExtents,
                                                std::span<dtPolyRef> refs) const;
    float DistanceSqr(dtPolyRef ref, const LTVector& point) const;
    bool IsFartherAside(const dtPoly& poly, const LTVector& point, float distanceSqr) const;
    const dtNode* Search(dtPolyRef start, dtPolyRef goal, const LTVector& startPos, const LTVector& goalPos);
    void Expand(dtNode& node, dtPolyRef goal, const LTVector& goalPos, const dtNode*& best, float& bestCost);
    bool GetPortalMiddle(dtPolyRef from, const dtLink& link, LTVector& middle) const;

    const dtMeshTile& Tile() const { return *m_Mesh.getTile(0); }
    const dtPoly& PolyOf(dtPolyRef ref) const { return Tile().polys[m_Mesh.decodePolyIdPoly(ref)]; }

    std::vector<std::byte> m_Data;  ///< the library works in it
    dtNavMesh m_Mesh;
    dtNavMeshQuery m_Query;
    dtQueryFilter m_Filter;
    dtNodePool m_Nodes{kSearchNodes, kSearchNodes / 4};
    dtNodeQueue m_Open{kSearchNodes};
};
