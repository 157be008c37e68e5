// It claws whoever comes by, until it has found the core.
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/hunter.h"

// Takes its tree and all its other behaviour from the hunter; just the choice between two targets
// differs.
class SparkMoleController : public HunterController {
public:
    using HunterController::HunterController;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
};

class SparkMole : public Avenger {
public:
    SparkMole() { m_strTypeName = "SparkMole"; }
    // Has to be the name registered with REGISTER_CLASS, letter for letter: the compiler can't
    // notice a string that names no class.
    const char* GetWeaponClass() const override { return "SparkMoleWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

class SparkMoleWeapon : public ClawWeapon {
public:
    SparkMoleWeapon();
};
