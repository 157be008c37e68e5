// A round of the spy match ends: the winner, what everybody has earned, and what the clients are told.

#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "modes/team/spy/rule.h"
#include "player/replay_records.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace Spy {

// Needs the round manager to exist. The winner is settled first, then quests and players are dealt
// with, and only then are the points committed and the clients told.
void GameRule_Spy::EndRound() {
    CRoundMgr& rounds = *g_pRoundMgr;
    m_bHasSpies = false;
    ReleaseAllDroppedWeapons();
    rounds.StartRoundTimer(0);
    m_Objectives.Stop();
    const std::uint8_t winner = GetRoundWinner();
    // Quests are decided while hidden spies are still hidden; EndRoundOf exposes them below.
    Quest::InGameQuestManager::GetInstance().OnRoundEnd(winner);
    ClearReplayRecords();
    for (auto& user : m_Users)
        if (user && user->GetCharacter()) EndRoundOf(*user, winner);
    // Follows the loop, because EndRoundOf books its points in the same manager.
    rounds.m_EPMgr.CommitRoundEP();
    rounds.m_nRoundWinner = winner;
    CloseRecords(rounds);
    rounds.AccumulateRoundStatistics();
    SendHitStatistics();
    rounds.AwardRoundEPTeam({.m_nRoundWinner = winner});
    m_Users = {};

    SendMessage51Simple(winner == 0 ? kHelpFirstTeamWon : kHelpSecondTeamWon, 0, 0);
    // Comes before the score table and the handicap, so that both include this win: at 2 to 1, a
    // win of team 0 sends 3 to 1.
    rounds.m_TeamTable.AddRoundWin(winner);
    SendScoreTable({});
    GetRoomInfo()->anTeamHandicap = {rounds.m_TeamTable.GetRoundWins(0), rounds.m_TeamTable.GetRoundWins(1)};
    SendToClient(Pack(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = winner}), {});
}

/// Team 1 wins when the time is over.
std::uint8_t GameRule_Spy::GetRoundWinner() const {
    // A decided bomb outweighs the living: true gives the round to team 0, false to team 1,
    // whoever is left. While it is undecided, team 0 wins only if nobody of team 1 lives.
    if (m_bExploded) return *m_bExploded ? 0 : 1;
    return m_Living[1].GetCount() == 0 ? 0 : 1;
}

void GameRule_Spy::EndRoundOf(SpyUserInfo& user, std::uint8_t winner) {
    // Stands before the return below, so the real name comes back even for somebody who earns
    // nothing. The caller has made sure that the character exists.
    user.SetCallName(user.GetCharacter()->GetName(), true);
    user.SetSubCallName({}, false);
    SpyPlayerCtrlr* const player = user.GetPlayer();
    const UserInfo* const slot = GetPresentUser(user.m_nPlayer);
    if (!player || !slot || !IsInWorld(user.m_nPlayer)) return;
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    const bool hasWon = user.m_nTeam == winner;
    book.CalcEventEP(slot->nUserNumber, hasWon ? kEPRoundWin : kEPRoundLose);
    if (player->IsHiddenSpy() && player->m_bAlive) {
        // Adds 1 for a win and 0 otherwise. Both counters and the reward for survival depend on
        // his still being hidden, so they hang on a test made before he is exposed.
        player->m_nHiddenRoundsWon += hasWon;
        ++player->m_nHiddenRounds;
        player->ChangeSpyState(SpyState::Exposed, SpyReason::RoundEnd);
        book.CalcEventEP(slot->nUserNumber, kEPRoundAlive);
    }
    // Applies to regular players too, and comes last because it would wipe out the state tested
    // above.
    player->ResetSpyState();
}

}  // namespace Spy
