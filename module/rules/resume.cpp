// A match that goes on from another server.
#include "rules/resume.h"

#include "character/ai_controller.h"
#include "character/character.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/map_region.h"
#include "world/start_point.h"

#include <algorithm>
#include <cstring>

namespace {

// In matches against monsters the level, the kills that it still needs, and whether it has a mission under way are
// handed over in place of won rounds.
constexpr std::uint8_t kMonsters = 0, kPlayers = 1, kMission = 2;

constexpr std::size_t kHonourGroups[] = {8, 9};  // of weapons that nobody has

/// One round decides them, and not by its score. The winner is handed over as the team with a streak.
bool IsWonWithoutScore(int gameType) { return gameType == kGameTypeEscape || IsAIGameType(gameType); }

std::uint8_t FindWinnerByStreak(const RoomExtInfo& match) {
    const auto winner = std::ranges::find_if(match.tTeam, [](const ResumedTeam& team) { return team.nWinStreak > 0; });
    return winner == match.tTeam.end() ? kNoTeam : static_cast<std::uint8_t>(winner - match.tTeam.begin());
}

void RestoreTeams(CRoundMgr& roundMgr, const RoomExtInfo& match) {
    std::ranges::copy(match.anRoundEndReason, roundMgr.m_anRoundEndReasons.begin());
    CRoundTeamTable& teams = roundMgr.m_TeamTable;
    for (std::uint8_t team = 0; teams.IsValidTeam(team); ++team) {
        const ResumedTeam& record = match.tTeam[team];
        teams.SetTeamRecord(team, CheckCounter(record.nRoundWins), CheckCounter(record.nWinStreak),
                            CheckCounter(record.nDeaths), CheckCounter(record.nRoundDeaths));
    }
    if (!IsTransformationGameType(GetGameType())) return;
    for (std::size_t side = 0; side < teams.m_anTeamCounter.size(); ++side)
        teams.m_anTeamCounter[side] = static_cast<std::int8_t>(std::clamp(match.tTeam[side].nRoundWins, 0, 0x7F));
}

/// The second team that escapes has as long as the first one took, on both servers.
void RestoreEscape(CRoundMgr& roundMgr, const RoomExtInfo& match) {
    roundMgr.m_fRoundTimeLimit += match.fRoundPlayTime;
    roundMgr.m_fRoundStartTime -= match.fRoundPlayTime;
    if (FindWinnerByStreak(match) != 1) return;  // while the round runs, it is the team that escapes
    roundMgr.m_bTeamsChanged = true;
    roundMgr.m_fRoundTimeOverride = match.fRoundTimeLeft;
    if (g_pMapRegionMgr) g_pMapRegionMgr->SetEscapingTeam(1);
}

void TakeOverHits(CCharacter& character, const ResumeRecord& record) {
    const ResumedWeapon& bomb = record.tWeapon[kTargetSlotBomb];
    if (auto* const player = dynamic_cast<CPlayerObj*>(&character))
        player->m_nDamageDealt = CheckPoints(PackCounters(bomb.nClip & 0xFFFF, bomb.nReserve & 0xFFFF));
}

void TakeOverHonours(CCharacter& character, const ResumeRecord& record) {
    ScoreBlock& score = character.m_tScore;
    score[kScoreAssists] = record.anCounterA[kHonourGroups[0]];
    character.m_nAwardCount = record.anCounterB[kHonourGroups[0]];
    character.m_nAwardReward = PackCounters(record.anCounterA[kHonourGroups[1]], record.anCounterB[kHonourGroups[1]]);
    for (const std::size_t group : kHonourGroups)
        score[kScoreGroupKills + group] = score[kScoreGroupHeadKills + group] = 0;
    if (GetGameType() != kGameTypeDeathMatch) return;
    MatchRecord& match = character.m_tMatchRecord;
    match.m_nDamageDealt = CheckPoints(record.anExtra[0]);
    UnpackCounters(record.anExtra[1], match.m_nHeadshots, match.m_nMultiKills);
}

void RestoreResults(CCharacter& character, UserInfo& user, const ResumeRecord& record) {
    ScoreBlock& score = character.m_tScore;
    for (std::size_t i = 0; i < record.anScore.size(); ++i)
        score[kResumedScoreEntries[i]] = CheckCounter(record.anScore[i]);
    std::ranges::copy(record.anCounterA, score.begin() + kScoreGroupKills);
    std::ranges::copy(record.anCounterB, score.begin() + kScoreGroupHeadKills);
    TakeOverHonours(character, record);
    std::ranges::copy(record.anResult, score.begin() + kScoreBombsPlanted);  // planted, exploded, defused
    score[kScoreDamageGiven] = record.nResult;
    TakeOverHits(character, record);
    score[kScoreTeamKills] = record.nLastResult;
    if (IsAIGameType(GetGameType())) {
        score[kScoreAIKills] = score[kScoreAIKillScore] = static_cast<std::int32_t>(record.anExtra[0] & 0x7FFFFFFF);
        character.m_nBaseLife = static_cast<int>(std::min<std::uint32_t>(record.anExtra[1], GetMostLives(character)));
    }
    if (GetGameType() == kGameTypeMoneyMatch)
        character.m_nGameMoney = static_cast<std::uint16_t>(CheckCounter(record.anExtra[0]));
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
    if (std::ranges::any_of(match.tTeam, hasKilled)) roundMgr.AdvanceFirstKillState();  // nobody is the first any more
    if (GetGameType() == kGameTypeEscape) RestoreEscape(roundMgr, match);
}

/// The bomb of somebody who doesn't live on here lies where he stood. Whoever does has used up his record.
void DropBomb(RoomExtInfo& match, ResumeRecord& record) {
    std::uint16_t& bomb = record.tWeapon[kTargetSlotBomb].nId;
    if (!record.bInUse || bomb == kNoWeapon) return;
    bomb = kNoWeapon;
    if (match.bBombPlanted) return;  // the place is that one's
    match.bBombDropped = true;
    match.bombPosition = record.position;
}

/// With his own time, the room's when he has none, or not at all in this round. A dead human has none among mutants.
void LetWait(CRoundMgr& roundMgr, std::uint8_t slot, const ResumeRecord* known) {
    const bool hasMutants = IsTransformationGameType(GetGameType());
    const bool respawns = hasMutants || RespawnsInRound(*GetRoomInfo());
    if (respawns && known && (hasMutants || known->fRespawnTime != kNoRespawn))
        roundMgr.SetTimeToRespawn(slot, known->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    else
        SetRespawnTime(roundMgr, slot, respawns);
    PrintLog(PrintLevel::Information, "m_sCharacterRespawnInfo[%d].fTimeToRespawn %f\r\n", slot,
             roundMgr.GetTimeToRespawn(slot));
}

void RestorePlayer(CRoundMgr& roundMgr, std::uint8_t slot) {
    RespawnInfo& state = roundMgr.m_RespawnInfo[slot];
    CCharacter* const character = state.m_bInUse ? state.GetCharacter() : nullptr;
    if (!character) {
        state.m_bInUse = false;
        state.m_bDead = true;
        state.m_hCharacter = {};
        roundMgr.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        return;
    }
    PrintLog(PrintLevel::Information, "Resuming Round : Player %d\r\n", slot);
    ResumeRecord* const known = FindResumeRecord(slot);
    const bool canPlay = state.m_bReady && roundMgr.m_TeamTable.GetTeamOfPlayer(slot) != kNoTeam;
    if (known && known->ComesBackAlive() && canPlay) return ResumePlayer(state, *known);
    state.m_bDead = true;
    character->m_bAlive = false;
    LetWait(roundMgr, slot, known);
}

void RestoreBomb(const RoomExtInfo& match) {
    if (!g_pExplosive) return;
    g_pServer->SetActive(g_pExplosive->m_hObject, false);
    if (match.bBombPlanted) {
        const auto planter = static_cast<std::uint8_t>(FindUserSlot(match.nBombPlanter));  // kNoPlayer if he has left
        g_pExplosive->Plant(match.bombPosition, {}, planter, match.nBombPlanter, true);
        g_pExplosive->m_fTimer = match.fBombTime;
    } else if (match.bBombDropped) {
        PlaceWeapon(g_pExplosive->m_nWeaponId, match.bombPosition, {});
    }
}

void AnnounceRound(const CRoundMgr& roundMgr) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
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

int CheckCounter(std::int64_t value) { return static_cast<int>(std::clamp<std::int64_t>(value, 0, 0xFFFF)); }
int CheckPoints(std::int64_t value) { return static_cast<int>(std::clamp<std::int64_t>(value, 0, 10'000'000)); }

std::uint32_t PackCounters(std::int64_t first, std::int64_t second) {
    return static_cast<std::uint32_t>(CheckCounter(first)) | static_cast<std::uint32_t>(CheckCounter(second)) << 16;
}

void UnpackCounters(std::uint32_t value, int& first, int& second) {
    first = static_cast<int>(value & 0xFFFF);
    second = static_cast<int>(value >> 16);
}

void HandOverTotals(RoomExtInfo& match, int firstTeam, std::span<const std::byte> totals) {
    for (auto team = match.tTeam.begin() + firstTeam; !totals.empty() && team != match.tTeam.end(); ++team) {
        const std::size_t size = std::min(totals.size(), sizeof team->nWinStreak);
        std::memcpy(&team->nWinStreak, totals.data(), size);
        totals = totals.subspan(size);
    }
}

void TakeOverTotals(const RoomExtInfo& match, int firstTeam, std::span<std::byte> totals) {
    for (auto team = match.tTeam.begin() + firstTeam; !totals.empty() && team != match.tTeam.end(); ++team) {
        const std::size_t size = std::min(totals.size(), sizeof team->nWinStreak);
        std::memcpy(totals.data(), &team->nWinStreak, size);
        totals = totals.subspan(size);
    }
}

void HandOverHits(ResumeRecord& record, const CCharacter& character) {
    ResumedWeapon& bomb = record.tWeapon[kTargetSlotBomb];
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    UnpackCounters(player ? static_cast<std::uint32_t>(player->m_nDamageDealt) : 0, bomb.nClip, bomb.nReserve);
}

void HandOverHonours(ResumeRecord& record, const CCharacter& character) {
    int count = 0, more = 0;
    const auto put = [&](std::size_t group, std::uint32_t value) {
        UnpackCounters(value, count, more);
        record.anCounterA[group] = static_cast<std::uint16_t>(count);
        record.anCounterB[group] = static_cast<std::uint16_t>(more);
    };
    put(kHonourGroups[0], PackCounters(character.m_tScore[kScoreAssists], character.m_nAwardCount));
    put(kHonourGroups[1], character.m_nAwardReward);
    if (GetGameType() != kGameTypeDeathMatch) return;  // the others begin a new record with each round
    const MatchRecord& match = character.m_tMatchRecord;
    record.anExtra = {static_cast<std::uint32_t>(match.m_nDamageDealt),
                      PackCounters(match.m_nHeadshots, match.m_nMultiKills)};
}

void ForgetHonours(ResumeRecord& record) {
    for (const std::size_t group : kHonourGroups) record.anCounterA[group] = record.anCounterB[group] = 0;
}

void DescribeTeams(const CRoundMgr& roundMgr, RoomExtInfo& match) {
    const CRoundTeamTable& teams = roundMgr.m_TeamTable;
    for (std::uint8_t team = 0; team < match.tTeam.size(); ++team)
        match.tTeam[team] = {teams.GetRoundWins(team), teams.GetWinStreak(team), teams.GetDeaths(team),
                             teams.GetRoundDeaths(team)};
    const int gameType = GetGameType();
    if (IsTransformationGameType(gameType))
        for (std::uint8_t side = 0; side < 2; ++side) match.tTeam[side].nRoundWins = teams.GetTeamCounterByte(side);
    if (!IsWonWithoutScore(gameType)) return;
    const std::uint8_t leader = roundMgr.m_bRoundStarted ? static_cast<std::uint8_t>(roundMgr.m_bTeamsChanged)
                                                         : roundMgr.m_LastResult.m_nRoundWinner;
    for (std::uint8_t team = 0; team < 2; ++team) match.tTeam[team].nWinStreak = team == leader;
    if (!IsAIGameType(gameType)) return;
    const RoomInfo& room = *GetRoomInfo();
    match.tTeam[kMonsters].nRoundWins = std::max(room.nGoal - teams.GetRoundDeaths(kPlayers), 0);
    match.tTeam[kPlayers].nRoundWins = room.nAILevel;
    match.tTeam[kMission].nRoundWins = roundMgr.m_pBonusLevel && roundMgr.m_pBonusLevel->m_bActive;
}

bool BeginsRoundAnew(int gameType) { return HasTrait(gameType, kBeginsRoundAnew); }

bool RenewsResumedRound(int gameType) { return IsOneOf(gameType, kGameTypeSpy, kGameTypeCaptainMatch); }

void ResumeAILevel(const RoomExtInfo& match) {
    if (!match.bRoundInProgress || GetGameType() != kGameTypeAI) return;
    RoundEndEventAI::GetInstance().ResumeLevel(match.tTeam[kPlayers].nRoundWins,
                                               CheckCounter(match.tTeam[kMonsters].nRoundWins), match.fRoundTimeLeft,
                                               match.tTeam[kMission].nRoundWins > 0);
}

void ForgetResumedUser(int userNumber) {
    RoomExtInfo& match = *GetRoomExtInfo();
    for (ResumeRecord& record : match.tSlot) {
        if (record.nUserNumber != userNumber) continue;
        if (match.bResumed && !IsAIGameType(GetGameType())) DropBomb(match, record);
        record.bInUse = false;
    }
}

ResumeRecord* FindResumeRecord(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    if (!user) return nullptr;
    for (ResumeRecord& record : GetRoomExtInfo()->tSlot)
        if (record.bInUse && record.nUserNumber == user->nUserNumber) return &record;
    return nullptr;
}

bool HasBegun(const RoomExtInfo& match) {
    return match.bRoundInProgress || match.fRoundPlayTime > 0 || match.fWaitBetweenRounds > 0;
}

bool GoesOnAlive(int slot) {
    if (!g_pRoundMgr || !g_pRoundMgr->m_bResumedRound || RenewsResumedRound(GetGameType())) return false;
    const ResumeRecord* const record = FindResumeRecord(slot);
    return record && record->ComesBackAlive();
}

bool HasLivedInRound(int slot) {
    const RespawnInfo* const state = g_pRoundMgr->GetRespawnInfo(static_cast<std::uint8_t>(slot));
    if (!state) return false;
    if (state->m_bInRound) return true;
    const ResumeRecord* const record =
        g_pRoundMgr->m_bResumedRound && IsInWorld(slot) ? FindResumeRecord(slot) : nullptr;
    return record && !record->bDead && record->fBuyTime != 0;
}

bool IsAnybodyOnHisWay(const CRoundMgr& roundMgr) {
    if (!roundMgr.m_bResumedRound || !roundMgr.m_bNoForceEnd) return false;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (PlaysInMatch(slot) && !IsInWorld(slot) && FindResumeRecord(slot)) return true;
    return false;
}

void ResumePlayer(RespawnInfo& player, ResumeRecord& record) {
    CCharacter* const character = player.GetCharacter();
    if (character && record.ComesBackAlive()) {
        player.m_bDead = false;
        player.m_bInRound = true;
        character->ResumedRespawn(false);
    }
    player.m_fBuyTimeLeft = record.fBuyTime;
    record.bInUse = false;
}

void RestoreResumedResults(CRoundMgr& roundMgr, CCharacter& character) {
    const ResumeRecord* const record = FindResumeRecord(character.tCharacterIndex);
    if (!record) return;
    RestoreResults(character, *GetUserInfoSlot(character.tCharacterIndex), *record);
    roundMgr.m_EPMgr.RestoreUserEP(record->nUserNumber, record->nEP, record->nBaseEP);
    roundMgr.m_GPAwardTable.RestoreUserGP(record->nUserNumber, record->nGP, record->nBaseGP);
}

void RestoreResumedMatch(CRoundMgr& roundMgr) {
    const RoomExtInfo& match = *GetRoomExtInfo();
    if (!match.bResumed) return;
    RestoreTeams(roundMgr, match);
    roundMgr.m_fRoundPlayTime = match.fRoundPlayTime;
    if (!match.bRoundInProgress) {
        if (roundMgr.m_pRoundEndEvent) roundMgr.m_pRoundEndEvent->OnRoundStart();
        if (IsWonWithoutScore(GetGameType()) && roundMgr.m_pRoundEndEvent)
            roundMgr.m_pRoundEndEvent->m_Result.m_nRoundWinner = FindWinnerByStreak(match);
        if (IsAIGameType(GetGameType())) {
            GetRoomInfo()->nAILevel = match.tTeam[kPlayers].nRoundWins;
            roundMgr.RecordAIResult();
        }
    }
    for (const RespawnInfo& player : roundMgr.m_RespawnInfo)
        if (CCharacter* const character = player.GetCharacter(); character && player.m_bInUse)
            RestoreResumedResults(roundMgr, *character);
}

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
    if (m_bRoundStarted) AnnounceRound(*this);
    ThrowGrenadesAgain(match);
}
