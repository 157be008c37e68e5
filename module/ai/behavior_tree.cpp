/*
 * Defines the defaulted destructor of BehaviorTreeNode out of line.
 */
#include "ai/behavior_tree.h"

BehaviorTreeNode::~BehaviorTreeNode() = default;
