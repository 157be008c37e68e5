// What bots do between their walks and their fights.
#pragma once

#include "ai/states/controller.h"

#include <memory>

class AIObjectController_Bot;
class AIServerObject_Bot;

/// Kinds 36 to 39.
std::unique_ptr<AIState> CreateBotGuardState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);
