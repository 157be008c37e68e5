// What the levels of the AI modes mark for the monsters: breakables, doors and places.
#pragma once

class CAIMapObjectRegistry {
public:
    void ClearAll();  ///< at world start
    // What bosses may destroy. Both go when the last client has left.
    void FreeBossDestroyRecords();
    void FreeHardBossDestroyRecords();
};
