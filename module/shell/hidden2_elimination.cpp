#include "shell/hidden2_elimination.h"

#include "character/character_mgr.h"
#include "rules/round_mgr.h"
#include "shell/random.h"

#include <algorithm>
#include <array>

namespace {

/// Team 0 or 1, kNoTeam when both have as many.
std::uint8_t PickHigher(int team0, int team1) {
    if (team0 == team1) return kNoTeam;
    return team0 > team1 ? 0 : 1;
}

/// The team of the player with most points. When others have as many, chance decides.
std::uint8_t PickTeamOfBestPlayer(const CRoundTeamTable& teams) {
    int best = 0;
    std::uint8_t winner = kNoTeam;
    bool isTie = false;
    for (int slot = 0; slot < kMaxPlayers && g_pCharacterMgr; ++slot) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character || !character->IsHuman()) continue;
        const int points = character->m_tMatchRecord.m_nPoints;
        const std::uint8_t team = teams.GetTeamOfPlayer(character->tCharacterIndex);
        if (points > best) {
            best = points;
            winner = team;
            isTie = false;
        } else if (points == best && team != winner) {
            isTie = true;
        }
    }
    return isTie ? static_cast<std::uint8_t>(GetRandomInt(0, 1)) : winner;
}

std::array<int, kMaxPlayers> CountLivingByTeam(const CRoundMgr& round) {
    std::array<int, kMaxPlayers> living{};
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const std::uint8_t team = round.m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot));
        if (team < living.size() && round.m_RespawnInfo[slot].IsAliveInRound()) ++living[team];
    }
    return living;
}

}  // namespace

bool CRoundEndEventHidden2Elimination::CheckRoundEnd() {
    if (!m_pOwner) return false;
    const CRoundTeamTable& teams = m_pOwner->m_TeamTable;
    if (m_pOwner->m_bDecisionVote && m_pOwner->m_bDecisionReached) {
        m_Result.m_nRoundWinner = PickHigher(teams.GetRoundDeaths(0), teams.GetRoundDeaths(1));
        if (m_Result.m_nRoundWinner == kNoTeam) m_Result.m_nRoundWinner = PickTeamOfBestPlayer(teams);
        m_Result.m_bObjective = false;
        m_Result.m_bTimeOver = true;
        return true;
    }

    const auto living = CountLivingByTeam(*m_pOwner);
    const auto hasPlayers = [](int count) { return count > 0; };
    const auto teamsLeft = std::ranges::count_if(living, hasPlayers);
    if (teamsLeft == 0 || (teamsLeft == 1 && m_pOwner->m_bCountedRound)) {
        const auto winner = std::ranges::find_if(living, hasPlayers);
        m_Result.m_nRoundWinner = teamsLeft == 0 ? kNoTeam : static_cast<std::uint8_t>(winner - living.begin());
        return true;
    }

    constexpr float kNoLimit = -1;
    if (m_pOwner->m_fRoundTimeLeft == kNoLimit || m_pOwner->m_fRoundTimeLeft > 0) return false;
    m_Result.m_nRoundWinner = PickHigher(living[0], living[1]);
    m_Result.m_bTimeOver = true;
    return true;
}

int CRoundEndEventHidden2Elimination::GetGameMoney(std::uint8_t team, bool) {
    if (team == m_Result.m_nRoundWinner) return m_Result.m_bTimeOver ? 4000 : 4500;
    if (!m_pOwner) return 2000;
    constexpr int kForLosers[] = {2000, 2000, 2600, 3200, 3800};  // by the other team's wins in a row
    return kForLosers[std::clamp(m_pOwner->m_TeamTable.GetWinStreak(team == 0 ? 1 : 0), 0, 4)];
}
