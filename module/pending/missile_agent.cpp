/*
 * Weak defaults for the missile agent: launches report failure, while booms and removals leave all
 * state untouched.
 */
#include "modes/ai3/missile_agent.h"

[[gnu::weak]] bool AIModeMissileAgent::Launch(const MissileLaunchInfo& info) { return false; }
[[gnu::weak]] void AIModeMissileAgent::OnMissileBoom(HCLIENT client, MessageReader message) {}
[[gnu::weak]] void AIModeMissileAgent::RemoveArrived() {}
[[gnu::weak]] void AIModeMissileAgent::RemoveAll() {}
