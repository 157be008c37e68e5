// The common leaves of behaviour trees.
#pragma once

#include "ai/scripted/behavior_tree.h"

/// Waits until the test gives the expected answer.
class BoolCondition : public BehaviorTreeNode {
public:
    explicit BoolCondition(std::function<bool()> test, bool expected = true);
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    std::function<bool()> m_Test;
    bool m_bExpected;
};

class CallFunction : public BehaviorTreeNode {
public:
    explicit CallFunction(std::function<void()> action);
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    std::function<void()> m_Action;
};

/// Succeeds when the time is over, and from then on until it is restarted.
class CoolDown : public BehaviorTreeNode {
public:
    explicit CoolDown(float seconds);
    void Restart(AIObjectControllerEx& controller) override;
    void Initialise(AIObjectControllerEx& controller) override { Restart(controller); }
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    float m_fDuration;
    float m_fElapsed = 0;
};

class MoveTowardPoint : public BehaviorTreeNode {
public:
    MoveTowardPoint(const LTVector& point, float radius);
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    LTVector m_vPoint;
    float m_fRadius;
};

/// Up to the range of an attack; -1: of the weapon's present one.
class MoveTowardTarget : public BehaviorTreeNode {
public:
    explicit MoveTowardTarget(int attack = -1);
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    int m_nAttack;
};

/// By the controller's agro type, as soon as there is no target or the type has changed.
class SearchCharacterTarget : public BehaviorTreeNode {
public:
    void Restart(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    int m_nAgroType = 3;  ///< at the last tick
};

class SearchNearestCharacter : public BehaviorTreeNode {
public:
    explicit SearchNearestCharacter(bool retarget);  ///< goes on searching while there is a target
    void Initialise(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

private:
    bool m_bRetarget;
    float m_fInterval = 0;            ///< seconds
    std::uint32_t m_nNextSearch = 0;  ///< clock, ms
};
