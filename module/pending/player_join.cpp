#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnMsgFirstUpdate(HOBJECT, MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnPlayerInReq(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::SendEnergyStealCount(std::uint8_t, CCharacter*) {}
[[gnu::weak]] void CPlayerObj::ApplyAttackBonus(int) {}
[[gnu::weak]] void CPlayerObj::InitAIModeJoinBonus() {}
[[gnu::weak]] void CPlayerObj::SendCorrectionY() {}
[[gnu::weak]] void CPlayerObj::SendAIModeStateToJoiner() {}
[[gnu::weak]] void CPlayerObj::AnnounceIntrusion() {}
[[gnu::weak]] void CPlayerObj::SendIntrusionCurrentRound() {}
[[gnu::weak]] void CPlayerObj::ReportJoinToServerApp() {}
[[gnu::weak]] bool SendPingSet(CPlayerObj*) { return false; }
