#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::CountKill(const KillRecord& kill) { CCharacter::CountKill(kill); }
[[gnu::weak]] bool CPlayerObj::OwnsWeaponItem(const CWeapon& weapon) { return CCharacter::OwnsWeaponItem(weapon); }
[[gnu::weak]] bool CPlayerObj::IsCurrentWeaponSpecial() { return CCharacter::IsCurrentWeaponSpecial(); }
[[gnu::weak]] int CPlayerObj::GetArmorValue() { return CCharacter::GetArmorValue(); }
[[gnu::weak]] bool CPlayerObj::OnSetWeaponSlotReq(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::CheckUseNanoSkill(int) { return false; }
[[gnu::weak]] bool CPlayerObj::IsPlainMatchType() const { return false; }
[[gnu::weak]] void CPlayerObj::StartSkillMoveWindow() {}
[[gnu::weak]] bool CPlayerObj::IsSkillMoveWindowOpen() { return false; }
[[gnu::weak]] void CPlayerObj::UpdateEnergyStealCount(const KillRecord&) {}
[[gnu::weak]] void CPlayerObj::BroadcastEnergyStealCount() {}
[[gnu::weak]] void CPlayerObj::CountGhostMatchKill(CCharacter*) {}
[[gnu::weak]] void CPlayerObj::SetWeaponKillRecords(const WeaponKillRecords&) {}
[[gnu::weak]] void CPlayerObj::AddWeaponKill(int) {}
[[gnu::weak]] void CPlayerObj::SetGrabbed(bool) {}
[[gnu::weak]] void CPlayerObj::ClearSkillWeaponState() {}
[[gnu::weak]] std::uint8_t CPlayerObj::IsTrickRiding() const { return 0; }
[[gnu::weak]] bool CPlayerObj::QueryRuleForPlayer() { return false; }
[[gnu::weak]] int CPlayerObj::GetVvipScanLimit() { return 0; }
[[gnu::weak]] std::uint32_t CPlayerObj::GetVvipScanWindow() { return 0; }
[[gnu::weak]] std::uint32_t CPlayerObj::GetVvipMarkerInterval() { return 0; }
[[gnu::weak]] void CPlayerObj::SetChargeReady() {}
[[gnu::weak]] bool CPlayerObj::IsAboveRoomLimit(int) const { return false; }
[[gnu::weak]] void CPlayerObj::StartSuperMode(std::uint8_t slot) { CCharacter::StartSuperMode(slot); }
[[gnu::weak]] void CPlayerObj::FillRoundKickGauge() {}
[[gnu::weak]] CWeapon* CPlayerObj::GetWeaponChangeWeapon() const { return nullptr; }
[[gnu::weak]] bool CPlayerObj::IsPendingSlotWeapon(std::uint16_t) const { return false; }
[[gnu::weak]] bool CPlayerObj::IsWearSackWeapon(std::uint16_t) const { return false; }
[[gnu::weak]] void CPlayerObj::RefreshMainWeaponDmzFlag() {}
[[gnu::weak]] void CPlayerObj::SetLastSpecialThrowTime(std::uint32_t) {}
[[gnu::weak]] void CPlayerObj::SetAutoAimRotation(float, float) {}
[[gnu::weak]] void CPlayerObj::RunPositionCheck() {}
[[gnu::weak]] void CPlayerObj::FillTackleGauge() {}
