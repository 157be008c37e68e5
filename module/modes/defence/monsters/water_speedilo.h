// A fast one from the sea. It follows its way, claws whoever comes near, and runs off faster for a while when it is
// hit.
#pragma once

#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/hunter.h"
#include "modes/defence/monsters/common/speed_burst.h"

class WaterSpeediloController : public HunterController {
public:
    using HunterController::HunterController;
    bool SetTarget(HOBJECT target, int kinds) override;  ///< not during a jump

protected:
    void AddFight(MonsterTree& tree) override;
};

class WaterSpeedilo : public SpeedBurstMonster {
public:
    WaterSpeedilo();
    const char* GetWeaponClass() const override { return "WaterSpeediloWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

class WaterSpeediloWeapon : public ClawWeapon {
public:
    WaterSpeediloWeapon();
};
