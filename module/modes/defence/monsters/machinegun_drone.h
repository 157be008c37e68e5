// It flies to the core and shoots at whoever comes near and stands free. Each player whom it finds takes the place of
// the last one.
#pragma once

#include "modes/defence/monsters/big_crawler.h"
#include "modes/defence/monsters/common/avenger.h"

class MachinegunDroneController : public BigCrawlerController {
public:
    using BigCrawlerController::BigCrawlerController;
    void BuildBehaviorTree() override;
    bool HasAttackTarget() override { return IsTargetPlayerOrWeapon(); }
};

class MachinegunDrone : public Avenger {
public:
    MachinegunDrone() { m_strTypeName = "MachinegunDrone"; }
    const char* GetWeaponClass() const override { return "MachinegunDroneWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};

class MachinegunDroneWeapon : public ClawWeapon {
public:
    MachinegunDroneWeapon();
};
