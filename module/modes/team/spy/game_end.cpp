// The report of a spy match.

#include "protocol/game_end.h"
#include "character/character_mgr.h"
#include "modes/team/spy/rule.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/rewards.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace Spy {

namespace {

// Adds place by place and stops at the end of the shorter range. The sum of two bytes is an int,
// hence the cast back.
template <class Totals, class Counts>
void AddCounts(Totals& totals, const Counts& counts) {
    std::ranges::transform(totals, counts, totals.begin(),
                           [](int total, int count) { return static_cast<std::uint8_t>(total + count); });
}

}  // namespace

void GameRule_Spy::EndGame() {
    if (m_nState == RuleState::Idle) return;
    CRoundMgr& rounds = *g_pRoundMgr;
    const std::array<std::uint32_t, 2> wins{static_cast<std::uint32_t>(rounds.m_TeamTable.GetRoundWins(0)),
                                            static_cast<std::uint32_t>(rounds.m_TeamTable.GetRoundWins(1))};
    // Seven wins against five make team 0 the winner, with scores of 7 and 5. Equal wins give
    // kNoTeam, and the two scores then stay as NewGameEndReport left them.
    const std::uint8_t winner = wins[0] == wins[1] ? kNoTeam : wins[0] > wins[1] ? 0 : 1;

    const auto report = NewGameEndReport();
    report->m_nTeamCount = 2;
    std::ranges::copy(wins, report->m_nWins.begin());
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    report->m_nWinner = winner;
    if (winner != kNoTeam) {
        report->m_nWinnerScore = wins[winner];
        report->m_nLoserScore = wins[1 - winner];
    }
    report->m_nDecidingKiller = report->m_nFirstKiller = kNoPlayer;
    report->m_nFirstKillState = rounds.m_nAceUser;  // clients of this mode look for the ace here
    report->m_nRoundsToWin = static_cast<std::uint8_t>(GetRoomInfo()->nRoundLimit);
    for (std::uint8_t player = 0; player < kMaxPlayers; ++player) FillReportOf(player, winner, *report);
    ClearReportedShots(*report);

    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
    // Cleared only after the reports are filled, because FillReportOf reads the scores for each
    // player.
    m_Scores = {};
    rounds.m_bRoundStarted = false;
}

// Fills one player's slot in stages. Without a character it gets only what FillReportSlot writes;
// a computer player gets his user data and counters; a human also gets his earnings and adds to
// the match totals.
void GameRule_Spy::FillReportOf(std::uint8_t player, std::uint8_t winner, GAMEPROTO_SS_GAMEEND& report) const {
    const CCharacter* const character = FindReportedCharacter(player);
    const UserInfo* const user = GetPresentUser(player);
    const std::optional<SpyScoreInfo>& score = m_Scores[player];
    if (!character) return FillReportSlot(report, player);
    // The slot may have changed hands since the score was made. The handle tells whether it
    // belongs to the character who is there now.
    if (!user || !score || score->m_hCharacter != character->m_hObject) return;
    // In a draw the winner is kNoTeam, so players of both teams get the losing level.
    if (CanEarn(player))
        g_pRoundMgr->m_EPMgr.CalcEventEP(user->nUserNumber, user->nTeam == winner ? kEPLevelWin : kEPLevelLose);

    FillReportUser(report, player, *user);
    FillReportCounters(report, player, *character);
    report.m_nTeam[player] = user->nTeam;
    report.m_nPlayTime[player] = 0;  // clients of this mode don't hear of it, nor of the next one
    report.m_nTripleKills[player] = 0;
    // Computer players keep these zeros. For a human they are replaced below by the rounds he
    // ended as a living, hidden spy.
    report.m_nRoundsWon[player] = report.m_nRoundsSurvived[player] = 0;
    LogReportedWeaponKills(report, player, user);
    if (user->bComputer) return;
    FillReportEarnings(report, player, *character, *user);
    if (CanEarn(player)) report.m_nGP[player] = CalcPlaySecondsReward(user->fJoinTime);
    // A sum over all reported humans, not a value for each player; the same goes for m_nSpyStats
    // at the end.
    AddCounts(report.m_nSpyQuests, score->m_nCompleted);
    const auto* const spy = dynamic_cast<const SpyPlayerCtrlr*>(character);
    if (!spy) return;
    report.m_nRoundsWon[player] = spy->m_nHiddenRoundsWon;
    report.m_nRoundsSurvived[player] = spy->m_nHiddenRounds;
    AddCounts(report.m_nSpyStats, spy->m_nSpyStatistics);
}

}  // namespace Spy
