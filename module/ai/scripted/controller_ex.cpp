/*
 * Drives one scripted monster, frame by frame: Update runs the base controller, the state machine
 * and the behaviour tree, then checks the target, may start a skill and tells the clients about a
 * changed state. The target handle is kept here and copied to the owner with each change. States
 * are optional, and skills are chosen only while there are none. What belongs to a single life
 * sits in MonsterControllerLife and is replaced as a whole by Reset.
 */
#include "ai/scripted/controller_ex.h"

#include "ai/scripted/behavior_tree.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/tree_leaves.h"
#include "ai/scripted/weapon.h"
#include "ai/skills/skill_list.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "modes/defence/tree_leaves.h"
#include "protocol/monster_notices.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

AIObjectControllerEx::AIObjectControllerEx(AIServerObjectEx* owner) : AIObjectController(owner), m_pOwnerEx(owner) {}
AIObjectControllerEx::~AIObjectControllerEx() = default;

bool AIObjectControllerEx::Init() {
    MakeStates();
    // Named with its base because the controller's own Reset does something else: it clears the
    // target and begins a new life.
    FSM::Reset(false);
    return true;
}

void AIObjectControllerEx::DropStates() {
    // The pointer refers into m_States, so it must not outlast the move. The dropped states stay
    // alive in m_OldStates until the next drop replaces them.
    m_pCurrentState = nullptr;
    m_OldStates = std::exchange(m_States, {});
}

void AIObjectControllerEx::MakeStates() {
    DropStates();
    for (int kind = 0; kind < kAIStateKinds; ++kind) {
        std::unique_ptr<AIState> state = CreateState(kind, m_pOwnerEx, this);
        // Kinds without a state get no entry, so the map stays empty if none is made.
        if (!state) continue;
        state->Start();
        // The machine keeps its state number when the states are rebuilt; only the pointer has to
        // move to the new object.
        if (kind == m_eCurrentState) m_pCurrentState = state.get();
        m_States[kind] = std::move(state);
    }
}

void AIObjectControllerEx::MakePatternStates() {
    // Has to be asked before MakeStates fills the map. A controller with states of its own keeps
    // false here, and DropPatternStates then leaves them alone; a repeated call keeps true.
    m_bPatternStates |= m_States.empty();
    MakeStates();
}

void AIObjectControllerEx::DropPatternStates() {
    if (std::exchange(m_bPatternStates, false)) DropStates();
}

std::unique_ptr<AIState> AIObjectControllerEx::CreateState(int kind, AIServerObjectBase* owner,
                                                           AIObjectController* controller) {
    switch (kind) {
        case kAIStateIdle:
        case kAIStateStartMove:
        case kAIStateMove:
        case kAIStateGuard:
        case kAIStateLineMoveY:
        case kAIStateWandering:
        case kAIStateNodePattern:
        case kAIStateMechanicalDevice: return CreateDefaultAIState(kind, owner, controller);
        default: return nullptr;
    }
}

void AIObjectControllerEx::Update() {
    // Each of them may end the round, and then the owner waits in its pool.
    const SameLife sameLife(*m_pOwnerEx);
    AIObjectController::Update();
    if (!sameLife) return;
    Update(GetFrameTime());
    if (!sameLife) return;
    // A dead owner's tree rests, while the steps around it still run.
    if (m_pOwnerEx->IsAlive() && m_pTree) m_pTree->Tick(*this);
    if (!sameLife) return;
    UpdateTarget(true);
    ChooseAndStartSkill();
    // Several changes within a frame lead to one message, with the state that holds at its end.
    if (!m_bStateChanged) return;
    m_bStateChanged = false;
    SendToClient(Pack(MSG_SC_AIMODE_FSM_STATE,
                      GAMEPROTO_SC_AIMODE_FSM_STATE{.m_nAIKind = static_cast<std::int16_t>(m_pOwnerEx->GetAIKind()),
                                                    .m_nAIIndex = m_pOwnerEx->GetAIIndex(),
                                                    .m_nState = static_cast<std::uint8_t>(GetState())}),
                 {});
}

void AIObjectControllerEx::OnStateChanged(int) { m_bStateChanged = true; }

void AIObjectControllerEx::Reset() {
    ClearTarget();
    if (m_pTree) m_pTree->Initialise(*this);
    // Comes last because ClearTarget may set m_bTargetLost, which a new life must not inherit. The
    // cast limits the assignment to the per-life part; the tree and the states remain.
    static_cast<MonsterControllerLife&>(*this) = MonsterControllerLife();
}

void AIObjectControllerEx::BuildBehaviorTree() {
    // Both branches are PriorityNodes, which answer Running every time, so the root never finishes
    // and ticks movement and attacks side by side.
    auto tree = std::make_unique<ParallelNode>();
    auto& moves = tree->Add<PriorityNode>();
    moves.Add<SearchNearestCharacter>(true);
    moves.AddChild(MakeAI2MoveTowardTarget());
    auto& attacks = tree->Add<PriorityNode>().Add<ProbabilityNode>();
    // Equal weights give each attack half of the draws. A drawn attack that is out of range does
    // nothing, and the other isn't tried in its place.
    for (const int attack : {0, 1})
        attacks.AddChild(std::make_unique<CallFunction>([this, attack] { AttackIfInRange(attack); }), 50.0);
    m_pTree = std::move(tree);
}

// Its target.

CCharacter* AIObjectControllerEx::GetTargetCharacter() const {
    return m_hTarget ? g_pCharacterMgr->GetCharacterByHandle(m_hTarget) : nullptr;
}

// A handle can outlast its object, so a set m_hTarget alone isn't enough.
bool AIObjectControllerEx::HasTarget() const { return m_hTarget && g_pServer->ObjectOf(m_hTarget); }

LTVector AIObjectControllerEx::GetTargetPosition() const {
    LTVector position;
    if (HasTarget()) g_pServer->GetPosition(m_hTarget, position);
    return position;
}

void AIObjectControllerEx::ClearTarget() {
    // Only a target that was really there counts as lost; clearing twice changes nothing.
    if (m_hTarget) m_bTargetLost = true;
    m_hTarget = {};
    m_pOwnerEx->SetTargetHandle({});
}

bool AIObjectControllerEx::SetTarget(HOBJECT target, int) {
    if (!target) {
        ClearTarget();
        return true;
    }
    // Only a new target needs permission; clearing above works without it. A refusal leaves the
    // present target in both places.
    if (!CanChangeTarget(m_hTarget, target)) return false;
    m_pOwnerEx->SetTargetHandle(target);
    m_hTarget = target;
    m_bTargetLost = false;
    return true;
}

// Takes the owner's pending target without asking CanChangeTarget, and answers true even if there
// is none.
bool AIObjectControllerEx::TakeOwnerPendingTarget() {
    if (const HOBJECT pending = m_pOwnerEx->m_hPendingTarget) {
        m_pOwnerEx->SetTargetHandle(pending);
        m_hTarget = pending;
        m_bTargetLost = false;
    }
    return true;
}

void AIObjectControllerEx::UpdateTarget(bool dropInvalid) {
    const auto isFit = [](CCharacter& character) { return character.IsAlive() && character.CanBeTargeted(); };
    if (m_hTarget) {
        CCharacter* const character = HasTarget() ? GetTargetCharacter() : nullptr;
        // Clears a target that is gone, dead or not to be targeted. The pending one is looked at
        // only in the next call, because this branch returns.
        if (dropInvalid && !(character && isFit(*character))) ClearTarget();
        return;
    }
    const HOBJECT pending = m_pOwnerEx->m_hPendingTarget;
    if (!pending) return;
    if (!g_pServer->ObjectOf(pending)) {
        constexpr int kObjectGone = 12;
        m_pOwnerEx->OnTargetLost(pending, kObjectGone);
        return;
    }
    // Somebody who is dead would be dropped again in the next frame, and so on.
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(pending);
    if (!character || isFit(*character)) SetTarget(pending, 0);
}

void AIObjectControllerEx::OnDamaged(HOBJECT attacker, const DamageStruct* hit) {
    // Without a hit record there is no amount to book.
    if (hit) AddDamage(attacker, TruncateToInt32(hit->m_fDamageAmount));
}

void AIObjectControllerEx::AddDamage(HOBJECT attacker, int amount) {
    if (!HasObjectKindFlags(kKindPlayer, attacker)) return;
    auto entry = std::ranges::find(m_DamageBook, attacker, &PlayerDamage::player);
    if (entry == m_DamageBook.end()) {
        // Entries never used hold a null handle and count as free as well.
        const auto isFree = [](const PlayerDamage& other) { return !g_pServer->ObjectOf(other.player); };
        entry = std::ranges::find_if(m_DamageBook, isFree);  // also that of somebody who has left
        // The book has a fixed size; when all its players are present, the damage of a further one
        // isn't booked.
        if (entry == m_DamageBook.end()) return;
        *entry = {attacker};
    }
    // Adding as unsigned makes an overflow wrap instead of being undefined: 2147483647 plus 1
    // becomes -2147483648.
    entry->damage = static_cast<int>(static_cast<std::uint32_t>(entry->damage) + static_cast<std::uint32_t>(amount));
}

int AIObjectControllerEx::GetDamageBy(HOBJECT attacker) const {
    const auto found = std::ranges::find(m_DamageBook, attacker, &PlayerDamage::player);
    // A player whose entry was given to somebody else also gets 0.
    return found != m_DamageBook.end() ? found->damage : 0;
}

// Its owner's attacks.

void AIObjectControllerEx::StartAttack(int attack) { m_pOwnerEx->StartAttack(attack); }
void AIObjectControllerEx::CancelAttack(int attack) { m_pOwnerEx->StopAttack(attack); }
bool AIObjectControllerEx::IsAttacking() const { return m_pOwnerEx->IsAttacking(); }
float AIObjectControllerEx::GetAttackRange(int attack) const { return m_pOwnerEx->GetFireRange(attack); }
float AIObjectControllerEx::GetCurrentAttackRange() const { return m_pOwnerEx->GetCurrentFireRange(); }
void AIObjectControllerEx::ChangeWeapon(int index) { m_pOwnerEx->ChangeWeaponByIndex(index); }

bool AIObjectControllerEx::CheckSequenceStep(AIWeapon* weapon) {
    // The cast gives null for a null weapon and for other kinds of weapon; those have no delayed
    // damage to deal here.
    auto* const delayed = dynamic_cast<AIWeaponEx*>(weapon);
    if (delayed && delayed->GetFireType(delayed->GetAttackIndex()) == AIWeapon::kCustomFire)
        delayed->DealDelayedDamage();
    return true;
}

bool AIObjectControllerEx::IsTargetWithin(float range) const {
    // Compares squares to save the root: offsets of 180 and 240 give 90000, just within a range of
    // 300. Callers check for a target first, since without one the position means nothing.
    return VectorDistanceSqr(GetOwnerPosition(), GetTargetPosition()) <= range * range;
}

bool AIObjectControllerEx::IsTargetInCurrentAttackRange() const {
    // Asks for a character, while IsTargetInAttackRange is content with any object that exists.
    return !IsAttacking() && GetTargetCharacter() && IsTargetWithin(GetCurrentAttackRange());
}

bool AIObjectControllerEx::IsTargetInAttackRange(int attack) const {
    return !IsAttacking() && HasTarget() && IsTargetWithin(GetAttackRange(attack));
}

bool AIObjectControllerEx::AttackIfInRange(int attack) {
    // The range test also fails during an attack, so a running one isn't started over.
    if (IsTargetInAttackRange(attack)) StartAttack(attack);
    return false;
}

void AIObjectControllerEx::SetWeaponAttackIndex(int attack) {
    AIWeapon* const weapon = m_pOwnerEx->GetCurrentWeapon();
    // The index stays fixed during an attack because CheckSequenceStep looks up the fire type by
    // it when the delayed hit is due.
    if (weapon && !weapon->IsAttacking()) weapon->SetAttackIndex(attack);
}

// Its owner's skills.

bool AIObjectControllerEx::CanChooseSkill() const {
    const AISkillList* const skills = m_pOwnerEx->m_pSkillList.get();
    const TimeController* const interval = m_pOwnerEx->m_pTimer[kSkillTimer];
    // Any states, also those from MakePatternStates, keep skills from being chosen here until they
    // are dropped.
    return m_States.empty() && skills && skills->IsEnabled() && interval && interval->m_bDone &&
           !m_pOwnerEx->m_bSkillLock;
}

void AIObjectControllerEx::ChooseAndStartSkill() {
    if (!CanChooseSkill()) return;
    Skill* const skill = m_pOwnerEx->m_pSkillList->ChooseSkill();
    if (!skill) return;
    const TimeController* const attack = m_pOwnerEx->m_pTimer[kAttackTimer];  // never started without states
    const bool isInAction = attack && attack->IsRunning();
    // A skill that can't be used in action is given up while the attack timer runs, and the next
    // frame chooses afresh. One without info isn't held back.
    if (skill->m_pInfo && !skill->m_pInfo->m_bUsableInAction && isInAction) return;
    m_pOwnerEx->UseSkill(skill);
}
