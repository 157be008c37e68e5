// A match that goes on from another server.
#include "rules/resume.h"

#include "character/ai_controller.h"
#include "character/character.h"
#include "character/find_character.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/arcade/tagging.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/start_point.h"

#include <algorithm>

namespace {

/// It is cut to what a match can reach.
int CheckCounter(std::int32_t value) { return std::clamp(value, 0, 0xFFFF); }

// The counters pass through CheckCounter on their way in: -3 becomes 0, 70000 becomes 65535, and
// 12 stays 12. The team table decides how many teams are restored, so tTeam needs a record for
// each team that IsValidTeam accepts.
void RestoreTeams(CRoundMgr& roundMgr, const RoomExtInfo& match) {
    std::ranges::copy(match.anRoundEndReason, roundMgr.m_anRoundEndReasons.begin());
    CRoundTeamTable& teams = roundMgr.m_TeamTable;
    for (std::uint8_t team = 0; teams.IsValidTeam(team); ++team) {
        const ResumedTeam& record = match.tTeam[team];
        teams.SetTeamRecord(team, CheckCounter(record.nRoundWins), CheckCounter(record.nWinStreak),
                            CheckCounter(record.nDeaths), CheckCounter(record.nRoundDeaths));
    }
}

// Values are set, not added, so a second call with the same record gives the same result. anScore
// goes to the scattered entries that kResumedScoreEntries lists in the same order; the arrays
// after it fill neighbouring entries, as many as the source array has. The shot counts belong to
// the user's bags and not to the score.
void RestoreResults(CCharacter& character, UserInfo& user, const ResumeRecord& record) {
    ScoreBlock& score = character.m_tScore;
    for (std::size_t i = 0; i < record.anScore.size(); ++i)
        score[kResumedScoreEntries[i]] = CheckCounter(record.anScore[i]);
    std::ranges::copy(record.anCounterA, score.begin() + kScoreGroupKills);
    std::ranges::copy(record.anCounterB, score.begin() + kScoreGroupHeadKills);
    std::ranges::copy(record.anResult, score.begin() + kScoreBombsPlanted);  // planted, exploded, defused
    score[kScoreDamageGiven] = record.nResult;
    score[kScoreTeamKills] = record.nLastResult;
    for (std::size_t bag = 0; bag < record.anShotCount.size(); ++bag)
        user.tBag[bag].nShotCount = record.anShotCount[bag];
}

void RestoreRound(CRoundMgr& roundMgr, const RoomExtInfo& match) {
    RestoreTeams(roundMgr, match);
    roundMgr.m_bRoundStarted = match.bRoundInProgress;
    roundMgr.m_bCountedRound = match.bRoundCounts;
    roundMgr.StartRoundTimer(match.fRoundTimeLeft);
    roundMgr.m_fRoundPlayTime = roundMgr.m_fRoundTotalTime = match.fRoundPlayTime;
    roundMgr.m_fWaitTimeLeftBetweenRounds = match.fWaitBetweenRounds;
    roundMgr.m_fFreezeTimeLeft = match.fModeTime;
    const auto hasKilled = [](const ResumedTeam& team) { return team.nRoundDeaths > 0; };
    // A death in any team means that the first kill of this round has been made. The state moves
    // on once, however many have died.
    if (std::ranges::any_of(match.tTeam, hasKilled)) roundMgr.AdvanceFirstKillState();
}

/// The bomb of somebody who doesn't live on here lies where he stood. Whoever does has used up his record.
void DropBomb(RoomExtInfo& match, ResumeRecord& record) {
    // This is a reference, so the assignment below takes the bomb out of the record itself. A
    // second call for the same record then stops at kNoWeapon and can't move the bomb that lies
    // there.
    std::uint16_t& bomb = record.tWeapon[kTargetSlotBomb].nId;
    const bool hasEachHisOwn = GetGameType() == kGameTypeLightTeamMatch;
    if (!record.bInUse || bomb == kNoWeapon || hasEachHisOwn) return;
    bomb = kNoWeapon;
    match.bBombDropped = true;
    match.bombPosition = record.position;
}

/// With his own time, the room's when he has none, or not at all in this round. A dead human has none among mutants,
/// and who comes back as a ghost or a human has no other.
void LetWait(CRoundMgr& roundMgr, std::uint8_t slot, const ResumeRecord* known) {
    const bool hasMutants = IsTransformationGameType(GetGameType());
    const bool respawns = hasMutants || RespawnsInRound(*GetRoomInfo());
    const bool hasOnlyHisOwn = hasMutants || IsGhostMatchVariant12();
    // With a known time of 4 seconds he waits 4 seconds wherever players respawn. A known
    // kNoRespawn is kept as it is among mutants and in the ghost variant, but elsewhere it falls
    // through to SetRespawnTime, as does a player without a record. Where nobody respawns in a
    // round, a known time doesn't count either, unless the mode uses only his own.
    if (known && (hasOnlyHisOwn || (respawns && known->fRespawnTime != kNoRespawn)))
        roundMgr.SetTimeToRespawn(slot, known->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    else
        SetRespawnTime(roundMgr, slot, respawns);
    PrintLog(PrintLevel::Information, "m_sCharacterRespawnInfo[%d].fTimeToRespawn %f\r\n", slot,
             roundMgr.GetTimeToRespawn(slot));
}

// Users are matched by number and not by slot, because a record's place in tSlot needn't be the
// slot that the user has here. A record that is no longer in use matches nobody.
bool IsOf(const ResumeRecord& record, const UserInfo* user) {
    return user && record.bInUse && record.nUserNumber == user->nUserNumber;
}

void RestorePlayer(CRoundMgr& roundMgr, std::uint8_t slot) {
    RespawnInfo& state = roundMgr.m_RespawnInfo[slot];
    CCharacter* const character = state.m_bInUse ? state.GetCharacter() : nullptr;
    // Covers both a free slot and one whose character is gone. The slot is reset as a whole, so
    // that no old handle or waiting time is left for the round that goes on.
    if (!character) {
        state.m_bInUse = false;
        state.m_bDead = true;
        state.m_hCharacter = {};
        roundMgr.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        return;
    }
    PrintLog(PrintLevel::Information, "Resuming Round : Player %d\r\n", slot);
    for (int entry = 0; entry < kMaxPlayers; ++entry)
        if (IsOf(GetRoomExtInfo()->tSlot[entry], GetPresentUser(slot)))
            PrintLog(PrintLevel::Information, "Resuming Round : InnerLoop %d\r\n", entry);
    ResumeRecord* const known = FindResumeRecord(slot);
    // Somebody who was alive but isn't ready or has no team yet is set dead for now. His record
    // stays in use, so ResumePlayer can still bring him back later in this round.
    const bool canPlay = state.m_bReady && roundMgr.m_TeamTable.GetTeamOfPlayer(slot) != kNoTeam;
    if (known && known->ComesBackAlive() && canPlay) {
        // This also marks the record as used, which keeps the DropBomb pass in ResumeRound from
        // laying down the bomb that he still carries.
        ResumePlayer(roundMgr, slot);
        return;
    }
    state.m_bDead = true;
    character->m_bAlive = false;
    LetWait(roundMgr, slot, known);
}

void RestoreBomb(const RoomExtInfo& match) {
    if (!g_pExplosive) return;
    // The explosive is switched off first and then brought back in one form at most: planted, or
    // as a weapon on the ground. When both flags are set, planted wins.
    g_pServer->SetActive(g_pExplosive->m_hObject, false);
    if (match.bBombPlanted) {
        const auto planter = static_cast<std::uint8_t>(FindUserSlot(match.nBombPlanter));  // kNoPlayer if he has left
        g_pExplosive->Plant(match.bombPosition, {}, planter, match.nBombPlanter, true);
        // Set after Plant, so that the remaining time of the other server is what counts, whatever
        // Plant does with the timer.
        g_pExplosive->m_fTimer = match.fBombTime;
    } else if (match.bBombDropped) {
        const bool isGps = GetGameType() == kGameTypeTagging;
        PlaceWeapon(isGps ? kGpsWeapon : g_pExplosive->m_nWeaponId, match.bombPosition, {});
    }
}

/// What it is played with comes at a round's start: monsters and the ball, but also cards, rockets and grenades.
bool NeedsRoundStart() {
    // In these cases GoesOnInRound is false even if a round was in progress.
    const int gameType = GetGameType();
    return HasTrait(gameType, kBeginsRoundAnew) || IsWaveGameType(gameType) ||
           IsOneOf(GetCurrentMapKind(), kMapKindSoccer, kMapKindRocketAndKnife, kMapKindGrenadeAndKnife);
}

void AnnounceRound(const CRoundMgr& roundMgr) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Each client gets a message of its own, because m_bResumed depends on whether the user in
        // that slot still has a record in use.
        const HCLIENT client = GetClientOf(GetCharacterInSlot(slot));
        if (!client) continue;
        SendToClient(Pack(MSG_SC_ROUNDSTART,
                          GAMEPROTO_SC_ROUNDSTART{.m_bStarts = true,
                                                  .m_bResumed = FindResumeRecord(slot) != nullptr,
                                                  .m_bTeamChangeRoundStarted = roundMgr.m_bTeamChangeRoundStarted,
                                                  .m_bTeamChange = roundMgr.m_bTeamChange,
                                                  .m_fRoundTime = roundMgr.m_fRoundTimeLeft}),
                     client);
    }
}

void ThrowGrenadesAgain(const RoomExtInfo& match) {
    // The count comes with the handed-over data, so it is cut to the size of the array before it
    // serves as a bound.
    const std::size_t count = std::min<std::size_t>(match.nGrenadeCount, match.tGrenade.size());
    for (std::size_t i = 0; i < count; ++i) {
        const ResumedGrenade& grenade = match.tGrenade[i];
        SendToClient(Pack(MSG_SC_THROWGRENADE, GAMEPROTO_SC_THROWGRENADE{.m_vPosition = grenade.start,
                                                                         .m_vVelocity = grenade.velocity,
                                                                         .m_nWeaponId = grenade.nWeapon,
                                                                         .m_nPlayer = grenade.nThrower}),
                     {});
    }
}

}  // namespace

bool GoesOnInRound() {
    const RoomExtInfo& match = *GetRoomExtInfo();
    return match.bResumed && match.bRoundInProgress && !NeedsRoundStart();
}

void ForgetResumedUser(int userNumber) {
    RoomExtInfo& match = *GetRoomExtInfo();
    for (ResumeRecord& record : match.tSlot) {
        if (record.nUserNumber != userNumber) continue;
        // DropBomb ignores records that aren't in use, so it has to run before the flag is
        // cleared. In AI modes no bomb is laid down.
        if (match.bResumed && !IsAIGameType(GetGameType())) DropBomb(match, record);
        record.bInUse = false;
    }
}

ResumeRecord* FindResumeRecord(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    ResumeRecord* last = nullptr;
    // The search goes on after a match, so the last one wins if a user has several records. An
    // empty slot gives no user, and IsOf then rejects every record.
    for (ResumeRecord& record : GetRoomExtInfo()->tSlot)
        if (IsOf(record, user)) last = &record;
    return last;
}

bool GoesOnAlive(int slot) {
    if (!g_pRoundMgr || !g_pRoundMgr->m_bResumedRound) return false;
    const ResumeRecord* const record = FindResumeRecord(slot);
    return record && record->ComesBackAlive();
}

bool ResumeWait(CRoundMgr& roundMgr, std::uint8_t slot) {
    const ResumeRecord* const record = roundMgr.m_bResumedRound ? FindResumeRecord(slot) : nullptr;
    // Somebody who comes back alive has nothing to wait for and is left to ResumePlayer. The
    // record isn't used up here, so he can still be found by it afterwards.
    if (!record || record->ComesBackAlive()) return false;
    LetWait(roundMgr, slot, record);
    return true;
}

bool ResumePlayer(CRoundMgr& roundMgr, int slot) {
    ResumeRecord* const record = roundMgr.m_bResumedRound ? FindResumeRecord(slot) : nullptr;
    if (!record) return false;
    RespawnInfo& player = roundMgr.m_RespawnInfo[slot];
    CCharacter* const character = player.GetCharacter();
    // Without a character, or for somebody who was dead, only the buy time is taken over. The
    // record is used up all the same and the result is true.
    if (character && record->ComesBackAlive()) {
        player.m_bDead = false;
        player.m_bInRound = true;
        character->ResumedRespawn(false);
        ProtectUntilMutantsCome(roundMgr, *character);
    }
    player.m_fBuyTimeLeft = record->fBuyTime;
    // Cleared last: while ResumedRespawn runs, FindResumeRecord and GoesOnAlive still find him.
    // From here on a second call returns false, unless he has another record in use.
    record->bInUse = false;
    return true;
}

void RestoreResumedResults(CRoundMgr& roundMgr, CCharacter& character) {
    const ResumeRecord* const record = FindResumeRecord(character.tCharacterIndex);
    // Having no record is normal, for instance for somebody who joined later; he keeps the results
    // he has. EP and GP are given back by user number, the score by slot.
    if (!record) return;
    RestoreResults(character, *GetUserInfoSlot(character.tCharacterIndex), *record);
    roundMgr.m_EPMgr.RestoreUserEP(record->nUserNumber, record->nEP, record->nBaseEP);
    roundMgr.m_GPAwardTable.RestoreUserGP(record->nUserNumber, record->nGP, record->nBaseGP);
}

// Takes over only what outlasts a round: team counters, play time and the players' results.
// Timers, bomb, lives and waiting times are left alone, since that round isn't played on.
void RestoreResumedMatch(CRoundMgr& roundMgr) {
    const RoomExtInfo& match = *GetRoomExtInfo();
    if (!match.bResumed) return;
    RestoreTeams(roundMgr, match);
    roundMgr.m_fRoundPlayTime = match.fRoundPlayTime;
    for (const RespawnInfo& player : roundMgr.m_RespawnInfo)
        if (CCharacter* const character = player.GetCharacter(); character && player.m_bInUse)
            RestoreResumedResults(roundMgr, *character);
}

// The order matters. The flag comes first, because ResumePlayer refuses to work without it.
// Players come before DropBomb, so that the records still in use are those of users who don't live
// on here, and DropBomb comes before RestoreBomb, which reads the position it stores.
void CRoundMgr::ResumeRound() {
    RoomExtInfo& match = *GetRoomExtInfo();
    if (!match.bResumed) return;
    m_bResumedRound = true;
    RestoreRound(*this, match);
    RemoveRoundLeftovers();
    PrintLog(PrintLevel::Information, "Resuming Round \r\n");
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) RestorePlayer(*this, slot);
    for (ResumeRecord& record : match.tSlot) DropBomb(match, record);
    RestoreBomb(match);
    FurnishLevel(*this);
    FindAndSetAIControllerIndex();
    // A round that hasn't started yet, as in the wait between two rounds, isn't announced.
    if (m_bRoundStarted) AnnounceRound(*this);
    ThrowGrenadesAgain(match);
}
