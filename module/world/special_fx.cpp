/*
 * Shows an effect at a level object, either once or as a loop, when messages or the start of a
 * match ask for it. Messages lead to TurnOn, TurnOff or GoToDefault, which work on m_State. An
 * effect shown once is sent to clients as an event. A loop is instead described in the creation
 * message and switched by two object flags. m_State is also what is saved and loaded.
 */
#include "world/special_fx.h"

#include "data/text_values.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/senders.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("FxName", "<none>", kPropertyChoices),
    Bool("Loop", true),
    Bool("SmoothShutdown", true),
    Bool("StartOn", true),
    Bool("OneTime"),
    Text("TargetObject", "", kPropertyObject),
    Bool("RemoveTarget"),  // once the effect has been shown
    Bool("SkyObject", false, 0x1),
    Text("WaveRealityOption", "None", kPropertyChoices),
    Text("WaveRealityOptionEnd", "E", kPropertyChoices),
    Bool("PostDrawTranslucent"),
};
constexpr PropertyChoices kChoices[] = {
    {"WaveRealityOption", kRealityOptions},
    {"WaveRealityOptionEnd", kRealityOptions},
};

struct SpecialFXPlugin : ChoicePlugin {
    SpecialFXPlugin() : ChoicePlugin(kChoices) {}
    bool PreHook(std::string_view resourcePath, std::string_view property, std::vector<std::string>& names) override {
        // Only effect names need the clients' files; the reality options come from the fixed lists
        // of the base class.
        if (property != "FxName") return ChoicePlugin::PreHook(resourcePath, property, names);
        names.emplace_back("<none>");
        return ListClientEffects(resourcePath, names);
    }
};

/// Flags of an effect, for the clients.
enum EffectFlag : std::uint32_t {
    kLoops = 0x1,
    kEndsAtOnce = 0x2,
    kInSky = 0x8,
    kAfterTranslucent = 0x1000,
};

// What clients get together with an object that shows an effect all the time.
constexpr std::uint32_t kLoopMessage = 10000;
constexpr std::uint32_t kRealityLoopMessage = 10002;

// Leaves out as it was if the property can't be read or isn't a known option, so the members keep
// their defaults "None" and "E".
void ReadRealityOption(const ObjectCreateInfo& info, std::string_view property, std::string& out) {
    std::string text;
    if (info.Read(property, text) && FindChoice(kRealityOptions, text) >= 0) out = text;
}

}  // namespace

REGISTER_CLASS(SpecialFX, kProperties, MakePlugin<SpecialFXPlugin>);

std::uint32_t SpecialFX::EngineMessageFn(EngineMessage message, void* data, float value) {
    const std::uint32_t answer = LevelObject::EngineMessageFn(message, data, value);
    // The base class has handled the message first, so this state follows its data in the stream.
    // Load must keep the same order.
    if (message == EngineMessage::Save) m_State.Write(*static_cast<MessageWriter*>(data));
    if (message == EngineMessage::Load) {
        m_State.Read(*static_cast<MessageReader*>(data));
        // The mask covers the whole word, so all main flags of an effect that is shown once are
        // cleared after loading.
        if (!m_State.m_bLoop) g_pCommon->SetFlags(m_hObject, FlagWord::Main, 0, 0xFFFFFFFF);
    }
    return answer;
}

std::uint32_t SpecialFX::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    switch (message.ReadBits(8)) {
        case kObjectMessageOn: TurnOn(); break;
        case kObjectMessageOff: TurnOff(); break;
        // For an effect shown once, the first toggle plays it, the second only clears m_bOn, and
        // the third plays it again.
        case kObjectMessageToggle: m_State.m_bOn ? TurnOff() : TurnOn(); break;
        case kObjectMessageMatchStart: GoToDefault(); break;
        case kObjectMessageReset:
            if (sender) GoToDefault();  // what had switched it on is whole again
            break;
        default: break;
    }
    return 1;
}

void SpecialFX::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    if (!isFromLevel) return;
    std::string effect;
    info.Read("FxName", effect);
    m_State.m_Effect = ToLowerCopy(effect);
    info.Read("Loop", m_State.m_bLoop);
    info.Read("StartOn", m_State.m_bStartOn);
    info.Read("OneTime", m_State.m_bOneTime);
    ReadValue(info, "TargetObject", m_State.m_TargetName);
    info.Read("RemoveTarget", m_State.m_bRemoveTarget);
    ReadRealityOption(info, "WaveRealityOption", m_sRealityOption);
    ReadRealityOption(info, "WaveRealityOptionEnd", m_sRealityOptionEnd);

    bool isSmooth = true, isInSky = false, isAfterTranslucent = false;
    info.Read("SmoothShutdown", isSmooth);
    info.Read("SkyObject", isInSky);
    info.Read("PostDrawTranslucent", isAfterTranslucent);
    // SmoothShutdown works the other way round: its absence sets a bit. Loop and SmoothShutdown
    // alone give 0x1; Loop and SkyObject without SmoothShutdown give 0x1 + 0x2 + 0x8 = 0xB.
    m_State.m_nFlags = (m_State.m_bLoop ? kLoops : 0u) | (isSmooth ? 0u : kEndsAtOnce) | (isInSky ? kInSky : 0u) |
                       (isAfterTranslucent ? kAfterTranslucent : 0u);
}

void SpecialFX::OnInitialUpdate() { g_pServer->SetActive(m_hObject, false); }

void SpecialFX::OnAllObjectsCreated() {
    // The target may be created after this object, so its name can only be looked up now. From
    // here on the handle stands for it, and the name is emptied.
    m_State.m_hTarget = FindObjectByName(m_State.m_TargetName, m_hObject);
    m_State.m_TargetName = "";
    if (m_State.m_bStartOn) TurnOn();
    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
}

/// One that is shown once has passed.
void SpecialFX::GoToDefault() {
    if (m_State.m_bLoop) m_State.m_bStartOn ? TurnOn() : TurnOff();
}

void SpecialFX::TurnOn() {
    // An effect shown once plays at each call, even if m_bOn is set already. A loop that is on
    // isn't started again.
    if (!m_State.m_bLoop)
        ShowOnce();
    else if (!m_State.m_bOn)
        StartLoop();
    m_State.m_bOn = true;
    PrintLogMsg(kLogEffectOn);
}

void SpecialFX::TurnOff() {
    if (!m_State.m_bOn) return;
    // Only the flags go; the creation message stays until StartLoop builds a new one.
    if (m_State.m_bLoop) SetLoopFlags(false);
    m_State.m_bOn = false;
    PrintLogMsg(kLogEffectOff);
}

void SpecialFX::ShowOnce() {
    // Played before either removal, since it is given the handles of both objects.
    PlayClientFX(m_State.m_Effect, m_hObject, m_State.m_hTarget, nullptr, nullptr, nullptr, m_State.m_nFlags);
    if (m_State.m_bOneTime) g_pServer->RemoveObject(m_hObject);
    if (m_State.m_bRemoveTarget) g_pServer->RemoveObject(m_State.m_hTarget);
}

void SpecialFX::StartLoop() {
    // The first option stands for none. The choice decides the layout of the whole message: with
    // reality come two option strings, effect, flags and target; without it effect, flags, a byte
    // for the target and, if that is 1, the target and its position. A reader must follow the same
    // order.
    const bool hasReality = m_sRealityOption != kRealityOptions[0];
    MessageWriter message;
    message.WriteBits(hasReality ? kRealityLoopMessage : kLoopMessage, 16);
    if (hasReality) {
        message.WriteString(m_sRealityOption);
        message.WriteString(m_sRealityOptionEnd);
    }
    message.WriteString(m_State.m_Effect);
    message.WriteBits(m_State.m_nFlags, 32);
    if (hasReality) {
        message.WriteObject(m_State.m_hTarget);
    } else {
        LTVector place;
        // The call also tests whether there is a target: if it fails, a zero byte ends the
        // message.
        const bool hasTarget = g_pServer->GetPosition(m_State.m_hTarget, place);
        message.WriteBits(hasTarget, 8);
        if (hasTarget) {
            message.WriteObject(m_State.m_hTarget);
            message.WritePosition(place);
        }
    }
    SetCreationMessage(message);
    SetLoopFlags(true);
}

void SpecialFX::SetLoopFlags(bool on) const {
    // The flag is its own mask, so the other bits of both words stay as they are.
    for (const auto& [word, flag] : {std::pair{FlagWord::Main, 0x1000000u}, {FlagWord::User, 0x800000u}})
        g_pCommon->SetFlags(m_hObject, word, on ? flag : 0, flag);
}
