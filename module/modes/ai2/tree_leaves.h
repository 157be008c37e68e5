// What monsters of the defence maps do in their behaviour trees.
#pragma once

#include "ai/behavior_tree.h"

#include <memory>

std::unique_ptr<BehaviorTreeNode> MakeAI2MoveTowardTarget();  ///< the default way to follow a target
