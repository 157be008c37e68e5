#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnMsgWearSackReq(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::PlaceFixedRoomWeapon(int, int, int) { return false; }
[[gnu::weak]] void CPlayerObj::ReequipAfterBagChange() {}
[[gnu::weak]] void CPlayerObj::RefreshBagChargeState() {}
[[gnu::weak]] bool CPlayerObj::InsertScannedWeapon(int, int, UserInfo&, bool) { return false; }
[[gnu::weak]] void CPlayerObj::ArmScanChargeWeapon() {}
[[gnu::weak]] void CPlayerObj::SendVvipScanCount() {}
[[gnu::weak]] bool CPlayerObj::HasScanSlotItem() const { return false; }
[[gnu::weak]] std::uint16_t ConvertWeaponIdForRule(std::uint16_t weaponId, bool) { return weaponId; }
