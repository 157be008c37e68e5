// How a hit takes health, and what follows from it: death, infection, credit for the attacker, notices.

#include "ai/kinds.h"
#include "ai/server_object.h"
#include "character/applied_hit.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/nano_steps.h"
#include "character/senders.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "modes/arcade/soccer.h"
#include "player/player_obj.h"
#include "protocol/hit_notices.h"
#include "protocol/nano.h"
#include "protocol/player_motion.h"
#include "rules/ai_levels.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/camping_region.h"

#include <algorithm>
#include <utility>

namespace {

bool IsRoundRunning() { return g_pRoundMgr && g_pRoundMgr->IsRoundInProgressForRule(); }

bool AreEnemies(const CCharacter& a, const CCharacter& b) {
    // In this variant the ghost flag alone parts the sides, and no round manager is needed.
    // Elsewhere nobody is an enemy without one.
    if (IsGhostMatchVariant12()) return a.m_bFuryGhost != b.m_bFuryGhost;
    return g_pRoundMgr && GetTeamRecordOfCharacter(&a) != GetTeamRecordOfCharacter(&b);
}

void AddNanoScore(CCharacter& character, int event) {
    character.AddNanoModeScore(event, GetUserNumberOfCharacter(&character));
}

// ---- What the hit looks and sounds like

/// Its name is a constant or stands in the buffer: a hit takes no memory.
std::string_view GetHitSound(const AppliedHit& applied, std::string& buffer) {
    if (applied.m_bThrowingAxe) return "ThrowingAxe_Hit";
    CCharacter& victim = applied.m_Victim;
    const DamageStruct& hit = applied.m_Hit;
    const auto keep = [&](std::string name) -> std::string_view { return buffer = std::move(name); };
    const auto bladeSound = [&](const char* name) { return keep(victim.GetItemSoundName(name, hit.m_tWeaponType)); };
    const bool blade = hit.m_eDamageType == kDamageMelee;

    if (!IsHeadNode(hit.m_nHitNode))
        return blade ? bladeSound("KnifeHit") : keep(FormatString("ProjectileHit%d", GetRandomInt(0, 4) + 1));
    // The health hasn't been taken yet, so a deadly hit is foreseen: 100 points against 100 of
    // health already count as a headshot. PlayHitSound must therefore run before TakeHealth.
    if (applied.m_nDamage >= victim.m_nHealth) return blade ? bladeSound("KnifeHeadshot") : "ProjectileHeadshot";
    if (blade) return bladeSound("KnifeHelmet");
    return applied.m_nArmorLevel == 0 ? "ProjectileArmorHelmet" : "ProjectileHelmet";
}

/// One kind of monster shakes the camera of whom it runs into.
void ShakeCamera(const AppliedHit& applied) {
    if (!IsAIGameType(GetGameType())) return;
    const auto* const player = dynamic_cast<const CPlayerObj*>(&applied.m_Victim);
    const auto* const monster = FindObject<AIServerObject>(applied.m_hAttacker);
    if (!player || !player->m_hClient || !monster || monster->GetAIKind() != kCrashingKind) return;
    const HostRow row = FindAISection();
    if (!row) return;
    GAMEPROTO_SC_CRASHJITTER jitter{.m_fStrength = row.Real("jitter_1"), .m_fSeconds = row.Real("jitter_2")};
    SendToClient(Pack(MSG_CRASH_CAMERA_JITTER, jitter), player->m_hClient);
}

// ---- Health

/// What mutants and the human boss do to each other has rules of its own. In kGameTypeVazu6 the mode has settled it.
void ApplyNanoDamageRules(AppliedHit& applied) {
    CCharacter* const attacker = applied.FindAttacker();
    if (!attacker || GetGameType() == kGameTypeVazu6) return;
    const bool hurtsBoss = IsZeda4GameType(GetGameType()) && applied.m_Victim.m_bHumanBoss;
    // A mutant's blow takes no health by itself; infection follows later in ApplyNanoAttack. The
    // human boss in the Zeda4 modes is the exception and keeps the damage.
    if (attacker->m_bNano && !hurtsBoss) applied.m_nDamage = 0;
    applied.m_Victim.GetHumanBossHitDamage(applied.m_nDamage, applied.m_Hit, attacker);
}

/// Nothing outside the slots, and for users whom nothing hurts. The user may have gone to another slot already: what
/// he has left behind can still be hurt.
void ChangeHealth(CCharacter& character, double change) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    // Only the finished sum is cut to a whole number: 100 points of health and a change of -30.5
    // leave 69.
    if (user && !user->bNoDamage) character.m_nHealth = TruncateToInt32(character.m_nHealth + change);
}

void TakeHealth(AppliedHit& applied) {
    CCharacter& victim = applied.m_Victim;
    // Must be noted before the health changes. It is capped at what was left, so 150 points
    // against 40 of health count as 40 in the scores that read it afterwards.
    victim.m_nLastDamageTaken = std::min(applied.m_nDamage, victim.m_nHealth);
    ChangeHealth(victim, -1.0 * applied.m_nDamage);
}

void CountDamageDealt(const AppliedHit& applied) {
    if (!HasTrait(GetGameType(), kCountsDamage)) return;
    CCharacter* const attacker = applied.FindAttacker();
    if (attacker && AreEnemies(*attacker, applied.m_Victim) && IsRoundRunning())
        attacker->AddMatchEntry4(applied.m_Victim.m_nLastDamageTaken);
}

// Called after each wound, but it goes on only for a victim that is alive with no health left. The
// animation and the report flag are set ahead of the rule hook, so that a death within the hook
// finds them too.
void Kill(AppliedHit& applied, bool isStrike) {
    CCharacter& victim = applied.m_Victim;
    if (victim.m_nHealth > 0 || !victim.m_bAlive) return;  // a hook may have killed it already
    if (!isStrike) victim.SetKillAnimation(applied.m_Hit);
    victim.m_bReportOnDeathFlag = applied.m_Hit.m_bReportOnDeath;
    // Tells one life from the next. The hook may kill the victim and bring him back, and with
    // m_bAlive alone this hit would then kill him a second time.
    const std::uint32_t life = victim.m_nRespawnCount;
    RuleHook_OnCharacterKilled(applied.m_hAttacker, &victim, applied.m_Hit);
    if (!victim.m_bAlive || victim.m_nRespawnCount != life) return;  // the rule's own blow has come first

    const DeathBlow blow = MakeDeathBlow(applied.m_Hit, applied.m_pWeapon, applied.m_nDamage);
    // Killer and blow are stored in place of a call to OnDeath, so the death can still be credited
    // later.
    if (victim.m_bImmortal && victim.m_tImmortalTimer.IsRunning()) {  // the rule has just let him fight on
        victim.m_hDeferredKiller = applied.m_hAttacker;
        victim.m_tDeferredDeath = blow;
        return;
    }
    // Once the timed phase is over, an ordinary hit ends in OnPlayerNoDie. A strike still goes to
    // OnDeath.
    if (!isStrike && g_pRoundMgr && g_pRoundMgr->IsTimedPhaseOver())
        victim.OnPlayerNoDie(applied.FindAttacker(), blow);
    else
        victim.OnDeath(applied.FindAttacker(), blow);
}

// ---- Between mutants and soldiers

void ApplyNanoAttack(AppliedHit& applied) {
    CCharacter* const attacker = applied.FindAttacker();
    CCharacter& victim = applied.m_Victim;
    // Only a mutant against a soldier, or the reverse, gets past this. Both flags are read after
    // Kill, as they stand by then.
    if (!attacker || !IsTransformationGameType(GetGameType()) || attacker->m_bNano == victim.m_bNano) return;
    if (!victim.m_bNano)
        victim.TakeNanoAttack(applied, *attacker);
    else if (GetGameType() == kGameTypeNano3)
        victim.AddNanoDamage(applied.m_Hit);
}

// ---- The whole hit

/// Damage counts before it kills: a death may end the round, and the awards follow at once.
void CountGivenDamage(const AppliedHit& applied) {
    CCharacter* const attacker = applied.FindAttacker();
    if (attacker && AreEnemies(*attacker, applied.m_Victim) && IsRoundRunning())
        attacker->AddTotalKillScoreFromGivenDamage(applied.m_Victim.m_nLastDamageTaken, false, true);
}

// The order of steps carries the logic. The sound needs the health from before the hit, the mutant
// rules must have their say before health is taken, and TakeHealth sets m_nLastDamageTaken, which
// the counting steps read. Counting comes before Kill, and infection comes last, so that it passes
// over a victim who has just died. A strike skips the damage count, the Wave statistics and the
// spectators' total, but still counts as given damage.
void Wound(AppliedHit& applied, bool isStrike) {
    CCharacter& victim = applied.m_Victim;
    auto amount = static_cast<float>(applied.m_nDamage);
    RuleHook_OnCharacterKilledEx(victim.m_hObject, applied.m_hAttacker, amount, victim.m_nHealth,
                                 applied.m_Hit.m_eDamageType);
    // What the hook leaves in the amount is the damage from here on.
    applied.m_nDamage = TruncateToInt32(amount);

    PlayHitSound(applied);
    ShakeCamera(applied);
    ApplyNanoDamageRules(applied);
    TakeHealth(applied);
    if (!isStrike) {
        CountDamageDealt(applied);
        RecordWaveDamageStats(&victim, applied.m_hAttacker, victim.m_nLastDamageTaken);
    }
    CountGivenDamage(applied);
    Kill(applied, isStrike);
    ApplyNanoAttack(applied);
    // The attacker is looked up afresh instead of being kept across Kill, since a death can end
    // the round, which moves and removes objects.
    if (CCharacter* const attacker = isStrike ? nullptr : applied.FindAttacker())
        attacker->SendTotalDamageToSpectator();
}

/// What every hit is followed by, also one that took nothing.
void TellOfHit(const AppliedHit& applied) {
    CCharacter& victim = applied.m_Victim;
    victim.SendPlayerInfoToObservers();
    victim.SendThirdPlayerHpToAll();
    // The flag keeps the notice from going out again with each further hit. The lower bound of 1
    // leaves out a mutant who has just died.
    if (victim.m_bNano && !victim.m_bEveOfDeath && victim.m_nHealth >= 1 && victim.m_nHealth <= kEveOfDeathHealth) {
        victim.m_bEveOfDeath = true;
        victim.SendNanoGhostEveOfDeath();
    }
    if (applied.m_nDamage != 0) SendHPInfo(victim.m_hObject, victim.m_nHealth, kNoPlayer, false, nullptr, nullptr);
}

/// Who hurts an enemy doesn't hide.
void ResetCamping(const AppliedHit& applied) {
    // The victim's fight steps decide whether camping matters, yet it is the attacker's tracker
    // that starts anew. The damage is what remained after all reductions, so a blow that came to
    // nothing doesn't help a camper.
    if (applied.m_nDamage <= 0 || !applied.m_Victim.GetFightSteps().m_bCampingRegions) return;
    if (!Damage_CampingRegionManager::GetInstance().IsActive()) return;
    CCharacter* const attacker = applied.FindAttacker();
    if (attacker && attacker->m_pCampingTracker) attacker->m_pCampingTracker->Reset();
}

void ShowHit(const AppliedHit& applied) {
    if (!IsWaveGameType(GetGameType()) || !applied.m_Hit.m_bShowHit) return;
    const auto* const player = dynamic_cast<CPlayerObj*>(applied.FindAttacker());
    // A computer player has no client to be told.
    if (player && player->m_hClient)
        SendToClient(Pack(MSG_SC_SHOW_HIT, GAMEPROTO_SC_SHOW_HIT{.m_nPlayer = player->tCharacterIndex,
                                                                 .m_hVictim = applied.m_Victim.m_hObject}),
                     player->m_hClient);
}

/// A strike comes without aim: it has fewer rules, and always kills.
void ApplyHit(CCharacter& victim, HOBJECT attacker, DamageStruct& hit, bool isStrike) {
    // Runs before the weapon is looked up, so that m_pWeapon fits the weapon id the hit has after
    // the hook.
    RuleHook_OnCharacterDamaged(&victim, attacker, hit);
    AppliedHit applied{victim, attacker, hit, GetWeaponBute(hit.m_tWeaponType)};
    applied.m_bThrowingAxe = !isStrike && IsThrowingAxe(hit, applied.m_pWeapon);
    const CCharacter* const character = applied.FindAttacker();
    const bool isByEnemy = character && AreEnemies(*character, victim);  // whom his death may make a mate
    // When ReduceDamage answers false, only the wound is left out. Observers are still told, and
    // an ordinary attacker still enters the list of damagers below.
    if (ReduceDamage(applied)) Wound(applied, isStrike);
    TellOfHit(applied);
    if (isStrike) return;
    if (isByEnemy) ResetCamping(applied);
    ShowHit(applied);
    victim.AddDamager(attacker);
}

bool IsOnSlidingWall(const CCharacter& character) {
    if (character.m_bAIObject || character.m_nCharacterKind == kCharacterComputer) return false;
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    return player && player->m_bRappelSlide;
}

}  // namespace

// A thrown axe arrives as a shot; a melee blow with the same weapon doesn't count as one.
bool IsThrowingAxe(const DamageStruct& hit, const WeaponBute* weapon) {
    return IsThrowingAxeRoom() && hit.m_eDamageType == kDamageShot && weapon && weapon->SubType == kThrowingAxe;
}

void PlayHitSound(const AppliedHit& applied) {
    if (!IsOneOf(applied.m_Hit.m_eDamageType, kDamageShot, kDamageMelee)) return;
    // The sound's name may be a view into this buffer, so it has to live until the sound is sent.
    std::string buffer;
    const std::string_view sound = GetHitSound(applied, buffer);
    // A weapon that isn't a knife and names no hit sound of its own gives an empty name for a
    // melee blow, which then stays silent.
    if (!sound.empty()) SendPlaySound(sound, applied.m_Victim.m_hObject);
}

// The caller must have made sure that a shield is left, as TakeNanoAttack does. The count goes
// down first, so the message carries what remains.
void SpendShield(CCharacter& victim, const CCharacter& mutant) {
    --victim.m_nAntiNanoShield;
    victim.SendAntiNanoShieldCount();
    victim.SendDefenseNanoAttack(mutant.tCharacterIndex);
}

void HurtHumanBoss(AppliedHit& applied, CCharacter& mutant) {
    CCharacter& boss = applied.m_Victim;
    const float damage = boss.GetNanoAttackDamage(applied.m_Hit, &mutant);
    // Wound has already taken the usual damage, so it is given back here and the mutant's damage
    // is taken in its place. With 1000 points of health, a hit of 100 has left 900; a mutant's
    // damage of 250 then makes it 900 + 100 - 250 = 750.
    if (boss.m_bAlive) ChangeHealth(boss, 1.0 * applied.m_nDamage - damage);
    if (boss.m_nHealth > 0) return;
    AddNanoScore(mutant, mutant.IsSpecialBodyType() ? kScoresBossKillsHumanBoss : kScoresKillsHumanBoss);
    mutant.SendAIScore();
    DeathBlow blow = MakeDeathBlow(applied.m_Hit, applied.m_pWeapon, applied.m_nDamage);
    blow.m_nDamageType = 0;
    boss.OnDeath(&mutant, blow);
}

// Turns a living soldier and then scores it by mode. In modes the switch doesn't name, no points
// are added, though the mutant's score is still sent.
void Infect(CCharacter& victim, CCharacter& mutant) {
    // Noted before the change, because the score for a hero is settled only after the victim has
    // become a mutant.
    const bool wasHero = victim.m_bHero;
    // The mutant's present health is halved in whole numbers: 2501 gives 1250.
    victim.BecomeNano(mutant.m_nHealth / 2, kNanoUsual, mutant.tCharacterIndex, true, 0);
    victim.CountWeaponHit(&mutant);
    mutant.OnAbsorbDeadNano(false, false);
    switch (GetGameType()) {
        case kGameTypeNano:
            AddNanoScore(victim, kScoresInfected);
            AddNanoScore(mutant, kScoresInfects);
            break;
        case kGameTypeNano3:
            AddNanoScore(victim, kScoresInfected);
            AddNanoScore(mutant, wasHero ? kScoresInfectsHero : kScoresInfects);
            break;
        // Here only the mutant scores, and each infection moves the team table on by a stage.
        case kGameTypeZeda4Expansion:
        case kGameTypeZeda4:
            AddNanoScore(mutant, mutant.IsSpecialBodyType() ? kScoresBossInfects : kScoresInfects);
            if (g_pRoundMgr) g_pRoundMgr->m_TeamTable.AdvanceStage();
            break;
    }
    mutant.SendAIScore();
}

// Answers a reference to one shared constant, so callers may keep it.
const FightSteps& CCharacter::GetFightSteps() const {
    static constexpr FightSteps kUsual;
    return kUsual;
}

// The checks stop at the first that refuses. The guard in the middle writes to the log, so a hit
// refused for a pending soccer goal leaves no entry there.
bool CCharacter::RefusesHit(HOBJECT attacker, const DamageStruct& hit) {
    return (IsSoccerMap() && IsSoccerGoalPending()) || !CheckTeamMatchDamageGuard(attacker, hit) ||
           IsOnSlidingWall(*this);
}

// False means that nothing happened at all: no hook, no notice, no entry among the damagers. True
// means only that the hit was dealt with; it may still have taken no health.
bool CCharacter::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    if (!m_bAlive || m_bSuperMode || RefusesHit(attacker, hit)) return false;
    ApplyHit(*this, attacker, hit, false);
    return true;
}

// Each melee blow has at most one of three effects, in this order: it costs a shield, hurts the
// human boss or infects. A shield thus also covers the boss. This runs after Kill, so the last
// test keeps someone who died of the same blow from being infected.
void CCharacter::TakeNanoAttack(AppliedHit& applied, CCharacter& mutant) {
    if (applied.m_Hit.m_eDamageType != kDamageMelee) return;
    if (m_nAntiNanoShield > 0)
        SpendShield(*this, mutant);
    else if (m_bHumanBoss)
        HurtHumanBoss(applied, mutant);
    else if (m_bAlive)
        Infect(*this, mutant);
}

// Doesn't ask RefusesHit: neither the protection at the round's start nor a pending goal nor a
// sliding wall stops a strike. Super mode still does.
bool CCharacter::ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* /*kills*/) {
    if (!m_bAlive || m_bSuperMode) return false;
    ApplyHit(*this, attacker, hit, true);
    return true;
}

std::string CCharacter::GetItemSoundName(std::string_view defaultName, std::uint16_t weaponId) {
    const WeaponBute* const weapon = g_pServer->GetHostTable(kOptionsTable) ? GetWeaponBute(weaponId) : nullptr;
    if (!weapon) return std::string(defaultName);
    const bool usesDefault = weapon->KnifeHitSoundName.empty() && weapon->WeaponClass == kWeaponClassKnife;
    return std::string(usesDefault ? defaultName : weapon->KnifeHitSoundName.View());
}
