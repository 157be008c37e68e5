#include "character/character_mgr.h"

#include "player/player_obj.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/server_shell.h"

#include <algorithm>

// Players without a look, a loadout or an inventory, who can enter, be found and leave.
[[gnu::weak]] CCharacter* CCharacterMgr::CreateCharacter(HCLIENT client, std::uint8_t team, CharacterKind kind,
                                                         int botNumber) {
    const int slot = FindUserSlotByUserId(ParseClientUserName(client).name);
    auto* const player =
        slot < 0 ? nullptr : dynamic_cast<CPlayerObj*>(g_pServer->CreateObject(GetPlayerClassHandle(), {}));
    if (!player) {
        g_pServer->DropClient(client);
        return nullptr;
    }
    player->SetCharacterIndex(static_cast<std::uint8_t>(slot));
    player->m_nCharacterKind = kind;
    player->m_hClient = client;
    g_pServer->SetClientObject(client, player);
    SetCharacter(player, slot);
    return player;
}
[[gnu::weak]] void CCharacterMgr::SetCharacter(CCharacter* character, int slot) {
    DeleteCharacter(slot);
    m_apCharacter[slot] = character;
    ++m_nCount;
    m_nHumanCount += character->IsHuman();
}
[[gnu::weak]] void CCharacterMgr::RemoveCharacter(CCharacter* character, int slot) { Forget(character); }
[[gnu::weak]] void CCharacterMgr::DeleteCharacter(int slot) {
    CCharacter* const character = GetCharacter(slot);
    if (!character) return;
    RemoveCharacter(character, slot);
    g_pServer->RemoveObject(character->m_hObject);
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacter(int slot) const {
    return slot >= 0 && slot < kMaxPlayers ? m_apCharacter[slot] : nullptr;
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByHandle(HOBJECT object) const {
    const auto fits = [=](const CCharacter* character) { return character && character->m_hObject == object; };
    const auto found = std::ranges::find_if(m_apCharacter, fits);
    return found == m_apCharacter.end() ? nullptr : *found;
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByClient(HCLIENT client) const {
    return dynamic_cast<CCharacter*>(g_pServer->ClientObject(client));
}
[[gnu::weak]] std::uint8_t CCharacterMgr::GetSlotIndex(const CCharacter* character) const {
    const auto found = std::ranges::find(m_apCharacter, character);
    return found == m_apCharacter.end() ? kNoPlayer : static_cast<std::uint8_t>(found - m_apCharacter.begin());
}
[[gnu::weak]] int CCharacterMgr::FindUserSlotByUserId(std::string_view userId) const {
    int slot = kMaxPlayers - 1;
    while (slot >= 0 && !(GetUserInfoSlot(slot)->bInUse && GetUserInfoSlot(slot)->szUserID == userId)) --slot;
    return slot;
}

[[gnu::weak]] CCharacter* CCharacterMgr::GetFirstHumanCharacter() const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::FindHumanByUsn(int userNumber) const { return nullptr; }
[[gnu::weak]] CPlayerObj* CCharacterMgr::FindWatcherOf(int slot) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetRandomAliveHuman() const { return nullptr; }
[[gnu::weak]] std::uint8_t CCharacterMgr::FindNextHumanSlot(int slotToSkip) { return kNoPlayer; }
[[gnu::weak]] int CCharacterMgr::CountCharactersInPlay() const { return 0; }
[[gnu::weak]] void CCharacterMgr::UpdateReversePing(float seconds, int slot) {}
[[gnu::weak]] int CCharacterMgr::GetBonusPerPlayerNum(int extraPlayers) const { return 1; }
[[gnu::weak]] void CCharacterMgr::ApplyItemBonusTotals(std::span<std::uint16_t, kMaxPlayers> totals) {}
[[gnu::weak]] int CCharacterMgr::WriteCharacterNames(std::span<ScoreBoardRecord, kMaxPlayers> out) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetScoreRank(int slot) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetCharacterTypeByDressItems(const UserInfo* user) const { return -1; }

[[gnu::weak]] void SendAttackSuccessToPlayers(std::uint8_t attacker) {}
