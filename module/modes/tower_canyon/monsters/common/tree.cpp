/*
 * Builds a controller's behaviour tree from ready-made branches under one parallel root. The
 * controller owns the nodes, while FightTree only holds pointers to them and may be a local of
 * BuildBehaviorTree.
 */
#include "modes/tower_canyon/monsters/common/tree.h"

#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"

FightTree::FightTree(AI3ObjectController& controller) : m_Controller(controller) {
    auto root = std::make_unique<ParallelNode>();
    // Taken before the move, which leaves `root` empty; While adds its branches through it.
    m_pRoot = root.get();
    controller.m_pTree = std::move(root);
}

PriorityNode& FightTree::While(std::initializer_list<Test> tests) {
    auto& branch = m_pRoot->Add<PriorityNode>();
    // The tests become the first children, in the given order, so they stand before any leaf added
    // later. An empty list puts no condition in front.
    for (const Test& test : tests) branch.Add<BoolCondition>(test, false);
    return branch;
}

void FightTree::Attack(std::initializer_list<Test> tests, std::initializer_list<int> attacks) {
    auto& choice = While(tests).Add<ProbabilityNode>();
    // Captures the controller and not `this`, because the leaves outlive the FightTree.
    for (const int attack : attacks)
        choice.Add<CallFunction>([&controller = m_Controller, attack] { controller.StartAttack(attack); });
}

void FightTree::HuntAsUsual() {
    Hunt<AI2MoveTowardTarget>();
    AttackInReach();
}

void FightTree::AttackInReach() {
    auto& choice = While({}).Add<ProbabilityNode>();
    for (const int attack : {0, 1})
        choice.Add<CallFunction>([&controller = m_Controller, attack] { controller.AttackIfInRange(attack); });
}

void FightTree::Jump() {
    While({[&controller = m_Controller] { return controller.IsBusy(); }}).Add<SequentialNode>().Add<MoveJumpPath>();
}

FightTree::Test FightTree::IsInRange() const {
    return [&controller = m_Controller] { return controller.IsTargetInCurrentAttackRange(); };
}
FightTree::Test FightTree::IsInRangeOf(int attack) const {
    return [&controller = m_Controller, attack] { return controller.IsTargetInAttackRange(attack); };
}
