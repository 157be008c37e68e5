// It throws stones at people, stays with its target until a nearer one hurts it more, and leaps over what lies in its
// way.
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"

class StoneLouserController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool CanJump() const override { return true; }
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override;                          ///< anything but the core
    void SetTargetCharacter(CCharacter* character) override;  ///< not in a jump
};

class StoneLouser : public Avenger {
public:
    StoneLouser() { m_strTypeName = "StoneLouser"; }
    const char* GetWeaponClass() const override { return "StoneLouserWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

/// Nothing flies: the stone hits whoever is near enough when it lands.
class StoneLouserWeapon : public ClawWeapon {
public:
    StoneLouserWeapon();
};
