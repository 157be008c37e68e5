// What drives the monsters that scripts describe: a target, a state machine and a behaviour tree.
#pragma once

#include "ai/states/controller.h"
#include "ai/states/fsm.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <map>
#include <memory>

class AI2MapWayPoint;
class AIServerObjectEx;
class AIWeapon;
class BehaviorTreeNode;
struct DamageStruct;

enum AgroType : int {
    kAgroRandom = 1,
    kAgroFar,
    kAgroNear,
    kAgroMostDamage,
    kAgroMostHP,
    kAgroLeastHP,
};

/// Why a target is set, for `SetTarget`.
inline constexpr int kTargetFoundBySearch = 8;

/// What begins anew with each spawn. Kinds with more of it derive with `WithLife` (ai/life.h), as monsters do.
struct MonsterControllerLife {
    struct Jump {
        float flightTime = 0;  ///< seconds; 0: none
        float timeRate = 1;
        float elapsed = 0;
        float height = 0;
        float angle = 0;
        float launchSpeed = 0;
        LTVector start;
        LTVector target;
        bool pending = false;
    };

    struct PlayerDamage {
        HOBJECT player;
        int damage = 0;
    };
    std::array<PlayerDamage, kMaxPlayers> m_DamageBook;  ///< a shot may take no memory
    Jump m_Jump;
    bool m_bHadTarget = false;
    bool m_bTargetLost = false;
    bool m_bStateChanged = false;  ///< the clients don't know the machine's state yet
};

/// `ChangeState` comes from both bases: name the base in the call.
class AIObjectControllerEx : public AIObjectController, public FSM, public MonsterControllerLife {
public:
    explicit AIObjectControllerEx(AIServerObjectEx* owner);
    ~AIObjectControllerEx() override;

    using FSM::Reset;
    using FSM::Update;
    bool Init() override;
    void Update() override;
    void Reset() override;
    void ClearTarget() override;
    void OnStateChanged(int index) override;

    virtual AI2MapWayPoint* GetPathNode();  ///< null for none
    virtual CCharacter* GetTargetCharacter() const;
    virtual bool SetTarget(HOBJECT target, int reason);
    virtual bool CanChangeTarget(HOBJECT present, HOBJECT other) { return true; }
    virtual bool TakeOwnerPendingTarget();
    virtual bool HasTarget() const;
    virtual LTVector GetOwnerPosition() const;
    virtual void SetOwnerPosition(const LTVector& position);
    virtual void MoveToward(const LTVector& point, bool turn);
    virtual void StartAttack(int attack);
    virtual void CancelAttack(int attack);
    virtual bool IsAttacking() const;
    virtual bool CheckSequenceStep(AIWeapon* weapon);  ///< a delayed hit of the weapon is due
    virtual float GetAttackRange(int attack) const;
    virtual float GetCurrentAttackRange() const;
    virtual void ChangeWeapon(int index);
    virtual int GetAgroType() const { return m_nAgroType; }
    virtual void OnDamaged(HOBJECT attacker, const DamageStruct* hit);
    virtual void AddDamage(HOBJECT attacker, int amount);  ///< only of players
    virtual int GetDamageBy(HOBJECT attacker) const;
    virtual float GetSearchRange() const;
    virtual void OnOwnerDeath() {}
    virtual bool CanJump() const { return false; }
    virtual void SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed);  ///< radians
    virtual void UpdateJump();
    virtual bool IsBusy() const;  ///< in a jump or on its way along a wall
    virtual void RemoveSpawnedObjects() {}
    virtual void UpdateTarget(bool dropInvalid);
    virtual void BuildBehaviorTree();
    virtual bool MayStopAtTarget() { return true; }
    virtual std::unique_ptr<AIState> CreateState(int kind, AIServerObjectBase* owner, AIObjectController* controller);
    virtual bool CanChooseSkill() const;
    virtual void ChooseAndStartSkill();

    // For the leaves of behaviour trees.

    bool IsTargetWithin(float range) const;
    bool IsTargetInCurrentAttackRange() const;
    bool IsTargetInAttackRange(int attack) const;
    bool AttackIfInRange(int attack);  ///< always false
    void StopOwner();
    void TurnToward(const LTVector& point);
    HOBJECT GetTargetHandle() const { return m_hTarget; }
    LTVector GetTargetPosition() const;  ///< zero for none
    float GetFrameTime() const;          ///< the owner's, in seconds
    void SetOwnerStateFlag(bool on);
    bool GetOwnerStateFlag() const;
    bool IsInSearchArea(const LTVector& point) const;
    void SetWeaponAttackIndex(int attack);
    void AdvanceToNextNode();
    void ReanchorToNode();
    bool PrepareJumpToward(HOBJECT object, const LTVector& point, const LTVector& extent);
    void PrepareJump();

    /// The default states, also for a controller that has none of its own. Those are dropped with the monster's life.
    void MakePatternStates();
    void DropPatternStates();

    AIServerObjectEx* GetOwner() const { return m_pOwnerEx; }

    std::unique_ptr<BehaviorTreeNode> m_pTree;
    int m_nAgroType = kAgroNear;
    bool m_bReSearchWithTarget = false;  ///< the finders go on searching while it has a target

protected:
    void MakeStates();
    void DropStates();

    AIServerObjectEx* m_pOwnerEx;  ///< the owner
    HOBJECT m_hTarget;
    bool m_bPatternStates = false;                        ///< all its states come from `MakePatternStates`
    std::map<int, std::unique_ptr<AIState>> m_OldStates;  ///< one of them may still be at work
};

class BossAIObjectController : public AIObjectControllerEx {
public:
    using AIObjectControllerEx::AIObjectControllerEx;
};
