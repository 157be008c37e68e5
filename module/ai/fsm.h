// A machine of numbered states, each of four functions.
#pragma once

#include <functional>
#include <vector>

struct FSMState {
    std::function<void()> begin;
    std::function<void()> update;
    std::function<void()> end;
    std::function<bool(int event, int parameter)> event;
};

class FSM {
public:
    virtual ~FSM();

    virtual void DefineState(int index, FSMState state);  ///< any of its functions may be empty
    virtual bool ChangeState(int index);                  ///< false when refused
    virtual bool SetTimedNextState(int index, float seconds);
    virtual void Update(float seconds);
    virtual bool SendEvent(int event, int parameter);
    virtual void Reset(bool clearStates);
    virtual void OnStateChanged(int index) {}

    int GetState() const { return m_nCurrentState; }

protected:
    std::vector<FSMState> m_FSMStates;
    int m_nCurrentState = -1;
    int m_nPreviousState = -1;
    int m_nTimedNextState = -1;
    float m_fTimedDelay = -1;
    float m_fTimeInState = 0;
    float m_fLastFrameTime = 0;
    bool m_bInTransition = false;
};
