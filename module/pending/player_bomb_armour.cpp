#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnStartSetupC4(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnCancelSetupC4(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::SendStartSetupC4(std::uint8_t, float) {}
[[gnu::weak]] void CPlayerObj::SendCancelSetupC4(std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::SendBombInfoToIntruder() {}
[[gnu::weak]] bool CPlayerObj::OnSetArmorReq(MessageReader) { return true; }
