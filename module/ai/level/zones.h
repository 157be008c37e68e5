// Zones by which monsters and start points are chosen. They enter by themselves once all objects of a level exist.
#pragma once

#include "engine/types.h"

#include <array>

// Both look a zone up among the containers of an object: the first one that they know counts, -1 for none.

class CActiveRespawnZoneMgr {
public:
    static CActiveRespawnZoneMgr& GetInstance();

    void Clear();
    int GetZoneCount() const;
    void GetNearIndices(int zone, std::array<int, 4>& out) const;  ///< an unknown zone changes nothing
    int FindZoneIndex(const std::array<HOBJECT, 5>& containers) const;
};

class CSubAIDodgeZoneMgr {
public:
    static CSubAIDodgeZoneMgr& GetInstance();

    void Clear();
    bool HasZones() const;
    int FindZoneIndex(const std::array<HOBJECT, 5>& containers) const;
};
