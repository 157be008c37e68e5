/*
 * Assembles behaviour trees from ready branches. The constructor hands the root to the controller,
 * and each method then appends one branch to it, so the order of the calls is the order in which
 * the branches run. The builder can die as soon as the tree is built, which is why the leaves
 * capture the controller and never the builder itself.
 */
#include "modes/defence/monsters/common/tree.h"

#include "ai/scripted/tree_leaves.h"
#include "modes/defence/controller.h"
#include "modes/defence/tree_leaves.h"

MonsterTree::MonsterTree(AI2ObjectController& controller) : m_Controller(controller) {
    auto root = std::make_unique<ParallelNode>();
    // A plain pointer, since the controller owns the root from the next line on.
    m_pRoot = root.get();
    controller.m_pTree = std::move(root);
}

PriorityNode& MonsterTree::While(std::initializer_list<Test> tests) {
    auto& branch = m_pRoot->Add<PriorityNode>();
    // Each test is turned round: its leaf succeeds when the answer is the wrong one, and success
    // ends a priority node. OnGround wants IsBusy to be false, so during a jump its leaf succeeds
    // and nothing behind it runs.
    for (const Test& test : tests) branch.Add<BoolCondition>(test.test, !test.answer);
    return branch;
}

MonsterTree::Test MonsterTree::OnGround() const {
    return {[&controller = m_Controller] { return controller.IsBusy(); }, false};
}
MonsterTree::Test MonsterTree::InJump() const {
    return {[&controller = m_Controller] { return controller.IsBusy(); }, true};
}
MonsterTree::Test MonsterTree::HasAttackTarget(bool answer) const {
    return {[&controller = m_Controller] { return controller.HasAttackTarget(); }, answer};
}

void MonsterTree::Search() { m_pRoot->Add<AI2SearchToTarget>(); }

void MonsterTree::StrikeBack() {
    m_pRoot->Add<PriorityNode>().Add<CallFunction>(
        [&controller = m_Controller] { controller.TakeOwnerPendingTarget(); });
}

void MonsterTree::Jump() { While({InJump()}).Add<SequentialNode>().Add<MoveJumpPath>(); }

void MonsterTree::StopAtNewTarget() {
    AI2ObjectController& controller = m_Controller;
    While({OnGround(), {[&controller] { return controller.TargetChanged(); }}}).Add<CallFunction>([&controller] {
        controller.StopOwner();
    });
}

void MonsterTree::WalkPath() {
    While({OnGround(), HasAttackTarget(false)}).Add<SequentialNode>().Add<MoveTowardPath>(kWayPointReach);
}

void MonsterTree::Fight(double first, double second) {
    AddFight<AI2MoveTowardTarget>(While({OnGround(), HasAttackTarget()}), first, second);
}

// Walking is the last resort: an aggressor that could be taken, or a target fit for attack, ends
// the branch before it.
void MonsterTree::HuntOnTheWay(std::initializer_list<Test> tests) {
    AI2ObjectController& controller = m_Controller;
    PriorityNode& walk = While(tests);
    walk.Add<BoolCondition>([&controller] { return controller.TakeAggressorTarget(); });
    walk.Add<AI2SearchToTarget>();
    walk.Add<BoolCondition>([&controller] { return controller.HasAttackTarget(); });
    walk.Add<SequentialNode>().Add<MoveTowardPath>(kWayPointReach);
}

void MonsterTree::AddAttacks(SequentialNode& fight, double first, double second, bool mayWait) const {
    AI2ObjectController& controller = m_Controller;
    auto& attacks = fight.Add<ProbabilityNode>();
    // The weights are relative chances; Fight(50) leaves the second attack at 0. `start` is copied
    // into the leaf, because the list of pairs is gone after the loop.
    for (const auto& [start, weight] :
         {std::pair(&AI2ObjectController::StartFirstAttack, first), {&AI2ObjectController::StartSecondAttack, second}})
        attacks.AddChild(std::make_unique<CallFunction>([&controller, start = start] { (controller.*start)(); }),
                         weight);
    // This choice starts nothing, it only checks whether an attack is still going on.
    if (mayWait) attacks.Add<BoolCondition>([&controller] { return controller.IsAttacking(); }, false);
}
