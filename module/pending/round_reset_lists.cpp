/*
 * Offers one shared CRoundResetLists whose weak methods remember no breakables or doors, so the
 * reset calls have nothing to act on.
 */
#include "modes/wave/round_reset_lists.h"

[[gnu::weak]] CRoundResetLists& CRoundResetLists::GetInstance() {
    // A function-local static: built on first use, then shared by later callers.
    static CRoundResetLists object;
    return object;
}
[[gnu::weak]] void CRoundResetLists::AddResetBreakable(HOBJECT breakable) {}
[[gnu::weak]] void CRoundResetLists::AddResetDoor(HOBJECT door) {}
[[gnu::weak]] void CRoundResetLists::ResetBreakables() {}
[[gnu::weak]] void CRoundResetLists::ResetDoors() {}
[[gnu::weak]] void CRoundResetLists::SwitchBreakables(bool damageable) {}
