/*
 * Returns one shared event for every kind; callers asking for different kinds get the same object.
 */
#include "rules/round_end_event.h"

[[gnu::weak]] IRoundEndEvent& GetRoundEndEvent(RoundEndEventKind kind) {
    static IRoundEndEvent event;
    return event;
}
