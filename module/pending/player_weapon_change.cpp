/*
 * Covers weapon-change requests, slot switching and the related announcements for CPlayerObj. The
 * slot methods rely on CCharacter for the real work and return its result, whereas the request
 * handlers return true without reading the message or calling the slot methods.
 */
#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnReqChangeWeapon(MessageReader) { return true; }
// The bool reference is not written, so a caller must give it a value before the call if it reads
// it afterwards.
[[gnu::weak]] bool CPlayerObj::OnReqLinkWeapon(MessageReader, bool&) { return true; }
[[gnu::weak]] bool CPlayerObj::OnReqForceChangeWeapon(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnReqSubLinkChangeWeapon(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNano3ChangeWeapon(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnMotionChangeNotify(const GAMEPROTO_CS_MOTION_CHANGE_NOTIFY&) {}
[[gnu::weak]] bool CPlayerObj::SetCurrentWeapon(int slot, const WeaponSwitch& how) {
    // The base class result is returned unchanged, so success or failure is decided by CCharacter
    // alone.
    return CCharacter::SetCurrentWeapon(slot, how);
}
[[gnu::weak]] bool CPlayerObj::SwitchWeaponSlot(int slot, const WeaponSwitch& how) {
    return CCharacter::SwitchWeaponSlot(slot, how);
}
[[gnu::weak]] void CPlayerObj::PrepareSlotWeaponCharge() {}
[[gnu::weak]] bool CPlayerObj::RestoreSlotWeapon() { return CCharacter::RestoreSlotWeapon(); }
[[gnu::weak]] void CPlayerObj::MarkRandomSelectWeapon(int) {}
[[gnu::weak]] void CPlayerObj::RollRandomSelectWeapon(int) {}
[[gnu::weak]] void CPlayerObj::SelectChargeRecord(int) {}
[[gnu::weak]] void CPlayerObj::AnnounceChargeState() {}
[[gnu::weak]] void CPlayerObj::AnnounceChargeStateOf(std::uint16_t) {}
[[gnu::weak]] void CPlayerObj::SendAckLinkWeapon(bool) {}
[[gnu::weak]] void CPlayerObj::SendAckForceChangeWeapon() {}
[[gnu::weak]] void CPlayerObj::SendAckSubLinkChangeWeapon() {}
[[gnu::weak]] void CPlayerObj::SendJumaChangeWeapon(std::uint16_t) {}
[[gnu::weak]] void CPlayerObj::SendNanoChangeWeapon(std::uint16_t) {}
// A free function, not a CPlayerObj method; it lets through any weapon id, including 0.
[[gnu::weak]] bool IsWeaponAllowedInGhostMatch(std::uint16_t) { return true; }
