/*
 * Exposes one shared RoundEndEventAI whose weak level methods keep no progress. The current level
 * stays 0, and attempts to start, advance or end a level return false.
 */
#include "rules/round_end_ai.h"

[[gnu::weak]] RoundEndEventAI& RoundEndEventAI::GetInstance() {
    // Constructed on the first call and kept until program exit; later calls return a reference to
    // this same object.
    static RoundEndEventAI object;
    return object;
}
[[gnu::weak]] void RoundEndEventAI::OnRoundStart() {}
[[gnu::weak]] bool RoundEndEventAI::CheckRoundEnd() { return false; }
[[gnu::weak]] std::uint32_t RoundEndEventAI::OnObjectMessage(HOBJECT sender, MessageReader message) { return 1; }
[[gnu::weak]] int RoundEndEventAI::GetCurrentLevel() const { return 0; }
[[gnu::weak]] bool RoundEndEventAI::EndLevel(int level) { return false; }
[[gnu::weak]] bool RoundEndEventAI::AdvanceLevel(int level) { return false; }
[[gnu::weak]] bool RoundEndEventAI::StartLevel() { return false; }
[[gnu::weak]] void RoundEndEventAI::NotifyLevelObjects(int level) {}
