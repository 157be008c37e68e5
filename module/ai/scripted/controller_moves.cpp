// How the controller of a scripted monster moves it: on its way, from node to node, in jumps.

#include "ai/scripted/controller_ex.h"
#include "ai/scripted/server_object_ex.h"
#include "nav/flight.h"
#include "shell/globals.h"
#include "shell/math.h"

float AIObjectControllerEx::GetFrameTime() const { return g_pServer->FrameTime(m_pOwnerEx->m_hObject); }

LTVector AIObjectControllerEx::GetOwnerPosition() const {
    LTVector position;
    g_pServer->GetPosition(m_pOwnerEx->m_hObject, position);
    return position;
}

void AIObjectControllerEx::SetOwnerPosition(const LTVector& position) {
    g_pServer->SetPosition(m_pOwnerEx->m_hObject, position);
}

// A monster that holds its position gets none of this: no path, no turn and no end to its attack.
// Otherwise a running attack is asked to stop, whatever FollowPath returned.
void AIObjectControllerEx::MoveToward(const LTVector& point, bool turn) {
    if (m_pOwnerEx->m_bHoldPosition) return;
    m_pOwnerEx->FollowPath(point);
    if (turn) TurnToward(point);
    if (m_pOwnerEx->IsAttacking()) m_pOwnerEx->RequestStopAttack();
}

void AIObjectControllerEx::StopOwner() { m_pOwnerEx->StopMoving(); }

void AIObjectControllerEx::TurnToward(const LTVector& point) {
    const LTVector direction = Normalized(point - GetOwnerPosition());
    // A point at the monster's own place gives no direction, and the facing it had then stays.
    if (direction != LTVector{}) m_pOwnerEx->SetFacing(direction);
}

float AIObjectControllerEx::GetSearchRange() const { return m_pOwnerEx->GetSearchRange(); }
bool AIObjectControllerEx::IsInSearchArea(const LTVector& point) const { return m_pOwnerEx->IsInSearchArea(point); }
void AIObjectControllerEx::SetOwnerStateFlag(bool on) { m_pOwnerEx->m_bStateFlag = on; }
bool AIObjectControllerEx::GetOwnerStateFlag() const { return m_pOwnerEx->m_bStateFlag; }

AI2MapWayPoint* AIObjectControllerEx::GetPathNode() {
    // The start node is looked up on first need and then kept. If GetStartNode finds none, the
    // result is null and the next call asks again.
    if (!m_pOwnerEx->m_pCurrentNode) m_pOwnerEx->m_pCurrentNode = m_pOwnerEx->GetStartNode();
    return m_pOwnerEx->m_pCurrentNode;
}
void AIObjectControllerEx::AdvanceToNextNode() { m_pOwnerEx->AdvanceToNextNode(); }
void AIObjectControllerEx::ReanchorToNode() { m_pOwnerEx->ReanchorToNode(); }

// Jumps.

bool AIObjectControllerEx::IsBusy() const {
    // A jump that is merely pending doesn't count here: SetJump leaves flightTime alone, and it is
    // PrepareJump that makes it positive.
    return m_Jump.flightTime > 0 || m_pOwnerEx->m_bStateFlag || m_pOwnerEx->m_bWallJumping;
}

// Notes the jump without moving anything; UpdateJump does that. The launch speed given here is
// replaced as soon as PrepareJump finds an arc.
void AIObjectControllerEx::SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) {
    m_Jump.target = target;
    m_Jump.height = target.y - GetOwnerPosition().y;
    m_Jump.pending = true;
    m_Jump.timeRate = timeRate;
    m_Jump.angle = angle;
    m_Jump.launchSpeed = launchSpeed;
}

// The arc begins where the monster stands now, not where it stood at SetJump. Both early returns
// leave flightTime at 0, which UpdateJump takes for a jump without an arc.
void AIObjectControllerEx::PrepareJump() {
    m_Jump.start = GetOwnerPosition();
    const float distance = VectorDistance(m_Jump.start, m_Jump.target);
    float speed = 0;
    if (!CalcLaunchSpeed(distance, m_Jump.target.y - m_Jump.start.y, m_pOwnerEx->m_fArcGravity, m_Jump.angle, speed))
        return;
    const float flightTime = CalcFlightTime(distance, speed, m_Jump.angle);
    if (flightTime == 0) return;
    m_Jump.launchSpeed = speed;
    m_Jump.flightTime = flightTime;
    m_Jump.elapsed = 0;
    m_pOwnerEx->StartJump(m_Jump.start, m_Jump.target, m_Jump.angle, flightTime, m_Jump.timeRate, speed);
}

void AIObjectControllerEx::UpdateJump() {
    if (m_Jump.flightTime == 0) PrepareJump();
    // With a rate of 2, a frame of 0.05 s and a time factor of 1 this adds 0.1, also in the update
    // that has just launched the jump.
    m_Jump.elapsed += m_Jump.timeRate * GetFrameTime() * g_pServer->TimeFactor(m_pOwnerEx->m_hObject);
    // A place that no arc leads to is reached at once.
    if (m_Jump.flightTime == 0 || m_Jump.flightTime < m_Jump.elapsed) {
        // Back to 0, so that the next jump is prepared afresh instead of going on with this arc.
        m_Jump.flightTime = 0;
        m_pOwnerEx->m_bStateFlag = false;
        SetOwnerPosition(m_Jump.target);
        m_Jump.pending = false;
        return;
    }
    float way = 0, height = 0;
    GetParabolaPoint(m_Jump.launchSpeed, m_Jump.angle, m_Jump.elapsed, m_pOwnerEx->m_fArcGravity, way, height);
    const LTVector direction = Normalized(m_Jump.target - m_Jump.start);
    // Height comes from the arc alone, so the y of the direction isn't used. On a level line to x
    // +300, z +400 the direction is (0.6, 0, 0.8), and a way of 100 adds 60 to x and 80 to z.
    const LTVector position{m_Jump.start.x + direction.x * way, m_Jump.start.y + height,
                            m_Jump.start.z + direction.z * way};
    // On a jump from y 0 up to y 100 the monster keeps its place until the arc is above 100.
    if (position.y > m_Jump.target.y) SetOwnerPosition(position);
}

// True means that target and height are set; pending and flightTime aren't touched here. A refusal
// leaves m_Jump as it was, since every failing return comes before the first write.
bool AIObjectControllerEx::PrepareJumpToward(HOBJECT object, const LTVector& point, const LTVector& extent) {
    constexpr float kClearance = 200;
    if (!CanJump() || !object || m_pOwnerEx->m_bStateFlag || m_Jump.flightTime > 0) return false;
    const LTVector position = GetOwnerPosition();
    LTVector forward = GetRotationForward(m_pOwnerEx->GetRotation());
    forward.y = 0;
    const auto isObject = [object](HOBJECT other) { return other == object; };
    const auto meeting = g_pServer->CastRay(position, Normalized(forward), kCastObjects, isObject);
    if (!meeting) return false;

    m_Jump.target = meeting->point;
    const LTVector above = m_Jump.target + LTVector{kMonsterHeight, kMonsterHeight, kMonsterHeight};
    // Without ground below, the point where the ray met the object stays the target.
    if (const auto ground = g_pServer->CastRay(above, {0, -1, 0}, 3)) m_Jump.target = ground->point;
    m_Jump.target.y += kMonsterHeight;
    // Relative to the monster: point y 300, extent y 50 and own y 100 give 300 + 50 - 100 + 200 =
    // 450.
    m_Jump.height = point.y + extent.y - position.y + kClearance;
    return true;
}
