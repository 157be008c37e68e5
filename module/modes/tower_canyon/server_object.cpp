/*
 * Carries a monster from spawning through script setup, hits and death, on top of the shared base
 * of AI objects. A player's hit is limited and raised by growth first and goes to the base after
 * that, so the base receives the changed amount. A stuck countdown runs beside this: movement,
 * hits and attacks refill it, and Update kills the monster once it is used up. Calls into the base
 * may end the present life, so several methods hold a SameLife and ask it before they touch the
 * monster again.
 */
#include "modes/tower_canyon/server_object.h"

#include "ai/fight_tools.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/weapon.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "modes/defence/kept_way.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/rule.h"
#include "protocol/monster_notices.h"
#include "protocol/player.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(AI3ServerObject);

namespace {

/// What the attacker's client shows of a hit.
enum HitFlag : std::uint32_t { kHitCritical = 2, kHitGroggy = 4, kHitMarked = 8 };
// These values share m_nNoticeKind with the attribute numbers that AddGrowth writes there for a
// hit with a bonus.
enum HitColour : std::uint8_t { kHitBySpecialWeapon = 4, kHitWithoutBonus = 5 };

// Growth works for primary and secondary weapons of subtype 0 or 18 to 25; 17 and 26 are already
// outside.
bool IsGrownWeapon(const WeaponBute& weapon) {
    return IsOneOf(weapon.TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary) &&
           (weapon.SubType == 0 || (weapon.SubType >= 18 && weapon.SubType <= 25));
}

// The notice holds 16 bits, so the amount is clamped before the cast: 70000 is shown as 65535 and
// a negative amount as 0, where the bare cast would wrap.
void NoteAmount(DamageStruct& hit) {
    hit.m_nNoticeAmount = static_cast<std::uint16_t>(std::clamp(ToWholeDamage(hit.m_fDamageAmount), 0, 0xFFFF));
}

/// Players who have grown do more with their guns, each against the attributes that he has trained for.
int AddGrowth(AI3ServerObject& monster, const CAI3Base_PlayerController& player, DamageStruct& hit) {
    constexpr int kGroggyGrowth = 7, kOtherAttributes = 11;
    constexpr double kLeast = 0.001;
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    const auto* const growth = player.GetSystem<CAIGrowSystem>();
    const int attribute = monster.m_nAttributeType;
    // Leaving here changes neither the hit nor its notice fields, and the 0 tells BookHit that no
    // second limit is needed.
    if (!weapon || !growth || attribute == 0 || !monster.m_bWeaponBonusEnabled || !IsGrownWeapon(*weapon)) return 0;

    // Attributes 1 to 3 have growth values of their own; any other, such as 5, reads index 11.
    const int index = attribute >= 1 && attribute <= 3 ? attribute : kOtherAttributes;
    // Growth is in percent. A hit of 200 with a value of 15 gives a base of 30; a critical bonus
    // of 0.5 makes it 45, and a monster scale of 2 makes the bonus 90.
    double base = hit.m_fDamageAmount * growth->GetValue(index) * 0.01;
    if (const float critical = growth->GetCriticalBonus(index); critical > 0) {
        hit.m_nNoticeFlags |= kHitCritical;
        base *= 1 + critical;
    }
    int bonus = ToWholeDamage(base * monster.m_fPlayerBonusScale);
    if (monster.m_bGroggy) {
        // Added after the scaling, so neither the critical bonus nor m_fPlayerBonusScale
        // multiplies it.
        bonus += growth->GetValue(kGroggyGrowth);
        hit.m_nNoticeFlags |= kHitGroggy;
    }
    if (monster.IsMarkedHit(hit)) hit.m_nNoticeFlags |= kHitMarked;
    // Looks at the base before the monster's scale and the groggy addition. A hit can thus be
    // shown as one without bonus and still carry the groggy amount.
    hit.m_nNoticeKind = base < kLeast ? std::uint8_t{kHitWithoutBonus} : static_cast<std::uint8_t>(attribute);
    hit.m_bNoticeMark = weapon->UseAISheelMode == 1;
    hit.m_fDamageAmount += static_cast<float>(bonus);
    NoteAmount(hit);
    return bonus;
}

/// Nobody counts more than the monster can be hurt by.
void Limit(CCharacter* attacker, DamageStruct& hit) {
    hit.m_fDamageAmount =
        HackDamageHack::ClampAIDamage(attacker, hit.m_tWeaponType, hit.m_fDamageAmount, hit.m_bVVIPCritical == 1);
}

// Changes the hit in place before the base applies it. Special items are limited but get no
// growth. Other hits of a player are limited as claimed, raised by growth and limited again. For
// an attacker who is no player of this mode the limit still holds, but nobody is told.
void BookHit(AI3ServerObject& monster, HOBJECT attacker, DamageStruct& hit) {
    auto* const player = dynamic_cast<CAI3Base_PlayerController*>(g_pCharacterMgr->GetCharacterByHandle(attacker));
    Limit(player, hit);
    if (IsSpecialItem(hit.m_tWeaponType)) {
        NoteAmount(hit);
        hit.m_nNoticeKind = kHitBySpecialWeapon;
        if (player) player->OnDamageDealt(hit);
        return;
    }
    if (!player) return;
    const float claimed = hit.m_fDamageAmount;
    int bonus = AddGrowth(monster, *player, hit);
    // Say 100 is claimed, growth makes it 150 and the limit cuts it to 120. The bonus then shrinks
    // to 20 and the notice to 120, so both agree with the damage that goes on to the base.
    if (const float grown = hit.m_fDamageAmount; bonus > 0) {
        Limit(player, hit);
        if (hit.m_fDamageAmount < grown) {
            bonus = ToWholeDamage(hit.m_fDamageAmount - claimed);
            NoteAmount(hit);
        }
    }
    player->OnDamageDealt(hit);
    player->OnBonusDamage(bonus, monster.m_nAttributeType);
}

}  // namespace

AI3ServerObject::AI3ServerObject() {
    m_strTypeName = "AI3ServerObject";
    m_bFlatFacing = true;
}

std::unique_ptr<AIObjectController> AI3ServerObject::CreateController() {
    return std::make_unique<AI3ObjectController>(this);
}

AI3ObjectController* AI3ServerObject::GetAI3Controller() const {
    return dynamic_cast<AI3ObjectController*>(m_pController.get());
}

// --- From the pool into the level

void AI3ServerObject::Reset() {
    WithLife::Reset();
    m_bFlatFacing = true;
}

void AI3ServerObject::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    // Comes after the base's OnSpawn, so countdown and check position start from the values which
    // that has left.
    ResetStuckCountdown();
    m_vStuckCheckPosition = GetPosition();
    m_bHoldPosition = false;
    m_bFlatFacing = true;
    m_bGroggy = m_bSummoned = false;
}

/// What the scripts of this life don't set doesn't stay from the last one.
void AI3ServerObject::CallScriptRespawn() {
    constexpr float kUsualRadius = 0.6f;  // m
    m_fBodyRadius = kUsualRadius;
    m_fSearchRange = m_fSearchRangeMin = m_fSearchRangeAngle = 0;
    m_fStuckLifeTime = m_fUsualStuckLifeTime;
    SetAgroType(kAgroRandom, kAgroNear, true);
    // The old weapons go before Respawn adds new ones. InitScripts waits until Respawn and the
    // tuning are through, so it finds the finished set.
    m_pInventory->Clear();
    CallScriptMemberFunction(m_strScriptClass, "Respawn", *this);
    ApplyTuning();
    m_pInventory->InitScripts();
}

// Multiplies the radius in place, so each call needs a freshly set one. CallScriptRespawn sees to
// that by writing the usual radius before the script runs.
void AI3ServerObject::ApplyTuning() {
    WithLife::ApplyTuning();
    m_fBodyRadius *= kCentimetres;
}

void AI3ServerObject::SetAgroType(int first, int later, bool searchWithTarget) {
    AI3ObjectController* const controller = GetAI3Controller();
    if (!controller) return;  // a script has made it: it is no monster of the match
    controller->m_nFirstAgroType = first;
    controller->m_nAgroType = later;
    controller->m_bReSearchWithTarget = searchWithTarget;
}

void AI3ServerObject::SetNamedValue(const std::string& name, int value) { m_NamedValues.emplace(name, value); }

int AI3ServerObject::GetNamedValue(const std::string& name) {
    const auto found = m_NamedValues.find(name);
    return found != m_NamedValues.end() ? found->second : 0;
}

// --- Its life there

void AI3ServerObject::Update() {
    // For a boss the test stops before IsStuck, so its countdown doesn't run here either.
    if (!m_bBoss && IsStuck()) {
        const EulerAngles angles = QuaternionToEuler(GetRotation());
        const LTVector position = GetPosition();
        PrintLog(PrintLevel::Information,
                 "[AI3] Kill Stuck Object. Name = %s, Index = %d, HasTarget = %d, NaviType = %d, Pos = (%g, %g, %g), "
                 "Vel = (%g, %g, %g), Rot = (%g, %g, %g)",
                 m_strTypeName, m_nAIIndex, m_hTarget ? 1 : 0, m_nSearchFlag, position.x, position.y, position.z,
                 m_vVelocity.x, m_vVelocity.y, m_vVelocity.z, angles.pitch, angles.yaw, angles.roll);
        const SameLife sameLife(*this);
        Kill(kKilledAsStuck, this, kDamageUnscaled, -1);
        // After a kill the base's update must not go on for a life that has ended. If the monster
        // lives on, the refill below keeps the next frame from trying and logging again.
        if (!sameLife) return;
        ResetStuckCountdown();  // something may have protected it
    }
    WithLife::Update();
}

/// A monster that gets no further would keep the level from ending.
bool AI3ServerObject::IsStuck() {
    if (!m_bAlive || !(m_fStuckLifeTime > 0)) return false;
    const LTVector position = GetPosition();
    // Compares with the position of the last call and stores the new one in the same step. The
    // distance is squared: a move of 0.5 gives 0.25 and doesn't count, a move of 2 gives 4 and
    // refills the countdown.
    const bool hasMoved = VectorDistanceSqr(position, std::exchange(m_vStuckCheckPosition, position)) >= 1;
    if (hasMoved)
        ResetStuckCountdown();
    else
        m_fStuckCountdown -= g_pServer->FrameTime(m_hObject);
    // A monster that can't be killed yet goes on counting below 0, and is reported as stuck by the
    // first call that finds it killable and still not moving.
    return m_fStuckCountdown <= 0 && CanBeKilled();
}

void AI3ServerObject::SetVelocityToward(const LTVector& point, float speed) {
    WithLife::SetVelocityToward(point, speed);
    // A zero velocity has no direction to normalize, so a monster that stops keeps its facing.
    if (m_vVelocity != LTVector{} && m_bFaceMoveDirection) SetFacing(Normalized(m_vVelocity));
}

// HasWayTo can spare the base's search only when the caller doesn't ask whether the target is
// reached, since it has no part in filling that answer.
bool AI3ServerObject::FollowPath(const LTVector& target, bool* reachesTarget) {
    return (!reachesTarget && HasWayTo(*this, target)) || WithLife::FollowPath(target, reachesTarget);
}

// The minimum is a floor: a range of 5 with a minimum of 8 gives 8.
float AI3ServerObject::GetSearchRange() const { return std::max(m_fSearchRange, m_fSearchRangeMin); }

void AI3ServerObject::SetCurrentWeapon(AIWeapon* weapon) {
    WithLife::SetCurrentWeapon(weapon);
    if (weapon)
        m_fCurrentRange = weapon->GetCurrentFireRange();
    else
        UseWeaponRange();
}

// Reaches only the weapon in hand, so that has to be chosen first; without one the value is
// dropped.
void AI3ServerObject::SetWeaponBonusDamage(int damage) {
    if (AIWeapon* const weapon = GetCurrentWeapon()) weapon->SetDamageBonus(damage);
}

void AI3ServerObject::DelayedAttack(AIWeapon* weapon) {
    const SameLife sameLife(*this);
    WithLife::DelayedAttack(weapon);
    // An attack counts as progress, so a monster that stands still and fights isn't taken for
    // stuck.
    if (sameLife) ResetStuckCountdown();
}

// --- Hits and death

bool AI3ServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const SameLife sameLife(*this);
    // While the spawn guard runs the hit is refused whole: nothing is booked and the countdown
    // isn't refilled.
    if (m_pSpawnGuardTimer && !m_pSpawnGuardTimer->m_bDone) return false;
    // Has to precede the base call, because it changes the amount and asks for the health before
    // the hit. Hits on a monster without health are no longer credited.
    if (attacker && m_nHealth > 0) BookHit(*this, attacker, hit);
    const bool isTaken = WithLife::ApplyDamage(attacker, hit);
    if (sameLife) ResetStuckCountdown();
    return isTaken;
}

void AI3ServerObject::ScaleDamage(int& damage) {
    WithLife::ScaleDamage(damage);
    // The base scales first; whatever comes out at 0 or below still does 1.
    damage = std::max(damage, 1);
}

/// Who comes in the middle of the match has no record yet.
void AI3ServerObject::AddDamageToPlayerInfo(CCharacter* character, int amount) {
    if (dynamic_cast<const CPlayerObj*>(character)) AddPlayerInfo(character);
    WithLife::AddDamageToPlayerInfo(character, amount);
}

void AI3ServerObject::DescribeDeath(const CCharacter*, GAMEPROTO_SC_PLAYERDIE& notice) {
    notice.m_fRespawnTime = m_bSummoned ? -1.0f : 1.0f;
}

void AI3ServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // A second call for the same death would roll drops and count the kill again.
    if (!m_bAlive) return;
    const SameLife sameLife(*this);
    // Read before the base's OnDeath, after which the object may have left this life.
    const bool isBoss = m_bBoss;
    if (killer) killer->RollKillDrops();
    WithLife::OnDeath(killer, blow);
    if (isBoss) {
        // Ending the skills touches the monster and needs the same life; clearing the respawn
        // groups concerns the match and happens either way.
        if (sameLife) EndSkills(*this);
        if (CAI3Base_GameRule* const rule = GetAI3Rule()) rule->ClearRespawnGroups();
    }
    if (auto* const player = dynamic_cast<CAI3Base_PlayerController*>(killer))
        player->OnKill(blow.m_pWeapon ? blow.m_pWeapon->WeaponId : kNoWeapon);
}

// --- What the clients hear

void AI3ServerObject::SyncToClient(HCLIENT client) {
    WithLife::SyncToClient(client);
    const AI3ObjectController* const controller = GetAI3Controller();
    if (!controller || controller->GetState() < 0) return;  // it has no machine
    SendToClient(Pack(MSG_SC_AIMODE_FSM_STATE,
                      GAMEPROTO_SC_AIMODE_FSM_STATE{.m_nAIKind = static_cast<std::int16_t>(m_nAIKind),
                                                    .m_nAIIndex = m_nAIIndex,
                                                    .m_nState = static_cast<std::uint8_t>(controller->GetState())}),
                 client);
}

// The reader has to take the fields in this order and width: index and attribute with 32 bits
// each, then one bit for the floor.
void AI3ServerObject::SendRespawnData() {
    MessageWriter notice = Pack(MSG_SC_AI3_AI_RESPAWN_DATA);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAIIndex), 32);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAttributeType), 32);
    notice.WriteBits(IsHardFloorNow(), 1);
    SendToClient(notice, {});
}
