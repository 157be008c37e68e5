// Damage that a player takes, and damage that his client reports because only the client can work it out.

#include "ai/kinds.h"
#include "ai/server_object.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "data/item_abilities.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "modes/wave/soldiers/soldier.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/damage.h"
#include "protocol/nano.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

// ---- MSG_CS_DAMAGE

/// Whom the message hurts. Each client only speaks for its own player, and for objects: null for other players.
HOBJECT GetReportedVictim(const CPlayerObj& sender, const GAMEPROTO_CS_DAMAGE& request) {
    if (request.m_bSelf || !request.m_hTarget || GetGameType() == kGameTypeNano3) return sender.m_hObject;
    const CCharacter* const target = FindCharacterById(request.m_hTarget);
    // A handle that belongs to no character passes as an object, and so do computer players. For
    // null, OnMsgDamage drops the message.
    return target && target != &sender && !target->IsComputerPlayer() ? HOBJECT{} : request.m_hTarget;
}

/// What mortars fire has no weapon.
int GetLaunchedWeapon(int damageType, std::uint16_t weaponId) {
    return damageType == kDamageMortar && IsWaveGameType(GetGameType()) ? int{kNoWeapon} : weaponId;
}

/// Of what monsters do, no message tells.
bool ActsForItself(const CCharacter& character) {
    return dynamic_cast<const AIServerObjectBase*>(&character) && !character.IsComputerPlayer();
}

/// Nobody is paid for it. Friends do less harm to each other.
void HurtByNobody(int side, HOBJECT victim, DamageStruct hit) {
    // An own-side hit of 50 becomes 10, or 0 in the transformation modes. A victim that is no
    // character takes it in full.
    const CCharacter* const character = FindCharacterById(victim);
    if (character && GetSide(*character) == side)
        hit.m_fDamageAmount = IsTransformationGameType(GetGameType()) ? 0 : hit.m_fDamageAmount / 5;
    hit.Send({}, victim);
}

/// An explosion must have been where it can have hurt him; how far others were is known from its launch. He answers for
/// what he says, not whom he accuses.
bool IsExplosionPlausible(CPlayerObj& sender, const CCharacter& attacker, HOBJECT victim,
                          const GAMEPROTO_CS_DAMAGE& request) {
    // The two checks answer in opposite senses: true from CheckDamageSource rejects the hit, true
    // from CheckDamagePacket accepts it. The amount is only tested when the sender names himself
    // as the attacker.
    if (victim == sender.m_hObject && dynamic_cast<const CPlayerObj*>(&attacker) &&
        HackDamageHack::CheckDamageSource(&sender, request.m_vSourcePos, victim, request.m_nWeaponId, 1))
        return false;
    return &attacker != &sender ||
           HackDamageHack::CheckDamagePacket(&sender, request.m_nWeaponId, request.m_nDamage, kDamageExplosion);
}

/// In the AI modes players only suffer from monsters.
bool CountsInMode(DamageStruct& hit) {
    // In the AI modes this changes the hit: a monster's blast goes on as an explosion. Call it
    // once for each hit, as a second call would no longer find the monster type and would refuse
    // it.
    if (!IsAIGameType(GetGameType())) return true;
    if (hit.m_eDamageType != kDamageMonsterBlast) return false;
    hit.m_eDamageType = kDamageExplosion;
    return true;
}

// ---- MSG_CS_DAMAGE_AI

int GetMonsterDamageType(const WeaponBute& weapon) {
    if (IsSpecialFireType(weapon.SpecialWeaponType)) return kDamageSpecialWeapon;
    return weapon.SubType == kShellType ? kDamageShell : kDamageExplosion;
}

bool HasThrowerInHand(const CPlayerObj& player) {
    const WeaponBute* const weapon = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    return weapon && IsThrower(*weapon);
}

std::uint8_t GetDamageOverTime(const WeaponBute& weapon) {
    // 0 does more than leave the notice without a value: CheckDamageMessage slows a monster only
    // while this is above 0.
    const bool burns = IsAIGameType(GetGameType()) && weapon.SubType == kFireType;
    return burns ? TruncateToUInt8(weapon.DamageOverTime[2]) : std::uint8_t{0};
}

/// Where the dead change sides, what one of them has thrown is still that of the side he died for.
void SendFromSide(int side, CCharacter& attacker, HOBJECT victim, const DamageStruct& hit) {
    const bool changesSide = IsGhostMatchVariant12() && !attacker.m_bAlive;
    const bool ghost = attacker.m_bFuryGhost;
    if (changesSide) attacker.m_bFuryGhost = side != 0;
    hit.Send(attacker.m_hObject, victim);
    // If he has come to life while the hit was handled, the value from before is no longer his and
    // isn't put back.
    if (changesSide && !attacker.m_bAlive) attacker.m_bFuryGhost = ghost;
}

/// Whoever has done it: the sender may only drive the victim. What an attacker can't have done hurts the sender himself
/// all the same, but pays nobody.
void TakeReportedDamage(CPlayerObj& sender, HOBJECT victim, const GAMEPROTO_CS_DAMAGE& request) {
    CCharacter* attacker = GetCharacterInSlot(request.m_nAttacker);
    if (!attacker) return;
    // The two pointers part below: attacker becomes null when nobody is to be credited, while
    // player may stay and still adjusts the amount.
    auto* player = dynamic_cast<CPlayerObj*>(attacker);
    const bool isOwn = victim == sender.m_hObject;
    std::uint16_t amount = request.m_nDamage;
    int side = GetSide(*attacker);
    // What monsters do by themselves, and what the sender does to himself, needs no recorded
    // launch. Everything else is looked up.
    if (!ActsForItself(*attacker) && !(isOwn && attacker == &sender)) {
        const int weaponId = GetLaunchedWeapon(request.m_nDamageType, request.m_nWeaponId);
        const std::optional<LaunchHit> cause = TakeLaunchHit(sender, request.m_nAttacker, weaponId, victim);
        // Without a launch, a report on a bot or an object is dropped, while one on the sender
        // himself still hurts him.
        if (!cause && !isOwn) return;
        if (cause) side = cause->side;
        // The launch caps what he claims for others: 120 claimed against 87.2 gives 88. The cause
        // is surely there, as the return above has dealt with the other case. Harm to himself
        // isn't capped.
        if (!isOwn) amount = std::min(amount, TruncateToUInt16(std::ceil(cause->damage)));
        if (!cause || !cause->launcher) attacker = nullptr;
        // A soldier's grenade stays one when he has become a mutant meanwhile.
        if (cause && attacker && IsTransformationGameType(GetGameType()) && side != GetSide(*attacker))
            attacker = player = nullptr;
    }
    // Without a player the qualified call takes the CPlayerObj version, even if the sender's class
    // has its own.
    DamageStruct hit{.m_vSourcePos = request.m_vSourcePos,
                     .m_fDamageAmount = player ? player->AdjustReportedDamage(amount)
                                               : sender.CPlayerObj::AdjustReportedDamage(amount),
                     .m_tWeaponType = request.m_nWeaponId,
                     .m_eDamageType = GetClaimedDamageType(request.m_nDamageType),
                     .m_bNoDamageNotice = true};
    const HitVictim self(sender.m_hObject);
    const bool counts = CountsInMode(hit);
    if (!attacker) {
        if (counts) HurtByNobody(side, victim, hit);
        return;
    }
    if (counts) SendFromSide(side, *attacker, victim, hit);
    // This and the nano damage below also run when the mode hasn't let the hit count.
    if (player && self && player->BooksHitOn(sender, true)) self.Record(*player, self.Describe(hit));
    // In this mode GetReportedVictim always names the sender, so he is the one hurt. His life is
    // looked at after the hit was sent: a mutant whom it has killed gets nothing more.
    if (GetGameType() == kGameTypeNano3 && !attacker->m_bNano && sender.m_bNano && sender.m_bAlive)
        sender.AddNanoDamage(hit);
}

constexpr bool IsFireproof(int aiKind) { return IsOneOf(aiKind, kFireproofKind, kPenguinKind); }

}  // namespace

float CPlayerObj::AdjustReportedDamage(std::uint16_t damage) const {
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    // A gauge of 20 turns 100 into 120. In the mode below, the table value is a percentage: at
    // 150, 50 becomes 75.
    if (GetGameType() == kGameTypeNano3) return damage + teams.GetGauge();
    if (GetGameType() == kGameTypeZeda4Expansion) return static_cast<float>(damage * 0.01 * teams.GetStageTableValue());
    return damage;
}

void CPlayerObj::OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request) {
    if (!IsDamageOn() || !g_pRoundMgr->IsRoundInProgressForRule()) return;
    const HOBJECT victim = GetReportedVictim(*this, request);
    if (!victim) return;
    const CCharacter* const attacker = GetCharacterInSlot(request.m_nAttacker);
    const bool isExplosion = GetClaimedDamageType(request.m_nDamageType) == kDamageExplosion;
    // This stands before TakeReportedDamage so that an implausible report never gets to the launch
    // records.
    if (attacker && isExplosion && !IsExplosionPlausible(*this, *attacker, victim, request)) return;
    TakeReportedDamage(*this, victim, request);
    HackMoveSpeed::FlagCompensation(this);
}

void CPlayerObj::OnDamageAI(const GAMEPROTO_CS_DAMAGE_AI& request) {
    if (!MeetsMonsters(*this) || request.m_Targets.empty()) return;
    if (!IsDamageOn() || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    // A client may report for itself or for a character it drives; a slot for which FindDriven
    // finds nobody ends it here.
    CCharacter* const attacker = request.m_nAttacker == tCharacterIndex ? this : FindDriven(request.m_nAttacker);
    if (!attacker || !GetWeaponBute(request.m_nWeaponId)) return;

    TechCardHook_OnDamageAI(attacker, request);
    DamageStruct hit{.m_vSourcePos = request.m_vSourcePos, .m_tWeaponType = request.m_nWeaponId};
    // Rolled once, so all targets of one message start with the same result. For a driven attacker
    // nothing is rolled.
    hit.m_bVVIPCritical = attacker == this && RollItemEffect(*this, kAbilityShotEffect, true);
    GAMEPROTO_SC_HPINFO_AI notice;
    // As long as the request, so that both lists match by index; a target that is skipped keeps
    // its default entry.
    notice.m_Targets.resize(request.m_Targets.size());

    // Asked once, so that giving and taking away the buff agree even when the weapon in hand
    // changes meanwhile.
    const bool throws = HasThrowerInHand(*this);
    if (throws) attacker->AddBuffId(request.m_nWeaponId);
    CheckDamageMessage(request, hit, attacker, notice);
    if (throws) attacker->RemoveBuffById(request.m_nWeaponId);
    TellMonsterHealth(*attacker, notice);
    attacker->RemoveBuffById(request.m_nWeaponId);  // what the throw has given him
}

void CPlayerObj::CheckDamageMessage(const GAMEPROTO_CS_DAMAGE_AI& request, DamageStruct& hit, CCharacter* attacker,
                                    GAMEPROTO_SC_HPINFO_AI& notice) {
    const WeaponBute* const weapon = GetWeaponBute(request.m_nWeaponId);
    if (!weapon || !attacker) return;
    notice.m_nDamageOverTime = GetDamageOverTime(*weapon);
    hit.m_bNoDamageNotice = true;
    hit.m_bShowHit = false;
    bool isFirstMarked = false;
    const int launched = GetLaunchedWeapon(request.m_nDamageType, request.m_nWeaponId);

    for (std::size_t i = 0; i < request.m_Targets.size(); ++i) {
        const auto& [object, damage] = request.m_Targets[i];
        hit.m_eDamageType = GetMonsterDamageType(*weapon);
        // A bad amount ends the whole message, though the targets before it stay hurt, and
        // OnDamageAI still tells their health. The tests below skip just their own target.
        if (!HackDamageHack::CheckDamagePacket(this, request.m_nWeaponId, damage, request.m_nDamageType)) return;
        AIServerObjectBase* const monster = FindMonster(object);
        if (!monster) continue;
        // The notice has one value for all targets, so a single fireproof monster clears it for
        // the whole message. Targets behind it in the list are no longer slowed; those before it
        // already were.
        if (IsFireproof(monster->GetAIKind())) notice.m_nDamageOverTime = 0;
        if (HackDamageHack::CheckDamageSource(this, request.m_vSourcePos, object, request.m_nWeaponId, 0)) continue;
        if (IsWaveSoldierOfTeam(*monster, GetTeamRecordOfCharacter(attacker))) continue;
        // Asked last, so that a target refused above never touches the launch records. As with
        // other victims, the launch caps the claim: 300 against 120.5 gives 121.
        const std::optional<LaunchHit> cause = TakeLaunchHit(*this, attacker->tCharacterIndex, launched, object);
        if (!cause) continue;
        hit.m_fDamageAmount = std::min<float>(damage, std::ceil(cause->damage));

        MarkFirstShot(hit, isFirstMarked);
        HurtMonster(*attacker, *monster, hit);
        notice.m_Targets[i] = {object, monster->m_nHealth};
        if (notice.m_nDamageOverTime > 0) monster->ApplySlowEffect(attacker, weapon);
    }
}

bool CPlayerObj::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // During a round kick the base isn't even asked. The caller gets true in every case, so the
    // result doesn't tell whether he was hurt.
    if (!m_bRoundKick && CCharacter::ApplyDamage(attacker, hit)) TellOfDamage(attacker, hit);
    return true;
}

void CPlayerObj::TellOfDamage(HOBJECT attacker, const DamageStruct& hit) {
    // Stands before the return because the score goes out for silent hits too.
    SendAIScore();
    // TakeReportedDamage sets this flag: the client that reported the hit knows of it already, and
    // such a hit brings neither message nor knock-back.
    if (hit.m_bNoDamageNotice) return;
    if (hit.m_eDamageType == kDamageStun) RestoreSlotWeapon();

    const CCharacter* const character = FindCharacterById(attacker);
    SendToClient(
        Pack(MSG_SC_DAMAGE, GAMEPROTO_SC_DAMAGE{.m_nAttacker = character ? character->tCharacterIndex : kNoPlayer,
                                                .m_vSourcePos = hit.m_vSourcePos,
                                                .m_nDamage = TruncateToUInt8(hit.m_fDamageAmount),
                                                .m_nDamageType = static_cast<std::uint8_t>(hit.m_eDamageType),
                                                .m_nWeaponId = hit.m_tWeaponType}),
        m_hClient);
    // The base has already taken the damage off, so whoever died of it isn't thrown.
    if (m_bAlive && KnocksBack(hit)) HackKnockBack::OnHit(this);
}

/// Mutants and soldiers throw each other back.
bool CPlayerObj::KnocksBack(const DamageStruct& hit) const {
    if (!HasMutants(GetGameType())) return false;
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(kNanoClawed);
    // The mutant's skill weapon makes the comparison true, so it throws soldiers (true != false)
    // but not mutants (true != true). Any other weapon makes it false and throws only mutants.
    // Without the record nobody is thrown.
    return mutant && (hit.m_tWeaponType == mutant->NanoSkillWeaponIndex) != m_bNano;
}
