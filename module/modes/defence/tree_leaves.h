// What monsters of the defence maps do in their behaviour trees.
#pragma once

#include "ai/scripted/behavior_tree.h"
#include "engine/types.h"

#include <memory>

class AI2ObjectController;

std::unique_ptr<BehaviorTreeNode> MakeAI2MoveTowardTarget();  ///< the default way to follow a target

/// Offers all that it finds to `SetTarget`: players, cores, sentry guns and plasma shockers. Always running.
class AI2SearchToTarget : public BehaviorTreeNode {
public:
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;
};

/// Up to the range of the weapon's attack. Fails without a target.
class AI2MoveTowardTarget : public BehaviorTreeNode {
public:
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

protected:
    virtual bool IsNearEnough(AIObjectControllerEx& controller) const;
};

/// The same, and until nothing stands between them.
class AI2MoveTowardTargetRange : public AI2MoveTowardTarget {
    bool IsNearEnough(AIObjectControllerEx& controller) const override;
};

inline constexpr float kWayPointReach = 300;  ///< cm; so near a way point counts as reached

/// Along the way points of the map. Succeeds at each of them.
class MoveTowardPath : public BehaviorTreeNode {
public:
    explicit MoveTowardPath(float distance) : m_fDistance(distance) {}
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    float m_fDistance;
};
using MoveWaterSpeedilo = MoveTowardPath;

/// Until the jump is over.
class MoveJumpPath : public BehaviorTreeNode {
public:
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;
};
