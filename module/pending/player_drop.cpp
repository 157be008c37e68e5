#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON&) {}
[[gnu::weak]] bool CPlayerObj::OnPickUpWeaponReq(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::AddPickedWeapon(std::uint16_t) {}
[[gnu::weak]] void CPlayerObj::SendCompletePickWeapon(std::uint16_t) {}
