// Brings a creep to its volume. Only the clients see it: the server keeps its route and its time.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <vector>

class WaveCreep;

class CargoHelicopter {
public:
    explicit CargoHelicopter(WaveCreep& creep);

    void PlanRoute();
    void Launch();  ///< nothing after the first time for a route
    void Update();
    void SendStateToClient(HCLIENT client) const;  ///< of a flight in progress

    float GetFlightTime() const { return m_fRouteLength + kLandingTime; }  ///< milliseconds: one for each cm

private:
    static constexpr std::size_t kPointCount = 20;
    static constexpr float kLandingTime = 5000;

    void PlanOrdinaryRoute(int volumeIndex);
    void PlanOneWayRoute(int volumeIndex);
    void AddPoint(std::uint8_t point);
    void Land();
    static void KillBelow(const LTVector& place);
    void SendFlight(HCLIENT client, std::uint32_t elapsed, std::uint8_t landing) const;

    WaveCreep& m_Creep;
    std::array<LTVector, kPointCount> m_Points{};  ///< where the level has them
    std::vector<std::uint8_t> m_Pool;              ///< points that a route may take
    std::vector<std::uint8_t> m_Route;
    float m_fRouteLength = 0;
    TimeController m_Flight;
    std::uint32_t m_nLaunchTime = 0;
    bool m_bLaunched = false;
};
