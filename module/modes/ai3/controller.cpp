/*
 * Gives a monster its behaviour: a tree that looks for a target, walks toward it and attacks, with
 * rules for what counts as a target and how often a move order may go out. SetTarget notes that a
 * target was had, and GetAgroType then changes from the first type to the later one.
 */
#include "modes/ai3/controller.h"

#include "ai/behavior_tree.h"
#include "ai/target_finders.h"
#include "ai/tree_leaves.h"
#include "character/character.h"
#include "modes/ai2/tree_leaves.h"
#include "modes/ai3/server_object.h"
#include "shell/globals.h"

AI3ObjectController::AI3ObjectController(AI3ServerObject* owner) : WithLife(owner) { m_bReSearchWithTarget = true; }

// The constructor takes nothing but an AI3ServerObject, and this unchecked cast relies on that.
AI3ServerObject& AI3ObjectController::Monster() const { return static_cast<AI3ServerObject&>(*m_pOwnerEx); }

bool AI3ObjectController::Init() {
    BuildBehaviorTree();
    return true;
}

void AI3ObjectController::BuildBehaviorTree() {
    constexpr double kAsOftenAsTheOther = 50;
    // Moving and attacking are separate branches of a parallel node, so that neither has to wait
    // for the other to be chosen.
    auto tree = std::make_unique<ParallelNode>();
    auto& moves = tree->Add<PriorityNode>();
    moves.Add<AgroTargetFinder>();
    moves.Add<AI2MoveTowardTarget>();
    auto& attacks = tree->Add<PriorityNode>().Add<ProbabilityNode>();
    // Both attacks have the same weight, 50 to 50. Each lambda copies its number but points to
    // this controller, so the tree mustn't outlive it.
    for (const int attack : {0, 1})
        attacks.AddChild(std::make_unique<CallFunction>([this, attack] { AttackIfInRange(attack); }),
                         kAsOftenAsTheOther);
    m_pTree = std::move(tree);
}

// The flag follows the target held after the base call, not the result: a refused target still
// sets it if an older one is held. Losing the target doesn't clear it.
bool AI3ObjectController::SetTarget(HOBJECT target, int reason) {
    const bool isTaken = WithLife::SetTarget(target, reason);
    if (m_hTarget) m_bHadTarget = true;
    return isTaken;
}

// With m_bRequireLiveTarget, a target that is no character, is dead or can't be targeted counts as
// none.
bool AI3ObjectController::HasTarget() const {
    if (!WithLife::HasTarget()) return false;
    if (!m_bRequireLiveTarget) return true;
    CCharacter* const character = GetTargetCharacter();
    return character && character->IsAlive() && character->CanBeTargeted();
}

int AI3ObjectController::GetAgroType() const { return m_bHadTarget ? m_nAgroType : m_nFirstAgroType; }

void AI3ObjectController::MoveToward(const LTVector& point, bool turn) {
    if (m_pOwnerEx->m_bHoldPosition) return;
    const float now = g_pServer->GameTime();
    const bool isDue = now - m_fLastMoveOrder >= m_fMoveOrderInterval && point != m_vLastMovePoint;
    // A monster that stands still gets its order at once, even to the same point; one on its way
    // gets a new order only after the interval and for another point.
    if (isDue || !m_pOwnerEx->IsMoving()) {
        m_pOwnerEx->FollowPath(point);
        m_fLastMoveOrder = now;
    }
    if (turn) TurnToward(point);
    m_vLastMovePoint = point;
}

void AI3ObjectController::FaceTarget() {
    if (m_pOwnerEx->GetTargetHandle()) TurnToward(GetTargetPosition());
}
