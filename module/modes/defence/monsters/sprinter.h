// It runs to the core, faster after each hit, and looks at nobody.
#pragma once

#include "ai/life.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/speed_burst.h"
#include "modes/defence/server_object.h"

class SprinterController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    // Refuses for any pair, even without a present target, so a search that asks here can't turn
    // it to anybody.
    bool CanChangeTarget(HOBJECT, HOBJECT) override { return false; }
};

// The burst state that OnHit and OnUpdate share isn't declared here: it comes with the base,
// through SpeedBurstLife.
class Sprinter : public WithLife<AI2ServerObject, SpeedBurstLife> {
public:
    Sprinter() { m_strTypeName = "Sprinter"; }
    const char* GetWeaponClass() const override { return "SprinterWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    // An override that doesn't look at its arguments; it just starts the burst.
    void OnHit(const DamageStruct& hit, bool isTaken) override;
};

/// Others have it, too.
class SprinterWeapon : public ClawWeapon {
public:
    SprinterWeapon();
};
