#include "ai/server_object.h"

#include "ai/controller.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AIServerObjectBase);
REGISTER_CLASS(AIServerObject);

AIServerObjectBase::AIServerObjectBase() = default;
AIServerObjectBase::~AIServerObjectBase() = default;

AIServerObject::AIServerObject() { m_Body.pOwner = this; }
AIServerObject::~AIServerObject() = default;

AIServerObjectBase* AIServerObjectBase::FindBlockingAIObject(const LTVector&, const LTVector&, LTVector&) {
    return nullptr;
}
