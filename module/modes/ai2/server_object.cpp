/*
 * Common behaviour of the defence monsters: strength by grade, messages from the level, hits,
 * death and aim. Values are loaded first and then scaled by the grade, and each spawn restores the
 * weapon's timing. A hit is credited to the player behind it, who is remembered as the aggressor.
 * Death either costs the core health, if the monster got through, or rewards the player who killed
 * it.
 */
#include "modes/ai2/server_object.h"

#include "ai/damage_types.h"
#include "ai/inventory.h"
#include "ai/object_manager.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/ai2/controller.h"
#include "modes/ai2/player.h"
#include "modes/ai2/rule.h"
#include "modes/ai2/weapon.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "world/level_object.h"

REGISTER_CLASS(AI2ServerObject);

AI2ServerObject::AI2ServerObject() { m_strTypeName = "AI2ServerObject"; }

void AI2ServerObject::InitialUpdate(void* data, float value, bool aiObject) {
    WithLife::InitialUpdate(data, value, aiObject);
    // The kind is both mask and value, so only this one flag is set and the others stay.
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
}

std::unique_ptr<AIObjectController> AI2ServerObject::CreateController() {
    return std::make_unique<AI2ObjectController>(this);
}

AI2ObjectController* AI2ServerObject::GetAI2Controller() const {
    return dynamic_cast<AI2ObjectController*>(m_pController.get());
}

AI2Weapon* AI2ServerObject::GetAI2Weapon() const { return dynamic_cast<AI2Weapon*>(GetCurrentWeapon()); }

// --- How strong it is

void AI2ServerObject::ApplyGradeScale() {
    m_nHP = TruncateToInt32(static_cast<double>(m_Grade.hp) * m_nHP);
    m_AIData.nMaxHealth = m_nHealth = m_nMaxHealth = m_nHP;
    m_AIData.fDamageScale = m_Grade.damageTaken;
    m_fMoveSpeedRate = m_Grade.speed;
    // Before there is a weapon in use the damage bonus is not passed on.
    if (GetCurrentWeapon()) m_pInventory->SetDamageBonus(m_Grade.damageBonus);
}

/// The script gives the values of round 1 once more.
void AI2ServerObject::ApplyTuning() {
    WithLife::ApplyTuning();
    ApplyGradeScale();
    // Kinds that adjust their values here find them already scaled.
    AfterPostLoadTuning();
}

void AI2ServerObject::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    m_nTeamIndex = team;
    // The weapon outlives the monster's single lives, so changes to its timing would otherwise
    // carry over into the next one.
    if (AI2Weapon* const weapon = GetAI2Weapon()) weapon->RestoreBaseTiming();
}

void AI2ServerObject::OnPhaseReset() { m_nPhase = m_nPreviousPhase = 0; }

// --- Messages of the level

std::uint32_t AI2ServerObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reading moves on in this copy, so the base gets the message unread.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageFinishReached: DieAtFinish(); break;
        case kObjectMessageJump: {
            const auto jump = Unpack<JumpMessage>(body);
            AI2ObjectController* const controller = GetAI2Controller();
            // The flag is raised only if the controller accepts the jump; the dead and those
            // without a controller ignore it.
            if (m_bAlive && controller && controller->PrepareJumpToward(sender, jump.m_vPosition, jump.m_vDims)) m_bStateFlag = true;
            break;
        }
        case kObjectMessageNotice:
            // A notice carries a second number that tells its type; types other than a lost part
            // are left to the base.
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
    // Has to be set before KillSelf, because OnDeath tells by it a breakthrough from a kill.
    m_bFinished = true;
    KillSelf();
}

// --- Hits

HOBJECT AI2ServerObject::ResolveTarget(HOBJECT, const DamageStruct&) { return {}; }

/// What a placed weapon does counts as its owner's.
bool AI2ServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // From here on the owner stands for the attacker, also in the base's handling.
    const HOBJECT owner = CGameRuleAI2Mode::GetHitOwner(attacker);
    if (auto* const player = dynamic_cast<CAI2PlayerController*>(FindCharacterById(owner))) {
        // Changes the caller's hit itself, so the base already works with the player's multiplier.
        hit.m_fDamageAmount *= player->GetAttackMultiplier();
        // A player who can't be targeted still does damage, but the earlier aggressor stays.
        if (player->CanBeTargeted()) m_hAggressor = owner;
    }
    return WithLife::ApplyDamage(owner, hit);
}

void AI2ServerObject::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    constexpr int kChildCall = 45;
    if (m_bAlive && hit.m_eDamageType == kChildCall) OnChildDamage(damage);
    WithLife::OnHurt(attacker, hit, damage);
}

void AI2ServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // A monster that got through pays no fuel and no combo, even if a killer is given.
    if (m_bFinished) {
        TellRule(Pack(CoreDamageMessage{.m_nDamage = m_nCoreDamage}), m_hObject);
    } else if (auto* const player = dynamic_cast<CAI2PlayerController*>(killer)) {
        player->AddFuel(m_nFuel);
        player->OnComboKill();
    }
    WithLife::OnDeath(killer, blow);
}

/// Whoever hurts a boss much gets fuel for it.
void AI2ServerObject::BossCarePayout(PlayerInformation& info) {
    int damage = 0, fuel = 0;
    ReadScriptValues({{"AI2BattleShip_BossCareSystem_Damage", &damage}, {"AI2BattleShip_BossCareSystem_AddFuel", &fuel}});
    auto* const player = dynamic_cast<CAI2PlayerController*>(FindCharacterById(info.hCharacter));
    if (damage <= 0 || info.nCounter2 < damage || !player) return;
    info.nCounter2 = 0;
    player->AddFuel(fuel);
}

// --- Where it looks

LTRotation AI2ServerObject::GetFireRotation(AIWeapon* weapon, const LTVector& from) {
    if (!m_hTarget || !g_pServer->ObjectOf(m_hTarget)) return WithLife::GetFireRotation(weapon, from);
    LTVector way = GetTargetPosition() - from;
    // Turns only about the vertical axis, so a target higher up doesn't tilt the monster.
    way.y = 0;
    // A target straight above or below leaves no direction to normalize, so the present facing is
    // kept.
    return way == LTVector{} ? m_rFacing : MakeRotationFromForwardUp(Normalized(way));
}
