#include "protocol/object_messages.h"
#include "protocol/scenery.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "world/level_object.h"

constexpr PropertyDef kProperties[] = {
    Bool("StartOn", true),
    Color("StartColor", {255, 255, 255}),
};

/// Lights of a level that go on and off and change their colour together.
class LightGroup : public LevelObject {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        MessageReader body = message;
        switch (body.ReadBits(32)) {
            case kObjectMessageUse: Show(true); break;
            case kObjectMessageRelease: Show(false); break;
            case kObjectMessageToggleSwitch: Show(!m_bOn); break;
            case kObjectMessageColor:
                for (float* channel : {&m_vColor.x, &m_vColor.y, &m_vColor.z})
                    *channel = static_cast<float>(body.ReadBits(8)) / 255;
                Show(m_bOn);
                break;
            default: break;
        }
        return BaseClass::ObjectMessageFn(sender, message);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        m_nId = g_pServer->LightGroupId(info.name);
        if (!isFromLevel) return;
        info.Read("StartOn", m_bOn);
        if (info.Read("StartColor", m_vColor)) m_vColor = m_vColor / 255;
    }
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, 2); }
    void OnUpdate() override { Show(m_bOn); }

    void Show(bool on) {
        m_bOn = on;
        const LTVector color = on ? m_vColor : LTVector{};
        MessageWriter message = Pack(SceneryKind::LightGroup);
        message.WriteBits(m_nId, 32);
        message.WriteRaw(&color, 96);
        SendToClient(message, {});
    }

    std::uint32_t m_nId = 0;
    LTVector m_vColor{1, 1, 1};
    bool m_bOn = true;
};
REGISTER_CLASS(LightGroup, kProperties);
