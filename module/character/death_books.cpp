// How a death counts: for the round, the killer, and the victim's experience.

#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/nano_steps.h"
#include "data/weapon_bute.h"
#include "modes/arcade/tagging.h"
#include "protocol/message_fields.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr float kBrokenNeckTime = 2;  // seconds, until the respawn

// Counts the death on the victim's own score, if the round counts.
void CountDeath(const DeathCase& death) {
    CCharacter& victim = death.m_Victim;
    if (!g_pRoundMgr->m_bCountedRound) return;
    if (IsTransformationGameType(GetGameType())) {
        // Goes by what the victim was when it died; by now SetZeda4Respawn may have made a human a
        // nano.
        victim.AddNanoModeScore(death.m_bWasMutant ? kScoresMutantDies : kScoresHumanDies, death.m_nUserNumber);
        return;
    }
    if (!death.IsByBomb()) ++victim.m_tScore[kScoreDeaths];
    // Adds to the plain death above, so a headshot raises both scores.
    if (death.IsHeadshot()) ++victim.m_tScore[kScoreHeadDeaths];
}

/// Where the dead come back, the deaths alone say when a team had its last one. Elsewhere some of them may have left.
bool IsAnybodyLeft(std::uint8_t team) {
    // The range test protects the index, because a character without a team may have a record
    // beyond the table.
    return !RespawnsInRound(*GetRoomInfo()) && team < kMaxPlayers && CountLivingByTeam(*g_pRoundMgr)[team] > 0;
}

// Needs a round manager, which BookDeath has made sure of.
void CountTeamDeath(const DeathCase& death) {
    CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    const std::uint8_t team = GetTeamRecordOfCharacter(&death.m_Victim);
    teams.AddDeath(team);
    // This death is already included: in a team of four the fourth one qualifies, unless
    // IsAnybodyLeft still finds somebody living. IsByEnemy being true also means that m_pKiller
    // isn't null.
    if (death.IsByEnemy() && death.m_Victim.GetFightSteps().m_bMarksLastKill &&
        teams.GetDeaths(team) >= teams.GetTeamPlayerCount(team) && !IsAnybodyLeft(team))
        death.m_pKiller->m_tMatchRecord.m_bKilledLast = true;
}

/// Who has already fallen adds nothing.
bool AddsToStreak(CCharacter& victim) {
    // Only persons in kGameTypeTagging can be ruled out here; a bot always adds.
    return GetGameType() != kGameTypeTagging || !victim.IsPlayingPerson() || !IsGroggyTimeOver(&victim);
}

/// The more such deaths in a row, the more one costs: `event` is that of the first one.
int GetRunEvent(int event, std::uint32_t run) { return event + static_cast<int>(std::min(run, 4u)) - 1; }

void BookHeadshotDeath(const DeathCase& death) {
    // Grows in every mode, though only kGameTypeDeathMatch lets it change the event. A suicide
    // sets it back to 0.
    const std::uint32_t run = ++death.m_Victim.m_nHeadshotDeathRun;
    const int type = GetGameType();
    CEPMgr& books = g_pRoundMgr->m_EPMgr;
    if (type == kGameTypeDeathMatch)
        books.CalcEventEP(death.m_nUserNumber, GetRunEvent(kEPHeadShotKilled, run));
    else if (HasTrait(type, kBooksHeadshotDeaths))
        books.CalcEventEP(death.m_nUserNumber, kEPHeadShotKilled);
}

}  // namespace

// False without a killer.
bool DeathCase::IsByEnemy() const {
    if (!m_pKiller) return false;
    // Compares with the victim's side at death. If a fury ghost kills one who isn't,
    // SetGhostRespawn makes both fury ghosts, and the present flags would call them mates.
    if (IsGhostMatchVariant12()) return m_pKiller->m_bFuryGhost != m_bWasFuryGhost;
    return GetTeamRecordOfCharacter(m_pKiller) != GetTeamRecordOfCharacter(&m_Victim);
}

bool DeathCase::IsByBomb() const { return m_Blow.m_pWeapon && m_Blow.m_pWeapon->TargetSlot == kTargetSlotBomb; }

// A bomb may go off when the round is no longer in progress, and its deaths still count.
bool DeathCase::IsInRound() const { return g_pRoundMgr && (IsByBomb() || g_pRoundMgr->IsRoundInProgressForRule()); }

// A suicide looks the same to the round manager as a death without a killer.
std::uint8_t DeathCase::GetKillerSlot() const {
    return m_pKiller && !IsSuicide() ? m_pKiller->tCharacterIndex : kNoPlayer;
}

// Sends the killer the facts of the kill, since it keeps its own books in ObjectMessageFn.
void TellKiller(const DeathCase& death, ObjectMessage number) {
    CCharacter& victim = death.m_Victim;
    CCharacter* const killer = death.m_pKiller;
    // The killer must still be the character registered under its handle; one that has left hears
    // nothing.
    if (!killer || death.IsSuicide() || FindCharacterById(killer->m_hObject) != killer) return;

    const WeaponBute* const weapon = death.m_Blow.m_pWeapon;
    KillRecord kill;
    kill.m_bHeadshot = death.IsHeadshot();
    // True if the victim's rank number is at most the killer's, equal ranks included.
    kill.m_bMission = victim.m_tMissionProgress.m_nRank <= killer->m_tMissionProgress.m_nRank;
    kill.m_bVictimNano = death.m_bWasMutant;
    kill.m_bStreak = AddsToStreak(victim);
    // Without a weapon these fields keep the defaults of KillRecord.
    if (weapon) {
        kill.m_nTargetSlot = static_cast<std::int8_t>(weapon->TargetSlot);
        kill.m_nWeaponId = weapon->WeaponId;
        kill.m_bVVIPBuff = killer->HasVVIPBuff(weapon);
    }
    kill.m_bKnifeAttack = death.m_Blow.m_bKnifeAttack;
    kill.m_bVictimSpecialBody = victim.IsSpecialBodyType();
    kill.m_nDamageType = static_cast<std::uint16_t>(death.m_Blow.m_nDamageType);
    kill.m_nAttackKind = static_cast<std::uint16_t>(death.m_Blow.m_nAttackKind);

    MessageWriter message = Pack(number);
    FieldWriter ar(message);
    // The two messages differ in their fields, so each number must go with the set that BookKill
    // or BookKnockDown reads.
    if (number == kObjectMessageKnockDown)
        kill.KnockDownFields(ar);
    else
        kill.Fields(ar);
    // The victim is named as the sender; that is how the killer learns whom it has killed.
    g_pServer->SendToObject(message, victim.m_hObject, killer->m_hObject);
}

void GivePointToOtherTeam(const CCharacter& victim) {
    const std::uint8_t team = GetTeamRecordOfCharacter(&victim);
    // Only teams 0 and 1 have an opposite, so any other record gives no point.
    if (g_pRoundMgr && team <= 1) g_pRoundMgr->m_TeamTable.AddRoundWin(team == 0 ? 1 : 0);
}

bool BookDeath(const DeathCase& death) {
    // Guarantees g_pRoundMgr for the rest of the function. Outside a round nothing is counted, and
    // the killer isn't told either.
    if (!death.IsInRound()) return false;
    CCharacter& victim = death.m_Victim;
    CountDeath(death);
    // Lets CountRevenge reward this victim for killing the same enemy later. A death by a mate
    // leaves an older target in place.
    if (death.IsByEnemy()) victim.m_nRevengeTarget = death.m_pKiller->m_nUsn;

    const std::uint8_t killer = death.GetKillerSlot();
    const bool decisive = g_pRoundMgr->OnPlayerDie(victim.tCharacterIndex, killer, death.m_Blow.m_nDamageType);
    if (death.m_Blow.m_nAttackKind == kBrokenNeckAttack)
        g_pRoundMgr->AddTimeToRespawn(victim.tCharacterIndex, kBrokenNeckTime);
    CountTeamDeath(death);
    // The match keeps the longest of all lives, so a shorter one changes nothing.
    if (GetGameType() == kGameTypeDeathMatch)
        victim.m_tMatchRecord.m_fLongestLife = std::max(victim.m_tMatchRecord.m_fLongestLife, victim.GetLifeTime());
    // The killer counts the kill when it gets this message, so it goes out before HasDecided is
    // asked.
    TellKiller(death, kObjectMessageKill);
    return decisive || (death.IsByEnemy() && HasDecided(*g_pRoundMgr, killer, false));  // it may count three times
}

void BookDeathExperience(const DeathCase& death) {
    if (!death.IsInRound()) return;
    CCharacter& victim = death.m_Victim;
    CEPMgr& books = g_pRoundMgr->m_EPMgr;
    const int type = GetGameType();
    // Bots cost nothing in the match with bots on both sides.
    const bool pays = type != kGameTypeBotMixedMatch || !death.m_pKiller || !death.m_pKiller->IsComputerPlayer();

    // Bomb deaths and the transformation modes are free of the basic cost, but the events further
    // down can still apply.
    if (pays && !death.IsByBomb() && !IsTransformationGameType(type)) {
        books.CalcEventEP(death.m_nUserNumber, kEPKilled);
        GetGPAward(death.m_nUserNumber, kGPKilled, GetTeamRecordOfCharacter(&victim));
    }
    // The branches exclude each other, so an enemy headshot lengthens only the headshot run and
    // leaves m_nDeathRun as it is.
    if (death.IsHeadshot() && death.IsByEnemy()) {
        BookHeadshotDeath(death);
    } else if (death.IsSuicide()) {
        books.CalcEventEP(death.m_nUserNumber, kEPKillMyself);
        // A suicide ends both runs, and the next death by an enemy starts again at 1.
        victim.m_nHeadshotDeathRun = victim.m_nDeathRun = 0;
    } else if (death.IsByEnemy()) {
        const std::uint32_t run = ++victim.m_nDeathRun;
        // The first death of a run has cost only kEPKilled above. The third one books that and
        // also kEPKilled + 2.
        if (type == kGameTypeDeathMatch && run >= 2)
            books.CalcEventEP(death.m_nUserNumber, GetRunEvent(kEPKilled, run));
    }
}
