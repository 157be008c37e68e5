/*
 * Gives CPlayerObj weak buy and item handlers that ignore their requests; OnUseFuncItemReq still
 * returns true without reading its message.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnBuyWeapon(const GAMEPROTO_CS_BUYWEAPON&) {}
[[gnu::weak]] void CPlayerObj::OnBuyAmmo(const GAMEPROTO_CS_BUYAMMO&) {}
[[gnu::weak]] bool CPlayerObj::OnUseFuncItemReq(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnApplyFuncItemEffect(const GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ&) {}
