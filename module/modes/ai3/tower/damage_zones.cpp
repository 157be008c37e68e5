/*
 * Takes the calls to set up, arm and update the damage zones, and does nothing on them.
 */
#include "modes/ai3/tower/damage_zones.h"

void AI3RiveRarivDamageZoneSystem::Init() {}
void AI3RiveRarivDamageZoneSystem::ArmLevel(int level) {}
void AI3RiveRarivDamageZoneSystem::Update() {}
