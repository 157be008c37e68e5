/*
 * Drives a monster by a behavior tree: Init builds it through the virtual BuildBehaviorTree, so a
 * kind can change its conduct by overriding that one method. Targets pass through SetTarget, which
 * remembers that there was one, and GetAgroType chooses by that memory.
 */
#include "modes/tower_canyon/controller.h"

#include "character/character.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/globals.h"
#include "shell/utils.h"

AI3ObjectController::AI3ObjectController(AI3ServerObject* owner) : WithLife(owner) { m_bReSearchWithTarget = true; }

// The cast holds because the constructor accepts no other owner than an AI3ServerObject.
AI3ServerObject& AI3ObjectController::Monster() const { return static_cast<AI3ServerObject&>(*m_pOwnerEx); }

bool AI3ObjectController::Init() {
    BuildBehaviorTree();
    return true;
}

void AI3ObjectController::BuildBehaviorTree() { FightTree(*this).HuntAsUsual(); }

bool AI3ObjectController::SetTarget(HOBJECT target, int reason) {
    const bool isTaken = WithLife::SetTarget(target, reason);
    // Asks for the target itself, not for isTaken. The mark stays when the target is lost.
    if (m_hTarget) m_bHadTarget = true;
    return isTaken;
}

bool AI3ObjectController::HasTarget() const {
    if (!WithLife::HasTarget()) return false;
    if (!m_bRequireLiveTarget) return true;
    CCharacter* const character = GetTargetCharacter();
    return character && character->IsAlive() && character->CanBeTargeted();
}

int AI3ObjectController::GetAgroType() const { return m_bHadTarget ? m_nAgroType : m_nFirstAgroType; }

void AI3ObjectController::MoveToward(const LTVector& point, bool turn) {
    if (m_pOwnerEx->m_bHoldPosition) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    const bool isDue = now - m_nLastMoveOrder >= ToMilliseconds(m_fMoveOrderInterval) && point != m_vLastMovePoint;
    // One that stands still gets its order at once, without regard to the interval. The unsigned
    // difference above stays right when the millisecond clock wraps.
    if (isDue || !m_pOwnerEx->IsMoving()) {
        m_pOwnerEx->FollowPath(point);
        m_nLastMoveOrder = now;
    }
    if (turn) TurnToward(point);
    m_vLastMovePoint = point;
}

void AI3ObjectController::FaceTarget() {
    if (m_pOwnerEx->GetTargetHandle()) TurnToward(GetTargetPosition());
}
