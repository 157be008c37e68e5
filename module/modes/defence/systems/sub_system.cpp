/*
 * Turns engine and object messages into the Update and OnNotice hooks of a defence sub-system,
 * then hands each message on to the base class.
 */
#include "modes/defence/systems/sub_system.h"

#include "protocol/object_messages.h"
#include "shell/globals.h"

std::uint32_t AI2SubSystem::EngineMessageFn(EngineMessage message, void* data, float value) {
    constexpr float kEveryFrame = 0.001f;
    if (message == EngineMessage::Update) Update(g_pServer->FrameTime());
    // An object gets an update only when it has asked for one: the first request comes once the
    // level's objects exist, and each update asks for the next.
    if (message == EngineMessage::Update || message == EngineMessage::AllObjectsCreated)
        g_pServer->SetNextUpdate(m_hObject, kEveryFrame);
    return CGameRuleSubSystem::EngineMessageFn(message, data, value);
}

std::uint32_t AI2SubSystem::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // The reading is done on a copy, so the base class gets the message from its beginning.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageNotice) {
        const std::uint32_t code = body.ReadBits(32);
        OnNotice(code, body);
    }
    return CGameRuleSubSystem::ObjectMessageFn(sender, message);
}
