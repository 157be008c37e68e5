// How a monster that a script describes walks, and what the clients hear of it.

#include "ai/level/way_point.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/scripted/controller_ex.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "modes/defence/way_points.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kUpdateInterval = 0.1f;
constexpr std::uint32_t kWallLink = 8;  // flag of a path point

/// Each monster has a shade of its own.
std::uint32_t GetPathColor(int aiIndex) {
    constexpr std::uint32_t kColors[] = {0xFF00FFFF, 0xFFFF00FF, 0xFFFFFF00};
    constexpr unsigned kShiftOfShade[] = {16, 8, 0};
    // Unsigned, so that a negative index can't give a negative remainder and reach outside the two
    // arrays.
    const auto index = static_cast<unsigned>(aiIndex);
    // Three colours and ten shades repeat after 30 monsters. Index 4 takes the second colour and
    // the shade 255 - 25.5 * 5, cut to 127 (0x7F), which fills the empty byte: 0xFFFF7FFF.
    const auto shade = static_cast<std::uint32_t>(255 - 25.5 * (index % 10 + 1));
    return kColors[index % 3] | shade << kShiftOfShade[index % 3];
}

/// It keeps its height: the next step finds the ground.
void FollowDetour(AIServerObjectEx& monster) {
    const PathStep step{monster};
    LTVector place = monster.FindGroundPoint(step.Toward(monster.m_vDetourPoint), false);
    const AIObjectPathUtil::Move move = step.Test(place, true);
    // The monster stands still and the detour is forgotten before the result is looked at. If the
    // way is neither free nor leads to another detour, it stays where it is and the next MoveStep
    // goes back to the path.
    monster.SetVelocityToward(place, 0);
    monster.m_bDetourPending = false;
    if (move == AIObjectPathUtil::Move::Go) {
        monster.SetVelocityToward(place, monster.GetMoveSpeed());
        step.GoTo({place.x, step.from.y, place.z});
    }
    if (move == AIObjectPathUtil::Move::Detour) step.RememberDetour(place);
}

/// Where it stands for paths and way points.
LTVector GetFootPosition(const AIServerObjectEx& monster) {
    return GetEnginePosition(monster) - monster.m_vCenterOffset;
}

}  // namespace

void SendDebugPath(int aiIndex, std::span<const LTVector> points) {
    GAMEPROTO_SC_DEBUG_PATH notice{.m_nAIIndex = aiIndex,
                                   .m_nPointCount = static_cast<std::uint8_t>(points.size()),
                                   .m_nColor = GetPathColor(aiIndex)};
    std::copy_n(points.begin(), std::min(points.size(), notice.m_vPoints.size()), notice.m_vPoints.begin());
    SendToClient(Pack(MSG_SC_AI_DEBUG_PATH, notice), {});
}

// --- Steps

void AIServerObjectEx::UpdateMovement() {
    if (!m_bAlive) return;
    // These two behaviours move the monster by themselves, so they return before the path is
    // touched.
    switch (m_eBehaviorState) {
        case kAIStateLineMoveY: return UpdateZumaBossDive();
        case kAIStateWandering: return UpdateWanderingFlight();
        default: break;
    }
    if (!m_bSpawnMoveStarted) MoveStep();
}

void AIServerObjectEx::MoveStep() {
    // A detour takes the whole step; the path waits until it is done.
    if (m_bDetourPending) return FollowDetour(*this);
    bool arrived = false;
    LTVector place;
    if (!StepAlongPath(arrived, place)) return;
    // The ramp is started before the path point is tested, and the test is needed because the
    // lines below dereference that point.
    StartWalkRamp(*this);
    if (!GetCurrentPathPoint()) return;

    const PathStep step{*this};
    if (arrived) {
        place = FindGroundPoint(place, false);
    } else {
        const LTVector point = *GetCurrentPathPoint();  // the path may be dropped on the way
        // The ground is looked up twice: under the path point, to get the direction, and under the
        // place that one step reaches, so that the monster follows slopes between two points. On a
        // wall link the second lookup is left out, since the way there doesn't follow the ground
        // below.
        place = step.Toward(FindGroundPoint(point, false));
        if (!step.onWallLink) place = FindGroundPoint(place, step.hasPrevious);
    }
    step.Take(place, arrived);
}

void AIServerObjectEx::ScheduleNextUpdate() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

// Looks for the ground below a point and returns the place for the monster's middle above it.
// `found` is only ever set to false, so the caller must start it as true. During the spawn move
// the point comes back untouched and `found` is not written.
LTVector AIServerObjectEx::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    constexpr float kRayStep = 100;
    constexpr int kFurtherRays = 3;
    if (m_bSpawnMoveStarted) return point;
    LTVector place = point;
    const auto hit = [&]() -> bool {
        // Both kinds of ground are tried from the usual height before any higher ray, and
        // objectsFirst only decides which of them wins when both would be hit.
        for (const bool atObjects : {objectsFirst, !objectsFirst}) {
            const std::optional<CastHit> ground = CastToGround(point, kMonsterHeight, atObjects);
            if (!ground) continue;
            CorrectGroundPoint(*ground, point, place);
            return true;
        }
        // For ground that lies above the usual start of the ray: three more rays begin 100, 200
        // and 300 higher. They test only the kind that came second above, and their hit is taken
        // without correction.
        for (int i = 1; i <= kFurtherRays; ++i) {
            const float height = kMonsterHeight + static_cast<float>(i) * kRayStep;
            const std::optional<CastHit> ground = CastToGround(point, height, !objectsFirst);
            if (!ground) continue;
            place = ground->point;
            return true;
        }
        return false;
    };
    if (!hit() && found) *found = false;
    // Without a hit the place is still the point, and it must not be raised by the offset, as no
    // ground was found to stand on.
    return place == point ? place : place + m_vCenterOffset;
}

// --- Paths

LTVector GetWayStart(const AIServerObjectEx& monster) {
    LTVector start = GetFootPosition(monster);
    const float height = monster.m_fScale * kMonsterHeight;
    // A monster that hovers higher than its size has its middle far above the mesh. The hover
    // height is taken off and the usual height put back: with a middle at 1000, a hover height of
    // 250 and a usual height of 100, the search starts at 850.
    if (height < monster.m_fHoverHeight) start.y = GetEnginePosition(monster).y - monster.m_fHoverHeight + height;
    return start;
}

void TakeWay(AIServerObjectEx& monster, const NavMeshManager& found) {
    for (std::size_t i = 0; i < found.resultPoints.size(); ++i) {
        LTVector point = found.resultPoints[i];
        // The point of a wall link is moved off along the link vector by the monster's height, so
        // larger monsters keep a larger distance. The four result lists run in parallel and share
        // the index.
        if (found.pointFlags[i] == kWallLink) point += found.linkVectors[i] * (kMonsterHeight * monster.m_fScale);
        AddPathPoint(monster, point, found.pointFlags[i], found.linkVectors[i], found.linkKeys[i]);
    }
}

bool AIServerObjectEx::FollowPath(const LTVector& target, bool* reachesTarget) {
    NavMeshManager* const meshes = g_pNavMeshManager;
    if (!meshes || !m_hObject || !m_bMobile) return false;
    // Refused before anything is changed, so the path in use stays whole.
    if (m_nPathPointIndex > 0 && !IsPathPointUsable(m_nPathPointIndex - 1)) return false;  // it is in a jump

    m_bGroundFixed = false;
    const LTVector position = GetEnginePosition(*this);
    const LTVector start = GetWayStart(*this);
    m_vLegStart = position;
    m_vLegTarget = target;
    // From here on the old path is gone, so a later return of false leaves the monster without it.
    DropPath(*this);
    m_nPathPointIndex = 1;

    const auto mesh = static_cast<unsigned>(m_nSearchFlag);
    const bool found = meshes->FindStraightPath(start, target, mesh, m_nPathPointIndex, {}, {});
    if (found) {
        // Written only when a path was found; otherwise the caller keeps the value it put in.
        if (reachesTarget) *reachesTarget = meshes->GetSearchFlagA(mesh);
        TakeWay(*this, *meshes);
        if (m_vecPathPoints.empty()) return false;
        m_bPathFinished = false;
        StartOnPath(*this, target);
        if (m_pOwnerManager && m_pOwnerManager->m_bShowPaths) SendDebugPath(m_nAIIndex, m_vecPathPoints);
    } else if (meshes->GetSearchFlagC(mesh)) {
        if (EndOffMesh(*this)) return false;
    } else {
        PlanPathRetry(*this);
    }
    m_nLegPointCount = GetPathPointCount();
    const float rise = std::abs(position.y - target.y);
    // The rise counts the same upwards and downwards. Above 1000 it is enough alone; above 100 the
    // number of points decides: a rise of 300 sets the flag with 3 points or with 25, but not with
    // 10.
    m_bGroundFixed = rise > 1000 || (rise > 100 && (m_nLegPointCount < 4 || m_nLegPointCount > 20));
    return found;
}

/// Both are places of its middle, which giants have high above the mesh.
bool AIServerObjectEx::IsReachable(const LTVector& from, const LTVector& to, bool check) {
    return AIServerObject::IsReachable(from - m_vCenterOffset, to - m_vCenterOffset, check);
}

// --- What the clients hear

void AIServerObjectEx::AnnounceMovement(const LTVector& position, const LTVector& velocity) {
    if (m_bKnockDead) return;
    // On a new leg the clients get the surface to turn to first, and then either a jump or the
    // plain velocity, so they have the direction before the movement.
    if (EntersNewLeg(*this)) {
        m_vSurfaceNormal = m_vecPathNormals[static_cast<std::size_t>(m_nPathPointIndex)];
        SendToClient(Pack(MSG_SC_AI_WALL_NAVI_ROT, GAMEPROTO_SC_AIWALLNAVIROT{.m_vPosition = position,
                                                                              .m_vVelocity = m_vFacingDirection,
                                                                              .m_vDirection = m_vSurfaceNormal,
                                                                              .m_nAIIndex = m_nAIIndex}),
                     {});
        if (const std::optional<AIJump> jump = FindLegJump(*this)) {
            AIObjectControllerEx* const controller = GetController();
            if (!controller) return;
            m_bWallJumping = true;
            // StartJump puts this field into its message and has no parameter for it, so it must
            // hold the gravity of this jump before the controller is told of it.
            m_fArcGravity = jump->m_fGravity;
            controller->SetJump(jump->m_vTarget, jump->m_fClockRate, jump->m_fAngle, jump->m_fSpeed);
            m_bStateFlag = true;
            // The jump replaces the velocity notice for this step.
            return;
        }
    }
    SendMonsterVelocity(*this, position, velocity, m_vFacingDirection);
}

void AIServerObjectEx::StartJump(const LTVector& from, const LTVector& to, float angle, float flightTime,
                                 float timeRate, float launchSpeed) {
    m_fJumpTimeLeft = flightTime;
    m_fJumpTimeRate = timeRate;
    m_bWallJumping = true;
    // The fields of the jump go by position, not by name: the target comes before the start, the
    // reverse of the parameters, and two swapped vectors would still compile.
    SendToClient(Pack(MSG_SC_AI_WALL_NAVI_JUMP,
                      GAMEPROTO_SC_AIWALLNAVIJUMP{
                          .m_Jump = {launchSpeed, m_fArcGravity, angle, flightTime, timeRate, to, from, m_nAIIndex}}),
                 {});
}

// --- Special ammunition: its weapon slows down, too

void AIServerObjectEx::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {
    const std::size_t before = m_mapSpeedModifiers.size();
    AIServerObject::AddSlowEffect(hit, weapon);
    auto* const own = dynamic_cast<AIWeaponEx*>(m_pCurrentWeapon);
    // The size tells whether the base has added an effect; one that was merely renewed leaves the
    // weapon alone. Written as a negation, the last test turns away zero, which would be divided
    // by, and NaN.
    if (!own || m_mapSpeedModifiers.size() == before || !(m_fMoveSpeedRate > 0)) return;
    // The inverse of the walking rate: 0.5 gives 200 percent, and the full rate of 1 gives 100.
    own->SetFireRatePercent(100 / m_fMoveSpeedRate);
    own->ApplyFireRate();
}

void AIServerObjectEx::UpdateSlowEffects() {
    const std::size_t before = m_mapSpeedModifiers.size();
    AIServerObject::UpdateSlowEffects();
    // A smaller map means that an effect has run out. The reset goes through the inventory because
    // the weapon that was slowed need not be the current one any more.
    if (m_mapSpeedModifiers.size() < before) m_pInventory->ResetFireRates();
}

// --- Way points

AI2MapWayPoint* AIServerObjectEx::GetStartNode() { return m_pNodeGraph ? m_pNodeGraph->Get(m_nStartNode) : nullptr; }

AI2MapWayPoint* AIServerObjectEx::FindNearestNode() {
    AI2MapWayPoint* const node =
        m_pNodeGraph ? m_pNodeGraph->Get(m_pNodeGraph->FindNearest(GetFootPosition(*this))) : nullptr;
    // The current node is replaced only by a real one, so a failed search doesn't lose the
    // monster's place on the route.
    if (node) m_pCurrentNode = node;
    return node;
}

void AIServerObjectEx::ReanchorToNode() {
    if (!m_pNodeGraph) return;
    int index = m_pNodeGraph->PickNext(GetFootPosition(*this));
    // PickNext may have no answer (-1); then the nearest node is taken instead.
    if (index == -1) index = m_pNodeGraph->FindNearest(GetEnginePosition(*this));
    if (AI2MapWayPoint* const node = m_pNodeGraph->Get(index)) m_pCurrentNode = node;
}

void AIServerObjectEx::AdvanceToNextNode() {
    if (!m_pNodeGraph || !m_pCurrentNode) return;
    int index = m_pCurrentNode->DrawFromBag();
    // When the node has no successor to draw, the search for the nearest one is also given the
    // index of the node it stands at.
    if (index == -1) index = m_pNodeGraph->FindNearest(GetEnginePosition(*this), m_pCurrentNode->GetIndex());
    AI2MapWayPoint* const node = m_pNodeGraph->Get(index);
    if (!node) return;
    m_pCurrentNode = node;
    // Cleared only with a new node in place; without one the path to the old node still counts as
    // it did.
    m_bNodePathFinished = false;
}
