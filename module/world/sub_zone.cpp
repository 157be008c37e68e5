/*
 * Turns volumes of a level into zones that change gravity, speed, sound or water for whoever is
 * inside, and keeps server and clients agreed on them. A zone object reads its properties when it
 * is created and, once all objects exist, stores a message for clients and hands a copy of its
 * values to CSubZoneMgr. From then on the manager's copy is the one that is queried and changed.
 * Queries take the containers around an object and let the highest priority decide. A match can
 * change two values of a zone; the first change saves the level's values, which later serve to
 * inform joining clients and to undo everything.
 */
#include "world/sub_zone.h"

#include "character/find_character.h"
#include "cheat/checks.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "player/player_obj.h"
#include "protocol/level_events.h"
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "world/container.h"
#include "world/object_property.h"

#include <algorithm>
#include <bit>

namespace {

// The names have to match the keys in ReadProperties and in kRates, odd spelling included, because
// levels store them that way. A rate of 1 changes nothing.
constexpr PropertyDef kProperties[] = {
    Vector("Gravity"),
    Vector("Accelation"),  // levels have it so
    Real("fMovementSpeedRate", 1),
    Real("fMovementWalkRate", 1),
    Real("fMovementDuckWalkRate", 1),
    Real("fMovementSideMoveRate", 1),
    Real("fMovementAccelationRate", 1),
    Real("fJumpHeightRate", 1),
    Real("fJumpVelocityRate", 1),
    Real("fDownAddVelocityRate", 1),
    Real("fJumpLandedWaitTimeRate", 1),
    Real("fJumpLandedNoJumpTimeRate", 1),
    Real("fJumpRepeatPenaltyMoveRate", 1),
    Real("fJumpLandedMovePenaltyTimeRate", 1),
    Real("fJumpLandedMovePenaltyMoveRate", 1),
    Bool("bCanMoveInAir", true),
    Real("fMoveInAirSpeedRate", 1),  // has no effect
    Vector("vObjectGravity"),
    Real("fObjectSpeedRate", 1),
    Real("fZonePriority"),
    Real("fSoundLoop"),  // a whole number
    Real("fSoundStartTime"),
    Real("fSoundIntervalTime"),
    Text("SoundPath", "", kPropertyFile),
    Bool("bWater"),
    Real("fNonFrictionTime"),
    Text("FxName"),
    Text("FxParentObject", "", kPropertyObject),  // the effect is shown there instead of in the zone
};

/// In the order in which clients get them.
constexpr std::pair<const char*, float SubZoneProps::*> kRates[] = {
    {"fMovementSpeedRate", &SubZoneProps::m_fMovementSpeedRate},
    {"fMovementWalkRate", &SubZoneProps::m_fMovementWalkRate},
    {"fMovementDuckWalkRate", &SubZoneProps::m_fMovementDuckWalkRate},
    {"fMovementSideMoveRate", &SubZoneProps::m_fMovementSideMoveRate},
    {"fMovementAccelationRate", &SubZoneProps::m_fMovementAccelerationRate},
    {"fJumpHeightRate", &SubZoneProps::m_fJumpHeightRate},
    {"fJumpVelocityRate", &SubZoneProps::m_fJumpVelocityRate},
    {"fDownAddVelocityRate", &SubZoneProps::m_fDownAddVelocityRate},
    {"fJumpLandedWaitTimeRate", &SubZoneProps::m_fJumpLandedWaitTimeRate},
    {"fJumpLandedNoJumpTimeRate", &SubZoneProps::m_fJumpLandedNoJumpTimeRate},
    {"fJumpRepeatPenaltyMoveRate", &SubZoneProps::m_fJumpRepeatPenaltyMoveRate},
    {"fJumpLandedMovePenaltyTimeRate", &SubZoneProps::m_fJumpLandedMovePenaltyTimeRate},
    {"fJumpLandedMovePenaltyMoveRate", &SubZoneProps::m_fJumpLandedMovePenaltyMoveRate},
};

constexpr std::size_t kTextLength = 127;
constexpr float kLowestPriority = -999;  // a zone needs more to govern

// m_bNoZone and m_bWaterAcceleration aren't part of the message. When a zone registers, the second
// equals m_bWater, and later changes travel in messages of their own.
GAMEPROTO_SC_SUBGRAVITY_ZONE ForClients(const SubZoneProps& props) {
    GAMEPROTO_SC_SUBGRAVITY_ZONE message{.m_vGravity = props.m_vGravity,
                                         .m_vAcceleration = props.m_vAcceleration,
                                         .m_bCanMoveInAir = props.m_bCanMoveInAir,
                                         .m_vObjectGravity = props.m_vObjectGravity,
                                         .m_fObjectSpeedRate = props.m_fObjectSpeedRate,
                                         .m_fPriority = props.m_fPriority,
                                         .m_Name = props.m_sName,
                                         .m_fSoundLoop = static_cast<float>(props.m_nSoundLoop),
                                         .m_fSoundStartTime = props.m_fSoundStartTime,
                                         .m_fSoundIntervalTime = props.m_fSoundIntervalTime,
                                         .m_SoundPath = props.m_sSoundPath,
                                         .m_bWater = props.m_bWater,
                                         .m_bSurfaceOfWater = props.m_bSurfaceOfWater,
                                         .m_fNonFrictionTime = props.m_fNonFrictionTime,
                                         .m_FxName = props.m_sFxName,
                                         .m_vFxPosition = props.m_vFxPosition,
                                         .m_rFxRotation = props.m_rFxRotation};
    // Rates go by position, without names. Another order in kRates would give clients the right
    // numbers for the wrong rates, and the message needs room for all 13.
    std::ranges::transform(kRates, message.m_fRates.begin(), [&](const auto& rate) { return props.*rate.second; });
    return message;
}

// Numbers of properties that a match can change: what is lower counts like them.
constexpr std::uint8_t kLastOfPriority = 18, kLastOfWater = 22;

/// What travels, whatever its type.
std::uint32_t GetBits(const GAMEPROTO_SC_CHANGE_ZONE_PROPS& change) {
    switch (change.m_nType) {
        case GAMEPROTO_SC_CHANGE_ZONE_PROPS::kWhole: return static_cast<std::uint32_t>(change.m_nValue);
        // Keeps the bit pattern instead of converting the number: 1.0 becomes 0x3F800000, which
        // ChangeZoneProps casts back to 1.0.
        case GAMEPROTO_SC_CHANGE_ZONE_PROPS::kFloat: return std::bit_cast<std::uint32_t>(change.m_fValue);
        case GAMEPROTO_SC_CHANGE_ZONE_PROPS::kFlag: return change.m_bValue;
        // Just the first component fits into 32 bits; y and z play no part in what the server
        // stores.
        case GAMEPROTO_SC_CHANGE_ZONE_PROPS::kVector: return std::bit_cast<std::uint32_t>(change.m_vValue.x);
    }
    // An unknown type counts as zero bits: priority 0, or the flag off.
    return 0;
}

}  // namespace

// Works in two steps. PreCreate reads the properties, but the object that shows the effect may not
// exist yet, so registering waits for AllObjectsCreated.
class CSubGravityZone : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            MakeContainer(info, kContainerSubZone);
            // A zone created in another way has no level properties to read and keeps the defaults
            // of SubZoneProps.
            if (value == kCreatedFromLevel) ReadProperties(info);
        } else if (message == EngineMessage::AllObjectsCreated) {
            Register();
        }
        return answer;
    }

private:
    void ReadProperties(const ObjectCreateInfo& info);
    void Register();

    // The level's values. The manager gets a copy in Register, so changes during a match don't
    // show up here.
    SubZoneProps m_Props;
    // Kept as a name until Register can look up the object.
    std::string m_sFxParent;
};
REGISTER_CLASS(CSubGravityZone, kProperties);

void CSubGravityZone::ReadProperties(const ObjectCreateInfo& info) {
    info.Read("bWater", m_Props.m_bWater);
    // The flag starts out like bWater, so this has to follow the reading of it. Later
    // ChangeZoneProps may alter it while m_bWater stays.
    m_Props.m_bWaterAcceleration = m_Props.m_bWater;
    info.Read("bSurfaceOfWater", m_Props.m_bSurfaceOfWater);  // levels have it, though no editor offers it
    info.Read("fNonFrictionTime", m_Props.m_fNonFrictionTime);
    info.Read("Gravity", m_Props.m_vGravity);
    info.Read("Accelation", m_Props.m_vAcceleration);
    for (const auto& [property, rate] : kRates) info.Read(property, m_Props.*rate);
    info.Read("bCanMoveInAir", m_Props.m_bCanMoveInAir);
    info.Read("vObjectGravity", m_Props.m_vObjectGravity);
    info.Read("fObjectSpeedRate", m_Props.m_fObjectSpeedRate);
    info.Read("fZonePriority", m_Props.m_fPriority);

    float loop = 0;
    info.Read("fSoundLoop", loop);
    // The level stores a float, and the fraction is dropped: 2.7 loops become 2.
    m_Props.m_nSoundLoop = TruncateToInt32(loop);
    info.Read("fSoundStartTime", m_Props.m_fSoundStartTime);
    info.Read("fSoundIntervalTime", m_Props.m_fSoundIntervalTime);
    ReadText(info, "SoundPath", m_Props.m_sSoundPath, kTextLength);
    ReadText(info, "Name", m_Props.m_sName, kTextLength);
    ReadText(info, "FxName", m_Props.m_sFxName, kTextLength);
    ReadText(info, "FxParentObject", m_sFxParent, kTextLength);
}

// Position and rotation of the effect and m_bNoZone have to be set first, because both the message
// and the manager take their values from m_Props as it is at that moment.
void CSubGravityZone::Register() {
    const HOBJECT parent = FindObjectByName(m_sFxParent, m_hObject);
    // Without a parent of that name the effect is shown at the zone itself.
    const HOBJECT place = parent ? parent : m_hObject;
    g_pServer->GetPosition(place, m_Props.m_vFxPosition);
    g_pServer->GetRotation(place, m_Props.m_rFxRotation);
    // Tells this zone's values from the "no zone" ones that GetZoneProps fills in for unknown
    // objects.
    m_Props.m_bNoZone = false;
    // Holds the level's values for good. What a match has changed since then reaches joining
    // clients through SendChanges.
    g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_SUBGRAVITYZONE, ForClients(m_Props)));
    CSubZoneMgr::GetInstance().AddZone(m_hObject, m_Props);

    // Whoever has been in it may be faster than others.
    const float acceleration = VectorLength(m_Props.m_vAcceleration);
    // The length of the acceleration counts, not its direction: (0, 300, 400) is passed on as 500.
    HackEscapeWarp::MarkSubGravityZone();
    HackEscapeWarp::AddSubGravityZone(acceleration);
    HackMoveSpeed::MarkSubGravityZone();
    HackMoveSpeed::AddSubGravityZone(acceleration);
    HackMoveSpeed::AddZoneSpeedFactor(m_Props.m_fMovementSpeedRate);
}

/// Players whom something throws through it may be faster than the checks allow.
class BoostCheckZone : public BaseClass {
public:
    // Touch is answered here without asking the base class; other messages go to it first. The
    // object isn't added to CSubZoneMgr, so it can't govern anyone's movement, though it is a
    // container of the same kind.
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::Touch) {
            const HOBJECT object = static_cast<const Contact*>(data)->object;
            // The cast gives null both for objects that aren't characters and for characters that
            // aren't CPlayerObj, so those are passed over.
            if (auto* const player = dynamic_cast<CPlayerObj*>(FindCharacterById(object))) HackManagerExitSkip(player);
            return 1;
        }
        const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            MakeContainer(info, kContainerSubZone);
            info.flags |= kFlagTouch;
        } else if (message == EngineMessage::AllObjectsCreated) {
            // Reuses the zones' message type with its default values; the message id tells the two
            // apart.
            g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_BOOSTCHECKZONE, GAMEPROTO_SC_SUBGRAVITY_ZONE{}));
        }
        return answer;
    }
};
REGISTER_CLASS(BoostCheckZone);

// ---- The manager

CSubZoneMgr& CSubZoneMgr::GetInstance() {
    // Created at the first call and kept until the program ends, so zones of one level stay until
    // Clear is called.
    static CSubZoneMgr manager;
    return manager;
}

void CSubZoneMgr::ReadHostValues() {
    const HostTable* const table = g_pServer->GetHostTable(kWaterDamageTable);
    // An empty row stands in for a missing table, so both factors are read in the same way. The
    // first row is the one that counts.
    const HostRow row = table ? table->GetRowAt(0) : HostRow{};
    m_fIntoWaterFactor = row.Real("into_water");
    m_fOutOfWaterFactor = row.Real("out_of_water");
}

// Both maps have to go together: SendChanges and ForgetChanges look up each original with at(),
// which throws if its zone is gone. Clients aren't told anything here, unlike in ForgetChanges.
void CSubZoneMgr::Clear() {
    m_Zones.clear();
    m_Originals.clear();
    m_bHasWater = false;
}

void CSubZoneMgr::AddZone(HOBJECT zone, const SubZoneProps& props) {
    // Stores a copy. Adding the same object again replaces its values.
    m_Zones[zone] = props;
    // Set by any zone with water and kept until Clear; a changed m_bWaterAcceleration doesn't
    // affect it.
    if (props.m_bWater) m_bHasWater = true;
}

/// Among equals the first one governs.
HOBJECT CSubZoneMgr::PickTopPriorityZone(std::span<const HOBJECT> containers) const {
    HOBJECT governing;
    float highest = kLowestPriority;
    for (const HOBJECT container : containers) {
        const auto zone = m_Zones.find(container);
        // The strict comparison lets the earlier of two equals stay: of priorities 0, 5 and 5 the
        // second container governs. A priority of -999 or less can't govern at all.
        if (zone == m_Zones.end() || !(zone->second.m_fPriority > highest)) continue;
        governing = container;
        highest = zone->second.m_fPriority;
    }
    return governing;
}

bool CSubZoneMgr::GetZoneProps(HOBJECT zone, SubZoneProps& props) const {
    const auto found = m_Zones.find(zone);
    // Overwrites `props` in either case, so nothing is left over from an earlier query.
    props = found != m_Zones.end() ? found->second : SubZoneProps{};
    return found != m_Zones.end();
}

/// False, and `props` as they were, when the object is in no container at all.
bool CSubZoneMgr::GetObjectZoneProps(HOBJECT object, SubZoneProps& props) const {
    // Saves asking the engine in levels without zones.
    if (m_Zones.empty()) return false;
    const auto containers = g_pServer->ContainersOf(object);
    // Relies on the list having a first entry, which is null when the object is in no container.
    if (!containers.front()) return false;
    // The result isn't checked: in a container that is no zone, the caller gets true along with
    // "no zone" values. To know whether a zone governs, look at m_bNoZone.
    GetZoneProps(PickTopPriorityZone(containers), props);
    return true;
}

bool CSubZoneMgr::IsInAccelerationZone(HOBJECT object) const {
    if (m_Zones.empty()) return false;
    // The governing zone alone decides. An accelerating zone of lower priority around the same
    // object doesn't count.
    const auto zone = m_Zones.find(PickTopPriorityZone(g_pServer->ContainersOf(object)));
    // Compares squares, which saves a root: an acceleration of length 1 is not enough, while one
    // of length 2 gives 4 and counts.
    return zone != m_Zones.end() && !zone->second.m_bWaterAcceleration &&
           VectorLengthSqr(zone->second.m_vAcceleration) > 1;
}

void CSubZoneMgr::ChangeZoneProps(HOBJECT zone, const GAMEPROTO_SC_CHANGE_ZONE_PROPS& change, HCLIENT client) {
    const auto found = m_Zones.find(zone);
    // An object that isn't a registered zone is ignored, and no client hears of it.
    if (found == m_Zones.end()) return;
    // Has to come before the assignment, and try_emplace keeps an entry that is there: after
    // changes from 0 to 5 and then to 9, the original is still 0.
    m_Originals.try_emplace(zone, Changeable{found->second.m_fPriority, found->second.m_bWaterAcceleration});
    const std::uint32_t bits = GetBits(change);
    // Numbers 0 to 18 set the priority, and the bits are read as a float whatever the type was. A
    // whole 1 would therefore give a tiny fraction and not 1.0, so a priority should come as
    // kFloat.
    if (change.m_nProperty <= kLastOfPriority)
        found->second.m_fPriority = std::bit_cast<float>(bits);
    else if (change.m_nProperty <= kLastOfWater)
        found->second.m_bWaterAcceleration = (bits & 0xFF) != 0;
    // The message goes out as it came in, also for numbers above 22, which change nothing on the
    // server.
    SendToClient(Pack(MSG_SC_CHANGE_ZONE_PROPS, GAMEPROTO_SC_CHANGE_ZONE_PROPS(change)), client);
}

void CSubZoneMgr::SendChanges(HCLIENT client) const {
    // Visits the zones that were touched at all. One that has since returned to its first values
    // causes no message.
    for (const auto& [zone, original] : m_Originals) {
        const SubZoneProps& now = m_Zones.at(zone);
        SendDifference(zone, original, {now.m_fPriority, now.m_bWaterAcceleration}, client);
    }
}

void CSubZoneMgr::SendDifference(HOBJECT zone, const Changeable& before, const Changeable& now, HCLIENT client) {
    using Change = GAMEPROTO_SC_CHANGE_ZONE_PROPS;
    const auto send = [&](Change change) { SendToClient(Pack(MSG_SC_CHANGE_ZONE_PROPS, change), client); };
    // Exact comparison of floats works here, as both are stored values and not results of
    // arithmetic. The property number needn't be the one that made the change: a priority set
    // through number 3 is sent as 18, which counts the same.
    if (now.m_fPriority != before.m_fPriority)
        send({.m_hZone = zone, .m_nProperty = kLastOfPriority, .m_nType = Change::kFloat, .m_fValue = now.m_fPriority});
    if (now.m_bWaterAcceleration != before.m_bWaterAcceleration)
        send({.m_hZone = zone,
              .m_nProperty = kLastOfWater,
              .m_nType = Change::kFlag,
              .m_bValue = now.m_bWaterAcceleration});
}

void CSubZoneMgr::ForgetChanges() {
    // The roles are reversed compared with SendChanges: the present values are "before" and the
    // level's are "now", so clients are sent back to the originals.
    for (const auto& [zone, original] : m_Originals) {
        SubZoneProps& props = m_Zones.at(zone);
        // Must precede the two assignments, which would leave no difference to send.
        SendDifference(zone, {props.m_fPriority, props.m_bWaterAcceleration}, original, {});
        props.m_fPriority = original.m_fPriority;
        props.m_bWaterAcceleration = original.m_bWaterAcceleration;
    }
    // After this, the next change of a zone saves its original anew.
    m_Originals.clear();
}
