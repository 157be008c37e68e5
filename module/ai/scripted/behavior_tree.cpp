/*
 * Runs behaviour trees: a Tick enters at the root, each composite passes it to some of its
 * children and turns their answers into its own. Restart and Initialise go down to all children.
 * The parallel, probability and sequential nodes remember their progress between ticks, while
 * PriorityNode starts from its first child each time. Parallel and sequential nodes restart
 * themselves in the first Tick after Initialise, so nobody has to call Restart beforehand.
 */
#include "ai/scripted/behavior_tree.h"

#include "shell/random.h"

#include <algorithm>
#include <utility>

BehaviorTreeNode::~BehaviorTreeNode() = default;

BehaviorTreeFunctionNode::BehaviorTreeFunctionNode() {
    // Only saves reallocations; more children may be added.
    constexpr std::size_t kUsualChildren = 20;
    m_Children.reserve(kUsualChildren);
}

void BehaviorTreeFunctionNode::Restart(AIObjectControllerEx& controller) {
    for (const auto& child : m_Children) child->Restart(controller);
}

void BehaviorTreeFunctionNode::Initialise(AIObjectControllerEx& controller) {
    for (const auto& child : m_Children) child->Initialise(controller);
}

// Takes over the node, which must not be null: the composites call their children without a test.
BehaviorTreeFunctionNode& BehaviorTreeFunctionNode::AddChild(std::unique_ptr<BehaviorTreeNode> node) {
    m_Children.push_back(std::move(node));
    return *this;
}

ParallelNode::ParallelNode(Policy failure, Policy success) : m_eFailure(failure), m_eSuccess(success) {}

void ParallelNode::Restart(AIObjectControllerEx& controller) {
    BehaviorTreeFunctionNode::Restart(controller);
    // Tick indexes m_Status by child, so both lists must have the same length.
    m_Status.assign(m_Children.size(), BehaviorStatus::Running);
    m_bStarted = true;
}

void ParallelNode::Initialise(AIObjectControllerEx& controller) {
    m_bStarted = false;
    BehaviorTreeFunctionNode::Initialise(controller);
}

BehaviorTreeFunctionNode& ParallelNode::AddChild(std::unique_ptr<BehaviorTreeNode> node) {
    // m_Status has no entry for the new child yet. The next Tick therefore restarts the whole
    // node, including children that were already under way.
    m_bStarted = false;
    return BehaviorTreeFunctionNode::AddChild(std::move(node));
}

BehaviorStatus ParallelNode::Finish(AIObjectControllerEx& controller, BehaviorStatus status) {
    // Restarting here lets the next Tick begin a new round with all children running.
    Restart(controller);
    return status;
}

BehaviorStatus ParallelNode::Tick(AIObjectControllerEx& controller) {
    if (!m_bStarted) Restart(controller);
    for (std::size_t i = 0; i < m_Children.size(); ++i) {
        // A child that has succeeded isn't ticked again until the round ends.
        if (m_Status[i] == BehaviorStatus::Running) {
            m_Status[i] = m_Children[i]->Tick(controller);
            // Children behind the failed one get no tick in this round.
            if (m_Status[i] == BehaviorStatus::Failure && m_eFailure == OnOne)
                return Finish(controller, BehaviorStatus::Failure);
        }
        // Who has failed gets another chance, also in the same tick.
        if (m_Status[i] == BehaviorStatus::Failure) m_Status[i] = m_Children[i]->Tick(controller);
    }

    const auto has = [this](BehaviorStatus status) { return std::ranges::find(m_Status, status) != m_Status.end(); };
    const bool hasSuccess = has(BehaviorStatus::Success), hasFailure = has(BehaviorStatus::Failure);
    const bool isRunning = has(BehaviorStatus::Running);
    // Without children all three flags are false, so a node with the default policies fails.
    if (m_eFailure == OnAll && !hasSuccess && !isRunning) return Finish(controller, BehaviorStatus::Failure);
    // With OnAll for both, one success and one failure meet neither test: the node goes on running
    // and the failed child is ticked again next time.
    if (m_eSuccess == OnAll ? !hasFailure && !isRunning : hasSuccess)
        return Finish(controller, BehaviorStatus::Success);
    return BehaviorStatus::Running;
}

BehaviorStatus PriorityNode::Tick(AIObjectControllerEx& controller) {
    // A running child doesn't stop the loop; only a success keeps the later ones from their tick.
    for (const auto& child : m_Children)
        if (child->Tick(controller) == BehaviorStatus::Success) break;
    return BehaviorStatus::Running;
}

void ProbabilityNode::Restart(AIObjectControllerEx& controller) {
    m_nRunning = -1;
    BehaviorTreeFunctionNode::Restart(controller);
}

void ProbabilityNode::Initialise(AIObjectControllerEx& controller) {
    m_nRunning = -1;
    BehaviorTreeFunctionNode::Initialise(controller);
}

BehaviorTreeFunctionNode& ProbabilityNode::AddChild(std::unique_ptr<BehaviorTreeNode> node) {
    return AddChild(std::move(node), 1.0);
}

ProbabilityNode& ProbabilityNode::AddChild(std::unique_ptr<BehaviorTreeNode> node, double weight) {
    // Weights and children share their indices, so both lists must grow together. The overload
    // without a weight comes through here too.
    m_Weights.push_back(weight);
    m_dTotalWeight += weight;
    BehaviorTreeFunctionNode::AddChild(std::move(node));
    return *this;
}

BehaviorStatus ProbabilityNode::Tick(AIObjectControllerEx& controller) {
    if (m_nRunning < 0) {
        const double target = GetRandomClosed() * m_dTotalWeight;
        double sum = 0;
        // Takes the first child whose running sum reaches the target. With weights 50 and 50, a
        // draw of 0.3 gives target 30 and child 0; 0.7 gives 70, which only the sum 100 of child 1
        // reaches.
        const auto chosen = std::ranges::find_if(m_Weights, [&](double weight) { return (sum += weight) >= target; });
        if (chosen == m_Weights.end()) return BehaviorStatus::Failure;
        m_nRunning = static_cast<int>(chosen - m_Weights.begin());
    }
    const BehaviorStatus status = m_Children[static_cast<std::size_t>(m_nRunning)]->Tick(controller);
    // A running child keeps its turn; once it is done, the next Tick draws again.
    if (status != BehaviorStatus::Running) m_nRunning = -1;
    return status;
}

void SequentialNode::Restart(AIObjectControllerEx& controller) {
    m_nCurrent = -1;
    BehaviorTreeFunctionNode::Restart(controller);
}

void SequentialNode::Initialise(AIObjectControllerEx& controller) {
    m_nCurrent = -1;
    BehaviorTreeFunctionNode::Initialise(controller);
}

BehaviorStatus SequentialNode::Tick(AIObjectControllerEx& controller) {
    if (m_nCurrent < 0) {
        Restart(controller);
        m_nCurrent = 0;
    }
    // An empty sequence has no child to index and is the one case that answers success.
    if (m_Children.empty()) return BehaviorStatus::Success;
    const BehaviorStatus status = m_Children[static_cast<std::size_t>(m_nCurrent)]->Tick(controller);
    if (status == BehaviorStatus::Running) return status;
    // Only a success moves on. With two children the first success makes the index 1 and answers
    // Running; the second makes it 2, and the sequence ends below.
    if (status == BehaviorStatus::Success && ++m_nCurrent < static_cast<int>(m_Children.size()))
        return BehaviorStatus::Running;
    m_nCurrent = -1;
    return BehaviorStatus::Failure;
}
