#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnUseAmmoSupplySiteReq(MessageReader, bool) { return true; }
[[gnu::weak]] void CPlayerObj::SendRechargeAllWeapon(bool) {}
[[gnu::weak]] void CPlayerObj::RefillIfUsable(CWeapon*) {}
[[gnu::weak]] bool CPlayerObj::OnReqSwapSubWeapon(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::ActivateLinkedWeapon(std::uint32_t, std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::SendAckSwapSubWeapon() { CCharacter::SendAckSwapSubWeapon(); }
[[gnu::weak]] bool CPlayerObj::AddDroppedHpCapsule() { return false; }
[[gnu::weak]] bool CPlayerObj::OnReload() { return CCharacter::OnReload(); }
[[gnu::weak]] void CPlayerObj::SendShotInfo() {}
[[gnu::weak]] void CPlayerObj::RefillAndSendShotInfo(int) {}
[[gnu::weak]] void CPlayerObj::SendAIShotInfo() { CCharacter::SendAIShotInfo(); }
[[gnu::weak]] void CPlayerObj::SendShotInfoEx() {}
[[gnu::weak]] bool CPlayerObj::ApplyAmmoItemBonus(std::uint16_t weaponId) {
    return CCharacter::ApplyAmmoItemBonus(weaponId);
}
[[gnu::weak]] bool CPlayerObj::HasAmmoItemBonus() const { return false; }
[[gnu::weak]] bool CPlayerObj::OwnsWeaponInHand() { return false; }
