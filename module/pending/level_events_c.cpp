// What a map's events ask of the level's objects.
#include "ai/level/burrow_site.h"
#include "ai/level/event_switch.h"

[[gnu::weak]] HOBJECT CreateEventSwitch(std::string_view name) { return {}; }
[[gnu::weak]] std::uint32_t AIBurrowSite::GetRetryTime() const { return 0; }
