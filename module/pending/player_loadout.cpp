#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::SendWeaponSlotInfoToClient(int option) {
    CCharacter::SendWeaponSlotInfoToClient(option);
}
[[gnu::weak]] void CPlayerObj::SetupWeaponSlots(bool) {}
[[gnu::weak]] bool CPlayerObj::ToggleCharacterWeapon(int) { return true; }
[[gnu::weak]] void CPlayerObj::RegisterWeaponAndSubs(CWeapon&) {}
[[gnu::weak]] void CPlayerObj::RefillWeaponForOwner(CWeapon*) {}
[[gnu::weak]] float CPlayerObj::GetWeaponChangeTime(std::uint16_t, std::uint16_t) const { return 0; }
[[gnu::weak]] bool CPlayerObj::FindOwnedWeaponItem(std::uint16_t, std::uint8_t&) const { return false; }
[[gnu::weak]] bool CPlayerObj::CheckSpecialWeaponPurchase(std::uint16_t, std::uint32_t&) const { return true; }
