/*
 * Sets up a fast sea monster from shared parts: the claw weapon gets its attacks and range here,
 * and the monster its names, tuning and controller. The controller adds the fight to the tree and
 * keeps the current target while it is busy.
 */
#include "modes/defence/monsters/water_speedilo.h"

#include "data/weapon_ids.h"
#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"

REGISTER_CLASS(WaterSpeedilo);
REGISTER_CLASS(WaterSpeediloWeapon);

WaterSpeediloWeapon::WaterSpeediloWeapon()
    : ClawWeapon({.kind = "WaterSpeedilo",
                  .attacks = {{"M-combo1", kAnimAttackStanding}, {"M-combo1_nano", kAnimAttack}},
                  .damageRange = 400}) {
    m_nHitWeaponId = kSpeediloClaws;
}

WaterSpeedilo::WaterSpeedilo() {
    m_strTypeName = "WaterSpeedilo";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> WaterSpeedilo::CreateController() {
    return std::make_unique<WaterSpeediloController>(this);
}

void WaterSpeedilo::LoadKindRecord() {
    // The shared record is loaded first, then the values under this kind's own name.
    SpeedBurstMonster::LoadKindRecord();
    ReadKindValues("WaterSpeedilo");
    m_Burst.ReadTuning("WaterSpeedilo", false);
    ReadScriptValues({{"WaterSpeedilo_SearchCharacterRange", &m_fSearchRange, 10, kCentimetres}});
}

bool WaterSpeediloController::SetTarget(HOBJECT target, int kinds) {
    // While busy, the base is not even asked: the call returns false and the target stays as it
    // was.
    return !IsBusy() && HunterController::SetTarget(target, kinds);
}

void WaterSpeediloController::AddFight(MonsterTree& tree) { tree.Fight(100); }
