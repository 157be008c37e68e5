#include "rules/round_end_checker.h"

namespace Event {

RoundEnd_Default::~RoundEnd_Default() = default;
RoundEnd_AIBotMix::~RoundEnd_AIBotMix() = default;
RoundEndChecker::~RoundEndChecker() = default;

}  // namespace Event
