/*
 * Waits until a living player of the wanted team touches a box, counts down, and then carries out
 * up to four actions, each after a further delay if it has one. Update drives all of this by
 * polling: it advances the delays of the actions, then the trigger's own countdown, and looks for
 * players only while that is idle and the trigger hasn't fired. Fire and the delays both end in
 * Act, which either starts a delay or does the work. Reset makes the trigger ready again, and the
 * clients learn the state through PackInfo.
 */
#include "world/delay_trigger.h"

#include "character/find_character.h"
#include "protocol/level_events.h"
#include "protocol/notices.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/character_box.h"
#include "world/door.h"
#include "world/object_property.h"

#include <utility>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("ActionType1", "None", kPropertyChoices),
    Text("ActionType2", "None", kPropertyChoices),
    Text("ActionType3", "None", kPropertyChoices),
    Text("ActionType4", "None", kPropertyChoices),
    Real("DelayTime", 5),  // all times are seconds
    Text("TargetTeam", "All", kPropertyChoices),
    Text("CollisionBox", "", kPropertyObject),
    Text("SoundName", "", kPropertyFile),
    Real("SoundDelayTime"),
    Text("TargetDoor", "", kPropertyObject),
    Real("DoorDelayTime"),
    LongInt("MessageIndex", -1),
    Real("MessageDelayTime"),
    Real("MessageShowTime", 3),
    Vector("MessageColor", {255, 255, 255}),
    Text("EffectName", "", kPropertyFile),
    Real("EffectDelayTime"),
};

constexpr const char* kActions[] = {"None", "PlaySound", "OpenDoor", "ShowMessage", "PlayEffect"};
// The first two stand at the numbers of their teams, with which the box test compares; "All" has
// no number of its own.
constexpr const char* kTeams[] = {"BL", "GR", "All"};
constexpr int kAllTeams = 2;

constexpr PropertyChoices kChoices[] = {
    {"ActionType1", kActions}, {"ActionType2", kActions}, {"ActionType3", kActions},
    {"ActionType4", kActions}, {"TargetTeam", kTeams},
};

struct DelayTriggerPlugin : ChoicePlugin {
    DelayTriggerPlugin() : ChoicePlugin(kChoices) {}
};

// Sets only how finely time is checked. The countdowns measure real milliseconds, so a late update
// doesn't lengthen them.
constexpr float kUpdateInterval = 0.02f;
constexpr std::size_t kFileLength = 127;

std::uint32_t PackColor(const LTVector& color) {
    // Starts with full alpha and moves it up by 8 bits for each part: {255, 128, 0} becomes
    // 0xFFFF8000. Parts must lie within 0 to 255, or they spill into their neighbours.
    std::uint32_t packed = 255;
    for (const float part : {color.x, color.y, color.z})
        packed = packed * 256 + static_cast<std::uint32_t>(TruncateToInt32(part));
    return packed;
}

}  // namespace

REGISTER_CLASS(DelayTrigger, kProperties, MakePlugin<DelayTriggerPlugin>);

DelayTrigger::DelayTrigger() = default;
DelayTrigger::~DelayTrigger() = default;

std::uint32_t DelayTrigger::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        // Unlike the other messages handled here, this one goes on to the base class afterwards.
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags |= 0x1200000;
            info.flags2 |= 0x80;
            info.objectType = ObjectType::Plain;
            if (value == kCreatedFromLevel) ReadProperties(info);
            break;
        }
        case EngineMessage::InitialUpdate: g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); return 1;
        case EngineMessage::Update: Update(); return 1;
        case EngineMessage::AllObjectsCreated: OnAllObjectsCreated(); return 1;
        default: break;
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t DelayTrigger::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    switch (message.ReadBits(32) & 0xFF) {
        case kObjectMessageReset: Reset(); break;
        case kObjectMessageStateRequest:
            if (const HCLIENT client = GetClientOf(FindCharacterById(sender)))
                SendToClient(PackInfo(MSG_SC_DELAYTRIGGER_INFO), client);
            break;
    }
    return 1;
}

void DelayTrigger::ReadProperties(const ObjectCreateInfo& info) {
    // "None" is 0 and gets dropped; the other names follow the order of Action one place later, so
    // "OpenDoor", 2, becomes kOpenDoor, 1. Both orders must change together.
    for (const char* const property : {"ActionType1", "ActionType2", "ActionType3", "ActionType4"})
        if (const int action = ReadChoice(info, property, kActions, 0)) m_Actions.push_back(Action(action - 1));
    info.Read("DelayTime", m_fDelay);
    const int team = ReadChoice(info, "TargetTeam", kTeams, kAllTeams);
    // For "All" the member keeps kNoTeam, which the box test takes as any team.
    if (team != kAllTeams) m_nTargetTeam = static_cast<std::uint8_t>(team);
    ReadText(info, "CollisionBox", m_sCollisionBox);
    ReadText(info, "SoundName", m_sSound, kFileLength);
    info.Read("SoundDelayTime", m_Delays[kPlaySound].m_fSeconds);
    ReadText(info, "TargetDoor", m_sTargetDoor);
    info.Read("DoorDelayTime", m_Delays[kOpenDoor].m_fSeconds);
    info.Read("MessageIndex", m_nMessage);
    info.Read("MessageDelayTime", m_Delays[kShowMessage].m_fSeconds);
    info.Read("MessageShowTime", m_fMessageTime);
    LTVector color;
    if (info.Read("MessageColor", color)) m_nMessageColor = PackColor(color);
    ReadText(info, "EffectName", m_sEffect, kFileLength);
    info.Read("EffectDelayTime", m_Delays[kPlayEffect].m_fSeconds);
}

void DelayTrigger::OnAllObjectsCreated() {
    // Names can be looked up only now that the other objects of the level exist. Place and size of
    // the box are stored, so the trigger doesn't follow a box that moves.
    m_hTargetDoor = FindObjectByName(m_sTargetDoor, m_hObject);
    m_hCollisionBox = FindObjectByName(m_sCollisionBox, m_hObject);
    g_pServer->GetPosition(m_hCollisionBox, m_vBoxPosition);
    g_pPhysics->GetDims(m_hCollisionBox, m_vBoxDims);
    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    g_pServer->SetCreationMessage(m_hObject, PackInfo(MSG_SC_DELAYTRIGGER));
}

// ---- Time

void DelayTrigger::Countdown::Start(float seconds) {
    m_fSecondsLeft = seconds;
    // Without this the first check would also subtract the time since the countdown last ran.
    m_nLastUpdate = g_pServer->Milliseconds();
}

// Answers true once for each start, since reaching the end sets the time to 0, the mark of an idle
// countdown. With 0.05 seconds left and 20 ms between calls, 0.03 and 0.01 remain, and the third
// call answers true.
bool DelayTrigger::Countdown::RunsOut() {
    if (m_fSecondsLeft == 0) return false;
    const std::uint32_t now = g_pServer->Milliseconds();
    // The unsigned difference stays right when the millisecond counter wraps around.
    m_fSecondsLeft -= static_cast<float>(now - std::exchange(m_nLastUpdate, now)) * 0.001f;
    if (m_fSecondsLeft > 0) return false;
    m_fSecondsLeft = 0;
    return true;
}

void DelayTrigger::Update() {
    for (std::size_t i = 0; i < kActionCount; ++i) {
        if (!m_Delays[i].m_Countdown.RunsOut()) continue;
        // Must be set before Act, which would otherwise start the same delay again.
        m_Delays[i].m_bOver = true;
        Act(Action(i));
    }
    // A running countdown goes on even if the player leaves the box. After firing, m_bFired keeps
    // a new one from starting until Reset.
    if (m_Countdown.RunsOut())
        Fire();
    else if (!m_bFired && m_Countdown.m_fSecondsLeft == 0 && IsSomebodyThere())
        m_Countdown.Start(m_fDelay);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void DelayTrigger::Reset() {
    m_Countdown = {};
    m_bFired = false;
    // Keeps the configured seconds and puts the countdown and m_bOver back to their defaults, so a
    // delay that was still running is dropped.
    for (Delay& delay : m_Delays) delay = {.m_fSeconds = delay.m_fSeconds};
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    SendToClient(PackInfo(MSG_SC_DELAYTRIGGER_INFO), {});
}

bool DelayTrigger::IsSomebodyThere() const {
    return m_hCollisionBox && IsCharacterInBox(BoxAround(m_vBoxPosition, m_vBoxDims), m_nTargetTeam);
}

// ---- Acting

void DelayTrigger::Fire() {
    // Set before the state is sent, so that the clients see the trigger as fired, even if some
    // actions still wait for their delays.
    m_bFired = true;
    for (const Action action : m_Actions) Act(action);
    SendToClient(PackInfo(MSG_SC_DELAYTRIGGER_INFO), {});
}

bool DelayTrigger::HasWhatItTakes(Action action) const {
    switch (action) {
        case kPlaySound: return !m_sSound.empty();
        case kOpenDoor: return static_cast<bool>(m_hTargetDoor);
        case kShowMessage: return m_nMessage != -1;
        case kPlayEffect: return !m_sEffect.empty();
    }
    return false;
}

void DelayTrigger::Act(Action action) {
    // An action without its sound, door, text or effect ends here and doesn't even start a delay.
    if (!HasWhatItTakes(action)) return;
    Delay& delay = m_Delays[action];
    // Puts the action off if it has a delay that neither runs nor is over. When Update calls again
    // after the delay, m_bOver leads past this to the action itself.
    if (delay.m_fSeconds > 0 && delay.m_Countdown.m_fSecondsLeft == 0 && !delay.m_bOver)
        return delay.m_Countdown.Start(delay.m_fSeconds);

    switch (action) {
        case kPlaySound:
            // The handle is enough, as the name of the sound was already in PackInfo; the effect
            // below works alike.
            SendToClient(Pack(MSG_SC_DELAYTRIGGER_PLAYSOUND, ObjectNotice{.m_hObject = m_hObject}), {});
            break;
        case kOpenDoor: {
            MessageWriter message = Pack(kObjectMessageUse);
            message.WriteBits(Door::kOpening, 8);
            g_pServer->SendToObject(message, m_hObject, m_hTargetDoor);
            break;
        }
        case kShowMessage:
            SendToClient(Pack(MSG_SC_DELAYTRIGGER_SHOWMESSAGE,
                              GAMEPROTO_SC_DELAYTRIGGER_SHOWMESSAGE{
                                  .m_nMessage = m_nMessage, .m_fSeconds = m_fMessageTime, .m_nColor = m_nMessageColor}),
                         {});
            break;
        case kPlayEffect:
            SendToClient(Pack(MSG_SC_DELAYTRIGGER_PLAYEFFECT, ObjectNotice{.m_hObject = m_hObject}), {});
            break;
    }
}

// One layout serves the creation message, the answer to a client and the news to all. The creation
// message holds the state from when the level was set up; later states travel as
// MSG_SC_DELAYTRIGGER_INFO.
MessageWriter DelayTrigger::PackInfo(MessageNumber number) const {
    return Pack(number, GAMEPROTO_SC_DELAYTRIGGER_INFO{.m_hTrigger = m_hObject,
                                                       .m_fSecondsLeft = m_Countdown.m_fSecondsLeft,
                                                       .m_bFired = m_bFired,
                                                       .m_Sound = m_sSound,
                                                       .m_Effect = m_sEffect});
}
