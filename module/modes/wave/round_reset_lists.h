// The breakables and doors of a level that are marked "NoDeath". They enter by themselves, and those that are gone
// don't count any more.
#pragma once

#include "engine/types.h"

#include <vector>

class CRoundResetLists {
public:
    static CRoundResetLists& GetInstance();

    void Clear();
    void AddResetBreakable(HOBJECT breakable);
    void AddResetDoor(HOBJECT door);
    void ResetBreakables();            ///< destroys them
    void ResetDoors();                 ///< opens those that are closed, and closes the others
    void SwitchBreakables(bool safe);  ///< whether damage does nothing to them

private:
    std::vector<HOBJECT> m_Breakables;
    std::vector<HOBJECT> m_Doors;
};
