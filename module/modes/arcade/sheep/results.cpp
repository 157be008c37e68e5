// Points of a sheep match, its winners and its report.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "protocol/game_end.h"
#include "protocol/round.h"
#include "protocol/user_stat.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <functional>
#include <map>
#include <tuple>

namespace {

constexpr std::uint8_t kHelpGameOver = 16;
constexpr std::uint8_t kTeams = 2;  // as the report says in every mode
constexpr int kScoreForExp = 300;

float GetSheepExpFactor(int players) {
    if (players < 4) return 0.6f;
    if (players < 6) return 0.7f;
    if (players < 8) return 0.8f;
    return players < 10 ? 0.9f : 1.0f;
}

template <class... Field>
void CopySlot(GameEndImage& to, const GameEndImage& from, std::size_t slot, Field... fields) {
    (((to.*fields)[slot] = (from.*fields)[slot]), ...);
}

/// Of what a character has done, this mode reports only a part.
void FillCounters(GameEndImage& report, int slot, const CCharacter& character) {
    using Image = GameEndImage;
    const auto all = NewGameEndReport();
    FillReportCounters(*all, slot, character);
    CopySlot(report, *all, static_cast<std::size_t>(slot), &Image::m_nKills, &Image::m_nDeaths, &Image::m_nHeadDeaths,
             &Image::m_nHeadKills, &Image::m_nRoundsWon, &Image::m_nRoundsSurvived, &Image::m_nGroupKills,
             &Image::m_nGroupHeadKills, &Image::m_nDamageGiven, &Image::m_nTeamKills, &Image::m_nScore35,
             &Image::m_nStreakKills, &Image::m_nShotsHit, &Image::m_nLongStreaks, &Image::m_nResult6,
             &Image::m_nAccuracy, &Image::m_nClientItem, &Image::m_nItem, &Image::m_nItemSerial, &Image::m_nItemExtra,
             &Image::m_nScore43, &Image::m_WeaponUse);
}

}  // namespace

// ---- Points

void GameRule_SheepMode::UpdateScores(bool final) {
    // Who has the most; among equals other merits count, and then the first slot.
    using Merits = std::tuple<int, int, int>;
    int best = 0;
    Merits bestCollector, bestThief;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        const UserInfo* const user = GetUserInfoSlot(slot);
        if (!player || !user->bInUse) continue;
        if (!final) player->AddPointsPerSecond();
        const int score = m_anScore[slot] = player->m_nScore;
        if (score > best) {
            best = score;
            m_nLeader = slot;
        }
        const Merits collector{player->m_nPickedUp, score, player->m_nStolen};
        if (player->m_nPickedUp > 0 && collector > bestCollector) {
            bestCollector = collector;
            m_nBestCollector = slot;
        }
        const Merits thief{player->m_nStolen, score, player->m_nPickedUp};
        if (player->m_nStolen > 0 && thief > bestThief) {
            bestThief = thief;
            m_nBestThief = slot;
        }
    }
    int rank = 0;
    for (const std::uint8_t slot : RankPlayers()) {
        ++rank;
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot)) player->m_nRank = rank;
    }
}

std::vector<std::uint8_t> GameRule_SheepMode::RankPlayers() const {
    std::map<int, std::uint8_t, std::greater<>> order;  // of two with the same key, the second has no rank
    ForEachPlayer(PlaysInMatch, [&](const CCharacter& player) {
        order.emplace(m_anScore[player.tCharacterIndex] + player.tCharacterIndex, player.tCharacterIndex);
    });
    std::vector<std::uint8_t> ranking;
    for (const auto& [key, slot] : order) ranking.push_back(slot);
    return ranking;
}

void GameRule_SheepMode::SendScores() const {
    if (!m_bFinalPhase) {
        MessageWriter message = Pack(MSG_SC_SHEEP_SCORE);
        for (const int score : m_anScore) message.WriteBits(static_cast<std::uint32_t>(score), 32);
        return SendToClient(message, {});
    }
    ForEachPerson<GamePlayer_SheepMode>(IsInWorld, [this](const GamePlayer_SheepMode& player) {
        const std::uint8_t slot = player.tCharacterIndex;
        MessageWriter message = Pack(MSG_SC_SHEEP_MINIGAMESCORE);
        message.WriteBits(static_cast<std::uint32_t>(m_anScore[slot] - m_anMinigameBase[slot]), 32);
        SendToClient(message, player.m_hClient);
    });
}

// ---- The end

void GameRule_SheepMode::AnnounceGameOver() {
    m_bFinalPhase = false;
    UpdateScores(true);
    SendScores();
    g_pRoundMgr->StartRoundTimer(0);
    m_nMatchEnd = g_pServer->Milliseconds();
    SendMessage51Simple(kHelpGameOver, 0, 0);
    SendToClient(Pack(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = m_nLeader}), {});
    MessageWriter best = Pack(MSG_SC_SHEEP_BESTUSER_INFO);
    best.WriteBits(m_nBestCollector, 8);
    best.WriteBits(m_nBestThief, 8);
    SendToClient(best, {});
    for (int slot = 0; slot < kMaxPlayers; ++slot)  // also to those who only watch
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot)) player->SendScoreBoardOnce();
}

void GameRule_SheepMode::SendReport() const {
    const auto report = NewGameEndReport();
    const float factor = GetSheepExpFactor(g_pRoundMgr->CountPresentCharacters());
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (!character || !user.bInUse) continue;
        FillReportUser(*report, slot, user);
        LogReportedWeaponKills(*report, slot, &user);
        FillCounters(*report, slot, *character);
        report->m_nTeam[slot] = user.nTeam;
        if (user.bComputer) continue;
        report->m_nGP[slot] = static_cast<std::int16_t>(g_pRoundMgr->m_GPAwardTable.Get(user.nUserNumber));
        report->m_nEP[slot] = report->m_nBasicEP[slot] =
            TruncateToInt16(static_cast<double>(factor) * (m_anScore[slot] / kScoreForExp));
        report->m_nPickupScore[slot] = static_cast<std::uint32_t>(m_anScore[slot]);
        const auto* const player = dynamic_cast<const GamePlayer_SheepMode*>(character);
        if (!player) continue;
        report->m_nPickedUp[slot] = static_cast<std::uint16_t>(player->m_nPickedUp);
        report->m_nStolen[slot] = static_cast<std::uint16_t>(player->m_nStolen);
        report->m_nWolves[slot] = static_cast<std::uint16_t>(player->m_nWolves);
        report->m_nLost[slot] = static_cast<std::uint16_t>(player->m_nLost);
    }
    ClearReportedShots(*report);
    report->m_nMinigame = static_cast<std::uint8_t>(m_nMinigame);
    report->m_nFinalPlayers = static_cast<std::uint8_t>(m_nFinalPlayers);
    report->m_nFinalSeconds = static_cast<std::uint8_t>((m_nMatchEnd - m_nFinalStart) / 1000);
    report->m_nDecidingKiller = m_nBestThief;  // the honours have these places
    report->m_nFirstKiller = m_nBestCollector;
    report->m_nTeamCount = kTeams;
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    report->m_nWinner = kNoTeam;
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}

void GameRule_SheepMode::OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_SheepMode*>(character);
    if (!player || player->tCharacterIndex >= kMaxPlayers) return;
    report.m_nPickupScore = static_cast<std::uint32_t>(m_anScore[player->tCharacterIndex]);
    report.m_nPickedUp = static_cast<std::uint16_t>(player->m_nPickedUp);
    report.m_nStolen = static_cast<std::uint16_t>(player->m_nStolen);
    report.m_nWolves = static_cast<std::uint16_t>(player->m_nWolves);
    report.m_nLost = static_cast<std::uint16_t>(player->m_nLost);
}
