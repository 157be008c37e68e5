// A round of the Vazu6 match ends: its winner, its best player, and what the score board says.

#include "character/character_mgr.h"
#include "modes/nano/vazu6/rule.h"
#include "modes/nano/vazu6/steps.h"
#include "player/replay_records.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

struct MvpMeasure {
    RoundMvpKind kind;
    // A pointer to the member lets one loop in ChooseRoundMvp compare players by any of these
    // scores.
    int Nano::PlayerScore_Vazu6::*value;
    const char* name;
};
/// Who leads alone by the first of them that somebody leads by.
constexpr MvpMeasure kMvpMeasures[] = {
    {kMvpKills, &Nano::PlayerScore_Vazu6::m_nRoundKills, "bestKiller"},
    {kMvpInfections, &Nano::PlayerScore_Vazu6::m_nRoundInfections, "BestInfectionUsn"},
    {kMvpDamage, &Nano::PlayerScore_Vazu6::m_nRoundDamage, "bestGivenDamage"},
};

bool HasEnoughForMvp() {
    // Either enough users or enough teams with players will do.
    return GetUserCount() >= kRewardPlayers || g_pRoundMgr->m_TeamTable.CountTeamsWithPlayers() >= kRewardPlayers;
}

}  // namespace

int GetExperienceOfPoints(int points, int players) {
    constexpr int kPointsPerStep = 70;
    constexpr double kFactors[] = {0.05, 0.05, 0.05, 0.1, 0.15, 0.2, 0.4, 0.7, 0.8, 1};  // by players
    const int last = static_cast<int>(std::size(kFactors)) - 1;
    // Whole steps are counted before the factor applies, and the result is cut off. 500 points
    // make 7 steps: with 5 players the factor is 0.2 and 1.4 becomes 1, with 9 or more it is 1 and
    // all 7 remain. Negative points count as 0.
    return TruncateToInt32(std::max(points, 0) / kPointsPerStep * kFactors[std::clamp(players, 0, last)]);
}

// Doesn't touch m_nState. The caller has to move on to the next state, or Update would end the
// same round again.
void GameRule_Vazu6::EndRound() {
    CRoundMgr& rounds = *g_pRoundMgr;
    PrintLog(PrintLevel::Information, "[VAZU6] Round End : Left Time=%f, alive=%d, alive=%d, Total User=%d/%d",
             rounds.m_fRoundTimeLeft, m_nSoldiers, m_nNanos, g_pCharacterMgr->GetCharacterCount(),
             GetRegisteredCount());
    m_fTimer = kEndWait;
    rounds.StartRoundTimer(0);
    ClearReplayRecords();

    // One soldier left in the count is enough, so soldiers also win when the time runs out. If
    // both sides are empty, the mutants win.
    const bool soldiersWon = m_nSoldiers != 0;
    ++(soldiersWon ? m_nSoldierWins : m_nNanoWins);
    SendVazu6Help(soldiersWon ? kHelpSoldiersWon : kHelpNanosWon, 0, {});
    GetRoomInfo()->anTeamHandicap = {m_nNanoWins, m_nSoldierWins};
    ForEachController([=](auto& controller) { controller.OnRoundEnd(soldiersWon); });
    // Comes after the controllers have closed the round, so it compares their scores as OnRoundEnd
    // leaves them.
    ChooseRoundMvp();
    SendToClient(Pack(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = soldiersWon}), {});
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) character->ReturnSpecialWeapon();
}

void GameRule_Vazu6::ChooseRoundMvp() {
    // With too few players the clients get no notice at all, unlike a round in which nobody leads.
    if (!HasEnoughForMvp()) return;
    for (const MvpMeasure& measure : kMvpMeasures) {
        Nano::GamePlayerController_Vazu6* leader = nullptr;
        int best = 0;
        ForEachController([&](auto& controller) {
            const int value = controller.GetScore().*measure.value;
            // Zero never leads, and neither does a controller without a character.
            if (value < best || value == 0 || !controller.GetOwner()) return;
            // An equal value takes the lead away without giving it to anybody. Values of 3, 5 and
            // 5 leave no leader, but a 6 after them would lead alone.
            leader = value > best ? &controller : nullptr;
            best = value;
        });
        // A tie or all zeros passes the choice on to the next measure. Two players with 5 kills
        // each are thus separated by their infections, if at all.
        if (!leader) continue;

        GAMEPROTO_SC_ROUNDMVP notice{.m_nKind = measure.kind, .m_nUserNumber = leader->GetOwner()->m_nUsn};
        // The slot follows from the distance to kMvpKills, so the kinds in the table have to stay
        // in step with the slots of the notice.
        notice.m_nValues[measure.kind - kMvpKills] = static_cast<std::uint8_t>(best);
        SendToClient(Pack(MSG_SC_ROUNDMVP, notice), {});
        const int players = GetRegisteredCount();
        Nano::PlayerScore_Vazu6& score = leader->GetScore();
        score.AddRewardA(GetExperienceOfPoints(score.m_nRoundPoints, players) + players - kMaxPlayers);
        PrintLog(PrintLevel::Information, "[VAZU6] USE_ROUND_MVP : Usn %d, GAMEPROTO_SC_ROUNDMVP : %s",
                 notice.m_nUserNumber, measure.name);
        return;
    }
    // No measure had a single leader, and the clients learn this from an empty notice.
    SendToClient(Pack(MSG_SC_ROUNDMVP, GAMEPROTO_SC_ROUNDMVP{}), {});
    PrintLog(PrintLevel::Information,
             "[VAZU6] USE_ROUND_MVP : Usn Noting, GAMEPROTO_SC_ROUNDMVP : Nothing, Not Playing!!!");
}

void GameRule_Vazu6::SendScoreTable(HCLIENT client) const {
    GAMEPROTO_SC_ALLSCORES board;
    board.m_nTeamScores = {static_cast<std::uint16_t>(m_nNanoWins), static_cast<std::uint16_t>(m_nSoldierWins)};
    std::array<ScoreBoardRecord, kMaxPlayers> records;
    const int count = g_pCharacterMgr->WriteCharacterNames(records);
    // Only the first count records have been filled in. The rest of the array must not be read.
    for (const ScoreBoardRecord& record : std::span(records).first(static_cast<std::size_t>(count))) {
        // The row is added before the test below, so a player who still loads leaves an empty row
        // rather than none.
        auto& row = board.m_Rows.emplace_back();
        const Controller controller = FindController(g_pCharacterMgr->GetCharacter(record.m_nPlayer));
        if (!controller && PlaysInMatch(record.m_nPlayer)) continue;  // he still loads
        // Whoever doesn't play has no controller and is shown with zeros.
        const auto score = controller ? controller->GetScore() : Nano::PlayerScore_Vazu6();
        row = {.m_nPlayer = record.m_nPlayer,
               .m_nKills = static_cast<std::int16_t>(score.m_nKills),
               .m_nDeaths = static_cast<std::int16_t>(score.m_nDeaths),
               .m_nPing = static_cast<std::int16_t>(record.m_nPing),
               .m_nTeam = static_cast<std::int8_t>(g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(record.m_nPlayer)),
               .m_nUserNumber = record.m_nUserNumber,
               .m_nAIScore = score.m_nPoints,
               .m_nScore43 = record.m_tScore[kScoreHumanWins]};
    }
    SendToClient(Pack(MSG_SC_ALLSCORES, board), client);
}
