/*
 * Weak bodies for bonus missions. No time is ever left and no target counts as cleared or held, so
 * a caller that waits for either answer must have another way to end.
 */
#include "rules/round_end_ai.h"

[[gnu::weak]] void RoundEndEventAI::PrepareBonusRecord(BonusLevel& bonus, int level) {}
[[gnu::weak]] void RoundEndEventAI::SendBonusStageStart(const BonusLevel& bonus) {}
[[gnu::weak]] void RoundEndEventAI::EndBonusMission(int result, int level, bool flag) {}
[[gnu::weak]] bool RoundEndEventAI::IsBonusTimeLeft() const { return false; }
[[gnu::weak]] bool RoundEndEventAI::CheckBonusTargetCleared() { return false; }
[[gnu::weak]] bool RoundEndEventAI::CheckBonusTargetHeld() { return false; }
[[gnu::weak]] void RoundEndEventAI::SendBonusTimeNotice() {}
[[gnu::weak]] void RoundEndEventAI::UpdateBonusMission() {}
