// What a level designer sets of a door, and what the clients learn of it.
#include "ai/level/map_object_registry.h"
#include "ai/records.h"
#include "modes/wave/round_reset_lists.h"
#include "protocol/world.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "world/door.h"
#include "world/object_property.h"

namespace {

// These names must match the ones that ReadProperties asks for.
constexpr PropertyDef kProperties[] = {
    Real("MaxOpenSliding", 100),  // cm
    Real("AutoOpendTime", 0.0333f),
    Vector("SlidingVelocity"),
    Text("Parent", "", kPropertyObject),  // doors that move together
    Text("Child", "", kPropertyObject),
    Text("DoorType", "Touch(Auto)", kPropertyChoices),  // the defaults of these two are no choices of theirs
    Text("OpenType", "Sliding", kPropertyChoices),
    Text("DefaultDoorState", "Close", kPropertyChoices),
    Text("CollisionBox1", "", kPropertyObject),
    Text("CollisionBox2", "", kPropertyObject),
    Text("CollisionBox3", "", kPropertyObject),
    Text("CollisionBox4", "", kPropertyObject),
    Text("CollisionBox5", "", kPropertyObject),
    Text("OpeningSoundName", "", kPropertyFile),
    Text("ClosingSoundName", "", kPropertyFile),
    Text("EffectObject", "", kPropertyObject),
    Text("EffectName", "", kPropertyFile),
    Text("DamageableFlag", "Damageable None", kPropertyChoices),
    LongInt("Damage"),  // opens it; 0 for none
    LongInt("IndexForAINavigator", -1),
    Text("HitEffect"),
    Text("HitSound"),
    Text("OpenDoorEffectName", "", kPropertyFile),
    Text("OpenDoorEffectObject", "", kPropertyObject),
    Text("OpenDoorEffectVisibleBox", "", kPropertyObject),
    Bool("NoDeath"),
    Text("BlendMode", "None", kPropertyChoices),
    Real("Alpha", 1),  // for the level editor
};

// The order must be that of Motion, because the index found here is stored in m_nMotion.
constexpr const char* kMotions[] = {"Sliding", "StepSliding"};
// The order must be that of Activation. ClosesByItself also relies on the first three being the
// automatic kinds.
constexpr const char* kActivations[] = {"Touch(Auto)", "Trigger(Auto)", "Trigger(LockedAuto)", "Trigger(OnOff)",
                                        "Trigger(LockedOnOff)"};
// These don't follow the order of State, so ReadProperties translates the index instead of storing
// it.
constexpr const char* kDefaultStates[] = {"Open", "Close"};

constexpr PropertyChoices kChoices[] = {
    {"DoorType", kMotions},
    {"OpenType", kActivations},
    {"DefaultDoorState", kDefaultStates},
    {"DamageableFlag", kDamageableFlags},
    {"BlendMode", kBlendModes},
};

struct CDoorPlugin : ChoicePlugin {
    CDoorPlugin() : ChoicePlugin(kChoices) {}
};

}  // namespace

REGISTER_CLASS(Door, kProperties, MakePlugin<CDoorPlugin>);

// Runs while the object is being created, before it has a position or others can be found. Names
// of other objects are therefore just stored, and OnAllObjectsCreated looks them up.
void Door::ReadProperties(ObjectCreateInfo& info) {
    info.rotation = {};
    info.modelFile = info.name;  // the level keeps its brushes by name
    info.Read("AutoOpendTime", m_fHoldTime);
    // The last argument is what a text that is no choice ends up as, such as the table's own
    // default "Touch(Auto)" for this property.
    m_nMotion = ReadChoice(info, "DoorType", kMotions, kSliding);
    m_nActivation = ReadChoice(info, "OpenType", kActivations, kTouchAuto);
    m_nDefaultState = ReadChoice(info, "DefaultDoorState", kDefaultStates, 1) == 0 ? kOpen : kClosed;

    info.Read("SlidingVelocity", m_vDirection);
    // The length has to be taken before Normalize removes it. A velocity of (0, 0, 50) becomes a
    // speed of 50 and the direction (0, 0, 1).
    m_fSpeed = VectorLength(m_vDirection);
    Normalize(m_vDirection);
    info.Read("MaxOpenSliding", m_fTravel);

    ReadText(info, "Parent", m_sParent);
    ReadText(info, "Child", m_sChild);
    // Properties count from 1 and the array from 0, so m_TouchBoxes[0] gets CollisionBox1.
    for (std::size_t i = 0; i < m_TouchBoxes.size(); ++i)
        ReadText(info, "CollisionBox" + std::to_string(i + 1), m_TouchBoxes[i].m_sName);
    ReadText(info, "OpeningSoundName", m_sOpeningSound);
    ReadText(info, "ClosingSoundName", m_sClosingSound);
    ReadText(info, "EffectObject", m_sEffectObject);
    ReadText(info, "EffectName", m_sEffect);

    // Holds one bit for each kind of attacker; IsDamageableBy tests them, and the AI's bit decides
    // whether the door becomes an AI target.
    ReadDamageableFlag(info, m_nDamageable);
    std::int32_t damage = 0;
    info.Read("Damage", damage);
    m_nDamageToOpen = static_cast<std::uint32_t>(damage);
    info.Read("IndexForAINavigator", m_nPolygonGroup);
    ReadText(info, "HitEffect", m_sHitEffect);
    ReadText(info, "HitSound", m_sHitSound);
    ReadText(info, "OpenDoorEffectName", m_sOpenEffect);
    ReadText(info, "OpenDoorEffectObject", m_sOpenEffectObject);
    ReadText(info, "OpenDoorEffectVisibleBox", m_sOpenEffectBox);

    info.Read("NoDeath", m_bNoDeath);
    ApplyBlendMode(info);
    info.Read("ResetInstantly", m_bResetInstantly);  // levels have it, though no editor offers it
}

void Door::OnInitialUpdate() {
    // Where the level places the door counts as closed, even if it starts open. GetSlidPosition
    // then adds the whole travel to it.
    g_pServer->GetPosition(m_hObject, m_vClosedPosition);
    g_pPhysics->GetDims(m_hObject, m_vDims);
    // The state is set without SendDoorState, so neither clients nor events hear of a motion;
    // clients get it from the creation message.
    m_nState = static_cast<std::uint8_t>(m_nDefaultState);
    m_fWayToOpen = GetDefaultWay();
    m_bOpenForEvents = m_nDefaultState != kClosed;
    // A touch door needs this first update, as CheckTouchBoxes asks for the next one itself from
    // then on.
    g_pServer->SetNextUpdate(m_hObject, 0.2f);
}

/// Without what is no door, or leads back to this one.
void Door::FindParent() {
    // The handle is stored before the check because GetParent reads it.
    m_hParent = FindObjectByName(m_sParent, m_hObject);
    if (!m_hParent) return;
    const Door* const parent = GetParent();
    // Walks up until there is no parent or this door turns up. If A and B name each other and B
    // was linked first, A meets itself above B and stays without a parent. As each door refuses
    // such a ring, the walk comes to an end.
    const Door* above = parent;
    while (above && above != this) above = above->GetParent();
    if (parent && !above) return;
    // Reached if the named object is no door or the chain leads back here. The door then moves on
    // its own.
    PrintLog(PrintLevel::Error, "%s: it can't follow \"%s\"", g_pServer->ObjectName(m_hObject), m_sParent);
    m_hParent = {};
}

void Door::OnAllObjectsCreated() {
    // Names can be resolved now that the whole level exists. For plain sliding doors both handles
    // stay empty, so GetParent finds nothing and they move by themselves.
    if (m_nMotion == kStepSliding) {
        FindParent();
        m_hChild = FindObjectByName(m_sChild, m_hObject);
    }
    if (m_nActivation == kTouchAuto) {
        for (TouchBox& box : m_TouchBoxes) {
            // An unused box keeps an empty handle, which CheckTouchBoxes skips. Position and size
            // are read just this once, so a box that moves later still counts where it stood.
            box.m_hObject = FindObjectByName(box.m_sName, m_hObject);
            g_pServer->GetPosition(box.m_hObject, box.m_vPosition);
            g_pPhysics->GetDims(box.m_hObject, box.m_vDims);
        }
    }
    m_hEffectObject = FindObjectByName(m_sEffectObject, m_hObject);
    m_hOpenEffectObject = FindObjectByName(m_sOpenEffectObject, m_hObject);
    m_hOpenEffectBox = FindObjectByName(m_sOpenEffectBox, m_hObject);

    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    // The registry keeps the pointer until the destructor takes it out.
    if (m_nDamageable & kDamageableByAI) g_pAIMapObjectRegistry->AddAITarget(kAITargetDoor, this);
    if (m_bNoDeath) CRoundResetLists::GetInstance().AddResetDoor(m_hObject);
    // Has to come after the lookups above, since the message contains the parent and the places of
    // the effect objects.
    SendCreateMessage();
}

// Describes the door for clients as it is when the level has been built; later changes reach them
// as MSG_SC_DOOR_STATE.
void Door::SendCreateMessage() {
    GAMEPROTO_SC_DOOR door{.m_nState = m_nState,
                           .m_fTravel = m_fTravel,
                           .m_vVelocity = m_vDirection * m_fSpeed,
                           .m_hParent = m_hParent,
                           .m_OpeningSound = m_sOpeningSound,
                           .m_ClosingSound = m_sClosingSound,
                           .m_bHasEffect = static_cast<bool>(m_hEffectObject),
                           .m_Effect = m_sEffect,
                           .m_nDamageable = static_cast<std::uint16_t>(m_nDamageable),
                           .m_HitEffect = m_sHitEffect,
                           .m_HitSound = m_sHitSound,
                           .m_bHasOpenEffect = static_cast<bool>(m_hOpenEffectObject),
                           .m_OpenEffect = m_sOpenEffect};
    // Read even without an effect object; m_bHasEffect tells whether there is one, and
    // m_bHasOpenEffect does so for the second effect.
    g_pServer->GetPosition(m_hEffectObject, door.m_vEffectPosition);
    g_pServer->GetRotation(m_hEffectObject, door.m_rEffectRotation);
    g_pServer->GetPosition(m_hOpenEffectObject, door.m_vOpenEffectPosition);
    g_pServer->GetRotation(m_hOpenEffectObject, door.m_rOpenEffectRotation);
    g_pServer->GetPosition(m_hOpenEffectBox, door.m_vVisibleBoxPosition);
    g_pPhysics->GetDims(m_hOpenEffectBox, door.m_vVisibleBoxDims);

    MessageWriter message = Pack(MSG_SC_DOOR, door);
    // The polygon group isn't part of the struct and follows it as 32 bits, so it must be read
    // after all the fields. A door without one sends -1 with all bits set.
    message.WriteBits(static_cast<std::uint32_t>(m_nPolygonGroup), 32);
    g_pServer->SetCreationMessage(m_hObject, message);
}
