/*
 * Runs the parasite and the change into a mutant for one character, held as m_Self. A mutant's
 * grenade comes in through DivertHitOnSoldier and starts an infection; hits by soldiers then wear
 * the parasite down, while UpdateParasite watches the clock. When the time is up, either a shield
 * is spent or BecomeNano leads to TransformIntoNano. The messages and the transformation read the
 * parasite's state, so an infection is cleared only after them. Tunable values and statistics
 * belong to the one rule object.
 */
#include "modes/nano/expansion_fighter.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/nano_steps.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "modes/nano/expansion_rule.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/rappel_area.h"

#include <algorithm>

namespace {

constexpr int kLastLevelNano = 24;
constexpr float kUsualUpdateInterval = 2;  // seconds, of all characters

/// What MSG_SC_ZEDA4EX_PARASITE_INFECTION_INDEX is about.
enum ParasiteNews { kParasiteBegins = 1, kParasiteShotOut = 2, kParasiteWardedOff = 3 };

GameRule_Zeda4ModeExpansion& Rule() { return GameRule_Zeda4ModeExpansion::GetInstance(); }

/// For each step of an infection, and for ending one: as much as for a kill.
void Reward(CCharacter& character) {
    const int user = GetUserNumberOfCharacter(&character);
    if (user == -1) return;
    character.AddNanoModeScore(kScoresKillsHuman, user);
    character.SendAIScore();
}

/// The kinds of two other modes count as those of this one.
constexpr int GetOwnKind(int nanoId) {
    // 16 to 18 and 19 to 21 both map to 22 to 24, so 17 and 20 each become 23. Other numbers stay
    // as they are.
    if (nanoId >= 16 && nanoId <= 18) return nanoId + 6;
    return nanoId >= 19 && nanoId <= 21 ? nanoId + 3 : nanoId;
}

/// Who was a mutant before becomes one of the highest.
void SetHighestHealth(CCharacter& character, int nanoId) {
    // Kept from before ApplyNanoHealth. If no health comes of that call, he gets this old ceiling,
    // or 1 if it was 0, so that he isn't left without any.
    const int before = character.m_nHealthCeiling;
    ApplyNanoHealth(character, nanoId, nanoId == kNanoTerminator);
    if (nanoId == kNanoTerminator)
        character.m_nHealth = std::max(character.m_nHealth, Rule().Tuning().m_nTerminatorHealth);
    if (character.m_nHealth <= 0) character.m_nHealth = std::max(before, 1);  // without a table
    if (character.m_nHealthCeiling <= 0) character.m_nHealthCeiling = character.m_nHealth;
}

}  // namespace

bool IsParasiteInfected(const CCharacter* character) {
    const auto* const fighter = dynamic_cast<const ExpansionFighter*>(character);
    return fighter && fighter->IsInfected();
}

// ---- The parasite

void ExpansionFighter::ClearParasite() {
    // Assigning a new state to the base part puts back each field not named here as well, among
    // them the timer, the infector and the weapon.
    static_cast<ParasiteState&>(*this) = {.m_nParasiteHealth = Rule().Tuning().m_nParasiteHealth};
}

void ExpansionFighter::StartParasiteInfection(CCharacter& mutant, std::uint16_t weaponId) {
    // Another grenade doesn't heal a parasite that has already been shot at, but the infector, the
    // health after turning and the clock are all set anew.
    if (!m_bInfected) m_nParasiteHealth = Rule().Tuning().m_nParasiteHealth;
    m_bInfected = true;
    // Half of what the mutant has now, whatever becomes of him by the end: 5001 gives 2500.
    m_nTurningHealth = mutant.m_nHealth / 2;
    m_nInfector = mutant.tCharacterIndex;
    m_hInfector = mutant.m_hObject;
    m_nRemover = kNoPlayer;
    m_nParasiteWeapon = weaponId;
    m_InfectionTimer.Start(ToMilliseconds(Rule().Tuning().m_fInfectionTime));
    WaitForParasite();
    Reward(mutant);
    Rule().AddExpansionStat(ExpansionStat::InfectionsStarted);
}

float ExpansionFighter::GetInfectionTimeLeft() const {
    // Unsigned subtraction stays right when the millisecond counter wraps around. The passed time
    // is capped at the duration, so an overdue infection has 0 left: with a duration of 15000,
    // 15200 count as 15000.
    const std::uint32_t passed = g_pServer->Milliseconds() - m_InfectionTimer.m_nStart;
    return static_cast<float>(m_InfectionTimer.m_nDuration - std::min(passed, m_InfectionTimer.m_nDuration)) / 1000;
}

/// He is updated in time for its end.
void ExpansionFighter::WaitForParasite() const {
    const float left = GetInfectionTimeLeft();
    // Only the last stretch needs its own update: with 1.5 seconds left he is updated after 1.5
    // instead of the usual 2. An overdue end is still asked for a millisecond ahead.
    if (left < kUsualUpdateInterval) g_pServer->SetNextUpdate(m_Self.m_hObject, std::max(left, 0.001f));
}

void ExpansionFighter::UpdateParasite() {
    if (!m_bInfected) return;
    m_InfectionTimer.Update(g_pServer->Milliseconds());
    if (!m_InfectionTimer.m_bDone) return WaitForParasite();
    // One shield pays for one infection and he stays a soldier; without any he turns.
    if (m_Self.m_nAntiNanoShield == 0) return FinishInfection();

    --m_Self.m_nAntiNanoShield;
    m_Self.SendAntiNanoShieldCount();
    m_Self.SendDefenseNanoAttack(m_nInfector);
    // The message below sends the remover as the other player, and here nobody shot the parasite
    // out.
    m_nRemover = kNoPlayer;
    SendParasiteInfectionIndex(false, kParasiteWardedOff);
    ClearParasite();
}

void ExpansionFighter::FinishInfection() {
    // Comes before ClearParasite, since TransformIntoNano sends m_nParasiteWeapon along. He turns
    // even if the infector can't be found any more; then only the reward, the absorbing and the
    // advance of the stage are left out.
    m_Self.BecomeNano(m_nTurningHealth, kNanoUsual, m_nInfector, true, 0);
    if (CCharacter* const infector = FindCharacterById(m_hInfector)) {
        Reward(*infector);
        infector->OnAbsorbDeadNano(false, true);
        if (g_pRoundMgr) g_pRoundMgr->m_TeamTable.AdvanceStage();
    }
    ClearParasite();
    Rule().AddExpansionStat(ExpansionStat::InfectionsCompleted);
}

void ExpansionFighter::TellOfParasite(HCLIENT newcomer) const {
    if (m_bInfected) SendParasiteInfectionIndex(true, kParasiteBegins, newcomer);
}

void ExpansionFighter::SendParasiteInfectionIndex(bool infected, int kind, HCLIENT client) const {
    const float time = infected ? GetInfectionTimeLeft() : Rule().Tuning().m_fInfectionTime;
    SendToClient(Pack(MSG_SC_ZEDA4EX_PARASITE_INFECTION_INDEX,
                      GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX{.m_nKind = static_cast<std::uint8_t>(kind),
                                                                    .m_nOther = infected ? m_nInfector : m_nRemover,
                                                                    .m_nPlayer = m_Self.tCharacterIndex,
                                                                    .m_bInfected = infected,
                                                                    .m_fTime = time}),
                 client);
}

// ---- Hits on a soldier

bool ExpansionFighter::DivertHitOnSoldier(AppliedHit& applied) {
    CCharacter* const attacker = applied.FindAttacker();
    if (!attacker) return false;
    if (attacker->m_bNano) {
        // Of the hits by mutants only explosions are handled here; the others take their usual
        // course.
        if (applied.m_Hit.m_eDamageType != kDamageExplosion) return false;
        TakeMutantGrenade(applied, *attacker);
        return true;
    }
    // What he does to himself without an explosion, such as a fall, passes the parasite by. His
    // own explosion doesn't, and so it can free him.
    const bool isFall = attacker == &m_Self && applied.m_Hit.m_eDamageType != kDamageExplosion;
    if (!m_bInfected || isFall) return false;
    WearDownParasite(applied, *attacker);
    return true;
}

/// His own health isn't touched.
void ExpansionFighter::WearDownParasite(const AppliedHit& applied, CCharacter& soldier) {
    // An explosion skips the count and removes the parasite at once. Other hits are subtracted: of
    // 200, a hit of 80 leaves 120 and the infection goes on.
    if (applied.m_Hit.m_eDamageType != kDamageExplosion) {
        int damage = applied.m_nDamage;
        if (damage <= 0) return;
        if (soldier.m_bHumanBoss) GetHumanBossDamage(damage, applied.m_Hit);
        m_nParasiteHealth -= damage;
        if (m_nParasiteHealth > 0) {
            m_Self.m_nLastDamageTaken = TruncateToInt32(applied.m_Hit.m_fDamageAmount);  // the shooter sees it
            return;
        }
    }
    m_nRemover = soldier.tCharacterIndex;
    if (auto* const remover = dynamic_cast<ExpansionFighter*>(&soldier)) remover->OnParasiteRemoved();
    SendParasiteInfectionIndex(false, kParasiteShotOut);
    ClearParasite();
    Reward(soldier);
}

void ExpansionFighter::TakeMutantGrenade(AppliedHit& applied, CCharacter& mutant) {
    if (m_Self.m_bHumanBoss) {
        const int damage = TruncateToInt32(m_Self.GetNanoAttackDamage(applied.m_Hit, &mutant));
        m_Self.m_nLastDamageTaken = std::min(damage, m_Self.m_nHealth);
        applied.m_nDamage = 0;  // nothing of it was taken yet
        HurtHumanBoss(applied, mutant);
        applied.m_nDamage = damage;
        return;
    }
    // Whoever isn't a human boss loses no health to the grenade. He is infected only if the weapon
    // is a parasite grenade and the rule grants this mutant the infection.
    applied.m_nDamage = 0;
    if (!applied.m_pWeapon || applied.m_pWeapon->SubType != kParasiteGrenade) return;
    if (!Rule().UseParasiteGrenadeInfection(mutant.tCharacterIndex)) return;
    StartParasiteInfection(mutant, applied.m_Hit.m_tWeaponType);
    SendParasiteInfectionIndex(true, kParasiteBegins);
}

// ---- Mutants

void ExpansionFighter::TransformIntoNano(int health, int nanoId, std::uint8_t infector, bool notify, int value) {
    nanoId = GetOwnKind(nanoId);
    // Here m_bNanoHealthSet still tells of an earlier transformation, because this one sets it
    // only near the end. Moving that line up would make each boss look like one who returns.
    const bool isBoss = IsBossNano(nanoId), returnsAsBoss = isBoss && m_Self.m_bNanoHealthSet;
    m_Self.ReturnSpecialWeapon();
    if (returnsAsBoss && nanoId > kLastLevelNano)
        SetHighestHealth(m_Self, nanoId);
    else
        SetNanoHealth(m_Self, health, nanoId);
    if (isBoss && g_pRoundMgr) g_pRoundMgr->m_bSpecialNano = true;

    m_Self.m_bNano = true;
    m_Self.m_bEveOfDeath = false;
    m_Self.m_tNanoTimer = {};
    m_Self.m_nNanoCharacterId = nanoId;
    if (notify) {
        SendNano({}, infector, value, m_nParasiteWeapon);
        m_Self.FillExtraArmor();
    }
    // A boss who returns with a kind up to 24 keeps the parameters he had; everybody else gets
    // those of his kind.
    if (!returnsAsBoss || nanoId > kLastLevelNano) m_Self.SetNanoKind(nanoId);
    m_Self.m_bNanoParamSet = true;
    m_Self.SendNanoPoint();
    if (infector == kNoPlayer) m_Self.SendNanoAbilityAndSkill(nanoId);

    m_Self.m_bNanoHealthSet = true;
    ResetMoveChecks(m_Self);
    m_Self.m_bAltWeapon = false;
    LetRopeGo(m_Self);
}

bool ExpansionFighter::SetKindOfExpansion(int nanoId) {
    constexpr struct {
        int m_nFirstKind, m_nSecondKind, m_nPoints, m_nNextPoints;
    } kLevels[] = {{22, 31, 0, 0}, {23, 32, 2, 5}, {24, 33, 5, 10}};
    // Both kinds of a row share a level: 23 and 32 each get 2 and 5. For a kind found in no row,
    // false sends the caller on to the base class.
    for (const auto& level : kLevels) {
        if (nanoId != level.m_nFirstKind && nanoId != level.m_nSecondKind) continue;
        m_Self.m_nNanoParamA = level.m_nPoints;
        m_Self.m_nNanoParamB = level.m_nNextPoints;
        m_Self.m_bNanoParamSet = true;
        return true;
    }
    return false;
}

void ExpansionFighter::SendNano(HCLIENT client, std::uint8_t infector, int value, std::uint16_t weaponId) const {
    SendToClient(
        Pack(MSG_SC_ZEDA4EX_NANOGHOST_INDEX,
             GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX{.m_nPlayer = m_Self.tCharacterIndex,
                                                  .m_nInfector = infector,
                                                  .m_nNanoId = static_cast<std::uint8_t>(m_Self.m_nNanoCharacterId),
                                                  .m_nMaxHealth = static_cast<std::uint16_t>(m_Self.m_nHealthCeiling),
                                                  .m_nValue = value,
                                                  .m_nWeaponId = weaponId}),
        client);
}

void ExpansionFighter::SendNanoTo(HCLIENT client, int value) const {
    if (!m_Self.m_bNano) return;
    SendNano(client, kNoPlayer, value, kNoWeapon);
    if (auto* const player = dynamic_cast<CPlayerObj*>(&m_Self); player && player->IsPlayingPerson())
        HackMoveSpeed::Reset(player);
}

void ExpansionFighter::FinishDeath(CCharacter* killer, const DeathBlow& blow) {
    ClearParasite();
    if (m_Self.m_bNano && m_Self.m_nNanoCharacterId == kNanoTerminator)
        m_Self.m_nNanoCharacterId = kNanoFallenTerminator;
    // The killer recovers only after a death by knife that really took place. If he is null or no
    // ExpansionFighter, the cast gives null and nothing more happens.
    if (m_Self.m_bAlive || !blow.m_bKnifeAttack) return;
    if (auto* const fighter = dynamic_cast<ExpansionFighter*>(killer)) fighter->HumanBossRecovery();
}
