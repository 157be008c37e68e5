// It flies to the core, faster after each hit, and never looks at people by itself. Whoever shoots at it makes it come
// and burst beside him, which hurts nobody.
#pragma once

#include "modes/defence/monsters/common/hunter.h"
#include "modes/defence/monsters/common/speed_burst.h"
#include "modes/defence/weapon.h"

class HarpoonDroneController : public HunterController {
public:
    using HunterController::HunterController;
    bool HasAttackTarget() override { return IsTargetPlayer(); }
    void UpdateTarget(bool dropInvalid) override;

protected:
    void AddFight(MonsterTree& tree) override;

private:
    void Explode();
};

class HarpoonDrone : public SpeedBurstMonster {
public:
    HarpoonDrone() { m_strTypeName = "HarpoonDrone"; }
    const char* GetWeaponClass() const override { return "HarpoonDroneWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

/// It never strikes: its range is how near the drone comes before it bursts.
class HarpoonDroneWeapon : public AI2Weapon {
public:
    void LoadTuning() override;
};
