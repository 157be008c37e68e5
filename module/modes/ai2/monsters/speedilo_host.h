// It runs along its path, bites who is near, and runs faster for a while after each hit. The path's jumps take it
// along.
#pragma once

#include "modes/ai2/monsters/common/claw_weapon.h"
#include "modes/ai2/monsters/common/ship_jumper.h"
#include "modes/ai2/monsters/common/speed_burst.h"
#include "modes/ai2/monsters/water_speedilo.h"
#include "modes/ai2/server_object.h"

using SpeediloHostController = ShipJumper<WaterSpeediloController, ShipArrival::Usual>;

struct SpeediloHostLife {
    SpeedBurst m_Burst;
};

class SpeediloHost : public WithLife<AI2ServerObject, SpeediloHostLife> {
public:
    SpeediloHost();
    const char* GetWeaponClass() const override { return "SpeediloHostWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float /*seconds*/) override { m_Burst.Apply(*this); }
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;  ///< also a hit that does it no harm drives it on
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
};

class SpeediloHostWeapon : public ClawWeapon {
public:
    SpeediloHostWeapon();
};
