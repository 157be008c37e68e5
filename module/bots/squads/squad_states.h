// What bots with a squad do.
#pragma once

#include "ai/states/controller.h"

#include <memory>

class AIObjectController_Bot;
class AIServerObject_Bot;

/// Kinds 41 to 48, for bots with a squad; null for any other.
std::unique_ptr<AIState> CreateSquadBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);
