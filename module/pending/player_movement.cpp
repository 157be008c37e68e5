#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnMsgVelAndRot(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnMsgAnim(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnMsgGunDirRot(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::GetMoveStateFlag() const { return false; }
[[gnu::weak]] void CPlayerObj::OnGaugeRecoveryReq() {}
[[gnu::weak]] void CPlayerObj::OnGhostMoveKeyInfo(const GAMEPROTO_CS_GHOST_KEY_STATE&) {}
[[gnu::weak]] void CPlayerObj::OnNvsGhostStopTime() {}
[[gnu::weak]] void CPlayerObj::RegainGhostGaugeByMove(float) {}
[[gnu::weak]] void CPlayerObj::TickNvsGaugeOnMove() {}
[[gnu::weak]] void CPlayerObj::AddGhostGaugeForShot() {}
[[gnu::weak]] void CPlayerObj::AddGhostGauge(float) {}
[[gnu::weak]] void CPlayerObj::SetGhostMoveKey(bool) {}
[[gnu::weak]] void CPlayerObj::StampGhostGaugeTime() {}
[[gnu::weak]] void CPlayerObj::AddGhostGaugeShotCost(const WeaponBute&) {}
[[gnu::weak]] void CPlayerObj::SetShotGaugeState() {}
[[gnu::weak]] void CPlayerObj::SetGhostGaugeLevel() {}
[[gnu::weak]] void CPlayerObj::DecayGhostGauge() {}
[[gnu::weak]] void CPlayerObj::DecayShotGauge() {}
[[gnu::weak]] void CPlayerObj::SendGhostGauge(bool) {}
[[gnu::weak]] void CPlayerObj::SendNvsGhostGauge() {}
