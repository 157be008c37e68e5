/*
 * Defines weak weapon life-cycle methods under which set-up fails and owner changes or drops have
 * no effect.
 */
#include "equipment/weapon.h"

// False tells the caller that the weapon was not set up.
[[gnu::weak]] bool CWeapon::Init(std::uint16_t weaponId, std::uint8_t owner, bool noCheck) { return false; }
[[gnu::weak]] bool CWeapon::SetWeaponId(std::uint16_t weaponId) { return false; }
[[gnu::weak]] void CWeapon::SetOwner(std::uint8_t slot) {}
[[gnu::weak]] void CWeapon::CopyOwnerState(const CWeapon& other) {}
[[gnu::weak]] void CWeapon::ReleaseWorldObjects() {}
[[gnu::weak]] void CWeapon::Drop(const LTVector& position, const LTRotation& rotation, bool valid, bool deathDrop) {}
[[gnu::weak]] void CWeapon::OnPickedUp(std::uint8_t owner, HOBJECT picker) {}
// Reports no expiry, so it gives no cause to remove a dropped weapon.
[[gnu::weak]] bool CWeapon::TickDropLifetime() { return false; }
[[gnu::weak]] bool CWeapon::HasDropTimeElapsed() { return false; }
[[gnu::weak]] void CWeapon::SaveOrRestoreDropAmmo() {}
