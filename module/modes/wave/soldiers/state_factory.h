// The states of the soldiers of the Wave mode.
#pragma once

#include "ai/states/controller.h"

#include <memory>

/// Null where there is no state of this kind. In other game types `makeDefault` makes it.
std::unique_ptr<AIState> CreateWaveAIState(const AIStateFactory& makeDefault, int kind, AIServerObjectBase* owner,
                                           AIObjectController* controller);
