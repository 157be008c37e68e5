#include "rules/round_end_event.h"

IRoundEndEvent::IRoundEndEvent() = default;
IRoundEndEvent::~IRoundEndEvent() = default;
