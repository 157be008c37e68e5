// What the levels of the AI modes mark for the monsters: breakables, doors and places.
#pragma once

#include "engine/types.h"

class CAIMapObjectRegistry {
public:
    void ClearAll();  ///< at world start
    // What bosses may destroy. Both go when the last client has left.
    void FreeBossDestroyRecords();
    void FreeHardBossDestroyRecords();

    // Bombs that come back in some AI levels.
    void DetonateBombBreakables(bool fromRegistry, bool pastLevel);  ///< both flags: only those of the level before
    void UpdateBombBreakables();                                     ///< every frame of a round

    LTVector FindStrikePosition(int index) const;  ///< where bombs fall; zero for none

    // For a player who joins. The last one goes to everybody.
    void SendBossDestroyPositions(HCLIENT client);
    void SendHardBossDestroyPositions(HCLIENT client);
    void SendDropBoxDestroyZones(HCLIENT client);
    void SendWallEffectZones();
};
