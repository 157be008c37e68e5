/*
 * Answers questions that deciding a round depends on: whether a match may run without opponents,
 * who is still alive, whether the time is up and whether a vote has ended the round. The functions
 * that take a CRoundMgr only read it. EndByVote writes into the caller's RoundResult, and only
 * when it returns true. The two Tell functions send a round number to the server application.
 */
#include "rules/round_decision.h"

#include "character/character_mgr.h"
#include "protocol/server_app.h"
#include "rules/practice.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/shell_state.h"

namespace {

/// The team of the player with most kills. When others have as many, chance decides.
std::uint8_t PickTeamOfBestPlayer(const CRoundTeamTable& teams) {
    int best = 0;
    std::uint8_t winner = kNoTeam;
    bool isTie = false;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !character->IsPlayingPerson()) continue;
        const int kills = static_cast<int>(character->m_nLifeKills);
        const std::uint8_t team = teams.GetTeamOfPlayer(character->tCharacterIndex);
        if (kills > best) {
            best = kills;
            winner = team;
            isTie = false;
        } else if (kills == best && team != winner) {
            // Equal kills within one team are no tie. If nobody has a kill, the first player with
            // a team already makes one, because winner is still kNoTeam. A later player with more
            // kills clears the tie again.
            isTie = true;
        }
    }
    return isTie ? static_cast<std::uint8_t>(GetRandomInt(0, 1)) : winner;
}

}  // namespace

bool MayBeginAlone() { return IsPractice() || GetRoomInfo()->bReadyAtOnce || g_pSShell->m_bStartWithMinimum; }

std::array<int, kMaxPlayers> CountLivingByTeam(const CRoundMgr& rounds) {
    std::array<int, kMaxPlayers> living{};
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const std::uint8_t team = rounds.m_TeamTable.GetTeamOfPlayer(slot);
        // The size check keeps a team number that is no index out of the array.
        if (team < living.size() && rounds.m_RespawnInfo[slot].IsAliveInRound()) ++living[team];
    }
    return living;
}

bool IsTimeUp(const CRoundMgr& rounds) {
    constexpr float kNoLimit = -1;
    // The limit is compared first because -1, which stands for no limit, would also pass as time
    // that has run out.
    return rounds.m_fRoundTimeLeft != kNoLimit && rounds.m_fRoundTimeLeft <= 0;
}

bool EndByVote(const CRoundMgr& rounds, RoundResult& result) {
    if (!rounds.m_bDecisionVote || !rounds.m_bDecisionReached) return false;
    const CRoundTeamTable& teams = rounds.m_TeamTable;
    const std::uint8_t winner = PickHigher(teams.GetRoundDeaths(0), teams.GetRoundDeaths(1));
    // Without a character manager there are no players to compare, and the tie stands as kNoTeam.
    result.m_nRoundWinner = winner != kNoTeam ? winner : g_pCharacterMgr ? PickTeamOfBestPlayer(teams) : kNoTeam;
    result.m_bObjective = false;
    result.m_bTimeOver = true;
    return true;
}

void TellRoundReached(int round) {
    MessageWriter notice = Pack(AppNotice::RoundReached);
    notice.WriteBits(static_cast<std::uint32_t>(round), 32);
    g_pServer->SendToServerApp(notice);
}

void TellRoundOver(const CRoundMgr& rounds) { TellRoundReached(rounds.m_iCurrentRoundNum + 1); }
