// The ways of monsters: asking for one, walking it point by point, and what comes at its end.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/skills/steered_skills.h"
#include "ai/states/controller.h"
#include "ai/states/node_states.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "nav/nav_mesh_manager.h"
#include "rules/ai_levels.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// kWallLink is compared as a whole value, kOffMesh as a single bit. A point with the flag 12 is
// therefore off the mesh but no wall link.
constexpr std::uint32_t kOffMesh = 4, kWallLink = 8;  // flags of path points

// Counted per manager. Once it is reached, EndOffMesh leaves monsters alone and FollowPath plans a
// retry for them.
constexpr int kMostOffMeshKills = 30;

constexpr int kFollowsLeader = 4;             // targeting type
constexpr std::uint32_t kPatrolPause = 3000;  // ms
constexpr std::uint32_t kDespawnSoon = 10;    // ms
constexpr float kNearStrikeTarget = 50;

bool IsPlayerNear(AIServerObject& monster) {
    const LTVector position = monster.GetPosition();
    const auto range = static_cast<float>(monster.m_nPlayerNearRange);
    // Both end slots are included, and empty ones are passed over.
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
        if (CCharacter* const player = g_pCharacterMgr->GetCharacter(slot))
            if (VectorDistance(player->GetPosition(), position) < range) return true;
    return false;
}

// By timer and not at once, because EndPath goes on using the monster after this call.
void Despawn(AIServerObject& monster) { monster.StartDespawnTimer(kDespawnSoon); }

// --- A new path

/// What the last query has found becomes the monster's path. False, and no path, when a point has no ground.
bool TakePath(AIServerObject& monster, const NavMeshManager& found) {
    // Points, flags, link vectors and keys belong together by index. They are the manager's own
    // result fields, which QueryPathTo reads too, so they must be taken before another query is
    // made.
    for (std::size_t i = 0; i < found.resultPoints.size(); ++i) {
        LTVector point = found.resultPoints[i];
        bool hasGround = true;
        // A point on a wall link is moved along its link vector by the monster's scaled height, so
        // one of scale 2 keeps twice the distance. All other points are put on the ground.
        if (found.pointFlags[i] == kWallLink)
            point += found.linkVectors[i] * (kMonsterHeight * monster.m_fScale);
        else
            point = monster.FindGroundPoint(point, true, &hasGround);
        // Chain walkers keep a point without ground. For the others one such point spoils the
        // whole path, including what was added before.
        if (!hasGround && !WalksInChain(monster.m_eBehaviorState)) {
            DropPath(monster);
            return false;
        }
        AddPathPoint(monster, point, found.pointFlags[i], found.linkVectors[i], found.linkKeys[i]);
    }
    return !monster.m_vecPathPoints.empty();
}

// --- The end of a path

/// False while it waits for its next route, and after the last point of all.
bool WalkToNextPatrolPoint(AIServerObject& monster) {
    if (monster.m_pPatrolTimer->IsRunning()) return false;
    if (monster.m_vecPatrolPoints.empty()) return true;
    // With three points the index goes from 2 to 3 and the route is over. A loop pauses and picks
    // a route; otherwise the list is emptied, and later calls return true at the check above
    // without walking.
    if (++monster.m_nPatrolIndex >= std::ssize(monster.m_vecPatrolPoints)) {
        if (monster.m_bPatrolLoop) {
            monster.m_pPatrolTimer->Start(kPatrolPause);
            monster.PickPatrolRoute(nullptr);
        } else {
            monster.m_vecPatrolPoints.clear();
            monster.m_nPatrolIndex = 0;
        }
        return false;
    }
    const int number = monster.m_vecPatrolPoints[static_cast<std::size_t>(monster.m_nPatrolIndex)];
    const AIRespawnPointData* const point =
        g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(number) : nullptr;
    if (point)
        monster.FollowPath(point->m_vPosition);
    else
        g_pServer->Print(PrintLevel::Error, FormatString("AIRespawnPointData Index : %d", number));
    // Also true for an unknown number. The index has already moved on, so the next call tries the
    // following point.
    return true;
}

template <class State>
State* GetState(const AIServerObject& monster) {
    // Null without a controller or in a state of another type, so callers have to check.
    return monster.m_pController ? dynamic_cast<State*>(monster.m_pController->GetCurrentState()) : nullptr;
}

void WalkToNextNode(AIServerObject& monster) {
    if (auto* const state = GetState<AIDefaultRandomNode>(monster)) monster.FollowPath(state->GetNextNodePosition());
}

// StepAlongPath returns false for Stay and true for Walk. LookAround lets it go on to
// StepStartMove and the strike target.
enum class Then { Stay, Walk, LookAround };

/// Without a path: where to now?
Then ChooseNextWay(AIServerObject& monster) {
    // The order decides: wall walkers and patrols are settled before the behaviour state is looked
    // at, and a follower without a leader falls through to it.
    if (monster.IsWallNavi()) {
        if (IsPlayerNear(monster))
            monster.WallNaviReposition();
        else
            monster.StopMoving();
        return Then::LookAround;
    }
    if (monster.m_eMoveAnim == kAnimPatrol) return WalkToNextPatrolPoint(monster) ? Then::LookAround : Then::Stay;
    if (monster.m_eTargetingType == kFollowsLeader && monster.IsWallNavi(true)) {
        if (AIServerObject* const leader = monster.GetLinkedAIObject()) {
            monster.FollowPath(leader->GetPosition());
            return Then::Walk;
        }
    }
    switch (monster.m_eBehaviorState) {
        case kAIStateWandering: return Then::Walk;
        case kAIStateRandomNode:
            if (!monster.m_bMoving) return Then::Stay;
            WalkToNextNode(monster);
            return Then::LookAround;
        case kAIStateNodePattern: {
            auto* const pattern = GetState<AIDefaultNodePattern>(monster);
            if (!pattern || pattern->IsPatternFinished()) return Then::Stay;
            monster.FollowPath(pattern->GetNextPatternPoint());
            return Then::LookAround;
        }
        default: break;
    }
    auto* const dash = dynamic_cast<ServerDashAttackSkill*>(monster.m_pCurrentSkill);
    // A dash that has run out of path isn't stopped. It passes to its closing phase at the normal
    // speed rate.
    if (dash && dash->GetPhase() == ServerDashAttackSkill::kDash) {
        dash->SetPhase(ServerDashAttackSkill::kClosing);
        monster.SetMoveSpeedRate(1);
    } else if (monster.m_eMoveAnim != kAnimHome) {
        monster.StopMoving();
    }
    return Then::LookAround;
}

/// Those that don't walk on the mesh go straight to what they are to hit.
bool GoToStrikeTarget(AIServerObject& monster) {
    // A zero vector means that there is no strike target.
    if (monster.m_bSpawnFalling || monster.m_bMobile || monster.m_vStrikeTarget == LTVector{}) return false;
    const LTVector target = monster.m_vStrikeTarget;
    if (VectorDistance(monster.GetPosition(), target) >= kNearStrikeTarget) {
        monster.StepTowardAvoiding(target);
        return true;
    }
    // Closer than 50 it is put right on the target, which is then forgotten. False ends the step,
    // since nothing is left to walk.
    g_pServer->SetPosition(monster.m_hObject, target);
    monster.m_vStrikeTarget = {};
    return false;
}

/// It has reached the last point of its path.
bool EndPath(AIServerObject& monster, bool& arrived) {
    monster.m_bPathFinished = true;
    // Must come before any new way is chosen, as it would wipe out the path that FollowPath makes
    // below. It also resets the index, so FollowPath doesn't refuse because of a wall link just
    // passed.
    monster.StopMoving();
    if (monster.m_bReturnHome) Despawn(monster);
    if (monster.m_eMoveAnim == kAnimPatrol) return WalkToNextPatrolPoint(monster);
    if (monster.m_eBehaviorState == kAIStateRandomNode) {
        if (!monster.StopSpinSkill()) WalkToNextNode(monster);
    } else if (monster.StepStartMove()) {
        // The new path is to be walked from here; if `arrived` stayed true, MoveStep would use the
        // end point of the old one as its place.
        arrived = false;
    }
    return true;
}

}  // namespace

// The four lists always change together, since one index is used for all of them. The index itself
// stays; ClearPath resets that too.
void DropPath(AIServerObject& monster) {
    monster.m_vecPathPoints.clear();
    monster.m_vecPathFlags.clear();
    monster.m_vecPathNormals.clear();
    monster.m_vecPathPolys.clear();
}

void AddPathPoint(AIServerObject& monster, const LTVector& point, std::uint32_t flag, const LTVector& normal, int key) {
    // Two points at the same place become one, as a leg between them would have no length. A key
    // of -1 gives way to a real one: -1 and then 7 leaves one point with 7, while 7 and then 9
    // keeps 7.
    if (!monster.m_vecPathPoints.empty() && monster.m_vecPathPoints.back() == point) {
        if (key == -1 || monster.m_vecPathPolys.back() != -1) return;
        monster.m_vecPathFlags.back() = flag;
        monster.m_vecPathNormals.back() = normal;
        monster.m_vecPathPolys.back() = key;
        return;
    }
    monster.m_vecPathPoints.push_back(point);
    monster.m_vecPathFlags.push_back(flag);
    monster.m_vecPathNormals.push_back(normal);
    monster.m_vecPathPolys.push_back(key);
}

void StartOnPath(AIServerObject& monster, const LTVector& target) {
    monster.m_vPathTarget = target;
    *monster.m_pTimer[kPathRetryTimer] = {};
    monster.m_bPathRetryPending = false;
    monster.m_bMoving = true;
    monster.m_bWallJumping = false;
    // Between 1000 and 2999 ms for a Rand() that isn't negative, so monsters that set off together
    // don't all run out together.
    monster.m_pTimer[kPathTimer]->Start(static_cast<std::uint32_t>(1000 + Rand() % 2000));
}

void PlanPathRetry(AIServerObject& monster) {
    // While a retry is pending, further failures don't restart its timer and so can't put it off.
    if (monster.m_bPathRetryPending || !monster.m_bAnnouncePhysicsFlag) return;
    monster.m_bPathRetryPending = true;
    monster.m_pTimer[kPathRetryTimer]->Start(static_cast<std::uint32_t>(monster.m_nPathRetryDelay));
}

/// On the ground below those that hover.
static LTVector GetPathStart(AIServerObject& monster) {
    LTVector start = monster.GetPosition();
    // Lowers the start by what the hover height exceeds the scaled body height: 300 over 100 gives
    // 200. A smaller hover height gives 0, so the start is never raised.
    start.y -= std::max(monster.m_fHoverHeight - monster.m_fScale * kMonsterHeight, 0.0f);
    return start;
}

bool EndOffMesh(AIServerObject& monster) {
    AIServerObjectManager* const manager = monster.m_pOwnerManager;
    if (!manager || monster.m_bBossHP || manager->m_nOffMeshKillCount >= kMostOffMeshKills) return false;
    // Taken before the kill, to tell afterwards whether this is still the same monster; m_bAlive
    // is read only if it is.
    const SameLife sameLife(monster);
    monster.Kill(kKilledByLevel, &monster, kDamageExplosion, GetWeaponIdInHand(monster));
    if (sameLife && monster.m_bAlive) return false;  // it is protected, and tries again later
    // Only kills that took effect use up the limit.
    ++manager->m_nOffMeshKillCount;
    return true;
}

// Replaces the current path even when the search fails, so a false can leave the monster without
// one. `reachesTarget` is written only when a path was found; callers should set it beforehand.
bool AIServerObject::FollowPath(const LTVector& target, bool* reachesTarget) {
    if (!g_pNavMeshManager || !m_hObject || !m_bMobile) return false;
    if (m_nPathPointIndex > 0 && !IsPathPointUsable(m_nPathPointIndex - 1)) return false;  // it is in a jump

    m_bGroundFixed = false;
    const LTVector start = GetPathStart(*this);
    m_vLegStart = start;
    m_vLegTarget = target;
    const auto mesh = static_cast<unsigned>(m_nSearchFlag);
    // The search reads the old index, flags and keys, so DropPath has to wait until after it.
    const bool found =
        g_pNavMeshManager->FindStraightPath(start, target, mesh, m_nPathPointIndex, m_vecPathFlags, m_vecPathPolys);
    DropPath(*this);
    if (found) {
        if (reachesTarget) *reachesTarget = g_pNavMeshManager->GetSearchFlagA(mesh);
        m_bPathFinished = false;
        m_nPathPointIndex = 0;  // a path in the making isn't walked
        const bool hasPath = TakePath(*this, *g_pNavMeshManager);
        // Point 0 is the start, so walking begins towards point 1. A path of a single point has no
        // current point.
        m_nPathPointIndex = 1;
        if (!hasPath) return false;
        StartOnPath(*this, target);
    } else {
        m_nPathPointIndex = 1;
        // After the kill the monster isn't touched any more, and no retry is planned.
        if (g_pNavMeshManager->IsPointBlocked(start, mesh) && EndOffMesh(*this)) return false;
        PlanPathRetry(*this);
    }
    m_nLegPointCount = GetPathPointCount();
    const bool isOddLength = m_nLegPointCount < 4 || m_nLegPointCount > 20;
    // More than 100 of height counts only with fewer than 4 or more than 20 points; more than 1000
    // always counts. A target 150 higher sets it with 3 points, but not with 10. A failed search
    // has 0 points and so counts as odd.
    m_bGroundFixed = (std::abs(GetPosition().y - target.y) > 100 && isOddLength) || std::abs(start.y - target.y) > 1000;
    return found;
}

void AIServerObject::ClearPath() {
    DropPath(*this);
    m_nPathPointIndex = m_nLastSentPathIndex = 0;
}

// The pointer leads into the path list and is void once the path changes, which is why the walkers
// copy the point. An index past the end gives null.
const LTVector* AIServerObject::GetCurrentPathPoint() const {
    const auto index = static_cast<std::size_t>(m_nPathPointIndex);
    return index < m_vecPathPoints.size() ? &m_vecPathPoints[index] : nullptr;
}

bool AIServerObject::IsPathPointUsable(int index) const {
    const auto place = static_cast<std::size_t>(index);
    // An index outside the path counts as usable, so a missing path never holds FollowPath back.
    return place >= m_vecPathFlags.size() || m_vecPathFlags[place] != kWallLink;
}

bool AIServerObject::HasLeftMesh() const {
    // At index 0 this wraps round to the largest value, and the range check below turns that into
    // false.
    const auto previous = static_cast<std::size_t>(m_nPathPointIndex) - 1;
    return previous < m_vecPathFlags.size() && (m_vecPathFlags[previous] & kOffMesh);
}

bool AIServerObject::StepAlongPath(bool& arrived, LTVector& arrivedAt) {
    // Stores the new answer and keeps the old one, so that a change of range can be noticed
    // further down.
    const bool wasInHoldRange = std::exchange(m_bInHoldRange, IsTargetInAttackRange());
    if (m_bInHoldRange && m_eMoveAnim != kAnimHome) {
        StopMoving();
        m_pPathUtil->ResetAvoidSide();
        // m_bCanMove arms StartWalkRamp for the next time it sets off.
        m_bInAttackRange = m_bCanMove = true;
        return false;
    }
    if (m_Target.m_hObject) {
        // Scaled by the same factor as the velocity in SetVelocityToward.
        const float range = RuleHook_GetRacingFactor63() * m_fAttackRange;
        m_bInAttackRange = IsWithinDistance(m_hObject, m_Target.m_hObject, range);
        if (!m_bInAttackRange && !m_bMobile)
            m_bTargetNear = IsWithinDistance(m_hObject, m_Target.m_hObject, range * range);
    }

    if (!GetCurrentPathPoint()) {
        const Then then = ChooseNextWay(*this);
        if (then != Then::LookAround) return then == Then::Walk;
        if (m_bMoveWhileAttacking && m_bInHoldRange != wasInHoldRange && StepStartMove()) return true;
        return GoToStrikeTarget(*this);
    }

    const LTVector point = *GetCurrentPathPoint(), position = GetPosition();
    const LTVector way = WayOverGround(position, point);
    const float speed = GetMoveSpeed();
    const LTVector next = GetStepFrom(position, Normalized(way) * speed);
    // Measured over ground only. With a step of 40 and 60 to go it walks on; with a step of 60 and
    // 40 to go it has arrived, and the 20 left over are dropped.
    if (HorizontalDistanceSqr(next, position) < HorizontalDistanceSqr(point, position)) return true;
    arrived = true;
    arrivedAt = point;
    if (++m_nPathPointIndex >= GetPathPointCount()) return EndPath(*this, arrived);
    // Already turned to the next point, while `arrivedAt` still holds the one just reached.
    SetVelocityToward(*GetCurrentPathPoint(), speed);
    return true;
}

// Like MoveStep, but without the ramp and without tries to get past an obstacle: a detour is only
// noted here, and the next call heads for it.
void AIServerObject::WalkFloor() {
    LTVector goal = m_vDetourPoint;
    if (!m_bDetourPending) {
        bool arrived = false;
        LTVector arrivedAt;
        if (!StepAlongPath(arrived, arrivedAt) || !GetCurrentPathPoint()) return;
        goal = *GetCurrentPathPoint();
    }
    // A leg that starts on a wall link can't be walked on the floor, so the path is given up.
    if (m_nPathPointIndex > 0 && !IsPathPointUsable(m_nPathPointIndex - 1)) return ClearPath();

    SetVelocityToward(goal, GetMoveSpeed());
    auto move = AIObjectPathUtil::Move::Go;
    const LTVector place = m_pPathUtil->GetMovePosition(*this, FindGroundPoint(GetNextStepPosition(), false),
                                                        GetPosition(), move, false, m_bSkillLock || HasLeftMesh());
    m_bDetourPending = move == AIObjectPathUtil::Move::Detour;
    if (m_bDetourPending) {
        m_vDetourPoint = place;
        return;
    }
    // `place` may differ from the step asked for, so the heading is set anew, and before the move,
    // while there is still a way to measure.
    SetVelocityToward(place, GetMoveSpeed());
    g_pServer->SetPosition(m_hObject, place);
    if (m_pOwnerManager) m_pOwnerManager->UpdateGridCell(this);
}

// Leaves the monster's own path alone, but uses the manager's result fields like FollowPath does.
AIServerObject::PathQuery AIServerObject::QueryPathTo(const LTVector& target) {
    const auto mesh = static_cast<unsigned>(m_nSearchFlag);
    NavMeshManager* const meshes = g_pNavMeshManager;
    if (!meshes || !meshes->FindStraightPath(GetPathStart(*this), target, mesh, 1, {}, {})) return {};
    PathQuery query{.found = !meshes->resultPoints.empty(),
                    .reachesTarget = meshes->GetSearchFlagA(mesh),
                    .metClosedGroup = meshes->GetSearchFlagB(mesh)};
    // Adds up the legs: 50 and 60 make 110. A single point gives no leg and adds nothing.
    for (std::size_t i = 1; i < meshes->resultPoints.size(); ++i)
        query.length += VectorDistance(meshes->resultPoints[i - 1], meshes->resultPoints[i]);
    return query;
}
