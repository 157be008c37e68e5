// How a soldier walks: a path over the navigation mesh, point by point. Soldiers walk through each other.

#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "modes/wave/soldiers/soldier.h"
#include "nav/nav_mesh_manager.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Moves a soldier along a list of body positions made from the navigation mesh. BuildPath fills
// m_vecPath, and m_nPathIndex names the point he is walking to. UpdateMovement asks StepPath
// first, which halts him in attack range, passes reached points and may let his state find a new
// path; then it sets his position and his grid cell. A state's update can kill him or replace the
// path, so both are looked at again after StepPath.
constexpr float kLongestStep = 0.3f;       // seconds
constexpr std::uint32_t kRampTime = 1000;  // ms

/// Where the body of somebody is who stands at a point of the mesh.
LTVector LiftToBody(LTVector point, float scale) {
    constexpr float kNearGround = 600;
    const auto ground = CastDown(point, kMonsterHeight, kCastIgnoreNonSolid);
    // Ground farther than 600 from the mesh point is taken for another floor. With the point at
    // 1000, ground at 950 moves it to 950, while ground at 200 leaves it at 1000; the body's
    // height is added after that.
    if (ground && std::abs(ground->point.y - point.y) <= kNearGround) point.y = ground->point.y;
    point.y += kMonsterHeight * scale;
    return point;
}

}  // namespace

// --- Speed and steps

float AIServerObject_Wave::GetMoveSpeed() {
    // The ramp may overshoot 1, so it is capped here on reading; that is why this getter changes
    // the soldier.
    m_fRampFactor = std::min(m_fRampFactor, 1.0f);
    const float speed = m_fMoveSpeedRate * m_fMoveSpeed * (m_bSlowed ? m_fSlowFactor : 1);
    // The factors multiply: a speed of 200 at rate 1, slowed by 0.5 and halfway up the ramp, gives
    // 50 if the timed factor is 1.
    return speed * m_fRampFactor * m_TimedSpeed.GetFactor();
}

void AIServerObject_Wave::SetVelocityToward(const LTVector& point, float speed) {
    const LTVector direction = Normalized(point - GetPosition());
    // A speed of 0 leaves m_vMoveDir alone, so he keeps the direction in which he last went.
    if (speed != 0) m_vMoveDir = direction;
    m_vVelocity = direction * speed;
}

LTVector AIServerObject_Wave::PredictPosition(const LTVector& from, const LTVector& velocity) const {
    // A long frame is cut to 0.3 seconds: at speed 200 he goes 60 after a hang of two seconds, not
    // 400.
    return from + velocity * std::min(g_pServer->FrameTime(m_hObject), kLongestStep);
}

bool AIServerObject_Wave::WillReachPoint(const LTVector& point) {
    const LTVector position = GetPosition(), way = WayOverGround(position, point);
    const LTVector next = PredictPosition(position, Normalized(way) * GetMoveSpeed());
    // Heights are left out. With 50 to go and a step of 60 the point counts as reached, and the
    // caller puts him on it instead of past it. Standing on the point counts too, as both sides
    // are 0 then.
    return HorizontalDistanceSqr(next, position) >= HorizontalDistanceSqr(point, position);
}

void AIServerObject_Wave::StopMoving() {
    ClearPath();
    m_vVelocity = {};
    m_bPathRequested = m_bMoving = false;
}

LTVector AIServerObject_Wave::SnapToGround(const LTVector& point) const {
    constexpr float kRayStep = 100;
    constexpr int kFurtherRays = 3;
    constexpr std::uint32_t kWithObjects = kCastObjects | kCastIgnoreNonSolid;
    // The first cast leaves objects out; they are added if it finds no ground.
    for (const std::uint32_t flags : {std::uint32_t{kCastIgnoreNonSolid}, kWithObjects})
        if (const auto ground = CastDown(point, kMonsterHeight, flags, RayFilterObjectType2))
            return {point.x, ground->point.y + kMonsterHeight * m_fScale, point.z};
    // Still nothing: three more casts, with the height argument raised by 100, 200 and 300.
    for (int i = 1; i <= kFurtherRays; ++i)
        if (const auto ground =
                CastDown(point, kMonsterHeight + static_cast<float>(i) * kRayStep, kWithObjects, RayFilterObjectType2))
            return ground->point;
    return point;
}

void AIServerObject_Wave::UpdateMovement() {
    if (m_bMoveLocked || !m_bAlive) return;
    bool reached = false;
    LTVector place;
    // False means that there is nothing to walk in this step. With true, either reached is set and
    // place is the point itself, or the step is worked out below. He may have died inside, since a
    // state's update can lead to BuildPath and its SelfKill.
    if (!StepPath(reached, place) || !m_bAlive) return;
    // Set by a halt in attack range. The factor of 0 makes GetMoveSpeed return 0 at first, so he
    // gathers speed again instead of starting at full pace.
    if (m_bStartRamp) {
        m_bStartRamp = false;
        m_bRampActive = true;
        m_fRampFactor = 0;
        m_Timers.ramp = {};  // without what the last one has reached
        m_Timers.ramp.Start(kRampTime);
    }
    // Asked for only now, because StepPath may have moved on to another point or put a new path in
    // place of the old one.
    const LTVector* const point = GetCurrentPathPoint();
    if (!point) return;
    if (!reached) {
        SetVelocityToward(*point, GetMoveSpeed());
        place = PredictPosition(GetPosition(), m_vVelocity);
    }
    g_pServer->SetPosition(m_hObject, place);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->UpdateGridCell(this);
}

bool AIServerObject_Wave::StepPath(bool& reached, LTVector& reachedPoint) {
    // The range is measured before the old value is swapped out, so wasInRange tells how the last
    // call found it.
    const bool wasInRange = std::exchange(m_bInAttackRange, IsInAttackRange());
    if (m_bInAttackRange) {
        StopMoving();
        m_bInChaseRange = m_bStartRamp = true;
        return false;
    }
    if (m_Target.m_hObject) m_bInChaseRange = IsWithinRange(m_Target.m_hObject, m_fChaseRange);

    const LTVector* const current = GetCurrentPathPoint();
    if (!current) {
        StopMoving();
        // Without a path he goes on at once only if he may move while firing and his target has
        // just left the range. reached stays false, so the caller takes a normal step.
        return m_bMoveAndFire && wasInRange && ResumePath();
    }
    const LTVector point = *current;
    if (!WillReachPoint(point)) return true;
    reached = true;
    reachedPoint = point;
    // He lands on the reached point and what is left of the step is dropped, but the velocity
    // already points to the next one.
    if (++m_nPathIndex < std::ssize(m_vecPath)) {
        SetVelocityToward(m_vecPath[static_cast<std::size_t>(m_nPathIndex)], GetMoveSpeed());
        return true;
    }
    StopMoving();
    // If his state has a new path, he takes his step along it in this same call. Otherwise the
    // result is false and he stays where he is, at most one step short of the last point.
    reached = !ResumePath();
    return !reached;
}

/// At the end of a path, or when its target gets out of reach, its state may want to go on at once.
bool AIServerObject_Wave::ResumePath() {
    const AIState* const state = m_pController ? m_pController->GetCurrentState() : nullptr;
    if (!state || !state->m_bMoveState) return false;
    // The update may change the state or the path, so state isn't used after it and the path point
    // is looked up afresh.
    m_pController->Update();
    const LTVector* const point = GetCurrentPathPoint();
    if (!point) return false;
    SetVelocityToward(*point, GetMoveSpeed());
    return true;
}

// --- Paths

bool AIServerObject_Wave::BuildPath(const LTVector& destination) {
    NavMeshManager* const meshes = g_pNavMeshManager;
    if (!meshes || !m_hObject) return false;
    ClearPath();
    // Walking begins with the second point, as the search starts from where he stands. A result
    // that shrinks to one point leaves him without a current point.
    m_nPathIndex = 1;
    if (!meshes->FindPathPoints(GetPosition(), destination, m_nNavSlot)) {
        // A failed search can thus kill him; after false the caller can't count on a living
        // soldier.
        if (meshes->GetSearchFlagC(m_nNavSlot)) SelfKill();
        return false;
    }
    if (meshes->resultPoints.empty()) return false;
    for (const LTVector& found : meshes->resultPoints) {
        m_vPathEnd = LiftToBody(found, m_fScale);
        // Equal neighbours are merged, since a leg of no length has no direction.
        if (m_vecPath.empty() || m_vecPath.back() != m_vPathEnd) m_vecPath.push_back(m_vPathEnd);
    }
    if (g_pAIServerObjectManager && g_pAIServerObjectManager->m_bShowPaths) SendDebugPath(m_nAIIndex, m_vecPath);
    return true;
}

void AIServerObject_Wave::ClearPath() {
    m_vecPath.clear();
    m_nPathIndex = 0;
}

const LTVector* AIServerObject_Wave::GetCurrentPathPoint() const {
    // A negative index turns into a huge one and fails the comparison. The pointer holds until
    // m_vecPath is next changed.
    const auto index = static_cast<std::size_t>(m_nPathIndex);
    return index < m_vecPath.size() ? &m_vecPath[index] : nullptr;
}

std::optional<AIServerObject_Wave::PathLength> AIServerObject_Wave::GetPathLength(const LTVector& destination) {
    NavMeshManager* const meshes = g_pNavMeshManager;
    if (!meshes || !m_hObject || !meshes->FindPathPoints(GetPosition(), destination, m_nNavSlot) ||
        meshes->resultPoints.empty())
        return {};
    PathLength path{.reachesGoal = meshes->GetSearchFlagA(m_nNavSlot),
                    .metBlockedPolygon = meshes->GetSearchFlagB(m_nNavSlot)};
    // The legs are summed between the points as found, without LiftToBody: points at 0, 3 and 7 on
    // a line give 7, a single point gives 0. His own path stays untouched, but the shared
    // resultPoints are overwritten.
    for (std::size_t i = 1; i < meshes->resultPoints.size(); ++i)
        path.length += VectorDistance(meshes->resultPoints[i - 1], meshes->resultPoints[i]);
    return path;
}

bool AIServerObject_Wave::IsReachable(const LTVector& from, const LTVector& to, bool check) {
    // Without check the mesh isn't asked and the answer is yes.
    return !check || IsReachableOnMesh(from, to, m_nNavSlot);
}

AIServerObjectBase* AIServerObject_Wave::FindBlockingAIObject(const LTVector& /*from*/, const LTVector& to,
                                                              LTVector& position) {
    return FindBodyAt(g_pAIServerObjectManager, *this, to, position);
}
