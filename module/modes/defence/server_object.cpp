/*
 * Runs the common life of a defence map's monster: its grade scales health, speed and damage, hits
 * are credited to the owner of whatever dealt them, and its death is settled in one of two ways. A
 * monster that gets through sets m_bFinished and kills itself, and OnDeath then reports damage to
 * the core. One killed by a player pays that player fuel and counts for his combo. The overrides
 * lean on the WithLife base, so the order of the base call and the added step matters. Where the
 * base call may end the monster's life, a SameLife taken beforehand tells whether the members may
 * still be used.
 */
#include "modes/defence/server_object.h"

#include "ai/manager/object_manager.h"
#include "ai/scripted/inventory.h"
#include "ai/skills/parked_monsters.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/defence/controller.h"
#include "modes/defence/kept_way.h"
#include "modes/defence/player.h"
#include "modes/defence/rule.h"
#include "modes/defence/side_step.h"
#include "modes/defence/weapon.h"
#include "protocol/object_messages.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "world/level_object.h"

#include <algorithm>

REGISTER_CLASS(AI2ServerObject);

namespace {

// Rebuilds the rate from the grade instead of changing the present rate, so repeated calls don't
// compound. A grade speed of 1.5 with slow factors 0.5 and 0.8 gives 1.5 * 0.5 * 0.8 = 0.6,
// however often this runs.
void KeepGradeSpeed(AI2ServerObject& monster) {
    monster.m_fMoveSpeedRate = monster.m_Grade.speed;
    for (const auto& [type, modifier] : monster.m_mapSpeedModifiers) monster.m_fMoveSpeedRate *= modifier.factor;
}

}  // namespace

AI2ServerObject::AI2ServerObject() { m_strTypeName = "AI2ServerObject"; }

void AI2ServerObject::InitialUpdate(void* data, float value, bool aiObject) {
    WithLife::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
    // GetWeaponClass is virtual and answers for the kind only once the object is fully built, so
    // the weapon is added here and not in the constructor.
    if (const char* const weapon = GetWeaponClass()) AddWeapon(weapon, {});
}

std::unique_ptr<AIObjectController> AI2ServerObject::CreateController() {
    return std::make_unique<AI2ObjectController>(this);
}

AI2ObjectController* AI2ServerObject::GetAI2Controller() const {
    return dynamic_cast<AI2ObjectController*>(m_pController.get());
}

AI2Weapon* AI2ServerObject::GetAI2Weapon() const { return dynamic_cast<AI2Weapon*>(GetCurrentWeapon()); }

// --- How strong it is

void AI2ServerObject::ReadKindValues(const std::string& kind, float usualSpeed, float speedUnit) {
    ReadScriptValues({{kind + "_HP", &m_nHP, 300},
                      {kind + "_MoveSpeed", &m_fMoveSpeed, usualSpeed, speedUnit},
                      {kind + "_Fuel", &m_nFuel, 5},
                      {kind + "_CoreDamage", &m_nCoreDamage, 1}});
}

void AI2ServerObject::ApplyGradeScale() {
    // The product is truncated and kept at 1 or more, so a tiny grade can't make a monster that
    // starts dead: 300 * 1.5 gives 450, 300 * 0.001 gives 0 and then 1. As m_nHP is only read, a
    // second call gives the same result instead of scaling twice. It also refills the present
    // health.
    const int health = std::max(TruncateToInt32(static_cast<double>(m_Grade.hp) * m_nHP), 1);
    m_AIData.nMaxHealth = m_nHealth = m_nMaxHealth = health;
    m_AIData.fDamageScale = m_Grade.damageTaken;
    m_fMoveSpeedRate = m_Grade.speed;
    if (GetCurrentWeapon()) m_pInventory->SetDamageBonus(m_Grade.damageBonus);
}

// The grade is applied after the base has done its tuning, and AfterPostLoadTuning comes last so
// that a kind sees the scaled values.
void AI2ServerObject::ApplyTuning() {
    WithLife::ApplyTuning();
    ApplyGradeScale();
    AfterPostLoadTuning();
}

void AI2ServerObject::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    m_nTeamIndex = team;
    if (AI2Weapon* const weapon = GetAI2Weapon()) weapon->RestoreBaseTiming();
    // Elsewhere both values keep the 0 of a fresh life, and BossCarePayout then returns at once.
    if (m_bBoss && GetCurrentMapKind() == kMapKindBattleShip)
        ReadScriptValues({{"AI2BattleShip_BossCareSystem_Damage", &m_nBossCareDamage, 0},
                          {"AI2BattleShip_BossCareSystem_AddFuel", &m_nBossCareFuel, 0}});
}

// Both the position and m_vLastPos are moved, so the way from outside the level doesn't remain as
// a difference between them. The grid cell is updated only after the object stands in its new
// place.
void AI2ServerObject::Unpark(const LTVector& position) {
    g_pServer->SetPosition(m_hObject, position);
    m_vLastPos = position;
    if (m_pOwnerManager) m_pOwnerManager->UpdateGridCell(this);
    m_bMoving = true;
    Wake(*this);
}

void AI2ServerObject::Update() {
    // Taken before the base update, because that update may end this life. The members are looked
    // at afterwards only if it is still the same one.
    const SameLife sameLife(*this);
    WithLife::Update();
    // m_bFinished stays set when KillSelf didn't succeed, so the attempt is repeated at each
    // update until the monster is dead.
    if (sameLife && m_bFinished && m_bAlive) KillSelf();  // something has protected it
}

void AI2ServerObject::OnPhaseReset() { m_nPhase = m_nPreviousPhase = 0; }

// --- How it gets on

void AI2ServerObject::MoveStep() {
    const SameLife sameLife(*this);
    WithLife::MoveStep();
    if (sameLife && m_bPathFinished) m_bNodePathFinished = true;
}

float AI2ServerObject::GetMoveSpeed() {
    const AI2ObjectController* const controller = GetAI2Controller();
    const CAI2_AISystem_SideStep* const step = controller ? controller->GetSideStep() : nullptr;
    return WithLife::GetMoveSpeed() * (step ? step->GetSpeedRate() : 1);
}

// Tells whether the present leg is still good enough for the target. The target may have moved
// from the leg's end by a tenth of its distance to the monster: 100 units at a distance of 1000,
// but only 20 at 200, so the way gets more exact as the monster comes closer. Both sides are
// squared, which is why the share is too.
bool HasWayTo(AIServerObject& monster, const LTVector& target) {
    constexpr float kShare = 0.1f;  // of the distance
    return monster.m_bMoving && monster.GetCurrentPathPoint() &&
           VectorDistanceSqr(target, monster.m_vLegTarget) <=
               kShare * kShare * VectorDistanceSqr(target, monster.GetPosition());
}

bool AI2ServerObject::FollowPath(const LTVector& target, bool* reachesTarget) {
    // The present way is kept only if the caller doesn't ask whether it reaches the target. With
    // the shortcut, nothing would be written to reachesTarget.
    return (!reachesTarget && HasWayTo(*this, target)) || WithLife::FollowPath(target, reachesTarget);
}

void AI2ServerObject::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {
    WithLife::AddSlowEffect(hit, weapon);
    if (!m_mapSpeedModifiers.empty()) KeepGradeSpeed(*this);
}

// Without modifiers the rate is left alone. The check comes before the base call on purpose: when
// the base removes the last modifier, KeepGradeSpeed still runs once and brings the rate back to
// the plain grade speed.
void AI2ServerObject::UpdateSlowEffects() {
    if (m_mapSpeedModifiers.empty()) return;
    WithLife::UpdateSlowEffects();
    KeepGradeSpeed(*this);
}

// --- Messages of the level

std::uint32_t AI2ServerObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // The number and contents are read from a copy, so the base gets the message unread at the
    // end, whatever was handled here.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageFinishReached: DieAtFinish(); break;
        case kObjectMessageJump: {
            const auto jump = Unpack<JumpMessage>(body);
            AI2ObjectController* const controller = GetAI2Controller();
            if (m_bAlive && controller && controller->PlanJumpOver(jump.m_vPosition, jump.m_vDims)) m_bStateFlag = true;
            break;
        }
        case kObjectMessageNotice:
            if (body.ReadBits(32) == kNoticePartLost) {
                const auto part = Unpack<PartLostNotice>(body);
                OnPartDestroyed(part.m_nAIIndex, part.m_nPart);
            }
            break;
        default: break;
    }
    return WithLife::ObjectMessageFn(sender, message);
}

void AI2ServerObject::DieAtFinish() {
    if (!m_bAlive) return;
    // Must be set before KillSelf, since OnDeath reads it to choose between damage to the core and
    // a reward for the killer.
    m_bFinished = true;
    KillSelf();
}

// --- Hits

HOBJECT AI2ServerObject::ResolveTarget(HOBJECT, const DamageStruct&) { return {}; }

/// What a placed weapon does counts as its owner's.
bool AI2ServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const HOBJECT owner = CGameRuleAI2Mode::GetHitOwner(attacker);
    if (auto* const player = dynamic_cast<CAI2PlayerController*>(FindCharacterById(owner))) {
        // The hit is scaled in place before the base sees it, so armour, health and the damage
        // records work with the multiplied amount.
        hit.m_fDamageAmount *= player->GetAttackMultiplier();
        if (player->IsAlive() && player->CanBeTargeted()) m_hAggressor = owner;
    }
    // The hit may kill the monster or end its life altogether. OnHit is called only if the same
    // life goes on, but also for a refused hit.
    const SameLife sameLife(*this);
    const bool isTaken = WithLife::ApplyDamage(owner, hit);
    if (sameLife && m_bAlive) OnHit(hit, isTaken);
    return isTaken;
}

bool AI2ServerObject::IsItsEnd(const DamageStruct& hit) const {
    return m_eKillCause != 0 || hit.m_eDamageType == kDamageLineEnd || hit.m_tWeaponType == kScriptedHit;
}

void AI2ServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // A finished monster rewards nobody, even if a killer is given. A killer who is no defence
    // player, or none at all, gets neither fuel nor combo. The base call follows in each case.
    if (m_bFinished) {
        TellRule(Pack(CoreDamageMessage{.m_nDamage = m_nCoreDamage}), m_hObject);
    } else if (auto* const player = dynamic_cast<CAI2PlayerController*>(killer)) {
        player->AddFuel(m_nFuel);
        player->OnComboKill();
    }
    WithLife::OnDeath(killer, blow);
}

/// Who comes in the middle of the match has no record yet.
void AI2ServerObject::AddDamageToPlayerInfo(CCharacter* character, int amount) {
    if (dynamic_cast<const CPlayerObj*>(character)) AddPlayerInfo(character);
    WithLife::AddDamageToPlayerInfo(character, amount);
    const auto record = std::ranges::find(m_listPlayerInfo, character->m_hObject, &PlayerInformation::hCharacter);
    if (record == m_listPlayerInfo.end()) return;
    // Both counters take the same amount, but BossCarePayout sets nCounter2 back to 0 while
    // nCounter1 runs on.
    record->nCounter1 = CappedSum(record->nCounter1, amount);
    record->nCounter2 = CappedSum(record->nCounter2, amount);
    BossCarePayout(*record);
}

// Pays at most once per call and drops what exceeds the threshold. With a threshold of 1000, hits
// of 400 and 700 make 1100: one payment, and counting starts again from 0.
void AI2ServerObject::BossCarePayout(PlayerInformation& info) {
    if (m_nBossCareDamage <= 0 || info.nCounter2 < m_nBossCareDamage) return;
    info.nCounter2 = 0;
    if (auto* const player = dynamic_cast<CAI2PlayerController*>(FindCharacterById(info.hCharacter)))
        player->AddFuel(m_nBossCareFuel);
}

void AI2ServerObject::RequestStopAttack() {
    const AI2Weapon* const weapon = GetAI2Weapon();
    if (!weapon || !weapon->IsStriking()) WithLife::RequestStopAttack();
}

// --- Where it looks

LTRotation AI2ServerObject::GetFireRotation(AIWeapon* weapon, const LTVector& from) {
    if (!m_hTarget || !g_pServer->ObjectOf(m_hTarget)) return WithLife::GetFireRotation(weapon, from);
    LTVector way = GetTargetPosition() - from;
    // The height is dropped so that the monster aims level. If the target is straight above or
    // below, no direction is left to normalize, and it keeps its facing.
    way.y = 0;
    return way == LTVector{} ? m_rFacing : MakeRotationFromForwardUp(Normalized(way));
}
