/*
 * Drives the match from frame to frame. Update() runs down the timed game states, and lets
 * monsters come only while no state runs and no defeat is waited for. UpdateRespawn() brings
 * players back, looks for a defeat and only then asks whether the level is over. Once m_End is
 * over, neither does more of its own. The circle closes through the states: BeginLevel() opens a
 * break or the game end, and when the latter has run out, EndGame() reports the match.
 */
#include "modes/tower_canyon/rule.h"

#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/player.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"

CAI3Base_GameRule* GetAI3Rule() { return dynamic_cast<CAI3Base_GameRule*>(GetGameRule()); }

std::unique_ptr<AIServerObjectManager> CAI3Base_GameRule::CreateAIServerObjectManager() {
    return std::make_unique<AI3ServerObjectManager>();
}

void CAI3Base_GameRule::OnWorldStarting() {
    CGameRule_AIModeEx::OnWorldStarting();
    // The qualified name passes over the overrides, so this only empties rows and point groups.
    // The virtual call in OnPostStartWorld() is the one that reaches the modes' scripts.
    CAI3Base_GameRule::LoadRespawnData();
}

void CAI3Base_GameRule::OnPostStartWorld() {
    CGameRule_AIModeEx::OnPostStartWorld();
    LoadRespawnData();
}

void CAI3Base_GameRule::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    CGameRule_AIModeEx::OnRoomInfoSet(roundMgr, users);
    m_Grades.Reset(m_strMapName);
    m_BossRanks.Reset();
    m_BossBoxes.Reset();
    m_MissionRanks.Reset();
    m_MissionBoxes.Reset();
}

void CAI3Base_GameRule::ReleaseMatchObjects() {
    CGameRule_AIModeEx::ReleaseMatchObjects();
    m_LevelGroups.clear();
    m_End.Close();
}

void CAI3Base_GameRule::StartMatch() {
    CGameRule_AIModeEx::StartMatch();
    ForEachPerson(PlaysInMatch, [](CCharacter& player) { SendSelectDefenceWeaponInfo(player.tCharacterIndex); });
    m_nMatchStart = g_pServer->Milliseconds();
    m_LowLevelParty.Evaluate(-1);
    m_nMaxRound = GetMaxRound();
    if (m_nMaxRound <= 0) PrintLog(PrintLevel::Error, "%s: the scripts have no last level", m_strMapName);
    SendLoginInfo({});
}

// --- Each frame

void CAI3Base_GameRule::Update(float seconds) {
    CGameRule_AIModeEx::Update(seconds);
    if (m_End.IsOver()) return;
    CleanUpDroppedWeapons();
    ProcessPartsRequests();
    if (IsGameStateTimerRunning()) {
        UpdateGameState();
        // Asked again because UpdateGameState() can finish the last state, and OnGameStateEnd()
        // then ends the match.
        if (!m_End.IsOver()) UpdateDuringState(seconds);
    } else if (m_End.IsPlayed() && !m_fDefeatWait) {
        UpdateRespawnGroups(seconds);
    }
}

void CAI3Base_GameRule::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    if (m_End.IsOver()) return;
    UpdatePlayerRespawn(records, roundMgr, seconds);
    UpdateDefeat(records, seconds);
    // A defeat may have ended the match one line earlier; no further level may begin then.
    if (!m_End.IsOver() && !IsGameStateTimerRunning()) UpdateLevel();
}

void CAI3Base_GameRule::UpdateLevel() {
    if (IsSpawnFinished()) SetNextLevel();
}

// --- Game states

void CAI3Base_GameRule::OnGameStateBegin(int state) {
    switch (state) {
        case kStateLevelBreak: m_StateTimer.Start(7000); break;
        case kStateGameEnd: m_StateTimer.Start(5000); break;
        case kStateGameStart:
            m_StateTimer.Start(10000);
            SendEventScene(0);
            break;
        default: break;
    }
}

void CAI3Base_GameRule::OnGameStateEnd(int state) {
    if (state == kStateGameEnd) EndGame();
}

void CAI3Base_GameRule::ReportMissing(const std::string& what) {
    if (m_Missing.insert(what).second) PrintLog(PrintLevel::Error, "%s: the level has no %s", m_strMapName, what);
}

std::uint32_t CAI3Base_GameRule::GetStateDuration() const {
    return m_StateTimer.m_bDone ? 0 : m_StateTimer.m_nDuration;
}
