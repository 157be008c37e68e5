// Zones by which monsters and start points are chosen. They enter by themselves once all objects of a level exist.
#pragma once

#include "engine/types.h"

#include <array>
#include <map>
#include <span>

// Both look a zone up among the containers of an object: the first one that they know counts, -1 for none. Of zones
// with the same number the last one counts.

/// How full these are decides which start point a player gets.
class CActiveRespawnZoneMgr {
public:
    static CActiveRespawnZoneMgr& GetInstance();

    void Clear();
    void Register(HOBJECT object, int zone, const std::array<int, 4>& nearZones);
    int GetZoneCount() const { return static_cast<int>(m_NearZones.size()); }
    void GetNearIndices(int zone, std::array<int, 4>& out) const;  ///< an unknown zone changes nothing
    int FindZoneIndex(const std::array<HOBJECT, 5>& containers) const;

private:
    std::map<HOBJECT, int> m_Zones;
    std::map<int, std::array<int, 4>> m_NearZones;  ///< -1 for none
};

/// Where monsters step aside.
class CSubAIDodgeZoneMgr {
public:
    static CSubAIDodgeZoneMgr& GetInstance();

    void Clear();
    void Register(HOBJECT object, int zone, const std::array<int, 10>& nearZones);
    bool HasZones() const { return !m_Zones.empty(); }
    int FindZoneIndex(const std::array<HOBJECT, 5>& containers) const;
    void MarkNearZones(int zone, std::span<int> marks) const;  ///< sets 1 for each neighbour that has a mark

private:
    struct Zone {
        HOBJECT m_hObject;
        std::array<int, 10> m_NearZones;  ///< -1 for none
    };
    std::map<int, Zone> m_Zones;
};
