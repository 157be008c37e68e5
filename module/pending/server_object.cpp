/*
 * Supplies weak movement, attack, slow-effect and player-record methods for AIServerObject, plus a
 * blocking-object search on its base. Movement steps report no progress, range tests report false,
 * and the void methods leave the object and their arguments unchanged. UpdateMovement calls none
 * of the smaller movement steps.
 */
#include "ai/server_object.h"

#include "ai/controller.h"
#include "engine/server.h"

// Null means no blocker was found; position is not written then and must not be used.
[[gnu::weak]] AIServerObjectBase* AIServerObjectBase::FindBlockingAIObject(const LTVector& from, const LTVector& to,
                                                                           LTVector& position) {
    return nullptr;
}
[[gnu::weak]] void AIServerObject::SelfDestruct(BaseClass* attacker) {}
[[gnu::weak]] void AIServerObject::SpawnAt(std::uint16_t weaponId, int spawnNode) {}
[[gnu::weak]] void AIServerObject::Spawn(std::uint16_t weaponId, int spawnNode, const LTVector* position,
                                         const LTRotation* rotation) {}
[[gnu::weak]] void AIServerObject::AttachPart(int partId) {}
[[gnu::weak]] void AIServerObject::UpdateMovement() {}
// Neither output is written, so arrived keeps the caller's value and must be initialised before
// the call.
[[gnu::weak]] bool AIServerObject::StepAlongPath(bool& arrived, LTVector& arrivedAt) { return false; }
[[gnu::weak]] bool AIServerObject::StepStartMove() { return false; }
[[gnu::weak]] void AIServerObject::MoveStep() {}
[[gnu::weak]] void AIServerObject::StepToward(const LTVector& point) {}
[[gnu::weak]] void AIServerObject::SetVelocityToward(const LTVector& point, float speed) {}
// The pointer is not dereferenced, so null is accepted here; a non-null target keeps its old value
// despite the false result.
[[gnu::weak]] bool AIServerObject::FollowPath(const LTVector& target, bool* reachesTarget) { return false; }
[[gnu::weak]] void AIServerObject::ClearPath() {}
[[gnu::weak]] void AIServerObject::StopMoving() {}
[[gnu::weak]] void AIServerObject::StopAndAnnounce() {}
[[gnu::weak]] void AIServerObject::ResendVelocity() {}
[[gnu::weak]] void AIServerObject::AnnounceMovement(const LTVector& position, const LTVector& velocity) {}
[[gnu::weak]] LTVector AIServerObject::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    // Hands back the input point with no ground search: (10, 50, 20) returns as (10, 50, 20). The
    // found pointer is not written, so a caller that passes one must preset it.
    return point;
}
// Nothing is copied into out, not even point, so out needs a valid value beforehand.
[[gnu::weak]] void AIServerObject::CorrectGroundPoint(const CastHit& ground, const LTVector& point, LTVector& out) {}
// A caller dividing a distance by this speed must handle 0.
[[gnu::weak]] float AIServerObject::GetMoveSpeed() { return 0; }
[[gnu::weak]] void AIServerObject::ScheduleNextUpdate() {}
[[gnu::weak]] void AIServerObject::UpdateWallJump() {}
[[gnu::weak]] bool AIServerObject::UpdateSpawnMovement() { return false; }
[[gnu::weak]] bool AIServerObject::AttackHitTest(AITargetRecord& target, float reach, float angle, float damage,
                                                 int damageType) {
    return false;
}
[[gnu::weak]] bool AIServerObject::IsTargetInAttackRange() { return false; }
[[gnu::weak]] void AIServerObject::UpdateProximityAttack() {}
[[gnu::weak]] void AIServerObject::AddDamageToPlayerInfo(CCharacter* character, int amount) {}
// Damage is changed in place by reference; here it keeps its value, so 40 stays 40.
[[gnu::weak]] void AIServerObject::ScaleDamage(int& damage) {}
[[gnu::weak]] void AIServerObject::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {}
[[gnu::weak]] void AIServerObject::UpdateSlowEffects() {}
[[gnu::weak]] void AIServerObject::SetAttackStance(bool on, float delay, float length, int damage) {}
[[gnu::weak]] void AIServerObject::Reset() {}
[[gnu::weak]] void AIServerObject::ResetPlayerInfo(CCharacter* character) {}
[[gnu::weak]] void AIServerObject::RemovePlayerInfo(CCharacter* character) {}
// False even when point is the object's own position, since neither the point nor the range is
// examined.
[[gnu::weak]] bool AIServerObject::IsInBlastRange(const LTVector& point, float range) { return false; }
[[gnu::weak]] void AIServerObject::DamageTargetNear(const LTVector* position) {}
[[gnu::weak]] void AIServerObject::OnZumaDiveRequest(int kind) {}
