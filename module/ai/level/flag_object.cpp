/*
 * Keeps a box for each flag: the half extents are read at precreation, and the position is taken
 * once all objects exist, when clients get the size too. IsInside answers from these stored
 * values.
 */
#include "ai/level/flag_object.h"

#include "protocol/world.h"
#include "shell/class_registration.h"
#include "shell/math.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};

}  // namespace

REGISTER_CLASS(AIFlagObject, kProperties);

void AIFlagObject::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    if (isFromLevel) info.Read("Dims", m_vDims);
}

void AIFlagObject::OnAllObjectsCreated() {
    m_vPosition = GetPosition();
    SetCreationMessage(Pack(MSG_SC_AI_FLAG_OBJECT, GAMEPROTO_SC_AI_FLAG_OBJECT{.m_vDims = m_vDims}));
}

bool AIFlagObject::IsInside(const LTVector& point) const {
    return IsPointInsideBox(point, BoxAround(m_vPosition, m_vDims));
}
