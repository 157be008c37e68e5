/*
 * Gives bot states their common tools for sight, random delays and timers, and makes the state
 * object for a given kind. A state asks these helpers in its update; they read the limits from the
 * bot's tuning and pass the look on to the bot, whose overrides decide what it sees.
 */
#include "bots/states.h"

#include "bots/attack_state.h"
#include "bots/bot.h"
#include "bots/guard_states.h"
#include "bots/jump_attack.h"
#include "bots/squads/squad_states.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <cmath>

AIBotState::AIBotState(bool moves, int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller)
    : AIState(moves, kind, &bot, &controller), m_Bot(bot), m_Controller(controller) {}

const BotTuning& AIBotState::GetTuning() const { return m_Bot.GetTuning(); }

namespace {

// Turns degrees into the cosine that the sight tests take as their limit: 60 gives 0.5, and a
// wider angle gives a lower limit.
float GetViewCosine(const BotTuning& tuning) {
    constexpr double kRadians = 3.14159265358979323846 / 180;
    return static_cast<float>(std::cos(tuning.m_nViewAngle * kRadians));
}

/// Stands for a moment.
class AIBotState_DefaultIdle : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override {
        constexpr int kLongest = 4000;  // ms
        // Anything from 0 to 3999 ms, so bots that begin together don't all move off together.
        m_Timer.Start(static_cast<std::uint32_t>(Rand() % kLongest));
    }
    void Update() override {
        // The look comes first. An enemy found in the last moment wins over the end of the wait,
        // and only one decision is made.
        if (!TakeEnemyInSight() && IsOver(m_Timer)) Decide(kBotStateEnded);
    }

private:
    TimeController m_Timer;
};

}  // namespace

HOBJECT AIBotState::FindEnemy(bool skipsBots) const {
    const BotTuning& tuning = GetTuning();
    return m_Bot.FindAttackTarget(tuning.m_fSightRange, GetViewCosine(tuning), skipsBots);
}

bool AIBotState::TakeEnemyInSight() {
    const HOBJECT enemy = FindEnemy();
    if (!enemy) return false;
    // Set before the decision, since the state that follows may need the target at once.
    m_Bot.SetAttackTarget(enemy);
    Decide(kBotSeesEnemy);
    return true;
}

bool AIBotState::SeesTarget() const {
    const BotTuning& tuning = GetTuning();
    return m_Bot.CanSeeTarget(m_Bot.GetAttackTarget(), tuning.m_fSightRange, GetViewCosine(tuning));
}

int DrawBotValue(int minimum, int maximum) {
    // Both limits can be drawn: 200 and 500 give 200 plus 0 to 300. If the maximum isn't above the
    // minimum the result is the minimum, which also avoids a remainder by zero or less.
    return maximum > minimum ? minimum + Rand() % (maximum - minimum + 1) : minimum;
}

int AIBotState::DrawReadyDelay() const {
    return DrawBotValue(GetTuning().m_nReadyDelayMin, GetTuning().m_nReadyDelayMax);
}

int AIBotState::DrawBurstLength() const {
    return DrawBotValue(GetTuning().m_nBurstLengthMin, GetTuning().m_nBurstLengthMax);
}

bool AIBotState::IsOver(TimeController& timer) {
    // The timer is brought up to the server's clock first; without that the answer would rest on
    // an older time.
    timer.Update(g_pServer->Milliseconds());
    return !timer.IsRunning();
}

// Single kinds are tested first, then the groups. What nobody claims goes to the squad states,
// whose null for an unknown kind is passed on to the caller.
std::unique_ptr<AIState> CreateAIBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    if (kind == kBotStateDefaultIdle) return std::make_unique<AIBotState_DefaultIdle>(true, kind, bot, controller);
    if (kind == kBotStateDefaultMove) return std::make_unique<AIBotState_DefaultMove>(bot, controller);
    if (kind == kBotStateTracedAttackByJump)
        return std::make_unique<AIBotState_TracedAttackByJump>(true, kind, bot, controller);
    if (IsAIBotAttackState(kind)) return CreateBotAttackState(kind, bot, controller);
    if (kind >= kBotStateStayGuard && kind <= kBotStateAttackReady) return CreateBotGuardState(kind, bot, controller);
    return CreateSquadBotState(kind, bot, controller);
}
