#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Real("LiveTime", 1), Real("Radius", 1000),   Text("StartEffect"),   Text("LoopEffect"),
    Text("EndEffect"),   Text("StartSoundName"), Text("LoopSoundName"), Text("EndSoundName"),
};

/// In the order of the message.
constexpr const char* kEffects[] = {"StartEffect",   "StartSoundName", "LoopEffect",
                                    "LoopSoundName", "EndEffect",      "EndSoundName"};

}  // namespace

/// Other objects switch it. The clients let it run, and know when it ends.
class Sprinkler : public LevelObject {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        MessageReader body = message;
        switch (body.ReadBits(32)) {
            case kObjectMessageReset: SendState(true); break;
            case kObjectMessageOn: SendState(false); break;  // no mistake: levels switch sprinklers off by it
            default: break;
        }
        return BaseClass::ObjectMessageFn(sender, message);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::WorldModel;
        info.flags = kFlagSolid;
        if (!isFromLevel) return;
        info.modelFile = info.name;  // the level keeps its brushes by name
        info.Read("LiveTime", m_Settings.m_fLiveTime);
        info.Read("Radius", m_Settings.m_fRadius);
        ReadValues(info, kEffects, m_Settings.m_Effects);
    }
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_SPRINKLER, m_Settings)); }
    void SendState(bool on) const {
        MessageWriter message = Pack(MSG_SC_SPRINKLER_STATE);
        message.WriteObject(m_hObject);
        message.WriteBits(on, 8);
        message.WriteString(g_pServer->ObjectName(m_hObject));
        SendToClient(message, {});
    }

    GAMEPROTO_SPRINKLER m_Settings;  ///< names no object: it belongs to this one
};
REGISTER_CLASS(Sprinkler, kProperties);
