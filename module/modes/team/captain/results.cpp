// What the players earn: battle points for their fights, rewards for the round, and the report of the match.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/team/captain/player.h"
#include "modes/team/captain/rule.h"
#include "protocol/captain_match.h"
#include "protocol/game_end.h"
#include "protocol/match_notices.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kFastWin = 5;        // seconds
constexpr int kFinalWinPlayers = 4;  // that each team must have
constexpr int kMostShownWins = 5;    // of a round
// Can't be mistaken for a number of wins, since those are reported from 2 on.
constexpr int kUsedUp = 1;           // in place of the wins
// Places count from 0, so this is the third one.
constexpr int kLastOfThree = 2;      // place in the battle list

GamePlayer_CaptainMatch* FindPlayer(int slot) {
    return dynamic_cast<GamePlayer_CaptainMatch*>(g_pCharacterMgr->GetCharacter(slot));
}

void BookWonRound(CRoundMgr& rounds, std::uint8_t winner) {
    ForEachPlayer(IsInWorld, [&](CCharacter& player) {
        const std::uint8_t team = GetTeamRecordOfCharacter(&player);
        const bool hasWon = team == winner;
        if (hasWon) player.m_tMissionProgress.OnEvent(MissionEvent::RoundWon);
        const int userNumber = GetUserNumberOfCharacter(&player);
        rounds.m_EPMgr.CalcEventEP(userNumber, hasWon ? kEPRoundWin : kEPRoundLose);
        GetGPAward(userNumber, hasWon ? kGPRoundWin : kGPRoundLose, team);
    });
}

void BookDrawnRound(CRoundMgr& rounds) {
    rounds.m_TeamTable.RoundDraw();
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = rounds.m_RespawnInfo[slot];
        CCharacter* const character = record.GetCharacter();
        // Only those who took part and are still alive have survived the round.
        if (!character || !record.m_bInUse || !record.m_bInRound || record.m_bDead) continue;
        ++character->m_tScore[kScoreRoundsSurvived];
        // The score above is raised for whoever is in the slot, but these points need a user who
        // is present.
        if (const UserInfo* const user = GetPresentUser(slot))
            rounds.m_EPMgr.CalcEventEP(user->nUserNumber, kEPRoundAlive);
    }
}

}  // namespace

// ---- Battle points

int GameRule_CaptainMatch::GetBattlePointValue(int event) const {
    // Events count from 1 and the values from 0: kBattleObserver reads m_nPoints[0], and
    // kBattleEnemyTag, which is 13, reads m_nPoints[12]. Anything outside 1 to 13 is worth 0.
    return event >= 1 && event <= kBattleEvents ? m_nPoints[static_cast<std::size_t>(event - 1)] : 0;
}

void GameRule_CaptainMatch::CountTeamEvent(std::uint8_t team, BattleEvent event) {
    // A player without one of the two teams isn't counted.
    if (team >= m_nEvents.size()) return;
    int place = event;  // the report has the last two the other way round
    if (event == kBattleTagSuccess) place = kBattleEnemyTag;
    if (event == kBattleEnemyTag) place = kBattleTagSuccess;
    // With the swap, kBattleTagSuccess (12) lands at index 12 and kBattleEnemyTag (13) at index
    // 11; the other events land at their number less one.
    ++m_nEvents[team][static_cast<std::size_t>(place - 1)];
}

// Books the event twice: in the player's own list, which waits for SettleBattlePoints, and at once
// in his team's count for the report of the match.
void GamePlayer_CaptainMatch::AddBattlePointEvent(BattleEvent event) {
    m_BattleEvents.push_back(event);
    GameRule_CaptainMatch::GetInstance().CountTeamEvent(GetTeamOfSlotIndex(tCharacterIndex), event);
}

void GamePlayer_CaptainMatch::SettleBattlePoints() {
    for (const BattleEvent event : m_BattleEvents) {
        const int points = GameRule_CaptainMatch::GetInstance().GetBattlePointValue(event);
        m_nBattlePoints = CappedSum(m_nBattlePoints, points);
        m_nRoundPoints = CappedSum(m_nRoundPoints, points);
    }
    // Without this the next result would pay for the same events again.
    m_BattleEvents.clear();
}

void GamePlayer_CaptainMatch::CountFightWin() {
    // The first win of a round starts no streak; each later one adds to it. Three wins give
    // m_nFightWins 3 and add 2 to m_nStreakCount.
    if (++m_nFightWins >= 2) ++m_nStreakCount;
}

// Sorts the player by role and result, and leaves at the first case that fits. Only the winning
// fighter of a fight that was really decided gets to the second half.
void GamePlayer_CaptainMatch::OnFightResult(int kind, std::uint8_t winner, bool isDraw) {
    const GameRule_CaptainMatch& rule = GameRule_CaptainMatch::GetInstance();
    const bool isWinner = GetTeamOfSlotIndex(tCharacterIndex) == winner;
    // Comes before the look at his state, so team mates who wait or watch get it as well.
    if (kind == kRoundDecided && isWinner) AddBattlePointEvent(kBattleTeamRoundWin);
    if (m_nState == kCaptainNone) return;
    if (m_nState != kCaptainFights) return AddBattlePointEvent(kBattleObserver);
    // In a draw both fighters count as losers.
    if (!isWinner || isDraw) return AddBattlePointEvent(kBattleLoser);
    // A win by the enemy's tag brings the plain event alone. It doesn't count for m_nFightWins,
    // and m_bTaggedIn stays set for a later win.
    if (kind == kTagAccepted) return AddBattlePointEvent(kBattleWinner);

    if (kind == kRoundDecided && rule.IsFinalWin(tCharacterIndex)) AddBattlePointEvent(kBattleFinalWin);
    // The exchange clears the mark as it reads it, so one tag pays for one win at most.
    if (std::exchange(m_bTaggedIn, false)) AddBattlePointEvent(kBattleTagAfterWin);
    // The difference is the time that the fight took. With a fight time of 120 s and 116 s left it
    // is 4 s, which is fast enough; exactly 5 s still is.
    if (g_pRoundMgr && rule.GetFightTime() - g_pRoundMgr->m_fRoundTimeLeft <= kFastWin)
        AddBattlePointEvent(kBattleFastWin);
    // Has to come before the tests below, which include this win. The fourth win in a round brings
    // both streak events and kBattleWinner.
    CountFightWin();
    if (m_nFightWins > 1) AddBattlePointEvent(kBattleWinningStreak);
    if (m_nFightWins >= 4) AddBattlePointEvent(kBattleGameWinningStreak);
    AddBattlePointEvent(kBattleWinner);
}

bool GameRule_CaptainMatch::IsFinalWin(std::uint8_t player) const {
    if (!g_pRoundMgr || g_pRoundMgr->m_TeamTable.GetMaxRoundWins() < 1) return false;
    // Both teams need the number: four against three is no final win.
    if (std::ranges::any_of(m_Teams, [](const CaptainTeam& team) { return team.m_nPlayers < kFinalWinPlayers; }))
        return false;
    // He is the last one when his place ends the list or the next place has nobody ready. At index
    // 4 there is no next place; at index 2 it depends on index 3 alone.
    return std::ranges::any_of(m_Teams, [=](const CaptainTeam& team) {
        const int index = team.FindIndex(player);
        return index != -1 &&
               (index + 1 >= kBattleListLength || !FindFighter(team.m_List[static_cast<std::size_t>(index + 1)]));
    });
}

std::uint8_t GameRule_CaptainMatch::GetFightResultCode(CaptainResult kind, std::uint8_t winner,
                                                       const Fighters& fighters) const {
    // The check of winner also guards the two lookups below, fighters[winner] and m_Teams[1 -
    // winner].
    if (kind == kTagAccepted || winner >= m_Teams.size()) return 0;
    const GamePlayer_CaptainMatch* const player = FindPlayer(fighters[winner]);
    // Two to five wins are their own code. One win, or more than five, goes on to the question
    // whether the other list is used up.
    if (player && player->m_nFightWins >= 2 && player->m_nFightWins <= kMostShownWins)
        return static_cast<std::uint8_t>(player->m_nFightWins);
    const CaptainTeam& loser = m_Teams[1 - winner];
    // The loser's next place must be index 3 or higher, and at least two rounds must be finished.
    const bool isUsedUp = kind == kRoundDecided && m_nRoundsFinished > 1 && loser.m_nNext > kLastOfThree;
    return isUsedUp && !loser.HasFighterLeft() ? kUsedUp : 0;
}

void GameRule_CaptainMatch::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct&) {
    auto* const player = dynamic_cast<GamePlayer_CaptainMatch*>(g_pCharacterMgr->GetCharacterByHandle(killer));
    const auto* const loser = dynamic_cast<const GamePlayer_CaptainMatch*>(victim);
    // Computer players fail the casts above, so neither killing one nor being killed by one brings
    // an event here.
    if (!player || !loser || player == loser) return;  // nobody earns anything for his own death
    // The first half keeps an unset handle from counting as a match.
    if (player->m_hLastKiller && player->m_hLastKiller == loser->m_hObject) {
        player->AddBattlePointEvent(kBattleRevenge);
        // One death can be avenged once.
        player->m_hLastKiller = {};
    }
    // One won fight is enough here, while the victim's own streak event takes two.
    if (loser->m_nFightWins >= 1) player->AddBattlePointEvent(kBattleBlockWinningStreak);
}

// ---- The round

void GameRule_CaptainMatch::OnRoundEnd(RoundResult& result) {
    if (!g_pRoundMgr) return;
    if (result.m_nRoundWinner != kNoTeam)
        BookWonRound(*g_pRoundMgr, result.m_nRoundWinner);
    else
        BookDrawnRound(*g_pRoundMgr);
    // The default choice is made only when battle points are tied. With the MVP switched off
    // neither function runs.
    if (g_pRoundMgr->IsRoundMvpOn() && !PickRoundMVP(result)) g_pRoundMgr->PickRoundMVPDefault(result);
}

/// The one with most battle points; false when several have as many.
bool GameRule_CaptainMatch::PickRoundMVP(const RoundResult& result) const {
    int best = 0, bestUser = 0;
    // Both passes share this filter, so the tie is looked for among the same players as the best
    // one.
    const auto forCandidates = [&](auto consider) {
        for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot)
            if (const GamePlayer_CaptainMatch* const player = FindPlayer(slot);
                player && IsRoundMvpCandidate(slot, result.m_nRoundWinner, player))
                consider(*player);
    };
    forCandidates([&](const GamePlayer_CaptainMatch& player) {
        // Only a higher number replaces the best, so the first of several equals is kept. If
        // nobody has more than 0, bestUser stays 0 as well.
        if (player.m_nRoundPoints <= best) return;
        best = player.m_nRoundPoints;
        bestUser = player.m_nUsn;
    });
    bool isTied = false;
    forCandidates([&](const GamePlayer_CaptainMatch& player) {
        // With 30, 30 and 20 points the first 30 is the best, and the second one, having another
        // user number, makes the tie.
        isTied |= player.m_nRoundPoints == best && player.m_nUsn != bestUser;
    });
    if (isTied) return false;

    SendToClient(Pack(MSG_SC_ROUNDMVP, GAMEPROTO_SC_ROUNDMVP{.m_nKind = kMvpBattlePoints,
                                                             .m_nValues = {static_cast<std::uint8_t>(best)},
                                                             .m_nUserNumber = bestUser}),
                 {});
    // OnRoundEnd has made sure that g_pRoundMgr is there; another caller would have to do the
    // same.
    g_pRoundMgr->m_EPMgr.ApplyRoundMVP(bestUser);
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn %d, GAMEPROTO_SC_ROUNDMVP : BestBattlePointPlayer",
             bestUser);
    return true;
}

// ---- The match

void GameRule_CaptainMatch::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const GamePlayer_CaptainMatch* const player = FindPlayer(slot);
        if (!player) continue;
        report.m_nBattlePoints[slot] = static_cast<std::uint32_t>(player->m_nBattlePoints);
        report.m_nStreaks[slot] = static_cast<std::uint16_t>(player->m_nStreakCount);
        const UserInfo* const user = GetPresentUser(slot);
        // Battle points and streaks are in the report by now, so they are kept even when the user
        // is gone; only the EP is left out.
        if (!g_pRoundMgr || !user) continue;
        CEPMgr& book = g_pRoundMgr->m_EPMgr;
        // Booked before LogUserEP is asked for the number that goes into the report.
        book.CalcEventEP(user->nUserNumber, kEPModeScore, player->m_nBattlePoints);
        report.m_nEP[slot] = static_cast<std::int16_t>(book.LogUserEP(user->nUserNumber));
    }
    // Copied as it stands, since CountTeamEvent has counted in the order of the report.
    report.m_nBattleEvents = m_nEvents;
}
