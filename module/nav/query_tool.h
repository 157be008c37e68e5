// All queries of a slot: its mesh with the wall links, and what the last query has found. Points are in the mesh's
// space.
#pragma once

#include "nav/link_graph.h"
#include "nav/nav_mesh.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

class NavMeshTesterTool {
public:
    enum Mode : unsigned { kSmoothPath, kStraightPath, kRaycast, kWallDistance, kPolysAround };
    enum PointFlag : std::uint32_t { kStart = 1, kEnd = 2, kOffMesh = 4, kWallLink = 8 };

    /// The path that whoever asks is on, and the point of it that he goes to.
    struct CurrentPath {
        int index = 0;
        std::span<const std::uint32_t> flags;
        std::span<const int> keys;
    };

    struct RoutePoint {
        LTVector position;
        std::uint32_t flag = 0;
        LTVector linkVector{0, 1, 0};  ///< for a wall link the normal of the wall
        int linkKey = -1;
    };

    /// Without a mesh every query fails.
    explicit NavMeshTesterTool(std::unique_ptr<NavMesh> mesh) : m_pMesh(std::move(mesh)) {}

    /// Does what the mode says; `current` matters to straight paths only.
    void Recalc(const LTVector& start, const LTVector& end, const CurrentPath& current);
    bool HasPath(const LTVector& from, const LTVector& to);
    bool IsPointOnMesh(const LTVector& point) const;
    bool IsPointBlocked(const LTVector& point) const;

    /// Null without one.
    NavMesh* GetMesh() const { return m_pMesh.get(); }

    unsigned mode = kStraightPath;
    float wallSearchRadius = 0;
    NavLinkGraph links;

    // What the last query has found.

    std::vector<RoutePoint> route;    ///< of modes 0 to 2
    std::optional<LTVector> wallHit;  ///< none within the radius
    LTVector wallNormal;
    float wallDistance = 0;
    std::vector<dtPolyRef> polysAround;

private:
    static constexpr std::size_t kMaxRoute = 256, kMaxSmoothPath = 2048;

    dtPolyRef FindPoly(const LTVector& point) const;

    void FindRoute(LTVector start, const LTVector& end, const CurrentPath& current);
    int ResumeLink(LTVector& start, const LTVector& end, const CurrentPath& current);
    bool AddWayFromLink(int node, const LTVector& start, const LTVector& end);
    bool AddWalk(dtPolyRef from, dtPolyRef to, const LTVector& searchStart, const LTVector& start, const LTVector& end);
    void AddOffMeshPoint(const LTVector& point, dtPolyRef connection);
    void AddLinks(std::span<const NavLinkPoint> points);
    void AddPoint(const RoutePoint& point) {
        if (route.size() < kMaxRoute) route.push_back(point);
    }

    void FindSmoothPath(const LTVector& start, const LTVector& end);
    void CastRay(const LTVector& start, const LTVector& end);
    void FindWall(const LTVector& start);
    void FindPolysAround(const LTVector& start, const LTVector& end);

    std::unique_ptr<NavMesh> m_pMesh;
    dtPolyRef m_nStartPoly = 0, m_nEndPoly = 0;
    std::vector<NavLinkPoint> m_LinkPath;  ///< keeps its memory from query to query
};
