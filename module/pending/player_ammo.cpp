#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnUseAmmoSupplySiteReq(MessageReader, bool) { return true; }
[[gnu::weak]] void CPlayerObj::SendRechargeAllWeapon(bool) {}
[[gnu::weak]] void CPlayerObj::RefillIfUsable(CWeapon*) {}
[[gnu::weak]] bool CPlayerObj::OnReqSwapSubWeapon(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::ActivateLinkedWeapon(std::uint32_t, std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::SendAckSwapSubWeapon() { CCharacter::SendAckSwapSubWeapon(); }
[[gnu::weak]] bool CPlayerObj::AddDroppedHpCapsule() { return false; }
