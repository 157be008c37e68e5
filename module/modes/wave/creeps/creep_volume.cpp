/*
 * Level volumes that tell the game rule who walks in and out, and that can switch a linked weapon
 * on and off. Once all objects exist, a volume announces itself and looks for its weapon by name;
 * later it is made active, captured or inactive. Those changes go through a few setters that keep
 * the state, the weapon and the creation message in step. CTangoVolume only reports, and has
 * neither weapon nor state.
 */
#include "modes/wave/creeps/creep_volume.h"

#include "character/find_character.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyChoices kChoices[] = {{"WeaponType", kCreepWeapons}};
constexpr std::size_t kLongestName = 259;

constexpr PropertyDef kProperties[] = {
    LongInt("VolumeIndex", -1),
    Vector("Dims", {}, kPropertyBox),
    Text("MountedWeapon", "", kPropertyObject),
    Text("WeaponType", kCreepWeapons[kCreepMortar], kPropertyChoices),
};
constexpr PropertyDef kMortarProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    Text("MortarWeapon", "", kPropertyObject),
    Text("WeaponType", kCreepWeapons[kCreepMortar], kPropertyChoices),
};
constexpr PropertyDef kTangoProperties[] = {Vector("Dims", {}, kPropertyBox)};

struct CCreepPlugIn : ChoicePlugin {
    CCreepPlugIn() : ChoicePlugin(kChoices) {}
};

// The handle lets the receiver tell which volume is meant; CTangoVolume leaves it out when
// somebody enters or leaves.
MessageWriter WithVolume(ObjectMessage number, HOBJECT volume) {
    MessageWriter message = Pack(number);
    message.WriteObject(volume);
    return message;
}

/// Says who walks in and out, but not where: it has no creep.
class CTangoVolume : public WaveVolume {
    void OnAllObjectsCreated() override {
        TellRule(WithVolume(kObjectMessageCreepVolume, m_hObject), m_hObject);
        WaveVolume::OnAllObjectsCreated();
    }
    bool CanEnter(HOBJECT object) override { return FindCharacterById(object); }
    void OnEnter(HOBJECT object, float /*force*/) override { TellRule(Pack(kObjectMessageCreepEntered), object); }
    void OnLeave(HOBJECT object) override { TellRule(Pack(kObjectMessageCreepLeft), object); }
};

}  // namespace

REGISTER_CLASS(CCReepVolume, kProperties, MakePlugin<CCreepPlugIn>);
REGISTER_CLASS(CMortarCreepVolume, kMortarProperties, MakePlugin<CCreepPlugIn>);
REGISTER_CLASS(CTangoVolume, kTangoProperties);

// --- The level

void CCReepVolume::ReadProp(ObjectCreateInfo& info) {
    WaveVolume::ReadProp(info);
    ReadText(info, "MountedWeapon", m_LinkedName, kLongestName);
    std::string type;
    info.Read("WeaponType", type);
    m_nWeaponType = FindChoice(kCreepWeapons, type);
    // Only logged: the volume stays in use, and WaveCreepMgr::MakeCreeps would give it a buff
    // creep.
    if (m_nWeaponType == kCreepUnknown)
        PrintLog(PrintLevel::Error, "%s: there is no WeaponType \"%s\"", info.name, type);
}

void CCReepVolume::OnAllObjectsCreated() {
    TellRule(WithVolume(kObjectMessageCreepVolume, m_hObject), m_hObject);
    // Must come before the call that disables the weapon, which sends nothing without a handle.
    m_hLinked = FindObjectByName(m_LinkedName, m_hObject);
    SetLinkedActive(false);
    RenewCreateMessage();
    WaveVolume::OnAllObjectsCreated();
}

/// None has an effect.
std::uint32_t CCReepVolume::ObjectMessageFn(HOBJECT /*sender*/, MessageReader /*message*/) { return 1; }

LTVector CCReepVolume::GetPosition() const {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return position;
}

void CCReepVolume::RenewCreateMessage() const {
    // The message is stored with the object instead of being sent here, so a change to one of its
    // fields needs a new one.
    MessageWriter message = Pack(MSG_SC_WAVE_CREEP_INFO);
    message.WriteBits(m_hObject.id, 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nState), 16);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 16);
    message.WriteDirection(GetPosition());
    message.WriteBits(static_cast<std::uint32_t>(m_nTeam), 16);
    g_pServer->SetCreationMessage(m_hObject, message);
}

// --- Who is inside

bool CCReepVolume::CanEnter(HOBJECT object) { return m_bActive && FindCharacterById(object); }
// Doesn't ask m_bActive, unlike CanEnter; SetActive calls ClearObjects when it switches the volume
// off.
bool CCReepVolume::KeepInside(HOBJECT object) { return FindCharacterById(object); }

void CCReepVolume::OnEnter(HOBJECT object, float /*force*/) {
    TellRule(WithVolume(kObjectMessageCreepEntered, m_hObject), object);
}

void CCReepVolume::OnLeave(HOBJECT object) { TellRule(WithVolume(kObjectMessageCreepLeft, m_hObject), object); }

// --- Its creep

void CCReepVolume::SetActive(bool on) {
    // Set before the OnTouch calls below, since CanEnter refuses everybody while it is false.
    m_bActive = on;
    if (on) {
        OnActivated();
        // Characters can be standing in the box before the volume becomes active, so whatever is
        // there is touched by hand, with no force.
        for (const HOBJECT object : g_pServer->ObjectsInBox(m_vFirstCorner, m_vSecondCorner)) OnTouch(object, 0);
    } else {
        m_nState = kInactive;
        SetLinkedState(false, kNoCaptor);
        ClearObjects();
    }
    RenewCreateMessage();
}

void CCReepVolume::OnActivated() {
    m_nState = kActive;
    SetLinkedState(false, kNoCaptor);
}

void CCReepVolume::SetLinkedActive(bool on) {
    // The state becomes kCaptured even for a volume without a weapon. Switching off leaves the
    // state alone, so SetActive can set kInactive first.
    if (on) m_nState = kCaptured;
    if (!m_hLinked) return;
    MessageWriter message = Pack(on ? kObjectMessageEnable : kObjectMessageDisable);
    if (on) message.WriteBits(static_cast<std::uint32_t>(m_nTeam), 8);
    g_pServer->SendToObject(message, m_hObject, m_hLinked);
}

void CCReepVolume::SetLinkedState(bool on, int team) {
    // Comes first because SetLinkedActive sends m_nTeam to the weapon. With kNoCaptor the previous
    // team stays.
    if (team != kNoCaptor) m_nTeam = team;
    SetLinkedActive(on);
    RenewCreateMessage();
}

// Records the capture in the creation message but sends the weapon nothing, unlike SetLinkedState.
void CCReepVolume::SetCaptured(int team) {
    m_nState = kCaptured;
    m_nTeam = team;
    RenewCreateMessage();
}

// --- With a mortar

void CMortarCreepVolume::ReadProp(ObjectCreateInfo& info) {
    CCReepVolume::ReadProp(info);
    // Must follow the base's ReadProp, which reads MountedWeapon into the same m_LinkedName;
    // OnAllObjectsCreated then looks for the mortar by that name.
    ReadText(info, "MortarWeapon", m_LinkedName, kLongestName);
}

void CMortarCreepVolume::OnScoreEnd() {
    // The weapon hears of the end before it is disabled. The volume's own state and team stay as
    // they were.
    if (m_hLinked) g_pServer->SendToObject(Pack(kObjectMessageScoreEnded), m_hObject, m_hLinked);
    SetLinkedState(false, kNoCaptor);
}
