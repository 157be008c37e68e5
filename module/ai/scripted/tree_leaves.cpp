/*
 * Supplies the steps from which a monster's behaviour tree is put together: waiting, calling a
 * function, walking and choosing a target. The leaves hold their own settings and clocks, while
 * the target lives in the controller, where the search leaves set it and MoveTowardTarget reads
 * it. Both walking leaves go through Approach. The two searches answer differently:
 * SearchCharacterTarget succeeds at once, with or without a target, while SearchNearestCharacter
 * stays Running whatever it finds.
 */
#include "ai/scripted/tree_leaves.h"

#include "ai/scripted/controller_ex.h"
#include "ai/scripted/server_object_ex.h"
#include "character/character_mgr.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <limits>
#include <utility>

BoolCondition::BoolCondition(std::function<bool()> test, bool expected)
    : m_Test(std::move(test)), m_bExpected(expected) {}

// The test is asked anew at each tick. A wrong answer gives Running and not Failure, so this leaf
// can wait without end but cannot fail.
BehaviorStatus BoolCondition::Tick(AIObjectControllerEx&) {
    return m_Test() == m_bExpected ? BehaviorStatus::Success : BehaviorStatus::Running;
}

CallFunction::CallFunction(std::function<void()> action) : m_Action(std::move(action)) {}

BehaviorStatus CallFunction::Tick(AIObjectControllerEx&) {
    m_Action();
    return BehaviorStatus::Success;
}

CoolDown::CoolDown(float seconds) : m_fDuration(seconds) {}

void CoolDown::Restart(AIObjectControllerEx&) { m_fElapsed = 0; }

// The duration must be exceeded, not just reached: with 1 s and frames of 0.25 s, the fourth tick
// stands at 1.0 and is still Running, and the fifth succeeds at 1.25.
BehaviorStatus CoolDown::Tick(AIObjectControllerEx& controller) {
    m_fElapsed += controller.GetFrameTime();
    return m_fElapsed > m_fDuration ? BehaviorStatus::Success : BehaviorStatus::Running;
}

namespace {

/// Goes there until it is as near as that.
BehaviorStatus Approach(AIObjectControllerEx& controller, const LTVector& point, float range) {
    // Both sides are squared, which spares a square root. The edge counts as reached: 5 away with
    // a range of 5 gives 25 <= 25.
    if (VectorDistanceSqr(controller.GetOwnerPosition(), point) <= range * range) {
        controller.StopOwner();
        return BehaviorStatus::Success;
    }
    controller.MoveToward(point, true);
    return BehaviorStatus::Running;
}

}  // namespace

MoveTowardPoint::MoveTowardPoint(const LTVector& point, float radius) : m_vPoint(point), m_fRadius(radius) {}

BehaviorStatus MoveTowardPoint::Tick(AIObjectControllerEx& controller) {
    return Approach(controller, m_vPoint, m_fRadius);
}

MoveTowardTarget::MoveTowardTarget(int attack) : m_nAttack(attack) {}

BehaviorStatus MoveTowardTarget::Tick(AIObjectControllerEx& controller) {
    CCharacter* const target = controller.GetTargetCharacter();
    // A target that no longer has a slot fails here, before its position is read. Position and
    // range are read again at each tick, so the walk follows a moving target.
    if (!target || !IsSlot(g_pCharacterMgr->GetSlotIndex(target))) return BehaviorStatus::Failure;
    return Approach(controller, target->GetPosition(),
                    m_nAttack < 0 ? controller.GetCurrentAttackRange() : controller.GetAttackRange(m_nAttack));
}

namespace {

/// The first one of the best, or null.
CCharacter* FindTarget(const AIObjectControllerEx& controller, int agroType) {
    CCharacter* best = nullptr;
    double bestValue = 0;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !character->IsAlive() || character->IsComputerPlayer()) continue;
        const double value = agroType == kAgroMostDamage
                                 ? controller.GetDamageBy(character->m_hObject)
                                 : VectorDistanceSqr(controller.GetOwnerPosition(), character->GetPosition());
        const bool isBetter = agroType == kAgroNear || agroType == 0                ? value < bestValue
                              : agroType == kAgroFar || agroType == kAgroMostDamage ? value > bestValue
                                                                                    : false;
        // The first candidate is taken without comparison, so the starting 0 never competes. Later
        // ones must be strictly better, and a tie keeps the earlier slot: squared distances of
        // 100, 25 and 25 give the second for kAgroNear. An agro type not named above stays with
        // the first candidate.
        if (best && !isBetter) continue;
        best = character;
        bestValue = value;
    }
    return best;
}

}  // namespace

// Chooses by the type that Tick remembered, not by the controller's present one. When nobody fits,
// an empty handle replaces the old target.
void SearchCharacterTarget::Restart(AIObjectControllerEx& controller) {
    const CCharacter* const target = FindTarget(controller, m_nAgroType);
    controller.SetTarget(target ? target->m_hObject : HOBJECT{}, 0);
}

BehaviorStatus SearchCharacterTarget::Tick(AIObjectControllerEx& controller) {
    if (const int agroType = controller.GetAgroType(); agroType != m_nAgroType) {
        // Stored before the search below, because Restart chooses by it.
        m_nAgroType = agroType;
        controller.ClearTarget();
    }
    if (!controller.HasTarget()) Restart(controller);
    return BehaviorStatus::Success;
}

SearchNearestCharacter::SearchNearestCharacter(bool retarget) : m_bRetarget(retarget) {}

void SearchNearestCharacter::Initialise(AIObjectControllerEx& controller) {
    const AIServerObjectEx& owner = *controller.GetOwner();
    // Drawn once and then kept, so monsters with the random flag can fall out of step with each
    // other.
    m_fInterval = owner.m_bRandomSearchInterval ? GetRandomFloat(0, owner.m_fSearchInterval) : owner.m_fSearchInterval;
    m_nNextSearch = g_pServer->Milliseconds() + ToMilliseconds(owner.m_fFirstSearchDelay);
}

BehaviorStatus SearchNearestCharacter::Tick(AIObjectControllerEx& controller) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // The signed difference survives the wrap of the clock: due at 4294967290 and now at 4, it is
    // 10, so the search is due. This holds for gaps below 2^31 ms, about 24 days.
    if (static_cast<std::int32_t>(now - m_nNextSearch) < 0) return BehaviorStatus::Running;
    // Counted from now, so a late tick is not made up for by several searches. It stands before
    // the target check, so a monster that keeps its target also waits a full interval.
    m_nNextSearch = now + ToMilliseconds(m_fInterval);
    if (controller.GetTargetCharacter() && !m_bRetarget) return BehaviorStatus::Running;

    const LTVector position = controller.GetOwnerPosition();
    HOBJECT nearest;
    float nearestDistance = 1e12f;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(position, controller.GetSearchRange(), kFindPlayers)) {
        if (!HasObjectKindFlags(kKindPlayer, object)) continue;
        CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(object);
        if (!character || !character->IsAlive() || !character->CanBeTargeted()) continue;
        const LTVector place = character->GetPosition();
        const float distance = VectorDistanceSqr(position, place);
        // Distance is compared first, so the area is asked about only for a character that would
        // win.
        if (distance >= nearestDistance || !controller.IsInSearchArea(place)) continue;
        nearest = object;
        nearestDistance = distance;
    }
    // Finding nobody leaves the present target alone, unlike in SearchCharacterTarget.
    if (nearest) controller.SetTarget(nearest, kTargetFoundBySearch);
    return BehaviorStatus::Running;
}
