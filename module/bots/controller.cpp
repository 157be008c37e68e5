#include "bots/controller.h"

#include "bots/bot.h"
#include "bots/states.h"

AIObjectController_Bot::AIObjectController_Bot(AIServerObject_Bot& bot) : AIObjectController(&bot), m_Bot(bot) {}
AIObjectController_Bot::~AIObjectController_Bot() = default;

bool AIObjectController_Bot::Init() {
    for (int kind = 0; kind < kAIStateKinds; ++kind) {
        std::unique_ptr<AIState> state = CreateAIBotState(kind, m_Bot, *this);
        if (!state) continue;
        state->Start();
        m_States[kind] = std::move(state);
    }
    return true;
}

void AIObjectController_Bot::Update() { AIObjectController::Update(); }
int AIObjectController_Bot::DecideNextState(int kind, BotEvent event) { return kind; }
void AIObjectController_Bot::StartFireRest(int milliseconds) {}
void AIObjectController_Bot::StartGrenadeDelay() {}

AIBotState_DefaultMove* AIObjectController_Bot::GetDefaultMove() const {
    const auto state = m_States.find(kBotStateDefaultMove);
    return state != m_States.end() ? dynamic_cast<AIBotState_DefaultMove*>(state->second.get()) : nullptr;
}

void AIObjectController_Bot::ResetDefaultMove() {
    if (AIBotState_DefaultMove* const move = GetDefaultMove()) move->Reset();
}

bool AIObjectController_Bot::IsUsingOwnStrategicLists(int team) const {
    const AIBotState_DefaultMove* const move = GetDefaultMove();
    return move && move->IsUsingOwnStrategicLists(team);
}

int AIObjectController_Bot::GetStrategicListIndex() const {
    const AIBotState_DefaultMove* const move = GetDefaultMove();
    return move ? move->GetStrategicListIndex() : -1;
}

bool AIObjectController_Bot::IsNextLinkJump() const {
    const AIBotState_DefaultMove* const move = GetDefaultMove();
    return move && move->IsNextLinkJump();
}

bool AIObjectController_Bot::DoingPointJump() const {
    const AIBotState_DefaultMove* const move = GetDefaultMove();
    return move && move->DoingPointJump();
}

void AIObjectController_Bot::ForceNoMoveDie() {
    if (m_eCurrentState != kBotStateDefaultMove) return;
    if (AIBotState_DefaultMove* const move = GetDefaultMove()) move->NoMoveDie();
}

bool AIObjectController_Bot::OnPathPointReached() { return false; }
