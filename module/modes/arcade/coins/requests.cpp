// Players of a coin match: who comes and goes, and what they ask for.

#include "character/character_mgr.h"
#include "data/text_values.h"
#include "modes/arcade/coins/notices.h"
#include "modes/arcade/coins/player.h"
#include "modes/arcade/coins/rule.h"
#include "protocol/arcade.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cstdlib>
#include <string>

namespace {

// Null too where the client's character is of another class.
GamePlayer_CoinMode* FindCoinPlayer(HCLIENT client) {
    return dynamic_cast<GamePlayer_CoinMode*>(g_pCharacterMgr->GetCharacterByClient(client));
}

}  // namespace

// ---- Who comes and goes

void GameRule_CoinMode::LogInClient(HCLIENT client, std::uint8_t player) {
    // Goal, coins and points are sent again to somebody who already plays, but his score and head
    // start stay untouched.
    GamePlayer_CoinMode* const newcomer = GetCoinPlayer(player);
    if (!newcomer) return;
    SendGoal(client);
    Flock::SendSheepToClient(client);
    SendRespawnPoints(client);
    if (const RespawnInfo* const info = g_pRoundMgr->GetRespawnInfo(player); info && info->m_bInRound)
        return;  // he plays already, and only asks again
    static_cast<CoinPlayerMatch&>(*newcomer) = CoinPlayerMatch();
    if (PlaysInMatch(player)) newcomer->m_nHeadStart = GetHeadStart(player);
    // Replaces what the slot's previous player left there, before the goal or another newcomer's
    // head start is worked out from it.
    m_anScore[player] = newcomer->GetCoinScore();
    if (newcomer->m_nHeadStart != 0) SheepNotice(kCoinNoticeHeadStart).Int(0).Byte(player).SendTo({});
    // Before the start there is nothing to fill up: StartMatch sets the targets and lays the coins
    // itself.
    if (!m_bStarted) return;
    m_Coins.SetTargets(CountCoinPlayers());
    m_Coins.SpawnMissing();
}

/// By whoever has the least of the others.
int GameRule_CoinMode::GetHeadStart(std::uint8_t newcomer) const {
    // Slots without points don't count, and if there are no others the head start is 0. Otherwise
    // it is eight tenths of the least score, rounded down to tens: 47 gives 37 and then 30, 13
    // gives 10 and so nothing, 300 gives 240 and is cut to 200.
    constexpr int kTooMuch = 10'000, kMostHeadStart = 200;
    int least = kTooMuch;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot)
        if (slot != newcomer && m_anScore[slot] > 0) least = std::min(least, m_anScore[slot]);
    if (least == kTooMuch) return 0;
    const int share = least * 8 / 10;
    return share > 10 ? std::min(share / 10 * 10, kMostHeadStart) : 0;
}

void GameRule_CoinMode::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    GamePlayer_CoinMode* const leaver = GetCoinPlayer(player);
    if (!leaver) return;
    leaver->SetHealth(0);
    // The targets must shrink before his coins are released, since the release drops those above
    // the targets.
    m_Coins.SetTargets(CountCoinPlayers(leaver));
    leaver->ReleaseFollowers(false);
    ForgetLeaver(player);
}

void GameRule_CoinMode::SendGoal(HCLIENT client) const {
    // A match for time has no goal in points, and 0 tells the clients so.
    SheepNotice(kCoinNoticeGoal).Int(GetRoomInfo()->nWinType == kWinByTime ? 0 : m_nGoal).SendTo(client);
}

void GameRule_CoinMode::SendRespawnPoints(HCLIENT client) const {
    for (const int kind : {kCoinNormal, kCoinGold}) m_Coins.m_Points.SendPoints(kind, client);
}

// ---- Requests

void GameRule_CoinMode::OnClientMessage(HCLIENT client, MessageReader message) {
    // Reading the number moves the message on, so that FindRequested starts at the body. Outside
    // of play the request is dropped.
    if (message.ReadBits(16) != MSG_CS_SHEEP_FOLLOW || m_eState != kGatheringPlay) return;
    GamePlayer_CoinMode* const player = FindCoinPlayer(client);
    if (!player) return;
    if (CSheepBase* const coin = Flock::FindRequested(*player, message)) coin->SetOwner(player->m_hObject);
}

void GameRule_CoinMode::OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) {
    GamePlayer_CoinMode* const player = FindCoinPlayer(client);
    const std::string line = ToLowerCopy(command.m_Command);
    // A view into line, which has to outlive it. It runs to the end of that string, so atoi finds
    // the terminating zero; text without a number gives 0.
    std::string_view text = line;
    if (!player || !TakeWord(text, "/ct ")) return;
    const auto number = [&] { return std::atoi(text.data()); };
    if (TakeWord(text, "steal ")) {
        // Multiplied as unsigned, where a huge number wraps instead of overflowing. "/ct steal 3"
        // shows 300.
        constexpr unsigned kShownFactor = 100;
        SendSheepFollow({}, 0, player->tCharacterIndex, false,
                        static_cast<int>(static_cast<unsigned>(number()) * kShownFactor));
    } else if (TakeWord(text, "goldsheep")) {
        SetGoldPhase(kGoldCoinsAnnounced);
    } else if (TakeWord(text, "rpview ")) {
        SheepNotice(kCoinNoticeView).Int(number()).SendTo(client);
    } else if (TakeWord(text, "killall")) {
        // The coins go first, as the phase set next lays a new gold one.
        m_Coins.RemoveAllAnnounced();
        SetGoldPhase(kGoldCoinsLaid);
    } else if (TakeWord(text, "gameend")) {
        SetGameEndState(kGatheringOver);
    } else if (TakeWord(text, "score ")) {
        // Replaces the collected points but not the head start: 50 with a head start of 20 makes a
        // score of 70.
        player->m_nCollected = number();
    }
}
