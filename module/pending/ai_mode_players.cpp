/*
 * Weak, inert defaults for the AI mode's player controller and missile agent; a strong definition
 * takes precedence at link time. Launch and OnExclusiveWeaponFire return false, and the rest do
 * nothing.
 */
#include "modes/ai3/missile_agent.h"
#include "modes/aimode/ai_mode_player.h"

[[gnu::weak]] void AIModePlayerController::ResetAIMode() {}
[[gnu::weak]] bool AIModePlayerController::OnExclusiveWeaponFire(const GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE& message) {
    return false;
}
[[gnu::weak]] bool AIModeMissileAgent::Launch(const MissileLaunchInfo& info) { return false; }
[[gnu::weak]] void AIModeMissileAgent::OnMissileBoom(HCLIENT client, MessageReader message) {}
[[gnu::weak]] void AIModeMissileAgent::RemoveArrived() {}
[[gnu::weak]] void AIModeMissileAgent::RemoveAll() {}
