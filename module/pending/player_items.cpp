#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::ClearItemEffectList() { CCharacter::ClearItemEffectList(); }
[[gnu::weak]] void CPlayerObj::BuildItemEffectList() { CCharacter::BuildItemEffectList(); }
[[gnu::weak]] int CPlayerObj::GetItemEffectValue(int ability, int weaponClass) {
    return CCharacter::GetItemEffectValue(ability, weaponClass);
}
[[gnu::weak]] bool CPlayerObj::HasItemFlag(int ability, std::uint16_t itemId) {
    return CCharacter::HasItemFlag(ability, itemId);
}
[[gnu::weak]] bool CPlayerObj::TryItemEffect15() { return CCharacter::TryItemEffect15(); }
[[gnu::weak]] bool CPlayerObj::AddHealthCapped(int) { return false; }
[[gnu::weak]] std::uint16_t CPlayerObj::FindItemEffect(int) const { return 65535; }
[[gnu::weak]] bool CPlayerObj::OnUseFuncItem(const ItemBute&) { return false; }
[[gnu::weak]] OwnedItem* CPlayerObj::FindInventoryEntryByKey(int) { return nullptr; }
[[gnu::weak]] float CPlayerObj::GetFuncItemEffect(int, int) { return 0; }
[[gnu::weak]] void CPlayerObj::RecordFuncItemEffect(std::uint8_t, const OwnedItem&) {}
[[gnu::weak]] void CPlayerObj::ApplyExtraLifeItems() {}
