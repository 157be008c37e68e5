// A machine of numbered states, each of four functions.
#pragma once

#include <functional>
#include <memory>
#include <vector>

struct FSMState {
    std::function<void()> begin;
    std::function<void()> update;
    std::function<void()> end;
    std::function<bool(int event, int parameter)> event;
};

/// A function may change, define and reset states, but begin and end can't change to another one.
class FSM {
public:
    virtual ~FSM();

    /// Any of its functions may be empty. Numbers that are skipped become the same state; one that is there stays.
    virtual void DefineState(int index, FSMState state);
    virtual bool ChangeState(int index);                       ///< false when refused
    virtual bool SetTimedNextState(int index, float seconds);  ///< 0 seconds: never
    virtual void Update(float seconds);
    virtual bool SendEvent(int event, int parameter);
    virtual void Reset(bool clearStates);
    virtual void OnStateChanged(int index) {}  ///< only to a state that has a begin

    int GetState() const { return m_nCurrentState; }

protected:
    bool HasState(int index) const { return index >= 0 && index < static_cast<int>(m_FSMStates.size()); }

    using StatePtr = std::shared_ptr<const FSMState>;  ///< held while one of its functions runs
    std::vector<StatePtr> m_FSMStates;
    StatePtr m_pCurrentFSMState;
    int m_nCurrentState = -1;
    int m_nTimedNextState = -1;
    float m_fTimedDelay = -1;
    float m_fTimeInState = 0;
    float m_fLastFrameTime = 0;
    bool m_bInTransition = false;
};
