/*
 * Runs a coin match from the limits in the room's settings to the pay and the report at its end.
 * Scores live with the players; BroadcastScores copies them into m_anScore, from which the goal is
 * checked. While the match is in play, UpdatePlay also moves the gold coins through their phases,
 * and SetGoldPhase restarts the clock of the phase with each change.
 */
#include "modes/arcade/coins/rule.h"

#include "modes/arcade/coins/notices.h"
#include "modes/arcade/coins/player.h"
#include "protocol/game_end.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kLongestMatch = 1200;  // seconds, where time doesn't decide
constexpr int kGoalOfTest = 600;
constexpr std::uint32_t kAnnouncedWait = 4000, kCoinWait = 5000;
constexpr int kMostEP = 600;

/// A share in tenths, rounded down.
int GetTenths(int value, int tenths) { return static_cast<int>(std::int64_t{value} * tenths / 10); }

// The fewer play, the less a coin pays: 0.7 for five or six players, 0.6 for four or less.
float GetCoinExpFactor(int players) {
    if (players > 10) return 1.0f;
    if (players > 8) return 0.9f;
    if (players > 6) return 0.8f;
    return players > 4 ? 0.7f : 0.6f;
}

}  // namespace

GameRule_CoinMode& GameRule_CoinMode::GetInstance() {
    static GameRule_CoinMode rule;
    return rule;
}

// Hands out the same object as GetInstance, so that both ways lead to one match state.
template <>
GameRule& RuleObject<GameRule_CoinMode>() {
    return GameRule_CoinMode::GetInstance();
}

// ---- The match

void GameRule_CoinMode::ReadRoom() {
    // A goal of 100 points brings gold once the leader has 60. In a match for time the goal is in
    // minutes: 10 make 600 seconds, with gold when less than 240 are left.
    const RoomInfo& room = *GetRoomInfo();
    if (room.nWinType == kWinByScore) {
        m_nRoundTime = kLongestMatch;
        m_nGoal = room.nGoal;
        m_nGoldScore = GetTenths(m_nGoal, 6);
    } else {
        m_nRoundTime = room.nGoal * 60;
        m_nGoldTime = GetTenths(m_nRoundTime, 4);
    }
    // Comes last because it replaces the round time and goal read above.
    if (!room.bStartWithAnyPlayer) return;
    m_nRoundTime = kLongestMatch;
    m_nGoal = kGoalOfTest;
    m_nGoldScore = GetTenths(m_nGoal, 6);
}

void GameRule_CoinMode::StartMatch() {
    GatheringRule::StartMatch();
    SendGoal({});
    SendRespawnPoints({});
    // Also clears head starts that were given before the match began.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (GamePlayer_CoinMode* const player = GetCoinPlayer(slot))
            static_cast<CoinPlayerMatch&>(*player) = CoinPlayerMatch();
    m_Coins.SetTargets(CountCoinPlayers());
    m_Coins.SpawnMissing();
}

void GameRule_CoinMode::UpdatePlay() {
    if (g_pRoundMgr->m_fRoundTimeLeft <= 0 || IsGoalReached()) SetGameEndState(kGatheringOver);
    // Asked after the check for the end, so that a match which has just ended lays no more gold.
    if (m_eState == kGatheringPlay) {
        UpdateHonours();
        UpdateGoldPhase();
    }
}

bool GameRule_CoinMode::IsGoalReached() const {
    // Sees the scores as of the last copy into m_anScore, not the players' own.
    return GetRoomInfo()->nWinType != kWinByTime && std::ranges::max(m_anScore) >= m_nGoal;
}

void GameRule_CoinMode::BroadcastScores() {
    // A slot without a coin player keeps the number that it had.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const GamePlayer_CoinMode* const player = GetCoinPlayer(slot))
            m_anScore[static_cast<std::size_t>(slot)] = player->GetCoinScore();
    constexpr std::uint32_t kShownFactor = 100;
    MessageWriter message = Pack(MSG_SC_SHEEP_SCORE);
    // Clients get the hundredfold: 35 points are sent as 3500.
    for (const int score : m_anScore) message.WriteBits(static_cast<std::uint32_t>(score) * kShownFactor, 32);
    SendToClient(message, {});
}

// ---- Gold

void GameRule_CoinMode::UpdateGoldPhase() {
    // While enough gold coins are out the phase stands still, so laid gold stays in its phase
    // until a coin is missing.
    if (m_Coins.CountCoins(kCoinGold) >= m_Coins.GetTarget(kCoinGold)) return;
    const bool isTimeUp = g_pServer->Milliseconds() - m_nGoldStart >= m_nGoldWait;
    switch (m_eGoldPhase) {
        case kGoldCoinsNone:
            if (GetRoomInfo()->nWinType == kWinByScore ? GetLeaderScore() >= m_nGoldScore
                                                       : TruncateToInt32(g_pRoundMgr->m_fRoundTimeLeft) < m_nGoldTime)
                SetGoldPhase(kGoldCoinsAnnounced);
            break;
        case kGoldCoinsAnnounced:
            if (isTimeUp) SetGoldPhase(kGoldCoinsSoon);
            break;
        // The pause before the next try lasts five seconds. A gold coin that found no free point
        // is tried again in the same way.
        case kGoldCoinsLaid: SetGoldPhase(kGoldCoinsPause); break;
        case kGoldCoinsSoon:
        case kGoldCoinsPause:
            if (isTimeUp) SetGoldPhase(kGoldCoinsLaid);
            break;
    }
}

// From the announcement it takes 4 seconds to the next notice and 5 more to the coin. The phase
// number itself is sent, so the phases 1 to 3 must agree with GoldCoinCode; the pause has no code
// there and stays silent.
void GameRule_CoinMode::SetGoldPhase(int phase) {
    m_eGoldPhase = phase;
    m_nGoldStart = g_pServer->Milliseconds();
    m_nGoldWait = phase == kGoldCoinsAnnounced ? kAnnouncedWait : kCoinWait;
    if (phase == kGoldCoinsLaid) m_Coins.SpawnCoin(kCoinGold);
    if (phase != kGoldCoinsPause) SheepNotice(kCoinNoticeGold).Int(phase).SendTo({});
}

// ---- The end

std::optional<Gathered> GameRule_CoinMode::GetGathered(int slot) const {
    const GamePlayer_CoinMode* const player = GetCoinPlayer(slot);
    return player ? std::optional(Gathered{player->GetCoinScore(), player->CountGathered(), player->CountStolen()})
                  : std::nullopt;
}

void GameRule_CoinMode::AnnounceGameOver() {
    UpdateHonours();
    // Sends what was earned since the last broadcast, so that clients have the final scores before
    // the honours.
    BroadcastScores();
    SendHonours({m_nBestCollector, m_nBestThief, m_nLeader});
}

int GameRule_CoinMode::GetEP(int slot) const {
    const GamePlayer_CoinMode* const player = GetCoinPlayer(slot);
    if (!player) return 0;
    constexpr float kPointsToEP = 0.1f;
    const int minutes = TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime / 60);
    // Counts collected points alone, so a head start earns no EP.
    const double forCoins = double{kPointsToEP} * player->m_nCollected * GetCoinExpFactor(CountCoinPlayers());
    // The cast to float must come before rounding up, because 0.1f is slightly more than a tenth.
    // With eleven players, 200 points and ten minutes give 20 + 100 = 120, where the double would
    // be rounded up to 121.
    return std::min(TruncateToInt32(std::ceil(static_cast<float>(forCoins + minutes * 10))), kMostEP);
}

void GameRule_CoinMode::FillResults(GAMEPROTO_SS_GAMEEND& report) const {
    report.m_WeaponUse = {};  // the sheep mode alone reports it
    report.m_nBestPlayer = m_nLeader;
    ForEachPerson<GamePlayer_CoinMode>(PlaysInMatch, [&](const GamePlayer_CoinMode& player) {
        const std::uint8_t slot = player.tCharacterIndex;
        // The report's rows follow the order of CoinCounter, so a counter that changes its number
        // changes what is reported.
        for (std::size_t i = 0; i < report.m_nCoins.size(); ++i)
            report.m_nCoins[i][slot] = static_cast<std::uint16_t>(player.m_anCoins[i]);
        // A sum over the players, head starts included.
        report.m_nCoinScore += static_cast<std::uint32_t>(player.GetCoinScore());
    });
}
