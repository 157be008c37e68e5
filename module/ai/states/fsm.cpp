/*
 * Runs a machine of numbered states whose behavior is given as functions. Update counts the time
 * and either makes a timed change that has come due or calls the current state's update.
 * ChangeState calls the old state's end, then the new one's begin. Local shared pointers keep a
 * state alive even if its own function resets the machine.
 */
#include "ai/states/fsm.h"

#include <utility>

FSM::~FSM() = default;

void FSM::DefineState(int index, FSMState state) {
    if (index < 0 || HasState(index)) return;
    // The new slots share one pointer. With states 0 and 1 present, defining 4 makes 2, 3 and 4
    // the same state, and a later definition of 3 is ignored.
    m_FSMStates.resize(static_cast<std::size_t>(index) + 1, std::make_shared<const FSMState>(std::move(state)));
}

bool FSM::ChangeState(int index) {
    if (!HasState(index) || m_bInTransition) return false;
    // The timed change is cleared before the callbacks run, so a begin may set a new one and keep
    // it.
    m_fTimedDelay = -1;
    m_nTimedNextState = -1;
    m_fTimeInState = 0;
    m_fLastFrameTime = 0;

    const StatePtr next = m_FSMStates[static_cast<std::size_t>(index)];
    const StatePtr previous = std::exchange(m_pCurrentFSMState, next);
    m_nCurrentState = index;
    const auto run = [this](const std::function<void()>& callback) {
        // While this flag stands ChangeState refuses, which keeps begin and end from nesting
        // changes.
        m_bInTransition = true;
        callback();
        m_bInTransition = false;
    };
    if (previous && previous->end) run(previous->end);
    if (next->begin) {
        run(next->begin);
        OnStateChanged(index);
    }
    return true;
}

bool FSM::SetTimedNextState(int index, float seconds) {
    if (!HasState(index)) return false;
    m_nTimedNextState = index;
    m_fTimedDelay = seconds;
    return true;
}

void FSM::Update(float seconds) {
    m_fLastFrameTime = seconds;
    m_fTimeInState += seconds;
    if (m_nTimedNextState != -1 && m_fTimedDelay > 0) {
        m_fTimedDelay -= seconds;
        if (m_fTimedDelay <= 0) {
            ChangeState(m_nTimedNextState);
            // In the step of a timed change the new state's update isn't called yet.
            return;
        }
    }
    const StatePtr current = m_pCurrentFSMState;
    if (current && current->update) current->update();
}

bool FSM::SendEvent(int event, int parameter) {
    const StatePtr current = m_pCurrentFSMState;
    return current && current->event && current->event(event, parameter);
}

void FSM::Reset(bool clearStates) {
    m_fTimedDelay = -1;
    m_fTimeInState = 0;
    m_fLastFrameTime = 0;
    m_pCurrentFSMState.reset();
    m_nCurrentState = -1;
    m_nTimedNextState = -1;
    m_bInTransition = false;
    if (clearStates) m_FSMStates.clear();
}
