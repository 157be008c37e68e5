// What bots know of the current map beside its path points, and their questions about places.
#pragma once

#include "engine/types.h"
#include "shell/math.h"
#include "shell/singleton.h"

#include <array>
#include <limits>

struct BotMovePath;

/// Where a team starts.
struct ABTeamArea {
    Box box;
    LTVector centre;
    LTVector direction;  ///< towards the other team's start; zero when there is none
};

class ABMapInfo : public CSingleton<ABMapInfo> {
public:
    void Init();  ///< when a map has been chosen, after its meshes have been loaded

    const ABTeamArea& GetTeamArea(int team) const { return m_Teams[team == 1]; }
    bool IsOnNavMesh(const LTVector& point) const;

    // Points are path points, by their numbers; -1 for none.

    int GetFirstPointOfArea(int area) const;
    int FindNearestPathPoint(const LTVector& point) const;
    int GetForwardArea(int team, const LTVector& point) const;  ///< the nearest towards the other team, -1 for none

    // A way goes into the path, unless that is null. False when there is none, and the path stays as it was.

    bool GetFilePath(int fromPoint, int toPoint, BotMovePath* path) const;
    bool FindNavPath(const LTVector& from, const LTVector& to, BotMovePath* path) const;

    float lowestY = std::numeric_limits<float>::max();  ///< of all path points and starts

private:
    void InitToolPosY();
    void InitStartPoints();
    void InitTeamDirections();

    std::array<ABTeamArea, 2> m_Teams;
};
