// What drives a monster: a controller with its states.
#pragma once

#include "engine/types.h"

#include <functional>
#include <map>
#include <memory>

class AIObjectController;
class AIServerObject;
class AIServerObjectBase;
class CCharacter;

/// Kinds of states, from 0 to 50. Those without a name belong to the Wave mode.
enum AIStateKind : int {
    kAIStateIdle = 0,
    kAIStateStartMove = 1,
    kAIStateMove = 2,
    kAIStateGuard = 3,
    kAIStateLineMoveY = 4,   ///< the dives of a Zuma boss
    kAIStateOneWay = 5,      ///< walks in a chain
    kAIStateLastStand = 18,  ///< nothing ends it
    kAIStateWandering = 21,
    kAIStateRandomNode = 22,
    kAIStateLineMoveInvY = 23,  ///< the descent of the grinder
    kAIStateOneWayInChain = 24,
    kAIStateNodePattern = 25,
    kAIStateMechanicalDevice = 26,
    kAIStateKinds = 51,
    kAIStateNone = 52,
};
constexpr bool WalksInChain(int state) { return state == kAIStateOneWay || state == kAIStateOneWayInChain; }

/// One way to behave. A state asks the controller for another one and never changes it itself.
class AIState {
public:
    AIState(bool moves, int kind, AIServerObjectBase* owner, AIObjectController* controller);
    virtual ~AIState();

    virtual void Start() = 0;   ///< once, after it was made
    virtual void Update() = 0;  ///< each frame while it is the current one
    virtual void Enter() {}
    virtual void Exit() {}
    virtual bool SearchStructureTarget();
    virtual void CheckTargetLoss();
    virtual bool IsTargetInvalid();
    virtual bool IsChaseTimedOut();
    virtual void ChooseSkill();

    CCharacter* FindTargetInRange(float range) const;  ///< among those who have hurt the monster
    CCharacter* FindTargetInEngageRange() const;
    CCharacter* SelectMoveTarget() const;

    bool m_bMoveState;  ///< only then the monster follows its path
    int m_eKind;
    AIServerObject* m_pOwner;  ///< null for soldiers, bots and the VIP
    AIObjectController* m_pController;
};

/// Makes a state; null where there is none of that kind.
using AIStateFactory =
    std::function<std::unique_ptr<AIState>(int kind, AIServerObjectBase* owner, AIObjectController* controller)>;
std::unique_ptr<AIState> CreateDefaultAIState(int kind, AIServerObjectBase* owner, AIObjectController* controller);

class AIObjectController {
public:
    explicit AIObjectController(AIServerObjectBase* owner);
    virtual ~AIObjectController();

    virtual bool Init();  ///< makes the states
    virtual void ClearStates();
    virtual void Update();
    virtual void ResetToNone();
    virtual void Reset() {}
    virtual void ClearTarget() {}

    bool ChangeState(int kind);     ///< with the next update; false when refused
    bool ChangeStateNow(int kind);  ///< changes, and updates the new state
    AIState* GetCurrentState() const { return m_pCurrentState; }
    int GetCurrentStateKind() const { return m_eCurrentState; }
    int GetPreviousStateKind() const { return m_ePrevState; }

private:
    void EnterNextState();

protected:
    AIServerObjectBase* m_pOwner;  ///< owns this controller
    std::map<int, std::unique_ptr<AIState>> m_States;
    AIState* m_pCurrentState = nullptr;  ///< null also where the current kind has no state
    int m_eCurrentState = kAIStateNone;
    int m_eNextState = kAIStateNone;
    int m_ePrevState = kAIStateNone;
};
