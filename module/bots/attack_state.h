// How bots attack: the base of all states that do.
#pragma once

#include "bots/states.h"
#include "engine/types.h"
#include "shell/timers.h"

class AIBotAttackState : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Start() override;
    void Enter() override;
    void Update() override;
    void Exit() override;

protected:
    virtual void MeleeRushCheck();
    virtual void OnAttackPeriodRestart() {}
    void UpdateBurst();  ///< starts one when it may, and the rest after it
    bool IsTargetInEngageRange() const;

    bool m_bBurstStarted = false;
    TimeController m_AttackPeriod;
    HOBJECT m_hBurstTarget;
    LTVector m_vBurstTarget;     ///< where it stood then
    int m_nMeleeRushChance = 0;  ///< percent; 0: it never rushes
};
