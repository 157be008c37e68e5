#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnAIVelAndRot(const GAMEPROTO_CS_AI_VELANDROT&) {}
[[gnu::weak]] void CPlayerObj::OnAIAnim(const GAMEPROTO_CS_AI_ANIM&) {}
[[gnu::weak]] void CPlayerObj::OnAIChangeWeapon(const GAMEPROTO_CS_AI_REQ_CHANGEWEAPON&) {}
[[gnu::weak]] void CPlayerObj::OnAIGunDirRot(const GAMEPROTO_CS_AI_GUNDIRROT&) {}
[[gnu::weak]] void CPlayerObj::OnAIClientFire(const GAMEPROTO_CS_AI_CLIENTFIRE&) {}
[[gnu::weak]] void CPlayerObj::OnAIAmmoReload(const GAMEPROTO_CS_AI_AMMORELOAD&) {}
[[gnu::weak]] void CPlayerObj::OnAIDamage(const GAMEPROTO_CS_AI_DAMAGE&) {}
[[gnu::weak]] void CPlayerObj::OnAIBuyWeapon(const GAMEPROTO_CS_AI_BUYWEAPON&) {}
[[gnu::weak]] void CPlayerObj::OnAIAddReq(const GAMEPROTO_CS_AI_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnAIBurrowSiteReq(MessageReader) {}
[[gnu::weak]] void CPlayerObj::OnAICompensationReload() {}
[[gnu::weak]] void CPlayerObj::OnMoveAIToCamera(const GAMEPROTO_CS_MOVEAI_TOCAMERA&) {}
[[gnu::weak]] void CPlayerObj::OnAIForcePos(const GAMEPROTO_CS_AI_DEAD_POS&) {}
[[gnu::weak]] void CPlayerObj::OnAICollision(const GAMEPROTO_CS_AI_COLLISION&) {}
[[gnu::weak]] void CPlayerObj::OnCutSceneStop(const GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG&) {}
[[gnu::weak]] void CPlayerObj::OnAICombineAck(MessageReader) {}
