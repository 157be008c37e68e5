/*
 * Runs the weapon table as empty: no weapon is created, no handle resolves and the size is 0.
 * Release and marking calls accept any handle because they look nothing up.
 */
#include "equipment/weapon.h"

// kNoWeapon signals that creation failed; the caller has to compare with it before storing the
// handle.
[[gnu::weak]] std::uint16_t CreateWeapon(std::uint16_t weaponId, std::uint8_t owner, bool itemOption, bool noCheck,
                                         bool fullSetUp, int bag, bool withLinked) {
    return kNoWeapon;
}
[[gnu::weak]] CWeapon* GetWeapon(std::uint16_t handle) { return nullptr; }
[[gnu::weak]] CWeapon* GetHeldWeapon(std::uint16_t handle) { return nullptr; }
[[gnu::weak]] int GetWeaponTableSize() { return 0; }
// kNoPlayer is returned even after SetWeaponHolderSlot, which keeps nothing.
[[gnu::weak]] std::uint8_t GetWeaponHolderSlot(std::uint16_t handle) { return kNoPlayer; }
[[gnu::weak]] void SetWeaponHolderSlot(std::uint16_t handle, std::uint8_t slot) {}
[[gnu::weak]] void SetWeaponHolderSlotWithLinked(std::uint16_t handle, std::uint8_t slot) {}
[[gnu::weak]] void MarkWeaponDropped(std::uint16_t handle) {}
[[gnu::weak]] void ReleaseWeapon(std::uint16_t handle) {}
[[gnu::weak]] void ReleaseWeaponWithLinked(std::uint16_t handle) {}
[[gnu::weak]] void RemoveWeaponFromOwner(std::uint16_t handle) {}
[[gnu::weak]] void ReleaseAllDroppedWeapons() {}
[[gnu::weak]] void ReleaseMarkedWeapons() {}
[[gnu::weak]] void ReleaseBombWeapons() {}
[[gnu::weak]] void ResetWeaponRoundCounters() {}
[[gnu::weak]] void ClearWeaponTable() {}
// On false the position is not written, and the pointer is not dereferenced.
[[gnu::weak]] bool FindDroppedBombPosition(LTVector* position) { return false; }
