/*
 * Follows a hit from the state before it to the attacker's record, and holds the checks that
 * shots, throws and kicks share. A HitVictim is made before the damage is dealt, since it notes
 * whether the character was alive and a mutant and clears his last damage. The caller then deals
 * the damage, and Describe, Book or Record compare the character with those notes. Book first asks
 * BooksHitOn whether the hit was on an enemy, which depends on the mode and the teams. The
 * remaining functions decide whether damage is on, scale or limit it, and pass it on to monsters.
 */
#include "player/attack.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/accessory_effects.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/fire.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

// For hits that the server has dealt itself, called once the damage is done. A mutant's hit on a
// soldier counts in the transformation modes even without damage; otherwise the victim must have
// lost something.
bool IsHitOnEnemy(const CPlayerObj& attacker, const CCharacter& victim) {
    const int type = GetGameType();
    if (IsTransformationGameType(type) && attacker.m_bNano && !victim.m_bNano) return true;
    if (victim.m_nLastDamageTaken <= 0) return false;
    // In ghost injection the teams don't matter: each hit that hurt counts.
    return type == kGameTypeGhostInjection || GetTeamRecordOfCharacter(&victim) != GetTeamRecordOfCharacter(&attacker);
}

/// After the hit: where a death changes the side, the victim has gone over to his killer's already.
bool IsReportedHitOnEnemy(const CPlayerObj& attacker, const CCharacter& victim) {
    const int type = GetGameType();
    if (type == kGameTypeGhostInjection && (attacker.m_bFuryGhost != victim.m_bFuryGhost || &attacker == &victim))
        return false;
    // Comes before the tests of damage and team, so here a victim who is a mutant by now counts
    // whatever his team and his damage are.
    if (type == kGameTypeNano3 && victim.m_bNano) return true;
    return attacker.IsPlayingPerson() && victim.m_nLastDamageTaken > 0 &&
           GetTeamRecordOfCharacter(&victim) != GetTeamRecordOfCharacter(&attacker);
}

}  // namespace

bool CPlayerObj::BooksHitOn(const CCharacter& victim, bool isReported) const {
    return isReported ? IsReportedHitOnEnemy(*this, victim) : IsHitOnEnemy(*this, victim);
}

// Must be made before the damage is dealt. The last damage is set to zero so that it later shows
// this hit alone, and stays zero if the hit does nothing.
HitVictim::HitVictim(HOBJECT object) : m_pCharacter(FindCharacterById(object)) {
    if (!m_pCharacter) return;
    m_bWasAlive = m_pCharacter->m_bAlive;
    m_bWasMutant = m_pCharacter->m_bNano;
    m_nDeaths = static_cast<std::uint32_t>(m_pCharacter->m_tScore[kScoreDeaths]);
    m_pCharacter->m_nLastDamageTaken = 0;
}

// Needs a character, so test the object first. Damage and death are read now, after the hit, while
// the number of deaths is the one from before it.
HitReport HitVictim::Describe(const DamageStruct& hit) const {
    return {.m_Name = m_pCharacter->GetName(),
            .m_nDamage = m_pCharacter->m_nLastDamageTaken,
            .m_bKilled = m_bWasAlive && !m_pCharacter->m_bAlive,
            .m_nWeaponId = hit.m_tWeaponType,
            .m_nHitNode = static_cast<std::uint32_t>(hit.m_nHitNode),
            .m_nVictimDeaths = m_nDeaths,
            .m_pVictim = m_pCharacter};
}

void HitVictim::Book(CPlayerObj& attacker, const DamageStruct& hit) const {
    if (!m_pCharacter || !attacker.BooksHitOn(*m_pCharacter, false)) return;
    HitReport report = Describe(hit);
    // For a mutant's hit on a human boss, the report carries the damage computed for the mutant's
    // attack instead of what the victim has lost.
    if (IsZeda4GameType(GetGameType()) && attacker.m_bNano && m_pCharacter->m_bHumanBoss)
        report.m_nDamage = TruncateToInt32(m_pCharacter->GetNanoAttackDamage(hit, &attacker));
    Record(attacker, report);
}

/// A death can make a mutant of a soldier: what counts is what the hit has found.
void HitVictim::Record(CPlayerObj& attacker, const HitReport& hit) const {
    attacker.RecordHit(hit);
    // Damage to mutants is added up for soldiers, and not between rounds. The attacker is judged
    // by what he is now, the victim by what he was.
    if (g_pRoundMgr && !g_pRoundMgr->IsBetweenRounds() && IsTransformationGameType(GetGameType()) &&
        !attacker.m_bNano && m_bWasMutant)
        attacker.AddDamageToNano(hit.m_nDamage);
}

void MarkFirstShot(DamageStruct& hit, bool& shared) {
    // At most one hit of a shot gets the mark. Three hits with the critical value 0, 1 and 1 are
    // marked false, true and false.
    hit.m_bFirstHit = !shared && hit.m_bVVIPCritical == 1;
    shared |= hit.m_bFirstHit;
}

bool IsDamageOn() {
    return g_pRoundMgr && g_pRoundMgr->m_bCountedRound && !g_pRoundMgr->m_bTeamChange &&
           !g_pRoundMgr->m_bHostExitReqSent;
}

void HideHit(ClientHit& hit) {
    SetInvalidVector(hit.m_vPoint);
    hit.m_vDirection = {};
    hit.m_nHitKind = 0;
}

AIServerObjectBase* FindMonster(HOBJECT object) {
    return g_pAIServerObjectManager ? g_pAIServerObjectManager->GetAIObjectByHandle(object) : nullptr;
}

bool MeetsMonsters(const CPlayerObj& player) {
    return IsAIGameType(GetGameType()) || IsWaveGameType(GetGameType()) || player.GetFightSteps().m_bHitsMonsters;
}

bool IsThrower(const WeaponBute& weapon) {
    return weapon.SpecialWeaponType >= kSpecialFirstThrower && weapon.SpecialWeaponType <= kSpecialLastThrower;
}

void CountBagAttack(const CPlayerObj& player) {
    UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    // The worn bag is negative until the first one is put on, so it is checked before it serves as
    // an index.
    if (user && player.m_nBag >= 0 && player.m_nBag < kBagCount) ++user->tBag[player.m_nBag].nShotCount;
}

// A running round factor multiplies, otherwise the team gauge is added. Damage 50 becomes 60 with
// a factor of 1.2, or with a gauge of 10. In the modes with stages a soldier's amount is then
// taken as a percentage: a stage value of 150 turns 60 into 90. A human boss there keeps his
// damage.
float ScaleOwnDamage(const CPlayerObj& attacker, float damage) {
    const CRoundTeamTable* const teams = GetTeamTable();
    const bool hasStages = IsZeda4GameType(GetGameType());
    if (!teams || (hasStages && attacker.m_bHumanBoss)) return damage;
    const float amount = attacker.m_bRoundFactorActive ? damage * attacker.m_fRoundFactor : damage + teams->GetGauge();
    return hasStages && !attacker.m_bNano ? static_cast<float>(amount * 0.01 * teams->GetStageTableValue()) : amount;
}

double GetDamageLimit(const WeaponBute& weapon, std::uint32_t hitPart) {
    constexpr std::uint32_t kUnknownPart = 2;  // stands for parts that a weapon has no ratio for
    const auto& ratios = weapon.DamageRatioPerNode;
    // A weapon with damage 30 and a ratio of 4 gives 120, so the limit is 132. The part comes from
    // outside and is compared with the table's size first.
    const double damage = double{weapon.AmmoDamage} * ratios[hitPart < ratios.size() ? hitPart : kUnknownPart];
    return damage + damage * 0.1;
}

std::int32_t GetClaimedDamageType(std::int32_t type) {
    return IsOneOf(type, kDamageBrokenNeck, kDamageSuicide) ? kDamageExplosion : type;
}

void HurtMonster(const CCharacter& attacker, AIServerObjectBase& monster, DamageStruct& hit) {
    // The damage must be applied first, as both calls below pass on what the monster has lost by
    // it. Without a round manager the hit ends there.
    const HOBJECT object = monster.m_hObject;
    monster.ApplyDamage(attacker.m_hObject, hit);
    if (!g_pRoundMgr) return;
    g_pRoundMgr->FilterTeamDamage(object, attacker.m_hObject, monster.m_nLastDamageTaken, hit);
    if (AccessoryEffects* const accessories = g_pRoundMgr->m_AccessoryEffects.get())
        accessories->OnHit(object, attacker.m_hObject, monster.m_nLastDamageTaken, hit);
}

void CPlayerObj::TellMonsterHealth(const CCharacter& attacker, GAMEPROTO_SC_HPINFO_AI& notice) {
    const UserInfo* const user = GetPresentUser(attacker.tCharacterIndex);
    if (!user) return;
    notice.m_nAttacker = attacker.tCharacterIndex;
    notice.m_nUserNumber = user->nUserNumber;
    // Clients get a tenth of the score, cut to a whole number: 1234 is sent as 123.
    notice.m_nScore = TruncateToInt32(attacker.m_tScore[kScoreAIKillScore] * 0.1);
    SendToClient(Pack(MSG_SC_HP_INFO_AI, notice), {});
}
