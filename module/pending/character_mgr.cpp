#include "character/character_mgr.h"

[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacter(int slot) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByHandle(HOBJECT object) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetCharacterByClient(HCLIENT client) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetFirstHumanCharacter() const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::FindHumanByUsn(int userNumber) const { return nullptr; }
[[gnu::weak]] CPlayerObj* CCharacterMgr::FindWatcherOf(int slot) const { return nullptr; }
[[gnu::weak]] CCharacter* CCharacterMgr::GetRandomAliveHuman() const { return nullptr; }
[[gnu::weak]] std::uint8_t CCharacterMgr::GetSlotIndex(const CCharacter* character) const { return kNoPlayer; }
[[gnu::weak]] int CCharacterMgr::FindUserSlotByUserId(std::string_view userId) const { return -1; }
[[gnu::weak]] std::uint8_t CCharacterMgr::FindNextHumanSlot(int slotToSkip) { return kNoPlayer; }
[[gnu::weak]] int CCharacterMgr::CountCharactersInPlay() const { return 0; }
[[gnu::weak]] CCharacter* CCharacterMgr::CreateCharacter(HCLIENT client, std::uint8_t team, CharacterKind kind,
                                                         int botNumber) {
    return nullptr;
}
[[gnu::weak]] void CCharacterMgr::SetCharacter(CCharacter* character, int slot) {}
[[gnu::weak]] void CCharacterMgr::RemoveCharacter(CCharacter* character, int slot) {}
[[gnu::weak]] void CCharacterMgr::DeleteCharacter(int slot) {}
[[gnu::weak]] void CCharacterMgr::UpdateReversePing(float seconds, int slot) {}
[[gnu::weak]] int CCharacterMgr::GetBonusPerPlayerNum(int extraPlayers) const { return 1; }
[[gnu::weak]] void CCharacterMgr::ApplyItemBonusTotals(std::span<std::uint16_t, kMaxPlayers> totals) {}
[[gnu::weak]] int CCharacterMgr::WriteCharacterNames(std::span<ScoreBoardRecord, kMaxPlayers> out) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetScoreRank(int slot) const { return 0; }
[[gnu::weak]] int CCharacterMgr::GetCharacterTypeByDressItems(const UserInfo* user) const { return -1; }

[[gnu::weak]] void SendAttackSuccessToPlayers(std::uint8_t attacker) {}
