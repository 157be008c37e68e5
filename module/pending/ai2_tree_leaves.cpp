/*
 * A weak factory for a node that fails at each tick; callers still get a node, not null.
 */
#include "modes/ai2/tree_leaves.h"

namespace {

struct StandStill : BehaviorTreeNode {
    BehaviorStatus Tick(AIObjectControllerEx&) override { return BehaviorStatus::Failure; }
};

}  // namespace

[[gnu::weak]] std::unique_ptr<BehaviorTreeNode> MakeAI2MoveTowardTarget() { return std::make_unique<StandStill>(); }
