// What the rule does with players who come, fall, come back and leave.
#include "character/find_character.h"
#include "modes/aimode/ai_mode.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/rule.h"
#include "protocol/message_class.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <limits>
#include <span>
#include <string_view>

namespace {

constexpr float kDefeatWait = 10;  // seconds
constexpr float kLoadWait = 60;    // a client may never finish

void Log(int slot, std::string_view text) {
    AIModePlayerLog(slot, kLogTagAI3, "CAI3Base_GameRule::" + std::string(text));
}

void SearchAI3Item(int slot) {
    constexpr int kFistDrone = 120;  // item id
    CCharacter* const character = GetCharacterInSlot(slot);
    const UserInfo* const user = GetPresentUser(slot);
    if (!character || !user) return Log(slot, "SearchAI3Item() Fail");
    if (user->bComputer) return Log(slot, "SearchAI3Item() Fail. User is Bot");
    Log(slot, "SearchAI3Item(). Try FindFuncItem");
    // Whoever carries the drone gets no notice, even if he has infinite ammo as well: the second
    // case is looked at only without the first.
    if (character->FindInventoryEntryById(kFistDrone)) {
        AIModePlayerLog(slot, kLogTagAI3, "Search FistDrone Item");
    } else if (user->bInfiniteAmmo) {
        AIModePlayerLog(slot, kLogTagAI3, "Search InfiniteAmmo Item");
        SendAIModeNotice(slot);
    }
    Log(slot, "SearchAI3Item() End.");
}

/// Who waits for his respawn still fights; who could only be revived doesn't.
bool CanSomebodyFight(std::span<const RespawnInfo> records) {
    return CountPeople(IsInWorld, [&](const CCharacter& player) {
               const std::size_t slot = player.tCharacterIndex;
               // A dead player with 5 seconds to go counts, one with kNoRespawn doesn't. A slot
               // beyond the records counts only while its player is alive.
               return player.m_bAlive || (slot < records.size() && records[slot].m_fTimeToRespawn != kNoRespawn);
           }) > 0;
}

bool IsSomebodyLoading() {
    return CountPeople(PlaysInMatch, [](const CCharacter& player) { return IsLoading(player.tCharacterIndex); }) > 0;
}

}  // namespace

// --- They come and leave

void CAI3Base_GameRule::LogInClient(HCLIENT client, std::uint8_t player) {
    Log(player, "LogInClient() Call");
    CGameRule_AIModeEx::LogInClient(client, player);
    SearchAI3Item(player);
    SendSelectDefenceWeaponInfo(player);
    m_LowLevelParty.Evaluate(-1);
    SendLoginInfo(client);
    if (g_pRoundMgr) g_pRoundMgr->SendReviveCountdowns(client);
    Log(player, "LogInClient() End");
}

void CAI3Base_GameRule::LogOutClient(HCLIENT client, std::uint8_t player) {
    Log(player, "LogOutClient() Call");
    CGameRule_AIModeEx::LogOutClient(client, player);
    Log(player, "LogOutClient() End");
    m_LowLevelParty.Evaluate(player);
}

void CAI3Base_GameRule::SendSelectDefenceWeaponInfo(int slot) {
    const CCharacter* const character = GetCharacterInSlot(slot);
    const UserInfo* const user = GetPresentUser(slot);
    if (!character || !user) return Log(slot, "SendSelectDefenceWeaponInfo() Fail");
    if (user->bComputer) return Log(slot, "SendSelectDefenceWeaponInfo() Fail. User is Bot or UnUsed");
    Log(slot, "SendSelectDefenceWeaponInfo(), Send WeaponType = " + std::to_string(user->nDefenceWeaponType) +
                  ", Level = " + std::to_string(user->nDefenceWeaponLevel));
    MessageWriter notice = Pack(MSG_SC_AI3_SELECT_DEFENCEWEAPON_NOTIFY);
    notice.WriteBits(user->nDefenceWeaponType, 8);
    notice.WriteBits(user->nDefenceWeaponLevel, 8);
    g_pServer->SendToClient(notice, GetClientOf(character), Delivery::Guaranteed);
}

void CAI3Base_GameRule::SendLoginInfo(HCLIENT client) {
    constexpr std::uint32_t kOnTheWay = 500;  // ms
    const bool joins = !!client;
    // Unsigned, so it stays right when the clock wraps: from 4294967000 to 704 it gives 1000 ms.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_nMatchStart;
    MessageWriter info = Pack(MSG_SC_AI3_LOGIN_INFO);
    info.WriteBits(joins, 1);
    info.WriteBits(static_cast<std::uint32_t>(m_nMaxRound), 8);
    // The counter is one ahead: at 4 the client is told level 3. At the match's start no level has
    // begun, so level and monsters go out as 0.
    info.WriteBits(joins ? static_cast<std::uint32_t>(GetRoomInfo()->nAILevel - 1) : 0, 8);
    info.WriteBits(joins ? static_cast<std::uint32_t>(CountMonsters()) : 0, 16);
    // Somebody who joins gets the time at which the message should arrive: 60000 ms of play are
    // sent as 60500.
    info.WriteBits(joins ? elapsed + kOnTheWay : elapsed, 32);
    SendToClient(info, client);
}

// --- They fall and come back

void CAI3Base_GameRule::OnPlayerDie(std::uint8_t, std::span<RespawnInfo> records, std::uint8_t, int) {
    // No time passes here. The call only starts the wait at once, or clears it; UpdateRespawn()
    // counts it down.
    UpdateDefeat(records, 0);
}

/// Without fighters the match is lost after a while, unless somebody comes back, or nobody is left to fight. That while
/// begins later when somebody still loads.
void CAI3Base_GameRule::UpdateDefeat(std::span<const RespawnInfo> records, float seconds) {
    if (!m_End.IsPlayed()) return;
    // If the last monster and the last player fall together, the level counts as over and no
    // defeat begins.
    if (CanSomebodyFight(records) || IsLastLevelOver()) {
        m_fDefeatWait.reset();
        m_fLoadWait = 0;
    } else if (m_fLoadWait < kLoadWait && IsSomebodyLoading()) {
        // A wait that already runs is dropped, and later starts again with its full ten seconds.
        // The load wait adds up over all who load and goes back to 0 only when somebody can fight,
        // so together they hold up a defeat for about 60 seconds and no longer.
        m_fDefeatWait.reset();
        m_fLoadWait += seconds;
    } else if (!m_fDefeatWait) {
        // This frame only sets the wait; the next ones take their seconds from it. With nobody
        // loading, the match is lost about ten seconds after the last fighter fell.
        m_fDefeatWait = kDefeatWait;
    } else if ((*m_fDefeatWait -= seconds) <= 0) {
        // m_fDefeatWait stays set although it is down to 0 or less: EndGame() turns away an
        // undecided match without it.
        EndGame();
    }
}

void CAI3Base_GameRule::OnRespawned(CCharacter* character) {
    if (!character) return;
    const auto* const player = dynamic_cast<const CAI3Base_PlayerController*>(character);
    // Growth is added to the health that the respawn has given: 1000 and a growth of 200 make
    // 1200. A character of another class adds nothing.
    SetCharacterHealth(character, character->m_nHealth + (player ? player->GetGrowthHealth() : 0));
    // Has to come second, as it takes the maximum from the health just raised. The other way
    // round, the maximum would lack the growth.
    SetCharacterMaxHealth(character, character->m_nHealth);
}

void CAI3Base_GameRule::OnAI3Respawn(CCharacter* character) {
    // Computer players keep the shield they have; only people get one from their growth.
    if (auto* const player = dynamic_cast<CAI3Base_PlayerController*>(character); player && !player->IsComputerPlayer())
        player->m_nShield = player->GetGrowthShield();
}

void CAI3Base_GameRule::RefreshWeaponsInHand() {
    ForEachPlayer(IsInWorld, [](CCharacter& character) {
        if (auto* const player = dynamic_cast<CPlayerObj*>(&character)) player->RestoreSlotWeapon();
    });
}

// --- Their defence weapons, and what they have done

void CAI3Base_GameRule::OnAIModePlayerInit(int kind) {
    // An unknown kind gives the place just past the end of the list.
    const auto place =
        static_cast<std::size_t>(std::ranges::find(kAI3DefenceWeapons, kind) - kAI3DefenceWeapons.begin());
    // Places without a counter are dropped, and a counter stops at 65535 instead of starting again
    // from 0.
    if (place < m_anDefenceWeapons.size() && m_anDefenceWeapons[place] < std::numeric_limits<std::uint16_t>::max())
        ++m_anDefenceWeapons[place];
}

/// Everybody brings his own weapon: there is nothing to choose.
void CAI3Base_GameRule::OnDefenceWeaponChoice(HCLIENT client, MessageReader) {
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    // The null check has to stay in front, since PlaysInMatch() gets the player himself.
    const bool plays = player && PlaysInMatch(*player);
    if (plays) player->RestoreSlotWeapon();
    // The chosen weapon is taken only from somebody who plays. The client gets an answer in either
    // case.
    AnswerDefenceWeaponChoice(client, plays && player->TakeChosenDefenceWeapon() ? kChoiceDone : kChoiceRefused);
}

void CAI3Base_GameRule::CountBossKill() {
    ForEachPerson<CAI3Base_PlayerController>(CanEarn, [](CAI3Base_PlayerController& player) { ++player.m_nBossKills; });
}
