#include "rules/round_end_ai.h"

RoundEndEventAI::RoundEndEventAI() = default;
RoundEndEventAI::~RoundEndEventAI() = default;
