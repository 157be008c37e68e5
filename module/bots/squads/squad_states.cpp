#include "bots/squads/squad_states.h"

std::unique_ptr<AIState> CreateSquadBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    return nullptr;
}
