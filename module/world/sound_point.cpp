/*
 * Tells clients of a sound and its place through the object's creation message, which is packed
 * once all of the level's objects exist.
 */
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "world/level_object.h"
#include "world/object_property.h"

constexpr PropertyDef kProperties[] = {Text("SoundName")};

/// A sound that the clients play at a place.
class SoundPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Replaces flags set earlier instead of adding to them, also for an object that doesn't
        // come from the level.
        info.flags = kFlagForClients;
        if (!isFromLevel) return;
        info.modelFile = info.name;  // clients know it by that
        ReadValue(info, "SoundName", m_Point.m_Sound);
    }
    void OnAllObjectsCreated() override {
        m_Point.m_hObject = m_hObject;
        m_Point.m_vPosition = GetPosition();
        SetCreationMessage(Pack(MSG_INIT_SOUNDPOINT, m_Point));
    }

    GAMEPROTO_SC_INIT_SOUNDPOINT m_Point;
};
REGISTER_CLASS(SoundPoint, kProperties);
