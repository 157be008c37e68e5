/*
 * Holds the states in which a bot waits, paces, follows a lost target or gets ready to attack.
 * CreateBotGuardState builds them by kind. The first three look for an enemy in each update, and
 * pacing and tracking otherwise end by an event passed to Decide. Getting ready runs for a drawn
 * delay and then enters the attack that the controller holds pending.
 */
#include "bots/guard_states.h"

#include "bots/aim.h"
#include "bots/bot.h"
#include "bots/probe.h"
#include "bots/states.h"

#include <optional>

namespace {

/// Until it sees or hears somebody.
class AIBotState_StayGuard : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Update() override { TakeEnemyInSight(); }
};

/// Paces in front of the place where somebody was.
class AIBotState_MovingGuard : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override {
        constexpr std::uint32_t kTime = 3000;  // ms
        m_Timer.Start(kTime);
        m_Pacing.Begin(m_Bot.GetTrackPosition());
    }
    void Update() override {
        // Once an enemy is taken, this update must not decide on anything else.
        if (TakeEnemyInSight()) return;
        // The time limit is tested first: after three seconds the state ends, even if the pacing
        // fails in the same update.
        if (IsOver(m_Timer)) {
            Decide(kBotStateEnded);
        } else if (!m_Pacing.GoOn(m_Bot.GetTrackPosition())) {
            Decide(kBotMayTrack);
        }
    }

private:
    TimeController m_Timer;
    BotPacing m_Pacing{m_Bot};
};

/// Goes there, and keeps its eyes on its target behind whatever hides him.
class AIBotState_MovingTrack : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override {
        m_Bot.GetAim()->SetTrackedTarget(m_Bot.GetAttackTarget());
        m_Timer.Start(static_cast<std::uint32_t>(GetTuning().m_nTrackTime));
        // Off the path, the bot no longer counts as being at its route point, so the default move
        // will look for a way back.
        m_Bot.SetOnPath(false);
        m_Goal = m_Bot.RequestPathToPosition(m_Bot.GetTrackPosition(), BotStance::Run);
        // The place is replaced by the end of the way found, so a later MovingGuard paces where
        // the bot can get to.
        if (m_Goal) m_Bot.m_Fight.m_vTrackPosition = *m_Goal;
    }
    void Update() override {
        // Without a way the state ends at the first update. That test also protects the access to
        // the goal behind it.
        if (!TakeEnemyInSight() && (IsOver(m_Timer) || !m_Goal || m_Bot.IsNear(*m_Goal))) Decide(kBotStateEnded);
    }
    void Exit() override {
        m_Bot.StopMoving(BotStance::Stand);
        m_Bot.GetAim()->Reset();
    }

private:
    TimeController m_Timer;
    std::optional<LTVector> m_Goal;
};

/// The moment before an attack. It aims already.
class AIBotState_AttackReady : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override { m_Timer.Start(static_cast<std::uint32_t>(DrawReadyDelay())); }
    void Update() override {
        // The delay runs on while the target is out of sight; only the aiming stops.
        if (SeesTarget()) m_Bot.GetAim()->AimAt(m_Bot.GetAttackTarget());
        if (IsOver(m_Timer)) m_Controller.ChangeState(m_Controller.GetPendingAttackState());
    }

private:
    TimeController m_Timer;
};

}  // namespace

std::unique_ptr<AIState> CreateBotGuardState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    switch (kind) {
        case kBotStateStayGuard: return std::make_unique<AIBotState_StayGuard>(true, kind, bot, controller);
        case kBotStateMovingGuard: return std::make_unique<AIBotState_MovingGuard>(true, kind, bot, controller);
        case kBotStateMovingTrack: return std::make_unique<AIBotState_MovingTrack>(true, kind, bot, controller);
        case kBotStateAttackReady: return std::make_unique<AIBotState_AttackReady>(true, kind, bot, controller);
        default: return nullptr;
    }
}
