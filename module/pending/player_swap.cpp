/*
 * Provides weak weapon-swap methods for CPlayerObj that leave the held weapon as it is.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::SendFalCustomTimeLeft(float, float) {}
[[gnu::weak]] void CPlayerObj::StartLevelWeaponSwap() {}
[[gnu::weak]] void CPlayerObj::SendChangeOriginalWeapon() {}
[[gnu::weak]] void CPlayerObj::StartSpecialWeaponSwap(std::uint16_t, bool) {}
[[gnu::weak]] void CPlayerObj::SendChangeRealWeapon() {}
// False for any weapon id, as with ChangeToModeWeaponB, so a caller must not assume the weapon
// changed.
[[gnu::weak]] bool CPlayerObj::ChangeToModeWeaponA(std::uint16_t) { return false; }
[[gnu::weak]] bool CPlayerObj::ChangeToModeWeaponB() { return false; }
[[gnu::weak]] bool CPlayerObj::OnJumaChangeWeaponReq(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::JumaChangeWeapon() {}
[[gnu::weak]] void CPlayerObj::EndSkillWeapon() {}
