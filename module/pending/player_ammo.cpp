#include "player/player_obj.h"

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
