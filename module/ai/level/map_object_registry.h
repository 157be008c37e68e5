// What the levels of the AI modes mark for the monsters: breakables, doors and places.
#pragma once

#include "engine/types.h"

class CAIMapObjectRegistry {
public:
    void ClearAll();  ///< at world start
    // What bosses may destroy. Both go when the last client has left.
    void FreeBossDestroyRecords();
    void FreeHardBossDestroyRecords();
    void BreakBossBreakables(int bossIndex);                 ///< below 200
    void BreakHardBossBreakables(int bossIndex, bool flag);  ///< from 200 on

    // For a player who joins. The last one goes to everybody.
    void SendBossDestroyPositions(HCLIENT client);
    void SendHardBossDestroyPositions(HCLIENT client);
    void SendDropBoxDestroyZones(HCLIENT client);
    void SendWallEffectZones();
};
