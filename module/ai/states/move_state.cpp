/*
 * Drives the usual fighting monster: it looks for targets, walks to them and attacks. Each Update
 * chooses a skill and then takes one of two ways, depending on whether the main target still
 * exists on the server. Without it the monster wanders or follows a second target while it scans
 * for a main one; with it, it adapts its range, chases, attacks, drops a lost target and looks for
 * a better one. The path, scan, range and attack timers in the owner pace these steps, and
 * ChaseTarget serves both ways.
 */
#include "ai/states/move_state.h"

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/skills/skill.h"
#include "ai/states/state_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"

#include <algorithm>
#include <optional>

namespace {

constexpr float kShortestRange = 300;

// When a list is passed, it receives what stood in the line of the shot; AdjustRange uses it to
// tell why the target wasn't hit.
bool CanHit(AIServerObject& monster, HOBJECT target, std::vector<AIHitRecord>* hits = nullptr) {
    return monster.CanHitTarget(target, {.longReach = monster.m_bUseFarRange}, hits);
}

}  // namespace

AIDefaultMove::AIDefaultMove(AIServerObjectBase* owner, AIObjectController* controller)
    : AIState(true, kAIStateMove, owner, controller) {}

void AIDefaultMove::Enter() { BeginActing(*m_pOwner); }

void AIDefaultMove::Update() {
    ChooseSkill();
    // A monster that can't attack while moving does nothing here until its attack timer is done,
    // so it neither walks nor scans in the middle of a blow.
    if (MayActNow(*m_pOwner) && (m_pOwner->m_bMoveWhileAttacking || IsDone(m_pOwner->m_pTimer[kAttackTimer]))) {
        if (g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject))
            UpdateWithTarget();
        else
            UpdateWithoutTarget();
    }
    RestartThinking(*m_pOwner);
}

// --- Without a target

void AIDefaultMove::UpdateWithoutTarget() {
    AIServerObject& owner = *m_pOwner;
    const CCharacter* const second = FindFighter(owner.m_SecondTarget.m_hObject);
    // Cleared first, so that the branch below can pick a successor in the same Update.
    if (second && !second->m_bAlive) owner.m_SecondTarget.Clear();
    if (owner.m_eMoveState == kMoveStateWanders) {
        WalkWanderPoints();
    } else if (!g_pServer->ObjectOf(owner.m_SecondTarget.m_hObject) && owner.m_eTargetingType != kTargetingNobody) {
        if (const CCharacter* const pick = PickTargetByRule())
            owner.m_SecondTarget.Set(kAITargetCharacter, pick->m_hObject);
    } else if (IsDone(owner.m_pTimer[kPathTimer]) && ChaseTarget(owner.m_SecondTarget)) {
        SearchStructureTarget();
    }
    if (g_pServer->ObjectOf(owner.m_Target.m_hObject) || !IsDone(owner.m_pTimer[kScanTimer])) return;
    if (const CCharacter* const candidate = SelectMoveTarget()) {
        // A far-range monster that isn't in attack range yet takes a candidate only if it could
        // hit him from here. In the other cases he is taken without that test.
        const bool needsAim = !owner.m_bInAttackRange && owner.m_bUseFarRange;
        if (!needsAim || CanHit(owner, candidate->m_hObject)) owner.SetTarget(kAITargetCharacter, candidate->m_hObject);
    }
    RestartOwnTimer(owner.m_pTimer[kScanTimer], owner.m_nScanInterval);
}

void AIDefaultMove::WalkWanderPoints() {
    AIServerObject& owner = *m_pOwner;
    // The next point is due only when the present stretch has ended.
    if (owner.m_bMoving) return;
    const int count = static_cast<int>(owner.m_vecWanderPoints.size());
    // With three points the index runs 0, 1, 2 and then stands at 3, out of range. A loop starts
    // again at 0 in the same call; otherwise the monster stops wandering and turns to its
    // attackers. An empty list ends the call in both cases and so is never indexed.
    if (owner.m_nWanderIndex < 0 || owner.m_nWanderIndex >= count) {
        owner.m_nWanderIndex = 0;
        if (!owner.m_bWanderLoop) owner.m_eMoveState = kMoveStateHuntsAttackers;
        if (!owner.m_bWanderLoop || count == 0) return;
    }
    const int number = owner.m_vecWanderPoints[static_cast<std::size_t>(owner.m_nWanderIndex)];
    const AIMapPointInfo* const point = g_pAIMapPointManager ? g_pAIMapPointManager->Find(number) : nullptr;
    if (!point) return;
    if (owner.FollowPath(point->m_vPosition)) owner.m_bMoving = true;
    // The index also moves on when FollowPath refuses, so a point that can't be reached is passed
    // over.
    ++owner.m_nWanderIndex;
}

/// Of the living; the first one of several that are as good.
CCharacter* AIDefaultMove::PickTargetByRule() const {
    const AIServerObject& owner = *m_pOwner;
    // The valid rules lie from kPickNearest up to, but not including, kPickNobody, so the order of
    // that enumeration matters.
    if (owner.m_eTargetPickRule < kPickNearest || owner.m_eTargetPickRule >= kPickNobody) return nullptr;
    LTVector position;
    g_pServer->GetPosition(owner.m_hObject, position);
    CCharacter* best = nullptr;
    float bestRank = 0;
    const auto consider = [&](CCharacter* candidate) {
        // The map of monsters may hold the owner too, which must not pick itself.
        if (!candidate || candidate == &owner || !candidate->IsAlive()) return;
        float rank = static_cast<float>(candidate->m_nHealth);
        if (owner.m_eTargetPickRule == kPickNearest || owner.m_eTargetPickRule == kPickFarthest) {
            LTVector place;
            g_pServer->GetPosition(candidate->m_hObject, place);
            rank = VectorDistanceSqr(position, place);
        }
        // The highest rank wins, so the rules that want the smallest value turn the sign. For the
        // nearest, squared distances of 400 and 900 become -400 and -900, and the first wins.
        if (owner.m_eTargetPickRule == kPickNearest || owner.m_eTargetPickRule == kPickWeakest) rank = -rank;
        if (best && rank <= bestRank) return;
        best = candidate;
        bestRank = rank;
    };
    // The move state decides who is considered: the fighters in the player list, or the monsters
    // of the manager. In another state the result is null.
    if (owner.m_eMoveState == kMoveStateHuntsAttackers)
        for (const PlayerInformation& entry : owner.m_listPlayerInfo) consider(FindFighter(entry.hCharacter));
    if (owner.m_eMoveState == kMoveStateHuntsMonsters && g_pAIServerObjectManager)
        for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects) consider(monster);
    return best;
}

// --- With a target

void AIDefaultMove::UpdateWithTarget() {
    AIServerObject& owner = *m_pOwner;
    AdjustRange();
    // A new way is sought only outside the hold range, and then when the path timer allows it or
    // no path points are left.
    if (!owner.m_bInHoldRange && (IsDone(owner.m_pTimer[kPathTimer]) || owner.GetPathPointCount() == 0))
        ChaseTarget(owner.m_Target);
    if (owner.m_bInAttackRange && owner.m_bCanAttack) {
        // During a skill MayAttackNow decides. Without one, the big bear must have its weapons
        // idle, and others must not be in wall navigation.
        const bool isFree = owner.m_eMoveAnim == kAnimBigBear ? owner.AreWeaponsIdle() : !owner.IsWallNavi();
        if (owner.m_pCurrentSkill ? MayAttackNow(owner) : isFree) Attack(owner.m_Target.m_hObject);
    }
    // The loss check comes before the rescan, so that a target lost now can be replaced in the
    // same Update if the scan timer is done.
    CheckTargetLoss();
    RescanTarget();
}

/// Who stands behind something shoots from a shorter distance the next time.
void AIDefaultMove::AdjustRange() {
    AIServerObject& owner = *m_pOwner;
    const float factor = RuleHook_GetRacingFactor63();  // scale of distances
    // A short attack range isn't adapted: with a factor of 1 this holds for 300 and less.
    if (factor * kShortestRange >= owner.m_fAttackRange || !IsDone(owner.m_pTimer[kRangeTimer])) return;
    constexpr int kCheckInterval = 1000;
    RestartOwnTimer(owner.m_pTimer[kRangeTimer], kCheckInterval);
    // One list serves all monsters, so it must be emptied before each use.
    static std::vector<AIHitRecord> hits;  // keeps its memory
    hits.clear();
    const HOBJECT target = owner.m_Target.m_hObject;
    if (CanHit(owner, target, &hits)) {
        // A clear line brings the full range back at once: the attack range for a far-range
        // monster that stands to shoot, the chase range for others.
        owner.m_fCurrentRange =
            owner.m_bUseFarRange && !owner.m_bMoveWhileAttacking ? owner.m_fAttackRange : owner.m_fChaseRange;
    } else if (std::ranges::any_of(hits, [=](const AIHitRecord& hit) { return hit.hObject != target; })) {
        // Each blocked check takes off 30 percent of the attack range. With a factor of 1 and both
        // ranges at 1000, the current range goes to 700, 400 and then 300, where the lower bound
        // holds it. If the test met nothing but the target, or nothing at all, the range stays.
        owner.m_fCurrentRange = std::max(owner.m_fCurrentRange - factor * owner.m_fAttackRange * 0.3f, kShortestRange);
    }
}

void AIDefaultMove::Attack(HOBJECT target) {
    AIServerObject& owner = *m_pOwner;
    const int moveAnimation = owner.m_eMoveAnim;
    if (!target || owner.m_bReportKill || !owner.m_bCanEngage) return;
    if (moveAnimation == kAnimPatrol || moveAnimation == kAnimHome || moveAnimation == kAnimBossWithPartner) return;
    if (!IsDone(owner.m_pTimer[kAttackTimer])) return;

    LTVector from, to;
    g_pServer->GetPosition(owner.m_hObject, from);
    g_pServer->GetPosition(target, to);
    LTVector direction = to - from;
    // This kind aims level. The height is dropped before normalizing, so the direction still has
    // full length.
    if (owner.GetAIKind() == kKeepsItsTargetKind) direction.y = 0;
    Normalize(direction);
    const int animation = PlayAttack(owner, owner.m_bMoving ? kMovingAttacks : kStandingAttacks);
    owner.m_vFacing = direction;
    owner.BroadcastAnimation(animation, direction);
    EndAttack(owner, owner.m_Target.m_eType, target, g_pServer->TimeFactor(owner.m_hObject));
    // A far-range monster outside its hold range keeps walking after the shot, so that it comes
    // nearer between attacks.
    if (!owner.m_bMoveWhileAttacking && (!owner.m_bUseFarRange || owner.m_bInHoldRange)) owner.StopMoving();
}

void AIDefaultMove::RescanTarget() {
    AIServerObject& owner = *m_pOwner;
    if (!IsDone(owner.m_pTimer[kScanTimer])) return;
    CCharacter* const candidate = SelectMoveTarget();
    if (candidate && IsWorthChasing(*candidate)) {
        const Skill* const skill = owner.m_pCurrentSkill;
        // During a skill only the spin attack holds on to the target; without a skill an existing
        // target is enough. This counts for one monster kind only, the others switch to the
        // candidate.
        const bool keepsTarget = skill ? skill->m_nType == kSkillAssassinSpinAttack : bool{owner.m_Target.m_hObject};
        if (owner.GetAIKind() != kKeepsItsTargetKind || !keepsTarget)
            owner.SetTarget(kAITargetCharacter, candidate->m_hObject);
    } else if (!SearchStructureTarget() && candidate) {
        // Reached when there is a candidate who isn't worth the way and no structure to take
        // instead. Without a candidate the old target stays, since SelectMoveTarget also gives
        // null for a monster that is fighting another AI character.
        owner.SetTarget(kAITargetNone, {});
    }
    RestartOwnTimer(owner.m_pTimer[kScanTimer], owner.m_nScanInterval);
}

/// Not when closed doors or walls stand on a long way to him.
bool AIDefaultMove::IsWorthChasing(CCharacter& candidate) const {
    constexpr float kLongWay = 1500;
    const std::optional<LTVector> goal = GetApproachPoint(m_pOwner->m_hObject, candidate.m_hObject, false);
    const AIServerObject::PathQuery path = goal ? m_pOwner->QueryPathTo(*goal) : AIServerObject::PathQuery{};
    // A missing path doesn't speak against him. A found path must reach him, and past a closed
    // group it must be shorter than 1500: 1400 is accepted, 1600 isn't. With no closed group on it
    // the length doesn't matter.
    return !path.found || (path.reachesTarget && (!path.metClosedGroup || path.length < kLongWay));
}

// Works on the record it is given, which may be the main or the second target. True means that the
// monster has been sent on its way.
bool AIDefaultMove::ChaseTarget(AITargetRecord& target) {
    AIServerObject& owner = *m_pOwner;
    const std::optional<LTVector> place =
        GetApproachPoint(owner.m_hObject, target.m_hObject, IsObjectTargetType(target.m_eType));
    if (!place) return false;
    LTVector goal = *place;
    if (!ChooseApproach(owner, target, goal)) return false;

    if (owner.IsWallNavi() || !owner.m_bMobile || !owner.m_bCanEngage) return false;
    const int moveAnimation = owner.m_eMoveAnim;
    if (moveAnimation == kAnimPatrol || moveAnimation == kAnimHome || moveAnimation == kAnimBossWithPartner)
        return false;
    if (owner.IsWallNavi(true)) {
        LTVector position;
        g_pServer->GetPosition(owner.m_hObject, position);
        // Close to the goal the wall navigation finds a new place by itself, and the result is
        // false because no chase began. Farther away, a monster that takes its targets from its
        // leader walks to the leader instead of the goal.
        if (VectorDistance(position, goal) < static_cast<float>(owner.m_nRepositionRange)) {
            owner.WallNaviReposition();
            return false;
        }
        const AIServerObject* const leader =
            owner.m_eTargetingType == kTargetingOfLeader ? owner.GetLinkedAIObject() : nullptr;
        if (leader && g_pServer->GetPosition(leader->m_hObject, position)) return owner.FollowPath(position);
    }
    if (target.m_eType == kAITargetCharacter) {
        const CCharacter* const character = FindFighter(target.m_hObject);
        // The assignment is intended: it halts the monster and gives false as the result.
        if (character && character->m_bIgnoredByAI) return owner.m_bMoving = false;
    }
    // If the chase can't start, the right side lowers the moving flag and yields false.
    return StartChase(owner, goal) || (owner.m_bMoving = false);
}
