// The last phase of a match for sheep, and the two minigames.

#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr float kFinalTime = 60;  // seconds
constexpr int kReward = 10'000;
constexpr std::array kWantedHealth{8000, 5000, 3000};  // the last ones of them

// 2 to 5 players give one, 6 to 10 give two, and any other number gives three. The caller cuts
// this down to the length of the ranking.
std::size_t CountWanted(int players) {
    if (players >= 2 && players <= 5) return 1;
    return players >= 6 && players <= 10 ? 2 : 3;
}

}  // namespace

// Called again and again, it acts once, because m_bFinalPhase stays set. Rooms for time keep their
// clock. In the others the leader must have more than m_nFinalScore, not just as much, and the
// clock starts anew with 60 seconds; a limit of 0 turns this off.
void GameRule_SheepMode::CheckFinalPhase(int secondsLeft) {
    if (m_bFinalPhase) return;
    if (GetRoomInfo()->nWinType == kWinByTime) {
        if (secondsLeft <= m_nFinalTime) EnterFinalPhase();
    } else if (m_nFinalScore != 0 && GetLeaderScore() > m_nFinalScore) {
        g_pRoundMgr->StartRoundTimer(kFinalTime);
        EnterFinalPhase();
    }
}

void GameRule_SheepMode::EnterFinalPhase() {
    m_bFinalPhase = true;
    ReleaseAllDroppedWeapons();
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        if (!player) continue;
        // States of the match so far end before the minigame hands out its weapons. Uncurse also
        // drops a curse that still waits for a dead player, so it can't begin at his next respawn.
        player->EndWolfMode();
        player->RefillAmmo();
        player->Uncurse();
    }
    StartGoldMinigame();
    m_nFinalPlayers = CountPlayers(PlaysInMatch);
    m_nFinalStart = g_pServer->Milliseconds();
    m_nMatchEnd = 0;
}

void GameRule_SheepMode::StartGoldMinigame() {
    m_nMinigame = kMinigameGold;
    m_Sheep.RemoveAllAnnounced();
    m_Sheep.Lay(kSheepGold);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        if (!player) continue;
        player->EquipFinalPhaseWeapons();
        // GetShownScore gives m_nPhaseStartScore for the whole last phase, so the score it shows
        // stands still from here while m_nScore goes on.
        m_anMinigameBase[static_cast<std::size_t>(slot)] = player->m_nPhaseStartScore = player->m_nScore;
    }
    SheepNotice(kNoticeMinigame).Int(0).SendTo({});
}

// ---- The hunt for the best

void GameRule_SheepMode::StartWantedMinigame() {
    m_nMinigame = kMinigameWanted;
    m_Sheep.RemoveAllAnnounced();
    const std::vector<std::uint8_t> ranking = RankPlayers();
    const std::size_t planned = CountWanted(CountPlayers(PlaysInMatch));
    const std::size_t count = std::min(planned, ranking.size());
    SheepNotice notice(kNoticeWanted);
    notice.Int(count);
    for (std::size_t i = 0; i < count; ++i) {
        // The index uses planned, not count. Two planned start at 3 - 2 = 1 and get 5000 and 3000;
        // one gets 3000. If three are planned but only two are ranked, they get 8000 and 5000.
        int health = kWantedHealth[kWantedHealth.size() - planned + i];
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(ranking[i])) {
            player->Curse(true, health);
            m_Wanted.push_back(ranking[i]);
            // Curse sets the health of the living at once. For a dead player it waits until
            // Respawn, and the notice carries what he has now.
            health = player->m_nHealth;
        }
        notice.Byte(ranking[i]).Int(health);
    }
    notice.SendTo({});
}

bool GameRule_SheepMode::HasLiveWanted() const {
    return std::ranges::any_of(m_Wanted, [](std::uint8_t slot) {
        const GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        // A dead one with a waiting curse still counts, as he will come back with it. Once cursed
        // and killed he is out, because Respawn turns him away.
        return player && player->m_bWanted && (player->m_bAlive || player->m_PendingCurse);
    });
}

void GameRule_SheepMode::RewardWanted() {
    if (m_Wanted.empty()) return;
    // One living wanted player is enough for all the wanted to win, also those who died. If none
    // lives, the reward goes to everybody in the match who is not cursed.
    const bool areWinners = std::ranges::any_of(m_Wanted, [](std::uint8_t slot) {
        const GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        return player && player->m_bWanted && player->m_bAlive;
    });
    SheepNotice notice(kNoticeReward);
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        GamePlayer_SheepMode* const player = GetSheepPlayer(slot);
        const bool isRewarded = player && PlaysInMatch(slot) && (areWinners ? player->m_bWanted : !player->m_bCursed);
        if (isRewarded) m_anScore[slot] = player->m_nScore = CappedSum(player->m_nScore, kReward);
        // Written for each slot, also an empty one, since the place in the message is what tells
        // whose byte it is.
        notice.Byte(isRewarded);
    }
    notice.SendTo({});
}

void GameRule_SheepMode::SendWantedList() const {
    if (!m_bFinalPhase || m_nMinigame != kMinigameWanted) return;
    MessageWriter message = Pack(MSG_SC_SHEEP_WANTEDLIST);
    message.WriteBits(static_cast<std::uint32_t>(m_Wanted.size()), 8);
    for (const std::uint8_t slot : m_Wanted) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        message.WriteBits(slot, 8);
        // An empty slot is sent with health 0 and not left out, so that the entries match the
        // number written before them.
        message.WriteBits(character ? static_cast<std::uint32_t>(character->m_nHealth) : 0, 32);
    }
    SendToClient(message, {});
}
