/*
 * Measures free room on the nav mesh and lets a bot run to and fro across a line. Begin fixes the
 * anchor at the bot's place and has to come before GoOn, which measures both sides anew from there
 * and turns round at the goal.
 */
#include "bots/probe.h"

#include "bots/bot.h"
#include "bots/jump.h"
#include "bots/map_info.h"
#include "shell/math.h"
#include "shell/random.h"

LTVector ProbeWay(const LTVector& from, const LTVector& direction, float distance) {
    constexpr float kStep = 20;
    const ABMapInfo& map = ABMapInfo::GetInstance();
    // The probe goes on in whole steps of 20 and ends before the first one off the mesh. A
    // distance of 50 gives 40 at most.
    float reached = 0;
    while (reached + kStep <= distance && map.IsOnNavMesh(from + direction * (reached + kStep))) reached += kStep;
    return from + direction * reached;
}

bool BotPacing::Plan(const LTVector& toward) {
    constexpr float kFarthest = 300, kLeastWidth = 500;
    if (!m_Bot.GetJump()->IsOnLand()) return false;
    const LTVector ahead = Normalized(WayOverGround(m_vAnchor, toward));
    const LTVector right{ahead.z, 0, -ahead.x};
    m_vSideA = ProbeWay(m_vAnchor, right, kFarthest);
    m_vSideB = ProbeWay(m_vAnchor, -right, kFarthest);
    // Sides of 300 and 180 make 480, which is too narrow.
    return VectorDistanceSqr(m_vSideA, m_vSideB) >= kLeastWidth * kLeastWidth;
}

void BotPacing::GoToSide() { m_vGoal = m_Bot.RunTo(m_bSideA ? m_vSideA : m_vSideB); }

bool BotPacing::Begin(const LTVector& toward) {
    m_vAnchor = m_vGoal = m_Bot.GetPosition();
    const bool hasRoom = Plan(toward);
    m_bSideA = Rand() % 2 == 1;
    if (hasRoom) GoToSide();
    return hasRoom;
}

bool BotPacing::GoOn(const LTVector& toward) {
    if (!Plan(toward)) return false;
    if (!m_Bot.IsNear(m_vGoal)) return true;
    m_bSideA = !m_bSideA;
    GoToSide();
    return true;
}
