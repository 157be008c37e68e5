/*
 * Weakly reports that no character is groggy and that no groggy time is over, and ignores bomb and
 * round events.
 */
#include "modes/arcade/tagging.h"

[[gnu::weak]] bool IsGroggyTimeOver(const CCharacter* victim) { return false; }
[[gnu::weak]] bool IsGroggy(const CCharacter* character) { return false; }
[[gnu::weak]] void OnTaggingBombPlanted() {}
[[gnu::weak]] void OnTaggingBombExploded(std::uint8_t team, std::uint8_t planter, const LTVector& position) {}
[[gnu::weak]] void OnTaggingRoundStart() {}
