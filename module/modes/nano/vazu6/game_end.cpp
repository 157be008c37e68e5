// The report of a Vazu6 match.

#include "protocol/game_end.h"
#include "character/character_mgr.h"
#include "modes/nano/vazu6/rule.h"
#include "modes/nano/vazu6/steps.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/rewards.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Writes to the match log as well, so it should run once per player and report.
std::int16_t GetPlayTimeReward(const UserInfo& user) {
    const std::int16_t reward = CalcPlaySecondsReward(user.fJoinTime);
    WriteMatchLog(FormatString("[RESULT GP] UserID : %d, UserName : %s, PlayTime : %f, GP : %d", user.nUserNumber,
                               user.szUserCharname.c_str(),
                               static_cast<double>(g_pRoundMgr->GetRoundTimeLeft(user.fJoinTime)), reward));
    return reward;
}

}  // namespace

// Fills the report, sends it to the clients and the server application, and only then releases the
// objects of the match, since the report is drawn from its characters and controllers.
void GameRule_Vazu6::EndGame() {
    if (m_nState == Vazu6State::Idle) return;
    const auto report = NewGameEndReport();
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    // Team 0 are the mutants and team 1 the soldiers. With 3 rounds to 5 the winner is 1, with
    // scores of 5 and 3; a tie has no winner, and the two scores aren't set.
    report->m_nWinner = m_nNanoWins == m_nSoldierWins ? kNoTeam : m_nNanoWins > m_nSoldierWins ? 0 : 1;
    if (report->m_nWinner != kNoTeam) {
        const auto [fewer, more] = std::minmax(m_nNanoWins, m_nSoldierWins);
        report->m_nWinnerScore = static_cast<std::uint32_t>(more);
        report->m_nLoserScore = static_cast<std::uint32_t>(fewer);
    }
    report->m_nDecidingKiller = report->m_nFirstKiller = kNoPlayer;
    for (std::uint8_t player = 0; player < kMaxPlayers; ++player) FillReportOf(player, *report);
    ClearReportedShots(*report);

    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
    ReleaseMatchObjects();
    g_pRoundMgr->m_bRoundStarted = false;
}

void GameRule_Vazu6::FillReportOf(std::uint8_t player, GameEndImage& report) const {
    const CCharacter* const character = FindReportedCharacter(player);
    const Controller controller = FindController(character);
    const UserInfo* const user = GetPresentUser(player);
    // An absent character, or a player still loading, gets the entry of an empty slot.
    if (!character || IsLoading(player)) return FillReportSlot(report, player);
    if (!user) return;
    FillReportUser(report, player, *user);
    FillReportCounters(report, player, *character);
    report.m_nTeam[player] = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(player);
    if (!controller) return;  // he has only watched
    // Computer players get no reward for their time, nor a line in the log for it.
    if (!user->bComputer) report.m_nGP[player] = GetPlayTimeReward(*user);

    const Nano::PlayerScore_Vazu6& score = controller->GetScore();
    // Points below 0 count as 0; -50 turned into the unsigned total would become a huge number.
    const int points = std::max(score.m_nPoints, 0), people = g_pCharacterMgr->GetPlayerCharacterCount();
    report.m_nTotalPoints[player] = static_cast<std::uint32_t>(points);
    // This field carries hundreds of points and not kills: 1250 points give 12, and 99 give 0.
    report.m_nKills[player] = static_cast<std::uint16_t>(points / 100);
    report.m_nDeaths[player] = static_cast<std::uint16_t>(score.m_nDeaths);
    report.m_nDamageGiven[player] = static_cast<std::uint16_t>(score.m_nDamage);
    // Both values use the same conversion for the number of players, but from different sums: this
    // one from all points, the basic one from the collected points, which leave out round wins,
    // cuts and the hit bonus of mutants. Each has its own reward added after the conversion.
    report.m_nEP[player] = static_cast<std::int16_t>(GetExperienceOfPoints(points, people) + score.m_nRewardA);
    report.m_nBasicEP[player] =
        static_cast<std::int16_t>(GetExperienceOfPoints(score.m_nCollected, people) + score.m_nRewardB);
    WriteMatchLog(FormatString("[RESULT EP] EP : %d, FameEP : %d", report.m_nEP[player], report.m_nBasicEP[player]));
}
