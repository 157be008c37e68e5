// The death of a character, from its last breath to the end of the round that it may bring.

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "character/nano_steps.h"
#include "character/senders.h"
#include "data/character_type.h"
#include "data/weapon_bute.h"
#include "modes/nano/expansion.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "protocol/object_messages.h"
#include "protocol/player.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "world/camping_region.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

// EndLife sets this once health is gone.
constexpr float kCorpseMass = 10000;  // nobody pushes it
// Given to the body on both horizontal axes.
constexpr float kCorpseSpeed = 0.1f;
constexpr float kQuickRespawnTime = 5;  // seconds, in the transformation and ghost matches
// Health of a human who is turned by dying in the Zeda4 modes.
constexpr int kNewNanoHealth = 2000;

// Takes the victim out of play. Everything that OnDeath does afterwards may rely on m_bAlive being
// false and health being 0.
void EndLife(CCharacter& victim, const CCharacter* killer) {
    victim.EndMatchItems();
    // A ceiling that belongs to set nano health outlasts the death.
    if (!victim.m_bNanoHealthSet) victim.m_nHealthCeiling = 0;
    victim.m_nHealth = 0;

    victim.ReturnSpecialWeapon();
    victim.RestoreSlotWeapon();
    victim.EndNanoRegainHp();

    // A death without a killer clears the handle, so no earlier attacker remains in it.
    victim.m_hLastAttacker = killer ? killer->m_hObject : HOBJECT{};
    victim.m_nKillsSinceDown = 0;
    victim.m_bAlive = false;
    g_pPhysics->SetMass(victim.m_hObject, kCorpseMass);
    victim.StopDefusing();
}

// ---- The killer's side

void CountGhostKill(CCharacter& killer, CCharacter& victim) {
    // A killer that isn't a CPlayerObj has no such counters and is passed over.
    auto* const player = dynamic_cast<CPlayerObj*>(&killer);
    if (!player || !IsGhostGameType(GetGameType())) return;
    if (GetGameType() == kGameTypeGhostElimination) player->CountGhostMatchKill(&victim);
    ++player->m_nLifeGhostKills;
}

/// A camper who has been warned can't get away by a grenade of his own team.
bool IsCamperSaved(const DeathCase& death) {
    // May be null for a character that isn't tracked.
    const Damage_CampingRecord* const camping = death.m_Victim.m_pCampingTracker.get();
    // The blow must come from a throwable weapon, and the victim must have been warned or be
    // taking camping damage already. IsByEnemy would also be false without a killer, but
    // CreditKiller asks only when there is one.
    return camping && death.m_Victim.GetFightSteps().m_bCampingRegions &&
           (camping->m_bWarning || camping->m_bDamaging) && Damage_CampingRegionManager::GetInstance().IsActive() &&
           death.m_Blow.m_pWeapon && IsThrowableSlot(*death.m_Blow.m_pWeapon) && !death.IsByEnemy();
}

// A saved camper gives the other team its point although a mate did the killing. Without a killer,
// only kDamageSuicide gives that point; a fall, for example, gives none here.
void CreditKiller(const DeathCase& death) {
    CCharacter& victim = death.m_Victim;
    if (death.m_pKiller) {
        CountGhostKill(*death.m_pKiller, victim);
        victim.CountWeaponHit(death.m_pKiller);
        if (IsCamperSaved(death)) GivePointToOtherTeam(victim);
    } else if (death.m_Blow.m_nDamageType == kDamageSuicide) {
        GivePointToOtherTeam(victim);
    }
}

// ---- Sound

bool IsWoman(const CCharacter& character, const UserInfo& user) {
    // A human boss or a hero has a body of its own, so those are asked before the character the
    // user has chosen.
    int type = 0;
    if (character.m_bHumanBoss)
        type = character.m_nHumanBossKind;
    else if (character.m_bHero)
        type = GetRoomInfo()->tNano.nHero;
    else
        type = GetCharacterTypeOfItem(user.tCharItemInfoIndex);
    const CharacterTypeBute* const record = GetCharacterTypeBute(type);
    // A type without a record counts as a man.
    return record && record->IsWoman;
}

// The special bodies come first, and the plain sounds are what remains. A nano without a row also
// falls back on "PlayerDie".
std::string GetDeathSound(const CCharacter& victim) {
    const UserInfo* const user = GetPresentUser(victim.tCharacterIndex);
    if (!user) return "PlayerDie";
    if (victim.m_bNano) {
        const HostRow row = GetNanoRow(victim);
        return row ? row.Text("death_sound") : "PlayerDie";
    }
    if (victim.m_bHumanBoss && GetGameType() == kGameTypeVazu6) return "GhostBlade_Die";
    if (victim.m_bHumanBoss && GetGameType() == kGameTypeZeda4Expansion && IsZeda4ExpansionActive())
        return "DevilHunterDeath";
    return IsWoman(victim, *user) ? "PlayerDieWoman" : "PlayerDie";
}

// ---- When the victim comes back. The other game types leave that to the round manager's books.

void SetNano3Respawn(const DeathCase& death) {
    CCharacter& victim = death.m_Victim;
    // Humans get no respawn time from this function.
    if (!victim.m_bNano) return;
    ++victim.m_nBaseLivesUsed;  // in this round
    // Each nano that falls moves the gauge by two steps.
    g_pRoundMgr->m_TeamTable.AdvanceGauge();
    g_pRoundMgr->m_TeamTable.AdvanceGauge();
    const int limit = GetRoomInfo()->tNano.nLifeLimit;
    // A limit of -1 means no limit. With a limit of 3 the third death still brings the nano back,
    // and the fourth (4 > 3) doesn't. A headshot is final at once.
    const bool isOver = death.IsHeadshot() || (limit != -1 && victim.m_nBaseLivesUsed > limit);
    g_pRoundMgr->SetNanoRespawnTime(victim.tCharacterIndex, isOver ? kNoRespawn : kQuickRespawnTime);
}

void SetZeda4Respawn(const DeathCase& death) {
    CCharacter& victim = death.m_Victim;
    if (victim.IsSpecialBodyType()) g_pRoundMgr->m_bSpecialNano = false;
    // A nano killed with a knife stays down. This is settled before the next block may turn a
    // human into a nano.
    bool comesBack = victim.m_bNano && !death.m_Blow.m_bKnifeAttack;
    // A human who dies joins the nanos and comes back as one, even after a knife attack. A human
    // boss isn't turned and stays down.
    if (!victim.m_bNano && !victim.m_bHumanBoss) {
        victim.BecomeNano(kNewNanoHealth, kNanoUsual, kNoPlayer, false, 0);
        g_pRoundMgr->m_TeamTable.AdvanceStage();
        comesBack = true;
    }
    // The row is looked up after BecomeNano, so a new nano gets the time of the kind it has
    // become. If there is no row, the respawn time isn't touched.
    if (!comesBack)
        g_pRoundMgr->SetNanoRespawnTime(victim.tCharacterIndex, kNoRespawn);
    else if (const HostRow row = GetNanoRow(victim))
        g_pRoundMgr->SetNanoRespawnTime(victim.tCharacterIndex, row.Real("respawn_time"));
    victim.m_fDamageStepAccum = 0;
}

void SetGhostRespawn(const DeathCase& death) {
    CCharacter& victim = death.m_Victim;
    // A ghost match victim comes back on the other side after five seconds, but only if somebody
    // else did it. A suicide or a death without a killer brings no respawn.
    const bool changesSide = death.m_pKiller && !death.IsSuicide();
    if (changesSide) victim.m_bFuryGhost = !victim.m_bFuryGhost;
    g_pRoundMgr->SetTimeToRespawn(victim.tCharacterIndex, changesSide ? kQuickRespawnTime : kNoRespawn,
                                  CRoundMgr::kRespawnTimeNano);
}

// Ends at the first rule that fits. The two matches with nanos and the ghost variant may change
// the victim here, so what it was before must be taken from the DeathCase.
void SetRespawn(const DeathCase& death) {
    if (!g_pRoundMgr) return;
    if (GetGameType() == kGameTypeNano3)
        SetNano3Respawn(death);
    else if (IsZeda4GameType(GetGameType()))
        SetZeda4Respawn(death);
    else if (IsGhostMatchVariant12())
        SetGhostRespawn(death);
}

// ---- The end

void StopBody(HOBJECT object) {
    LTVector velocity;
    // An object whose velocity can't be read is left as it is.
    if (!g_pPhysics->GetVelocity(object, velocity)) return;
    // The vertical speed is kept, so someone killed in the air still falls.
    g_pPhysics->SetVelocity(object, {kCorpseSpeed, velocity.y, kCorpseSpeed});
}

bool IsAnyHumanAlive() {
    // Slots can be empty, hence the test for null.
    return std::ranges::any_of(g_pCharacterMgr->GetSlots(), [](const CCharacter* character) {
        return character && character->IsPlayingPerson() && character->m_bAlive;
    });
}

/// Once nobody is left to play on, the players may vote to end the round.
void OfferDecision(GAMEPROTO_SC_PLAYERDIE& notice) {
    // The victim's m_bAlive is already false, so the last human to die doesn't count as alive.
    if (!g_pRoundMgr || IsAnyHumanAlive()) return;
    if (!HasTrait(GetGameType(), kMayVoteForRoundEnd)) return;
    // The vote is opened before the clients hear that everybody has died.
    g_pRoundMgr->StartDecisionVote();
    g_pServer->SendToAllClients(Pack(MSG_SC_AI_ALLPLAYERDIED, notice), Delivery::Guaranteed);
}

void ClearLifeState(CCharacter& victim) {
    // Both saves must come before ClearNanoParams, or there would be nothing left to save.
    victim.SaveNanoParamA();
    victim.SaveHealthCeiling();
    victim.ClearNanoParams();
    victim.m_bIgnoredByAI = false;
    victim.m_bOnRappel = false;
    victim.m_bBossSkillWeapon = false;
}

}  // namespace

// Runs a death from start to end. A null killer is allowed and stands for a death that nobody
// caused.
void CCharacter::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Makes a second deadly blow harmless: without it one death would be booked and announced
    // twice.
    if (!m_bAlive) return;
    EndLife(*this, killer);

    // Built before SetRespawn, because it keeps whether the victim was a mutant or a fury ghost.
    // Scores and IsByEnemy need those old values later.
    const DeathCase death{*this, killer, blow, GetUserNumberOfCharacter(this)};
    CreditKiller(death);
    if (m_pCampingTracker) m_pCampingTracker->Reset();  // its warnings are for the living
    // Chosen before SetRespawn, so a human who is about to turn still dies with a human sound.
    SendPlaySound(GetDeathSound(*this), m_hObject);
    DropPrimaryWeapon();
    if (IsAIGameType(GetGameType())) KeepItemAmmo(*this);
    GiveUpWeapons(*this);

    // Must come before BookDeath: the kill message sent from there makes the killer run
    // CompareSides, which in the ghost variant expects the victim to have changed sides already.
    SetRespawn(death);
    // The result goes into the notice, so the clients learn with the death whether it decided the
    // round.
    const bool decisive = BookDeath(death);
    BookDeathExperience(death);
    GAMEPROTO_SC_PLAYERDIE notice = MakeDeathNotice(death, decisive);
    g_pServer->SendToAllClients(Pack(MSG_SC_PLAYERDIE, notice), Delivery::Guaranteed);

    CreditAssists(blow.m_pWeapon, killer);
    // IsInRound also guarantees the round manager that CheckRoundEnd uses without a test.
    if (death.IsInRound()) CheckRoundEnd();
    if (m_bAlive) return;  // a rule may restart the round in place, with everybody alive

    // From here on the steps are for a body. They would strip a player whom a restart has just
    // revived.
    StopBody(m_hObject);
    OfferDecision(notice);
    SendPlayerInfoToObservers();
    SendThirdPlayerHpToAll();
    ClearLifeState(*this);
    SendSpectatorPosRot();
}

// Takes the damage from the caller, since the amount in the hit is the raw one, before
// ReduceDamage. The weapon may be null.
DeathBlow MakeDeathBlow(const DamageStruct& hit, const WeaponBute* weapon, std::int32_t damage) {
    return {.m_pWeapon = weapon,
            .m_nHitNode = hit.m_nHitNode,
            .m_nDamage = damage,
            .m_bKnifeAttack = hit.m_bKnifeAttack,
            .m_bNoHitEffects = hit.m_bNoHitEffects,
            .m_nAttackKind = hit.m_nAttackKind,
            .m_nDamageType = hit.m_eDamageType,
            .m_bSubWeaponShot = hit.m_bSubWeaponShot};
}

void CCharacter::CheckRoundEnd() { g_pRoundMgr->CheckRoundEnd(); }

// Reports a death to the rule without touching the victim's life. A missing killer becomes an
// empty handle and a missing weapon becomes kNoWeapon, so the receiver always finds those fields
// filled.
void CCharacter::SendDeathReport(CCharacter* killer, const DeathBlow& blow) {
    TellRule(Pack(DeathReportMessage{.m_hKiller = killer ? killer->m_hObject : HOBJECT{},
                                     .m_nWeaponId = blow.m_pWeapon ? blow.m_pWeapon->WeaponId : kNoWeapon,
                                     .m_nHitNode = blow.m_nHitNode,
                                     .m_nDamage = blow.m_nDamage,
                                     .m_bKnifeAttack = blow.m_bKnifeAttack,
                                     .m_bNoHitEffects = blow.m_bNoHitEffects,
                                     .m_nDamageType = blow.m_nDamageType,
                                     .m_nAttackKind = static_cast<std::uint8_t>(blow.m_nAttackKind),
                                     .m_bSubWeaponShot = blow.m_bSubWeaponShot}),
             m_hObject);
}
