/*
 * Weak defaults: neither call that breaks boss breakables changes anything.
 */
#include "ai/level/map_object_registry.h"

[[gnu::weak]] void CAIMapObjectRegistry::BreakBossBreakables(int) {}
[[gnu::weak]] void CAIMapObjectRegistry::BreakHardBossBreakables(int, bool) {}
