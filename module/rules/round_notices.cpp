// What the clients hear about the round and the match, whether the match is settled, and the change of sides.
#include "character/character.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "protocol/server_app.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/map_region.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

namespace {

constexpr int kOvershoot = 5;  ///< kills beyond the goal after which a match should have ended
constexpr int kMilestoneDeaths = 100;
constexpr float kEmptyTeamLimit = 30.0f;  ///< seconds that a side may be missing at the end of one of the first rounds

/// Whether the whole match is settled, and for whom.
struct MatchDecision {
    // Decide writes through both references, so an object of this type serves for a single
    // CheckMatchDecided call and keeps no state of its own.
    CRoundMgr& m_RoundMgr;
    RoundResult& m_Result;
    const RoomInfo& m_Room = *GetRoomInfo();

    // In a team death match this number is the side's score and not a count of rounds;
    // LogNoEndGame measures it against the goal in the same way.
    int GetWins(std::uint8_t team) const { return m_RoundMgr.m_TeamTable.GetRoundWins(team); }
    /// In 64 bits, as the handicap comes from the server application.
    std::int64_t GetTotal(std::uint8_t team) const { return std::int64_t{GetWins(team)} + m_Room.anTeamHandicap[team]; }

    // Setting the flag also makes the decision final, because CheckMatchDecided returns at once
    // when it finds it set.
    void Decide(std::uint8_t winner) {
        m_RoundMgr.m_bForceEndAtLimit = true;
        m_Result.m_nGameWinner = winner;
    }

    /// Team death match: the scores of both parts count together.
    void CheckScores(bool& roundOver) {
        // At the end of a round the totals with handicap decide: 95 wins and a handicap of 10 beat
        // 100 wins and none, as the lead is 5.
        if (roundOver) {
            const std::int64_t lead = GetTotal(0) - GetTotal(1);
            // A tie names no winner and leaves m_bForceEndAtLimit alone, so this check doesn't
            // force the match to end.
            if (lead == 0)
                m_Result.m_nGameWinner = kNoTeam;
            else
                Decide(lead > 0 ? 0 : 1);
            return;
        }
        const auto& handicap = m_Room.anTeamHandicap;
        // While the round still runs, only unequal handicaps matter here, and only the side with
        // the larger one is tested.
        if (handicap[0] == handicap[1]) return;
        const std::uint8_t ahead = handicap[0] > handicap[1] ? 0 : 1;
        // Unlike the totals above, these wins are counted without the handicap.
        if (GetWins(ahead) < GetHandicapGoal(m_Room, ahead)) return;
        // The flag belongs to the caller of CheckMatchDecided, so reaching the goal ends the
        // running round together with the match.
        roundOver = true;
        Decide(ahead);
    }

    /// Matches of rounds, at the end of one.
    void CheckRounds() {
        // The cast lets a stored 0xFFFF read as -1, which means that there is no limit.
        // HasRoundLeft reads the field in the same way.
        const int limit = static_cast<std::int16_t>(m_Room.nRoundLimit);
        const std::uint8_t winner = m_Result.m_nRoundWinner;
        if (limit == -1) return;
        if (m_Room.nGameType == kGameTypeCaptainMatch || m_Room.bMayEndEarly) {
            // Here the limit is the number of wins needed. The round that has just ended isn't in
            // the team table yet, hence the 1: with a limit of 7, six booked wins and this one are
            // enough. The test for winner <= 1 keeps out rounds that nobody won.
            if (winner <= 1 && GetWins(winner) + 1 >= limit) Decide(winner);
        } else if (m_Room.nGameType == kGameTypeTagging) {
            // Rounds are numbered from 0, so with a limit of 9 and the current number 5 there are
            // 9 - 5 - 1 = 3 rounds to come.
            CheckTagging(winner, limit - m_RoundMgr.m_iCurrentRoundNum - 1);
        } else if (winner <= 1) {
            // The total must exceed the limit, not just reach it: with a limit of 10 and a
            // handicap of 3, seven booked wins and this one make 11. Both sides are tested, since
            // the handicap counts for the loser of the round too.
            for (const std::uint8_t team : {0, 1})
                if (GetTotal(team) + (team == winner) > limit) return Decide(team);
        }
    }

    void CheckTagging(std::uint8_t winner, int roundsLeft) {
        // The round just ended is added by hand. Totals of 4 and 1 and a win for side 0 give a
        // lead of 4; with 3 rounds left the other side can't catch up. A lead of 3 would stay
        // open, as it could still be levelled.
        const std::int64_t lead = GetTotal(0) + (winner == 0) - GetTotal(1) - (winner == 1);
        if (lead == 0)
            m_Result.m_nGameWinner = kNoTeam;
        else if (roundsLeft < std::abs(lead))
            Decide(lead > 0 ? 0 : 1);
    }
};

// The gate for CheckMatchDecided. Captain matches and rooms with bMayEndEarly take the first
// branch of CheckRounds, so its tagging and total branches are reached only by rooms with fixed
// starts and a handicap.
bool MayBeDecidedEarly(const RoomInfo& room) {
    return !room.bFixedRoundTime &&
           (room.nGameType == kGameTypeCaptainMatch || room.bMayEndEarly || (room.bFixedStarts && room.bHandicap));
}

bool IsMatchOfRounds(int gameType) { return IsGhostMatchVariant11() || HasTrait(gameType, kIsMatchOfRounds); }

/// Points for the whole match, beside those for its rounds.
bool HasMatchPoints(const RoomInfo& room) {
    return IsMatchOfRounds(room.nGameType) || HasTrait(room.nGameType, kHasMatchPoints) ||
           IsLimitedWeaponsByRounds(room);
}

/// Whoever has more of the first that differ: points, kills, fewer deaths, damage.
auto GetEscapeRank(const CCharacter& character) {
    const ScoreBlock& score = character.m_tScore;
    return std::tuple(score[kScoreKills], character.m_nGameType9Kills, -score[kScoreDeaths], score[kScoreDamageGiven]);
}

/// Kills, or the team's score, of somebody for whom the match should have ended.
void LogOvershoot(const CRoundMgr& roundMgr, const char* match, const char* who, const char* what, int winner,
                  int score) {
    PrintLog(PrintLevel::Error,
             "[NO_END_GAME_LOG] %s IsRoundStarted() : %d,  m_bGameEnded : %d, %s : %d, %s %d, m_bGameEndAlreadySent : "
             "%d, m_iCurrentRoundNum %d, LeftTime : %f",
             match, roundMgr.m_bRoundStarted, roundMgr.m_bGameEnded, who, winner, what, score,
             roundMgr.m_bGameEndAlreadySent, roundMgr.m_iCurrentRoundNum, roundMgr.m_fRoundTimeLeft);
}

}  // namespace

// --- Notices

void CRoundMgr::SendRoundTime() {
    // Wave and the two AI modes get the time played, in whole seconds; the rest get the time left,
    // along with everybody's health.
    RoundTimeNotice played{.m_nSeconds = TruncateToUInt16(m_fRoundPlayTime)};
    switch (GetGameType()) {
        case kGameTypeWave: SendToClient(Pack(MSG_SC_WAVEROUNDTIME, played), {}); break;
        case kGameTypeAI2:
        case kGameTypeAI3: SendToClient(Pack(MSG_SC_ROUNDPASSEDTIME, played), {}); break;
        default: {
            GAMEPROTO_SC_ROUNDTIMELEFT left{.m_fTimeLeft = m_fRoundTimeLeft};
            // The array is indexed by slot. A slot without a character keeps the value the message
            // starts with.
            for (int slot = 0; slot < kMaxPlayers; ++slot)
                if (const CCharacter* const character = GetCharacterInSlot(slot))
                    left.m_nHealth[slot] = static_cast<std::uint16_t>(character->m_nHealth);
            SendToClient(Pack(MSG_SC_ROUNDTIMELEFT, left), {});
        }
    }
    // Set whichever of the messages went out, also when it carried the time played.
    m_bTimeLeftSent = true;
}

void CRoundMgr::RestartRoundTimer(float seconds) {
    // The timer has to be set first, because SendRoundTime reads the clocks from the members.
    StartRoundTimer(seconds);
    SendRoundTime();
}

void CRoundMgr::SendCurrentRound(HCLIENT client) {
    // Rounds are numbered from 0 inside and from 1 in this message, so the first round goes out as
    // 1.
    const auto round = static_cast<std::uint16_t>(m_iCurrentRoundNum + 1);
    SendToClient(Pack(MSG_SC_CURRENTROUND, GAMEPROTO_SC_CURRENTROUND{.m_nRound = round}), client);
}

void CRoundMgr::SendTM2DrawCount(HCLIENT client) {
    const auto count = static_cast<std::uint16_t>(m_nTM2DrawCount);
    SendToClient(Pack(MSG_SC_CLAN_TM2_DRAWCOUNT, GAMEPROTO_SC_CLAN_TM2_DRAWCOUNT{.m_nCount = count}), client);
}

void CRoundMgr::SendHostKey(HCLIENT client) {
    SendToClient(Pack(MSG_SC_HOSTKEY_BROADCAST, GAMEPROTO_SC_HOSTKEY_BROADCAST{.m_nHostKey = m_nHostKey}), client);
}

void CRoundMgr::SendVVIPTeamGameEnd() {
    GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG message{.m_nRound = m_iCurrentRoundNum};
    // The list holds slot numbers, not user numbers. The message is sent even if the list stays
    // empty, and its round number is the inner one that starts at 0.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot); character && character->GetVVIPRateWord2() != 0)
            message.m_Players.push_back(static_cast<std::uint8_t>(slot));
    SendToClient(Pack(MSG_SC_VVIPTEAM_GAMEEND_MSG, message), {});
}

void CRoundMgr::UpdateTopEscapeUser() {
    const CCharacter* best = nullptr;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        // The comparison is strict, so among equals the lowest slot stays in front.
        if (character && (!best || GetEscapeRank(*character) > GetEscapeRank(*best))) best = character;
    }
    if (!best) return;
    // Somebody without a single point doesn't count as a leader; -1 goes out instead. If there are
    // no characters at all, the last value stays.
    const int userNumber = best->m_tScore[kScoreKills] >= 1 ? best->m_nUsn : -1;
    if (userNumber == m_nTopEscapeUser) return;
    m_nTopEscapeUser = userNumber;
    SendToClient(Pack(MSG_SC_TOP_ESCAPE_USER, GAMEPROTO_SC_TOP_ESCAPE_USER{.m_nUserNumber = userNumber}), {});
}

void CRoundMgr::CheckDeathMilestone() {
    // The deaths of both sides count together, so 60 and 40 reach the mark. The flag keeps the
    // notice from being repeated.
    if (GetGameType() != kGameTypeTeamDeathMatch || m_bDeathMilestoneSent ||
        std::int64_t{m_TeamTable.GetRoundDeaths(0)} + m_TeamTable.GetRoundDeaths(1) < kMilestoneDeaths)
        return;
    m_bDeathMilestoneSent = true;
    TellServerApp(AppNotice::DeathMilestone);
}

// --- The end of the match

void CRoundMgr::CheckMatchDecided(bool& roundOver, RoundResult& result) {
    const RoomInfo& room = *GetRoomInfo();
    if (m_bForceEndAtLimit || !MayBeDecidedEarly(room)) return;
    // With one side missing there is nothing to compare. In the first two rounds the match is made
    // to end after 30 seconds of play, without a winner being written; otherwise nothing is
    // decided.
    if (roundOver && m_TeamTable.CountTeamsWithPlayers() < 2) {
        if (IsOneOf(m_iCurrentRoundNum, 0, 1) && m_fRoundPlayTime >= kEmptyTeamLimit) m_bForceEndAtLimit = true;
        return;
    }
    MatchDecision decision{*this, result};
    // Scores are looked at during the round too, as CheckScores may end it. Matches of rounds are
    // judged only when a round that counts is over.
    if (IsOneOf(room.nGameType, kGameTypeTeamDeathMatch, kGameTypeSuperSoldierTD))
        decision.CheckScores(roundOver);
    else if (roundOver && m_bCountedRound && IsMatchOfRounds(room.nGameType))
        decision.CheckRounds();
}

void CRoundMgr::AwardMatchEndEPGP(std::uint8_t winner) {
    if (winner == kNoTeam || !HasMatchPoints(*GetRoomInfo())) return;
    ForEachPlayer(IsInWorld, [&](const CCharacter& player) {
        const int userNumber = GetUserNumberOfCharacter(&player);
        const std::uint8_t team = m_TeamTable.GetTeamOfPlayer(player.tCharacterIndex);
        // Anybody whose team isn't the winner's gets the loser's level. After a draw the check
        // above has already returned, so nobody gets either.
        m_EPMgr.CalcEventEP(userNumber, team == winner ? kEPLevelWin : kEPLevelLose);
        GetGPAward(userNumber, team == winner ? kGPLevelWin : kGPLevelLose, team);
    });
}

void CRoundMgr::LogNoEndGame() {
    const RoomInfo& room = *GetRoomInfo();
    if (m_bNoEndGameLogged || room.nWinType != kWinByKills) return;
    // With a goal of 100 the log starts at 105. The sum is made in 64 bits so that a huge goal
    // can't overflow.
    const std::int64_t limit = std::int64_t{room.nGoal} + kOvershoot;
    if (room.nGameType == kGameTypeTeamDeathMatch) {
        for (const std::uint8_t team : {0, 1}) {
            const int score = m_TeamTable.GetRoundWins(team);
            if (score < limit) continue;
            LogOvershoot(*this, "ROUNDTYPE_TEAMDEATHMATCH_KILL", "WinTeam", "TeamScores", team, score);
            // The flag is tested only on entry, so if both sides are past the limit, one call logs
            // both, and later calls log nothing.
            m_bNoEndGameLogged = true;
        }
    } else if (room.nGameType == kGameTypeDeathMatch) {
        for (int slot = 0; slot < kMaxPlayers; ++slot) {
            const CCharacter* const character = GetCharacterInSlot(slot);
            if (!character || character->m_tScore[kScoreKills] < limit) continue;
            LogOvershoot(*this, "ROUNDTYPE_DEATHMATCH_KILL", "WinUserIndex", "WinUserKill", slot,
                         character->m_tScore[kScoreKills]);
            m_bNoEndGameLogged = true;
        }
    }
}

// --- The change of sides

void CRoundMgr::StartEscapeSecondPhase() {
    constexpr std::uint8_t kFirstEscapers = 0, kEscapers = 1;
    m_fTeamChangeTime = 0;
    // From here on GetRoundTime returns m_fRoundTimeOverride instead of the mode's usual time.
    m_bTeamsChanged = m_bTeamChange = true;
    m_bTeamChangeRoundStarted = false;

    // Both sides count down from the goal. The second one needs as many escapes as the first has made.
    const int goal = GetRoomInfo()->nGoal;
    const int left = m_TeamTable.GetRoundWins(kFirstEscapers);
    // With a goal of 5 and 2 left over, the first side made 3 escapes, so the second needs 3. If
    // the first made none, the second still needs 1; if it reached the goal, the second needs all
    // 5.
    m_TeamTable.SetTeamRecord(kEscapers, left > 0 ? std::max(goal - left, 1) : goal, 0, 0, 0);
    // The second side gets about the time that the first one used: a limit of 600 with 200.7
    // seconds left gives 600 - 200 - 1 = 399.
    m_fRoundTimeOverride = m_fRoundTimeLimit - static_cast<float>(TruncateToInt32(m_fRoundTimeLeft)) - 1.0f;
    SendToClient(Pack(MSG_SC_TEAM_CHANGE), {});
    // The team record, the clock and the notice above apply to every mode that gets here; only the
    // map regions are for escape alone.
    if (GetGameType() != kGameTypeEscape || !g_pMapRegionMgr) return;
    g_pMapRegionMgr->SetEscapingTeam(kEscapers);
    g_pMapRegionMgr->ResetRadarTimer();
}
