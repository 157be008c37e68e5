/*
 * Leaves a monster standing where it is: the movement commands here change no position, path or
 * velocity, and the path queries report nothing usable. Blocker search and the timed speed change
 * are handed to AIServerObjectBase. The two AIObjectPathUtil helpers approve the wanted point as
 * given, so steering adds no detour.
 */
#include "ai/controller.h"
#include "ai/path_util.h"
#include "ai/server_object.h"
#include "engine/server.h"

// The explicit base name matters: an unqualified call would enter this same method again and
// recurse without end. Any blocker position comes from the base version.
[[gnu::weak]] AIServerObjectBase* AIServerObject::FindBlockingAIObject(const LTVector& from, const LTVector& to,
                                                                       LTVector& position) {
    return AIServerObjectBase::FindBlockingAIObject(from, to, position);
}
[[gnu::weak]] void AIServerObject::SetTimedSpeedFactor(float seconds, float factor) {
    AIServerObjectBase::SetTimedSpeedFactor(seconds, factor);
}
[[gnu::weak]] void AIServerObject::SetVelocityToward(const LTVector& point, float speed) {}
// Neither output is written, so arrived and arrivedAt hold whatever the caller set before the
// call.
[[gnu::weak]] bool AIServerObject::StepAlongPath(bool& arrived, LTVector& arrivedAt) { return false; }
[[gnu::weak]] bool AIServerObject::StepStartMove() { return false; }
[[gnu::weak]] void AIServerObject::ResendVelocity() {}
[[gnu::weak]] void AIServerObject::StopAndAnnounce() {}
[[gnu::weak]] void AIServerObject::AnnounceMovement(const LTVector& position, const LTVector& velocity) {}
[[gnu::weak]] void AIServerObject::StepToward(const LTVector& point) {}
[[gnu::weak]] bool AIServerObject::FollowPath(const LTVector& target, bool* reachesTarget) { return false; }
[[gnu::weak]] void AIServerObject::ClearPath() {}
[[gnu::weak]] void AIServerObject::StopMoving() {}
// Returns the input unchanged, so (10, 5, 20) comes back as (10, 5, 20). The found flag is not
// written even when a pointer is given, so the caller must set it beforehand.
[[gnu::weak]] LTVector AIServerObject::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    return point;
}
[[gnu::weak]] void AIServerObject::CorrectGroundPoint(const CastHit& ground, const LTVector& point, LTVector& out) {}
[[gnu::weak]] bool AIServerObject::AttackHitTest(AITargetRecord& target, float reach, float angle, float damage,
                                                 int damageType) {
    return false;
}
// Zero speed gives zero distance for a step of whatever length: 0 times 0.05 seconds is 0.
[[gnu::weak]] float AIServerObject::GetMoveSpeed() { return 0; }
[[gnu::weak]] bool AIServerObject::IsTargetInAttackRange() { return false; }
[[gnu::weak]] void AIServerObject::MoveStep() {}
[[gnu::weak]] void AIServerObject::ScheduleNextUpdate() {}
[[gnu::weak]] void AIServerObject::UpdateProximityAttack() {}
[[gnu::weak]] void AIServerObject::UpdateWallJump() {}
// Answers true where StepStartMove and StepAlongPath answer false, so the three results can't be
// read alike.
[[gnu::weak]] bool AIServerObject::UpdateSpawnMovement() { return true; }
// A default vector, not the monster's own position, so it says nothing about where the monster
// stands.
[[gnu::weak]] LTVector AIServerObject::GetNextStepPosition() { return {}; }
[[gnu::weak]] LTVector AIServerObject::GetStepFrom(const LTVector& position, const LTVector& velocity) { return {}; }
[[gnu::weak]] const LTVector* AIServerObject::GetCurrentPathPoint() const { return nullptr; }
[[gnu::weak]] bool AIServerObject::IsPathPointUsable(int index) const { return false; }
[[gnu::weak]] void AIServerObject::WalkFloor() {}
// Minus one lies outside a zero-based index range, so it must be checked before it is used as an
// index.
[[gnu::weak]] int AIServerObject::ChooseZone() { return -1; }
[[gnu::weak]] bool AIServerObject::WallNaviReposition() { return false; }
[[gnu::weak]] void AIServerObject::UpdateWanderingFlight() {}
[[gnu::weak]] void AIServerObject::ResetTimedSpeedFactor() {}
[[gnu::weak]] void AIServerObject::TickTimedSpeedFactor() {}
// One keeps a product intact: 200 times this factor times GetSlowFactor is still 200.
[[gnu::weak]] float AIServerObject::GetTimedSpeedFactor() const { return 1; }
[[gnu::weak]] float AIServerObject::GetSlowFactor() const { return 1; }
[[gnu::weak]] void AIServerObject::StartStraightFly(const LTVector& from, const LTVector& to, float speed) {}
[[gnu::weak]] void AIServerObject::WallNaviJump(const LTVector& from, const LTVector& to, const LTRotation& rotation,
                                                float timeRate, float degrees) {}
[[gnu::weak]] void AIServerObject::StartJumpFromRecord(const AeroRespawnInfo& jump) {}
[[gnu::weak]] void AIServerObject::ClearJumpStateWhenIdle() {}
[[gnu::weak]] void AIServerObject::BroadcastAnimation(int animation, const LTVector& vector, std::string_view name,
                                                      bool flag) {}
[[gnu::weak]] void AIServerObject::SendDirection(int direction) {}
[[gnu::weak]] void AIServerObject::SendDebugPath() {}
// Empty braces give a PathQuery with the default values its type declares, so changing those
// defaults changes this answer.
[[gnu::weak]] AIServerObject::PathQuery AIServerObject::QueryPathTo(const LTVector& target) { return {}; }
// The hit list is neither read nor cleared, so entries from an earlier test stay in it after a
// false result.
[[gnu::weak]] bool AIServerObject::CanHitTarget(HOBJECT target, const HitTest& test, std::vector<AIHitRecord>* hits) {
    return false;
}

// The move output is set on each call, so a stale value from an earlier query can't survive.
// Move::Go and the wanted point belong together: the caller may go exactly where it asked, while
// fallback, check and bypass have no influence.
[[gnu::weak]] LTVector AIObjectPathUtil::SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted,
                                                            const LTVector& fallback, Move& move, bool check,
                                                            bool bypass) {
    move = Move::Go;
    return wanted;
}
// Gives the same answer as SteerAroundBlocker without calling it, so a change to one must be
// repeated in the other to keep them equal.
[[gnu::weak]] LTVector AIObjectPathUtil::GetMovePosition(AIServerObjectBase& owner, const LTVector& wanted,
                                                         const LTVector& fallback, Move& move, bool check,
                                                         bool bypass) {
    move = Move::Go;
    return wanted;
}
