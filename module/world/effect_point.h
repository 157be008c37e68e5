// Points of a level at which events show effects, and those of the burrows that monsters come out of.
#pragma once

#include "world/point_list.h"

#include <cstdint>
#include <map>

struct AIEventInfo;

class EffectPointList {
public:
    void Clear() { m_Points.Clear(); }
    void Register(HOBJECT point) { m_Points.Add(point); }
    int FindIndex(std::string_view name) const { return m_Points.FindIndex(name); }
    void SendPointData();  ///< all points, to all clients

    /// Starts or ends what an event shows; for everybody when the client is null. False when there is no such point.
    bool StartEffect(const AIEventInfo* event, HCLIENT client);

private:
    PointList m_Points;
};

class BurrowEffectMap {
public:
    void Clear() { m_Points.clear(); }
    void Register(int burrow, HOBJECT point);  ///< the first one of a burrow counts
    void SendPointData();                      ///< by the burrows' numbers

private:
    std::map<int, GAMEPROTO_SC_POINT_DATA::Point> m_Points;
};

/// Monsters come out of a burrow.
void SendBurrowStartEffect(bool start, bool second, int burrow, std::uint16_t number);
