// How bots attack: the base of all states that do.
#pragma once

#include "bots/states.h"
#include "engine/types.h"
#include "shell/timers.h"

class AIBotAttackState : public AIBotState {
public:
    using AIBotState::AIBotState;

    void Enter() override;
    void Update() override;
    void Exit() override;

protected:
    // What the states do each in their own way.

    virtual void MeleeRushCheck();           ///< each time before it looks for its target
    virtual void OnAttackPeriodRestart() {}  ///< unless another state follows
    virtual void UpdateMovement() {}         ///< while it sees its target

    // Steps of an update.

    void ReviewTarget();    ///< somebody else may be nearer, or no bot
    bool FightTarget();     ///< aims and shoots; false when it doesn't see him
    bool StrikeWhenNear();  ///< who is good with a knife; true when it wants to run at its target
    void UpdateBurst();     ///< starts one when it may, and the rest after it
    bool IsTargetInEngageRange() const;

    TimeController m_AttackPeriod;
    bool m_bBurstStarted = false;
    HOBJECT m_hBurstTarget;
    LTVector m_vBurstTarget;     ///< where it stood then
    int m_nMeleeRushChance = 0;  ///< percent; 0: it never rushes

private:
    float GetTargetDistanceSqr() const;
    void StartAttackPeriod();
    void OnTargetLost();
};

/// Kinds 30 to 35.
std::unique_ptr<AIState> CreateBotAttackState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);
