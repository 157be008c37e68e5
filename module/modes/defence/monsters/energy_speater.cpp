/*
 * Lobs projectiles at a target and holds on to the first living player who hurts the monster. The
 * controller walks up to the target and starts the gun's single attack. The gun waits on a named
 * timer before it throws, and hands the launch data to the new projectile, which later deals the
 * damage in the shooter's name. The lock on a player lives in the controller: AddDamage sets it,
 * SetTarget respects it and ClearTarget lifts it.
 */
#include "modes/defence/monsters/energy_speater.h"

#include "ai/animation_names.h"
#include "ai/manager/object_manager.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/tree_leaves.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "data/ai_tables.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/utils.h"

REGISTER_CLASS(EnergySpeater);
REGISTER_CLASS(EnergySpeaterGun);
REGISTER_CLASS(EnergySpeaterProjectile);

namespace {

// Binding, starting and asking for the timer all go by this name.
constexpr char kLaunchTimer[] = "SpeaterGunFire";

}  // namespace

// --- The monster

std::unique_ptr<AIObjectController> EnergySpeater::CreateController() {
    return std::make_unique<EnergySpeaterController>(this);
}

void EnergySpeater::LoadKindRecord() {
    AI2ServerObject::LoadKindRecord();
    // Without a row for this kind, the speed from the base record stays.
    if (const auto type = FindAIObjectTypeRow(m_nKindId)) m_fMoveSpeed = type->fMoveSpeed;
    ApplyGradeScale();
}

void EnergySpeater::OnUpdate(float seconds) {
    AI2ServerObject::OnUpdate(seconds);
    const HOBJECT target = GetTargetHandle();
    // Runs on each update of an attack, so the monster keeps turning with a moving target until
    // the throw. The handle may outlast its object, hence the second check.
    if (IsAttacking() && target && g_pServer->ObjectOf(target))
        SetFacing(Normalized(GetTargetPosition() - GetPosition()));
}

void EnergySpeater::OnHit(const DamageStruct& hit, bool) {
    // Counts towards the side step whether the hit was taken or not, as the second parameter is
    // ignored.
    if (AI2ObjectController* const controller = GetAI2Controller()) controller->AddSideStepDamage(hit.m_fDamageAmount);
}

void EnergySpeater::StopMoving() {
    if (!IsAttacking()) AI2ServerObject::StopMoving();
}

// --- Whom it goes for

void EnergySpeaterController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    AddBranches(tree);
}

void EnergySpeaterController::AddBranches(MonsterTree& tree) {
    tree.Jump();
    tree.Search();
    tree.WalkPath();
    auto& fight = tree.While({tree.OnGround(), tree.HasAttackTarget()}).Add<SequentialNode>();
    fight.Add<AI2MoveTowardTarget>();
    fight.Add<CallFunction>([this] { StartFirstAttack(); });
    fight.Add<BoolCondition>([this] { return IsAttacking(); }, false);
}

void EnergySpeaterController::ClearTarget() {
    // Without this, SetTarget would go on refusing new targets after the player is gone.
    m_bLocked = false;
    WithLife::ClearTarget();
}

bool EnergySpeaterController::SetTarget(HOBJECT target, int kinds) {
    // While locked, this refuses even a target that CanChangeTarget would allow.
    return !m_bLocked && WithLife::SetTarget(target, kinds);
}

bool EnergySpeaterController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return WeaponsThenCoreForGood(present, other, WithLife::CanChangeTarget(present, other));
}

void EnergySpeaterController::AddDamage(HOBJECT attacker, int amount) {
    const CCharacter* const player = g_pCharacterMgr->GetCharacterByHandle(attacker);
    // Only the first such player counts: once locked, hits by others no longer change the target.
    // Attackers that are no characters, dead players and characters without the player flag don't
    // lock it.
    if (!m_bLocked && player && player->IsAlive() && HasObjectKindFlags(kKindPlayer, attacker)) {
        m_bLocked = true;
        // Written directly, because SetTarget refuses everything from the line above on. The
        // controller and the monster each hold a target, and both must get the new one.
        m_hTarget = attacker;
        m_pOwnerEx->SetTargetHandle(attacker);
    }
    WithLife::AddDamage(attacker, amount);
}

// --- Its gun

void EnergySpeaterGun::LoadTuning() {
    SetAttackCount(1);
    m_FireType[0] = kCustomFire;
    m_FireAnimIndex[0] = kAnimSkill;
    ReadGunValues("Speater");
    // Only binds the callback; HandleFireType2 starts the timer. As LaunchProjectile is virtual, a
    // derived gun can throw in its own way.
    m_pInventory->BindTimerCallback(kLaunchTimer, [this] { LaunchProjectile(); });
}

void EnergySpeaterGun::ReadGunValues(const std::string& kind) {
    // The range is converted while it is read. The projectile's range and speed stay in metres
    // until Throw converts them, so they must not be converted here as well.
    ReadScriptValues({{kind + "_Weapon_Range", &m_FireRange[0], 0, kCentimetres},
                      {kind + "_Weapon_Interval", &m_FireInterval[0]},
                      {kind + "_Weapon_Delay", &m_StrikeDelay[0]},
                      {kind + "_Weapon_ProjectileAngle", &m_fProjectileAngle},
                      {kind + "_Weapon_Damage", &m_fProjectileDamage},
                      {kind + "_Weapon_DamageRange", &m_fProjectileRange},
                      {kind + "_Weapon_ProjectilSpeed", &m_fProjectileSpeed}});
}

void EnergySpeaterGun::RequestStop() {
    AI2Weapon::RequestStop();
    m_pOwner->BroadcastAnimation(kAnimAttackStanding, {});
}

bool EnergySpeaterGun::IsStriking() const { return IsTimerRunning(kLaunchTimer); }

void EnergySpeaterGun::HandleFireType2() {
    // A running timer is left alone. Starting it again on a repeated call would put off the launch
    // each time.
    if (!m_pInventory->IsTimerRunning(kLaunchTimer)) m_pInventory->SetTimer(m_StrikeDelay[0], false, kLaunchTimer);
}

void EnergySpeaterGun::LaunchProjectile() {
    // The goal is taken now, after the delay, so the ball flies to where the target is at the
    // launch and not where it was when the attack began. If FaceTarget fails, nothing is thrown.
    if (FaceTarget()) Throw(m_pOwner->GetTargetPosition());
}

void EnergySpeaterGun::Throw(const LTVector& goal) {
    constexpr LTVector kMuzzle{0, 350, 0};
    const LTVector place = m_pOwner->GetFirePosition();
    m_pOwner->BroadcastAnimation(kAnimSkill3, GetRotationForward(GetFireRotation(place)));
    ProjectileLaunch launch{.target = goal,
                            .angle = m_fProjectileAngle,
                            .speed = m_fProjectileSpeed * kCentimetres,
                            .damage = m_fProjectileDamage,
                            .radius = m_fProjectileRange * kCentimetres,
                            .owner = m_pOwner->m_hObject};
    // The launch data is a local variable passed by its address, so it is valid only during this
    // call and has to be copied before Throw returns.
    g_pServer->CreateObject(g_pServer->FindClass(GetProjectileClass()),
                            {.position = place + kMuzzle, .userData = &launch});
}

// --- What it throws

EnergySpeaterProjectile::EnergySpeaterProjectile() { m_nSearchFilter = kFindPlayers | kFindPlacedWeapons; }

void EnergySpeaterProjectile::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    Wind_Projectile::OnPrecreate(info, isFromLevel);
    // Reads m_Launch, so it has to come after the base call. If the owner isn't found, the index
    // stays -1.
    if (const auto* const shooter = FindObject<AI2ServerObject>(m_Launch.owner)) m_nShooter = shooter->m_nAIIndex;
}

void EnergySpeaterProjectile::DamageTarget(HOBJECT object) {
    if (!g_pServer->ObjectOf(object)) return;
    const AIServerObjectBase* const shooter = FindAIObject(m_nShooter);
    // The ball still does its damage when the shooter is gone, just with an empty handle as the
    // attacker.
    DamageStruct{.m_fDamageAmount = m_Launch.damage, .m_tWeaponType = kFollowUpWeapon}.Send(
        shooter ? shooter->m_hObject : HOBJECT{}, object);
}
