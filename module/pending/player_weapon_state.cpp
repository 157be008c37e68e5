/*
 * Takes reload, scope, dropped-weapon, resume, respawn and defuse messages for CPlayerObj and
 * drops them. Being weak, each body can be replaced singly at link time, so one handler can gain
 * behaviour while its neighbours stay empty.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnAmmoReload(const GAMEPROTO_CS_AMMORELOAD&) {}
[[gnu::weak]] void CPlayerObj::OnAmmoReloadCanceled(const GAMEPROTO_CS_AMMORELOAD_CANCELED&) {}
[[gnu::weak]] void CPlayerObj::OnReloadFinish(const GAMEPROTO_CS_RELOAD_FINISH&) {}
[[gnu::weak]] void CPlayerObj::OnSetWeaponSlot(const GAMEPROTO_CS_SET_WEAPONSLOT&) {}
[[gnu::weak]] void CPlayerObj::OnChangeVScope(const GAMEPROTO_CS_CHANGE_VSCOPE&) {}
[[gnu::weak]] void CPlayerObj::OnDroppedWeaponQuery(const GAMEPROTO_CS_DROPPEDWEAPON_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnClientResumeInfo(const GAMEPROTO_CS_CLIENT_RESUME_INFO&) {}
[[gnu::weak]] void CPlayerObj::OnRespawnAck(const GAMEPROTO_CS_RESPAWN_ACK&) {}
[[gnu::weak]] void CPlayerObj::OnSetCharacter(const GAMEPROTO_CS_SET_CHARATER&) {}
// Start, success and cancel share no state here, so a success or cancel without an earlier start
// is accepted silently.
[[gnu::weak]] void CPlayerObj::OnDefuseStart(const GAMEPROTO_CS_REQ_CANDEFUSEC4&) {}
[[gnu::weak]] void CPlayerObj::OnDefuseSuccess(const GAMEPROTO_CS_DEFUSEC4_SUCCESS&) {}
[[gnu::weak]] void CPlayerObj::OnDefuseCancel(const GAMEPROTO_CS_CANCELDEFUSEC4&) {}
[[gnu::weak]] void CPlayerObj::OnBombQuery(const GAMEPROTO_CS_C4HOBJECT_REQ&) {}
