#include "ai/server_object.h"

#include "ai/controller.h"

AIServerObjectBase::AIServerObjectBase() = default;
AIServerObjectBase::~AIServerObjectBase() = default;

AIServerObject::AIServerObject() { m_Body.pOwner = this; }
AIServerObject::~AIServerObject() = default;
