/*
 * Decides when a round is over and what a team is paid for it. CheckRoundEnd asks for the vote
 * first, then for the living, then for the clock, and leaves the outcome in m_Result, from which
 * GetGameMoney works.
 */
#include "shell/hidden2_elimination.h"

#include "rules/round_decision.h"
#include "rules/round_mgr.h"

#include <algorithm>

bool CRoundEndEventHidden2Elimination::CheckRoundEnd() {
    if (!m_pOwner) return false;
    if (IsVoteReached(*m_pOwner)) {
        m_Result.m_nRoundWinner = PickWinnerOfVote(*m_pOwner);
        m_Result.m_bObjective = false;
        m_Result.m_bTimeOver = true;
        return true;
    }

    const auto living = CountLivingByTeam(*m_pOwner);
    const auto hasPlayers = [](int count) { return count > 0; };
    const auto teamsLeft = std::ranges::count_if(living, hasPlayers);
    // With nobody left the round is a draw at once. A last team wins only in a counted round;
    // otherwise play goes on until the time is up.
    if (teamsLeft == 0 || (teamsLeft == 1 && m_pOwner->m_bCountedRound)) {
        const auto winner = std::ranges::find_if(living, hasPlayers);
        m_Result.m_nRoundWinner = teamsLeft == 0 ? kNoTeam : static_cast<std::uint8_t>(winner - living.begin());
        return true;
    }

    if (!IsTimeUp(*m_pOwner)) return false;
    m_Result.m_nRoundWinner = PickHigher(living[0], living[1]);
    m_Result.m_bTimeOver = true;
    return true;
}

int CRoundEndEventHidden2Elimination::GetGameMoney(std::uint8_t team, bool) {
    if (team == m_Result.m_nRoundWinner) return m_Result.m_bTimeOver ? 4000 : 4500;
    if (!m_pOwner) return 2000;
    // A streak of 2 pays 2600; from 4 on it stays 3800.
    constexpr int kForLosers[] = {2000, 2000, 2600, 3200, 3800};  // by the other team's wins in a row
    return kForLosers[std::clamp(m_pOwner->m_TeamTable.GetWinStreak(team == 0 ? 1 : 0), 0, 4)];
}
