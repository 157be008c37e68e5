#include "data/character_type.h"
#include "data/item_bute.h"
#include "data/item_converter.h"
#include "data/item_model_bute.h"
#include "data/map_bute.h"

[[gnu::weak]] bool LoadCharacterTypeTable() { return true; }
[[gnu::weak]] void ClearCharacterTypeTable() {}
[[gnu::weak]] int GetCharacterTypeCount() { return 0; }
[[gnu::weak]] const CharacterTypeBute* GetCharacterTypeBute(int) { return nullptr; }
[[gnu::weak]] const CharacterTypeBute* FindCharacterTypeByButeType(int) { return nullptr; }
[[gnu::weak]] const CPrivateItemButeMgr* GetPrivateItemTableByButeType(int) { return nullptr; }
[[gnu::weak]] int FindCharacterTypeIndexByItem(const ItemBute&) { return 0; }
[[gnu::weak]] bool ContainsByte10(std::span<const std::uint8_t, 10>, int) { return false; }
[[gnu::weak]] bool IsVVIPFlagAllowed(std::span<const std::uint8_t, 10>, int, int) { return false; }

[[gnu::weak]] bool LoadItemButeTable() { return true; }
[[gnu::weak]] void ClearItemButeTable() {}
[[gnu::weak]] const ItemBute* GetItemBute(std::uint32_t) { return nullptr; }
[[gnu::weak]] const ItemBute* GetItemButeSlot(std::uint16_t) { return nullptr; }
[[gnu::weak]] const ItemBute* FindItemButeByCode(std::string_view) { return nullptr; }
[[gnu::weak]] int ItemBute::GetEffectCode() const { return Func4Number; }
[[gnu::weak]] int ItemBute::GetEffectValue() const { return Func5Number; }

[[gnu::weak]] bool CItemConverterCharacter::Convert(int, int, int, int, std::uint8_t, int, ObjectCreateInfo&,
                                                    bool) const {
    return false;
}

[[gnu::weak]] bool LoadPublicItemButeTable() { return true; }
[[gnu::weak]] void ClearPublicItemButeTable() {}
[[gnu::weak]] const ItemModelBute* GetPublicItemBute(int) { return nullptr; }
[[gnu::weak]] bool CPrivateItemButeMgr::LoadFromHost(int) { return false; }
[[gnu::weak]] bool CPrivateItemButeMgr::LoadFromFile(std::string_view, int) { return false; }
[[gnu::weak]] void CPrivateItemButeMgr::Clear() {}
[[gnu::weak]] const ItemModelBute* CPrivateItemButeMgr::GetItemBute(int) const { return nullptr; }
[[gnu::weak]] const ItemModelBute* GetCharacterItemBute(int, int) { return nullptr; }

[[gnu::weak]] bool LoadMapButeTable() { return true; }
[[gnu::weak]] void ClearMapButeTable() {}
[[gnu::weak]] int GetMapButeCount() { return 0; }
[[gnu::weak]] const MapBute* GetMapBute(int) { return nullptr; }
