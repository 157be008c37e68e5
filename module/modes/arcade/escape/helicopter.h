// The helicopter that comes once the VIP is dead. Only the clients see it: the server knows where on its way it is.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>

class WayPoint;

inline constexpr int kHelicopterPoints = 10;

/// Of the level, "HeliPoint0" to "HeliPoint9"; null where there is none.
const WayPoint* FindHelicopterPoint(int number);

class CHelicopter_EscapeTeamMatch {
public:
    void ResetForRound();  ///< looks up its way, and ends a flight
    void StartFlight();    ///< nothing while it flies, or with less than two points
    void Update();
    void SendStateTo(HCLIENT client) const;  ///< of a flight in progress

private:
    enum FlightState : std::uint8_t { kNoFlight = 0, kFlying = 1, kHolding = 2 };
    struct Point {
        std::uint8_t m_nNumber = 0;  ///< by which clients know it
        LTVector m_vPosition;
        float m_fTime = 0;  ///< seconds to the next one, or that it waits at the last
    };

    void StartLeg(const Point& from, const LTVector& to);
    void EndLeg();
    void Send(HCLIENT client, bool underWay) const;

    boost::container::static_vector<Point, kHelicopterPoints> m_Points;
    FlightState m_eState = kNoFlight;
    std::size_t m_nPoint = 0;  ///< to which it flies
    TimeController m_LegTimer;
    LTVector m_vLegStart, m_vLegEnd;
    LTVector m_vPosition;
};
