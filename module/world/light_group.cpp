/*
 * Keeps the switch and colour of a light group on the server and sends them to the clients. Object
 * messages change m_bOn or m_vColor, and Show then broadcasts the result; a state request is
 * answered to the asking client alone. The start values from the level are kept apart, so that
 * each match start can restore them.
 */
#include "character/find_character.h"
#include "protocol/object_messages.h"
#include "protocol/scenery.h"
#include "rules/round_mgr.h"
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
            case kObjectMessageStateRequest:
                // A null client would mean everybody in SendState, so a request from a sender
                // without a client is dropped.
                if (const HCLIENT client = GetClientOf(FindCharacterById(sender))) SendState(client);
                break;
            case kObjectMessageMatchStart:
                m_vColor = m_vStartColor;
                Show(m_bStartOn);
                break;
            case kObjectMessageColor:
                // Red, green and blue come as 8 bits each, in this order: 255 becomes 1 and 51
                // becomes 0.2. The new colour is kept even while the lights are off.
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
        info.Read("StartOn", m_bStartOn);
        // Levels give colours from 0 to 255, the clients get 0 to 1. Only a value that was read is
        // divided, as the default is already 1.
        if (info.Read("StartColor", m_vStartColor)) m_vStartColor = m_vStartColor / 255;
        m_bOn = m_bStartOn;
        m_vColor = m_vStartColor;
    }
    void OnAllObjectsCreated() override {
        // Registered so that the round manager can reach the group when a round starts.
        if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    }
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, 2); }
    void OnUpdate() override { Show(m_bOn); }

    void Show(bool on) {
        m_bOn = on;
        SendState({});
    }
    void SendState(HCLIENT client) const {
        // Off is sent as black, while m_vColor keeps the colour for the next time the lights go
        // on.
        const LTVector color = m_bOn ? m_vColor : LTVector{};
        MessageWriter message = Pack(SceneryKind::LightGroup);
        message.WriteBits(m_nId, 32);
        message.WriteRaw(&color, 96);
        SendToClient(message, client);
    }

    std::uint32_t m_nId = 0;
    LTVector m_vColor{1, 1, 1}, m_vStartColor{1, 1, 1};
    bool m_bOn = true, m_bStartOn = true;
};
REGISTER_CLASS(LightGroup, kProperties);
