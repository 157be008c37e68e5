// The tower's lift.
#pragma once

#include "engine/types.h"

#include <map>
#include <optional>

class AI3RiveRarivElevator;

/// What belongs to one match.
struct LiftRide {
    int m_nFloorIndex = 0;  ///< where the cabin is or goes; 0 is the top

    enum Phase { kIdle, kLeaving, kRiding, kLeavingForTop } m_ePhase = kIdle;
    float m_fElapsed = 0;  ///< seconds in this phase
};

class AI3RiveRarivElevatorSystem : public LiftRide {
public:
    void Register(
        HOBJECT part);  ///< of the level: cabin, stop or door. One of the same number takes the last one's place
    void BeginMatch();  ///< the cabin is at the top
    void AnnounceToAll() const;
    void SyncClient(HCLIENT client) const;
    void Update(float seconds);
    void DescendToNextFloor();  ///< if there is one
    void ReturnToTop();
    bool IsElevatorMoving() const;

private:
    AI3RiveRarivElevator* FindCabin() const;  ///< null for none
    std::optional<LTVector> FindStop(int floor) const;
    void SendDoors(HCLIENT client, float lowered) const;
    void Begin(Phase phase);

    HOBJECT m_hCabin;
    std::map<int, HOBJECT> m_Hooks, m_Doors;  ///< by index
};
