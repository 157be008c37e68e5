// The breakables and doors of a level that are marked "NoDeath". They enter by themselves.
#pragma once

#include "engine/types.h"

class CRoundResetLists {
public:
    static CRoundResetLists& GetInstance();

    void AddResetBreakable(HOBJECT breakable);
    void AddResetDoor(HOBJECT door);
    void ResetBreakables();  ///< destroys them
    void ResetDoors();       ///< opens those that are closed, and closes the others
    void SwitchBreakables(bool damageable);
};
