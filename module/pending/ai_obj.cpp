/*
 * Weak defaults that make an AI object behave as a plain CCharacter: most overrides pass their
 * arguments straight to the base class and return its result, while the Send members send nothing.
 */
#include "character/ai_obj.h"

[[gnu::weak]] void CAIObj::Update() { CCharacter::Update(); }
[[gnu::weak]] void CAIObj::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CCharacter::Respawn(nano, option, respawnCode);
}
[[gnu::weak]] bool CAIObj::ResumedRespawn(bool nano) { return CCharacter::ResumedRespawn(nano); }
[[gnu::weak]] bool CAIObj::OnMsgFire(std::string_view key) { return CCharacter::OnMsgFire(key); }
[[gnu::weak]] bool CAIObj::OnReload() { return CCharacter::OnReload(); }
[[gnu::weak]] bool CAIObj::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return CCharacter::ApplyDamage(attacker, hit);
}
[[gnu::weak]] void CAIObj::CountKill(const KillRecord& kill) { CCharacter::CountKill(kill); }
[[gnu::weak]] void CAIObj::SendAIScore() {}
[[gnu::weak]] void CAIObj::SendAntiNanoShieldCount() {}
[[gnu::weak]] void CAIObj::SendAIShotInfo() {}
[[gnu::weak]] void CAIObj::SendWeaponSlotInfoToClient(int option) {}
[[gnu::weak]] void CAIObj::SendNanoMaxHp() {}
// OnDeath is called without the CCharacter:: qualifier, so if it is virtual, a derived class's
// override still runs, unlike in the forwards above.
[[gnu::weak]] void CAIObj::OnAIDeath(CCharacter* killer, const DeathBlow& blow) { OnDeath(killer, blow); }
