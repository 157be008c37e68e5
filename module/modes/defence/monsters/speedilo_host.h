// It runs along its path, bites who is near, and runs faster for a while after each hit. The path's jumps take it
// along.
#pragma once

#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/ship_jumper.h"
#include "modes/defence/monsters/common/speed_burst.h"
#include "modes/defence/monsters/water_speedilo.h"

using SpeediloHostController = ShipJumper<WaterSpeediloController, ShipArrival::Usual>;

class SpeediloHost : public SpeedBurstMonster {
public:
    SpeediloHost();
    const char* GetWeaponClass() const override { return "SpeediloHostWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

class SpeediloHostWeapon : public ClawWeapon {
public:
    SpeediloHostWeapon();
};
