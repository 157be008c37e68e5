/*
 * Weak defaults: adding or removing an AI target changes nothing.
 */
#include "ai/level/map_object_registry.h"

[[gnu::weak]] void CAIMapObjectRegistry::AddAITarget(int kind, BaseClass* object) {}
[[gnu::weak]] void CAIMapObjectRegistry::RemoveAITarget(BaseClass* object) {}
