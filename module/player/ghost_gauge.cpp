// The gauge of the ghost matches, which decides how visible a ghost is, and the one of kGameTypeZeda4 that fills while
// a player stands still.

#include "data/item_bute.h"
#include "data/text_values.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/roles.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kVisibleFrom = 10;  // from there on a ghost is seen at all
// Pressing the move key cuts a higher gauge down to this.
constexpr float kMoveKeyLimit = 600;
constexpr float kOtherKeyCost = 22;

// Milliseconds.
constexpr std::uint32_t kWalkTime = 1000;  // until moving fills the gauge
constexpr std::uint32_t kRunTime = 4000;   // until it does so faster
constexpr std::uint32_t kWalkStep = 200;
constexpr std::uint32_t kRunStep = 100;
constexpr std::uint32_t kGhostDecayStep = 200;
constexpr std::uint32_t kGhostRest = 5000;  // after that a ghost fades faster
constexpr std::uint32_t kStandStillStep = 1000;
// Compared with m_Talk.moved, not with the move key.
constexpr std::uint32_t kMoveRest = 500;  // whoever has moved since then doesn't stand, whatever he says

constexpr float kStandStillFull = 100;

// Without the item the share is 0, which leaves the decay as it is. A share of 0.2 slows a ghost's
// decay to 80 percent but speeds a human's up to 120.
float GetItemShare(CPlayerObj& player, std::uint16_t key) {
    const ItemBute* const item = player.GetInventoryItemBute(key);
    return item ? static_cast<float>(ParseReal(item->Func[4])) : 0;
}

// Callers use g_pRoundMgr and the player's respawn record unchecked after this, so both tests have
// to stay.
bool IsFightingHuman(const CPlayerObj& player) {
    return g_pRoundMgr && g_pRoundMgr->m_bRoundStarted && GetGameType() == kGameTypeZeda4 && player.m_bAlive &&
           !player.m_bNano && g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex);
}

/// A full gauge is worth a kill.
void CreditKill(CPlayerObj& player) {
    ++player.m_tScore[kScoreKills];
    ++player.m_nLifeKills;
    ++player.m_nKillsSinceFire;
    ++player.m_nKillsSinceDown;
    player.m_nDeathRun = 0;
    player.SendAIScore();
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    // Without a present user the match score above still counts, but no points are awarded.
    if (!user) return;
    g_pRoundMgr->m_EPMgr.CalcEventEP(user->nUserNumber, kEPKillEnemy);
    GetGPAward(user->nUserNumber, kGPKillEnemy, g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(player.tCharacterIndex));
}

// A full gauge stays full for one step, and the next one empties it and drops its own rate. At a
// rate of 10, the tenth step from zero gives 100 and the kill, the eleventh gives 0.
void StepStandStillGauge(CPlayerObj& player, float rate) {
    player.m_fStandStillGauge += rate;
    if (player.m_bStandStillFull) {
        player.m_bStandStillFull = false;
        player.m_fStandStillGauge = 0;
    } else if (player.m_fStandStillGauge >= kStandStillFull) {
        player.m_fStandStillGauge = kStandStillFull;
        player.m_bStandStillFull = true;
        CreditKill(player);
    }
    // Steps for moving and for standing share this clock, so switching between them doesn't bring
    // the next one sooner.
    player.m_GhostGauge.m_nLastRegain = g_pServer->Milliseconds();
    player.SendNvsGhostGauge();
}

}  // namespace

// ---- Ghosts

void CPlayerObj::RegainGhostGaugeByMove(float speed) {
    // Under a second of movement adds nothing. From 1000 ms on a step is due every 200 ms, from
    // 4000 ms on a different step every 100 ms; after 4500 ms of movement the second kind applies.
    if (!IsGhostGameType(GetGameType()) || !m_bFuryGhost || !g_pRoundMgr) return;
    if (speed > 1 && m_GhostGauge.m_nMoveStart != 0) {
        // Puts off the decay, even during the first second when nothing is gained yet.
        StampGhostGaugeTime();
        const std::uint32_t now = g_pServer->Milliseconds();
        // Unsigned, so the difference stays right when the millisecond counter wraps round.
        const std::uint32_t moved = now - m_GhostGauge.m_nMoveStart;
        if (moved < kWalkTime) return;
        const bool isRunning = moved >= kRunTime;
        if (now - m_GhostGauge.m_nLastRegain >= (isRunning ? kRunStep : kWalkStep)) {
            m_GhostGauge.m_fValue += g_pRoundMgr->GetGhostRegainStep(isRunning ? 2 : 1);
            m_GhostGauge.m_nLastRegain = now;
        }
    }
    SetGhostGaugeLevel();
    SendGhostGauge(false);
}

void CPlayerObj::AddGhostGauge(float amount) {
    if (!m_bFuryGhost || !g_pRoundMgr) return;
    m_GhostGauge.m_fValue = std::clamp(m_GhostGauge.m_fValue + amount, 0.0f, g_pRoundMgr->GetGhostLevel(2));
    // Any change through here starts the movement time again, so a moving ghost needs another full
    // second before it gains.
    if (m_GhostGauge.m_nMoveStart != 0) m_GhostGauge.m_nMoveStart = g_pServer->Milliseconds();
    SetGhostGaugeLevel();
    SendGhostGauge(false);
}

// A release sets the start to 0, which stops the gain. Each message with the key pressed starts
// the time afresh.
void CPlayerObj::SetGhostMoveKey(bool pressed) {
    if (!m_bFuryGhost) return;
    m_GhostGauge.m_nMoveStart = pressed ? g_pServer->Milliseconds() : 0;
    if (!pressed) return;
    m_GhostGauge.m_fValue = std::min(m_GhostGauge.m_fValue, kMoveKeyLimit);
    SendGhostGauge(false);
}

void CPlayerObj::OnGhostMoveKeyInfo(const GAMEPROTO_CS_GHOST_KEY_STATE& keys) {
    if (IsGhostGameType(GetGameType())) {
        SetGhostMoveKey(keys.m_bMoveKey);
        if (keys.m_bOtherKey) AddGhostGauge(-kOtherKeyCost);
    } else if (GetGameType() == kGameTypeZeda4 && !m_bNano) {
        // Here the start time only tells moving from standing; TickNvsGaugeOnMove needs it set,
        // OnNvsGhostStopTime needs it 0.
        m_GhostGauge.m_nMoveStart = keys.m_bMoveKey ? g_pServer->Milliseconds() : 0;
    }
}

void CPlayerObj::SetGhostGaugeLevel() {
    if (!g_pRoundMgr) return;
    const float value = m_GhostGauge.m_fValue;
    // Each threshold reached adds one, giving 0 to 3. Below 10 none of the first is reached; a
    // value at a threshold counts as reached.
    m_GhostGauge.m_nState =
        (value >= kVisibleFrom) + (value >= g_pRoundMgr->GetGhostLevel(0)) + (value >= g_pRoundMgr->GetGhostLevel(1));
    m_GhostGauge.m_fValue = std::min(value, g_pRoundMgr->GetGhostLevel(2));
}

void CPlayerObj::DecayGhostGauge() {
    if (!g_pRoundMgr) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    // StampGhostGaugeTime sets this clock too, so activity delays the next step by a full 200 ms.
    if (now - m_GhostGauge.m_nDecayClock < kGhostDecayStep) return;
    const bool isResting = now - m_GhostGauge.m_nLastActivity >= kGhostRest;
    // May end below zero; OnGaugeRecoveryReq corrects that before sending.
    m_GhostGauge.m_fValue -= g_pRoundMgr->GetGhostDecayStep(isResting) * (1 - GetItemShare(*this, kUseGhostDecay));
    // m_nLastActivity stays as it is, so that the rest goes on counting through the steps.
    m_GhostGauge.m_nLastDecay = m_GhostGauge.m_nDecayClock = now;
}

// ---- Humans

void CPlayerObj::AddGhostGaugeForShot() {
    if (!IsGhostGameType(GetGameType()) || m_bFuryGhost || m_bSuperMode) return;
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!weapon || !IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary)) return;
    StampGhostGaugeTime();
    AddGhostGaugeShotCost(*weapon);
    SetShotGaugeState();
    SendGhostGauge(false);
}

void CPlayerObj::AddGhostGaugeShotCost(const WeaponBute& weapon) {
    if (!g_pRoundMgr) return;
    float cost = g_pRoundMgr->GetShotCost(weapon.WeaponClass);
    // A cost of 2 with 8 shots per ammo makes 16.
    if (weapon.WeaponClass == kWeaponClassShotgun) cost *= weapon.ShotsPerAmmo;
    // A down rate of 0.25 leaves three quarters of the cost.
    m_GhostGauge.m_fValue += (1 - weapon.GM2WeaponGaugeDownRate) * cost;
}

// Both limits belong to the outer states: a value equal to the lower one is still state 0, one
// equal to the upper is already state 2 and is capped there.
void CPlayerObj::SetShotGaugeState() {
    if (!g_pRoundMgr) return;
    const float full = g_pRoundMgr->GetShotThreshold(1);
    if (m_GhostGauge.m_fValue <= g_pRoundMgr->GetShotThreshold(0)) {
        m_GhostGauge.m_nState = 0;
    } else if (m_GhostGauge.m_fValue < full) {
        m_GhostGauge.m_nState = 1;
    } else {
        m_GhostGauge.m_fValue = full;
        m_GhostGauge.m_nState = 2;
    }
}

void CPlayerObj::DecayShotGauge() {
    const int state = m_GhostGauge.m_nState;
    // State 2 doesn't decay, so a full human gauge stays full here.
    if (!g_pRoundMgr || state < 0 || state > 1) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    const auto hasPassed = [now](std::uint32_t since, float seconds) {
        return static_cast<double>(now - since) >= seconds * 1000.0;
    };
    // With a delay of 2 s and an interval of 0.5 s, the first loss comes 2000 ms after the last
    // shot and further ones at least 500 ms apart. Only m_nLastDecay moves on, so the delay isn't
    // waited for again.
    if (!hasPassed(m_GhostGauge.m_nDecayClock, g_pRoundMgr->GetShotDecayDelay(state)) ||
        !hasPassed(m_GhostGauge.m_nLastDecay, g_pRoundMgr->GetShotDecayInterval(state)))
        return;
    m_GhostGauge.m_fValue -= g_pRoundMgr->GetShotDecayAmount(state) * (1 + GetItemShare(*this, kUseShotDecay));
    m_GhostGauge.m_nLastDecay = now;
}

// ---- Both

void CPlayerObj::StampGhostGaugeTime() {
    m_GhostGauge.m_nDecayClock = m_GhostGauge.m_nLastActivity = g_pServer->Milliseconds();
}

void CPlayerObj::OnGaugeRecoveryReq() {
    // A reference, so it shows what the calls below do to the gauge.
    float& value = m_GhostGauge.m_fValue;
    if (value <= 0) {
        value = 0;
        return;
    }
    if (m_bFuryGhost) {
        DecayGhostGauge();
        SetGhostGaugeLevel();
    } else {
        DecayShotGauge();
        SetShotGaugeState();
    }
    // A decay step can overshoot zero, and the clients shouldn't see that.
    value = std::max(value, 0.0f);
    SendGhostGauge(false);
}

void CPlayerObj::SendGhostGauge(bool force) {
    // Only the value is compared; a change of state alone is sent only with `force`.
    if (m_GhostGauge.m_fValue == m_GhostGauge.m_fSent && !force) return;
    m_GhostGauge.m_fSent = m_GhostGauge.m_fValue;
    SendToClient(Pack(MSG_SC_GHOSTGAUGEINFO,
                      GAMEPROTO_SC_GHOSTGAUGEINFO{.m_nPlayer = tCharacterIndex,
                                                  .m_fGauge = m_GhostGauge.m_fValue,
                                                  .m_nState = static_cast<std::uint32_t>(m_GhostGauge.m_nState)}),
                 {});
}

void CPlayerObj::ResetGhostGauge() {
    m_GhostGauge.m_fValue = 0;
    m_GhostGauge.m_nState = 0;
    // With zeroed clocks the next decay isn't held back by earlier activity.
    m_GhostGauge.m_nDecayClock = 0;
    m_GhostGauge.m_nLastDecay = 0;
    SendGhostGauge(false);
}

// Needs a round manager, which isn't checked here. State 3 matches the top level set below.
void CPlayerObj::StartGhostGauge() {
    m_GhostGauge.m_nState = 3;
    m_GhostGauge.m_fValue = g_pRoundMgr->GetGhostLevel(2);
    SendGhostGauge(false);
}

// ---- Standing still in kGameTypeZeda4. A step takes at least a second.

void CPlayerObj::TickNvsGaugeOnMove() {
    if (!IsFightingHuman(*this) || g_pRoundMgr->GetRespawnInfo(tCharacterIndex)->m_bObserver) return;
    if (g_pRoundMgr->m_fNanoCountdown > 0 || m_GhostGauge.m_nMoveStart == 0) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    // Both the time since the key went down and the time since the last step must exceed a second.
    if (now - m_GhostGauge.m_nMoveStart > kStandStillStep && now - m_GhostGauge.m_nLastRegain > kStandStillStep)
        StepStandStillGauge(*this, m_fMovingRate);
    StampGhostGaugeTime();
}

void CPlayerObj::OnNvsGhostStopTime() {
    if (!IsFightingHuman(*this) || !g_pRoundMgr->GetRespawnInfo(tCharacterIndex)->m_bInRound) return;
    if (g_pRoundMgr->m_fNanoCountdown > 0) {
        // Movement during the countdown is forgotten, so afterwards the player counts as standing
        // until a key message says otherwise.
        m_GhostGauge.m_nMoveStart = 0;
        return;
    }
    // The client's word isn't enough: the key must be up and the last recorded movement at least
    // 500 ms old.
    if (m_GhostGauge.m_nMoveStart != 0 || (m_Talk.moved && g_pServer->Milliseconds() - *m_Talk.moved < kMoveRest))
        return;
    if (g_pServer->Milliseconds() - m_GhostGauge.m_nLastRegain >= kStandStillStep)
        StepStandStillGauge(*this, m_fStandStillRate);
}

void CPlayerObj::SendNvsGhostGauge() {
    SendToClient(Pack(MSG_SC_NVS_GHOST_GAUGE_INFO, GAMEPROTO_SC_NVS_GHOST_GAUGE_INFO{.m_fGauge = m_fStandStillGauge}),
                 m_hClient);
}
