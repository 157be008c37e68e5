// Points, regions and nodes of a level that the AI modes use. The level's objects enter them while it comes to life.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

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

/// Of a chain of nodes; -1 ends it.
struct AIMapNodeInfo {
    LTVector m_vPosition;
    int m_nIndex = -1;
    int m_nNextIndex = -1;
};

/// The first one of an index stays, as in the next table.
class AIMapNodeManager {
public:
    void Clear() { m_Nodes.clear(); }
    void Add(int index, const AIMapNodeInfo& node) { m_Nodes.try_emplace(index, node); }
    AIMapNodeInfo* Find(int index);  ///< null for none

private:
    std::map<int, AIMapNodeInfo> m_Nodes;
};

struct AIMapPointInfo {
    LTVector m_vPosition;
    int m_nIndex = 0;
};

class AIMapPointManager {
public:
    void Clear() { m_Points.clear(); }
    void Add(int index, const AIMapPointInfo& point) { m_Points.try_emplace(static_cast<std::uint32_t>(index), point); }
    AIMapPointInfo* Find(int index);  ///< null for none
    const std::map<std::uint32_t, AIMapPointInfo>& GetPoints() const { return m_Points; }

private:
    std::map<std::uint32_t, AIMapPointInfo> m_Points;
};

struct AIMapRegionInfo {
    std::string m_strName;
    LTVector m_vPosition;
    LTVector m_vMinimum;
    LTVector m_vMaximum;
    std::vector<LTVector> m_Points;  ///< the map points inside, once a client has entered the world
};

class AIMapRegionManager {
public:
    void Clear() { m_Regions.clear(); }
    void Add(AIMapRegionInfo region) { m_Regions.push_back(std::move(region)); }
    int GetCount() const { return static_cast<int>(m_Regions.size()); }
    const AIMapRegionInfo* GetRegion(int region) const;  ///< null for none
    void BuildPointLists();  ///< when the first client enters the world
    /// The region of a place, the first one of several, and the map points inside; null for none.
    const std::vector<LTVector>* FindRegion(const LTVector& point, int* region = nullptr) const;

private:
    std::vector<AIMapRegionInfo> m_Regions;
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

/// From where the soldiers of the Wave mode come.
struct WaveRespawnInfo {
    int m_nIndex = 0;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    int m_nPrototypeId = 0;
    int m_nPattern = 0;
    int m_nWeaponId = 0;
    int m_nStartValue = 0;     ///< seconds until the first squad
    float m_fRespawnTime = 0;  ///< seconds between two squads
    int m_nTeam = 0;
    std::string m_strPath;  ///< its first path point
    int m_nMemberCount = 4;
    int m_nGroupIndex = 0;
};

/// The first one of a number stays.
class AIRespawnPointManager {
public:
    void Clear();
    void AddRespawnPoint(int number, const AIRespawnPointData& point) { m_Points.try_emplace(number, point); }
    void AddAeroRespawnInfo(int number, const AeroRespawnInfo& info) { m_AeroPoints.try_emplace(number, info); }
    void AddWaveRespawnInfo(int number, const WaveRespawnInfo& info) { m_WavePoints.try_emplace(number, info); }
    AIRespawnPointData* FindRespawnPoint(int number);  ///< null for none, as the next two
    AeroRespawnInfo* FindAeroRespawnInfo(int number);
    WaveRespawnInfo* FindWaveRespawnInfo(int number);

    /// The jump to a place. Nothing changes when there is no way to get there.
    void ComputeAeroLaunch(int number, const LTVector& target);

private:
    std::map<int, AIRespawnPointData> m_Points;
    std::map<int, AeroRespawnInfo> m_AeroPoints;
    std::map<int, WaveRespawnInfo> m_WavePoints;
};

/// How far some monsters move: by AI kind, and the floor under -1.
class MoveLimitPointManager : public AIMapPointManager {};
