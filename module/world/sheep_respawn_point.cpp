/*
 * Reads the type of a point and the number in its name, then reports the point to the game's rule
 * once all of the level's objects exist.
 */
#include "world/sheep_respawn_point.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {LongInt("Type")};

}  // namespace

REGISTER_CLASS(SheepRespawnPoint, kProperties);

void SheepRespawnPoint::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    if (!isFromLevel) return;
    info.Read("Type", m_nType);
    m_nIndex = ReadNumberInName(info);
}

void SheepRespawnPoint::OnAllObjectsCreated() { TellRule(Pack(kObjectMessageRespawnPointAdded), m_hObject); }
