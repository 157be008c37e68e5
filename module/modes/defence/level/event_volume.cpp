/*
 * Passes on what enters and leaves a box in the level to a trigger object, which decides who
 * counts and what follows. A volume reads its trigger's name before it is created, turns it into a
 * handle once all objects exist, and looks the trigger up by that handle at every call. Of the two
 * triggers here, one reports a monster's arrival and the other sends the object a jump message
 * with the box's measures.
 */
#include "modes/defence/level/event_volume.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/utils.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kVolumeProperties[] = {
    Text("TriggerEventName"),
};

}  // namespace

REGISTER_CLASS(AI2EventVolume, kVolumeProperties);
REGISTER_CLASS(AI2EventVolumeTrigger);

// ---- The volume

void AI2EventVolume::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    info.Read("TriggerEventName", m_strTrigger);
    WaveVolume::OnPrecreate(info, createdFrom);
}

void AI2EventVolume::OnAllObjectsCreated() {
    // The name can be resolved only now, because the trigger may be created later than the volume.
    m_hTrigger = FindObjectByName(m_strTrigger, m_hObject);
    g_pServer->GetPosition(m_hObject, m_vPosition);
    g_pPhysics->GetDims(m_hObject, m_vDims);
    WaveVolume::OnAllObjectsCreated();
}

AI2EventVolumeTrigger* AI2EventVolume::FindTrigger() const { return FindObject<AI2EventVolumeTrigger>(m_hTrigger); }

bool AI2EventVolume::CanEnter(HOBJECT object) {
    const AI2EventVolumeTrigger* const trigger = FindTrigger();
    return trigger && trigger->CanEnter(object);
}

void AI2EventVolume::OnEnter(HOBJECT object, float /*force*/) {
    if (AI2EventVolumeTrigger* const trigger = FindTrigger()) trigger->OnEnter(object, *this);
}

void AI2EventVolume::OnLeave(HOBJECT object) {
    if (AI2EventVolumeTrigger* const trigger = FindTrigger()) trigger->OnLeave(object);
}

// ---- What happens there

void AI2EventVolumeTrigger::OnAllObjectsCreated() { g_pServer->SetNextUpdate(m_hObject, 0); }

namespace {

/// Here a monster reaches what the players defend.
class AI2EventVolumeTrigger_Finish : public AI2EventVolumeTrigger {
    bool CanEnter(HOBJECT object) const override { return HasObjectKindFlags(kKindMonster, object); }
    void OnEnter(HOBJECT object, const AI2EventVolume&) override {
        // The same message goes to the monster itself and to the rule, so that both can act on the
        // arrival.
        g_pServer->SendToObject(Pack(kObjectMessageFinishReached), {}, object);
        TellRule(Pack(kObjectMessageFinishReached), {});
    }
};
REGISTER_CLASS(AI2EventVolumeTrigger_Finish);

class AI2EventVolumeTrigger_Jump : public AI2EventVolumeTrigger {
    void OnEnter(HOBJECT object, const AI2EventVolume& volume) override {
        // The message names the volume as its sender, not this trigger, and carries the position
        // and size that the volume stored when the level began.
        g_pServer->SendToObject(Pack(JumpMessage{.m_vPosition = volume.m_vPosition, .m_vDims = volume.m_vDims}),
                                volume.m_hObject, object);
    }
};
REGISTER_CLASS(AI2EventVolumeTrigger_Jump);

}  // namespace

bool HasFinishVolume() {
    // Goes by the triggers that volumes really lead to. A finish trigger that no volume names
    // doesn't count, and a volume without a trigger is passed over, since a dynamic_cast of null
    // gives null.
    return LevelList<AI2EventVolume>::Find([](const AI2EventVolume& volume) {
               return dynamic_cast<AI2EventVolumeTrigger_Finish*>(volume.FindTrigger()) != nullptr;
           }) != nullptr;
}
