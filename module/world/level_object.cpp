/*
 * Turns the engine's numbered messages into virtual calls that level objects override, and filters
 * damage before it reaches them. The engine's base handles each engine message first and its
 * answer is returned, so an override can't change it. An object message goes the other way round:
 * a hit that counts reaches OnHit, then the base gets the whole message.
 */
#include "world/level_object.h"

#include "character/damage.h"
#include "character/find_character.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

std::uint32_t LevelObject::EngineMessageFn(EngineMessage message, void* data, float value) {
    const std::uint32_t answer = ::BaseClass::EngineMessageFn(message, data, value);
    switch (message) {
        case EngineMessage::PreCreate:
            OnPrecreate(*static_cast<ObjectCreateInfo*>(data), value == kCreatedFromLevel);
            break;
        case EngineMessage::InitialUpdate:
            // Noted before AllObjectsCreated is handled, which relies on it to skip an object out
            // of a saved match.
            m_bRestored = value == kCreatedFromSave;
            if (!m_bRestored) OnInitialUpdate();
            break;
        case EngineMessage::Update: OnUpdate(); break;
        case EngineMessage::AllObjectsCreated:
            if (!m_bRestored) OnAllObjectsCreated();
            break;
        default: break;
    }
    return answer;
}

std::uint32_t LevelObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reading moves the copy on, so the base below still gets the message from its start.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageDamage && IsHurtBy(sender)) {
        DamageStruct hit;
        hit.ReadFromMessage(body);
        OnHit(sender, hit);
    }
    return ::BaseClass::ObjectMessageFn(sender, message);
}

bool LevelObject::IsHurtBy(HOBJECT attacker) const { return !FindCharacterById(attacker); }

LTVector LevelObject::GetPosition() const {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return position;
}

LTRotation LevelObject::GetRotation() const {
    LTRotation rotation;
    g_pServer->GetRotation(m_hObject, rotation);
    return rotation;
}

void LevelObject::SetCreationMessage(MessageReader message) const { g_pServer->SetCreationMessage(m_hObject, message); }

void TellRule(MessageReader message, HOBJECT sender) {
    // Without a round manager the message is dropped, and the caller doesn't learn of it.
    if (g_pRoundMgr) g_pServer->SendToObject(message, sender, g_pRoundMgr->m_hObject);
}
