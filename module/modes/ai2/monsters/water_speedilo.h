// A fast one from the sea. It follows its way, claws whoever comes near, and runs off faster for a while when it is
// hit.
#pragma once

#include "ai/life.h"
#include "modes/ai2/monsters/common/claw_weapon.h"
#include "modes/ai2/monsters/common/hunter.h"
#include "modes/ai2/monsters/common/speed_burst.h"
#include "modes/ai2/server_object.h"

class WaterSpeediloController : public HunterController {
public:
    using HunterController::HunterController;
    bool SetTarget(HOBJECT target, int kinds) override;  ///< not during a jump

protected:
    void AddFight(MonsterTree& tree) override;
};

struct WaterSpeediloLife {
    SpeedBurst m_Burst;
};

class WaterSpeedilo : public WithLife<AI2ServerObject, WaterSpeediloLife> {
public:
    WaterSpeedilo() { m_strTypeName = "WaterSpeedilo"; }
    const char* GetWeaponClass() const override { return "WaterSpeediloWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
};

class WaterSpeediloWeapon : public ClawWeapon {
public:
    WaterSpeediloWeapon();
};
