/*
 * Leads a bot along a fixed list of path points towards its target and lets it strike on the way.
 * Entering the state builds the list from the script's area path and starts the first leg. Each
 * call of GoOn leads one point further, while Update aims and strikes. They share a flag that
 * falls when the way or the chase is over; from then on Update does nothing but aim.
 */
#include "bots/jump_attack.h"

#include "bots/aim.h"
#include "bots/bot.h"
#include "bots/bot_path_script.h"
#include "bots/map_info.h"
#include "character/character.h"

namespace {

constexpr std::uint32_t kStepTime = 3000;  // ms

}  // namespace

void AIBotState_TracedAttackByJump::Enter() {
    m_nStep = -1;
    m_bActive = true;
    m_Trace.clear();
    m_StepTimer.Start(kStepTime);
    m_Bot.SetOnPath(true);
    m_Bot.SetFreeLook(false);
    CCharacter* const target = m_Bot.FindAttackTargetCharacter();
    const int goal = target ? ABMapInfo::GetInstance().FindNearestPathPoint(target->GetPosition()) : -1;
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    if (const BotRoute* const path = script ? script->FindAreaPathWithPoint(goal) : nullptr) {
        const int nearest = ABMapInfo::GetInstance().FindNearestPathPoint(m_Bot.GetPosition());
        // GoOn jumps only between two entries of the list, so the take-off point must be an entry
        // itself. With nearest 7, goal 15 and a path 12, 15, 18, the list becomes 7, 12, 15 if 7
        // to 12 is a jump link, else 12, 15.
        if (script->IsJumpLink({nearest, path->front()})) m_Trace.push_back(nearest);  // from there, not from here
        for (const int point : *path) {
            m_Trace.push_back(point);
            if (point == goal) break;
        }
    }
    if (m_Trace.empty()) {
        m_bActive = false;
        Decide(kBotStateEnded);
    } else {
        GoOn();
    }
}

void AIBotState_TracedAttackByJump::Exit() { m_Bot.SetFreeLook(true); }

/// At the end, where it can reach its target, the script is asked twice. The second answer counts, unless that is to
/// stay in this state.
bool AIBotState_TracedAttackByJump::GoOn() {
    // The step starts at -1, so the first call goes to entry 0. With three entries the fourth call
    // gets 3 and ends the way.
    const auto next = static_cast<std::size_t>(m_nStep + 1);
    if (next >= m_Trace.size()) {
        m_bActive = false;
        if (!m_Bot.IsTargetTooHigh()) Decide(kBotSeesEnemy);
        Decide(kBotStateEnded);
        return false;
    }
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    if (script && next > 0 && script->IsJumpLink({m_Trace[next - 1], m_Trace[next]})) {
        m_Bot.JumpToPathPoint(m_Trace[next]);
    } else {
        m_Bot.RequestPath(m_Trace[next], BotStance::Run);
    }
    ++m_nStep;
    m_StepTimer.Start(kStepTime);
    return true;
}

void AIBotState_TracedAttackByJump::Update() {
    const HOBJECT target = m_Bot.GetAttackTarget();
    m_Bot.GetAim()->AimAt(target);
    if (!m_bActive || !m_Bot.CanAct()) return;
    CCharacter* const character = m_Bot.FindAttackTargetCharacter();
    // A target too high up ends the chase only after the step's time is over, since the next point
    // may bring the bot up to it. GoOn starts the timer afresh for each step.
    if (!character || !character->IsAlive() || (IsOver(m_StepTimer) && m_Bot.IsTargetTooHigh())) {
        m_bActive = false;
        Decide(kBotStateEnded);
        return;
    }
    m_Bot.StartMeleeAttack(target, false);
}
