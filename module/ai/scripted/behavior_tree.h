// Behaviour trees: composites own their children and decide which of them run; leaves test or do something.
#pragma once

#include "engine/types.h"

#include <functional>
#include <memory>
#include <vector>

class AIObjectControllerEx;

enum class BehaviorStatus { Success, Failure, Running };

class BehaviorTreeNode {
public:
    virtual ~BehaviorTreeNode();

    virtual void Restart(AIObjectControllerEx& controller) {}
    virtual void Initialise(AIObjectControllerEx& controller) {}  ///< the controller begins anew
    virtual BehaviorStatus Tick(AIObjectControllerEx& controller) = 0;
};

class BehaviorTreeFunctionNode : public BehaviorTreeNode {
public:
    BehaviorTreeFunctionNode();
    void Restart(AIObjectControllerEx& controller) override;
    void Initialise(AIObjectControllerEx& controller) override;
    virtual BehaviorTreeFunctionNode& AddChild(std::unique_ptr<BehaviorTreeNode> node);  ///< answers itself

    /// Makes the child here and answers it.
    template <class Node, class... Arguments>
    Node& Add(Arguments&&... arguments) {
        auto node = std::make_unique<Node>(std::forward<Arguments>(arguments)...);
        Node& child = *node;
        AddChild(std::move(node));
        return child;
    }

protected:
    std::vector<std::unique_ptr<BehaviorTreeNode>> m_Children;
};

/// Ticks all children, in the order of their adding.
class ParallelNode : public BehaviorTreeFunctionNode {
public:
    enum Policy { OnOne, OnAll };

    explicit ParallelNode(Policy failure = OnAll, Policy success = OnAll);
    void Restart(AIObjectControllerEx& controller) override;
    void Initialise(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;
    BehaviorTreeFunctionNode& AddChild(std::unique_ptr<BehaviorTreeNode> node) override;

private:
    BehaviorStatus Finish(AIObjectControllerEx& controller, BehaviorStatus status);

    Policy m_eFailure, m_eSuccess;
    std::vector<BehaviorStatus> m_Status;  ///< of each child
    bool m_bStarted = false;
};

/// Ticks its children up to the first one that succeeds, and is never done.
class PriorityNode : public BehaviorTreeFunctionNode {
public:
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;
};

/// Draws one child by weight.
class ProbabilityNode : public BehaviorTreeFunctionNode {
public:
    void Restart(AIObjectControllerEx& controller) override;
    void Initialise(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;
    BehaviorTreeFunctionNode& AddChild(std::unique_ptr<BehaviorTreeNode> node) override;  ///< with weight 1
    ProbabilityNode& AddChild(std::unique_ptr<BehaviorTreeNode> node, double weight);

private:
    std::vector<double> m_Weights;  ///< of each child
    double m_dTotalWeight = 0;
    int m_nRunning = -1;
};

/// One child after the other, each in a tick of its own. It ends in failure, also after the last one.
class SequentialNode : public BehaviorTreeFunctionNode {
public:
    void Restart(AIObjectControllerEx& controller) override;
    void Initialise(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    int m_nCurrent = -1;
};
