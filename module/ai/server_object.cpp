#include "ai/server_object.h"

#include "ai/controller.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AIServerObjectBase);
REGISTER_CLASS(AIServerObject);

AIServerObjectBase::AIServerObjectBase() = default;
AIServerObjectBase::~AIServerObjectBase() = default;

AIServerObject::AIServerObject() { m_Body.pOwner = this; }
AIServerObject::~AIServerObject() = default;
