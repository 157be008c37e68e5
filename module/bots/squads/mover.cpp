/*
 * Walks a squad bot along the corners of its path and tells it when the way is done.
 * SetDestination has the path finder lay the way, GoOn takes the next corner, and Step moves
 * toward it and calls GoOn again once it is reached. Without a further corner Arrive stops the bot
 * and reports. Update gathers frame time into steps of at least 0.1 s, and walks only on land;
 * after a landing the way is laid anew.
 */
#include "bots/squads/mover.h"

#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/jump.h"
#include "bots/map_info.h"
#include "bots/squads/squad_bot.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <utility>

namespace BotMode {

// ---- Orders

void MoveController::Reset() {
    m_State = {};
    m_Way.Clear();
}

void MoveController::Stop() {
    m_State.moves = false;
    if (m_Bot.GetJump() && !m_Bot.GetJump()->IsOnLand()) return;  // it lands first
    m_Bot.m_Walk.m_vVelocity = {};
    if (m_Bot.GetAnimation()) m_Bot.GetAnimation()->PlayIdle(m_Bot.IsCrouching(), true);
}

void MoveController::SetDestination(const LTVector& position) {
    if (!IsFinite(position)) return;
    m_State.destination = position;
    m_Way.FindPath(m_Bot.GetPosition(), position);
    GoOn();
}

void MoveController::GoOn() {
    const LTVector place = m_Bot.GetPosition();
    const LTVector next = m_Way.NextWaypoint(place);
    // NextWaypoint gives back the very place it was handed once no corner is left, so an exact
    // comparison is enough.
    if (next == place)
        Arrive();
    else
        GoTo(next);
}

void MoveController::GoTo(const LTVector& waypoint) {
    m_State.waypoint = waypoint;
    m_State.moves = true;
    if (!m_State.holdsFacing && m_Bot.GetAim()) m_Bot.GetAim()->LookToward(waypoint - m_Bot.GetPosition());
}

/// Its squad may send it on at once, to where it stands already: that is no news.
void MoveController::Arrive() {
    Stop();
    // The flag is up only while OnMoverArrived runs: an Arrive from within it stops the bot but
    // doesn't report again.
    if (std::exchange(m_bTellsArrival, true)) return;
    m_Bot.OnMoverArrived();
    m_bTellsArrival = false;
}

// ---- Jumps

bool MoveController::IsJumping() const { return m_Bot.IsLinkJumpPending(); }

void MoveController::JumpTo(const LTVector& target) {
    constexpr float kOverEdge = 120, kDown = 30;
    AIBot::JumpController_Bot* const jump = m_Bot.GetJump();
    if (!jump || !jump->IsOnLand()) return;
    // With this off, OnLanded takes the landing for the arrival and doesn't go back to the old
    // destination.
    m_State.moves = false;
    SetRandomJump(false, 0);
    jump->JumpAlongLink(target, target.y > m_Bot.GetPosition().y ? kOverEdge : kDown);
}

/// Only to where it can go on: it flies past a near waypoint.
void MoveController::RandomJump() {
    constexpr float kFlight = 0.8f;  // seconds
    if (IsIdle() || !m_Bot.GetJump() || !m_Bot.IsLandingSettled()) return;
    // Flattened after it is normalized, so a slope shortens it: (0.8, 0.6, 0) leaves 0.8, and a
    // run of 970 jumps at 776.
    LTVector way = Normalized(m_State.waypoint - m_Bot.GetPosition());
    way.y = 0;
    const float speed = VectorLength(way) * GetSpeed();
    const LTVector end = m_Bot.GetPosition() + Normalized(way) * m_Bot.GetMoveSpeed(speed) * kFlight;
    if (ABMapInfo::GetInstance().IsOnNavMesh(end)) m_Bot.GetJump()->JumpForwards(way, speed);
}

void MoveController::SetRandomJump(bool on, int percent) {
    m_State.jumps = on;
    // A chance above 100 counts as 0 and isn't capped.
    m_State.jumpChance = percent <= 100 ? percent : 0;
}

/// A jump to a point is a way of its own.
void MoveController::OnLanded() {
    constexpr float kArrived = 50;
    m_State.jumpTime = 1;
    if (m_State.moves && HorizontalDistance(m_Bot.GetPosition(), m_State.destination) > kArrived)
        SetDestination(m_State.destination);
    else
        Arrive();
}

void MoveController::DrawJump(float seconds) {
    m_State.jumpTime += seconds;
    if (!m_State.jumps || m_State.jumpTime < 1) return;
    m_State.jumpTime = 0;
    if (Rand() % 100 <= m_State.jumpChance) RandomJump();
}

// ---- Steps

float MoveController::GetSpeed() const {
    constexpr float kRun = 970, kWalk = 630, kCrouch = 410;
    const BotWalk& walk = m_Bot.m_Walk;
    // In the air the stance from before the jump sets the speed.
    switch (walk.m_eStance == BotStance::Jump ? walk.m_eStanceBeforeJump : walk.m_eStance) {
        case BotStance::Stand:
        case BotStance::Walk: return kWalk;
        case BotStance::Crouch:
        case BotStance::CrouchWalk: return kCrouch;
        default: return kRun;
    }
}

void MoveController::Update(float seconds) {
    constexpr float kStep = 0.1f;
    m_State.time += seconds;
    if (m_State.time < kStep) return;
    // The whole time gathered goes into one step: after a frame of 0.25 s the bot walks for 0.25
    // s.
    const float time = std::exchange(m_State.time, 0.0f);
    AIBot::JumpController_Bot* const jump = m_Bot.GetJump();
    if (!jump || !m_Bot.IsAlive()) return;
    if (jump->IsOnLand() && m_State.moves) {
        Step(time);
        DrawJump(time);
    }
    jump->Update(time);
}

void MoveController::Step(float seconds) {
    const LTVector from = m_Bot.GetPosition(), goal = m_State.waypoint;
    const LTVector way = Normalized(WayOverGround(from, goal));
    const float speed = GetSpeed() * m_Bot.GetWeaponSpeedFactor(), step = speed * seconds;
    m_Bot.m_Walk.m_vVelocity = way * speed;
    m_Bot.UpdateWalkAnimation();
    if (HorizontalDistance(from, goal) > step) {
        g_pServer->SetPosition(m_Bot.m_hObject, from + way * step);
        return;
    }
    // The last bit is shorter than a step, 63 units for 630 over 0.1 s, so it is put right on the
    // corner and can't overshoot it.
    g_pServer->SetPosition(m_Bot.m_hObject, goal);
    GoOn();
}

}  // namespace BotMode
