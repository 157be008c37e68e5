// The state in which most monsters live: it looks for a target, goes there and attacks.
#pragma once

#include "ai/states/controller.h"

struct AITargetRecord;

class AIDefaultMove : public AIState {
public:
    AIDefaultMove(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override {}
    void Update() override;
    void Enter() override;

private:
    void UpdateWithoutTarget();
    void UpdateWithTarget();
    void WalkWanderPoints();
    CCharacter* PickTargetByRule() const;
    void RescanTarget();
    bool IsWorthChasing(CCharacter& candidate) const;
    void AdjustRange();
    void Attack(HOBJECT target);
    bool ChaseTarget(AITargetRecord& target);
};
