/*
 * Treats each weapon as standing alone, without main, sub, charge or mode partners. Handles given
 * to the link methods are not stored, so the getters return null before and after they are added.
 * Owner bonuses and remembered ammunition are left as they are.
 */
#include "equipment/weapon.h"

[[gnu::weak]] CWeapon* CWeapon::GetLinkWeapon() const { return nullptr; }
[[gnu::weak]] CWeapon* CWeapon::GetMainWeapon() const { return nullptr; }
[[gnu::weak]] CWeapon* CWeapon::GetChargeLinkWeapon() const { return nullptr; }
[[gnu::weak]] CWeapon* CWeapon::GetModeLinkedWeapon() const { return nullptr; }
[[gnu::weak]] CWeapon* CWeapon::GetFlagLinkedWeapon(int value) const { return nullptr; }
// False fits GetMainWeapon returning null.
[[gnu::weak]] bool CWeapon::IsLinkedSubWeapon() const { return false; }
[[gnu::weak]] void CWeapon::AddLinkedHandle(std::uint16_t handle) {}
[[gnu::weak]] void CWeapon::AddModeLink(std::uint16_t handle, int weaponId, const WeaponBute* record) {}
[[gnu::weak]] void CWeapon::AddFlagLink(std::uint16_t handle, int weaponId, const WeaponBute* record) {}
[[gnu::weak]] void CWeapon::ResetLinks() {}
[[gnu::weak]] void CWeapon::RememberLinkedAmmo(const CWeapon& other) {}
// Returns a value-initialised LoadedAmmo; the other weapon is const and keeps its rounds.
[[gnu::weak]] LoadedAmmo CWeapon::TakeOverLinkedAmmo(const CWeapon& other, CCharacter* character) { return {}; }
[[gnu::weak]] void CWeapon::RecordOwnerBonus(bool skipDead) {}
[[gnu::weak]] void CWeapon::RecordOwnerBonusWithLinked(bool skipDead) {}
// The main weapon comes by non-const reference but is not changed.
[[gnu::weak]] void CWeapon::AdjustOwnerBonus(std::uint8_t newOwner, CWeapon& main) {}
[[gnu::weak]] void CWeapon::AdjustOwnerBonusWithLinked(std::uint8_t newOwner) {}
[[gnu::weak]] int GetWeaponBaseClip(std::uint16_t weaponId) { return 0; }
