/*
 * Provides an on/off object for switch names that a map's events use but the level lacks.
 * CreateEventSwitch has the server make one by its registered class name. From then on messages
 * change its state, and IsSwitchedOn reports it.
 */
#include "ai/level/event_switch.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

namespace {

// Longer names are cut to this length, so one of 130 characters loses its last four.
constexpr std::size_t kNameLength = 126;

}  // namespace

class CEventSwitch : public LevelObject {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        // Only the low 8 bits choose the message: 0x105 is handled as 5. Unknown ones leave the
        // state as it is.
        switch (message.ReadBits(32) & 0xFF) {
            case kObjectMessageUse: m_bOn = true; break;
            case kObjectMessageRelease: m_bOn = false; break;
            case kObjectMessageToggleSwitch: m_bOn = !m_bOn; break;
            default: break;
        }
        return 1;
    }
    bool IsSwitchedOn() const override { return m_bOn; }

private:
    bool m_bOn = false;
};
REGISTER_CLASS(CEventSwitch);

/// Levels may have it. It does nothing.
class CEventCounter : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override { return 0; }
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override { return 0; }
};
REGISTER_CLASS(CEventCounter);

HOBJECT CreateEventSwitch(std::string_view name) {
    const BaseClass* const created = g_pServer->CreateObject(g_pServer->FindClass("CEventSwitch"),
                                                             {.name = std::string(name.substr(0, kNameLength))});
    // An empty handle tells the caller that the server made no object.
    return created ? created->m_hObject : HOBJECT{};
}
