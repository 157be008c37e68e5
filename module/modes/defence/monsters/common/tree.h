// The behaviour trees of the defence maps' monsters: most are made of the same branches.
//
//     void SparkMoleController::BuildBehaviorTree() {
//         MonsterTree tree(*this);
//         tree.Search();
//         tree.StrikeBack();
//         tree.Jump();
//         tree.StopAtNewTarget();
//         tree.WalkPath();
//         tree.Fight(50, 50);
//     }
#pragma once

#include "ai/scripted/behavior_tree.h"

#include <functional>
#include <initializer_list>

class AI2ObjectController;

class MonsterTree {
public:
    struct Test {
        std::function<bool()> test;
        bool answer = true;
    };

    explicit MonsterTree(AI2ObjectController& controller);  ///< which gets the tree

    // Branches. They run one after the other in each update.

    void Search();                                ///< offers what is in range as a target
    void StrikeBack();                            ///< takes whom ResolveTarget has named
    void Jump();                                  ///< while it jumps, nothing but that
    void StopAtNewTarget();                       ///< not during a jump, as the next two
    void WalkPath();                              ///< while HasAttackTarget is false
    void Fight(double first, double second = 0);  ///< while it is true; weights of its attacks

    /// In place of Search and WalkPath: follows the path while nobody has hurt it, and stops for a target on its way.
    void HuntOnTheWay(std::initializer_list<Test> tests);

    /// For all else: a branch of its own that runs while each test gives its answer. Its leaves come behind them, and
    /// the first one that succeeds ends it.
    PriorityNode& While(std::initializer_list<Test> tests);
    void RestUnless(const Test& test) { m_pRoot = &While({test}); }  ///< holds for all branches that come after it

    Test OnGround() const;  ///< no jump is planned or under way
    Test InJump() const;
    Test HasAttackTarget(bool answer = true) const;

    /// Goes to the target and attacks it. `Approach` is AI2MoveTowardTarget or AI2MoveTowardTargetRange.
    template <class Approach>
    void AddFight(BehaviorTreeFunctionNode& branch, double first, double second, bool mayWait = false) const {
        auto& fight = branch.Add<SequentialNode>();
        fight.Add<Approach>();
        AddAttacks(fight, first, second, mayWait);
    }

private:
    /// `mayWait`: now and then it lets an attack end before it chooses the next one.
    void AddAttacks(SequentialNode& fight, double first, double second, bool mayWait) const;

    AI2ObjectController& m_Controller;
    BehaviorTreeFunctionNode* m_pRoot;
};
