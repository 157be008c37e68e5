/*
 * Answers hits with a message that carries a random colour to a light group. It lets Breakable
 * handle the engine's messages first and then changes what a lamp needs otherwise; the group's
 * name is read at creation and resolved once the other objects exist.
 */
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "world/breakable.h"
#include "world/object_property.h"

constexpr PropertyDef kProperties[] = {
    Text("OffLightGroupName", "", kPropertyObject),
};

/// A lamp that gives its light group a random colour whenever it is hit. It never breaks.
class BreakLight : public Breakable {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        // Must come first: at PreCreate the parent makes the object a WorldModel, which is
        // replaced by Model below.
        const std::uint32_t answer = Breakable::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::Model;
            info.flags |= kFlagBoxPhysics;
            info.flags2 |= 0x100;
            if (value == kCreatedFromLevel) info.Read("OffLightGroupName", m_sLightGroup);
        } else if (message == EngineMessage::AllObjectsCreated) {
            m_hLightGroup = FindObjectByName(m_sLightGroup, m_hObject);
        }
        return answer;
    }

private:
    // Doesn't call the parent's OnHit, so no damage is added and no stage ends.
    void OnHit(HOBJECT, const DamageStruct&) override {
        MessageWriter color = Pack(kObjectMessageColor);
        for (int i = 0; i < 3; ++i) color.WriteBits(static_cast<std::uint32_t>(Rand() % 256), 8);
        g_pServer->SendToObject(color, m_hObject, m_hLightGroup);
    }

    std::string m_sLightGroup;
    HOBJECT m_hLightGroup;
};
REGISTER_CLASS(BreakLight, kProperties);
