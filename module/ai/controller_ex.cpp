/*
 * Hands the owner to the base class and keeps it as m_pOwnerEx, too, so that its wider type is at
 * hand without a cast.
 */
#include "ai/controller_ex.h"

#include "ai/behavior_tree.h"
#include "ai/server_object_ex.h"

AIObjectControllerEx::AIObjectControllerEx(AIServerObjectEx* owner) : AIObjectController(owner), m_pOwnerEx(owner) {}
AIObjectControllerEx::~AIObjectControllerEx() = default;
