// A character comes into the match and is announced.

#include "character/join.h"

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "character/senders.h"
#include "cheat/checks.h"
#include "player/player_obj.h"
#include "protocol/player.h"
#include "rules/player_records.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

// Builds the message that describes a player and runs the steps by which a character enters the
// match. DescribePlayer gathers the data from the slot's records, the round manager and the
// character, and calls DescribeUser only when the slot has a user record. OnMsgFirstUpdate drives
// the entry: Announce has the description filled, replaces its dead flag, brings the character in
// line with the user record and sends the result. Only then do achievements, the round manager and
// the alive states get their turn.
void DescribeBelongings(const CCharacter& character, GAMEPROTO_SC_PLAYERIN& description) {
    for (int i = 0; i < character.m_nInventoryCount; ++i) {
        const OwnedItem& item = character.m_aInventory[i];
        description.m_Inventory.push_back({.m_nType = item.nType, .m_nValue = item.nValue, .m_nCount = item.nCount});
    }
}

void DescribeUser(const UserInfo& user, GAMEPROTO_SC_PLAYERIN& description) {
    description.m_Name = user.szUserCharname;
    description.m_nUsn = user.nUserNumber;
    description.m_nLevel = user.nRank;
    description.m_nCharacterItem = user.tCharItemInfoIndex;
    description.m_nDefaultItems = user.aDressItemInfoIndex;
    // A bot gets kNoItem without any lookup; only a person's dress item is asked for.
    description.m_nDressItem = static_cast<std::int16_t>(user.bComputer ? kNoItem : GetDressItemKind(&user));
    description.m_bUserFlag = user.bPrivilege;
    description.m_bUserMark = IsUserNumberNotListed(user.nUserNumber);
    description.m_Loadout = user.tClientBlock;
    // Just the third value of each accessory is sent. The source's size bounds the loop, so the
    // message needs at least as many places.
    for (std::size_t i = 0; i < user.tAccessory.size(); ++i)
        description.m_nMoreUserValues[i] = static_cast<std::int32_t>(user.tAccessory[i].anValue[2]);
    for (std::size_t bag = 0; bag < user.tWeaponKill.size(); ++bag)
        std::ranges::transform(user.tWeaponKill[bag], description.m_nUserTable[bag].begin(),
                               [](const WeaponKillRecord& record) { return static_cast<std::int32_t>(record.nKills); });
}

void Announce(CCharacter& character) {
    GAMEPROTO_SC_PLAYERIN description;
    DescribePlayer(character, description);
    // Must come after DescribePlayer, which has set the flag from m_bAlive. Here the character
    // counts as dead unless a user record exists and GoesOnAlive agrees.
    description.m_bDead = true;
    if (const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex)) {
        character.SetName(user->szUserCharname);
        if (character.IsComputerPlayer()) character.m_nUsn = user->nUserNumber;  // players keep theirs
        character.m_tMissionProgress.m_nRank = static_cast<std::int8_t>(user->nRank);
        character.m_tMissionProgress.m_anProgress = {};
        description.m_bDead = !GoesOnAlive(character.tCharacterIndex);
    }
    SendToClient(Pack(MSG_SC_PLAYERIN, description), {});
}

}  // namespace

void DescribePlayer(CCharacter& character, GAMEPROTO_SC_PLAYERIN& description) {
    const std::uint8_t slot = character.tCharacterIndex;
    description.m_nPlayer = slot;
    description.m_nTeam = GetTeamOfSlotIndex(slot);
    description.m_hPlayer = character.m_hObject;
    description.m_nSlotTeam = static_cast<std::uint8_t>(GetSlotTeamIndex(slot));
    description.m_bComputerControlled = character.m_nCharacterKind == kCharacterComputer;
    description.m_bDead = !character.m_bAlive;
    description.m_bHost = g_pSShell->m_nHostSlot == slot;
    // Without a respawn record the observer flag keeps the message's default.
    if (const RespawnInfo* const info = GetRespawnRecordOfSlot(slot)) description.m_bObserver = info->m_bObserver;
    description.m_nSniperZoom = character.m_nSniperZoom;
    description.m_bCountdownPassed = g_pRoundMgr && g_pRoundMgr->m_bTeamChangeRoundStarted;
    description.m_nCharacterValue = static_cast<std::int16_t>(character.m_nVVIPBuffValue);
    description.m_nCharacterWord = static_cast<std::uint16_t>(character.GetVVIPRateWord2());
    description.m_nCharacterWeapon = static_cast<std::int16_t>(character.m_nVVIPWeaponValue);
    description.m_bTeamMismatch = GetUserTeamMismatchFlag() != 0;

    // Zeroed and with a place for each of kMaxPlayers, so slots that get no bonus go out as 0.
    std::array<std::uint16_t, kMaxPlayers> totals{};
    g_pCharacterMgr->ApplyItemBonusTotals(totals);
    std::ranges::copy(totals, description.m_nItemBonusTotals.begin());
    DescribeBelongings(character, description);
    if (const UserInfo* const user = GetUserInfoSlot(slot)) DescribeUser(*user, description);
    // The cast gives null for a character that isn't a CPlayerObj, and such a one is passed over
    // like a player whom no person plays.
    if (auto* const player = dynamic_cast<CPlayerObj*>(&character); player && player->IsPlayingPerson())
        HackEdit::SendTargets(player, description);
}

void CCharacter::OnMsgFirstUpdate() {
    m_bFirstUpdateRequested = true;
    // The request is noted even when there is no object yet. Nothing is announced then, and
    // m_bFirstUpdateDone isn't set by this call.
    if (!m_hObject) return;
    Announce(*this);
    SendAchieveInfo();
    m_bFirstUpdateDone = true;
    if (g_pRoundMgr) g_pRoundMgr->OnPlayerEnteredWorld(tCharacterIndex);
    SendAliveStates();
    ForgetAsDamager();
}
