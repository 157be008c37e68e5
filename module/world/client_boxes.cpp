// Boxes that only matter to the clients.
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

namespace {

constexpr PropertyDef kProperties[] = {Vector("Dims", {}, kPropertyBox)};

}  // namespace

class IndoorVolume : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags |= kFlagForClients;
            if (value == kCreatedFromLevel) info.Read("Dims", m_vDims);
        } else if (message == EngineMessage::AllObjectsCreated) {
            MessageWriter notice = Pack(MSG_SC_INDOORVOLUME);
            for (const float size : {m_vDims.x, m_vDims.y, m_vDims.z}) notice.WriteFloat(size);
            g_pServer->SetCreationMessage(m_hObject, notice);
        }
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    LTVector m_vDims;
};
REGISTER_CLASS(IndoorVolume, kProperties);

class InvisibleWall : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::Plain;
            info.flags = kFlagForClients | kFlagSolid;
        }
        return result;
    }
};
REGISTER_CLASS(InvisibleWall, kProperties);
