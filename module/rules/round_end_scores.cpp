// Rounds that end at a goal or by the clock.

#include "character/character_mgr.h"
#include "rules/participants.h"
#include "rules/round_decision.h"
#include "rules/round_end_events.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"

#include <algorithm>
#include <boost/container/static_vector.hpp>
#include <utility>

namespace {

using ResultList = boost::container::static_vector<const CCharacter*, kMaxPlayers>;

// Collects the characters that take part in the match. The list has a fixed capacity of
// kMaxPlayers and does not own the characters, so it is good only for the check that made it.
ResultList ListResults() {
    ResultList results;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && PlaysInMatch(*character)) results.push_back(character);
    return results;
}

/// Most kills, then fewest deaths. Nobody when several have the same. Each player is his own team.
std::uint8_t PickBest(const ResultList& results) {
    const auto rank = [](const CCharacter* character) {
        // Pairs are compared by kills first. Deaths are negated so that fewer rank higher: 10
        // kills and 4 deaths give (10, -4), which beats (10, -6).
        return std::pair(character->m_tScore[kScoreKills], -character->m_tScore[kScoreDeaths]);
    };
    const auto best = std::ranges::max_element(results, {}, rank);
    // The test for the end comes first, as an empty list has no best player to dereference. A
    // count above 1 means that another player has the same kills and deaths.
    if (best == results.end() || std::ranges::count(results, rank(*best), rank) > 1) return kNoTeam;
    return (*best)->tCharacterIndex;
}

// Time without death, at the end of a match. StartNoDeathCountdown starts it once.

constexpr int kNoticeAhead = 5;  ///< kills or seconds

// Keeps the advance notice to a single one, and to the time before the countdown has begun.
bool MayAnnounceNoDeath(const CRoundMgr& rounds) {
    return rounds.m_nNoDeathState == CRoundMgr::NoDeathState::None && !rounds.m_bNoDeathNoticeSent;
}

void PrepareNoDeathByKills(CRoundMgr& rounds, int score, int goal) {
    const float start = static_cast<float>(goal) - rounds.m_fNoDeathOffset;
    // With a goal of 50 and an offset of 10 the start is 40: the notice goes out from 35 on, the
    // countdown begins at 40. If the score jumps straight to 40, this check still sends the
    // notice, and only a later one can start the countdown.
    if (static_cast<float>(score + kNoticeAhead) >= start && MayAnnounceNoDeath(rounds))
        rounds.SendNoDeathNotify(false);
    else if (static_cast<float>(score) >= start)
        rounds.StartNoDeathCountdown(false, {});
}

void PrepareNoDeathByClock(CRoundMgr& rounds) {
    // The same in seconds: with an offset of 30 the notice is due at 35 seconds left, the
    // countdown at 30.
    if (rounds.m_fRoundTimeLeft <= rounds.m_fNoDeathOffset + kNoticeAhead && MayAnnounceNoDeath(rounds))
        rounds.SendNoDeathNotify(true);
    else if (rounds.m_fRoundTimeLeft <= rounds.m_fNoDeathOffset)
        rounds.StartNoDeathCountdown(false, {});
}

}  // namespace

bool CRoundEndEventDeathMatch::CheckRoundEnd() {
    if (!m_pOwner) return false;
    const RoomInfo& room = *GetRoomInfo();
    const ResultList results = ListResults();
    bool isOver = false;
    if (room.nWinType == kWinByKills) {
        for (const CCharacter* const character : results) {
            // The loop does not stop at the first player who has reached the goal, so among
            // several the last in the list is kept.
            if (character->m_tScore[kScoreKills] < room.nGoal) continue;
            m_Result.m_nRoundWinner = character->tCharacterIndex;
            isOver = true;
        }
    }
    if (!IsTimeUp(*m_pOwner) || !IsOneOf(room.nWinType, kWinByKills, kWinByTime)) return isOver;
    // When time is up the ranking replaces a winner found by the goal, and a tie at the top leaves
    // the round without one.
    m_Result.m_nRoundWinner = PickBest(results);
    if (room.nWinType == kWinByKills) m_Result.m_bTimeOver = true;
    return true;
}

bool CRoundEndEventTeamDeathMatch::CheckRoundEnd() {
    if (!m_pOwner) return false;
    const RoomInfo& room = *GetRoomInfo();
    const CRoundTeamTable& teams = m_pOwner->m_TeamTable;
    const bool hasNoDeathTime = GetCurrentMapKind() == kMapKindNoDeathTime;
    const bool isTimeUp = IsTimeUp(*m_pOwner);
    bool isOver = false;
    if (room.nWinType == kWinByKills) {
        for (const std::uint8_t team : {0, 1}) {
            // In this mode the table's round wins hold the team's score, which is compared with
            // the room's goal.
            const int score = teams.GetRoundWins(team);
            if (hasNoDeathTime) PrepareNoDeathByKills(*m_pOwner, score, room.nGoal);
            if (score < room.nGoal) continue;
            m_Result.m_nRoundWinner = team;
            isOver = true;
        }
        if (isTimeUp) {
            // Only a stopgap for the match check below. The scores are compared after it.
            m_Result.m_nRoundWinner = kNoTeam;
            m_Result.m_bTimeOver = true;
            isOver = true;
        }
        if (room.bFixedStarts) m_Result.m_nRoundWinner = kNoTeam;
        m_pOwner->CheckMatchDecided(isOver, m_Result);
    }
    // With a kill goal this needs isOver to be still true after CheckMatchDecided, which can take
    // it back.
    if (isTimeUp && (room.nWinType == kWinByTime || (isOver && m_Result.m_bTimeOver))) {
        m_Result.m_nRoundWinner = PickHigher(teams.GetRoundWins(0), teams.GetRoundWins(1));
        // Even scores are settled by fewer deaths, negated because PickHigher prefers the larger
        // number. At 40 to 40 with 12 and 15 deaths, -12 is higher and team 0 wins. If the deaths
        // are even too, there is no winner.
        if (m_Result.m_nRoundWinner == kNoTeam)
            m_Result.m_nRoundWinner = PickHigher(-teams.GetDeaths(0), -teams.GetDeaths(1));
        isOver = true;
    }
    // With a kill goal the loop above has done this already, by score instead of by time.
    if (hasNoDeathTime && room.nWinType == kWinByTime) PrepareNoDeathByClock(*m_pOwner);
    return isOver;
}

bool RoundEndEventEscape::CheckRoundEnd() {
    // No answer is given while the sides are being changed.
    if (!m_pOwner || m_pOwner->m_bTeamChange) return false;
    const std::uint8_t escaping = m_pOwner->m_bTeamsChanged ? 1 : 0;
    // The score is what is left to do, so the escaping team has made it at 0 or below.
    if (m_pOwner->m_TeamTable.GetRoundWins(escaping) <= 0) {
        m_Result.m_nRoundWinner = escaping;
        return true;
    }
    if (IsTimeUp(*m_pOwner)) {
        // In the second phase, time running out gives the round to team 0. In the first it gives
        // no winner.
        m_Result.m_nRoundWinner = escaping == 1 ? 0 : kNoTeam;
        return true;
    }
    if (GetRoomInfo()->bFixedStarts) m_Result.m_nRoundWinner = kNoTeam;
    return false;
}

bool CRoundEndEventTutorial::CheckRoundEnd() {
    const RoomInfo& room = *GetRoomInfo();
    // The clock alone can end this one. No winner is written, so the result stays as the round
    // start reset it.
    return m_pOwner && IsTimeUp(*m_pOwner) && (room.nGameType == kGameTypeTutorial || room.bStartWithAnyPlayer);
}

bool CRoundEndEventTrainingWeapon::CheckRoundEnd() {
    return m_pOwner && IsTimeUp(*m_pOwner) && GetRoomInfo()->nWinType == kWinByTime;
}
