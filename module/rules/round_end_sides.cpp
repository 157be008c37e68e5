// Matches of mutants or ghosts against the others: the round ends when one side is empty.

#include "character/character.h"
#include "rules/round_decision.h"
#include "rules/round_end_events.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"

#include <algorithm>
#include <optional>

namespace {

// A snapshot of the players in the round, counted anew at each check. Living mutants are part of
// m_nLiving as well.
struct SideCount {
    int m_nLiving = 0;
    int m_nLivingMutants = 0;
    int m_nReturningMutants = 0;  ///< dead, with a respawn due
};

// Either flag is enough. A null character is no mutant, so a living record without one counts on
// the other side.
bool IsMutant(const CCharacter* character) { return character && (character->m_bNano || character->m_bNanoHealthSet); }

SideCount CountSides(const CRoundMgr& rounds) {
    SideCount count;
    for (const RespawnInfo& record : rounds.m_RespawnInfo) {
        // Records that are unused or not in this round must not keep a side alive.
        if (!record.m_bInUse || !record.m_bInRound) continue;
        const bool isMutant = IsMutant(record.GetCharacter());
        if (record.IsAliveInRound()) {
            ++count.m_nLiving;
            if (isMutant) ++count.m_nLivingMutants;
        } else if (isMutant && record.m_bDead && record.m_fTimeToRespawn != kNoRespawn) {
            ++count.m_nReturningMutants;
        }
    }
    return count;
}

/// The side that has won, if one has.
std::optional<std::uint8_t> FindWinningSide(const CRoundMgr& rounds, int gameType) {
    constexpr std::uint8_t kMutants = 0, kHumans = 1;
    const SideCount count = CountSides(rounds);
    // Also true when nobody lives, as 0 >= 0. The order of the tests below decides who wins then.
    const bool areAllMutants = count.m_nLivingMutants >= count.m_nLiving;
    if (IsOneOf(gameType, kGameTypeNano, kGameTypeNanoSpecial)) {
        // Asked first, so that the mutants win if nobody is left alive.
        if (areAllMutants) return kMutants;
        if (count.m_nLivingMutants == 0) return kHumans;
    } else if (gameType == kGameTypeNano3 || IsZeda4GameType(gameType)) {
        // Here dead mutants can return, so the humans win only when none lives and none is due
        // back. With 3 humans alive and 1 mutant waiting, neither test holds and the round goes
        // on. If nobody lives at all, that waiting mutant gives the round to his side.
        if (count.m_nLivingMutants == 0 && count.m_nReturningMutants == 0) return kHumans;
        if (areAllMutants) return kMutants;
    }
    // For other game types the count decides nothing, and CRoundEndEventBoss ends them by the
    // clock.
    return {};
}

}  // namespace

bool CRoundEndEventBoss::CheckRoundEnd() {
    if (!m_pOwner) return false;
    // The clock goes before the count: once time is up the humans win, however many mutants live.
    if (IsTimeUp(*m_pOwner)) {
        m_Result.m_nRoundWinner = 1;
        m_Result.m_bTimeOver = true;
        return true;
    }
    // The sides are not compared while the countdown runs. A count without a living mutant could
    // otherwise hand the round to the humans.
    if (m_pOwner->m_fNanoCountdown >= 0) return false;
    const std::optional<std::uint8_t> winner = FindWinningSide(*m_pOwner, GetGameType());
    if (winner) m_Result.m_nRoundWinner = *winner;
    return winner.has_value();
}

bool CRoundEndEventHidden2Elimination::CheckRoundEnd() {
    if (!m_pOwner) return false;
    // The vote comes first and ends the round even if both teams have living players.
    if (EndByVote(*m_pOwner, m_Result)) return true;

    const auto living = CountLivingByTeam(*m_pOwner);
    const auto hasPlayers = [](int count) { return count > 0; };
    const auto teamsLeft = std::ranges::count_if(living, hasPlayers);
    // A round that does not count goes on with one team left, but not with none.
    if (teamsLeft == 0 || (teamsLeft == 1 && m_pOwner->m_bCountedRound)) {
        const auto winner = std::ranges::find_if(living, hasPlayers);
        m_Result.m_nRoundWinner = teamsLeft == 0 ? kNoTeam : static_cast<std::uint8_t>(winner - living.begin());
        return true;
    }

    if (!IsTimeUp(*m_pOwner)) return false;
    // Both teams can still be alive here, so the larger one wins, and even numbers give no winner.
    m_Result.m_nRoundWinner = PickHigher(living[0], living[1]);
    m_Result.m_bTimeOver = true;
    return true;
}

int CRoundEndEventHidden2Elimination::GetGameMoney(std::uint8_t team, bool) {
    // Winning by the clock pays less than winning by elimination.
    if (team == m_Result.m_nRoundWinner) return m_Result.m_bTimeOver ? 4000 : 4500;
    if (!m_pOwner) return 2000;
    constexpr int kForLosers[] = {2000, 2000, 2600, 3200, 3800};  // by the other team's wins in a row
    // The streak is held between 0 and 4 to stay inside the table: 2 wins in a row pay 2600, and 6
    // pay 3800 just as 4 do. After a round without a winner both teams are paid from here.
    return kForLosers[std::clamp(m_pOwner->m_TeamTable.GetWinStreak(team == 0 ? 1 : 0), 0, 4)];
}

void CRoundEndEventHidden2Injection::OnRoundStart() {
    if (!m_pOwner || !IsTimeUp(*m_pOwner)) return;
    m_Result.m_nRoundWinner = 1;
    m_Result.m_bTimeOver = true;
}

bool CRoundEndEventHidden2Injection::CheckRoundEnd() {
    if (!m_pOwner) return false;
    int first = 0, second = 0;
    m_pOwner->CountLivingByGhostFlag(first, second);
    // The round goes on only while both groups have living players and there is time left.
    if (first > 0 && second > 0 && !IsTimeUp(*m_pOwner)) return false;
    // If one group is empty the other has the higher count and wins: 3 against 0 gives team 0.
    m_Result.m_nRoundWinner = PickHigher(first, second);
    m_Result.m_bObjective = false;
    m_Result.m_bTimeOver = true;
    return true;
}
