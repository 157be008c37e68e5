/*
 * Drives a drone that leaves its way when a player becomes its target, flies up to him and kills
 * itself there. The handle of its attacker decides whether the target may change, and the target
 * decides whether the fight branch runs.
 */
#include "modes/defence/monsters/harpoon_drone.h"

#include "ai/scripted/tree_leaves.h"
#include "character/senders.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/senders.h"
#include "shell/utils.h"

REGISTER_CLASS(HarpoonDrone);
REGISTER_CLASS(HarpoonDroneWeapon);

void HarpoonDroneWeapon::LoadTuning() {
    ReadScriptValues({{"HarpoonDrone_Weapon_FireRange1", &m_FireRange[0], 1300, kCentimetres}});
}

std::unique_ptr<AIObjectController> HarpoonDrone::CreateController() {
    return std::make_unique<HarpoonDroneController>(this);
}

void HarpoonDrone::LoadKindRecord() {
    // The grade scale comes after the reads, so that it finds the kind's values in place.
    SpeedBurstMonster::LoadKindRecord();
    ReadKindValues("HarpoonDrone");
    m_Burst.ReadTuning("HarpoonDrone");
    ApplyGradeScale();
}

void HarpoonDroneController::AddFight(MonsterTree& tree) {
    // The steps run in sequence: the burst waits until the approach has succeeded.
    auto& dive = tree.While({tree.HasAttackTarget()}).Add<SequentialNode>();
    dive.Add<AI2MoveTowardTarget>();
    dive.Add<CallFunction>([this] { Explode(); });
}

/// Who has shot at it doesn't shake it off by dying, only by leaving the match.
void HarpoonDroneController::UpdateTarget(bool dropInvalid) {
    const HOBJECT attacker = m_pOwnerEx->m_hPendingTarget;
    if (!HasObjectKindFlags(kKindPlayer, attacker)) HunterController::UpdateTarget(dropInvalid);
}

/// Nobody has killed it, so nobody is paid.
void HarpoonDroneController::Explode() {
    const HOBJECT drone = m_pOwnerEx->m_hObject;
    // Asked before the effect and the sound, or a drone that can't be killed would seem to burst.
    if (!m_pOwnerEx->CanBeKilled()) return;
    SendClientFXSimple("zforce_grenade_fx_grey", drone, nullptr, nullptr, kClientFXPlaced);
    SendPlaySound("PropertyMob_Death", drone);
    m_pOwnerEx->KillSelf();
}
