/*
 * Keeps a player's parasites, boss health and right to the terminator in step with rounds, lives
 * and events. Two events lead to OfferArchDevilTerminator: a soldier becoming the human boss, and
 * a mutant absorbing the dead. Whichever comes last brings the offer, since the rule needs its
 * boss flag and the mutant his right. The client's answer arrives through OnMessage and is checked
 * again before he changes. Skill state is wiped when a life begins or ends, while the right and
 * the parasites left carry over until BeginRound.
 */
#include "modes/nano/expansion_player.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/nano_steps.h"
#include "equipment/weapon.h"
#include "modes/nano/expansion.h"
#include "modes/nano/expansion_rule.h"
#include "player/dispatch.h"
#include "protocol/nano.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(GamePlayer_Zeda4ModeExpansion);

namespace {

constexpr int kTerminatorPoints = 4;  // who has grown further may become one
constexpr int kParasiteGone = 0;      // of MSG_SC_ZEDA4EX_PARASITE_INFECTION_INDEX

// What counts differently here.
constexpr NanoEvent kBossKill{.m_nKills = 3, .m_nArmedKills = 4, .m_bCountsForLife = true, .m_bPaysEachKill = true};
constexpr NanoEvent kBossMutantKill{.m_nKills = 3, .m_bPaysEachKill = true, .m_bPaysAsSingleKills = true};

constexpr ClientRequest kRequests[] = {
    {MSG_CS_ZEDA4EX_SWITCH_ARCH_DEVIL_TERMINATOR, Answer<&GamePlayer_Zeda4ModeExpansion::OnSwitchArchDevilTerminator>},
};

GameRule_Zeda4ModeExpansion& Rule() { return GameRule_Zeda4ModeExpansion::GetInstance(); }

// Starts a message with the player's slot in 8 bits; callers append their own fields after it, as
// HumanBossRecovery does.
MessageWriter PackPlayer(MessageNumber number, const CCharacter& character) {
    MessageWriter message = Pack(number);
    message.WriteBits(character.tCharacterIndex, 8);
    return message;
}

}  // namespace

void GamePlayer_Zeda4ModeExpansion::OnMessage(HOBJECT sender, MessageReader message) {
    // A copy, so that reading the 16-bit number does not move message, which the base class has to
    // read from its start when HandleRequest declines.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, number, body)) CPlayerObj::OnMessage(sender, message);
}

// ---- From life to life

void GamePlayer_Zeda4ModeExpansion::BeginRound() {
    // A tuning of 0 leaves none, and TakesSkillWeapon then refuses the grenade.
    m_nParasitesLeft = Rule().Tuning().m_nParasitesPerRound;
    m_bMayBeTerminator = m_bTerminatorOffered = false;
}

void GamePlayer_Zeda4ModeExpansion::InitialUpdate(void* data, float value, bool aiObject) {
    ExpansionCharacter::InitialUpdate(data, value, aiObject);
    BeginRound();
    // The cast assigns the ExpansionSkills part alone: its members go back to their initializers,
    // and the parasites just handed out stay.
    static_cast<ExpansionSkills&>(*this) = {};
}

void GamePlayer_Zeda4ModeExpansion::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    ExpansionCharacter::Respawn(nano, option, respawnCode);
    // Parasites and the terminator's right are left as they are: a new life in the same round
    // brings no new ones.
    m_nBossHealth = 0;
    m_anSpareWeapon[kSpareNanoWeapon] = kNoWeapon;
    static_cast<ExpansionSkills&>(*this) = {};
}

bool GamePlayer_Zeda4ModeExpansion::ResumedRespawn(bool nano) {
    const bool isKnown = ExpansionCharacter::ResumedRespawn(nano);
    static_cast<ExpansionSkills&>(*this) = {};
    return isKnown;
}

void GamePlayer_Zeda4ModeExpansion::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    ExpansionCharacter::OnDeath(killer, blow);
    static_cast<ExpansionSkills&>(*this) = {};
}

// ---- Soldiers

void GamePlayer_Zeda4ModeExpansion::OnParasiteRemoved() {
    ++m_nParasitesRemoved;
    if (CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(m_nCurrentWeaponSlot))) {
        weapon->FillUp();
        SendAIShotInfo();
    }
    if (m_hClient) SendToClient(Pack(MSG_SC_ZEDA4EX_DEFENCE_PARASITE_BOMB), m_hClient);
}

void GamePlayer_Zeda4ModeExpansion::BecomeHumanBoss(int health) {
    if (m_bHumanBoss) return;
    // The parasite goes first, so that its carrier does not still turn into a mutant as the boss.
    ClearParasite();
    SendParasiteInfectionIndex(false, kParasiteGone);
    ExpansionCharacter::BecomeHumanBoss(health);
    if (!m_bHumanBoss) return;  // there is no table for him
    // What he begins with is the ceiling for each later recovery.
    m_nBossHealth = m_nHealth;
    // Must be set before the offer, which CanActivateArchDevilTerminator refuses without a boss.
    // The boss's death does not clear it here; StartMatch does.
    Rule().m_bHumanBoss = true;
    OfferArchDevilTerminator();
}

void GamePlayer_Zeda4ModeExpansion::HumanBossRecovery() {
    if (!m_bHumanBoss || !m_bAlive) return;
    const int recovery = Rule().Tuning().m_nBossRecovery;
    // With a ceiling of 5000, health of 4800 and a recovery of 500, he ends at 5000. The notice
    // still names 500, not the 200 gained.
    m_nHealth = std::min(CappedSum(m_nHealth, recovery), m_nBossHealth);
    MessageWriter notice = PackPlayer(MSG_SC_ZEDA4EX_HUMANBOSS_RECOVER_HP, *this);
    notice.WriteBits(static_cast<std::uint32_t>(m_nHealth), 16);
    notice.WriteBits(static_cast<std::uint32_t>(recovery), 32);
    SendToClient(notice, {});
    SendThirdPlayerHpToAll();
}

bool GamePlayer_Zeda4ModeExpansion::BooksHitOn(const CCharacter& victim, bool isReported) const {
    // What the base class books stays booked. Beyond that only hits on an infected victim count:
    // reported ones if damage was taken and the expansion is active, others if the shooter is no
    // mutant.
    if (CPlayerObj::BooksHitOn(victim, isReported)) return true;
    if (victim.m_nLastDamageTaken <= 0 && isReported) return false;
    return IsParasiteInfected(&victim) && (isReported ? IsZeda4ExpansionActive() : !m_bNano);
}

/// Only soldiers do less at first.
float GamePlayer_Zeda4ModeExpansion::AdjustReportedDamage(std::uint16_t damage) const {
    return m_bNano ? damage : CPlayerObj::AdjustReportedDamage(damage);
}

void GamePlayer_Zeda4ModeExpansion::AddNanoModeScore(int event, int userNumber) {
    if (event != kScoresBossKillsHumanBoss && event != kScoresHumanBossKillsBoss)
        return CPlayerObj::AddNanoModeScore(event, userNumber);
    if (g_pRoundMgr && g_pRoundMgr->m_bCountedRound)
        BookNanoEvent(*this, userNumber, event == kScoresHumanBossKillsBoss ? kBossMutantKill : kBossKill);
}

// ---- The terminator

void GamePlayer_Zeda4ModeExpansion::OnAbsorbDeadNano(bool absorbed, bool byDamage) {
    CPlayerObj::OnAbsorbDeadNano(absorbed, byDamage);
    // Read after the base class has handled the absorption. A value of 5 earns the right, 4 does
    // not, and |= keeps it if the value falls later.
    m_bMayBeTerminator |= m_nNanoParamA > kTerminatorPoints;
    OfferArchDevilTerminator();
}

void GamePlayer_Zeda4ModeExpansion::OfferArchDevilTerminator() {
    if (!Rule().CanActivateArchDevilTerminator()) return;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        // Null for an empty slot as well as for a character of another class.
        auto* const player = dynamic_cast<GamePlayer_Zeda4ModeExpansion*>(character);
        if (!player || !player->IsPlayingPerson() || !player->m_hClient) continue;
        if (!player->m_bMayBeTerminator || player->m_bTerminatorOffered) continue;
        // One offer a round for each player, though this runs again with each absorption. Several
        // mutants may hold an offer at the same time.
        player->m_bTerminatorOffered = true;
        SendToClient(PackPlayer(MSG_SC_ZEDA4EX_ACTIVATE_ARCH_DEVIL_TERMINATOR, *player), player->m_hClient);
        Rule().AddExpansionStat(ExpansionStat::TerminatorOffers);
    }
}

void GamePlayer_Zeda4ModeExpansion::OnSwitchArchDevilTerminator() {
    if (!m_bAlive || !m_bNano || !m_bMayBeTerminator || !m_bTerminatorOffered) return;
    if (!Rule().CanActivateArchDevilTerminator()) return;
    // The first to accept closes it for the others: their answers, and any further offers, now
    // fail in CanActivateArchDevilTerminator.
    Rule().m_bTerminatorDecided = true;
    BecomeNano(0, kNanoTerminator, kNoPlayer, true, 0);
    SendToClient(PackPlayer(MSG_SC_ZEDA4EX_APPEAR_ARCH_DEVIL_TERMINATOR, *this), {});
    Rule().AddExpansionStat(ExpansionStat::Terminators);
}
