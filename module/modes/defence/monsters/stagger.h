// It goes for players with one heavy blow, which they can step away from.
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/hunter.h"

class StaggerController : public HunterController {
public:
    using HunterController::HunterController;

protected:
    void AddFight(MonsterTree& tree) override;
};

class Stagger : public Avenger {
public:
    Stagger() { m_strTypeName = "Stagger"; }
    const char* GetWeaponClass() const override { return "StaggerWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

class StaggerWeapon : public ClawWeapon {
public:
    /// The kind stands in front of its script values. Without a name for the range it hits where a blow is begun.
    explicit StaggerWeapon(const char* kind = "Stagger", const char* damageRangeName = nullptr);
    void HandleFireType2() override;
};
