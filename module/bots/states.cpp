#include "bots/states.h"

#include "bots/bot.h"
#include "bots/squads/squad_states.h"
#include "shell/random.h"

#include <cmath>

AIBotState::AIBotState(bool moves, int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller)
    : AIState(moves, kind, &bot, &controller), m_Bot(bot), m_Controller(controller) {}

const BotTuning& AIBotState::GetTuning() const { return m_Bot.GetTuning(); }

namespace {

float GetViewCosine(const BotTuning& tuning) {
    constexpr double kRadians = 3.14159265358979323846 / 180;
    return static_cast<float>(std::cos(tuning.m_nViewAngle * kRadians));
}

}  // namespace

HOBJECT AIBotState::FindEnemy() const {
    const BotTuning& tuning = GetTuning();
    return m_Bot.FindAttackTarget(tuning.m_fSightRange, GetViewCosine(tuning), false);
}

bool AIBotState::TakeEnemyInSight() {
    const HOBJECT enemy = FindEnemy();
    if (!enemy) return false;
    m_Bot.SetAttackTarget(enemy);
    m_Controller.DecideNextState(m_eKind, kBotSeesEnemy);
    return true;
}

bool AIBotState::SeesTarget() const {
    const BotTuning& tuning = GetTuning();
    return m_Bot.CanSeeTarget(m_Bot.GetAttackTarget(), tuning.m_fSightRange, GetViewCosine(tuning));
}

int DrawBotValue(int minimum, int maximum) {
    return maximum > minimum ? minimum + Rand() % (maximum - minimum + 1) : minimum;
}

int AIBotState::DrawReadyDelay() const {
    return DrawBotValue(GetTuning().m_nReadyDelayMin, GetTuning().m_nReadyDelayMax);
}

int AIBotState::DrawBurstLength() const {
    return DrawBotValue(GetTuning().m_nBurstLengthMin, GetTuning().m_nBurstLengthMax);
}

std::unique_ptr<AIState> CreateAIBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    if (kind == kBotStateDefaultMove) return std::make_unique<AIBotState_DefaultMove>(bot, controller);
    return CreateSquadBotState(kind, bot, controller);
}
