// The change of stage: the players fall back to the second core, behind a scene that their clients show.
#include "cheat/checks.h"
#include "modes/defence/shipyard/player.h"
#include "modes/defence/shipyard/rule.h"
#include "protocol/object_messages.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/rappel_area.h"

#include <string>

namespace {

constexpr int kStagePlayers = kLastAIModeSlot - kFirstAIModeSlot + 1;  // each has start points of his own

template <class Step>
void ForEachShipyardPlayer(Step&& step) {
    ForEachPerson<CShipyard_AI2PlayerController>(PlaysInMatch, step);
}

/// The first stage has the points from 0 on, the second those from 5 on. Null where it has none for him.
HOBJECT FindStartPoint(const CShipyard_AI2PlayerController& player, bool isSecondStage) {
    const int number = player.tCharacterIndex - kFirstAIModeSlot;
    if (number < 0 || number >= kStagePlayers) return {};
    return FindFirstObject("GameStartPoint" + std::to_string(isSecondStage ? kStagePlayers + number : number));
}

/// Their clients move them where they like.
void SetScenePlaying(bool isPlaying) {
    ForEachShipyardPlayer(
        [=](CShipyard_AI2PlayerController& player) { HackCheckUserPosition::SetEventSceneState(&player, isPlaying); });
}

}  // namespace

void CShipyard_GameRuleAI2Mode::OnNextRound() {
    if (GetRound() >= m_nStageRound && GetPendingCore()) QueueGameState(kStateStageChange);
}

float CShipyard_GameRuleAI2Mode::BeginStep(int state) {
    constexpr float kLength = 10;  // seconds
    if (state != kStateStageChange) return CGameRuleAI2ModeEx::BeginStep(state);
    BeginStageChange(kLength);
    return kLength;
}

void CShipyard_GameRuleAI2Mode::EndStep(int state) {
    if (state == kStateStageChange)
        FinishStageChange();
    else
        CGameRuleAI2ModeEx::EndStep(state);
}

void CShipyard_GameRuleAI2Mode::StartEventScene(int scene, float seconds) {
    MessageWriter notice = Pack(MSG_SC_AI2MODE_SHIPYARD_SETEVENTSCENE);
    notice.WriteBits(static_cast<std::uint32_t>(scene), 32);
    notice.WriteFloat(0);
    notice.WriteFloat(seconds);
    SendToClient(notice, {});
    SetScenePlaying(true);
}

/// What the living have placed they take along, in their hands. The scene hides how they get to the other core.
void CShipyard_GameRuleAI2Mode::BeginStageChange(float seconds) {
    ForEachShipyardPlayer([](CShipyard_AI2PlayerController& player) {
        LetRopeGo(player);
        player.OnReleaseMountedWeapon();
        if (IsLiving(player))
            player.m_DefenceSystem.CarryOver(player);
        else
            player.m_DefenceSystem.ClearAll();
        player.LeaveDefenceTower();
    });
    m_bTowerTaken = false;
    StartEventScene(0, seconds);
    AssignStartPoints();
    ForEachShipyardPlayer([](CShipyard_AI2PlayerController& player) {
        LTVector place;
        if (IsLiving(player) && g_pServer->GetPosition(FindStartPoint(player, true), place))
            player.SendPlayerWarp(place);
    });
    SetScenePlaying(true);  // the warp has begun their checks anew
}

void CShipyard_GameRuleAI2Mode::FinishStageChange() {
    m_hCore = GetPendingCore();
    m_bCoreChanged = true;
    SendToClient(Pack(MSG_SC_AI2MODE_SHIPYARD_CHANGEDEFENCECORE), {});
    SetScenePlaying(false);
    if (g_pRoundMgr)
        SubSystemsObjectMessage(g_pRoundMgr->m_hObject, Pack(StageChangeNotice{.m_nRound = m_nStageRound}));
    m_Doors.OpenSecondDoors();
}

/// Whoever has none in the second stage keeps that of the first one.
void CShipyard_GameRuleAI2Mode::AssignStartPoints() {
    const bool isSecondStage = m_bCoreChanged || m_nGameState == kStateStageChange;
    ForEachShipyardPlayer([=](CShipyard_AI2PlayerController& player) {
        if (const HOBJECT point = FindStartPoint(player, isSecondStage)) player.SetStartPoint(point);
    });
}
