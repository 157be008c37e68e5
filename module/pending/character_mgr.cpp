/*
 * Keeps the server's characters in m_apCharacter, a table of kMaxPlayers slots in which null marks
 * a free one. CreateCharacter finds a free slot, makes the engine object, ties it to its client
 * and enters it through SetCharacter, which also keeps the counts. DeleteCharacter goes the other
 * way, from slot to engine object. Lookups by slot, handle and client read the same table, while
 * many other queries give fixed answers such as null, 0 or kNoPlayer. The definitions are weak, so
 * a strong one replaces them.
 */
#include "character/character_mgr.h"

#include "player/player_obj.h"
#include "shell/globals.h"

#include <algorithm>

[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacter(int slot) const {
    // Both bounds are tested, so -1 or kMaxPlayers gives null and not a read outside the array.
    return slot >= 0 && slot < kMaxPlayers ? m_apCharacter[slot] : nullptr;
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByHandle(HOBJECT object) const {
    // Free slots are null, so the pointer is tested before its handle is read.
    const auto isIt = [&](const CCharacter* character) { return character && character->m_hObject == object; };
    const auto found = std::ranges::find_if(m_apCharacter, isIt);
    return found != m_apCharacter.end() ? *found : nullptr;
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByClient(HCLIENT client) const {
    // Should ClientObject give null, the search stops at the first free slot, and the result is
    // null all the same.
    const auto found = std::ranges::find(m_apCharacter, g_pServer->ClientObject(client));
    return found != m_apCharacter.end() ? *found : nullptr;
}
[[gnu::weak]] CCharacter* CCharacterMgr::GetFirstHumanCharacter() const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::FindHumanByUsn(int userNumber) const { return nullptr; }
[[gnu::weak]] CPlayerObj* CCharacterMgr::FindWatcherOf(int slot) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetRandomAliveHuman() const { return nullptr; }
[[gnu::weak]] std::uint8_t CCharacterMgr::GetSlotIndex(const CCharacter* character) const {
    // A null argument finds the first free slot, which CreateCharacter relies on: with slots 0 and
    // 1 taken and 2 free, the answer is 2.
    const auto found = std::ranges::find(m_apCharacter, character);
    return found != m_apCharacter.end() ? static_cast<std::uint8_t>(found - m_apCharacter.begin()) : kNoPlayer;
}
[[gnu::weak]] int CCharacterMgr::FindUserSlotByUserId(std::string_view userId) const { return -1; }
[[gnu::weak]] std::uint8_t CCharacterMgr::FindNextHumanSlot(int slotToSkip) { return kNoPlayer; }
[[gnu::weak]] int CCharacterMgr::CountCharactersInPlay() const { return 0; }
[[gnu::weak]] CCharacter* CCharacterMgr::CreateCharacter(HCLIENT client, std::uint8_t team, CharacterKind kind,
                                                         int botNumber) {
    const std::uint8_t slot = GetSlotIndex(nullptr);
    const ClassDef* const playerClass = g_pServer->FindClass("CPlayerObj");
    // The object is created only when a slot, a client and the class are all at hand, so a failure
    // there leaves no object behind.
    auto* const player = slot != kNoPlayer && client && playerClass
                             ? dynamic_cast<CPlayerObj*>(g_pServer->CreateObject(playerClass, {}))
                             : nullptr;
    if (!player) return nullptr;
    // Client and kind are set before SetCharacter, which asks the character whether it is human.
    player->m_hClient = client;
    player->m_nCharacterKind = kind;
    g_pServer->SetClientObject(client, player);
    SetCharacter(player, slot);
    return player;
}
// Neither argument is checked: the character must not be null, and the slot must be free and from
// 0 to kMaxPlayers - 1, since the counts go up even if an entry is overwritten.
[[gnu::weak]] void CCharacterMgr::SetCharacter(CCharacter* character, int slot) {
    m_apCharacter[slot] = character;
    character->SetCharacterIndex(static_cast<std::uint8_t>(slot));
    ++m_nCount;
    if (character->IsHuman()) ++m_nHumanCount;
}
[[gnu::weak]] void CCharacterMgr::RemoveCharacter(CCharacter* character, int slot) {}
[[gnu::weak]] void CCharacterMgr::DeleteCharacter(int slot) {
    CCharacter* const character = GetCharacter(slot);
    if (!character) return;
    // Forget comes first, while the pointer is still valid; the engine object goes after it.
    Forget(character);
    g_pServer->RemoveObject(character->m_hObject);
}
[[gnu::weak]] void CCharacterMgr::UpdateReversePing(float seconds, int slot) {}
[[gnu::weak]] int CCharacterMgr::GetBonusPerPlayerNum(int extraPlayers) const { return 1; }
[[gnu::weak]] void CCharacterMgr::ApplyItemBonusTotals(std::span<std::uint16_t, kMaxPlayers> totals) {}
[[gnu::weak]] int CCharacterMgr::WriteCharacterNames(std::span<ScoreBoardRecord, kMaxPlayers> out) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetScoreRank(int slot) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetCharacterTypeByDressItems(const UserInfo* user) const { return -1; }

[[gnu::weak]] void SendAttackSuccessToPlayers(std::uint8_t attacker) {}
