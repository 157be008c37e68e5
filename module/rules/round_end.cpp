// A round ends: wins, money and experience, the players' records, awards, and the wait before the next one. Who has won
// was decided by the room's round-end event (round_end_event.h), which also says what money there is. What each event
// is worth stands in ep_amounts.cpp and gp_award.cpp.

#include "character/character_mgr.h"
#include "character/nano_steps.h"
#include "equipment/explosive.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "player/score_board.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "rules/participants.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/team_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <functional>

namespace {

constexpr float kWaitAfterRound = 5;
constexpr float kLongWaitAfterRound = 10;

// Wins.

/// The team's round wins are its score.
bool ScoresRounds(const RoomInfo& room) {
    return HasTrait(room.nGameType, kScoresRounds) || IsLimitedWeaponsByRounds(room);
}

/// Played for the bomb, or like such a match.
bool IsBombMatch(const RoomInfo& room) {
    return ScoresRounds(room) && !IsOneOf(room.nGameType, kGameTypeTagging, kGameTypeBotTeamMatch);
}

// The two kinds of match keep their wins in different counters of the team table. For other game
// types no team win is counted here.
void CountTeamWin(CRoundMgr& rounds, const RoomInfo& room, std::uint8_t winner) {
    if (ScoresRounds(room))
        rounds.m_TeamTable.AddRoundWin(winner);
    else if (IsTransformationGameType(room.nGameType))
        rounds.m_TeamTable.IncTeamCounterByte(winner);
}

// Players of a decided round.

void ShowScoreBoard(CCharacter* character) {
    // The cast gives null for an empty slot as well as for a character that is no CPlayerObj, so
    // callers may pass whatever the slot holds.
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return;
    player->m_bScoreBoard = true;
    player->m_nScoreBoardWait = 0;
    player->OnScoreInfoOnOff();
}

int GetUserNumber(std::uint8_t slot) {
    const UserInfo* const user = GetPresentUser(slot);
    return user ? user->nUserNumber : -1;
}

/// Team 0 are the mutants, team 1 the humans.
void BookNanoResult(CCharacter& character, std::uint8_t slot, std::uint8_t winner) {
    // If the mutants win, those who are mutants at the end score; if the humans win, those who are
    // not. In the game types of IsZeda4GameType a human must also be alive to score, and his win
    // is counted in his own score; elsewhere dead humans score too.
    const int userNumber = GetUserNumber(slot);
    if (winner == 0 && character.m_bNano) character.AddNanoModeScore(kScoresMutantsWin, userNumber);
    if (winner != 1 || character.m_bNano) return;
    if (IsZeda4GameType(GetGameType())) {
        if (!character.m_bAlive) return;
        ++character.m_tScore[kScoreHumanWins];
    }
    character.AddNanoModeScore(kScoresHumansWin, userNumber);
}

void PayGameMoney(CRoundMgr& rounds, CCharacter& character, std::uint8_t slot, std::uint8_t team) {
    // The amount comes from the round-end event, which is told the team and whether the player is
    // dead. Without an event no money is paid.
    if (!rounds.m_pRoundEndEvent) return;
    const bool isDead = rounds.m_RespawnInfo[slot].m_bDead;
    const auto money = static_cast<std::uint16_t>(rounds.m_pRoundEndEvent->GetGameMoney(team, isDead));
    PrintLog(PrintLevel::Information, "Add Game Money %d : %d", slot, money);
    character.AddGameMoney(money);
}

// Filled by BookTeamResult over all slots and compared by BookWin: equal numbers mean that no
// counted winner has died.
struct WinnerCount {
    int m_nPlayers = 0;
    int m_nSurvivors = 0;
};

void BookTeamResult(CRoundMgr& rounds, CCharacter& character, std::uint8_t slot, std::uint8_t winner,
                    WinnerCount& winners) {
    const std::uint8_t team = rounds.m_TeamTable.GetTeamOfPlayer(slot);
    PayGameMoney(rounds, character, slot, team);
    const bool hasWon = team == winner;
    const int userNumber = GetUserNumber(slot), seconds = TruncateToInt32(rounds.m_fRoundPlayTime);
    if (hasWon) {
        ++character.m_tScore[kScoreRoundsWon];
        character.m_tMissionProgress.OnEvent(MissionEvent::RoundWon);
        ++winners.m_nPlayers;
        if (!rounds.m_RespawnInfo[slot].m_bDead) ++winners.m_nSurvivors;
    }
    // Characters without a present user stop here. They have had their money, round win and place
    // in the winner count by now; only experience and GP need a user number.
    if (userNumber == -1) return;
    rounds.m_EPMgr.CalcEventEP(userNumber, hasWon ? kEPRoundWin : kEPRoundLose, seconds);
    GetGPAward(userNumber, hasWon ? kGPRoundWin : kGPRoundLose, team, seconds);
}

void BookPlayer(CRoundMgr& rounds, std::uint8_t slot, std::uint8_t winner, WinnerCount& winners,
                SharedScoreBoard& board) {
    const RespawnInfo& record = rounds.m_RespawnInfo[slot];
    CCharacter* const character = record.GetCharacter();
    // Comes before the checks below, so players who did not take part in the round see the score
    // board as well.
    ShowScoreBoard(character);
    if (!character || !record.m_bInUse || !record.m_bInRound || !PlaysInMatch(slot)) return;
    // Surviving is rewarded before the event is looked at, so it also counts in game types that
    // have no round-end event.
    if (!record.m_bDead) {
        ++character->m_tScore[kScoreRoundsSurvived];
        if (const int userNumber = GetUserNumber(slot); userNumber != -1)
            rounds.m_EPMgr.CalcEventEP(userNumber, kEPRoundAlive);
    }
    if (!rounds.m_pRoundEndEvent && GetGameType() != kGameTypeEscapeTeamMatch) return;  // its rule ends the rounds
    // A player gets one of the two kinds of booking, never both: in transformation games no round
    // money, round win or winner count is booked.
    if (IsTransformationGameType(GetGameType())) {
        BookNanoResult(*character, slot, winner);
        board.Renew();  // his points are on it
    } else {
        BookTeamResult(rounds, *character, slot, winner, winners);
    }
}

WinnerCount BookPlayers(CRoundMgr& rounds, std::uint8_t winner) {
    WinnerCount winners;
    SharedScoreBoard board;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) BookPlayer(rounds, slot, winner, winners, board);
    return winners;
}

void RewardBestPlayer(CRoundMgr& rounds) {
    const int best = rounds.m_EPMgr.GetLastRoundEarner();
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = rounds.m_RespawnInfo[slot];
        CCharacter* const character = record.GetCharacter();
        // The check for -1 is needed because GetUserNumber gives the same value for a slot without
        // a user; without it such slots would match when there is no best earner.
        if (best != -1 && character && record.m_bInUse && record.m_bInRound && GetUserNumber(slot) == best)
            character->m_tMissionProgress.OnEvent(MissionEvent::BestExperience);
    }
}

// Experience and GP are closed together, so a round counts in both books. BookDraw throws both
// away in the same way when a draw is to be forgotten.
void CommitBooks(CRoundMgr& rounds) {
    rounds.m_EPMgr.CommitRoundEP();
    rounds.m_GPAwardTable.CommitRoundGP();
}

// The order matters: BookPlayers fills both the winner count and the round's experience, and what
// follows works on these. The books are committed last.
void BookWin(CRoundMgr& rounds, const RoomInfo& room, std::uint8_t winner) {
    CountTeamWin(rounds, room, winner);
    const WinnerCount winners = BookPlayers(rounds, winner);
    // The extra counter rises only if no winner fell: 5 winners with 5 survivors raise it, 5 with
    // 4 do not.
    if (room.bMayEndEarly && winners.m_nPlayers == winners.m_nSurvivors) rounds.m_TeamTable.AddExtraCounter(winner);
    if (IsBombMatch(room)) {
        RewardBestPlayer(rounds);
        if (g_pExplosive) g_pExplosive->Reset();
    }
    // Runs when the round's experience is booked but not yet committed.
    rounds.m_EPMgr.CheckAbusingRoundEnd();
    CommitBooks(rounds);
}

// A draw has three outcomes: the round's experience and GP are thrown away, both teams get a win
// and the books are committed, or, for the remaining game types, nothing is done to the books
// here.
void BookDraw(CRoundMgr& rounds, const RoomInfo& room) {
    if (HasTrait(room.nGameType, kForgetsDraws) || IsLimitedWeaponsByRounds(room)) {
        rounds.m_EPMgr.DiscardRoundEP();
        rounds.m_GPAwardTable.DiscardRoundGP();
    } else if (room.nGameType == kGameTypeTagging) {
        // One drawn round adds two wins. With fixed starts SendHelp counts the draw, and
        // CountRounds takes it off again so that the round is counted once.
        rounds.m_TeamTable.AddRoundWin(0);
        rounds.m_TeamTable.AddRoundWin(1);
        const SharedScoreBoard board;
        for (CCharacter* const character : g_pCharacterMgr->GetSlots()) ShowScoreBoard(character);
        CommitBooks(rounds);
    }
}

void CountGhostRound(CRoundMgr& rounds, const RoundResult& result) {
    if (GetGameType() != kGameTypeGhostElimination) return;
    const std::uint8_t winner = result.m_nRoundWinner;
    if (winner == kNoTeam) ++rounds.m_anGhostRounds[4];
    // Places 0 and 1 belong to team 0, 2 and 3 to team 1, and 4 to draws; the odd places are wins
    // by time. Team 1 winning on time gives 2 * 1 + 1 = 3.
    if (winner < 2) ++rounds.m_anGhostRounds[2 * winner + (result.m_bTimeOver ? 1 : 0)];
}

// Records.

/// Points are the kills of the round. A death match is one round of many lives.
void CloseRecord(CCharacter& character, int enemies) {
    MatchRecord& record = character.m_tMatchRecord;
    record.m_nUserNumber = character.m_nUsn;
    record.m_bTookPart = true;
    if (GetGameType() == kGameTypeDeathMatch) {
        record.m_nPoints = character.m_tScore[kScoreKills];
        record.m_bTopScore = false;
        // The life still running at the end is compared too, since it may be the longest.
        if (character.m_bAlive) record.m_fLongestLife = std::max(record.m_fLongestLife, character.GetLifeTime());
    } else {
        record.m_nPoints = static_cast<std::int32_t>(character.m_nLifeKills);
        // The player has at least as many kills as there were opponents: 5 kills against 5 set it,
        // 4 do not. Zero is excluded because it would otherwise pass against an empty team.
        if (record.m_nPoints != 0 && record.m_nPoints >= enemies) record.m_bTopScore = true;
    }
    const auto fired = static_cast<std::uint32_t>(record.m_nShotsFired);
    const auto hit = static_cast<std::uint32_t>(record.m_nShotsHit);
    // 12 hits with 30 shots give 40. Without a shot the result is 0, which also avoids the
    // division by zero.
    const float accuracy = fired == 0 ? 0 : static_cast<float>(hit) * 100 / static_cast<float>(fired);
    record.m_fAccuracy = std::min(accuracy, 100.0f);  // one bullet can hit two
    record.m_bSurvived = character.m_bAlive;
}

/// Clients know the winner of a death match by his place among those who are there.
std::uint8_t GetWinnerForClients(std::uint8_t winner) {
    // In a death match the winner is a slot number, and the empty slots before it are taken off:
    // slot 5 with slots 1 and 3 empty becomes 3. A value from kMaxPlayers up is no slot and passes
    // unchanged; the span below could not be cut at it.
    if (GetGameType() != kGameTypeDeathMatch || winner >= kMaxPlayers) return winner;
    const auto before = g_pCharacterMgr->GetSlots().first(winner);
    return static_cast<std::uint8_t>(winner - std::ranges::count(before, nullptr));
}

// How it goes on.

HelpKind ChooseHelp(const CRoundMgr& rounds, const RoomInfo& room, const RoundResult& result) {
    const std::uint8_t winner = GetWinnerForClients(result.m_nRoundWinner);
    // The first match wins, so a decided match hides who won the round, and a finished side hides
    // it in the game types below.
    if (rounds.m_bForceEndAtLimit) return kHelpMatchDecided;
    if (room.bFixedStarts &&
        (IsOneOf(room.nGameType, kGameTypeTeamDeathMatch, kGameTypeEscape) || IsLimitedWeaponsByKills(room)))
        return kHelpSideIsOver;
    if (winner == kNoTeam) return room.nGameType == kGameTypeWeaponTraining ? kHelpTrainingOver : kHelpDraw;
    if (!result.m_bObjective) return winner == 0 ? kHelpFirstTeamWon : kHelpSecondTeamWon;
    // With an objective the text depends on the side: if team 0 has the bomb, a win of team 0
    // means that it blew up and a win of team 1 that it was defused. Without one, as after a vote,
    // only the winning team is named.
    if (winner == room.nBombTeam) return winner == 0 ? kHelpFirstTeamBlewUp : kHelpSecondTeamBlewUp;
    return winner == 0 ? kHelpFirstTeamDefused : kHelpSecondTeamDefused;
}

void SendHelp(CRoundMgr& rounds, const RoomInfo& room, const RoundResult& result) {
    const HelpKind kind = ChooseHelp(rounds, room, result);
    const int value = kind == kHelpSecondTeamWon ? rounds.m_nAIResultValue : 0;
    SendMessage51Simple(kind, 0, static_cast<std::uint8_t>(value));
    // Only a drawn tagging round with fixed starts goes on to the draw count. EndRound must call
    // this before CountRounds, which subtracts that count.
    if (kind != kHelpDraw || !room.bFixedStarts || room.nGameType != kGameTypeTagging) return;
    ++rounds.m_nTM2DrawCount;
    rounds.SendTM2DrawCount({});
}

// What counts as a round differs. Matches that do not count wins add one per round. Without fixed
// starts the better team's wins are the number, so 3:2 gives 3. With fixed starts all wins are
// summed, so 3:2 gives 5, or 4 if one tagging round was drawn.
int CountRounds(const CRoundMgr& rounds, const RoomInfo& room) {
    const CRoundTeamTable& teams = rounds.m_TeamTable;
    if (!CountsWonRounds(room)) return rounds.m_iCurrentRoundNum + 1;
    if (!room.bFixedStarts) return teams.GetMaxRoundWins();
    const int drawn = room.nGameType == kGameTypeTagging ? rounds.m_nTM2DrawCount : 0;
    return teams.GetRoundWins(0) + teams.GetRoundWins(1) - drawn;
}

float GetWait(const CRoundMgr& rounds, const RoomInfo& room) {
    // A match decided ahead of its limit gets the long wait, except in a captain match or a room
    // that may end early. kGameTypeBigHead has the long wait after every round.
    const bool isDecided = room.nGameType != kGameTypeCaptainMatch && !room.bMayEndEarly && rounds.m_bForceEndAtLimit;
    return isDecided || room.nGameType == kGameTypeBigHead ? kLongWaitAfterRound : kWaitAfterRound;
}

// Totals of the match.

void AddRecord(RoundTotals& totals, const MatchRecord& record, int rank) {
    // Lets totals and values of different types share one sum: the value is converted to 32 bits
    // without a sign, so a flag adds 0 or 1, and the sum goes back to the type of the total.
    const auto add = [](auto& total, auto value) {
        total = static_cast<std::remove_reference_t<decltype(total)>>(total + static_cast<std::uint32_t>(value));
    };
    add(totals.m_nKilledLast, record.m_bKilledLast);
    add(totals.m_nAceKills, record.m_nAceKills);
    add(totals.m_nManyAssists, record.m_nAssists > 2);
    add(totals.m_nRevengeKills, record.m_nRevengeKills);
    add(totals.m_nPlantedBomb, record.m_bPlantedBomb);
    add(totals.m_nDefusedBomb, record.m_bDefusedBomb);
    add(totals.m_nDamageDealt, record.m_nDamageDealt);
    add(totals.m_nFirstPlaces, rank == 0);
    // Second and third place share one total. A rank of -1 matches neither this line nor the one
    // above.
    add(totals.m_nNextPlaces, rank == 1 || rank == 2);
    add(totals.m_nMultiKills, record.m_nMultiKills);
    add(totals.m_nTripleKills, record.m_nTripleKills);
    add(totals.m_nQuadKills, record.m_nQuadKills);
    add(totals.m_nFiveKills, record.m_nFiveKills);
    add(totals.m_nSixKills, record.m_nSixKills);
}

}  // namespace

bool CountsWonRounds(const RoomInfo& room) { return ScoresRounds(room) && room.nGameType != kGameTypeKings; }

void CloseRecords(const CRoundMgr& rounds) {
    const int first = rounds.CountTeamMembers(0), second = rounds.CountTeamMembers(1);
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        const bool isFirst = rounds.m_TeamTable.GetTeamOfPlayer(character->tCharacterIndex) == 0;
        // The record needs the number of opponents, so each player gets the size of the other
        // team. Whoever is not in team 0 is measured against team 0.
        CloseRecord(*character, isFirst ? second : first);
    }
}

void SendHitStatistics() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(character);
        if (player && player->IsPlayingPerson() && player->m_bAlive && player->m_hClient) SendHitStatistics(*player);
    }
}

// Books the round, tells the clients and sets the wait that UpdateBetweenRounds then runs down.
// The result is stored and m_bRoundStarted cleared first; EndDecidedMatch refuses to end a match
// while that flag is set.
void CRoundMgr::EndRound(RoundResult result) {
    const RoomInfo& room = *GetRoomInfo();
    m_LastResult = result;
    m_bRoundStarted = false;
    // A round that does not count brings no wins, money or win experience, but the message, the
    // records and the wait below still follow.
    if (m_bCountedRound) {
        RuleHook_OnRoundEnd(result);
        m_nRoundWinner = result.m_nRoundWinner;
        if (result.m_nRoundWinner < kMaxPlayers)
            BookWin(*this, room, result.m_nRoundWinner);
        else if (result.m_nRoundWinner == kNoTeam)
            BookDraw(*this, room);
    }
    CountFiveKillSurvivors();
    CountGhostRound(*this, result);
    SendToClient(Pack(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = GetWinnerForClients(result.m_nRoundWinner),
                                                             .m_nSecond = result.m_nGameWinner}),
                 {});
    // Must come before AccumulateRoundStatistics, which adds these records to the totals of the
    // match.
    CloseRecords(*this);
    AccumulateRoundStatistics();
    SelectRoundMVP(result);
    AwardRoundEPDeathMatch();
    SendHitStatistics();
    SendHelp(*this, room, result);

    // Needs the wins booked above and the draw count from SendHelp, so it cannot move further up.
    m_iCurrentRoundNum = static_cast<std::int16_t>(CountRounds(*this, room));
    m_fWaitTimeLeftBetweenRounds = GetWait(*this, room);
    // Reaching the limit is only announced here. The match itself ends after the wait, when
    // EndDecidedMatch finds the same limit reached.
    if (room.nRoundLimit != -1 && m_iCurrentRoundNum >= room.nRoundLimit) {
        PrintLogMsg(kLogLevelEnds);
        NotifyCharactersRoundEnd();
        SendVVIPTeamGameEnd();
    }
    SendTeamScoresToSpectatingServer();
    ClearReplayRecords();
}

void CRoundMgr::AccumulateRoundStatistics() {
    std::array<int, kMaxPlayers> points{};
    const auto characters = g_pCharacterMgr->GetSlots();
    std::ranges::transform(characters, points.begin(),
                           [](const CCharacter* character) { return character ? character->GetMatchCounterA() : 0; });
    std::ranges::sort(points, std::greater());
    for (CCharacter* const character : characters) {
        if (!character) continue;
        const int own = character->GetMatchCounterA();
        // The search finds the first equal entry, so players with the same points share a rank: 9,
        // 7, 7 and 4 give 0, 1, 1 and 3. Without points there is no rank, otherwise everybody
        // would be first in a round where nobody scored.
        const auto rank = own == 0 ? -1 : std::ranges::find(points, own) - points.begin();
        AddRecord(character->m_tRoundTotals, character->m_tMatchRecord, static_cast<int>(rank));
    }
}
