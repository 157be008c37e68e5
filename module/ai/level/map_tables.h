// Points, regions and nodes of a level that the AI modes use. The level's objects enter them while it comes to life.
#pragma once

#include "engine/types.h"

#include <map>

class AIFlyNode;

/// A later node of the same index replaces the earlier one.
class AIFlyNodeManager {
public:
    void Clear() { m_Nodes.clear(); }
    void Register(const AIFlyNode& node);
    AIFlyNode* Find(int index) const;  ///< null for none

private:
    std::map<int, HOBJECT> m_Nodes;
};

class AIMapNodeManager {
public:
    void Clear();
};

class AIMapPointManager {
public:
    void Clear();
};

class AIMapRegionManager {
public:
    void Clear();
    void BuildPointLists();  ///< when the first client enters the world
};

struct AIRespawnPointData {
    LTVector m_vPosition;
    LTRotation m_rRotation;
    int m_nIndex = 0;
};

/// From where monsters jump into the level.
struct AeroRespawnInfo {
    LTRotation m_rRotation;
    int m_nIndex = 0;
    int m_nEndPoint = 0;  ///< number of the respawn point where they land
    float m_fAngle = 0;   ///< degrees above the ground; kLevelAngle: 0, and clients are told this number
    float m_fSpeed = 0;
    LTVector m_vStart;

    // The newest jump.
    LTVector m_vTarget;
    float m_fLaunchAngle = 0;  ///< radians, or kLevelAngle
    float m_fLaunchSpeed = 0;
    float m_fGravity = 0;
    float m_fFlightTime = 0;  ///< seconds

    static constexpr float kLevelAngle = -90;
};

/// The first one of a number stays.
class AIRespawnPointManager {
public:
    void Clear();
    void AddRespawnPoint(int number, const AIRespawnPointData& point) { m_Points.try_emplace(number, point); }
    void AddAeroRespawnInfo(int number, const AeroRespawnInfo& info) { m_AeroPoints.try_emplace(number, info); }
    AIRespawnPointData* FindRespawnPoint(int number);  ///< null for none
    AeroRespawnInfo* FindAeroRespawnInfo(int number);  ///< the same

    /// The jump to a place. Nothing changes when there is no way to get there.
    void ComputeAeroLaunch(int number, const LTVector& target);

private:
    std::map<int, AIRespawnPointData> m_Points;
    std::map<int, AeroRespawnInfo> m_AeroPoints;
};

class MoveLimitPointManager {
public:
    void Clear();
};
