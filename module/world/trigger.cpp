/*
 * Turns use, release and round messages into a small state machine (off, turning on, on, turning
 * off) and animates a lever while the state changes. OnUse and OnRelease filter the request, Use
 * and Release pick the direction, and Update moves m_fAngleLeft by one step per tick until it
 * reaches an end. A switch tells its targets at once, a lever only when it has turned all the way.
 * Clients learn of it through PackInfo and ApplyOnOff. ReadProperties and OnAllObjectsCreated must
 * have filled the names, angles and handles before any of this runs.
 */
#include "world/trigger.h"

#include "character/find_character.h"
#include "character/senders.h"
#include "protocol/world_machines.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/door.h"

#include <algorithm>

namespace {

constexpr float kReach = 1000;  // cm

const Door* AsDoor(HOBJECT object) { return FindObject<Door>(object); }

}  // namespace

Trigger::Trigger() = default;
Trigger::~Trigger() = default;

// PreCreate goes on to the parent after the type and flags are set. The four cases that return 1
// end here, so the parent doesn't see them.
std::uint32_t Trigger::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::WorldModel;
            info.flags = kFlagVisible | kFlagSolid;
            if (value == kCreatedFromLevel) ReadProperties(info);
            break;
        }
        case EngineMessage::InitialUpdate: g_pServer->SetNextUpdate(m_hObject, m_fInterval); return 1;
        case EngineMessage::Update: Update(); return 1;
        case EngineMessage::AllObjectsCreated: OnAllObjectsCreated(); return 1;
        case EngineMessage::PublishToSpectators: g_pServer->SendToSpectatingServer(PackInfo()); return 1;
        default: break;
    }
    return ::BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t Trigger::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    switch (body.ReadBits(32) & 0xFF) {
        case kObjectMessageReset: Reset(); break;
        // Undoes what enable and disable messages did during the last match.
        case kObjectMessageMatchStart: SetEnabled(m_bStartsEnabled); break;
        case kObjectMessageStateRequest:
            if (const HCLIENT client = GetClientOf(FindCharacterById(sender))) SendToClient(PackInfo(), client);
            break;
        case kObjectMessageUse: OnUse(sender, body.ReadBits(1) != 0); break;
        case kObjectMessageRelease: OnRelease(sender, body.ReadBits(1) != 0); break;
        case kObjectMessageDisableTrigger: SetEnabled(false); break;
        case kObjectMessageEnableTrigger: SetEnabled(true); break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

// ---- Being used

/// Targets can be triggers whose targets lead back here: that use is none.
void Trigger::OnUse(HOBJECT user, bool forwards) {
    // SwitchTargets and TellLinkedTrigger run inside this call, so a loop of triggers comes back
    // here while m_bInUse is still set and stops.
    if (m_bInUse) return PrintLog(PrintLevel::Error, "%s: it is its own target", g_pServer->ObjectName(m_hObject));
    // Only characters can be refused. A use that comes from another trigger works even when this
    // one is disabled or its door is blocked.
    if (IsCharacterObject(user) && IsUseRefused()) return;
    if (!IsObjectInSite(user, kModelOn)) return;

    m_bInUse = true;
    if (forwards) TellLinkedTrigger(kObjectMessageUse);
    Use(user);
    g_pServer->SetNextUpdate(m_hObject, m_fInterval);
    m_bInUse = false;
}

// A switch can be reversed halfway: with 60 of 90 degrees left it goes back only the 30 it has
// turned, because m_fAngleLeft is kept. A lever or actuator takes one user at a time and, once on,
// ignores further use until Reset.
void Trigger::Use(HOBJECT user) {
    if (m_nType == kSwitch) {
        const bool on = m_nState == kOff || m_nState == kTurningOff;
        m_nState = on ? kTurningOn : kTurningOff;
        ApplyOnOff(on);
        SwitchTargets(on);
        PlaySound(on ? kSoundOff : kSoundOn);  // the levels name them that way round
        PlaySound(kSoundLever);
    } else if (!m_hUser && m_nState != kOn) {
        m_nState = kTurningOn;
        m_hUser = user;
        if (m_nType == kActuator) ApplyOnOff(true);
        PlaySound(m_nType == kActuator ? kSoundOn : kSoundLever);
    }
}

// The linked trigger is told first, even when this one ignores the release. One that has already
// reached kOn stays there, since only kTurningOn can fall back.
void Trigger::OnRelease(HOBJECT user, bool forwards) {
    if (forwards) TellLinkedTrigger(kObjectMessageRelease);
    if (IsObjectInSite(user, kModelOff) && m_nType != kSwitch && m_nState == kTurningOn) Release();
}

/// Who holds it has died, or has left the match.
bool Trigger::HasLostUser() const {
    if (!m_hUser) return false;
    const CCharacter* const character = FindCharacterById(m_hUser);
    // The user may be another trigger rather than a character; then it counts as lost when its
    // object is gone.
    return character ? !character->IsAlive() : !g_pServer->ObjectOf(m_hUser);
}

void Trigger::Release() {
    m_nState = kTurningOff;
    m_hUser = {};
    PlaySound(m_nType == kActuator ? kSoundOff : kSoundLever);
    g_pServer->SetNextUpdate(m_hObject, m_fInterval);
}

// One blocked door is enough to refuse the use for both. A target that isn't a door doesn't block.
bool Trigger::IsUseRefused() const {
    const auto isBlocked = [&](int target) {
        const Door* const door = AsDoor(GetLinkedObject(target));
        return door && door->IsUseBlocked();
    };
    return !m_bEnabled || isBlocked(0) || isBlocked(1);
}

// Passes everything that isn't a player, and also players when the model has no position to
// measure from. The limit itself is too far: 999 cm passes, 1000 doesn't.
bool Trigger::IsObjectInSite(HOBJECT user, Model model) const {
    LTVector from, to;
    if (!IsPlayerObject(user) || !g_pServer->GetPosition(m_Models[model].m_hObject, to)) return true;
    g_pServer->GetPosition(user, from);
    if (VectorDistance(from, to) < kReach) return true;
    PrintLogMsg(kLogTooFarFromTrigger);
    return false;
}

/// As its first door is at the start of a round.
void Trigger::Reset() {
    m_hUser = {};
    const Door* const door = AsDoor(GetLinkedObject(GetLinkedObject(0) ? 0 : 1));
    const bool on = door && door->GetDefaultState() == Door::kOpen;
    const float angleLeft = on ? 0 : m_fAngle;
    // Turns by the difference to where the lever stands now. With 30 of 90 degrees left, going to
    // off turns it by 30 - 90 = -60, going to on by 30 - 0 = 30. It has to come before
    // m_fAngleLeft is overwritten.
    TurnLever(m_fAngleLeft - angleLeft);
    m_nState = on ? kOn : kOff;
    m_fAngleLeft = angleLeft;
    ApplyOnOff(on);
}

void Trigger::SetEnabled(bool on) {
    m_bEnabled = on;
    SendToClient(PackInfo(), {});
}

// ---- Turning

void Trigger::Update() {
    if (m_nState == kTurningOn && HasLostUser()) {
        // Release sets kTurningOff, so the second branch below already takes the first step back
        // in this same update.
        TellLinkedTrigger(kObjectMessageRelease);
        Release();
    }
    if (m_nState == kTurningOn) {
        m_fAngleLeft -= m_fAngleStep;
        TurnLever(m_fAngleStep);
        // Stops when another whole step would overshoot. With 90 degrees and steps of 1 that is
        // after 90 updates; with steps of 20 it is after 4, at 80 degrees, and the rest is dropped
        // by setting 0.
        if (m_fAngleLeft - m_fAngleStep >= 0) return;
        m_nState = kOn;
        m_fAngleLeft = 0;
        // The other types called ApplyOnOff when they were used; a lever takes effect only here,
        // at the end of its way.
        if (m_nType != kLever) return;
        ApplyOnOff(true);
        SwitchTargets(true);
        TellLinkedTrigger(kObjectMessageUse);
        PlaySound(kSoundOn);
    } else if (m_nState == kTurningOff) {
        m_fAngleLeft += m_fAngleStep;
        TurnLever(-m_fAngleStep);
        // The mirror of the test above: steps of 20 give 20, 40, 60, 80, and 80 + 20 is more than
        // 90, so it ends there.
        if (m_fAngle >= m_fAngleLeft + m_fAngleStep) return;
        m_nState = kOff;
        m_fAngleLeft = m_fAngle;
    }
}

// The rotation adds up from call to call, but the position is worked out from the base each time,
// so it doesn't drift.
void Trigger::TurnLever(float degrees) {
    const HOBJECT lever = m_Models[kModelLever].m_hObject;
    LTRotation rotation;
    if (g_pServer->GetRotation(lever, rotation)) {
        RotateAroundAxis(rotation, m_vLeverAxis, InRadians(degrees));
        g_pServer->SetRotation(lever, rotation);
        const LTRotation& base = m_rBaseRotation;
        const LTRotation back{-base.x, -base.y, -base.z, base.w};
        const Matrix4 turn = QuaternionToMatrix(QuaternionMultiply(QuaternionMultiply(base, rotation), back));
        // Keeps the hinge point fixed while the lever swings round it. With no turn the two
        // offsets cancel and the lever sits at m_vBasePosition.
        g_pServer->SetPosition(lever, m_vBasePosition - m_vHingeOffset + TransformPoint(turn, m_vHingeOffset));
    }
    // Outside the condition, so a trigger whose lever has no rotation to read still gets its
    // updates and finishes its turn.
    g_pServer->SetNextUpdate(m_hObject, m_fInterval);
}

// ---- Who hears of it

HOBJECT Trigger::GetLinkedObject(int key) const {
    return key >= 0 && key < std::ssize(m_Targets) ? m_Targets[key].m_hObject : HOBJECT{};
}

void Trigger::SwitchTargets(bool on) {
    MessageWriter message = Pack(kObjectMessageUse);
    message.WriteBits(on ? Door::kOpening : Door::kClosing, 8);
    for (const int target : {0, 1}) g_pServer->SendToObject(message, m_hObject, GetLinkedObject(target));
}

// The bit arrives as "forwards" in the other trigger's OnUse or OnRelease. As it is 0, two
// triggers linked to each other don't send the message back and forth.
void Trigger::TellLinkedTrigger(ObjectMessage number) {
    MessageWriter message = Pack(number);
    message.WriteBits(0, 1);  // it passes it on to nobody
    g_pServer->SendToObject(message, m_hObject, GetLinkedObject(kLinkedTrigger));
}

void Trigger::ApplyOnOff(bool on) {
    ShowModel(kModelOn, on);
    ShowModel(kModelOff, !on);
    SendToClient(
        Pack(MSG_SC_TRIGGER_ONOFF_REPLAY,
             GAMEPROTO_SC_TRIGGER_ONOFF_REPLAY{.m_OnModel = g_pServer->ObjectName(m_Models[kModelOn].m_hObject),
                                               .m_OffModel = g_pServer->ObjectName(m_Models[kModelOff].m_hObject),
                                               .m_bOn = on}),
        {});
}

void Trigger::ShowModel(Model model, bool show) {
    const HOBJECT object = m_Models[model].m_hObject;
    // The last argument is the mask: only the visible flag changes, the object's other flags stay.
    g_pCommon->SetFlags(object, FlagWord::Main, show ? kFlagVisible : 0u, kFlagVisible);
    g_pServer->SendToObject(Pack(show ? kObjectMessageOn : kObjectMessageOff), m_hObject, object);
}

void Trigger::PlaySound(Sound sound) { SendPlaySound(m_sSounds[sound], m_hObject); }

MessageWriter Trigger::PackInfo() const {
    return Pack(MSG_SC_TRIGGER_INFO, GAMEPROTO_SC_TRIGGER_INFO{.m_hTrigger = m_hObject,
                                                               .m_bEnabled = m_bEnabled,
                                                               .m_hTargets = {GetLinkedObject(0), GetLinkedObject(1)}});
}
