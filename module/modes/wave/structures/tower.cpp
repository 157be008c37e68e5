/*
 * Runs the towers and armoured cars from their creation to the wreck they leave. Wave_Tower holds
 * what the four kinds share; they differ by their traits, by the controller they make and, for one
 * car, by how mortars hurt it. OnPrecreate remembers the factory, OnAllObjectsCreated copies team,
 * range and health from it, and OnUpdate then hands each round to the controller, which calls back
 * Fire. A hit has to pass the team check and the controller's filter before it counts. The factory
 * is held by handle and looked up when needed, so its users must cope with null.
 */
#include "modes/wave/structures/tower.h"

#include "ai/manager/object_manager.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/replication.h"
#include "modes/wave/structures/tower_controller.h"
#include "modes/wave/structures/tower_factory.h"
#include "modes/wave/structures/turret_volume.h"
#include "modes/wave/target_rules.h"
#include "protocol/message_class.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

/// What tells the kinds of towers apart.
struct TowerTraits {
    WaveObjectKind kind;
    const char* model;
    float scale;
    const char* animation;  ///< has the size of its body
    float dimsFactor;
    float lift;  ///< at its start, in half heights
    ObjectKind flag;
    const char* wreck;
    bool lowersWreck;
    int points;  ///< for the other team, once it is destroyed
};

namespace {

// In seconds. A cooldown is noticed as over only at an update, so an interval of 1500 ms ends at
// the eighth one, after about 1600 ms.
constexpr float kUpdateInterval = 0.2f;

constexpr TowerTraits kTower{.kind = kWaveTower,
                             .model = "Models/weapons/Turret/Turret_CollisionBox.ltb",
                             .scale = 2.1f,
                             .animation = "Turret_CollisionBox",
                             .dimsFactor = 3.0f,
                             .lift = 0.5f,
                             .flag = kKindPlacedWeapon,
                             .wreck = "Wave_BrokenTower",
                             .lowersWreck = true,
                             .points = 0};
constexpr TowerTraits kOneWayTower = [] {
    TowerTraits traits = kTower;
    traits.kind = kWaveOneWayTower;
    return traits;
}();
constexpr TowerTraits kCar{.kind = kWaveArmouredCar,
                           .model = "Models/weapons/Turret/TurretCar_CollisionBox.ltb",
                           .scale = 2.5f,
                           .animation = "TurretCar_CollisionBox",
                           .dimsFactor = 2.1f,
                           .lift = 0.5f,
                           .flag = kKindRideTower,
                           .wreck = "Wave_BrokenHummerTower",
                           .lowersWreck = true,
                           .points = 1};
constexpr TowerTraits kOneWayCar{.kind = kWaveOneWayArmouredCar,
                                 .model = "Models/weapons/Turret/OnewayCar_CollisionBox.ltb",
                                 .scale = 1.0f,
                                 .animation = "OnewayCar_CollisionBox",
                                 .dimsFactor = 1.0f,
                                 .lift = 2.5f,
                                 .flag = kKindRideTower,
                                 .wreck = "Wave_OneWayBrokenHummerTower",
                                 .lowersWreck = false,
                                 .points = 2};

LTVector GetDims(HOBJECT object) {
    LTVector dims;
    g_pPhysics->GetDims(object, dims);
    return dims;
}

/// Whether he holds up the shield of his card, towards the tower.
bool IsShielded(CCharacter& player, const LTVector& tower) {
    // The last test also holds at exactly 0, so the shield covers the full front half, a tower
    // straight to the side included. Without a weapon or its record there is no shield.
    const CWeapon* const weapon = player.m_pWeapon;
    return IsShieldUp(player.m_hObject) && weapon && weapon->m_pRecord &&
           weapon->m_pRecord->WeaponId == kCardWeaponShield &&
           DotProduct3(GetRotationForward(player.m_rRotation), WayOverGround(tower, player.GetPosition())) <= 0;
}

}  // namespace

// --- WaveTurret

void WaveTurret::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    // SpawnTower puts the id of the factory into userValue; it is the tower's link back to its
    // settings.
    m_hFactory = {info.userValue};
    m_rInitial = info.rotation;
}

WaveTowerFactory* WaveTurret::GetFactory() const { return FindObject<WaveTowerFactory>(m_hFactory); }

CCReepVolume* WaveTurret::GetCreepVolume() const { return FindObject<CCReepVolume>(m_hCreepVolume); }

void WaveTurret::SetTurretVolume(CTurretVolume& volume) {
    m_hTurretVolume = volume.m_hObject;
    if (const WaveTowerFactory* const factory = GetFactory())
        volume.SetTeamAndRecovery(factory->m_nTowerTeam, TruncateToInt32(factory->m_Tuning.m_fRecovery));
}

void WaveTurret::SetCreepVolume(CCReepVolume& volume) {
    m_hCreepVolume = volume.m_hObject;
    // A standing tower closes the volume to creeps again; OnDestroyed sets the flag back to true.
    volume.m_bTowerDestroyed = false;
}

void WaveTurret::OnDestroyed(HOBJECT attacker, const DamageStruct& hit) {
    SpawnWreck();
    // An attacker who has no replication info is not credited.
    if (PlayerReplicationInfo* const player = FindPlayerReplicationInfo(attacker)) ++player->m_nTurrets;
    if (auto* const volume = FindObject<CTurretVolume>(m_hTurretVolume)) volume->OnTowerDestroyed();
    if (CCReepVolume* const volume = GetCreepVolume()) volume->m_bTowerDestroyed = true;
    WaveObject::OnDestroyed(attacker, hit);
}

// --- Wave_Tower

Wave_Tower::Wave_Tower() = default;
// Constructor and destructor stand here because the header only declares TowerContoller, and
// unique_ptr needs the full type to delete it.
Wave_Tower::~Wave_Tower() = default;

const TowerTraits& Wave_Tower::GetTraits() const { return kTower; }
const TowerTraits& Wave_OneWayTower::GetTraits() const { return kOneWayTower; }
const TowerTraits& Wave_HummerTower::GetTraits() const { return kCar; }
const TowerTraits& Wave_OneWayHummerTower::GetTraits() const { return kOneWayCar; }

std::unique_ptr<TowerContoller> Wave_Tower::CreateController() { return std::make_unique<TowerContoller>(*this); }
std::unique_ptr<TowerContoller> Wave_HummerTower::CreateController() {
    return std::make_unique<HummerTowerController>(*this, false);
}
std::unique_ptr<TowerContoller> Wave_OneWayHummerTower::CreateController() {
    return std::make_unique<HummerTowerController>(*this, true);
}

void Wave_Tower::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    const TowerTraits& traits = GetTraits();
    info.objectType = ObjectType::Model;
    info.flags = kFlagSolid | 0x1000;
    info.scale = {traits.scale, traits.scale, traits.scale};
    info.modelFile = traits.model;
    info.nextUpdate = kUpdateInterval;
    m_nKind = traits.kind;
    WaveTurret::OnPrecreate(info, isFromLevel);
    // Made here and not in the constructor, where the virtual calls to GetTraits and
    // CreateController would still reach the versions of Wave_Tower, and a car would get the
    // traits and controller of a tower.
    m_Controller = CreateController();
}

void Wave_Tower::OnAllObjectsCreated() {
    const WaveTowerFactory* const factory = GetFactory();
    if (!factory) {
        PrintLog(PrintLevel::Error, "A tower of the kind %d has no factory and is removed", m_nKind);
        return g_pServer->RemoveObject(m_hObject);
    }
    const TowerTraits& traits = GetTraits();
    // The size has to be set before the lift below, which is measured in half heights: with 200 cm
    // and a factor of 0.5 the tower rises by 100 cm.
    SetDimsFromAnimation(traits.animation, traits.dimsFactor);
    // One millisecond, so that the first shot needn't wait for a full attack interval.
    m_CoolDown.Start(1);
    g_pServer->SetPosition(m_hObject, GetPosition() + LTVector{0, GetDims(m_hObject).y * traits.lift, 0});
    m_rInitial = GetRotation();
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, traits.flag, traits.flag);

    m_nTeam = static_cast<std::uint8_t>(factory->m_nTowerTeam);
    m_Controller->m_fRange = factory->m_Tuning.m_fAttackRange;
    m_nHealth = m_nMaxHealth = TruncateToInt32(factory->m_Tuning.m_fHealth);
    WaveTurret::OnAllObjectsCreated();
    g_pCommon->SetFlags(m_hObject, FlagWord::User, 0x7F, 0x7F);
}

void Wave_Tower::OnUpdate() {
    // The cooldown comes before the controller, which asks IsCoolingDown when it wants to shoot.
    // The next update is requested anew each time.
    m_CoolDown.Update(g_pServer->Milliseconds());
    m_Controller->Update();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

/// In its upper third.
LTVector Wave_Tower::GetFirePosition() const { return GetPosition() + LTVector{0, GetDims(m_hObject).y * 0.35f, 0}; }

void Wave_Tower::TakeDamage(HOBJECT attacker, DamageStruct& hit) {
    // Hits from its own team end here. Other hits go on to the base class even when the filter has
    // set their amount to 0.
    if (IsTeam(GetAttackerTeam(attacker))) return;
    m_Controller->FilterDamage(hit);
    WaveTurret::TakeDamage(attacker, hit);
}

/// An armoured car stands up to mortars until towers of both tiers are lost.
void Wave_OneWayHummerTower::TakeDamage(HOBJECT attacker, DamageStruct& hit) {
    const WaveCreepMgr& creeps = WaveCreepMgr::GetInstance();
    // Half damage while at least one of the two tiers holds: a mortar hit of 1000 counts as 500
    // until both are lost. The filter of the current phase comes after this and can still take
    // away the rest.
    if (hit.m_eDamageType == kDamageMortar && hit.m_fDamageAmount > 0 &&
        !(creeps.IsTierLost(1) && creeps.IsTierLost(2)))
        hit.m_fDamageAmount *= 0.5f;
    Wave_Tower::TakeDamage(attacker, hit);
}

void Wave_Tower::OnDamaged(::BaseClass* victim, HOBJECT attacker, DamageStruct& hit) {
    if (victim) m_Controller->OnAllyDamaged(victim->m_hObject, attacker, hit);
}

void Wave_Tower::SetTowerState(TowerPhase phase) const {
    constexpr int kPhase = 2;
    MessageWriter message = Pack(MSG_SC_WAVEOBJECT_MESSAGE);
    message.WriteObject(m_hObject);
    message.WriteBits(kPhase, 16);
    message.WriteBits(static_cast<std::uint32_t>(phase), 8);
    SendToClient(message, {}, Delivery::Unreliable);
}

void Wave_Tower::Fire(HOBJECT target) {
    const WaveTowerFactory* const factory = GetFactory();
    if (!target || !factory) return;
    // A negative interval counts as 0. Cast without the max, -1 would become 4294967295 ms, about
    // 50 days without a shot.
    m_CoolDown.Start(static_cast<std::uint32_t>(std::max(0, TruncateToInt32(factory->m_Tuning.m_fAttackInterval))));

    MessageWriter message = Pack(MSG_SC_WAVE_TOWER_FIRE);
    message.WriteObject(m_hObject);
    message.WriteObject(target);
    SendToClient(message, {});

    // The amount is filled in below only for soldiers and for players without a raised shield. For
    // another object in the way, or a shielded player, it stays as DamageStruct starts it.
    DamageStruct hit{.m_tWeaponType = kTowerGun, .m_eDamageType = kDamageTowerShot};
    if (auto* const fighter = FindObject<CCharacter>(target)) {
        if (fighter->m_bAIObject) {
            hit.m_fDamageAmount = factory->m_Tuning.m_fAIDamage;
        } else if (IsShielded(*fighter, GetPosition())) {
            hit.m_eDamageType = kDamageTowerShotOnShield;
            SendStoppedByShield(*fighter, kDamageTowerShotOnShield);
        } else {
            hit.m_fDamageAmount = factory->m_Tuning.m_fDamage;
        }
    }
    // Last in the method, since the shot can come back at this tower and remove it;
    // TowerContoller::Update looks for the object afterwards.
    hit.Send(m_hObject, target);
}

void Wave_Tower::OnDestroyed(HOBJECT attacker, const DamageStruct& hit) {
    // A car brings 1 point and a one-way car 2; the towers have 0 and send nothing.
    if (const int points = GetTraits().points) SendPointsToRoundMgr(GetOtherTeam(), points);
    RuleHook_WaveHook44(m_nTeam, m_nTier);
    // Set before the managers are told, so IsDestroyed already answers true if they ask.
    m_bDestroyed = true;
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->NotifyTowerDestroyed(m_nTeam, m_hObject);
    if (WaveTowerFactory* const factory = GetFactory()) factory->OnTowerDestroyed();
    WaveCreepMgr::GetInstance().OnTowerDestroyed(*this);
    WaveTurret::OnDestroyed(attacker, hit);
}

void Wave_Tower::SpawnWreck() {
    const TowerTraits& traits = GetTraits();
    // The wreck stands as the tower was placed, not as it last aimed, and gets the team through
    // userValue.
    ObjectCreateInfo info{.position = GetPosition(), .rotation = m_rInitial, .userValue = m_nTeam};
    // Takes back the lift of 0.5 half heights from OnAllObjectsCreated.
    if (traits.lowersWreck) info.position.y -= GetDims(m_hObject).y * 0.5f;
    if (const ClassDef* const wreck = g_pServer->FindClass(traits.wreck)) g_pServer->CreateObject(wreck, info);
}

REGISTER_CLASS(Wave_Tower);
REGISTER_CLASS(Wave_OneWayTower);
REGISTER_CLASS(Wave_HummerTower);
REGISTER_CLASS(Wave_OneWayHummerTower);
