// How most kinds live: they follow their way until a player or a placed weapon comes near or hurts them.
#pragma once

#include "modes/defence/controller.h"

class MonsterTree;

class HunterController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }

protected:
    void AddBranches(MonsterTree& tree);
    virtual void AddFight(MonsterTree& tree);  ///< two attacks, each as often as the other
};
