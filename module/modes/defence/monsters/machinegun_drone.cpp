/*
 * Sets up a shooter with two attacks of the same range and a tree that jumps, hunts on its way and
 * fights.
 */
#include "modes/defence/monsters/machinegun_drone.h"

#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "shell/class_registration.h"

REGISTER_CLASS(MachinegunDrone);
REGISTER_CLASS(MachinegunDroneWeapon);

MachinegunDroneWeapon::MachinegunDroneWeapon()
    : ClawWeapon({.kind = "MachinegunDrone",
                  .attacks = {{"M-combo1", kAnimAttackStanding, 3}, {"M-combo1_nano", kAnimAttack, 3}},
                  .hasOneDelay = true,
                  .damageType = 0}) {}

std::unique_ptr<AIObjectController> MachinegunDrone::CreateController() {
    return std::make_unique<MachinegunDroneController>(this);
}

void MachinegunDrone::LoadKindRecord() {
    Avenger::LoadKindRecord();
    ReadKindValues("MachinegunDrone");
    ReadScriptValues({{"MachinegunDrone_SearchCharacter", &m_fSearchRange, 0, kCentimetres}});
    // Comes last, when both reads have filled in the values it scales.
    ApplyGradeScale();
}

void MachinegunDroneController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Jump();
    tree.HuntOnTheWay({});
    // The empty list sets no condition of its own, so the fight relies on its place after jumping
    // and hunting.
    tree.AddFight<AI2MoveTowardTargetRange>(tree.While({}), 50, 50, true);
}
