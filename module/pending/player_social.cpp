/*
 * Accepts chat, ping, vote, spray and effect requests for CPlayerObj and discards them. The
 * definitions are weak, so a non-weak one in another object file takes over at link time without
 * any change here.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnChat(const GAMEPROTO_CS_CHAT&) {}
[[gnu::weak]] void CPlayerObj::OnScoreInfoSwitch(const GAMEPROTO_CS_SCOREINFO_ONOFF&) {}
[[gnu::weak]] void CPlayerObj::OnHeartBeatAck(const GAMEPROTO_CS_HEARTBEAT_ACK&) {}
[[gnu::weak]] void CPlayerObj::OnPing(const GAMEPROTO_CS_PING&) {}
[[gnu::weak]] void CPlayerObj::OnGoDecision(const GAMEPROTO_CS_GO_DECISION&) {}
// The true result is fixed, so it does not show that a leave request was recorded;
// OnForceLeavePollSelect stores nothing either.
[[gnu::weak]] bool CPlayerObj::OnForceLeaveRequest(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnForceLeavePollSelect(const GAMEPROTO_CS_FORCELEAVE_POLLSELECT&) {}
[[gnu::weak]] void CPlayerObj::On3rdPlayerIndex(const GAMEPROTO_CS_3RDPLAYER_INDEX&) {}
[[gnu::weak]] void CPlayerObj::OnSpray(const GAMEPROTO_CS_SPRAY&) {}
[[gnu::weak]] void CPlayerObj::OnUccSpray(const GAMEPROTO_CS_UCCSPRAY&) {}
[[gnu::weak]] void CPlayerObj::OnAttachFx(const GAMEPROTO_CS_ATTACH_FX_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnDetachFx(const GAMEPROTO_CS_DETACH_FX_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnStunPlayer(const GAMEPROTO_CS_STUN_PLAYER&) {}
[[gnu::weak]] void CPlayerObj::OnEditHackCheck(const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void CPlayerObj::OnReqRoundKick(const GAMEPROTO_CS_REQ_ROUNDKICK&) {}
