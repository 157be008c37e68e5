/*
 * Connects boxes in a level with separate trigger objects that say what happens in them. A volume
 * reads its trigger's name, looks the object up once all exist, and from then on passes entering
 * and leaving on to it together with its own place. The trigger decides who may enter and answers
 * with messages, to the one who entered or to the round.
 */
#include "modes/ai2/level/event_volume.h"

#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/utils.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("TriggerEventName"),
};

/// A monster that gets here has got through to the core.
class AI2EventVolumeTrigger_Finish : public AI2EventVolumeTrigger {
    bool CanEnter(HOBJECT object) override { return HasObjectKindFlags(kKindMonster, object); }

    void OnEnter(HOBJECT object, float, const EventPlace&) override {
        const MessageWriter message = Pack(kObjectMessageFinishReached);
        // The monster and the round's object get the same message; without a round manager only
        // the monster does.
        g_pServer->SendToObject(message, {}, object);
        if (g_pRoundMgr) g_pServer->SendToObject(message, {}, g_pRoundMgr->m_hObject);
    }
};

/// From here monsters jump.
class AI2EventVolumeTrigger_Jump : public AI2EventVolumeTrigger {
    void OnEnter(HOBJECT object, float, const EventPlace& place) override {
        g_pServer->SendToObject(Pack(JumpMessage{.m_vPosition = place.position, .m_vDims = place.dims}), place.volume,
                                object);
    }
};

}  // namespace

REGISTER_CLASS(AI2EventVolume, kProperties);
REGISTER_CLASS(AI2EventVolumeTrigger);
REGISTER_CLASS(AI2EventVolumeTrigger_Finish);
REGISTER_CLASS(AI2EventVolumeTrigger_Jump);

// --- The volume

void AI2EventVolume::ReadProp(ObjectCreateInfo& info) {
    info.Read("TriggerEventName", m_strTrigger);
    WaveVolume::ReadProp(info);
}

void AI2EventVolume::OnAllObjectsCreated() {
    // Only now is the named object sure to exist, whatever the order of creation. Without a name
    // the handle stays empty, and CanEnter turns everybody away.
    if (!m_strTrigger.empty()) m_hTrigger = FindObjectByName(m_strTrigger, m_hObject);
    // Read once: triggers get the place as it was when the level began.
    m_Place.volume = m_hObject;
    g_pServer->GetPosition(m_hObject, m_Place.position);
    g_pServer->GetRotation(m_hObject, m_Place.rotation);
    g_pPhysics->GetDims(m_hObject, m_Place.dims);
    WaveVolume::OnAllObjectsCreated();
}

AI2EventVolumeTrigger* AI2EventVolume::GetTrigger() const {
    // Looked up anew each time, so a trigger that has been removed gives null instead of a
    // dangling pointer. An object of another class under that name gives null as well.
    return dynamic_cast<AI2EventVolumeTrigger*>(g_pServer->ObjectOf(m_hTrigger));
}

bool AI2EventVolume::CanEnter(HOBJECT object) {
    AI2EventVolumeTrigger* const trigger = GetTrigger();
    return trigger && trigger->CanEnter(object);
}

void AI2EventVolume::OnEnter(HOBJECT object, float force) {
    if (AI2EventVolumeTrigger* const trigger = GetTrigger()) trigger->OnEnter(object, force, m_Place);
}

void AI2EventVolume::OnLeave(HOBJECT object) {
    if (AI2EventVolumeTrigger* const trigger = GetTrigger()) trigger->OnLeave(object);
}

// --- The triggers

std::uint32_t AI2EventVolumeTrigger::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated) OnAllObjectsCreated();
    return BaseClass::EngineMessageFn(message, data, value);
}

void AI2EventVolumeTrigger::OnAllObjectsCreated() { g_pServer->SetNextUpdate(m_hObject, 0); }
