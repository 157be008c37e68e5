/*
 * Defines the level objects that report to the rule once the whole level exists. What they need is
 * read from the level in OnPrecreate; OnAllObjectsCreated then builds a creation message for
 * clients where there is one, and ends in the ActObject version, which tells the rule. A kind
 * given to the constructor sets some classes apart for IsType, while the others keep "ActObject".
 */
#include "world/act_object.h"

#include "protocol/game_objects.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/object_property.h"

namespace {

constexpr std::uint32_t kTriggerEvent = 1;  // what MSG_SC_GAMEOBJECT_TRIGGER_EVENT begins with

// These names must match the ones OnPrecreate reads.
constexpr PropertyDef kStringProperties[] = {
    LongInt("TriggerOption", 0, 0x60),
    Text("ActObject", "", kPropertyObject | 0x40),
    Text("TriggerEvent", "", 0x40),
};

// The order is part of the protocol: the place in this list plus 1 goes to the clients, so that
// "Carrier" is sent as 2.
constexpr const char* kModelTypes[] = {"AnimationDoor", "Carrier"};
constexpr PropertyDef kModelProperties[] = {
    LongInt("WorldActObjectOption", 0, 0x60),
    Text("ModelType", "AnimationDoor", kPropertyChoices | 0x40),
};
constexpr PropertyChoices kModelChoices[] = {{"ModelType", kModelTypes}};

struct WorldActObjectPlugin : ChoicePlugin {
    WorldActObjectPlugin() : ChoicePlugin(kModelChoices) {}
};

}  // namespace

REGISTER_CLASS(ActObject);

void ActObject::OnAllObjectsCreated() { TellRule(Pack(kObjectMessageActObject), m_hObject); }

class NavigationPoint : public ActObject {
public:
    NavigationPoint() : NavigationPoint("NavigationPoint") {}

protected:
    // The base keeps only a view of `kind`, so it must be a text that outlives the object, such as
    // a literal.
    explicit NavigationPoint(std::string_view kind) : ActObject(kind) {}

private:
    void OnAllObjectsCreated() override {
        TellRule(Pack(kObjectMessageNavigationPoint), m_hObject);
        // The rule hears of it twice, first as a navigation point and then as an ActObject.
        ActObject::OnAllObjectsCreated();
    }
};
REGISTER_CLASS(NavigationPoint);

// IsType compares the exact kind, so this one doesn't answer to "NavigationPoint" although it is
// derived from it.
struct AINaviPath : NavigationPoint {
    AINaviPath() : NavigationPoint("AINaviPath") {}
};
REGISTER_CLASS(AINaviPath);

struct CenterNaviPath : NavigationPoint {
    CenterNaviPath() : NavigationPoint("CenterNaviPath") {}
};
REGISTER_CLASS(CenterNaviPath);

struct TriggerWind : ActObject {};
REGISTER_CLASS(TriggerWind);

/// Starts an event of another object when it is triggered, which clients see to.
class StringOnTrigger : public TriggerWind {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        info.Read("ActObject", m_sTarget);
        info.Read("TriggerEvent", m_sEvent);
    }
    void OnAllObjectsCreated() override {
        MessageWriter message = Pack(MSG_SC_GAMEOBJECT_TRIGGER_EVENT);
        message.WriteBits(kTriggerEvent, 16);
        // The target is looked up here and not in OnPrecreate, when it might not have been created
        // yet.
        message.WriteObject(FindObjectByName(m_sTarget, m_hObject));
        message.WriteString(m_sEvent);
        SetCreationMessage(message);
        ActObject::OnAllObjectsCreated();
    }

    std::string m_sTarget, m_sEvent;
};
REGISTER_CLASS(StringOnTrigger, kStringProperties);

class WorldActObject : public ActObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        m_nModel = ReadChoice(info, "ModelType", kModelTypes, -1) + 1;
    }
    void OnAllObjectsCreated() override {
        MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
        message.WriteBits(kObjectModel, 16);
        message.WriteObject(m_hObject);
        message.WriteBits(static_cast<std::uint32_t>(m_nModel), 32);
        SetCreationMessage(message);
        ActObject::OnAllObjectsCreated();
    }

    int m_nModel = 0;  ///< 1 and up in the order of kModelTypes, 0 for none of them
};
REGISTER_CLASS(WorldActObject, kModelProperties, MakePlugin<WorldActObjectPlugin>);
