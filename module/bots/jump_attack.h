// Who has only a knife follows his target over walls and gaps.
#pragma once

#include "bots/states.h"

#include <boost/container/small_vector.hpp>

class AIBotState_TracedAttackByJump : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override;
    void Update() override;
    void Exit() override;
    bool GoOn();  ///< to the next point of its way; false at the end, where it decides what follows

private:
    boost::container::small_vector<int, 16> m_Trace;  ///< path points
    int m_nStep = -1;                                 ///< the place in it that it goes to
    TimeController m_StepTimer;
    bool m_bActive = true;  ///< it strikes on its way
};
