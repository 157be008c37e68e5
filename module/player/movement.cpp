// Reports of a client about its own player: where he has gone and looks, what his model plays, where his gun points.

#include "protocol/movement.h"
#include "ai/manager/object_manager.h"
#include "cheat/checks.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "player/sub_zones.h"
#include "protocol/combat.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "rules/participants.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <cmath>

namespace {

constexpr int kSoccerHold = 5;    // phase of a soccer match in which everybody stands still
constexpr float kSprintTime = 2;  // seconds
constexpr float kSoon = 0.01f;
constexpr float kStandingSqr = 1;      // cm: who goes no farther between two reports stands
constexpr float kWarpDistance = 1000;  // whoever goes so far at once hasn't walked

// Actions of ghosts that cost a part of their gauge.
struct GhostAction {
    int m_nAction;
    float m_fCost;
};
constexpr GhostAction kGhostActions[] = {{2, 12}, {3, 33}};

/// Without way or time the speed is the distance, and he faces where he did.
void TakeMovement(CPlayerObj& player, const LTVector& position, float seconds) {
    const LTVector way = player.m_vReportedPos - position;
    player.m_fMoveSpeed = VectorLength(way);
    if (player.m_fMoveSpeed > 0 && seconds > 0) {
        player.m_vFacing = Normalized(way);
        player.m_fMoveSpeed /= seconds;
    }
    player.m_vReportedPos = position;
    player.m_KnifeHackInfo.m_fCarried = 0;
    if (VectorLengthSqr(way) > kStandingSqr) player.m_Talk.moved = g_pServer->Milliseconds();
}

bool IsHeldBySoccer(const CPlayerObj& player) {
    if (GetCurrentMapKind() != kMapKindSoccer || RuleHook_GetRespawnPointIndex() != kSoccerHold) return false;
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    return !(user && !user->bComputer && !user->bObserver && user->bSoccerEntry);
}

/// Answers what the speed check says, which the other clients are told.
bool CheckMovement(CPlayerObj& player, const GAMEPROTO_CS_VELANDROT& report) {
    if (player.m_Talk.isWatching) return false;  // only his camera has moved
    HackCheckUserPosition::PushPosition(&player, report.m_vPosition);
    HackCheckUserPosition::CheckLevitation(&player, report);
    HackCheckUserPosition::CheckDamageZoneBox(&player, report);
    HackEscapeWarp::OnPositionPacket(&player, report.m_vPosition);
    const std::uint16_t weaponId = player.m_pWeapon ? player.m_pWeapon->m_nWeaponId : kNoWeapon;
    const bool isTooFast = HackMoveSpeed::Detect(&player, weaponId, report);
    if (IsHeldBySoccer(player)) HackMoveSpeed::CheckHoldPosition(&player, report);
    return isTooFast;
}

/// Monsters make way, and a tackle or a vehicle knocks them over.
void MoveAmongMonsters(CPlayerObj& player, float seconds) {
    if (!IsAIGameType(GetGameType()) || !g_pAIServerObjectManager) return;
    static bool s_bPushed = false;  // somebody has, and the monsters still have to move on
    const bool isRace = GetGameType() == kGameTypeAI && GetCurrentMapKind() == kMapKindRacing;
    const bool pushes = IsLiving(player) && (player.m_Tackle.m_bTackling || isRace);
    if (pushes || s_bPushed) g_pAIServerObjectManager->StepBodies(seconds);
    s_bPushed = pushes;
    if (pushes)
        g_pAIServerObjectManager->QueryBodyGrid(player.m_vReportedPos, player.m_vFacing, player.m_fMoveSpeed, seconds,
                                                &player);
}

}  // namespace

bool CPlayerObj::TakesMovement(GAMEPROTO_CS_VELANDROT&) { return RuleHook_CanRespawn(this); }

void CPlayerObj::OnMsgVelAndRot(const GAMEPROTO_CS_VELANDROT& sent) {
    GAMEPROTO_CS_VELANDROT report = sent;
    if (!TakesMovement(report)) return;

    const bool isNews = !SpeaksOfOldPlace(*this, report.m_vPosition);
    const float seconds = static_cast<float>(report.m_nInterval) / 100;
    const float distance = VectorDistance(m_vReportedPos, report.m_vPosition);
    TakeMovement(*this, report.m_vPosition, seconds);
    const bool isTooFast = isNews && CheckMovement(*this, report);
    HackHidden::CountPacket(this);
    if (g_pExplosive && g_pExplosive->IsDefuserOutOfRange(tCharacterIndex, m_vReportedPos)) CancelDefuse();
    g_pServer->SetPosition(m_hObject, report.m_vPosition);
    NoteWhetherHeLeftTheWall();

    if (!g_pSShell->m_bEventHold) {
        if (isNews) MoveAmongMonsters(*this, seconds);
        if (m_bRespawnAck)
            SendVelocity(report.m_vPosition, report.m_vVelocity, report.m_bRelay, isTooFast, report.m_bHasVelocity);
    }
    m_bMoveState = report.m_bMoveState;
    // The clients of the dead and of observers go on reporting where they look around.
    if (isNews && !report.m_bRelay && distance < kWarpDistance && IsLiving(*this)) AddMatchEntry19(distance);
}

bool CPlayerObj::GetMoveStateFlag() const { return m_bMoveState; }

void CPlayerObj::OnMsgAnim(const GAMEPROTO_CS_ANIM& report) {
    if (!m_bAlive || std::abs(report.m_fRate) > kMaxAnimationRate) return;

    StartAnimation(report.m_nAnimation, report.m_nTracker, report.m_bLooping, report.m_bInZone, report.m_nAction,
                   report.m_nClientValue, report.m_fRate);
    HackC4Kit::OnStart(this, BombWork::Plants, report.m_nAnimation);
    HackAnim::CheckAnim(this, report.m_nAnimation, report.m_nTracker, report.m_Name);
    if (!report.m_bInZone) UpdatePlayerSubZoneState(this);
    if (IsGhostGameType(GetGameType())) {
        for (const GhostAction& action : kGhostActions)
            if (action.m_nAction == report.m_nAction) AddGhostGauge(-action.m_fCost);
    }
}

void CPlayerObj::OnMsgGunDirRot(const GAMEPROTO_CS_GUNDIRROT& report) {
    SetGunDirection({.pitch = report.m_vAngles.x, .yaw = report.m_vAngles.y});
}

void CPlayerObj::OnReqSprint(const GAMEPROTO_CS_REQ_SPRINT& request) {
    m_bSprint = request.m_bStart;
    if (m_bSprint) {
        m_fSprintTime = kSprintTime;
        g_pServer->SetNextUpdate(m_hObject, kSoon);  // from now on it is counted often
    }
    SendSprintState();
}

void CPlayerObj::UpdateSprint(float seconds) {
    if (!m_bSprint) return;
    m_fSprintTime -= seconds;
    if (m_fSprintTime > 0) return;
    m_bSprint = false;
    m_fSprintTime = 0;
}

void CPlayerObj::SendSprintState() {
    SendToClient(Pack(MSG_SC_RES_SPRINT, GAMEPROTO_SC_RES_SPRINT{.m_nPlayer = tCharacterIndex, .m_bOn = m_bSprint}),
                 {});
}

void CPlayerObj::OnYawPitch(const GAMEPROTO_CS_YAWPITCH& request) {
    if (request.m_nPlayer == tCharacterIndex) SendYawPitch(request.m_fYaw, request.m_fPitch);
}

void CPlayerObj::SendYawPitch(float yaw, float pitch) {
    SendToClient(Pack(MSG_SC_MOUSE_YAWPITCH,
                      GAMEPROTO_SC_YAWPITCH{.m_nPlayer = tCharacterIndex, .m_fYaw = yaw, .m_fPitch = pitch}),
                 {});
}

void CPlayerObj::OnChangeSlidingEffect(const GAMEPROTO_CS_CHANGE_SLIDINGEFFECT& request) {
    SendSlidingEffect(request.m_nFirst, request.m_nSecond);
}

void CPlayerObj::SendSlidingEffect(std::uint8_t first, std::uint8_t second) {
    SendToClient(Pack(MSG_SC_CHANGE_SLIDINGEFFECT, GAMEPROTO_SC_CHANGE_SLIDINGEFFECT{.m_nValues = {first, second}}),
                 {});
}
