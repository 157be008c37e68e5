// A world starts: its managers and its round manager are made.

#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/server_shell.h"

namespace {

void CreateRoundMgr(int gameType) {
    if (g_pRoundMgr) g_pServer->RemoveObject(g_pRoundMgr->m_hObject);
    g_pServer->CreateObject(g_pServer->FindClass("CRoundMgr"), {});
    // The answer of CreateObject isn't used: the new manager is reached through g_pRoundMgr, which
    // is tested again in case none was made.
    if (g_pRoundMgr) g_pRoundMgr->m_nGameType = gameType;
}

}  // namespace

void CLTServerShell::OnWorldStarting() {
    m_bFirstClient = false;
    m_bAllPlayerReady = false;
    CreateModeManagers(m_nManagerGameType);
    g_pServer->SetServerState(ServerState::StageLights, 0);
}

void CLTServerShell::OnWorldStarted() {
    // Comes first, so that the hook and the default room are run with this world's round manager
    // and its game type in place.
    CreateRoundMgr(m_nManagerGameType);
    RuleHook_OnPostStartWorld(m_nManagerGameType);
    LoadDefaultRoom();
    m_bEventHold = false;
}

void CLTServerShell::SetMapOffset(const LTVector& offset) { m_MapOffset = offset; }
