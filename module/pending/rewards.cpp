/*
 * Answers CRoundMgr and end-of-game reward queries with neutral results: false, null or zero. No
 * player, bonus level or request count is stored or removed.
 */
#include "rules/rewards.h"

#include "rules/round_mgr.h"

[[gnu::weak]] bool CRoundMgr::RemovePlayer(std::uint8_t slot) { return false; }
// Null for any slot, so the result must be checked before it is dereferenced.
[[gnu::weak]] CCharacter* CRoundMgr::OnPlayerGameEnd(std::uint8_t slot) { return nullptr; }
[[gnu::weak]] void CRoundMgr::SendPlayerGameEnd(std::uint8_t slot) {}
[[gnu::weak]] void CRoundMgr::CheckDeathMilestone() {}
[[gnu::weak]] BonusLevel* CRoundMgr::FindPendingBonusLevel(int level) { return nullptr; }
[[gnu::weak]] bool CRoundMgr::IsBonusLevelDone(int level) const { return false; }
[[gnu::weak]] void CRoundMgr::ClearBonusLevels() {}
[[gnu::weak]] int CRoundMgr::GetRequestCount(int userNumber) const { return 0; }
// Adds nothing, so GetRequestCount still gives 0 after two calls for the same user.
[[gnu::weak]] void CRoundMgr::AddRequestCount(int userNumber) {}
[[gnu::weak]] void CRoundMgr::ClearRequestCounts() {}
// On false, userNumber keeps the caller's value and must not be read as a winner.
[[gnu::weak]] bool CRoundMgr::FindTopKiller(std::span<CCharacter* const> characters, int& userNumber) const {
    return false;
}
[[gnu::weak]] std::int16_t CalcPlayTimeReward(float joinTime) { return 0; }
[[gnu::weak]] int CalcGameEndPointRewardDelta(int killCount, int killScore) { return 0; }
[[gnu::weak]] std::int16_t CalcGameEndEP(int userNumber, int killCount) { return 0; }
// Zero whether adjust is set or not: 10 kills give 0 either way.
[[gnu::weak]] std::int16_t CalcGameEndPoints2(int userNumber, int killCount, bool adjust) { return 0; }
