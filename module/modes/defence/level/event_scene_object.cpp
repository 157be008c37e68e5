// A place of a scripted scene. Clients learn its number, by which the rule starts the scene.
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "world/level_object.h"

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("IdentifyIndex"),
};

class AI2EventSceneObject : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool) override {
        info.Read("IdentifyIndex", m_nScene);
        info.objectType = ObjectType::Model;
        info.flags = kFlagSolid;
        info.modelFile = "Models/weapons/Turret/OnewayCar_CollisionBox.ltb";
        info.nextUpdate = 0.001f;
    }
    void OnAllObjectsCreated() override {
        MessageWriter message = Pack(MSG_SC_AI2MODESHIPYARD_CREATEEVENTSCENEOBJECT);
        message.WriteBits(static_cast<std::uint32_t>(m_nScene), 32);
        SetCreationMessage(message);
    }

    std::int32_t m_nScene = 0;
};
REGISTER_CLASS(AI2EventSceneObject, kProperties);

}  // namespace
