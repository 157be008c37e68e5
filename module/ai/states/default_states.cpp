/*
 * Defines the simple monster states and creates the state object for a state kind through
 * CreateDefaultAIState. Enter resets the path and the m_bMoving flag, and Update then decides what
 * the monster does each time it thinks. The states keep hardly any data of their own: path,
 * target, timers and flags lie in the owning AIServerObject, which they share with whatever moves
 * the monster. An Update usually ends with RestartThinking. The start move differs in that it ends
 * itself: it hands the monster over to its m_eBehaviorState through the controller.
 */
#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/level/map_tables.h"
#include "ai/skills/skill.h"
#include "ai/states/move_state.h"
#include "ai/states/node_states.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "protocol/notices.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

// A negative key means no destination. Callers must test for null, which also comes back when the
// map point table isn't there.
const AIMapPointInfo* FindDestination(const AIServerObject& monster) {
    const int key = monster.m_nDestinationKey;
    return key >= 0 && g_pAIMapPointManager ? g_pAIMapPointManager->Find(key) : nullptr;
}

class AIDefaultIdle : public AIState {
public:
    AIDefaultIdle(AIServerObjectBase* owner, AIObjectController* controller)
        : AIState(false, kAIStateIdle, owner, controller) {}

    void Start() override {}
    void Enter() override {
        m_pOwner->m_bMoving = false;
        m_pOwner->ClearPath();
    }
    void Update() override {
        // A dead monster gets no new round of thinking from this state.
        if (m_pOwner->IsAlive()) RestartThinking(*m_pOwner);
    }
};

/// To the place where it begins to behave as its row says.
class AIDefaultStartMove : public AIState {
public:
    AIDefaultStartMove(AIServerObjectBase* owner, AIObjectController* controller)
        : AIState(true, kAIStateStartMove, owner, controller) {}

    void Start() override {}
    void Enter() override {
        AIServerObject& owner = *m_pOwner;
        owner.m_bMoving = false;
        owner.ClearPath();
        const AIMapPointInfo* const point = FindDestination(owner);
        // Without a point, or with the patrol or home animation, m_bMoving stays false. Update
        // takes that for having arrived and goes on to the behavior state without a walk.
        if (!point || owner.m_eMoveAnim == kAnimPatrol || owner.m_eMoveAnim == kAnimHome) return;
        // The flag is raised only when FollowPath accepts the way, because Update reads it to tell
        // walking from standing.
        if (owner.FollowPath(point->m_vPosition)) owner.m_bMoving = true;
    }
    void Update() override {
        AIServerObject& owner = *m_pOwner;
        if (!owner.IsAlive()) return;
        LTVector position;
        g_pServer->GetPosition(owner.m_hObject, position);
        constexpr float kArrivalRange = 100;
        // Squares are compared, which saves the root. An offset of 60 and 70 gives 3600 + 4900 =
        // 8500, which is below 10000 and counts as near; exactly 100 units away doesn't.
        if (VectorDistanceSqr(position, owner.m_vPathTarget) < kArrivalRange * kArrivalRange) {
            SearchStructureTarget();
            // Close to the end a target of whatever type cuts the walk short. Without one the
            // monster goes on until m_bMoving falls.
            if (owner.m_Target.m_eType != kAITargetNone) {
                owner.StopMoving();
                m_pController->ChangeStateNow(owner.m_eBehaviorState);
            }
        }
        if (owner.m_bMoving) return;
        owner.StopMoving();
        // The target is set before the change of state, so that the behavior state finds it in its
        // Enter. When nobody is found the old target stays.
        if (const CCharacter* const target = SelectMoveTarget()) owner.SetTarget(kAITargetCharacter, target->m_hObject);
        m_pController->ChangeStateNow(owner.m_eBehaviorState);
        RestartThinking(owner);
    }
};

/// Stays where it is and attacks who comes near.
class AIGuard : public AIState {
public:
    AIGuard(AIServerObjectBase* owner, AIObjectController* controller)
        : AIState(true, kAIStateGuard, owner, controller) {}

    void Start() override {}
    void Enter() override {
        BeginActing(*m_pOwner);
        m_pOwner->ClearPath();
    }
    void Update() override {
        AIServerObject& owner = *m_pOwner;
        if (!owner.IsAlive()) return;
        // The attack comes before the check for target loss, so the target may already be gone
        // here. Attack therefore asks the server for its position first.
        if (owner.m_bInAttackRange && MayAttackNow(owner)) Attack(owner.m_Target.m_hObject);
        CheckTargetLoss();
        // A character goes before a structure: the structure search runs only when
        // SelectMoveTarget gives nobody. The timer restarts after either result, so a fruitless
        // search isn't repeated before m_nScanInterval has passed.
        if (IsDone(owner.m_pTimer[kScanTimer])) {
            if (const CCharacter* const target = SelectMoveTarget())
                owner.SetTarget(kAITargetCharacter, target->m_hObject);
            else
                SearchStructureTarget();
            RestartOwnTimer(owner.m_pTimer[kScanTimer], owner.m_nScanInterval);
        }
        RestartThinking(owner);
    }

private:
    void Attack(HOBJECT target) {
        AIServerObject& owner = *m_pOwner;
        LTVector from, to;
        // GetPosition fills the aim point and also tells whether the target still exists. On false
        // the method leaves before an animation starts or the attack timer is touched.
        if (!IsDone(owner.m_pTimer[kAttackTimer]) || !g_pServer->GetPosition(target, to)) return;
        g_pServer->GetPosition(owner.m_hObject, from);
        // The guard uses the moving attacks although Enter has cleared its path. The number
        // PlayAttack returns is what BroadcastAnimation needs below.
        const int animation = PlayAttack(owner, kMovingAttacks);
        owner.m_vFacing = Normalized(to - from);
        owner.BroadcastAnimation(animation, owner.m_vFacing);
        EndAttack(owner, owner.m_Target.m_eType, target);
    }
};

/// The monster's own movement carries it along its line: up and down, or down alone.
class AILineMoveY : public AIState {
public:
    // Both directions report kAIStateMove as their kind, not the kind they were created for, so
    // the kind alone doesn't tell them from AIDefaultMove.
    AILineMoveY(AIServerObjectBase* owner, AIObjectController* controller, bool descends)
        : AIState(true, kAIStateMove, owner, controller), m_bDescends(descends) {}

    void Start() override {}
    void Enter() override {
        // The descending variant skips BeginActing here and the whole of Update: it chooses no
        // skills and doesn't restart its thinking.
        if (!m_bDescends) BeginActing(*m_pOwner);
        m_pOwner->m_bMoving = true;
        // Phase and attack count are set again on each entry, so nothing is left over from an
        // earlier stay in this state.
        m_pOwner->SetSkillPhase(kLineRises, true);
        m_pOwner->m_nAttackCount = 0;
    }
    void Update() override {
        if (m_bDescends) return;
        ChooseSkill();
        RestartThinking(*m_pOwner);
    }

private:
    const bool m_bDescends;
};

/// Walks to its end and gives those beside the way an electric shock.
class AIOneWayMovingAttack : public AIState {
public:
    // Two kinds share this class, so the kind is handed in and kept instead of being fixed here.
    AIOneWayMovingAttack(AIServerObjectBase* owner, AIObjectController* controller, int kind)
        : AIState(true, kind, owner, controller) {}

    void Start() override {}
    void Enter() override {
        AIServerObject& owner = *m_pOwner;
        BeginActing(owner);
        owner.ClearPath();
        const AIMapPointInfo* const point = FindDestination(owner);
        // Without a destination no path is laid. AttackNearAttacker needs a path point, so a
        // monster with no path doesn't attack either, though it still chooses skills.
        if (!point) return;
        owner.m_bDropFlag = true;
        if (owner.FollowPath(point->m_vPosition)) owner.m_bMoving = true;
    }
    void Update() override {
        AIServerObject& owner = *m_pOwner;
        ChooseSkill();
        // A monster that may attack while moving tries at each Update, the others once their
        // attack timer has run out. Attack asks the same timer again, so the pause between two
        // attacks holds for both.
        if (MayActNow(owner) && (owner.m_bMoveWhileAttacking || IsDone(owner.m_pTimer[kAttackTimer])))
            AttackNearAttacker();
        RestartThinking(owner);
    }

private:
    void AttackNearAttacker() {
        if (!m_pOwner->m_bCanAttack || !MayAttackNow(*m_pOwner)) return;
        // The current path point is needed for the facing, so a victim is looked for only while
        // there is one.
        const LTVector* const point = m_pOwner->GetCurrentPathPoint();
        if (CCharacter* const victim = point ? FindTargetInEngageRange() : nullptr) Attack(*victim, *point);
    }
    void Attack(const CCharacter& victim, const LTVector& wayPoint) {
        AIServerObject& owner = *m_pOwner;
        if (!IsDone(owner.m_pTimer[kAttackTimer])) return;
        LTVector position;
        g_pServer->GetPosition(owner.m_hObject, position);
        const LTVector direction = Normalized(wayPoint - position);  // it doesn't turn from its way
        const HOBJECT target = victim.m_hObject;
        PlayerNotice notice;
        notice.m_nPlayer = victim.tCharacterIndex;

        const int animation = PlayAttack(owner, owner.m_bMoving ? kMovingAttacks : kStandingAttacks);
        DamageStruct shock;
        shock.m_eDamageType = kDamageElectric;
        shock.m_fDamageAmount = static_cast<float>(owner.GetAIData().nAttackDamage);
        shock.m_vSourcePos = position;
        // The damage goes straight to the victim that FindTargetInEngageRange picked; no hit test
        // stands in between. The amount is nAttackDamage from the monster's AI data.
        shock.Send(owner.m_hObject, target);
        SendToClient(Pack(MSG_SC_JUMA_ELECTRICATTACK_EFFECT, notice), {});
        owner.m_vFacing = direction;
        owner.BroadcastAnimation(animation, direction);
        EndAttack(owner, kAITargetCharacter, target);
    }
};

/// Flies about; its movement draws the way.
class AIDefaultWandering : public AIState {
public:
    AIDefaultWandering(AIServerObjectBase* owner, AIObjectController* controller)
        : AIState(true, kAIStateWandering, owner, controller) {}

    void Start() override {}
    void Enter() override {
        BeginActing(*m_pOwner);
        m_pOwner->ClearPath();
        m_pOwner->m_bMoving = true;
    }
    void Update() override {
        AIServerObject& owner = *m_pOwner;
        if (owner.IsSpawned()) ChooseSkill();
        const Skill* const skill = owner.m_pCurrentSkill;
        const bool mayFly = !skill || skill->m_nType == kSkillBossPhoenixTornado || skill->m_nType == kSkillCatapult;
        // Recomputed at each Update, so the true set in Enter lasts only until then. The monster
        // flies without a skill or during one of the two named types, and in both cases only once
        // the path timer is done; a skill of another type holds it still.
        owner.m_bMoving = mayFly && IsDone(owner.m_pTimer[kPathTimer]);
        RestartThinking(owner);
    }
};

}  // namespace

// The caller owns the new state and must expect null for a kind that has no case here. Several
// kinds may lead to one class, told apart by the last argument.
std::unique_ptr<AIState> CreateDefaultAIState(int kind, AIServerObjectBase* owner, AIObjectController* controller) {
    switch (kind) {
        case kAIStateIdle: return std::make_unique<AIDefaultIdle>(owner, controller);
        case kAIStateStartMove: return std::make_unique<AIDefaultStartMove>(owner, controller);
        case kAIStateMove: return std::make_unique<AIDefaultMove>(owner, controller);
        case kAIStateGuard: return std::make_unique<AIGuard>(owner, controller);
        case kAIStateLineMoveY: return std::make_unique<AILineMoveY>(owner, controller, false);
        case kAIStateLineMoveInvY: return std::make_unique<AILineMoveY>(owner, controller, true);
        case kAIStateOneWay:
        case kAIStateOneWayInChain: return std::make_unique<AIOneWayMovingAttack>(owner, controller, kind);
        case kAIStateWandering: return std::make_unique<AIDefaultWandering>(owner, controller);
        case kAIStateRandomNode: return std::make_unique<AIDefaultRandomNode>(owner, controller);
        case kAIStateNodePattern: return std::make_unique<AIDefaultNodePattern>(owner, controller);
        case kAIStateMechanicalDevice: return std::make_unique<AIBossMoveMechanicaDeviece>(owner, controller);
        default: return nullptr;
    }
}
