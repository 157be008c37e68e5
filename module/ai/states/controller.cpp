/*
 * Runs an owner's states, one at a time. Init makes them and keeps them in a map; ChangeState just
 * notes the wanted kind, and EnterNextState swaps, after the current state's Update or at once for
 * ChangeStateNow. So what a state asks for through ChangeState during its update takes effect once
 * that update has returned.
 */
#include "ai/states/controller.h"

#include "modes/wave/soldiers/state_factory.h"
#include "shell/numbers.h"

AIObjectController::AIObjectController(AIServerObjectBase* owner) : m_pOwner(owner) {}
AIObjectController::~AIObjectController() = default;

bool AIObjectController::Init() {
    const AIStateFactory makeDefault = CreateDefaultAIState;
    for (int kind = 0; kind < kAIStateKinds; ++kind) {
        std::unique_ptr<AIState> state = CreateWaveAIState(makeDefault, kind, m_pOwner, this);
        if (!state) continue;
        state->Start();
        m_States[kind] = std::move(state);
    }
    return true;
}

void AIObjectController::ClearStates() {
    // It points into the map, so it is dropped before the states are.
    m_pCurrentState = nullptr;
    m_States.clear();
}

void AIObjectController::Update() {
    if (m_pCurrentState) m_pCurrentState->Update();
    EnterNextState();
}

/// The kinds are set before the new state begins: what it calls may ask for the present one, or for another.
void AIObjectController::EnterNextState() {
    if (m_eNextState == m_eCurrentState) return;
    if (m_pCurrentState) m_pCurrentState->Exit();
    const auto state = m_States.find(m_eNextState);
    m_pCurrentState = state != m_States.end() ? state->second.get() : nullptr;
    m_ePrevState = m_eCurrentState;
    m_eCurrentState = m_eNextState;
    if (m_pCurrentState) m_pCurrentState->Enter();
}

void AIObjectController::ResetToNone() {
    // No Exit is called, and the states stay in the map for later use.
    m_pCurrentState = nullptr;
    m_eCurrentState = m_eNextState = m_ePrevState = kAIStateNone;
}

bool AIObjectController::ChangeState(int kind) {
    if (kind < 0 || kind >= kAIStateKinds) return false;
    // Also refused while the last stand is only requested; ResetToNone still leads out of it.
    if (kind != kAIStateLastStand && IsOneOf(kAIStateLastStand, m_eCurrentState, m_eNextState)) return false;
    m_eNextState = kind;  // the current kind takes an earlier request back
    return kind != m_eCurrentState;
}

bool AIObjectController::ChangeStateNow(int kind) {
    if (!ChangeState(kind)) return false;
    EnterNextState();
    if (m_pCurrentState) m_pCurrentState->Update();
    return true;
}
