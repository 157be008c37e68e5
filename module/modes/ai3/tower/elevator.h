// The tower's lift.
#pragma once

#include "engine/types.h"

class AI3RiveRarivElevatorSystem {
public:
    void AnnounceToAll();
    void SyncClient(HCLIENT client);
    void Update(float seconds);
    void DescendToNextFloor();
    void ReturnToTop();
    bool IsElevatorMoving() const;

    int m_nFloorIndex = 0;  ///< 0 is the top
};
