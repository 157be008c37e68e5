/*
 * Turns a bot's gun, either at once toward a character or step by step toward a direction. A
 * tracked object comes first: while there is one, AimAt and LookToward do nothing, and Update
 * follows it until it dies, can't be found or its time is up. The gradual turn lives in m_Yaw,
 * which Update carries on and a direct turn cancels.
 */
#include "bots/aim.h"

#include "bots/bot.h"
#include "bots/controller.h"
#include "character/find_character.h"
#include "shell/globals.h"

#include <cmath>
#include <numbers>

namespace {

/// It faces its target, wherever it goes.
bool FacesTarget(int state) {
    // The ranges rest on the order of the enum: a state inserted between two ends counts as facing
    // the target.
    return (state >= kBotStateRushAttack && state <= kBotStateBackDiagonalAttack) || state == kBotStateMovingGuard ||
           (state >= kBotStateSquadStayAttack && state <= kBotStateSquadGrenadeAttack);
}

}  // namespace

void BotAimController::Reset() {
    m_hTracked = {};
    m_TrackTimer = {};
}

void BotAimController::TrackFor(HOBJECT object, std::uint32_t duration) {
    m_hTracked = object;
    m_TrackTimer = {};
    // With 0 the timer never starts, so it is never done and only the loss or death of the target
    // ends the tracking.
    if (duration > 0) m_TrackTimer.Start(duration);
}

void BotAimController::AimAt(HOBJECT object) {
    CCharacter* const target = m_hTracked ? nullptr : FindCharacterById(object);
    if (target) TurnToward(target->GetPosition());
}

void BotAimController::LookToward(const LTVector& direction) {
    // A direction straight up or down has no yaw to turn to.
    if (m_hTracked || !IsFinite(direction) || (direction.x == 0 && direction.z == 0)) return;
    const AIObjectController_Bot* const controller = m_Bot.GetController();
    if (m_Bot.GetAttackTarget() && controller && FacesTarget(controller->GetCurrentStateKind())) return;
    m_Yaw = std::atan2(direction.x, direction.z);
    TurnOn();
}

void BotAimController::Update() {
    if (m_hTracked) {
        m_TrackTimer.Update(g_pServer->Milliseconds());
        CCharacter* const target = FindCharacterById(m_hTracked);
        if (m_TrackTimer.m_bDone || !target || !target->IsAlive()) {
            Reset();
        } else {
            TurnToward(target->GetPosition());
        }
    }
    TurnOn();
}

/// Right over its head there is nothing to turn to.
void BotAimController::TurnToward(const LTVector& point) {
    const LTVector way = point - m_Bot.GetPosition();
    const float distance = std::hypot(way.x, way.z);
    if (!IsFinite(way) || distance == 0) return;
    m_Yaw.reset();
    // A target above gives a negative pitch: 100 up at a distance of 100 is about -0.79 radians.
    m_Bot.SetGunDirection({.pitch = -std::atan2(way.y, distance), .yaw = std::atan2(way.x, way.z)});
}

void BotAimController::TurnOn() {
    constexpr float kStep = 0.4f, kNearly = 0.01f;  // a share of the way; radians
    if (!m_Yaw) return;
    LTRotation rotation;
    g_pServer->GetRotation(m_Bot.m_hObject, rotation);
    const LTVector forward = GetRotationForward(rotation);
    const float yaw = std::atan2(forward.x, forward.z);
    // The remainder picks the shorter way round. From 3.0 to -3.0 the plain difference is -6.0,
    // but about 0.28 is left, of which this step takes 0.11.
    const float left = std::remainder(*m_Yaw - yaw, 2 * std::numbers::pi_v<float>);
    const bool arrives = std::abs(left) < kNearly;
    m_Bot.SetGunDirection({.yaw = arrives ? *m_Yaw : yaw + left * kStep});
    // Close enough, it took the exact yaw above; otherwise shares of the rest would go on without
    // an end.
    if (arrives) m_Yaw.reset();
}
