// The end of the match: its report goes to the clients for their result screens, and to the server application, which
// books what everybody has earned. Each gets it once.
#include "protocol/game_end.h"
#include "character/character.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/host_tables.h"
#include "protocol/server_app.h"
#include "rules/ai_levels.h"
#include "rules/game_end_record.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/vote_kick.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

namespace {

// Compared with the play time of the round, counting what was played on another server; at exactly
// 30 the match is no longer void.
constexpr float kVoidTime = 30;

/// Nobody wins rounds there.
bool IsWithoutRoundWins(int type) {
    return IsAIGameType(type) || IsTransformationGameType(type) || type == kGameTypeDeathMatch;
}

// The early returns decide how much a mode shows. Modes without round wins don't get a team count
// here either. Escape gets its two teams here, but its wins come from FillTeamWinner, which
// derives them from the winner.
void FillTeams(GameEndImage& report, const CRoundTeamTable& teams) {
    report.m_bRoomFlag = GetRoomInfo()->bReadyAtOnce;
    report.m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    if (IsWithoutRoundWins(GetGameType())) return;
    report.m_nTeamCount = 2;
    if (GetGameType() == kGameTypeEscape) return;
    for (std::uint8_t team = 0; team < 2; ++team)
        report.m_nWins[team] = static_cast<std::uint16_t>(teams.GetRoundWins(team));
}

// Starts from nobody, so that the AI modes can leave early with valid values. Where HasTeamAwards
// holds, the first killer stays kNoPlayer, though the state of the first kill is still reported.
void FillHonours(GameEndImage& report, const CRoundMgr& match) {
    report.m_nDecidingKiller = report.m_nFirstKiller = kNoPlayer;
    report.m_nFirstKillState = 0;
    const int type = GetGameType();
    if (IsAIGameType(type)) return;
    report.m_nDecidingKiller = match.m_nDecidingKiller;
    report.m_nFirstKillState = match.m_nFirstKillState;
    if (!HasTeamAwards(type)) report.m_nFirstKiller = match.m_nFirstKiller;
}

// A match against nobody, given up at once, earns nothing.

template <class... Fields>
void Zero(Fields&... fields) {
    ((fields = {}), ...);
}

// Works by overwriting, so the slots, the best player and FillHonours must have been written
// before; whatever is filled later stays. Names and user numbers are kept: the players are still
// in the report, with nothing earned.
void MakeVoid(GameEndImage& report) {
    report.m_nEndReason = kVoidMatch;
    // Zero assigns {} to each field, which clears an array for all its slots at once. A new
    // counter that shouldn't show in a void match has to be added to this list.
    Zero(report.m_nWins, report.m_nKills, report.m_nDeaths, report.m_nHeadKills, report.m_nEP, report.m_nGP,
         report.m_nBasicEP, report.m_nTeam, report.m_nRoundsWon, report.m_nRoundsSurvived, report.m_nShotCount,
         report.m_nGroupKills, report.m_nGroupHeadKills, report.m_nBombsPlanted, report.m_nBombsExploded,
         report.m_nBombsDefused, report.m_nTeamKills, report.m_nDamageGiven, report.m_nScore35, report.m_nStreakKills,
         report.m_nShotsHit, report.m_nLongStreaks, report.m_nResult6, report.m_nAccuracy, report.m_nClientItem,
         report.m_nItem);
    report.m_nBestPlayer = report.m_nDecidingKiller = report.m_nFirstKiller = kNoPlayer;
    report.m_bBestPlayerAwarded = false;
    report.m_nFirstKillState = 0;
}

// Who has won.

void SetWinner(GameEndImage& report, int winner, int winnerScore, int loserScore) {
    report.m_nWinner = static_cast<std::uint8_t>(winner);
    report.m_nWinnerScore = static_cast<std::uint32_t>(winnerScore);
    report.m_nLoserScore = static_cast<std::uint32_t>(loserScore);
}

// Goes by the team counters instead of round wins. With 7 against 4, team 0 wins with 7:4; with 4
// against 7, team 1 does, again as 7:4. A draw such as 5:5 is reported as kNoTeam with 0:0.
void FillSideWinner(GameEndImage& report, const CRoundTeamTable& teams) {
    const int first = teams.GetTeamCounterByte(0), second = teams.GetTeamCounterByte(1);
    if (first == second)
        SetWinner(report, kNoTeam, 0, 0);
    else
        SetWinner(report, first > second ? 0 : 1, std::max(first, second), std::min(first, second));
}

void FillTeamWinner(GameEndImage& report, const CRoundMgr& match) {
    const CRoundTeamTable& teams = match.m_TeamTable;
    // When the match ends for lack of players, the side that stayed wins, whatever m_nGameWinner
    // holds and however the rounds stood.
    const bool hasOneSide = match.m_nGameEndReason == kTooFewPlayers;
    const std::uint8_t winner = hasOneSide ? FindSideThatStayed(match) : match.m_nGameWinner;

    if (GetGameType() == kGameTypeEscape) {
        // Escape knows just one win for the whole match, so the score is 1:0 and the wins per team
        // follow from it: winner 1 gives 0 and 1.
        SetWinner(report, winner, 1, 0);
        report.m_nWins[0] = winner == 0;
        report.m_nWins[1] = winner != 0;
    } else {
        // The comparisons serve as team indices. For winner 1 they give 1 and then 0, for winner 0
        // they give 0 and then 1, so the winner's round wins come first.
        SetWinner(report, winner, teams.GetRoundWins(winner == 1), teams.GetRoundWins(winner != 1));
    }
}

// Each family of modes keeps its winner in another place, and the branches exclude each other. In
// OnGameEnd this runs after FillMatch, so a void match still names a winner.
void FillWinner(GameEndImage& report, const CRoundMgr& match) {
    const int type = GetGameType();
    if (type == kGameTypeDeathMatch)
        SetWinner(report, kNoTeam, 0, 0);
    else if (IsAIGameType(type))
        SetWinner(report, RoundEndEventAI::GetInstance().GetResult().m_nRoundWinner, 0, 0);
    else if (IsTransformationGameType(type))
        FillSideWinner(report, match.m_TeamTable);
    else
        FillTeamWinner(report, match);
}

/// What is the same in the report of the match and in that of one player.
void FillMatch(GameEndImage& report, const CRoundMgr& match) {
    // MakeVoid has to come last here: it replaces the honours and the end reason that the lines
    // before it have just set.
    FillHonours(report, match);
    report.m_nMatchValue = match.m_nAceUser;
    report.m_nEndReason = match.m_nGameEndReason;
    if (IsVoidMatch(match)) MakeVoid(report);
}

// Takes its values from the match and not from the players, and runs after FillMatch, so these
// counters also appear in the report of a void match.
void FillCounters(GameEndImage& report, const CRoundMgr& match) {
    for (std::uint8_t team = 0; team < 2; ++team) {
        report.m_nObjectives[team] = static_cast<std::uint16_t>(match.m_TeamTable.GetObjective(team));
        report.m_nTeamCounter[team] = static_cast<std::uint8_t>(match.m_TeamTable.GetTeamCounterByte(team));
    }
    // Copies the whole source, so the report's array must be at least as long as
    // m_anRoundEndReasons.
    std::ranges::copy(match.m_anRoundEndReasons, report.m_nRoundEndReasons.begin());
    if (IsAIGameType(GetGameType())) report.m_nAIResultFlags = static_cast<std::uint32_t>(match.m_nAIResultFlags);
}

void FillRevives(GameEndImage& report) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const CCharacter* const character = FindReportedCharacter(slot);
            character && !character->IsComputerPlayer())
            report.m_nRevives[slot] = static_cast<std::uint8_t>(character->m_nFuncItemUses);
}

// The order matters. ClearReportedShots compares the user numbers that the slots have written, and
// FillMatch may wipe a void match, for which slots and best player must be complete.
void FillReport(GameEndImage& report, const CRoundMgr& match, int userNumberA, int userNumberB) {
    FillTeams(report, match.m_TeamTable);
    for (int slot = 0; slot < kMaxPlayers; ++slot) FillReportSlot(report, slot);
    ClearReportedShots(report);
    report.m_nBestPlayer = FindReportedBestPlayer();
    // The award flag is set if the best player is one of the two users given to OnGameEnd. Without
    // a present user in that slot it keeps its value from the new report.
    if (const UserInfo* const best = GetPresentUser(report.m_nBestPlayer))
        report.m_bBestPlayerAwarded = IsOneOf(best->nUserNumber, userNumberA, userNumberB);
    FillMatch(report, match);
    FillWinner(report, match);
}

/// The clients don't hear of this part.
void FillAIStats(GameEndImage& report, const AIMatchStats& stats, const std::uint16_t (&deaths)[2]) {
    // Section i takes its deaths from deaths[i], so the report can't have more sections than the
    // two entries of that array.
    for (std::size_t i = 0; i < report.m_AISection.size(); ++i) {
        const AIMatchStats::Section& section = stats.m_Sections[i];
        report.m_AISection[i] = {.m_nNumber = static_cast<std::uint8_t>(i),
                                 .m_nPlayers = static_cast<std::uint8_t>(section.m_nPlayers),
                                 .m_nDuration = section.m_nStop - section.m_nStart,
                                 .m_nDeaths = static_cast<std::uint8_t>(deaths[i]),
                                 .m_nFunctionItems = section.m_nFunctionItems};
    }
    report.m_nLevelWeapons = static_cast<std::uint8_t>(stats.m_nLevelWeapons);
    report.m_nBiggestHit = stats.m_nBiggestHit;
    report.m_nBiggestHitWeapon = stats.m_nBiggestHitWeapon;
    // Copies as many times as the report has room for; the last entry of the source is reported on
    // its own in the next line, as a single byte.
    std::copy_n(stats.m_anBossHealth.begin(), report.m_nBossHealthTime.size(), report.m_nBossHealthTime.begin());
    report.m_nBossHealth = static_cast<std::uint8_t>(stats.m_anBossHealth.back());
}

// Has to run before FillAIStats, which takes the difference of stop and start as the duration of a
// section.
void StopSectionTimers(CRoundMgr& match) {
    const RoomInfo& room = *GetRoomInfo();
    if (room.nAILevel == kLevelBeforeBoss) match.StopStopwatchA();
    const bool isSecond = room.nAILevel == kBossLevel && room.nStage == kHardBossStage;
    if (isSecond || (IsAIGameType(room.nGameType) && IsTimedBossLevel())) match.StopStopwatchB();
}

/// Not when another server reports it, nor in a test room, nor when a tutorial is given up.
bool HasResults(const CRoundMgr& match) {
    if (match.m_bHostExitReqSent || GetRoomInfo()->bStartWithAnyPlayer) return false;
    return GetGameType() != kGameTypeTutorial || match.m_bTutorialEnded;
}

// Asked before the report is filled, because filling isn't free of effects: it writes the users'
// EP to the log and resets their shot counts. A repeated call must not do that again.
bool DoClientsHear(const CRoundMgr& match) {
    if (!HasResults(match)) return false;
    PrintLog(PrintLevel::Information, "!m_bHostExitReqSent\r\n");
    if (match.m_bGameEndAlreadySent || g_pSShell->m_bAbnormalState) return false;
    PrintLog(PrintLevel::Information, "!m_bGameEndAlreadySent && !(g_pSShell->GetAbnormalState())\r\n");
    return true;
}

}  // namespace

bool IsVoidMatch(const CRoundMgr& match) {
    const CRoundTeamTable& teams = match.m_TeamTable;
    // A round that goes on from another server has that time already.
    const float playedElsewhere = match.m_bResumedRound ? 0 : GetRoomExtInfo()->fRoundPlayTime;
    // All conditions must hold: one side is empty, the match hasn't got past round 1, and the time
    // is short. With 12 played here and 10 elsewhere the sum of 22 is below 30; with 20 elsewhere
    // the match counts.
    return match.m_nGameEndReason == kTooFewPlayers &&
           (teams.GetTeamPlayerCount(0) == 0 || teams.GetTeamPlayerCount(1) == 0) && match.m_iCurrentRoundNum <= 1 &&
           match.m_fRoundPlayTime + playedElsewhere < kVoidTime && GetRoomInfo()->bFixedStarts;
}

void SendGameEndToClients(GAMEPROTO_SS_GAMEEND& report) {
    if (g_pRoundMgr->m_bHostExitReqSent || g_pSShell->m_bAbnormalState) return;
    // Sets the flag and answers its old value in one step. The check above comes first, so a
    // report that is held back doesn't count as sent.
    if (std::exchange(g_pRoundMgr->m_bGameEndAlreadySent, true)) return;
    // Keeps a copy of its own, so the caller may go on changing the report for the server
    // application.
    g_pRoundMgr->m_pGameEndReport = std::make_shared<GAMEPROTO_SS_GAMEEND>(report);
    SendToClient(Pack(MSG_SC_GAMEEND, report), {});
}

void SendGameEndToServerApp(GAMEPROTO_SS_GAMEEND& report) {
    // The flag is set before anything else, so a second call neither books the match again nor
    // touches the room's state.
    if (std::exchange(g_pRoundMgr->m_bGameEnded, true)) return;
    // Another server reports them, or nothing counts.
    if (g_pRoundMgr->m_bHostExitReqSent || g_pSShell->m_bAbnormalState) report.m_nUserNumber = {};
    if (g_pVoteKickPoll) g_pVoteKickPoll->Abandon();
    g_pServer->SendToServerApp(PackImage(AppNotice::MatchReport, report.Image()));
    g_pServer->SetServerState(ServerState::RoundRunning, 0);
    // IsVoidMatch reads the earlier play time from this information, so it may be emptied only
    // when the report is complete.
    SetRoomExtInfo({});  // who comes into the next match begins anew
}

// May be called more than once: clients and server application have separate flags, and each part
// is skipped once its own is set. Both get the same report object, the clients first, so what is
// added after their sending reaches the server application alone.
void CRoundMgr::OnGameEnd(int userNumberA, int userNumberB) {
    PrintLog(PrintLevel::Information, "OnGameEnd()\r\n");
    const auto report = NewGameEndReport();
    if (DoClientsHear(*this)) {
        FillReport(*report, *this, userNumberA, userNumberB);
        FillCounters(*report, *this);
        if (IsAIGameType(GetGameType())) {
            report->m_nAILevel = static_cast<std::uint16_t>(RoundEndEventAI::GetInstance().GetCurrentLevel());
            report->m_nAIStatCounter = m_anAIStatCounter;
        }
        FillRevives(*report);
        // The hook sees the filled report and runs before either sending, so its changes reach
        // both receivers.
        RuleHook_FillGameEndRecord(*report);
        for (int slot = 0; slot < kMaxPlayers; ++slot) LogReportedWeaponKills(*report, slot);
        if (GetGameType() == kGameTypeGhostElimination) report->m_nGhostRounds = m_anGhostRounds;
        SendGameEndToClients(*report);
        PrintLog(PrintLevel::Information, "m_bGameEndAlreadySent Set TRUE\r\n");
    } else {
        report->m_nUserNumber = {};  // it is about nobody
    }
    // SendGameEndToServerApp sets this flag. Asking it here as well keeps a later call from
    // stopping timers and reporting statistics that have been cleared by then.
    if (!m_bGameEnded) {
        StopSectionTimers(*this);
        FillAIStats(*report, m_AIStats, m_anSectionDeaths);
        report->m_nAIResult = static_cast<std::uint8_t>(m_nAIResultFlags);
        ClearAIStats();
        std::ranges::fill(m_anSectionDeaths, std::uint16_t{0});
        SendGameEndToServerApp(*report);
    }
    m_nRoomMaxConnectUser = 0;
}

// Reports one player's end while the match may go on: just his slot is filled, and neither of the
// sent flags is touched, so OnGameEnd can still report the match itself.
void CRoundMgr::SendPlayerGameEnd(std::uint8_t slot) {
    if (!IsAIGameType(GetGameType()) || !g_pServer->GetHostTable(kAILevelTable)) return;
    const auto report = NewGameEndReport();
    FillTeams(*report, m_TeamTable);
    FillReportSlot(*report, slot);
    report->m_nBestPlayer = kNoPlayer;
    FillMatch(*report, *this);
    SetWinner(*report, 0, 0, 0);
    FillCounters(*report, *this);
    report->m_nAILevel = static_cast<std::uint16_t>(GetRoomInfo()->nAILevel);
    // The loop's slot hides the parameter of the same name; after the loop, slot means the player
    // again, and the report goes to his client.
    for (int slot = 0; slot < kMaxPlayers; ++slot) LogReportedWeaponKills(*report, slot);
    if (const HCLIENT client = GetClientOf(g_pCharacterMgr->GetCharacter(slot)))
        SendToClient(Pack(MSG_SC_GAMEEND, *report), client);
}

// With an empty slot nothing is recorded or sent, and the caller gets null.
CCharacter* CRoundMgr::OnPlayerGameEnd(std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!character) return nullptr;
    RecordAIResult();
    SendPlayerGameEnd(slot);
    return character;
}
