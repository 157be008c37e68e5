// What the levels of the AI modes mark for the monsters: breakables, doors and places.
#pragma once

#include "engine/types.h"

class BaseClass;

class CAIMapObjectRegistry {
public:
    void ClearAll();  ///< at world start

    /// What monsters may attack. The kind is a kAITarget… number.
    void AddAITarget(int kind, BaseClass* object);
    void RemoveAITarget(BaseClass* object);  ///< harmless when it isn't there

    // What bosses may destroy. Both go when the last client has left.
    void FreeBossDestroyRecords();
    void FreeHardBossDestroyRecords();

    // For a player who joins. The last one goes to everybody.
    void SendBossDestroyPositions(HCLIENT client);
    void SendHardBossDestroyPositions(HCLIENT client);
    void SendDropBoxDestroyZones(HCLIENT client);
    void SendWallEffectZones();
};
