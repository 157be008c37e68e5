// Points of a sheep match, its winners and its report.

#include "character/find_character.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "protocol/game_end.h"
#include "protocol/user_stat.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <functional>
#include <map>

namespace {

// Points that make one step of experience in GetEP.
constexpr int kScoreForExp = 300;

// The share of the experience grows with the match: 3 players get 0.6 of it, 4 or 5 get 0.7, 6 or
// 7 get 0.8, 8 or 9 get 0.9, and from 10 on it is whole.
float GetSheepExpFactor(int players) {
    if (players < 4) return 0.6f;
    if (players < 6) return 0.7f;
    if (players < 8) return 0.8f;
    return players < 10 ? 0.9f : 1.0f;
}

}  // namespace

// ---- Points

std::optional<Gathered> GameRule_SheepMode::GetGathered(int slot) const {
    const GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
    return player ? std::optional(Gathered{player->m_nScore, player->m_nPickedUp, player->m_nStolen}) : std::nullopt;
}

// Runs once a second with false, and a last time from AnnounceGameOver with true. That last run
// adds no points for sheep, but still brings honours and ranks up to date.
void GameRule_SheepMode::UpdateScores(bool final) {
    for (int slot = 0; slot < kMaxPlayers && !final; ++slot)
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot); player && GetPresentUser(slot))
            player->AddPointsPerSecond();
    UpdateHonours();
    // Ranks begin at 1 for the best. Who isn't in the ranking keeps the rank he had.
    int rank = 0;
    for (const std::uint8_t slot : RankPlayers()) {
        ++rank;
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot)) player->m_nRank = rank;
    }
}

std::vector<std::uint8_t> GameRule_SheepMode::RankPlayers() const {
    std::map<std::int64_t, std::uint8_t, std::greater<>> order;  // of two with the same key, the second has no rank
    ForEachPlayer(PlaysInMatch, [&](const CCharacter& player) {
        // The slot breaks ties: 500 points in slots 2 and 5 give the keys 502 and 505, so slot 5
        // comes first. The sum is made in 64 bits, where it can't overflow.
        order.emplace(std::int64_t{m_anScore[player.tCharacterIndex]} + player.tCharacterIndex, player.tCharacterIndex);
    });
    std::vector<std::uint8_t> ranking;
    for (const auto& [key, slot] : order) ranking.push_back(slot);
    return ranking;
}

void GameRule_SheepMode::BroadcastScores() const {
    if (!m_bFinalPhase) {
        MessageWriter message = Pack(MSG_SC_SHEEP_SCORE);
        // Empty slots are written too, since a score's place in the message is what says whose it
        // is.
        for (const int score : m_anScore) message.WriteBits(static_cast<std::uint32_t>(score), 32);
        return SendToClient(message, {});
    }
    ForEachPerson<GamePlayer_SheepMode>(IsInWorld, [this](const GamePlayer_SheepMode& player) {
        const std::uint8_t slot = player.tCharacterIndex;
        MessageWriter message = Pack(MSG_SC_SHEEP_MINIGAMESCORE);
        // In the final phase a person hears just his own gain since its start: 5200 points on a
        // base of 5000 are sent as 200.
        message.WriteBits(static_cast<std::uint32_t>(m_anScore[slot] - m_anMinigameBase[slot]), 32);
        SendToClient(message, player.m_hClient);
    });
}

// ---- The end

void GameRule_SheepMode::AnnounceGameOver() {
    // Has to come before BroadcastScores, which would otherwise send the gains of the last game
    // and not the totals.
    m_bFinalPhase = false;
    UpdateScores(true);
    BroadcastScores();
    m_nMatchEnd = g_pServer->Milliseconds();
    SendHonours({m_nBestCollector, m_nBestThief});
}

int GameRule_SheepMode::GetEP(int slot) const {
    // The division is between integers, so a begun step is lost: 3299 points are 10 steps, and
    // with 12 players that gives 10.
    const auto steps = static_cast<float>(m_anScore[slot] / kScoreForExp);
    return TruncateToInt16(GetSheepExpFactor(CountPlayers(PlaysInMatch)) * steps);  // in float: 0.7 of 10 are 7
}

void GameRule_SheepMode::FillResults(GAMEPROTO_SS_GAMEEND& report) const {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        if (!player || !GetPresentUser(slot)) continue;
        report.m_nWolves[slot] = static_cast<std::uint16_t>(player->m_nWolves);
        report.m_nLost[slot] = static_cast<std::uint16_t>(player->m_nLost);
    }
    // Without a last game this is -1, which arrives as 255.
    report.m_nMinigame = static_cast<std::uint8_t>(m_nMinigame);
    report.m_nFinalPlayers = static_cast<std::uint8_t>(m_nFinalPlayers);
    // Whole seconds from milliseconds. AnnounceGameOver sets m_nMatchEnd, so it has to run before
    // this.
    report.m_nFinalSeconds = static_cast<std::uint8_t>((m_nMatchEnd - m_nFinalStart) / 1000);
}

void GameRule_SheepMode::OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    GatheringRule::OnClientExitWorld(report, character);
    // Gives null for a null character as well as for one of another class, and the report then
    // keeps what the base wrote.
    const auto* const player = dynamic_cast<const GamePlayer_SheepMode*>(character);
    if (!player) return;
    report.m_nWolves = static_cast<std::uint16_t>(player->m_nWolves);
    report.m_nLost = static_cast<std::uint16_t>(player->m_nLost);
}
