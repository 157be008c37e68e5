/*
 * Gives CRoundMgr weak, empty methods for notices, timers and match-end awards.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::SendRoundTime() {}
[[gnu::weak]] void CRoundMgr::RestartRoundTimer(float seconds) {}
[[gnu::weak]] void CRoundMgr::SendHostKey(HCLIENT client) {}
// Both references are in-out and stay unchanged: roundOver passed as false comes back false, and
// result keeps what the caller put there.
[[gnu::weak]] void CRoundMgr::CheckMatchDecided(bool& roundOver, RoundResult& result) {}
[[gnu::weak]] void CRoundMgr::AwardMatchEndEPGP(std::uint8_t winner) {}
[[gnu::weak]] void CRoundMgr::SendVVIPTeamGameEnd() {}
[[gnu::weak]] void CRoundMgr::StartEscapeSecondPhase() {}
[[gnu::weak]] void CRoundMgr::UpdateTopEscapeUser() {}
[[gnu::weak]] void CRoundMgr::SendEndFALCustomTime() {}
[[gnu::weak]] void CRoundMgr::UpdateCutSceneTimer() {}
[[gnu::weak]] void CRoundMgr::LogNoEndGame() {}
