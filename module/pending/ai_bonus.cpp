/*
 * Weak bodies that make the bonus round do nothing: no timers run, no message is read or sent, and
 * the ratio is 0 for every level.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::UpdateBonusRoundBombing() {}
[[gnu::weak]] void CRoundMgr::OnBonusBombingBoom(MessageReader message) {}
[[gnu::weak]] void CRoundMgr::UpdateBonusStopPoints() {}
[[gnu::weak]] void CRoundMgr::ResetBonusStopPoint(std::uint8_t slot, HCLIENT client) {}
[[gnu::weak]] void CRoundMgr::SendBonusTimeLeft(bool flagA, bool flagB, bool flagC) {}
[[gnu::weak]] void CRoundMgr::ResetBonusTimers() {}
[[gnu::weak]] void CRoundMgr::RecordAIResult() {}
[[gnu::weak]] int GetBonusRowRatio(int level) { return 0; }
