/*
 * Reports round and match state for CRoundMgr, and supplies weak bodies for its timers, votes,
 * respawn slots and counters. Three methods use stored flags: IsRoundInProgressForRule filters
 * m_bRoundStarted through a rule hook, IsGameOver reads m_bGameEnded, and SetEverybodyReady stores
 * readiness and may call the server shell. The others do nothing or return false or 0.
 */
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/server_shell.h"

[[gnu::weak]] bool CRoundMgr::IsRoundInProgressForRule() const {
    // The hook's answer is returned rather than the raw flag, so the result can differ from
    // m_bRoundStarted.
    return RuleHook_FilterRoundInProgress(m_bRoundStarted);
}
[[gnu::weak]] bool CRoundMgr::IsGameOver() const { return m_bGameEnded; }
[[gnu::weak]] bool CRoundMgr::CanPlayCountedRound() const { return false; }
[[gnu::weak]] bool CRoundMgr::CheckRoundEnd() { return false; }
[[gnu::weak]] bool CRoundMgr::SetEverybodyReady(bool ready) {
    // Stored before the shell is called, so code run from OnAllPlayerReady already sees the new
    // value.
    m_bEverybodyReady = ready;
    // Skipped after the game has ended, though the method still returns true for ready. There is
    // no check for a change, so passing true twice in a running game calls the shell twice.
    // g_pSShell must be set by then.
    if (ready && !m_bGameEnded) g_pSShell->OnAllPlayerReady();
    return ready;
}
[[gnu::weak]] void CRoundMgr::SetRoundEndEvent(IRoundEndEvent* event) {}
[[gnu::weak]] void CRoundMgr::SetRoundTime(float seconds) {}
[[gnu::weak]] void CRoundMgr::StartRoundTimer(float seconds) {}
// Zero does not mean the clock ran out: StartRoundTimer(120) followed by this call also gives 0.
[[gnu::weak]] std::int16_t CRoundMgr::GetRoundTimeLeft(float since) const { return 0; }
[[gnu::weak]] void CRoundMgr::SetTimeToRespawn(std::uint8_t slot, float seconds, std::uint8_t flags) {}
[[gnu::weak]] void CRoundMgr::AddTimeToRespawn(std::uint8_t slot, float seconds) {}
[[gnu::weak]] void CRoundMgr::SetRespawnSlotState(std::uint8_t reviver, std::uint8_t slot) {}
[[gnu::weak]] void CRoundMgr::StartDecisionVote() {}
[[gnu::weak]] void CRoundMgr::AddDecisionVote(std::uint8_t slot) {}
[[gnu::weak]] void CRoundMgr::CheckDecisionVote() {}
[[gnu::weak]] void CRoundMgr::CountRoundEndReason(RoundEndReason reason) {}
// Not linked to CountRoundEndReason, which records nothing, so the count is 0 for any reason.
[[gnu::weak]] int CRoundMgr::GetRoundEndReasonCount(RoundEndReason reason) const { return 0; }
[[gnu::weak]] int CRoundMgr::CountPresentCharacters() const { return 0; }
[[gnu::weak]] int CRoundMgr::CountPresentUsers() const { return 0; }
[[gnu::weak]] int CRoundMgr::CountFlaggedUsers() const { return 0; }
[[gnu::weak]] bool CRoundMgr::HasRewardQuorum() { return false; }
[[gnu::weak]] void CRoundMgr::SetSyncValue173(int userNumber) {}
[[gnu::weak]] void CRoundMgr::NotifyCharactersRoundEnd() {}
[[gnu::weak]] void CRoundMgr::RespawnAllOnce() {}
[[gnu::weak]] void CRoundMgr::ClearPlayersTimedValue() {}
[[gnu::weak]] void CRoundMgr::RunPositionChecks() {}
[[gnu::weak]] void CRoundMgr::StartStopwatchA() {}
[[gnu::weak]] void CRoundMgr::StopStopwatchA() {}
[[gnu::weak]] void CRoundMgr::StartStopwatchB() {}
[[gnu::weak]] void CRoundMgr::StopStopwatchB() {}
[[gnu::weak]] void CRoundMgr::RecordBossHealthMarks(int percent) {}
[[gnu::weak]] void CRoundMgr::RecordBiggestHit(float damage, std::uint16_t weaponId) {}
[[gnu::weak]] void CRoundMgr::ClearAIStats() {}
[[gnu::weak]] void CRoundMgr::ForwardToAIModeEvent(CCharacter* owner, int bossDamage, int score) {}
[[gnu::weak]] void CRoundMgr::StartCutSceneTimer(std::uint8_t kind, float seconds) {}
[[gnu::weak]] void CRoundMgr::LoadGhostMatchSettings() {}
[[gnu::weak]] bool IsRoundWinType() { return false; }
// Seconds is an in-out value left alone, so 180 passed in remains 180.
[[gnu::weak]] void GetModeRoundTime(float& seconds) {}
