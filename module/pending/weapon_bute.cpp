/*
 * Presents an empty weapon table: loading succeeds, the count is 0 and every record is null. Flag,
 * damage and permission queries give zero or false, so a weapon without a record has no special
 * traits.
 */
#include "data/weapon_bute.h"

[[gnu::weak]] bool LoadWeaponButeTable() { return true; }
[[gnu::weak]] void ClearWeaponButeTable() {}
[[gnu::weak]] int GetWeaponButeCount() { return 0; }
// Callers have to test for null. In abilities.cpp, Grants then skips the linked weapons and
// compares ids only, while OwnsWeaponItem returns false.
[[gnu::weak]] const WeaponBute* GetWeaponBute(int) { return nullptr; }
[[gnu::weak]] std::uint32_t GetWeaponFlags(int, int) { return 0; }
// The result is a mask rather than a bool; 0 means none of the tested bits is set.
[[gnu::weak]] std::uint32_t TestWeaponFlags(int, int, std::uint32_t) { return 0; }
[[gnu::weak]] std::uint32_t GetWeaponKnifeFlags(int, int) { return 0; }
[[gnu::weak]] bool IsWeaponType16(int) { return false; }
[[gnu::weak]] float GetWeaponDamageValue(const WeaponBute*, int, WeaponValue) { return 0; }
[[gnu::weak]] void SetAIModeWeaponScaling(int, int, bool) {}
[[gnu::weak]] void ResetAIModeWeaponScaling() {}
[[gnu::weak]] void SetAIModeWeaponMultipliers(int, int) {}
[[gnu::weak]] WeaponModeAmmo GetWeaponModeValuePair(const WeaponBute*, int) { return {}; }
[[gnu::weak]] bool IsWeaponAllowedInMode(const WeaponBute*, int) { return false; }
[[gnu::weak]] bool IsWeaponUsableByKind(const WeaponBute*, int, std::uint8_t, std::uint8_t) { return false; }
// The link searches use -1 for no linked weapon, so 0 must not be read as that answer.
[[gnu::weak]] int GetLinkWeaponForMode(const WeaponBute*, int) { return -1; }
[[gnu::weak]] int GetLinkWeaponForBuff(const WeaponBute*, int) { return -1; }
[[gnu::weak]] int GetAIModeLinkWeaponForBuff(const WeaponBute*, int, int, int) { return -1; }
[[gnu::weak]] bool IsPlainChargeShotWeapon(const WeaponBute*) { return false; }
[[gnu::weak]] bool HasMagicOption(const WeaponBute*) { return false; }
[[gnu::weak]] float GetWallShotDamageRatio(const WeaponBute*, int) { return 0; }
