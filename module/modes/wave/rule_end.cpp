// The end of a Wave match: what clients and server application are told of it.
#include "character/character_mgr.h"
#include "modes/wave/replication.h"
#include "modes/wave/report.h"
#include "modes/wave/team_stats.h"
#include "modes/wave/wave_rule.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// The most minutes a report may carry for one player. A victory raises the limit by
// kVictoryMinutes, so a winner can reach 55.
constexpr int kMostMinutes = 50;
constexpr int kVictoryMinutes = 5;

constexpr std::size_t kValidFlag = 4;  // its place in the header of the report

/// Only who has played long, in a full match and to a high level, gets it.
int GetVictoryMinutes(float minutes, int characters, int level) {
    // Each factor is 0 below its lower limit, and a single 0 rules out the bonus. The product must
    // reach 1: 20 minutes with 7 characters at level 10 give 1 * 1 * 1 and so 5 minutes, while 6
    // characters at level 11 give 6 / 7 * 1.1 = 0.94 and so none. It is all or nothing, never a
    // part of the 5.
    const double time = minutes >= 15 ? 1 : minutes >= 5 ? minutes / 600.0 : 0;
    const double count = characters >= 10 ? 1 : characters >= 3 ? characters / 7.0 : 0;
    const double growth = level >= 15 ? 1 : level >= 5 ? level / 10.0 : 0;
    return time * count * growth >= 1 ? kVictoryMinutes : 0;
}

void LogStats(const UserInfo& user, const ReportedWaveStats& stats) {
    PrintLog(PrintLevel::Information,
             "[WAVE][RECORD] ID:%d, Name:%s, DmgToPlayer:%d, DmgToNPC:%d, DmgToBD:%d, DmgFromPlayer:%d, DmgFromNPC:%d",
             user.nUserNumber, user.szUserCharname, stats.m_nDmgToPlayer, stats.m_nDmgToNPC, stats.m_nDmgToBD,
             stats.m_nDmgFromPlayer, stats.m_nDmgFromNPC);
    PrintLog(PrintLevel::Information,
             "UseSkill:%d, MortarKill:%d, AirStrikeKill:%d, MortarDeath:%d, AirStrikeKill:%d, MortarUse:%d, "
             "MortarBrekDB:%d ",
             stats.m_nUseSkill, stats.m_nMortarKill, stats.m_nAirStrikeKill, stats.m_nMortarDeath,
             stats.m_nAirStrikeKill, stats.m_nMortarUse, stats.m_nMortarBrekDB);
}

/// How much is earned grows with the number of players.
void FillEarnings(GameEndImage& report, int slot, const PlayerReplicationInfo* player, double minutes, bool hasWon) {
    // Ten characters make a factor of 1; fewer shrink the earnings and more raise them.
    const double crowd = g_pCharacterMgr->GetCharacterCount() / 10.0;
    double points = minutes / 5 * 38;
    // With 10 characters, 20 minutes, 5 kills and a victory: 20 / 5 * 38 = 152, plus 15 for the
    // kills and 10 for winning, makes 177. The lower limit matters for short defeats: after one
    // minute without a kill, 7.6 - 10 would be negative and becomes 0.
    if (player) points = std::max(3.0 * player->m_KillCount + points + (hasWon ? 10 : -10), 0.0);
    // The limit of 5000 is applied before the narrowing, so the result fits the 16 bits of the
    // report.
    const int ep = TruncateToInt32(std::min(crowd * points, 5000.0));
    report.m_nEP[slot] = static_cast<std::int16_t>(ep);
    report.m_nBasicEP[slot] = static_cast<std::int16_t>(hasWon ? ep - 10 : ep + 10);
    // Kills and victory don't count here, only time and crowd: 20 minutes with 10 characters give
    // 260.
    report.m_nGP[slot] = static_cast<std::int16_t>(TruncateToInt32(std::min(13 * minutes * crowd, 1100.0)));
}

void FillPlayer(GameEndImage& report, int slot, int winner) {
    const CCharacter* const character = FindReportedCharacter(slot);
    const UserInfo& user = *GetUserInfoSlot(slot);
    // A slot in use needs a character or a resume record. Otherwise the slot stays as the new
    // report has it.
    if (!user.bInUse || (!character && !FindResumeRecord(slot))) return;
    if (!character) {  // he hasn't come from the other server
        FillReportSlot(report, slot);
        return FillWavePlayer(report, slot, nullptr);
    }
    FillReportUser(report, slot, user);
    LogReportedWeaponKills(report, slot, &user);
    FillReportCounters(report, slot, *character);
    // Both zeros come after FillReportCounters, so they stand whatever it has entered.
    report.m_nRoundsWon[slot] = 0;  // there are no rounds to win
    report.m_nScore70[slot] = 0;

    const std::uint8_t team = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot));
    const bool hasWon = team == winner;
    // The result is used as the minutes he has played, whatever the method's name says.
    const float minutes = g_pRoundMgr->GetRoundTimeLeft(user.fJoinTime) / 60.0f;
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
    report.m_nTeam[slot] = team;
    // Comes before the check for earnings, so level, card and counters are reported even for
    // somebody who can't earn.
    FillWavePlayer(report, slot, player);
    // Leaves early with the general earnings. The minutes, damage statistics and first death below
    // are then neither entered nor logged.
    if (!CanEarn(slot)) return FillReportEarnings(report, slot, *character, user);
    FillEarnings(report, slot, player, minutes, hasWon);
    // The time is passed twice: cut to whole minutes for the amount, and unrounded for the victory
    // bonus. After 15.8 minutes, 15 are counted.
    report.m_nWaveMinutes[slot] = GetWaveMinutes(TruncateToInt32(minutes), hasWon, minutes,
                                                 g_pCharacterMgr->GetCharacterCount(), player ? player->m_Level : 1);
    report.m_WaveStats[slot] = MakeWaveStats(*character);
    LogStats(user, report.m_WaveStats[slot]);
    report.m_nWaveFirstDeath[slot] = character->m_WaveStats.m_nFirstDeathMs;
}

void FillResult(GameEndImage& report, const std::array<std::int32_t, 2>& points) {
    // Set first, so that a draw can return at once. The two scores are then left as they were.
    report.m_nWinner = WaveMatch::kNoWinner;
    if (points[0] == points[1]) return;
    report.m_nWinner = points[0] > points[1] ? 0 : 1;
    // The scores are sorted by result, not by team: points of 80 and 120 give winner 1, winner's
    // score 120 and loser's score 80.
    report.m_nWinnerScore = static_cast<std::uint32_t>(std::max(points[0], points[1]));
    report.m_nLoserScore = static_cast<std::uint32_t>(std::min(points[0], points[1]));
}

}  // namespace

ReportedWaveStats MakeWaveStats(const CCharacter& character) {
    const WaveStats& stats = character.m_WaveStats;
    // The uses of tech cards are counted in CPlayerObj, not in the shared statistics. A character
    // of another class reports 0.
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    return {.m_nDmgToPlayer = stats.m_nDmgToPlayer,
            .m_nDmgToNPC = stats.m_nDmgToNPC,
            .m_nDmgToBD = stats.m_nDmgToBD,
            .m_nDmgFromPlayer = stats.m_nDmgFromPlayer,
            .m_nDmgFromNPC = stats.m_nDmgFromNPC,
            .m_nUseSkill = static_cast<std::uint16_t>(player ? player->m_nTechCardUses : 0),
            .m_nMortarKill = stats.m_nMortarKill,
            .m_nAirStrikeKill = stats.m_nAirStrikeKill,
            .m_nMortarDeath = stats.m_nMortarDeath,
            .m_nAirStrikeDeath = stats.m_nAirStrikeDeath,
            .m_nMortarUse = stats.m_nMortarUse,
            .m_nMortarBrekDB = stats.m_nMortarBrekDB};
}

void FillWavePlayer(GameEndImage& report, int slot, const PlayerReplicationInfo* player) {
    // Written before the null check, because a player without a record still needs a valid level.
    report.m_nWaveLevel[slot] = 1;
    if (!player) return;
    report.m_nWaveAssists[slot] = static_cast<std::int16_t>(player->m_nAssists);
    report.m_nWaveLevel[slot] = static_cast<std::int16_t>(std::max(player->m_Level, 1));
    report.m_nWaveBombers[slot] = static_cast<std::uint32_t>(player->m_nBomberCount);
    report.m_nWaveTurrets[slot] = static_cast<std::uint32_t>(player->m_nTurrets);
    report.m_nTechCardType[slot] = static_cast<std::uint8_t>(player->m_TechCardType);
    // Strike calls are kept by slot in the team statistics and not in the record, so they are
    // fetched separately.
    report.m_nAirStrikeCalls[slot] = static_cast<std::uint8_t>(WaveTeamStats::GetInstance().GetStrikeCalls(slot));
}

std::int16_t GetWaveMinutes(int played, bool hasWon, float minutes, int characters, int level) {
    const int bonus = hasWon ? GetVictoryMinutes(minutes, characters, level) : 0;
    // The bonus is added before the limit applies: 52 minutes give 50 after a defeat and 55, not
    // 57, after a victory. Negative time counts as 0, and the bonus is still added to it.
    const int most = hasWon ? kMostMinutes + kVictoryMinutes : kMostMinutes;
    return static_cast<std::int16_t>(std::min(std::max(played, 0) + bonus, most));
}

/// The round manager reports a match that everybody has left before it was decided.
void WaveGameInfo::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    // Without a decision the fields for winner and scores keep what the caller has put there.
    if (IsDecided()) FillResult(report, m_nTeamPoints);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Only users who are present and have a character are filled in; the other slots stay
        // untouched.
        const CCharacter* const character = GetPresentUser(slot) ? FindReportedCharacter(slot) : nullptr;
        if (!character) continue;
        FillWavePlayer(report, slot, FindPlayerReplicationInfo(character->m_hObject));
        report.m_WaveStats[slot] = MakeWaveStats(*character);
        report.m_nWaveFirstDeath[slot] = character->m_WaveStats.m_nFirstDeathMs;
    }
}

void WaveGameInfo::EndGame() {
    // May be called at any time: nothing is reported until CheckGameOver agrees.
    if (!CheckGameOver()) return;
    const auto report = NewGameEndReport();
    // Who has won is judged here by m_nWinnerTeam, while the winner in the report comes from the
    // points in FillResult.
    for (int slot = 0; slot < kMaxPlayers; ++slot) FillPlayer(*report, slot, m_nWinnerTeam);
    ClearReportedShots(*report);

    report->m_Header[kValidFlag] = 1;
    report->m_nTeamCount = 2;
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    report->m_nBestPlayer = FindReportedBestPlayer();
    report->m_nDecidingKiller = g_pRoundMgr->m_nDecidingKiller;
    report->m_nFirstKiller = g_pRoundMgr->m_nFirstKiller;
    report->m_nFirstDeath = static_cast<std::uint32_t>(m_nFirstDeathMs);
    report->m_nRejoinCount = m_byRejoinCount;
    const WaveTeamStats& teams = WaveTeamStats::GetInstance();
    for (int team = 0; team < 2; ++team) {
        // The second argument picks the kind of creep: 0 for the mortar ones, 1 for those with a
        // buff.
        report->m_nMortarCreeps[team] = static_cast<std::uint8_t>(teams.GetDominatedCreeps(team, 0));
        report->m_nBuffCreeps[team] = static_cast<std::uint8_t>(teams.GetDominatedCreeps(team, 1));
    }
    FillResult(*report, m_nTeamPoints);
    // Clients and server application get the same report, so every field must be set by now.
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}
