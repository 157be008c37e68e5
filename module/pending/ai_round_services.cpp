// What the rounds against monsters ask of their level.
#include "ai/level/event_objects.h"
#include "ai/level/map_object_registry.h"

[[gnu::weak]] void RemoveSpecialBoxes() {}
[[gnu::weak]] void CAIMapObjectRegistry::DetonateBombBreakables(bool fromRegistry, bool pastLevel) {}
[[gnu::weak]] void CAIMapObjectRegistry::UpdateBombBreakables() {}
[[gnu::weak]] LTVector CAIMapObjectRegistry::FindStrikePosition(int index) const { return {}; }
