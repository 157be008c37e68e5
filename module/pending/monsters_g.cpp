/*
 * Extends the monster, its manager and a projectile, largely by handing calls down one level.
 * AIServerObjectEx passes its life, damage and movement calls to AIServerObject, so the rules for
 * health, spawning and death are kept there once. Its own additions, such as aggro, weapons,
 * scripts and nodes, give neutral answers or leave the object as it is. AIServerObjectManagerEx
 * forwards two calls to AIServerObjectManager, and Wind_Projectile sends engine messages to
 * BaseClass.
 */
#include "ai/controller_ex.h"
#include "ai/object_manager_ex.h"
#include "ai/projectile.h"
#include "ai/server_object_ex.h"

// The parent version initialises CCharacter first and then builds the controller, so extra set-up
// that needs the controller belongs after this call.
[[gnu::weak]] void AIServerObjectEx::InitialUpdate(void* data, float value, bool aiObject) {
    AIServerObject::InitialUpdate(data, value, aiObject);
}
[[gnu::weak]] void AIServerObjectEx::Update() { AIServerObject::Update(); }
// The parent clears the alive flag, records the death time and notifies the manager. Code placed
// after this call therefore sees a dead monster with zero health.
[[gnu::weak]] void AIServerObjectEx::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    AIServerObject::OnDeath(killer, blow);
}
[[gnu::weak]] void AIServerObjectEx::SetHealth(int health) { AIServerObject::SetHealth(health); }
// The hit travels on by the same reference, so a change made to it before this call alters the
// damage taken: halving 40 to 20 lets a monster with 100 health keep 80. False means the monster
// was already dead.
[[gnu::weak]] bool AIServerObjectEx::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return AIServerObject::ApplyDamage(attacker, hit);
}
[[gnu::weak]] LTVector AIServerObjectEx::GetPosition() { return AIServerObject::GetPosition(); }
[[gnu::weak]] void AIServerObjectEx::SyncToClient(HCLIENT client) { AIServerObject::SyncToClient(client); }
// The weapon number is passed on, but the parent takes no weapon from it, so arming the monster
// needs a separate step.
[[gnu::weak]] void AIServerObjectEx::SpawnAt(std::uint16_t weaponId, int spawnNode) {
    AIServerObject::SpawnAt(weaponId, spawnNode);
}
[[gnu::weak]] void AIServerObjectEx::SetVelocityToward(const LTVector& point, float speed) {
    AIServerObject::SetVelocityToward(point, speed);
}
[[gnu::weak]] void AIServerObjectEx::UpdateMovement() { AIServerObject::UpdateMovement(); }
[[gnu::weak]] void AIServerObjectEx::ResendVelocity() { AIServerObject::ResendVelocity(); }
[[gnu::weak]] void AIServerObjectEx::AnnounceMovement(const LTVector& position, const LTVector& velocity) {
    AIServerObject::AnnounceMovement(position, velocity);
}
// The parent does not write reachesTarget, so the caller's flag keeps its earlier value through
// both levels.
[[gnu::weak]] bool AIServerObjectEx::FollowPath(const LTVector& target, bool* reachesTarget) {
    return AIServerObject::FollowPath(target, reachesTarget);
}
[[gnu::weak]] void AIServerObjectEx::StopMoving() { AIServerObject::StopMoving(); }
// The result is the caller's own point, and found stays unwritten, because the parent leaves both
// as they are.
[[gnu::weak]] LTVector AIServerObjectEx::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    return AIServerObject::FindGroundPoint(point, objectsFirst, found);
}
[[gnu::weak]] void AIServerObjectEx::Reset() { AIServerObject::Reset(); }
[[gnu::weak]] void AIServerObjectEx::MoveStep() { AIServerObject::MoveStep(); }
[[gnu::weak]] void AIServerObjectEx::ScheduleNextUpdate() { AIServerObject::ScheduleNextUpdate(); }
[[gnu::weak]] void AIServerObjectEx::UpdateSlowEffects() { AIServerObject::UpdateSlowEffects(); }
[[gnu::weak]] void AIServerObjectEx::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {
    AIServerObject::AddSlowEffect(hit, weapon);
}
[[gnu::weak]] void AIServerObjectEx::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {}
// Makes a plain AIObjectController, the parent's kind, so the result must not be cast to
// AIObjectControllerEx.
[[gnu::weak]] std::unique_ptr<AIObjectController> AIServerObjectEx::CreateController() {
    return AIServerObject::CreateController();
}
[[gnu::weak]] void AIServerObjectEx::SetFacing(const LTVector& direction) {}
// A default vector, not a point derived from the monster or its weapon.
[[gnu::weak]] LTVector AIServerObjectEx::GetFirePosition() { return {}; }
[[gnu::weak]] bool AIServerObjectEx::IsTargetAlive() { return false; }
[[gnu::weak]] void AIServerObjectEx::OnTargetLost(HOBJECT target, int reason) {}
// Returns an empty handle instead of the attacker, so being hit does not by itself choose a
// target.
[[gnu::weak]] HOBJECT AIServerObjectEx::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) { return {}; }
// False for either order of the two handles, so neither ranks above the other.
[[gnu::weak]] bool AIServerObjectEx::CompareAggro(HOBJECT present, HOBJECT other) { return false; }
[[gnu::weak]] bool AIServerObjectEx::IsInSearchArea(const LTVector& point) { return false; }
[[gnu::weak]] void AIServerObjectEx::AddAllPlayersAsAggroCandidates() {}
[[gnu::weak]] void AIServerObjectEx::AddWeapon(const std::string& weaponClass, const std::string& scriptClass) {}
[[gnu::weak]] void AIServerObjectEx::ChangeWeaponByIndex(int index) {}
[[gnu::weak]] std::uint16_t AIServerObjectEx::GetWeaponItemId() { return 0; }
[[gnu::weak]] void AIServerObjectEx::StartAttack(int attack) {}
[[gnu::weak]] void AIServerObjectEx::StopAttack(int attack) {}
[[gnu::weak]] void AIServerObjectEx::RequestStopAttack() {}
// StartAttack keeps no record of an attack, so this is still false after it; the two must change
// together.
[[gnu::weak]] bool AIServerObjectEx::IsAttacking() { return false; }
[[gnu::weak]] void AIServerObjectEx::SetAttackIndex(int attack) {}
// Zero holds for each attack index. GetCurrentFireRange gives the same value without calling this
// method, so a change here does not reach it.
[[gnu::weak]] float AIServerObjectEx::GetFireRange(int attack) { return 0; }
[[gnu::weak]] float AIServerObjectEx::GetCurrentFireRange() { return 0; }
[[gnu::weak]] void AIServerObjectEx::DelayedAttack(AIWeapon* weapon) {}
[[gnu::weak]] void AIServerObjectEx::LoadKindRecord() {}
[[gnu::weak]] void AIServerObjectEx::ApplyTuning() {}
[[gnu::weak]] void AIServerObjectEx::InitSkill(int skillSet, float seconds) {}
[[gnu::weak]] float AIServerObjectEx::GetDownAnimLength() { return 0; }
// Null fits CreateController, which builds no AIObjectControllerEx. Casting the plain controller
// to that type and using it would be undefined behaviour.
[[gnu::weak]] AIObjectControllerEx* AIServerObjectEx::GetController() const { return nullptr; }
[[gnu::weak]] void AIServerObjectEx::InitPatternState(int tableIndex) {}
[[gnu::weak]] void AIServerObjectEx::StopCurrentAttack() {}
[[gnu::weak]] bool AIServerObjectEx::CheckPhase() { return false; }
[[gnu::weak]] void AIServerObjectEx::SetHPTrigger(int phase, int value) {}
// The callback is taken by value and destroyed without being called, so this copy's captured
// objects are released once the call is over.
[[gnu::weak]] void AIServerObjectEx::AddHPCallback(int percent, std::function<void()> callback) {}
// Does not go through Kill, so OnDeath is not run and the alive flag stays as it was.
[[gnu::weak]] void AIServerObjectEx::KillSelf() {}
[[gnu::weak]] bool AIServerObjectEx::GetScriptValue(std::string_view key, float& out) const { return false; }
[[gnu::weak]] bool AIServerObjectEx::GetScriptInt(std::string_view key, int& out) const { return false; }
[[gnu::weak]] LTVector AIServerObjectEx::GetTargetPosition() { return {}; }
[[gnu::weak]] void AIServerObjectEx::StartJump(const LTVector& from, const LTVector& to, float gravity,
                                               float flightTime, float timeRate, float launchSpeed) {}
[[gnu::weak]] AI2MapWayPoint* AIServerObjectEx::FindNearestNode() { return nullptr; }
[[gnu::weak]] AI2MapWayPoint* AIServerObjectEx::GetStartNode() { return nullptr; }
[[gnu::weak]] void AIServerObjectEx::ReanchorToNode() {}
[[gnu::weak]] void AIServerObjectEx::AdvanceToNextNode() {}

[[gnu::weak]] void AIServerObjectManagerEx::ReturnAIObject(AIServerObjectBase* object) {
    AIServerObjectManager::ReturnAIObject(object);
}
[[gnu::weak]] void AIServerObjectManagerEx::UpdateJoinedPlayers() { AIServerObjectManager::UpdateJoinedPlayers(); }
// No object is made whatever the kind or class names, so callers must handle null. The string
// views are not kept, so temporary strings may be passed.
[[gnu::weak]] AIServerObjectEx* AIServerObjectManagerEx::CreateAI3Object(int kindId, std::string_view className,
                                                                         std::string_view scriptClass) {
    return nullptr;
}
[[gnu::weak]] void AIServerObjectManagerEx::NotifyTargetLost(HOBJECT target, int reason) {}

// This method handles no message itself, so each one must reach BaseClass, and the result must go
// back to the caller. Dropping the forward would cut the projectile off from the base handling.
[[gnu::weak]] std::uint32_t Wind_Projectile::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] void Wind_Projectile::OnAllObjectsCreated() {}
[[gnu::weak]] void Wind_Projectile::DamageTarget(HOBJECT object) {}
// Does not lead on to Arrive, and Arrive in turn calls neither DamageTarget nor
// SendDestroyMessage. These steps are independent here, so replacing one does not start the
// others.
[[gnu::weak]] void Wind_Projectile::Advance(float seconds) {}
[[gnu::weak]] void Wind_Projectile::Arrive() {}
[[gnu::weak]] void Wind_Projectile::SendDestroyMessage() {}
[[gnu::weak]] void Wind_Projectile::SendCreateMessage() {}
