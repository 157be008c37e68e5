/*
 * Makes the AI state for a soldier. Outside the Wave mode the default factory does it; inside, the
 * attack states are asked first and the walk states only when those give null.
 */
#include "modes/wave/soldiers/state_factory.h"

#include "modes/wave/soldiers/soldier_states.h"
#include "rules/rule_hooks.h"

#include <utility>

std::unique_ptr<AIState> CreateWaveAIState(const AIStateFactory& makeDefault, int kind, AIServerObjectBase* owner,
                                           AIObjectController* controller) {
    if (!IsWaveGameType()) return makeDefault(kind, owner, controller);
    auto* const soldier = dynamic_cast<AIServerObject_Wave*>(owner);
    if (!soldier) return nullptr;
    std::unique_ptr<AIState> state = CreateWaveAttackState(kind, *soldier, controller);
    return state ? std::move(state) : CreateWaveWalkState(kind, *soldier, controller);
}
