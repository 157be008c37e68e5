// What a level designer sets of a trigger.
#include "data/text_values.h"
#include "protocol/message_class.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/object_property.h"
#include "world/trigger.h"

namespace {

// The names must match those that ReadProperties asks for. With the defaults a full turn takes 90
// updates of 0.0333 seconds, about 3 seconds.
constexpr PropertyDef kProperties[] = {
    Bool("StartOn", true),  // players can use it
    Text("TriggerType", "Switch", kPropertyChoices),
    Text("TriggerModelLever", "", kPropertyObject),
    Text("TriggerModelOn", "", kPropertyObject),
    Text("TriggerModelOff", "", kPropertyObject),
    Text("TriggerEffectOn", "", kPropertyObject),  // nobody shows these two
    Text("TriggerEffectOff", "", kPropertyObject),
    Text("TargetObj0", "", kPropertyObject),
    Text("TargetObj1", "", kPropertyObject),
    Text("LinkTriggerObj", "", kPropertyObject),  // is used together with it
    Text("LeverSoundName", "", kPropertyFile),
    Text("OnSoundName", "", kPropertyFile),
    Text("OffSoundName", "", kPropertyFile),
    Real("UpdateRate", 0.0333f),  // seconds
    Real("MaxLeverAngle", 90),
    Real("MovePerUpdate", 1),  // degrees
    Vector("HingeOffset"),
    Vector("LeverAxis"),
    Text("UIGuideTextPath", "", kPropertyFile),
};

// In the order of Trigger::Type, because the choice that is read goes straight into m_nType and is
// compared with that enum.
constexpr const char* kTypes[] = {"Switch", "Lever", "Actuator"};
constexpr PropertyChoices kChoices[] = {{"TriggerType", kTypes}};

struct CTriggerPlugin : ChoicePlugin {
    CTriggerPlugin() : ChoicePlugin(kChoices) {}
};

}  // namespace

REGISTER_CLASS(Trigger, kProperties, MakePlugin<CTriggerPlugin>);

void Trigger::ReadProperties(ObjectCreateInfo& info) {
    info.modelFile = info.name;  // the level keeps its brushes by name
    // kSwitch is the fallback when the level gives no usable choice.
    m_nType = ReadChoice(info, "TriggerType", kTypes, kSwitch);
    info.Read("StartOn", m_bStartsEnabled);
    // The two part later: messages change m_bEnabled, while m_bStartsEnabled keeps the level's
    // value for the next match start.
    m_bEnabled = m_bStartsEnabled;
    ReadText(info, "TargetObj0", m_Targets[0].m_sName);
    ReadText(info, "TargetObj1", m_Targets[1].m_sName);
    ReadText(info, "LinkTriggerObj", m_Targets[kLinkedTrigger].m_sName);
    ReadText(info, "TriggerModelLever", m_Models[kModelLever].m_sName);
    ReadText(info, "TriggerModelOn", m_Models[kModelOn].m_sName);
    ReadText(info, "TriggerModelOff", m_Models[kModelOff].m_sName);
    ReadText(info, "LeverSoundName", m_sSounds[kSoundLever]);
    ReadText(info, "OnSoundName", m_sSounds[kSoundOn]);
    ReadText(info, "OffSoundName", m_sSounds[kSoundOff]);
    info.Read("MaxLeverAngle", m_fAngle);
    info.Read("HingeOffset", m_vHingeOffset);
    info.Read("LeverAxis", m_vLeverAxis);
    info.Read("UpdateRate", m_fInterval);
    info.Read("MovePerUpdate", m_fAngleStep);
    std::string guide;
    info.Read("UIGuideTextPath", guide);
    ParseGuideIndex(guide);
    // The lever starts fully off, with the whole angle still to go. This has to follow the reading
    // of MaxLeverAngle.
    m_fAngleLeft = m_fAngle;
}

/// Of a picture file: 12 for "…/TRIGGER_GUIDEUI_12.DTX".
void Trigger::ParseGuideIndex(std::string_view path) {
    constexpr std::string_view kPrefix = "trigger_guideui_";
    constexpr std::string_view kEnding = ".dtx";
    // Lower case first, so the search doesn't depend on how the level spells the path. The example
    // then shrinks to "12.dtx" and to "12".
    std::string number = ToLowerCopy(path);
    const std::size_t prefix = number.find(kPrefix);
    // Without the prefix or the ending the index stays 0.
    if (prefix == std::string::npos) return;
    number.erase(0, prefix + kPrefix.size());
    const std::size_t ending = number.find(kEnding);
    if (ending != std::string::npos) m_nGuideIndex = ParseInt(number.erase(ending, kEnding.size()));
}

// Names can be turned into handles only now, as a target may be created after the trigger that
// names it.
void Trigger::OnAllObjectsCreated() {
    for (std::array<Link, 3>* const links : {&m_Models, &m_Targets})
        for (Link& link : *links) link.m_hObject = FindObjectByName(link.m_sName, m_hObject);
    // Taken once, before anything has moved, because TurnLever uses this pose as its fixed
    // reference. Only the first target counts for it.
    g_pServer->GetPosition(m_Targets[0].m_hObject, m_vBasePosition);
    g_pServer->GetRotation(m_Targets[0].m_hObject, m_rBaseRotation);

    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    for (const int target : {0, 1})
        g_pServer->SendToObject(Pack(kObjectMessageLinkDoor), m_hObject, m_Targets[target].m_hObject);
    SendCreateMessage();
}

// The index goes out as a full 32 bits, so whoever reads the message has to take the same width.
void Trigger::SendCreateMessage() {
    MessageWriter message = Pack(MSG_SC_TRIGGER);
    message.WriteBits(static_cast<std::uint32_t>(m_nGuideIndex), 32);
    g_pServer->SetCreationMessage(m_hObject, message);
}
