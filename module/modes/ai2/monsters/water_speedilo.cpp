/*
 * A path walker with claws that strikes back and speeds up when hit. ApplyDamage starts the burst,
 * and OnUpdate applies it to the monster on every update. Its controller keeps the hunter's tree
 * but puts in a fight of its own.
 */
#include "modes/ai2/monsters/water_speedilo.h"

#include "modes/ai2/monsters/common/targets.h"
#include "modes/ai2/monsters/common/tree.h"
#include "shell/class_registration.h"

REGISTER_CLASS(WaterSpeedilo);
REGISTER_CLASS(WaterSpeediloWeapon);

WaterSpeediloWeapon::WaterSpeediloWeapon()
    : ClawWeapon({.kind = "WaterSpeedilo", .attacks = {{"M-combo1", 16}, {"M-combo1_nano", 8}}, .damageRange = 400}) {
    constexpr std::uint16_t kSpeediloClaws = 1376;
    m_nHitWeaponId = kSpeediloClaws;
}

std::unique_ptr<AIObjectController> WaterSpeedilo::CreateController() {
    return std::make_unique<WaterSpeediloController>(this);
}

void WaterSpeedilo::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("WaterSpeedilo");
    m_Burst.ReadTuning("WaterSpeedilo", false);
    ReadScriptValues({{"WaterSpeedilo_SearchCharacterRange", &m_fSearchRange, 10, kCentimetres}});
}

void WaterSpeedilo::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    m_Burst.Apply(*this);
}

/// Also one that does it no harm drives it on.
bool WaterSpeedilo::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Comes before the base's handling, so the burst does not depend on what that returns.
    m_Burst.Start();
    return WithLife::ApplyDamage(attacker, hit);
}

HOBJECT WaterSpeedilo::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    return StrikeBackAtFirst(*this, attacker, hit);
}

bool WaterSpeediloController::SetTarget(HOBJECT target, int kinds) {
    // While busy it refuses the new target with false and keeps the old one; the caller has to
    // offer it again later.
    return !IsBusy() && HunterController::SetTarget(target, kinds);
}

void WaterSpeediloController::AddFight(MonsterTree& tree) { tree.Fight(100); }
