// What happens in every frame, and the wait for the start of the match.

#include "ai/skills/skill_manager.h"
#include "player/replay_records.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "server/managers.h"
#include "server/server_shell.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"

namespace {

constexpr float kStartRetryTime = 5;  ///< between two attempts to start after the limit

float GetStartWaitLimit(const CLTServerShell& shell) {
    if (GetRoomExtInfo()->bResumed) return kTimeToComeBack;
    if (GetCurrentMapKind() == kMapKindRacing) return 60;
    if (shell.m_bStartWithMinimum && shell.m_nMinimumPlayers <= 1) return 6;
    return 30;
}

/// In a match from another server: who comes after the start of a new round only watches, as in any race.
bool WaitsForAll(const ShellTimer& hold) {
    if (GetCurrentMapKind() == kMapKindRacing) return true;
    constexpr float kStartTime = 1;  // the round must run before a side that is alone has won
    return hold.bActive && hold.fSeconds < kTimeToComeBack - kStartTime && !GoesOnInRound() &&
           HasTrait(GetGameType(), kWaitsForAllElsewhere);
}

void EndWithoutMatch() {
    g_pRoundMgr->m_nGameEndReason = kTooFewPlayers;
    g_pRoundMgr->OnGameEnd();
}

void ForceStart(const char* reason, float limit) {
    if (g_pRoundMgr->m_bEverybodyReady) return;
    PrintLog(PrintLevel::Information, reason, limit);
    g_pRoundMgr->SetEverybodyReady(true);
}

void UpdateMonsters(float seconds) {
    if (!HasMonsters(GetGameType()) || !g_pAIServerObjectManager) return;
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    RuleHook_UpdateEx(g_pAIServerObjectManager, seconds);
    if (g_pSkillManager) g_pSkillManager->Update();
    g_pSpecialWeaponMgr->Update(seconds);
}

}  // namespace

void CLTServerShell::Update(float seconds) {
    if (!m_pManagers) return;
    g_pCharacterMgr->UpdateReversePing(seconds, m_nHostSlot);
    g_pVoteKickPoll->Update();

    if (g_pRoundMgr) {
        RuleHook_Update(seconds);
        g_pMapRegionMgr->Update();
        g_pCameraPointMgr->Update();
        UpdateForcedEndHold(seconds);
        UpdateOpponentWait(seconds);
        UpdateStartWait(seconds);
    }
    UpdateMonsters(seconds);
    SendSpectatorCountUpdate();
}

/// In a match that goes on from another server, the first who comes has won nothing: the others still load.
void CLTServerShell::UpdateForcedEndHold(float seconds) {
    if (!m_ForcedEndHold.bActive) return;
    m_ForcedEndHold.fSeconds += seconds;
    if (m_ForcedEndHold.fSeconds <= kTimeToComeBack) return;
    g_pRoundMgr->m_bNoForceEnd = false;
    m_ForcedEndHold = {};
}

void CLTServerShell::UpdateOpponentWait(float seconds) {
    if (!m_OpponentWait.bActive) return;
    m_OpponentWait.fSeconds += seconds;
    if (m_OpponentWait.fSeconds <= kTimeToComeBack && g_pRoundMgr->m_TeamTable.CountTeamsWithPlayers() < 2) return;
    g_pRoundMgr->m_bNoForceEnd = false;
    m_OpponentWait = {};
}

void CLTServerShell::UpdateStartWait(float seconds) {
    if (!m_StartWait.bActive) return;
    m_StartWait.fSeconds += seconds;
    ExpireThrowGrenadeRecords();
    if (g_pRoundMgr->m_bTutorialEnded) {
        EndWithoutMatch();
        m_StartWait.bActive = false;
    }

    const int people = g_pCharacterMgr->GetPlayerCharacterCount(), all = g_pCharacterMgr->GetCharacterCount();
    const bool isResumed = GetRoomExtInfo()->bResumed;
    const float limit = GetStartWaitLimit(*this);
    if (m_StartWait.fSeconds > limit) {
        m_StartWait.fSeconds = limit - kStartRetryTime;
        if ((isResumed ? people : all) == 0 && !m_bStartWithMinimum) {
            PrintLogMsg(kLogNobodyCame);
            EndWithoutMatch();
            m_StartWait.bActive = false;
        } else if (!m_bStartWithMinimum || all >= m_nMinimumPlayers) {
            ForceStart("Forcing to start game - Calling Set Everybody ready. Maxtime : %f", limit);
        }
    } else if (isResumed && people > 0 && !WaitsForAll(m_ForcedEndHold)) {
        ForceStart(
            "Forcing to start game - Resumed Game And More Than 4 Players Found - Calling Set Everybody ready. "
            "Maxtime : %f",
            limit);
    }
    // Computer players are there before anybody can come.
    if (GetRoomInfo()->bStartWithAnyPlayer && people > 0 && !g_pRoundMgr->m_bEverybodyReady)
        g_pRoundMgr->SetEverybodyReady(true);
}
