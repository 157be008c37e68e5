/*
 * Holds weak CPlayerObj methods for throwing grenades and firing sub-weapons. The MessageReader
 * handlers return true, while those taking a decoded request or no argument return false.
 */
#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnMsgThrowGrenade(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnThrowSpecialGrenade(const GAMEPROTO_CS_THROWGRENADE&) { return false; }
[[gnu::weak]] bool CPlayerObj::OnThrowGrenadeVariant(const GAMEPROTO_CS_THROWGRENADE&) { return false; }
[[gnu::weak]] bool CPlayerObj::ThrowRapidGrenade(const GAMEPROTO_CS_THROWGRENADE&) { return false; }
[[gnu::weak]] bool CPlayerObj::ThrowBurstGrenade(const GAMEPROTO_CS_THROWGRENADE&) { return false; }
[[gnu::weak]] bool CPlayerObj::OnReqFireSubWeapon() { return false; }
[[gnu::weak]] bool CPlayerObj::OnFireSubWeapon(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnReqSubTypeGrenadeWeapon() { return false; }
[[gnu::weak]] bool CPlayerObj::OnSubTypeThrowGrenadeWeapon(const GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE&) {
    return false;
}
// Permits the throw option for any weapon; the WeaponBute argument has no influence on the answer.
[[gnu::weak]] bool CPlayerObj::CanUseThrowOption(const WeaponBute&) const { return true; }
