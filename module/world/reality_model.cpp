/*
 * Gathers the model, reality option, flags, effects and sound of a level object into one
 * RealityModel and hands it to clients. The properties are read while the object is being created.
 * Once all of the level's objects exist, the object's handle, position and rotation are added and
 * the whole is packed as its creation message. Nothing is sent again later.
 */
#include "protocol/scenery.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("ObjectName", "", kPropertyFile),
    Text("RealityOption", "None", kPropertyChoices),
    Bool("Loop", true),
    Bool("NoLight", true),
    Text("ObjectEffect1", "", kPropertyFile),
    Text("ObjectEffect2", "", kPropertyFile),
    Text("ObjectEffect3", "", kPropertyFile),
    Text("ObjectEffect4", "", kPropertyFile),
    Text("ObjectEffect5", "", kPropertyFile),
    Text("SoundEvent", "", kPropertyFile),
    LongInt("DelayTime"),
    Bool("DelayTimeCycle", true),
};
constexpr PropertyChoices kChoices[] = {{"RealityOption", kRealityOptions}};
struct WorldRealityModelPlugin : ChoicePlugin {
    WorldRealityModelPlugin() : ChoicePlugin(kChoices) {}
};

// In the order of the message.
constexpr const char* kOptions[] = {"Loop", "NoLight", "DelayTimeCycle"};
// The sound shares the effects' array as its last element, so it lands at index 5 of m_Effects.
constexpr const char* kEffects[] = {"ObjectEffect1", "ObjectEffect2", "ObjectEffect3",
                                    "ObjectEffect4", "ObjectEffect5", "SoundEvent"};

}  // namespace

/// A model that clients show with effects and a sound, if their reality option says so.
class WorldRealityModel : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Added to the flags already there, and also for an object that doesn't come from the
        // level.
        info.flags |= kFlagForClients;
        ReadValue(info, "ObjectName", m_Model.m_Model);
        ReadValue(info, "RealityOption", m_Model.m_RealityOption);
        ReadValues(info, kOptions, m_Model.m_bOptions);
        info.Read("DelayTime", m_Model.m_nDelay);
        ReadValues(info, kEffects, m_Model.m_Effects);
    }
    void OnAllObjectsCreated() override {
        // These three come from the object itself, not from its properties, and must be filled in
        // before Pack copies the model into the message.
        m_Model.m_hObject = m_hObject;
        m_Model.m_vPosition = GetPosition();
        m_Model.m_rRotation = GetRotation();
        SetCreationMessage(Pack(MSG_SC_WORLDREALITY_OBJECT, m_Model));
    }

    RealityModel m_Model;
};
REGISTER_CLASS(WorldRealityModel, kProperties, MakePlugin<WorldRealityModelPlugin>);
