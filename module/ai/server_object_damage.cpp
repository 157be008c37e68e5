// How a monster takes a hit: who may hurt it, how much that is, and what follows from it.

#include "ai/chains/chains.h"
#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/manager/object_manager.h"
#include "ai/monster_hit.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

// Judge compares it with the record's own amount, after the growth bonus and before the
// multiplier. With an attacker, a monster of kFireproofKind takes nothing below it.
constexpr float kStrongestHit = 99999;
constexpr float kSafeLineLength = 800;  // of a line, from its start
constexpr int kDiveDamage = 3000;       // a boss dives each time that it has taken so much

// Never below 1, because BookBossHealth divides by it.
int GetMaxHealth(const AIServerObject& monster) { return std::max(monster.m_AIData.nMaxHealth, 1); }

bool UsesSkill(const AIServerObject& monster, SkillType type) {
    return monster.m_pCurrentSkill && monster.m_pCurrentSkill->m_nType == type;
}

// ---- Whether it can be hurt

/// Who has come to the end of its line isn't safe there, but waits while the head changes its phase.
bool IsSafeInLine(const AIServerObject& monster, int damageType) {
    if (monster.m_nHealth <= 0) return false;  // only its last skill keeps it, and ends it wherever it is
    if (monster.m_eBehaviorState != kAIStateOneWayInChain || damageType == kDamageChain) return false;
    const AIChainGroups* const chains = g_pAIServerObjectManager ? g_pAIServerObjectManager->m_pChains.get() : nullptr;
    // Stands before the test for kDamageLineEnd, so that during the head's phase change even the
    // end of the line can't take a monster. A monster with m_bBossHP gets no cover from this, but
    // may still have it from the tests below.
    if (chains && chains->m_bHeadPhaseChange && !monster.m_bBossHP) return true;
    if (damageType == kDamageLineEnd) return false;
    // A group pause covers it wherever it is on the line, unless it has been removed from the map.
    // Otherwise progress decides, with the limit included: at 800 it is still covered, at 801 it
    // can be hit.
    return (chains && chains->m_bGroupPause && !monster.m_bRemovedFromMap) ||
           monster.m_dLineProgress <= kSafeLineLength;
}

bool CanBeHurt(const AIServerObject& monster, int damageType) {
    // Three kinds of damage pass the restriction. They don't pass the other tests: the spawn
    // guard, a missing index or a dead monster still refuses them.
    const bool isRestricted =
        monster.m_bRestrictDamage && !IsOneOf(damageType, kDamagePassedOn, kDamageChainRun, kDamageLineEnd);
    const bool isGuarded = monster.m_pSpawnGuardTimer && !monster.m_pSpawnGuardTimer->m_bDone;
    return monster.m_nAIIndex != -1 && monster.m_bAlive && !isRestricted && !isGuarded &&
           !IsSafeInLine(monster, damageType);
}

// Stops deadly hits, not all hits: TakeHit asks for it when the amount reaches the health that is
// left. Both the flag and a timer that still runs are needed.
bool HasDeathGuard(const AIServerObject& monster) {
    return monster.m_bDeathGuard && !monster.m_DeathGuardTimer.m_bDone;
}

// ---- What the attacker's client says

/// A shot of the weapon that another one has replaced may still be on its way.
bool HasReplacedWeapon(const CCharacter& attacker) {
    const auto* const player = dynamic_cast<const CPlayerObj*>(&attacker);
    return player && (player->m_LevelWeapon.m_bActive || player->HasSpecialWeapon() || player->m_bModeWeapon);
}

/// Whether one of the weapons that he carries is that one, or has it as its second part.
bool CarriesWeapon(const CCharacter& attacker, std::uint16_t weaponId) {
    for (int slot = kTargetSlotPrimary; slot <= kTargetSlotBomb; ++slot) {
        const CWeapon* const weapon = GetWeapon(attacker.GetWeaponSlotItem(slot));
        if (!weapon) continue;
        // The linked record of the weapon's mode goes before its plain one, so while a link is
        // set, the id of the plain record doesn't count here.
        const WeaponBute* const record = weapon->m_pModeLinkRecord ? weapon->m_pModeLinkRecord : weapon->m_pRecord;
        if (record && (record->WeaponId == weaponId || record->SubWeaponIndex == weaponId)) return true;
    }
    return false;
}

// One reason is enough. An amount of 0 or less claims nothing and passes at once, and in the AI
// game types any weapon is accepted. Elsewhere the weapon must be carried or recently replaced, or
// be a buff of the attacker, unless the kind of damage needs no weapon.
bool IsPlausible(const MonsterHit& hit, const CCharacter& attacker) {
    const std::uint16_t weaponId = hit.record.m_tWeaponType;
    return hit.amount <= 0 || weaponId == kScriptedHit || IsAIGameType(GetGameType()) || HasReplacedWeapon(attacker) ||
           CarriesWeapon(attacker, weaponId) || IsOneOf(hit.Type(), kDamageBody, kDamageDeadlyBody, kDamageReflected) ||
           attacker.HasBuffId(weaponId);
}

void LogForeignWeapon(const MonsterHit& hit, const CCharacter& attacker) {
    if (const UserInfo* const user = GetUserInfoSlot(attacker.tCharacterIndex))
        PrintLog(PrintLevel::Information, "!hack 22_4 USN:%u WID:%d Damage:%d",
                 static_cast<std::uint32_t>(user->nUserNumber), hit.record.m_tWeaponType, hit.amount);
    else
        PrintLog(PrintLevel::Information, "!hack 22_4 CharacterIndex:%d WID:%d Damage:%d", attacker.tCharacterIndex,
                 hit.record.m_tWeaponType, hit.amount);
}

// ---- How much it is

/// In the AI modes a player's own growth makes his two guns stronger.
void AddGrowthBonus(const AIServerObject& monster, HOBJECT attacker, DamageStruct& hit) {
    auto* const player = dynamic_cast<AIModePlayerController*>(FindCharacterById(attacker));
    const WeaponBute* const weapon = player ? GetWeaponBute(hit.m_tWeaponType) : nullptr;
    if (!weapon || !IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary)) return;
    const int percent = player->GetGrowthBonus(0);
    if (percent <= 0) return;
    // Changes the caller's record, so the multiplier in TakeHit raises the bonus as well, and
    // FollowUpHit and OnHurt see the higher amount. A growth of 50 percent on 200 gives a bonus of
    // 100, and the record then says 300.
    const int bonus = ToWholeDamage(percent * 0.01 * hit.m_fDamageAmount);
    hit.m_fDamageAmount += static_cast<float>(bonus);
    if (monster.m_bWeaponBonusEnabled && weapon->UseAISheelMode == 0)
        hit.m_nNoticeAmount = static_cast<std::uint16_t>(hit.m_nNoticeAmount + bonus);
}

/// A boss dives when the hit takes its damage past the next mark.
void DiveWhenHurt(AIServerObject& monster, int amount) {
    if (monster.m_eBehaviorState != kAIStateLineMoveY || IsOneOf(monster.m_eSkillPhase, kLineDives, kLineDivesDeep))
        return;
    const std::int64_t before = std::int64_t{monster.m_AIData.nMaxHealth} - monster.m_nHealth;
    // Whole divisions count the marks passed. With 2900 taken, a hit of 200 goes from 0 to 1 and
    // starts a dive; with 3100 taken, the same hit stays at 1. A hit that passes two marks still
    // starts one dive. The amount is the one before Judge scales or limits it.
    if (before / kDiveDamage == (before + amount) / kDiveDamage) return;
    monster.SetSkillPhase(kLineMayDive, true);
    monster.m_nDiveStartTime = 0;
    monster.m_fDiveStartHeight = monster.GetPosition().y;
    SendToClient(Pack(MSG_SC_ZUMA_BOSS_DODIVE, GAMEPROTO_SC_ZUMABOSS_DODIVE{}), {});
}

/// Takes no health. Only the hit for the present stage breaks it.
void HitBarrier(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    // The barrier kinds follow each other in number, so the first one stands for stage 1, the next
    // for stage 2. A hit for another stage just shows the effect, with -1 when there is no
    // attacker.
    const int stage = hit.Type() - kDamageFirstBarrier + 1;
    if (monster.m_nBarrierStage == stage) {
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->KillBarrierStage(stage);
        return;
    }
    const CCharacter* const attacker = hit.FindAttacker();
    SendToClient(Pack(MSG_SC_AI_BARRIER_EFFECT,
                      GAMEPROTO_SC_AI_BARRIER_EFFECT{.m_nAIIndex = monster.GetAIIndex(),
                                                     .m_nAttacker = attacker ? attacker->tCharacterIndex : -1}),
                 {});
}

/// Works out the amount. An answer ends the hit: true when it has been dealt with, false when it is refused.
std::optional<bool> Judge(MonsterHit& hit) {
    // The order matters: scaling comes first, then the attacker's bonus, then the check of his
    // weapon, and the limit last, so that it holds for the final amount. An empty answer lets
    // TakeHit go on with hit.amount.
    AIServerObject& monster = hit.monster;
    CCharacter* const attacker = hit.FindAttacker();
    if (attacker && monster.m_nAIKind == kFireproofKind && !(hit.record.m_fDamageAmount >= kStrongestHit)) return false;
    // Set once and then kept in this function. It comes before the weapon check, so a hit that is
    // refused there has still named the first attacker.
    if (attacker && attacker != &monster && !monster.m_hFirstAttacker) monster.m_hFirstAttacker = attacker->m_hObject;
    if (hit.Type() != kDamageUnscaled && monster.m_eKillCause == 0) monster.ScaleDamage(hit.amount);

    const bool passesPartsOn = UsesSkill(monster, kSkillWeakness) ||
                               IsOneOf(monster.m_eBehaviorState, kAIStateLineMoveY, kAIStateOneWayInChain);
    // Counts as dealt with although no health is lost: outside these states and that skill, a hit
    // on a part doesn't reach the whole monster.
    if (hit.Type() == kDamageFromPart && !passesPartsOn) return true;

    // Without an attacker there is nobody to give a bonus to, to check or to limit, so the scaled
    // amount stands.
    if (!attacker) return {};
    monster.ApplyVVIPDamageBonus(hit.record, attacker, hit.amount);
    if (!IsPlausible(hit, *attacker)) {
        LogForeignWeapon(hit, *attacker);
        return false;
    }
    if (monster.m_eKillCause != 0) return {};  // the limit is for what players claim
    hit.amount = ToWholeDamage(HackDamageHack::ClampAIDamage(
        attacker, hit.record.m_tWeaponType, static_cast<float>(hit.amount), hit.record.m_bVVIPCritical == 1));
    return {};
}

void BookOnPlayer(MonsterHit& hit) {
    if (CCharacter* const attacker = hit.FindAttacker()) hit.monster.AddDamageToPlayerInfo(attacker, hit.amount);
    // Must run before Wound lowers the health. With 120 left, a hit of 500 takes 120, and the
    // score is booked from that; the player's damage record above gets the full 500.
    hit.taken = hit.monster.m_nLastDamageTaken = std::min(hit.amount, hit.monster.m_nHealth);
    hit.weapon = GetWeaponBute(hit.record.m_tWeaponType);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->StartKillTimer();
}

// ---- What the attacker gets from it

void BookScore(const MonsterHit& hit, bool earnsPoints) {
    CCharacter* const attacker = hit.FindAttacker();
    if (!attacker || !g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    // When the score has been shared, the attacker doesn't get it a second time. The attack bonus
    // below is given either way.
    if (!attacker->ShareSpecialItemScore(hit.record.m_tWeaponType, hit.taken, earnsPoints))
        attacker->AddTotalKillScoreFromGivenDamage(hit.taken, true, earnsPoints);
    if (auto* const player = dynamic_cast<CPlayerObj*>(attacker)) player->ApplyAttackBonus(hit.taken);
}

void TellHealth(const MonsterHit& hit) {
    if (!hit.record.m_bShowHit || hit.amount == 0) return;
    CCharacter* const attacker = hit.FindAttacker();
    SendHPInfo(hit.monster.m_hObject, hit.monster.m_nHealth, attacker ? attacker->tCharacterIndex : kNoPlayer, true,
               attacker, &hit.record);
}

void BookBossHit(const MonsterHit& hit) {
    if (!hit.monster.m_bBossHP) return;
    if (g_pRoundMgr && hit.record.m_tWeaponType != kBomberWeapon)
        g_pRoundMgr->RecordBiggestHit(static_cast<float>(hit.amount), hit.record.m_tWeaponType);
    if (CCharacter* const attacker = hit.FindAttacker()) attacker->AddAIStageDamage(hit.amount);
}

void BookBossHealth(const MonsterHit& hit) {
    const AIServerObject& monster = hit.monster;
    if (!monster.m_bBossHP || !g_pRoundMgr || hit.record.m_tWeaponType == kBomberWeapon) return;
    // In 64 bits, since health times 100 can pass the range of an int: 30,000,000 would give
    // 3,000,000,000. A deadly hit can leave the health below zero, which is booked as 0 percent.
    const std::int64_t percent = std::int64_t{monster.m_nHealth} * 100 / GetMaxHealth(monster);
    g_pRoundMgr->RecordBossHealthMarks(static_cast<int>(std::max<std::int64_t>(percent, 0)));
}

// ---- Damage that is collected, and taken once a second

bool IsCollected(const MonsterHit& hit) {
    // Needs a weapon record, and so Collect and RaiseMaxHit can use hit.weapon without a test for
    // null.
    return hit.monster.m_bDotMode && hit.weapon && !IsOneOf(hit.record.m_tWeaponType, kScriptedHit, kBomberWeapon);
}

/// A mounted weapon may do more in a second than the others, up to a limit of its own.
void RaiseMaxHit(MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    const int limit = hit.weapon->SpecialAttackTotalDamage;
    if (!hit.weapon->MountedWeaponType || monster.m_nDotMaxHit <= 0 || hit.amount <= monster.m_nDotMaxHit) return;
    // A negative limit means none. With a maximum of 500 and a limit of 1200, a hit of 2000
    // becomes 1200, and 1200 is the new maximum.
    if (limit >= 0) hit.amount = std::min(hit.amount, limit);
    monster.m_nDotMaxHit = hit.amount;
}

void Collect(MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    RaiseMaxHit(hit);
    monster.AddSlowEffect(hit.record, *hit.weapon);
    // Adds to what is pending and leaves m_nHealth alone, so TellHealth below still sends the old
    // health. The sum is made in double, where two ints can't overflow. Score and boss damage are
    // booked now, hit by hit, not when the health is taken.
    monster.m_nDotPending = ToWholeDamage(double{1} * monster.m_nDotPending + hit.amount);
    BookScore(hit, monster.m_bScoreDamage);
    TellHealth(hit);
    const auto* const player = dynamic_cast<const CPlayerObj*>(hit.FindAttacker());
    if (player && player->m_hClient && !player->m_Boost.m_bActive)
        SendToClient(
            Pack(MSG_SC_ADD_BOOSTING_GAGE,
                 GAMEPROTO_SC_ADD_BOOSTING_GAGE{
                     .m_hObject = monster.m_hObject, .m_nAttacker = player->tCharacterIndex, .m_nDamage = hit.amount}),
            player->m_hClient);
    if (hit.Type() == kDamageRoundKick && UsesSkill(monster, kSkillAssassinSpinAttack)) BreakOffSkill(monster);
    BookBossHit(hit);
}

/// Two may be linked to each other: each passes a hit on once.
void PassToLinked(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    // The link is empty while the other one takes the hit. If that one is linked back and passes
    // the hit on, this monster finds no link and the chain ends there.
    const HOBJECT linked = std::exchange(monster.m_hDamageLink, {});
    if (auto* const other = FindObject<AIServerObject>(linked)) {
        // Takes this monster's multiplier out again, because the other applies its own in TakeHit.
        // A hit of 300 with a multiplier of 3 is 900 here, and 300 is passed on.
        DamageStruct copy{.m_fDamageAmount = static_cast<float>(hit.amount / std::max(monster.m_nDamageMultiplier, 1)),
                          .m_tWeaponType = kFollowUpWeapon,
                          .m_eDamageType = kDamagePassedOn,
                          .m_bNoDamageNotice = true};
        other->ApplyDamage({}, copy);
    }
    if (monster.m_bAlive) monster.m_hDamageLink = linked;
}

// ---- Life goes on

void Stun(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    if (!hit.weapon || !(hit.weapon->StunTime > 0) || hit.amount <= 0) return;
    monster.m_bHitSlowed = true;
    RestartOwnTimer(monster.m_pTimer[kHitSlowTimer],
                    AddHitSlow(hit.amount, hit.weapon->StunTime, monster.m_nHitSlowPercent, monster.m_fHitSlowFactor));
}

void React(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    if (monster.m_eKnockState == kKnockFlight) {
        const ILTModel::Playing animation = g_pModel->NowPlaying(monster.m_hObject, monster.m_nUpperTracker);
        // Each hit up to this point of the animation makes the flight longer by 1; later ones
        // leave it as it is.
        if (static_cast<std::int64_t>(animation.time) <= monster.m_nKnockAnimLimit) {
            monster.m_bKnockHit = true;
            monster.m_fKnockFlightTime += 1;
        }
    }
    if (hit.Type() == kDamageRoundKick) {
        constexpr float kStep = 100;
        if (UsesSkill(monster, kSkillAssassinSpinAttack)) BreakOffSkill(monster);
        // Not while another knock is going on, which would be started over.
        if (monster.m_eKnockState == 0) ThrowBack(monster, hit.attacker, kStep);
    }
    Stun(hit);
}

/// A monster on the walls leaves places where it is shot.
void LeaveDangerousZone(AIServerObject& monster) {
    if (!monster.IsWallNavi()) return;
    const int zone = monster.FindDodgeZone();
    if (g_pAIServerObjectManager && zone != -1) g_pAIServerObjectManager->UpdateDodgeZoneWeights(zone);
    // A deadly hit also raises the count for the zone, but just a living monster that stands still
    // looks for a new place.
    if (monster.m_bAlive && !monster.m_bMoving) monster.WallNaviReposition();
}

/// Takes the health. False when nothing more is to be done.
bool Wound(MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    // Read before anything can kill the monster, so that BookScore works with the value from
    // before its death.
    const bool earnsPoints = monster.m_bScoreDamage;
    const SameLife sameLife(monster);
    monster.m_nHealth = ToWholeDamage(double{1} * monster.m_nHealth - hit.amount);
    BookBossHit(hit);
    BookBossHealth(hit);
    if (hit.weapon) monster.AddSlowEffect(hit.record, *hit.weapon);
    PassToLinked(hit);
    if (!sameLife || !monster.m_bAlive) return false;  // by what the linked one has done
    if (monster.m_nHealth > 0)
        React(hit);
    else if (!Die(hit))
        return false;

    // Set again, because a linked monster may have struck back in PassToLinked, and ApplyDamage
    // overwrites this field for that inner hit.
    monster.m_nLastDamageTaken = hit.taken;
    BookScore(hit, earnsPoints);
    if (!sameLife) return false;
    TellHealth(hit);
    LeaveDangerousZone(monster);
    return true;
}

/// The course of a hit; `damage` is what it has taken in the end. False when it was refused.
bool TakeHit(AIServerObject& monster, HOBJECT attacker, DamageStruct& record, int& damage) {
    // Refusals that need no amount come first. Then the amount is built, and barrier hits, Judge
    // and collected damage each may end the course early. `damage` is set after Wound has
    // succeeded and stays 0 on all other ways out, which keeps ApplyDamage from calling OnHurt.
    if (!CanBeHurt(monster, record.m_eDamageType)) return false;
    monster.SendDamageMessageId();
    AddGrowthBonus(monster, attacker, record);
    const SameLife sameLife(monster);
    monster.DischargePlasmaKnifeGauge(attacker, record);
    // The discharge can itself end this life. The hit then counts as done, not as refused.
    if (!sameLife || !monster.m_bAlive) return true;

    MonsterHit hit{monster, attacker, record};
    const int multiplier = record.m_tWeaponType == kScriptedHit ? 1 : monster.m_nDamageMultiplier;
    // The record's amount is made whole before it is multiplied, and the product is made in double
    // so that it can't overflow an int. Scripted hits keep their amount.
    hit.amount = ToWholeDamage(double{1} * ToWholeDamage(record.m_fDamageAmount) * multiplier);
    // Refuses the whole hit instead of cutting it down: with 500 health left, 499 goes through and
    // 500 takes nothing.
    if (hit.amount >= monster.m_nHealth && HasDeathGuard(monster)) return false;
    DiveWhenHurt(monster, hit.amount);
    if (record.m_eDamageType >= kDamageFirstBarrier && record.m_eDamageType <= kDamageLastBarrier) {
        HitBarrier(hit);
        return true;
    }
    if (const std::optional<bool> end = Judge(hit)) return *end;
    BookOnPlayer(hit);
    if (IsCollected(hit)) {
        Collect(hit);
        return true;
    }
    if (!Wound(hit)) return true;
    damage = hit.taken;
    monster.OnDamageTaken(hit.amount);
    monster.ApplyHitSlow(record);
    if (hit.FindAttacker())
        monster.CountWeaponDamageToAI(
            attacker, {.m_fDamageAmount = static_cast<float>(hit.taken), .m_tWeaponType = record.m_tWeaponType});
    return true;
}

}  // namespace

bool AIServerObject::CanBeKilled() const { return CanBeKilled(kDamageUnscaled); }

bool AIServerObject::CanBeKilled(int damageType) const { return CanBeHurt(damageType) && !HasDeathGuard(*this); }

bool AIServerObject::CanBeHurt(int damageType) const {
    const bool isMatchMoving = g_pRoundMgr && g_pRoundMgr->m_bHostExitReqSent;  // no hit counts any more
    // The :: is needed, since inside the class the plain name means this member and not the
    // function above.
    return !isMatchMoving && ::CanBeHurt(*this, damageType);
}

bool AIServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const SameLife sameLife(*this);
    m_nLastDamageTaken = 0;  // of a hit that is refused, too
    int damage = 0;
    const bool isDone = TakeHit(*this, attacker, hit, damage);
    if (sameLife && m_nAIIndex != -1) FollowUpHit(attacker, hit);
    // Tested anew, because FollowUpHit may have ended the life. Refused, collected and barrier
    // hits don't get here, as their damage is 0.
    if (sameLife && m_bAlive && damage > 0) OnHurt(attacker, hit, damage);
    return isDone;
}

bool AIServerObject::ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) {
    const SameLife sameLife(*this);
    const bool wasAlive = m_bAlive;
    // Copied before the hit, since a death may let the object be reset and its record changed.
    const double points = m_AIData.fKillPoints;
    // For an attacker that is no character, or is gone. Judge limits the others, and it skips hits
    // without an attacker.
    if (!FindCharacterById(attacker))
        hit.m_fDamageAmount = HackDamageHack::ClampBombStrikeDamage(hit.m_tWeaponType, hit.m_fDamageAmount);
    const bool isDone = ApplyDamage(attacker, hit);
    // Asks for the same life as well as m_bAlive: an object that died and was spawned again within
    // the call is alive, yet it counts as a kill.
    if (kills && wasAlive && !(sameLife && m_bAlive)) {
        ++kills->m_nKills;
        kills->m_nPoints = ToWholeDamage(kills->m_nPoints + points);
    }
    return isDone;
}
