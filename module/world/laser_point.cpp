// Laser beams, and the zones in which they are on. The clients draw them and see who crosses them.
#include "protocol/world.h"
#include "shell/class_registration.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kPointProperties[] = {
    Vector("Dir"),        Real("DIST", 10),
    Text("NormalEffect"),  // while nothing crosses the beam
    Text("TouchEffect"),  Text("SoundName"),
};
constexpr PropertyDef kZoneProperties[] = {
    Vector("Dims", {}, kPropertyBox), Text("LinkObj", "", kPropertyObject),  // the laser point
};

constexpr std::uint32_t kObjectFlags = 3;

// The limit of 31 holds for the effect and sound names of a beam and for the object name of a
// zone; the model file has its own limit of 127.
std::string ReadShortText(const ObjectCreateInfo& info, std::string_view property) {
    std::string text;
    ReadText(info, property, text, 31);
    return text;
}

}  // namespace

class LaserPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::WorldModel;
        info.flags = kObjectFlags;
        // A beam that doesn't come from the level still gets its type and flags, but keeps the
        // message's defaults for direction, distance and names.
        if (!isFromLevel) return;
        info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
        info.Read("Dir", m_Beam.m_vDirection);
        info.Read("DIST", m_Beam.m_fDistance);
        m_Beam.m_Effect = ReadShortText(info, "NormalEffect");
        m_Beam.m_TouchEffect = ReadShortText(info, "TouchEffect");
        m_Beam.m_Sound = ReadShortText(info, "SoundName");
    }
    // All that the clients learn of the beam is in this message, so m_Beam has to be filled
    // before, in OnPrecreate.
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_LASERPOINT, m_Beam)); }

    GAMEPROTO_SC_LASER_POINT m_Beam;
};
REGISTER_CLASS(LaserPoint, kPointProperties);

class LaserPointActiveZone : public LevelObject {
    // A zone takes no model file from its name, unlike the beam.
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kObjectFlags;
        if (!isFromLevel) return;
        info.Read("Dims", m_Zone.m_vDims);
        // The laser point is kept as a name and not looked up here; the clients get that name in
        // the zone's message.
        m_Zone.m_LinkedObject = ReadShortText(info, "LinkObj");
    }
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_LASERPOINT_ACTIVEZONE, m_Zone)); }

    GAMEPROTO_SC_LASER_ACTIVE_ZONE m_Zone;
};
REGISTER_CLASS(LaserPointActiveZone, kZoneProperties);
