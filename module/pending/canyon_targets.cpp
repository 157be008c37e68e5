/*
 * Weak defaults: the core reports kind 0 and health 0, and no object resolves to a ride tower.
 */
#include "modes/ai3/defense_core.h"
#include "modes/aimode/ride_tower.h"

[[gnu::weak]] int AI3DefenseCore::GetKind() const { return 0; }
[[gnu::weak]] float AI3DefenseCore::GetHealth() const { return 0; }

[[gnu::weak]] AIRideTower* FindRideTower(HOBJECT object) { return nullptr; }
