/*
 * Defines weak CPlayerObj handlers and senders for radio, tackle, sprint, view angles and sliding.
 * Their bodies read no argument and change no player state, so these versions impose no call
 * order.
 */
#include "player/player_obj.h"

// Returns true even for an empty message, because the reader is not consulted.
[[gnu::weak]] bool CPlayerObj::OnRadioMsg(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnReqTackle(const GAMEPROTO_CS_REQ_TACKLE&) {}
[[gnu::weak]] void CPlayerObj::StartTackle() {}
[[gnu::weak]] void CPlayerObj::EndTackle(bool) {}
[[gnu::weak]] void CPlayerObj::UpdateTackleGauge(float) {}
[[gnu::weak]] void CPlayerObj::OnReqSprint(const GAMEPROTO_CS_REQ_SPRINT&) {}
[[gnu::weak]] void CPlayerObj::SendSprintState() {}
[[gnu::weak]] void CPlayerObj::OnYawPitch(const GAMEPROTO_CS_YAWPITCH&) {}
[[gnu::weak]] void CPlayerObj::SendYawPitch(float, float) {}
[[gnu::weak]] void CPlayerObj::OnChangeSlidingEffect(const GAMEPROTO_CS_CHANGE_SLIDINGEFFECT&) {}
[[gnu::weak]] void CPlayerObj::SendSlidingEffect(std::uint8_t, std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::SendLaserSight(const GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT&) {}
[[gnu::weak]] void CPlayerObj::ApplySlowToAI(const GAMEPROTO_CS_SET_SLOW_AI&) {}
[[gnu::weak]] void CPlayerObj::CancelDefuse() {}
[[gnu::weak]] void CPlayerObj::SendGetMyWeapon() {}
