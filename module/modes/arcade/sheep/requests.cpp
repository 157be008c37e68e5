// Players of a sheep match: who comes and goes, what they ask for, and what their sheep do in a fight.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/text_values.h"
#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <cstdlib>
#include <string>

namespace {

/// Rooms for time have none: the clients show one all the same.
int GetGoalOfTime(int minutes) {
    // 10,000 for each minute, but only for these four lengths; any other gives 0.
    switch (minutes) {
        case 5: return 50'000;
        case 8: return 80'000;
        case 10: return 100'000;
        case 12: return 120'000;
        default: return 0;
    }
}

}  // namespace

// ---- Who comes and goes

void GameRule_SheepMode::LogInClient(HCLIENT client, std::uint8_t player) {
    // Tells a newcomer what the others learned in the course of the match: goal, sheep, wolves and
    // hidden players, minigame and points. Without a character in the slot nothing is sent.
    if (!GetCharacterInSlot(player)) return;
    SendGoal(client);
    CSheepManager::SendSheepToClient(client);
    ForEachPerson<GamePlayer_SheepMode>(PlaysInMatch,
                                        [=](const GamePlayer_SheepMode& other) { other.TellStates(client); });
    if (m_nMinigame != kNoMinigame) SheepNotice(kNoticeMinigame).Int(0).SendTo(client);
    SendRespawnPoints(client);
}

void GameRule_SheepMode::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    if (GamePlayer_SheepMode* const leaver = GetSheepPlayer(player)) {
        // His health is 0 before his sheep are let go, so he no longer counts as living when the
        // wanted list goes out below.
        leaver->SetHealth(0);
        leaver->ReleaseAllOnLeave();
        ForgetLeaver(player);
        m_anMinigameBase[player] = 0;
    }
    // Sent also when the slot had no player; outside the wanted minigame the call returns without
    // sending.
    SendWantedList();
}

void GameRule_SheepMode::SendGoal(HCLIENT client) const {
    const RoomInfo& room = *GetRoomInfo();
    SheepNotice(kNoticeGoal).Int(room.nWinType == kWinByTime ? GetGoalOfTime(room.nGoal) : m_nGoal).SendTo(client);
}

void GameRule_SheepMode::SendRespawnPoints(HCLIENT client) const {
    for (int kind = 0; kind < kSheepKinds; ++kind) m_Sheep.m_Points.SendPoints(kind, client);
}

// ---- Requests

void GameRule_SheepMode::OnClientMessage(HCLIENT client, MessageReader message) {
    auto* const player = dynamic_cast<GamePlayer_SheepMode*>(g_pCharacterMgr->GetCharacterByClient(client));
    if (!player) return;
    // The 16 bits of the kind are read from a copy, which then stands at the start of the content
    // for the handlers below.
    MessageReader body = message;
    switch (body.ReadBits(16)) {
        case MSG_CS_SHEEP_FOLLOW:
            // Only a curse that was really taken goes on to the others. A refused request gives
            // null and curses nobody.
            if (const CSheepBase* const taken = m_Sheep.OnFollowRequest(*player, body);
                taken && taken->GetKind() == kSheepCurse)
                CurseHigherScorers(*player);
            break;
        case MSG_CS_SHEEP_UNCURSED_INFO:
            // This only notes the wish; UpdateStates ends the curse when it has lasted long
            // enough. The slot sent must be his own, and a wanted player can't get out this way.
            if (body.ReadBits(8) == player->tCharacterIndex && player->m_bCursed && !player->m_bWanted)
                player->m_bUncurseAsked = true;
            break;
        default: break;
    }
}

void GameRule_SheepMode::CurseHigherScorers(const GamePlayer_SheepMode& taker) {
    const std::uint8_t own = taker.tCharacterIndex;
    int count = 0;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        GamePlayer_SheepMode* const player = slot != own ? GetSheepPlayer(slot) : nullptr;
        // Equal scores are spared: if the taker has 300, somebody with 300 stays free and somebody
        // with 450 is cursed. The scores compared are those in m_anScore, not the players' own
        // m_nScore.
        if (!player || m_anScore[slot] <= m_anScore[own]) continue;
        player->Curse(false);
        ++count;
    }
    // Sent even if nobody was cursed, with a count of 0.
    SheepNotice(kNoticeCurseTaken).Byte(own).Byte(count).SendTo({});
}

void GameRule_SheepMode::OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) {
    auto* const player = dynamic_cast<GamePlayer_SheepMode*>(g_pCharacterMgr->GetCharacterByClient(client));
    const std::string line = ToLowerCopy(command.m_Command);
    std::string_view text = line;
    if (!player || !TakeWord(text, "/ct ")) return;
    // The text is the tail of line, so atoi stops at the end of that string. Without digits it
    // gives 0, which for a curse means lifting it.
    const auto number = [&] { return std::atoi(text.data()); };
    // The blank at the end keeps this apart from "cursesheep" further down.
    if (TakeWord(text, "curse ")) {
        number() != 0 ? player->Curse(false) : player->Uncurse();
    } else if (TakeWord(text, "goldsheep")) {
        SetGoldPhase(kGoldLaid);
    } else if (text == "wolfmode") {
        player->StartWolfMode();
    } else if (TakeWord(text, "minigame ")) {
        const int game = number();
        // Set by hand, as the minigames are started here without EnterFinalPhase; other numbers
        // leave it as it was.
        m_bFinalPhase |= game == 1 || game == 2;
        if (game == 1) StartWantedMinigame();
        if (game == 2) StartGoldMinigame();
    } else if (TakeWord(text, "cursesheep")) {
        m_Sheep.LayCurse();
    } else if (TakeWord(text, "rpview ")) {
        SheepNotice(kNoticeView).Int(number()).SendTo(client);
    } else if (TakeWord(text, "killall")) {
        m_Sheep.RemoveAllAnnounced();
        SetGoldPhase(kGoldLaid);
    } else if (TakeWord(text, "gameend")) {
        // From here GetShownScore gives the real score again and not that of the start of the
        // phase.
        m_bFinalPhase = false;
        UpdateScores(true);
        BroadcastScores();
        if (m_nMinigame == kMinigameWanted && HasLiveWanted()) RewardWanted();
        SetGameEndState(kGatheringOver);
    }
}

// ---- Fights

void GameRule_SheepMode::OnRespawnLoadout(CCharacter* character) {
    if (!character) return;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot))
            player->m_Attackers.reset(character->tCharacterIndex);
}

void GameRule_SheepMode::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    // In the hunt sheep don't change the damage; each hit just brings the clients the new health
    // of the wanted.
    if (m_bFinalPhase && m_nMinigame == kMinigameWanted) return SendWantedList();
    const auto* const carrier = dynamic_cast<const SheepCarrier*>(victim);
    if (!carrier || !attacker) return;
    // All work on the same hit, one after the other, so the order changes the result: kind 3 sees
    // the damage before kind 1 does. Two sheep of one kind act once, since only one is looked up.
    for (int kind = kSheepKinds - 1; kind >= 0; --kind)  // a shield takes its share first
        if (CSheepBase* const sheep = carrier->FindCarriedKind(kind)) sheep->ModifyDamage(hit);
}

void GameRule_SheepMode::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& /*hit*/) {
    const GamePlayer_SheepMode* const player = FindSheepPlayer(killer);
    // Killing himself doesn't count, nor does a killer who isn't a player of this mode.
    if (!player || !victim || player == victim) return;
    // The cast is needed because OnCarrierKills belongs to Sheep and not to its base; without a
    // recovery sheep it gives null.
    if (auto* const sheep = dynamic_cast<Sheep*>(player->FindCarriedKind(kSheepRecovery))) sheep->OnCarrierKills();
}
