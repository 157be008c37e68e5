// A robot that lobs shells at the place where its target was, and needs a moment after each jump.
#pragma once

#include "modes/defence/monsters/common/ship_jumper.h"
#include "modes/defence/monsters/energy_speater.h"
#include "shell/timers.h"

struct MortarBotLife {
    TimeController m_Recovery;  ///< it neither moves nor fires
};

class MortarBot : public WithLife<EnergySpeater, MortarBotLife> {
public:
    MortarBot() { m_strTypeName = "MortarBot"; }
    const char* GetWeaponClass() const override { return "MortarBotGun"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnUpdate(float seconds) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    void UpdateMovement() override;
    void ResendVelocity() override;
    void UpdateWallJump() override;

    bool CanFire();  ///< and move: it is neither getting up nor loading
};

class MortarBotController : public ShipJumper<EnergySpeaterController, ShipArrival::FromAir> {
public:
    using ShipJumper::ShipJumper;
    void BuildBehaviorTree() override;
    void OnTreeBuilt() override { CreateSideStep("MortarBot"); }
};
