#include "ai/level/event_objects.h"

[[gnu::weak]] bool g_bUnlimitedTackle = false;
[[gnu::weak]] bool g_bUnlimitedRoundKick = false;
