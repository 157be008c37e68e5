/*
 * Creates, starts and removes two objects, the one that runs a map's events and the one that
 * handles its supply boxes. The shell holds nothing but their handles, so the functions look the
 * object up through them and skip its work when there is none. Creating makes only the object
 * itself. A later start call lets it read its events or box groups, so that call has to come
 * second.
 */
#include "ai/level/event_objects.h"

#include "ai/level/ai_events.h"
#include "ai/level/drop_box_handler.h"
#include "character/lookups.h"
#include "data/map_rule_types.h"
#include "equipment/special_weapons.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/shell_state.h"

#include <utility>

namespace {

/// Null for an unknown class.
HOBJECT Create(const char* className) {
    const BaseClass* const object = g_pServer->CreateObject(g_pServer->FindClass(className), {});
    return object ? object->m_hObject : HOBJECT{};
}

}  // namespace

// ---- Events

AIEventObject* GetAIEventObject() { return FindObject<AIEventObject>(g_pSShell->m_hAIEventObject); }

void CreateAIEventObject() {
    DestroyAIEventObject();
    if (GetMapRuleType() == kMapRuleMonsters) g_pSShell->m_hAIEventObject = Create(RuleHook_GetAIEventObjectClass());
}

void DestroyAIEventObject() {
    // The switches are engine objects of their own, and only the event object knows their handles,
    // so they go while it can still be found.
    if (AIEventObject* const events = GetAIEventObject()) events->RemoveSwitches();
    g_pServer->RemoveObject(std::exchange(g_pSShell->m_hAIEventObject, {}));
    g_bUnlimitedTackle = g_bUnlimitedRoundKick = false;
}

/// Each round begins with all events of its levels, whatever the last one has used up.
void StartAIEvents() {
    // From round number 1 on the object is replaced, since BuildEvents returns at once when its
    // lists are filled. The old one must end its shown events first, because the record of them
    // goes with it.
    if (g_pRoundMgr && g_pRoundMgr->m_iCurrentRoundNum > 0) {
        if (AIEventObject* const last = GetAIEventObject()) last->EndShownEvents();
        CreateAIEventObject();
    }
    if (AIEventObject* const events = GetAIEventObject()) events->BuildEvents();
}

void SendAIEventStateTo(HCLIENT client) {
    if (AIEventObject* const events = GetAIEventObject()) events->SendEventStateToClient(client);
}

// ---- Supply boxes

void CreateDropBoxHandler() {
    DestroyDropBoxHandler();
    if (IsOneOf(GetMapRuleType(), kMapRuleMonsters, kMapRuleDefence, kMapRuleAI3))
        g_pSShell->m_hDropBoxHandler = Create(RuleHook_GetDropBoxHandlerClass());
}

void DestroyDropBoxHandler() {
    if (AIDropBoxHandler* const boxes = GetDropBoxHandler()) boxes->RemoveAllBoxes();
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->EraseReleased();
    // The handle is cleared before the removal starts, so a lookup made meanwhile finds none.
    g_pServer->RemoveObject(std::exchange(g_pSShell->m_hDropBoxHandler, {}));
}

void StartDropBoxes() {
    if (AIDropBoxHandler* const boxes = GetDropBoxHandler()) boxes->LoadBoxGroups();
}

void SendDropBoxesTo(HCLIENT client, bool joinedLate) {
    if (const AIDropBoxHandler* const boxes = GetDropBoxHandler()) boxes->SendBoxesToClient(client, joinedLate);
}

void RemoveSpecialBoxes() {
    if (AIDropBoxHandler* const boxes = GetDropBoxHandler()) boxes->RemoveSpecialBoxes();
}
