// The finish line, and the report of a race.
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/weapon_ids.h"
#include "modes/arcade/racing/rule.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "protocol/game_end.h"
#include "rules/game_end_record.h"
#include "rules/rewards.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <fstream>

namespace {

constexpr int kFinishPoints = 3;  ///< the kind
// Caps both the rounds of each racer and the level of the whole match, however many gates the
// course has.
constexpr int kMostRounds = 10;   ///< that a report knows

/// It is only written where somebody has made the folder.
void LogResult(const GameEndImage& report, int slot, const CCharacter& racer) {
    // The cast prints a user number as unsigned, so one with the top bit set doesn't appear as
    // negative.
    const std::string user = std::to_string(static_cast<std::uint32_t>(report.m_nUserNumber[slot]));
    // Without the folder the stream fails to open and drops the text without an exception, so the
    // end of the match goes on undisturbed. Opening for append adds one line for each racer.
    std::ofstream("RURud/RacingResultSendLog.txt", std::ios::app)
        << FormatString("UserID : %s, Score : %d, Round : %d, KillScore : %d, AccKillScore : %d\n", user.c_str(),
                        report.m_nAIReward[slot], report.m_nAIRounds[slot], racer.m_tScore[kScoreAIKills],
                        racer.m_tScore[kScoreAIKillScore]);
}

// The rounds are not set here: FillGameEndRecord adds them later, once all slots are filled.
// Computer players get no earnings, but they do get a team and a reward worked out from their
// kills.
void FillRacer(GameEndImage& report, int slot, const CCharacter& racer, const UserInfo& user) {
    const ScoreBlock& score = racer.m_tScore;
    FillReportUser(report, slot, user);
    FillReportCounters(report, slot, racer);
    if (!user.bComputer) FillReportEarnings(report, slot, racer, user);
    report.m_nTeam[slot] = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot));
    report.m_nAIReward[slot] = CalcGameEndPointRewardDelta(score[kScoreAIKills], score[kScoreAIKillScore]);
}

}  // namespace

void CGameRuleAIRacing::TouchFinishLine(HOBJECT object) {
    constexpr std::uint32_t kFastestRace = 150000;  // milliseconds
    constexpr int kMostEarlyFinishes = 4, kPrize = 5000, kPlayersForWinner = 3;
    PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::TouchFinishLine() Call m_bIsFinish = %d",
             m_bIsFinish);
    // FindRacer turns away whoever came after the start, and the cast whoever is no player object.
    auto* const player = FindRacer(object) ? dynamic_cast<CPlayerObj*>(FindCharacterById(object)) : nullptr;
    if (!player || !g_pRoundMgr || g_pRoundMgr->m_bGameEnded) return;
    // At 149,999 ms after the start the finish is refused, at 150,000 it counts. A refused finish
    // leaves m_bIsFinish alone, so the race goes on for the others.
    if (g_pServer->Milliseconds() - m_nStartTime < kFastestRace) {
        if (player->m_hClient) g_pServer->DropClient(player->m_hClient);
        PrintLog(PrintLevel::Information, "[Racing] Checking FinishHack form ObjectMessageFn(), %s",
                 DescribeRacer(player->tCharacterIndex));
        // GetBonusPerPlayerNum adds this to the player count, so that the bonus of those who stay
        // doesn't shrink with the dropped player. It counts no further than 4 in all, so more is
        // not needed here.
        m_nEarlyFinishes = std::min(m_nEarlyFinishes + 1, kMostEarlyFinishes);
        PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::TouchFinishLine() Return 1");
        return;
    }
    if (m_bIsFinish) return;
    // From here on Update counts the seconds until it calls EndGame, and later touches return
    // above without points.
    m_bIsFinish = true;
    player->ChangeToModeWeaponA(kCarriedWeapon);
    const int points = AddGamePoints(*player, kPrize, kFinishPoints, 0);
    // With fewer than three player characters the finisher still gets his points, but m_nWinner
    // stays -1 and the report names no winner.
    if (g_pCharacterMgr->GetPlayerCharacterCount() >= kPlayersForWinner) m_nWinner = GetUserNumberOfCharacter(player);
    SendToClient(Pack(MSG_SC_FINISH_RACING, GAMEPROTO_SC_FINISH_RACING{.m_hPlayer = object, .m_nPoints = points}), {});
    PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::TouchFinishLine() End");
}

// The last checkpoint is the finish and doesn't count: 7 checkpoints make 6 gates. A level without
// any gives 0, not -1.
int CGameRuleAIRacing::CountGates() const { return std::max(static_cast<int>(m_Checkpoints.size()) - 1, 0); }

int CGameRuleAIRacing::GetRound(int slot) const {
    // The smallest of the three wins. With 13 checkpoints there are 12 gates, and a racer who
    // passed 11 gets 10.
    return std::min({m_Racers[slot].m_nCheckpoints, CountGates(), kMostRounds});
}

void CGameRuleAIRacing::EndGame() {
    if (!g_pRoundMgr || g_pRoundMgr->m_bGameEnded) return;
    PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::EndGame() Call");
    const auto report = NewGameEndReport();
    report->m_bRoomFlag = GetRoomInfo()->bReadyAtOnce;
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    std::ranges::copy(g_pRoundMgr->m_anRoundEndReasons, report->m_nRoundEndReasons.begin());
    // A race is won by a user, not by a team. FillGameEndRecord puts him into m_nModeUserNumber.
    report->m_nWinner = kNoTeam;
    report->m_nAIStatCounter = g_pRoundMgr->m_anAIStatCounter;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = FindReportedCharacter(slot);
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (character && user.bInUse)
            FillRacer(*report, slot, *character, user);
        else
            FillReportSlot(*report, slot);
    }
    ClearReportedShots(*report);
    // Has to run after the slots are filled, because it skips those whose user number is -1, and
    // before the loop below, which logs the rounds it sets.
    FillGameEndRecord(*report);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = FindReportedCharacter(slot);
        if (!character || !GetPresentUser(slot)) continue;
        LogResult(*report, slot, *character);
        PrintLogMsg(kLogAILevelsAtEnd, character->GetName(), character->m_tScore[kScoreAIStartRound],
                    GetRoomInfo()->nAILevel, report->m_nAIRounds[slot]);
    }
    PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::EndGame() Send MSG_SC_GAMEEND");
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
    // Comes last, since the report is made from these fields. It also clears m_bIsFinish, without
    // which Update would ask for the end again.
    static_cast<RacingMatch&>(*this) = RacingMatch();
    PrintLog(PrintLevel::Information, "[AI_RACING] CGameRuleAIRacing::EndGame() End");
}

/// The round manager reports a race that everybody has left.
void CGameRuleAIRacing::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    int most = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Taken before the check for an empty slot, so that racers who have left still count:
        // LogOutClient keeps their checkpoints.
        most = std::max(most, m_Racers[slot].m_nCheckpoints);
        if (report.m_nUserNumber[slot] == -1) continue;
        report.m_nAIRounds[slot] = static_cast<std::uint16_t>(GetRound(slot));
        report.m_nVehicle[slot] = GetVehicle(*GetUserInfoSlot(slot));
    }
    // A finished race counts as all its gates, whatever the racers passed; otherwise the best
    // racer decides. With 8 checkpoints that is 7 after a finish, or 5 if nobody finished and the
    // best one passed 5.
    report.m_nAILevel = static_cast<std::uint16_t>(std::min(m_bIsFinish ? CountGates() : most, kMostRounds));
    report.m_nModeUserNumber = m_nWinner;
}
