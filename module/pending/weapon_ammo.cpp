/*
 * Reports empty magazines and refuses ammunition changes; reload calls do nothing.
 */
#include "equipment/weapon.h"

// One round per shot, although ConsumeShot refuses to take it.
[[gnu::weak]] int CWeapon::GetAmmoPerShot() const { return 1; }
[[gnu::weak]] int CWeapon::GetMaxClip(bool applyLink) const { return 0; }
[[gnu::weak]] int CWeapon::GetMaxReserveAmmo() const { return 0; }
[[gnu::weak]] int CWeapon::GetThrowAmmoPerMagazine() const { return 0; }
// False here means the clip was not changed, even for a request of 0 rounds.
[[gnu::weak]] bool CWeapon::SetClipAmmo(int rounds) { return false; }
[[gnu::weak]] bool CWeapon::SetReserveAmmo(int rounds) { return false; }
[[gnu::weak]] void CWeapon::ClampAmmo() {}
[[gnu::weak]] bool CWeapon::ConsumeShot() { return false; }
[[gnu::weak]] bool CWeapon::ConsumeAmmo(int rounds) { return false; }
[[gnu::weak]] void CWeapon::Reload() {}
[[gnu::weak]] void CWeapon::CancelReload() {}
[[gnu::weak]] void CWeapon::FinishReload() {}
// Does not touch the rounds even when fill is set.
[[gnu::weak]] void CWeapon::SetAmmoRate(float rate, CCharacter* character, bool fill) {}
[[gnu::weak]] void CWeapon::NotifyOwnerAmmoChanged() {}
