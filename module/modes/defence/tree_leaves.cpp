/*
 * Moves monsters about the defence maps, one behaviour tree tick at a time. One leaf looks for
 * targets and offers them to the controller; others walk to the target it holds, follow way points
 * or see a jump through. The leaves keep no progress of their own: target, path node and jump
 * belong to the controller, and the flag for a blocked path to its owner. Walking goes through one
 * helper, so a side step under fire affects targets and way points alike.
 */
#include "modes/defence/tree_leaves.h"

#include "ai/level/way_point.h"
#include "ai/path_tools.h"
#include "ai/scripted/server_object_ex.h"
#include "modes/defence/controller.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/defense_core.h"
#include "modes/defence/side_step.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <utility>

std::unique_ptr<BehaviorTreeNode> MakeAI2MoveTowardTarget() { return std::make_unique<AI2MoveTowardTarget>(); }

namespace {

/// What the monsters of these maps go for; 0 for anything else.
int GetTargetKind(HOBJECT object) {
    // If the handle no longer leads to an object, every cast below gives null and the result is 0.
    BaseClass* const found = g_pServer->ObjectOf(object);
    if (HasObjectKindFlags(kKindPlayer, object)) {
        auto* const player = dynamic_cast<CCharacter*>(found);
        return player && player->IsAlive() && player->CanBeTargeted() ? kKindPlayer : 0;
    }
    if (dynamic_cast<const DefenseCore*>(found)) return kKindCore;
    const auto* const weapon = dynamic_cast<const CAI2DefenceWeapon*>(found);
    return weapon && IsOneOf(weapon->m_nKind, kDefenceSentryGun, kDefencePlasmaShocker) ? kKindPlacedWeapon : 0;
}

/// Or aside, for a while under fire.
void WalkToward(AIObjectControllerEx& controller, const LTVector& goal) {
    // A controller of another class has no side step and goes straight to the goal.
    auto* const defender = dynamic_cast<AI2ObjectController*>(&controller);
    const CAI2_AISystem_SideStep* const step = defender ? defender->GetSideStep() : nullptr;
    controller.MoveToward(step ? step->Shift(controller.GetOwnerPosition(), goal) : goal, true);
}

}  // namespace

BehaviorStatus AI2SearchToTarget::Tick(AIObjectControllerEx& controller) {
    const std::vector<HOBJECT> found = g_pServer->ObjectsInSphere(
        controller.GetOwnerPosition(), controller.GetSearchRange(), kFindPlayers | kFindCores | kFindPlacedWeapons);
    // The target is dropped only when the sphere is empty. Objects of kind 0 are passed over and
    // leave it as it is.
    if (found.empty()) controller.SetTarget({}, 0);
    for (const HOBJECT object : found)
        if (const int kind = GetTargetKind(object)) controller.SetTarget(object, kind);
    return BehaviorStatus::Running;
}

bool AI2MoveTowardTarget::IsNearEnough(AIObjectControllerEx& controller) const {
    return controller.IsTargetWithin(controller.GetCurrentAttackRange());
}

BehaviorStatus AI2MoveTowardTarget::Tick(AIObjectControllerEx& controller) {
    if (!controller.HasTarget()) return BehaviorStatus::Failure;
    if (IsNearEnough(controller)) {
        controller.StopOwner();
        return BehaviorStatus::Success;
    }
    WalkToward(controller, controller.GetTargetPosition());
    return BehaviorStatus::Running;
}

bool AI2MoveTowardTargetRange::IsNearEnough(AIObjectControllerEx& controller) const {
    // Raises the start of the line above the owner's position, so that it doesn't run from the
    // ground.
    constexpr LTVector kEyes{0, 77, 0};
    if (!AI2MoveTowardTarget::IsNearEnough(controller)) return false;
    const HOBJECT owner = controller.GetOwner()->m_hObject, target = controller.GetTargetHandle();
    // The owner is filtered out, or the line could end at his own body. The range is tested before
    // this because it needs no cast.
    const auto hit =
        g_pServer->CastSegment(controller.GetOwnerPosition() + kEyes, controller.GetTargetPosition(),
                               kCastObjects | kCastIgnoreNonSolid, [=](HOBJECT object) { return object != owner; });
    // The target is itself an object that the line can hit, so hitting it counts as a clear view.
    return !hit || hit->object == target;
}

BehaviorStatus MoveTowardPath::Tick(AIObjectControllerEx& controller) {
    // A reference to the owner's flag, because this method also clears it.
    bool& isStuck = controller.GetOwner()->m_bNodePathFinished;
    // Reading clears the flag, so one lost target leads to one new start on the path. A blocked
    // way noted before that no longer matters and is cleared too.
    if (std::exchange(controller.m_bTargetLost, false)) {
        controller.ReanchorToNode();
        isStuck = false;
    }
    const AI2MapWayPoint* point = controller.GetPathNode();
    if (!point) {  // nobody has told it where to begin
        controller.ReanchorToNode();
        return BehaviorStatus::Running;
    }
    const LTVector position = controller.GetOwnerPosition();
    // Squares are compared to save the root: a reach of 300 means at most 90000.
    if (VectorDistanceSqr(position, point->GetPosition()) <= m_fDistance * m_fDistance) {
        controller.StopOwner();
        // The next node is chosen before success is reported, so the following tick already heads
        // for it.
        controller.AdvanceToNextNode();
        return BehaviorStatus::Success;
    }
    if (std::exchange(isStuck, false)) {  // the way leads no nearer
        controller.StopOwner();
        controller.ReanchorToNode();
        // Fetched again, since the old pointer still refers to the node before the new start.
        point = controller.GetPathNode();
    }
    WalkToward(controller, point->GetPosition());
    return BehaviorStatus::Running;
}

BehaviorStatus MoveJumpPath::Tick(AIObjectControllerEx& controller) {
    // In the tick that ends the jump, for the trees come here only during one.
    if (controller.IsBusy()) {
        controller.UpdateJump();
        if (controller.m_Jump.flightTime > 0) return BehaviorStatus::Running;
    }
    controller.StopOwner();
    // A jump can end away from the way points it started between, so the nearest node is looked up
    // from where the monster landed.
    controller.GetOwner()->FindNearestNode();
    controller.SetOwnerStateFlag(false);
    return BehaviorStatus::Success;
}
