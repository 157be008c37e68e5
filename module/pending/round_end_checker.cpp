/*
 * Reports false from each round-end check shown, so none of them ends a round.
 */
#include "rules/round_end_checker.h"

[[gnu::weak]] bool Event::RoundEnd_Default::Check() { return false; }
[[gnu::weak]] bool Event::RoundEnd_AIBotMix::Check() { return false; }
[[gnu::weak]] bool Event::RoundEndChecker::Check() { return false; }
// Ownership arrives by value and is not stored, so the condition is destroyed once the call
// finishes.
[[gnu::weak]] void Event::RoundEndChecker::AddCondition(std::unique_ptr<RoundEndBase> condition) {}
