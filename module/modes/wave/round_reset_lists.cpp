/*
 * Keeps the handles of a level's breakables and doors in one shared object and passes orders on to
 * them. Objects are entered one by one, and Clear forgets both lists at once.
 */
#include "modes/wave/round_reset_lists.h"

#include "protocol/object_messages.h"
#include "shell/object_list.h"
#include "world/breakable.h"
#include "world/door.h"

CRoundResetLists& CRoundResetLists::GetInstance() {
    static CRoundResetLists lists;
    return lists;
}

void CRoundResetLists::Clear() { *this = {}; }
void CRoundResetLists::AddResetBreakable(HOBJECT breakable) { Enter(m_Breakables, breakable); }
void CRoundResetLists::AddResetDoor(HOBJECT door) { Enter(m_Doors, door); }

void CRoundResetLists::ResetBreakables() {
    ForEachOf<Breakable>(m_Breakables, [](Breakable& breakable) { breakable.DestroyNoDeath(); });
}

void CRoundResetLists::ResetDoors() {
    ForEachOf<Door>(m_Doors, [](Door& door) { door.Toggle(); });
}

void CRoundResetLists::SwitchBreakables(bool safe) {
    const ObjectMessage order = safe ? kObjectMessageDamageableOff : kObjectMessageDamageableOn;
    // Walks a copy, so a breakable that enters or leaves the list while it handles the message
    // can't upset the loop.
    for (const HOBJECT breakable : std::vector(m_Breakables)) g_pServer->SendToObject(Pack(order), {}, breakable);
}
