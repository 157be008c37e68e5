/*
 * Runs the two kinds of shooting targets from their appearance to their end. The init methods call
 * Appear, which makes a target active and asks for its first update; OnUpdate then drives it about
 * ten times a second. A hit reaches OnHit, which calls the FallDown of its kind before the current
 * card and the accessories hear of it. Fixed targets get up again after a random wait, or go back
 * to the manager when a move is over. Float targets fly for five seconds and are then merely
 * hidden.
 */
#include "modes/kings/objects/target.h"

#include "character/accessory_effects.h"
#include "character/damage.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/rule.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>
#include <numbers>

REGISTER_CLASS(CKingsServerObjectFixedTarget);
REGISTER_CLASS(CKingsServerObjectFloatTarget);

namespace {

constexpr float kUpdateInterval = 0.1f;      // seconds
constexpr std::uint32_t kFlightTime = 5000;  // ms
constexpr std::uint32_t kMillisecondsPerSecond = 1000;

}  // namespace

// ---- What both kinds do alike

void KingsTarget::Appear(const LTVector& position) {
    m_bActive = true;
    SetPosition(position);
    // A float target is hidden without being stopped, so an object used again may still carry its
    // last velocity.
    g_pPhysics->SetVelocity(m_hObject, {});
    g_pServer->SetScale(m_hObject, m_vScale * RuleHook_GetRacingFactor61());
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

/// It falls before anybody hears of the hit: the same shot can't count twice.
void KingsTarget::OnHit(HOBJECT attacker, const DamageStruct& hit) {
    // The negated comparison drops NaN as well as zero and negative damage.
    if (!(hit.m_fDamageAmount > 0)) return;
    FallDown(attacker);
    if (CMissionCard* const card = GameRule_KingsMode::GetInstance().GetCurrentCard()) card->OnTargetHit(attacker, hit);
    // The fraction is cut off here: a hit of 0.6 fells the target but reaches the accessories as
    // 0.
    if (g_pRoundMgr && g_pRoundMgr->m_AccessoryEffects)
        g_pRoundMgr->m_AccessoryEffects->OnHit(m_hObject, attacker, TruncateToInt32(hit.m_fDamageAmount), hit);
}

void KingsTarget::SendState(MessageNumber number, bool isUp, HOBJECT shooter) const {
    MessageWriter message = Pack(number);
    message.WriteBits(static_cast<std::uint32_t>(m_nObjectId), 32);
    message.WriteBits(isUp, 1);
    message.WriteObject(shooter);
    SendToClient(message, {});
}

// ---- Fixed targets

void CKingsServerObjectFixedTarget::InitTarget(const LTVector& position, const LTRotation& rotation, int respawnMin,
                                               int respawnMax) {
    Appear(position);
    SetRotation(rotation);
    // Keeps 0 <= minimum <= maximum, so the wait drawn in FallDown can be cast to unsigned: -2 and
    // -5 become 0 and 0, 8 and 3 become 8 and 8.
    m_nRespawnMin = std::max(respawnMin, 0);
    m_nRespawnMax = std::max(respawnMax, m_nRespawnMin);
    m_bUp = true;
    // Reset clears only m_bActive, so a target used again could otherwise still ignore hits or be
    // moving.
    m_bIgnoresHits = false;
    m_bMoving = false;
    PlayTargetAnimation();
}

void CKingsServerObjectFixedTarget::StartMove(const LTVector& direction, float distance, float seconds) {
    // A second call during a move changes nothing; InitTarget is what clears m_bMoving. A distance
    // of 600 in 3 seconds gives a speed of 200.
    if (m_bMoving) return;
    m_bMoving = true;
    m_vVelocity = seconds > 0 ? direction * (distance / seconds) : LTVector{};
    m_fMoveTime = seconds;
    m_nMoveStart = g_pServer->Milliseconds();
}

void CKingsServerObjectFixedTarget::OnUpdate() {
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    if (!m_bActive) return;
    // A moving target doesn't reach the respawn timer: once hit, it stays down for the rest of its
    // way.
    if (m_bMoving) return Move();
    if (m_bUp) return;
    m_RespawnTimer.Update(g_pServer->Milliseconds());
    if (!m_RespawnTimer.m_bDone) return;
    m_bUp = true;
    SendState(MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE, true, {});
    PlayTargetAnimation();
}

void CKingsServerObjectFixedTarget::Move() {
    // Unsigned subtraction stays right when the millisecond clock wraps around.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_nMoveStart;
    // With a move time of 3 seconds, 2900 ms still moves it and 3100 ms ends it, so it can overrun
    // by about one update.
    if (elapsed * 0.001 <= m_fMoveTime) return g_pPhysics->SetVelocity(m_hObject, m_vVelocity);
    m_bActive = false;
    g_pPhysics->SetVelocity(m_hObject, {});
    // Comes last, because the manager takes the object back and may hand it out again.
    if (m_pManager) m_pManager->RemoveObject(this);
}

void CKingsServerObjectFixedTarget::FallDown(HOBJECT shooter) {
    // CanBeHit asks for m_bUp, so further hits are refused until OnUpdate raises the target.
    m_bUp = false;
    m_RespawnTimer.Start(static_cast<std::uint32_t>(GetRandomInt(m_nRespawnMin, m_nRespawnMax)) *
                         kMillisecondsPerSecond);
    SendState(MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE, false, shooter);
    PlayTargetAnimation();
}

void CKingsServerObjectFixedTarget::PlayTargetAnimation() const {
    // Reads m_bUp, so callers set that first. A model without the animation keeps its pose.
    const int animation = g_pModel->FindAnimation(m_hObject, m_bUp ? "M-rezen01" : "M-Bdown");
    if (animation != -1) g_pModel->Play(m_hObject, ILTModel::kMainTracker, animation, false, 1);
}

void CKingsServerObjectFixedTarget::OnAnnounced(HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_KINGS_OBJECT_INIT_FIXED_TARGET);
    message.WriteObject(m_hObject);
    message.WriteBits(static_cast<std::uint32_t>(m_nObjectId), 32);
    message.WritePosition(GetPosition());
    message.WriteRotation(GetRotation());
    SendToClient(message, client);
}

// ---- Float targets

void CKingsServerObjectFloatTarget::InitFloatTarget(const Flight& flight) {
    m_Flight = flight;
    // A fresh timer, so that m_bDone of an earlier flight can't end this one at once.
    m_Life = {};
    m_Life.Start(kFlightTime);
    Appear(flight.m_vStart);
}

void CKingsServerObjectFloatTarget::OnUpdate() {
    // Returns before asking for another update: a hidden target rests until Appear wakes it.
    if (!m_bActive) return;
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    m_Life.Update(g_pServer->Milliseconds());
    if (m_Life.m_bDone) return Hide();
    const float distance = HorizontalDistance(m_Flight.m_vAim, m_Flight.m_vStart);
    const float angle = static_cast<float>(m_Flight.m_nSpread) * std::numbers::pi_v<float> / 180;
    // The sine makes it rise and sink: at 0.25 of its life it climbs with full m_nPower, at 0.5 it
    // is level, at 0.75 it sinks just as fast.
    const float height = std::sin(2 * std::numbers::pi_v<float> * m_Life.m_fValue);
    // The distance serves as horizontal speed: 500 with a velocity ratio of 0.2 is 100 a second,
    // or 500 over the whole flight.
    const LTVector velocity{distance * std::cos(angle), static_cast<float>(m_Flight.m_nPower) * height,
                            distance * std::sin(angle)};
    g_pPhysics->SetVelocity(m_hObject, velocity * m_Flight.m_fVelocityRatio);
}

// The object stays handed out. Clients get a state message only if a hit was the cause, from
// FallDown.
void CKingsServerObjectFloatTarget::Hide() {
    m_bActive = false;
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, 0, kFlagVisible);
}

void CKingsServerObjectFloatTarget::FallDown(HOBJECT shooter) {
    Hide();
    SendState(MSG_SC_KINGS_OBJECT_FLOAT_TARGET_STATE, false, shooter);
}

void CKingsServerObjectFloatTarget::OnAnnounced(HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_KINGS_OBJECT_INIT_FLOAT_TARGET);
    message.WriteBits(static_cast<std::uint32_t>(m_nObjectId), 32);
    message.WriteObject(m_hObject);
    message.WritePosition(GetPosition());
    message.WriteRotation(GetRotation());
    SendToClient(message, client);
}
