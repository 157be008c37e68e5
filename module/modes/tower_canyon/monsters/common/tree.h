// The behaviour trees of tower monsters: two branches that run in each update, one that goes for a target and one that
// fights.
//
//     void FireSpeediloController::BuildBehaviorTree() {
//         FightTree tree(*this);
//         tree.Hunt<AI2MoveTowardTarget>();
//         tree.Attack({tree.IsInRangeOf(0)}, {0});
//     }
#pragma once

#include "ai/scripted/target_finders.h"
#include "ai/scripted/tree_leaves.h"

#include <functional>
#include <initializer_list>

class AI3ObjectController;

class FightTree {
public:
    using Test = std::function<bool()>;

    explicit FightTree(AI3ObjectController& controller);  ///< which gets the tree

    /// A branch of its own that runs while all tests hold. Its leaves come behind them, and the first one that succeeds
    /// ends it.
    PriorityNode& While(std::initializer_list<Test> tests);

    /// Chooses a target and follows it. `Approach` is AI2MoveTowardTarget or MoveTowardTarget, with its arguments.
    template <class Approach, class... Arguments>
    void Hunt(std::initializer_list<Test> tests = {}, Arguments&&... arguments) {
        PriorityNode& branch = While(tests);
        branch.Add<AgroTargetFinder>();
        branch.Add<Approach>(std::forward<Arguments>(arguments)...);
    }

    /// One of the attacks, each as often as the others.
    void Attack(std::initializer_list<Test> tests, std::initializer_list<int> attacks);

    void AttackInReach();  ///< one or the other, as soon as that reaches its target
    void HuntAsUsual();    ///< follows its target, with one or the other attack as soon as that reaches it
    void Jump();           ///< while it jumps; the other branches go on

    Test IsInRange() const;              ///< of the weapon, which is free
    Test IsInRangeOf(int attack) const;  ///< the same for one attack

private:
    AI3ObjectController& m_Controller;
    ParallelNode* m_pRoot;
};
