/*
 * Takes the VIP through two states: a second of waiting, then a walk along a randomly drawn route.
 * The controller owns both states, and the timer of the first changes to the second. The escape
 * state hands out one map point at a time and gives the next when the VIP has no path left. It
 * also finds him targets, while the walking and shooting are done by the VIP himself.
 */
#include "modes/arcade/escape/vip_states.h"

#include "ai/level/map_tables.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "shell/globals.h"
#include "shell/random.h"

#include <string>

namespace {

constexpr std::uint32_t kReadyTime = 1000;  // ms
constexpr int kPointsOfRoute = 100;

}  // namespace

AIVipStateController::AIVipStateController(AIVipServerObject& vip) : AIObjectController(&vip), m_Vip(vip) {}

bool AIVipStateController::Init() {
    m_States[kVipStateReady] = std::make_unique<AIVipState_Ready>(m_Vip, *this);
    m_States[kVipStateEscape] = std::make_unique<AIVipState_Escape>(m_Vip, *this);
    for (const auto& [kind, state] : m_States) state->Start();
    return true;
}

AIVipState_Ready::AIVipState_Ready(AIVipServerObject& vip, AIObjectController& controller)
    : AIState(false, kVipStateReady, &vip, &controller) {}

void AIVipState_Ready::Enter() {
    // A timer left from an earlier stay could still be done and end the wait at once.
    m_Timer = {};
    m_Timer.Start(kReadyTime);
}

void AIVipState_Ready::Update() {
    m_Timer.Update(g_pServer->Milliseconds());
    if (m_Timer.m_bDone) m_pController->ChangeState(kVipStateEscape);
}

AIVipState_Escape::AIVipState_Escape(AIVipServerObject& vip, AIObjectController& controller)
    : AIState(true, kVipStateEscape, &vip, &controller), m_Vip(vip) {}

void AIVipState_Escape::BuildRoutes() {
    m_Routes.clear();
    if (!g_pAIMapPointManager) return;
    // The division drops the rest: point 205 goes to route 2.
    for (const auto& [index, point] : g_pAIMapPointManager->GetPoints())
        m_Routes[static_cast<int>(index / kPointsOfRoute)].push_back(static_cast<int>(index));
}

void AIVipState_Escape::Enter() {
    BuildRoutes();  // he may be older than the level's points
    m_nStep = 0;
    // Route numbers must run from 0 without a gap. With only routes 0 and 2 the draw is 0 or 1,
    // and on 1 he stays where he is and the lack is logged.
    m_nRoute = m_Routes.empty() ? 0 : Rand() % static_cast<int>(m_Routes.size());
    if (!m_Routes.contains(m_nRoute))
        NameVipLack("The VIP has no way: the level has no AIMapPoint" + std::to_string(m_nRoute * kPointsOfRoute) +
                    " or one after it");
    if (m_Vip.IsAlive() && !m_Vip.HasPath()) WalkOn();
}

void AIVipState_Escape::WalkOn() {
    const auto route = m_Routes.find(m_nRoute);
    if (route == m_Routes.end() || m_nStep >= route->second.size()) return;
    const AIMapPointInfo* const point = g_pAIMapPointManager->Find(route->second[m_nStep]);
    // The result isn't needed: if no way is found he has no path, and the next Update goes on to
    // the point after it.
    if (point) m_Vip.MoveTo(point->m_vPosition, kVipWalks);
}

void AIVipState_Escape::Update() {
    if (!g_pAIMapPointManager || !m_Vip.IsAlive()) return;
    const auto route = m_Routes.find(m_nRoute);
    // The comparison with m_nStep + 1 keeps the step on the last point once the route is done.
    if (!m_Vip.HasPath() && route != m_Routes.end() && m_nStep + 1 < route->second.size()) {
        ++m_nStep;
        WalkOn();
    }
    if (!m_Vip.HasTarget()) m_Vip.AcquireTarget();
}

void AIVipState_Escape::Exit() {
    // A dead VIP has had his path cleared by OnDeath.
    if (m_Vip.IsAlive()) m_Vip.ResetPath();
}
