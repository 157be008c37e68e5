/*
 * Weak defaults that amount to a game without armor. The pool functions hand out kNoArmor or a
 * null pointer, which callers must test for.
 */
#include "equipment/armor.h"

[[gnu::weak]] void CArmor::SetArmorItem(std::uint32_t itemId) {}
[[gnu::weak]] void CArmor::Refill() {}
[[gnu::weak]] void CArmor::EnableExtraArmor() {}
[[gnu::weak]] void CArmor::DisableExtraArmor() {}
// Both references keep the caller's values, so a hit of 40 stays 40.
[[gnu::weak]] void CArmor::AbsorbDamage(int hitLocation, int column, int& damage, std::uint16_t weaponId, int& level) {}
[[gnu::weak]] float CArmor::GetWeaponArmorFactor(std::uint32_t weaponId, int column) const { return 0; }
[[gnu::weak]] std::int8_t AcquireArmor(std::uint32_t itemId) { return kNoArmor; }
[[gnu::weak]] std::int8_t CreateArmor(std::uint32_t itemId) { return kNoArmor; }
[[gnu::weak]] std::int8_t FindFreeArmor(std::uint32_t itemId) { return kNoArmor; }
[[gnu::weak]] CArmor* GetArmor(int index) { return nullptr; }
[[gnu::weak]] void ReleaseArmor(int index) {}
[[gnu::weak]] void ClearArmorPool() {}
