// A world starts. Before its objects are made, all is emptied that the last one has left behind; afterwards the match
// gets what runs it.

#include "ai/level/event_objects.h"
#include "ai/level/zones.h"
#include "equipment/armor.h"
#include "equipment/distribution_box.h"
#include "equipment/in_game_item.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/creeps/way_points.h"
#include "modes/wave/round_reset_lists.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "server/managers.h"
#include "server/server_shell.h"
#include "world/bomb_sites.h"
#include "world/district.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"
#include "world/sub_zone.h"

// The C4 object goes first, because it is reached through the round manager. The pointer is
// cleared at the end, so that the lookups that test it find no match instead of a removed object.
void RemoveRoundMgr() {
    if (!g_pRoundMgr) return;
    g_pRoundMgr->RemoveC4Object();
    g_pServer->RemoveObject(g_pRoundMgr->m_hObject);
    g_pRoundMgr = nullptr;
}

// Must run before the new level's objects are made: cleared any later, the lists would lose the
// entries of the new world.
void ForgetWorld() {
    RemoveRoundMgr();
    ClearWeaponTable();
    ClearArmorPool();
    ClearInGameItems();
    CDistributionBoxMgr::Instance().Reset();
    CBuffManager::GetInstance().Clear();

    // Lists that the level's objects enter.
    g_pLadderAreaTable->Reset();
    g_pCameraPointMgr->Reset();
    g_pEffectPointList->Clear();
    g_pBurrowEffectMap->Clear();
    g_pAIMapObjectRegistry->ClearAll();
    CBombSites::GetInstance().Clear();
    CDistrictMgr::GetInstance().Clear();
    CMountedObjectMgr::GetInstance().Clear();
    ClearRappelAreas();
    WayPointList::GetInstance().Clear();
    CRoundResetLists::GetInstance().Clear();
    CSubZoneMgr::GetInstance().Clear();
    CActiveRespawnZoneMgr::GetInstance().Clear();
    CSubAIDodgeZoneMgr::GetInstance().Clear();
}

// Without the managers nothing is done, as ForgetWorld uses them unchecked. The old world is
// emptied before the rule's hook and the new mode's managers get their turn.
void CLTServerShell::OnWorldStarting() {
    if (!m_pManagers) return;
    ForgetWorld();
    RuleHook_OnWorldStarting();
    CreateModeManagers(m_nManagerGameType);
    m_vMapOffset = {};
    // Set back together with the shell's own offset, so that both start from the same origin.
    g_pNavMeshManager->SetWorldOffset({});
    m_WorldEndPoints = {};

    m_StartWait = {};  // the next one begins with the room
    m_bFirstClient = false;
    m_bAllPlayerReady = false;
    g_pServer->SetServerState(ServerState::StageLights, 0);
}

void CLTServerShell::OnWorldStarted() {
    if (!m_pManagers) return;
    g_pServer->CreateObject(g_pServer->FindClass("CRoundMgr"), {});
    // Nothing here assigns g_pRoundMgr, so it is tested after the object's creation. The game type
    // is in place before the rule's hook runs.
    if (g_pRoundMgr) g_pRoundMgr->m_nGameType = m_nManagerGameType;

    RuleHook_OnPostStartWorld(m_nManagerGameType);
    CreateAIServerObjectManager(m_nManagerGameType);
    if (g_pRoundMgr) g_pRoundMgr->SetupC4Models(m_nManagerGameType);
    LoadDefaultRoom();
    m_bTestRoom = true;

    // Whatever is played: these know which maps have them.
    CreateAIEventObject();
    CreateDropBoxHandler();
    CreateCameraEventObject();
    m_bEventHold = false;
}
