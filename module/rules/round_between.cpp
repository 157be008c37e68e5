// Between two rounds: the wait, and the decision whether the match goes on.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_decision.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr int kNoUser = -1;
constexpr int kWorstDeaths = 100;  ///< with no kill and as many deaths nobody is the best player

// IsGhostMatchVariant11 makes a match one won by teams even when its game type lacks the trait, so
// EndMatch compares the round wins there too.
bool IsWonByTeams(const RoomInfo& room) { return HasTrait(room.nGameType, kIsWonByTeams) || IsGhostMatchVariant11(); }

bool IsWonByPlayer(int gameType) {
    return IsTransformationGameType(gameType) || IsOneOf(gameType, kGameTypeDeathMatch, kGameTypeKings);
}

// True when too few teams still have players. A normal match needs two teams, a match against
// monsters needs one: with activeTeams 1 the first must end and the second goes on, with 0 both
// must end. MayBeginAlone and m_bNoForceEnd switch the check off altogether.
bool MustEnd(const CRoundMgr& rounds, const RoomInfo& room, int activeTeams) {
    if (MayBeginAlone() || rounds.m_bNoForceEnd) return false;
    return activeTeams <= (IsAIGameType(room.nGameType) ? 0 : 1);
}

/// On the server that has handed the match over. Who has won an only round must be known, or it is played again.
int CountFinishedRounds(const RoomExtInfo& match, const RoomInfo& room) {
    if (!match.bResumed) return 0;
    // The highest win count of a single team, not the sum: wins of 3 and 5 give 5.
    if (CountsWonRounds(room)) return std::ranges::max(match.tTeam, {}, &ResumedTeam::nRoundWins).nRoundWins;
    if (IsOneOf(room.nGameType, kGameTypeEscape, kGameTypeAI, kGameTypeKings, kGameTypeWeaponMaster)) return 0;
    // The condition becomes 1 or 0. Only a match of exactly one round counts here, and only if
    // that round has been played for some time and is no longer running.
    return room.nRoundLimit == 1 && !match.bRoundInProgress && match.fRoundPlayTime > 0;
}

// Can raise the round number but never lowers it, so calling it again on later frames does no
// harm. The count is capped at 0x7FFF because the round number has 16 bits with a sign.
void CountResumedRounds(CRoundMgr& rounds, const RoomInfo& room) {
    const int finished = std::min(CountFinishedRounds(*GetRoomExtInfo(), room), 0x7FFF);
    rounds.m_iCurrentRoundNum = std::max(rounds.m_iCurrentRoundNum, static_cast<std::int16_t>(finished));
}

// A limit of -1 means that the number of rounds ends nothing. With fixed starts the match may also
// be over before the limit, once m_bForceEndAtLimit is set.
bool IsLimitReached(const CRoundMgr& rounds, const RoomInfo& room) {
    const bool isOver = room.nRoundLimit != -1 && rounds.m_iCurrentRoundNum >= room.nRoundLimit;
    return isOver || (room.bFixedStarts && rounds.m_bForceEndAtLimit);
}

std::uint8_t GetWinningTeam(const CRoundMgr& rounds, const RoomInfo& room) {
    // On another server the books alone know who has won.
    if (room.nGameType == kGameTypeBotMixedMatch && rounds.m_nRoundWinner != kNoTeam) return rounds.m_nRoundWinner;
    return PickHigher(rounds.m_TeamTable.GetRoundWins(0), rounds.m_TeamTable.GetRoundWins(1));
}

int FindBestPlayer() {
    int best = kNoUser, kills = 0, deaths = kWorstDeaths;
    ForEachPlayer(IsInWorld, [&](const CCharacter& player) {
        const int own = player.m_tScore[kScoreKills], ownDeaths = player.m_tScore[kScoreDeaths];
        // More kills win, then fewer deaths: 5 kills and 2 deaths beat 5 kills and 3 deaths. If
        // both are equal, the player visited first stays. Without a kill a player needs fewer than
        // kWorstDeaths deaths to be chosen.
        if (own < kills || (own == kills && ownDeaths >= deaths)) return;
        best = GetUserNumberOfCharacter(&player);
        kills = own;
        deaths = ownDeaths;
    });
    return best;
}

bool EndsByClock(const CRoundMgr& rounds, const RoomInfo& room) {
    return rounds.m_LastResult.m_bTimeOver && (HasTrait(room.nGameType, kEndsByClock) || IsLimitedWeaponsByKills(room));
}

/// Whether the report marks the best player.
bool NamesBestPlayer(int gameType, GameEndReason reason) {
    switch (reason) {
        case kByClock: return gameType == kGameTypeDeathMatch || IsAIGameType(gameType);
        case kTooFewPlayers: return IsWonByPlayer(gameType) || IsAIGameType(gameType);
        default: return HasTrait(gameType, kReportsBestPlayer);
    }
}

/// `forced` when a side has left before it was decided.
void EndMatch(CRoundMgr& rounds, const RoomInfo& room, bool forced) {
    PrintLogMsg(kLogMatchEnds, room.nRoundLimit);
    RestoreResumedMatch(rounds);
    int bestUser = kNoUser;
    rounds.m_nGameWinner = forced ? FindSideThatStayed(rounds) : kNoTeam;
    if (IsWonByTeams(room)) {
        // A side that stayed wins whatever the score is; the round wins are asked only when no
        // such side was found.
        if (rounds.m_nGameWinner == kNoTeam) rounds.m_nGameWinner = GetWinningTeam(rounds, room);
        rounds.AwardMatchEndEPGP(rounds.m_nGameWinner);
    } else if (IsWonByPlayer(room.nGameType)) {
        // Such a match has no winning team, so even a side that stayed is dropped here and the
        // best player takes its place.
        rounds.m_nGameWinner = kNoTeam;
        bestUser = FindBestPlayer();
    } else if (room.nGameType == kGameTypeEscape && rounds.m_pRoundEndEvent && rounds.m_nGameWinner == kNoTeam) {
        rounds.m_nGameWinner = rounds.m_pRoundEndEvent->GetResult().m_nRoundWinner;
        if (rounds.m_nGameWinner == kNoTeam) rounds.m_nGameWinner = rounds.m_LastResult.m_nRoundWinner;  // by desertion
    }

    // Too few players outranks the clock: a forced end is reported as such even if the last round
    // ran out of time.
    const GameEndReason reason = forced ? kTooFewPlayers : EndsByClock(rounds, room) ? kByClock : kDecided;
    rounds.m_nGameEndReason = reason;
    rounds.OnGameEnd(NamesBestPlayer(room.nGameType, reason) ? bestUser : kNoUser);
}

}  // namespace

// Returns false and changes nothing while a round runs, after the game has ended, or below the
// limit. A reason of kTooFewPlayers that is already stored makes the end a forced one.
bool EndDecidedMatch(CRoundMgr& rounds) {
    const RoomInfo& room = *GetRoomInfo();
    if (rounds.m_bGameEnded || rounds.m_bRoundStarted || !IsLimitReached(rounds, room)) return false;
    EndMatch(rounds, room, rounds.m_nGameEndReason == kTooFewPlayers);
    return true;
}

void CRoundMgr::UpdateBetweenRounds() {
    if (m_fWaitTimeLeftBetweenRounds >= 0) {
        // The frame that takes the wait below zero still returns: 0.02 left and a frame of 0.05
        // give -0.03, and the next call decides. From then on the part below runs on each call
        // until a new wait is set.
        m_fWaitTimeLeftBetweenRounds -= g_pServer->FrameTime(m_hObject);
        return;
    }
    const RoomInfo& room = *GetRoomInfo();
    const int activeTeams = m_TeamTable.CountTeamsWithPlayers();
    const bool forced = MustEnd(*this, room, activeTeams);
    PrintLog(PrintLevel::Information, "m_fWaitTimeLeftBetweenRounds %f\r\n", m_fWaitTimeLeftBetweenRounds);
    PrintLog(PrintLevel::Information, "bForceEnd %d\r\n", forced);
    PrintLog(PrintLevel::Information, "GetActiveTeamNum %d\r\n", activeTeams);

    // Must come before the limit is checked, since IsLimitReached compares the round number that
    // is raised here.
    CountResumedRounds(*this, room);
    if (GetRoomExtInfo()->bResumed && m_bNoForceEnd && IsLimitReached(*this, room))
        return;  // the report is for all who have played
    // Tried before the forced end, so a match that has reached its limit is reported by its score
    // even if a team has emptied during the wait.
    if (EndDecidedMatch(*this)) return;
    if (forced) return EndMatch(*this, room, forced);
    if (g_pCharacterMgr->GetPlayerCharacterCount() == 0) {
        if (m_bNoForceEnd) return;  // they are on their way from another server
        m_nGameEndReason = kTooFewPlayers;
        OnGameEnd();
    } else if (m_bEverybodyReady) {
        StartRound();
    }
}
