/*
 * Sets up the base of monster states and of the controller that they belong to, which do no more
 * here than keep the pointers they are given.
 */
#include "ai/controller.h"

#include "ai/server_object.h"

// The cast leaves m_pOwner null when the owner is null or isn't an AIServerObject.
AIState::AIState(bool moves, int kind, AIServerObjectBase* owner, AIObjectController* controller)
    : m_bMoveState(moves), m_eKind(kind), m_pOwner(dynamic_cast<AIServerObject*>(owner)), m_pController(controller) {}
AIState::~AIState() = default;

AIObjectController::AIObjectController(AIServerObjectBase* owner) : m_pOwner(owner) {}
AIObjectController::~AIObjectController() = default;
