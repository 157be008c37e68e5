// Laser beams, and the zones in which they are on. The clients draw them and see who crosses them.
#include "protocol/world.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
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

std::string ReadShortText(const ObjectCreateInfo& info, std::string_view property) {
    std::string text;
    ReadText(info, property, text, 31);
    return text;
}

}  // namespace

class LaserPoint : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::WorldModel;
            info.flags = kObjectFlags;
            if (value == kCreatedFromLevel) ReadProp(info);
        } else if (message == EngineMessage::AllObjectsCreated) {
            g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_LASERPOINT, m_Beam));
        }
        return result;
    }

private:
    void ReadProp(ObjectCreateInfo& info) {
        info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
        info.Read("Dir", m_Beam.m_vDirection);
        info.Read("DIST", m_Beam.m_fDistance);
        m_Beam.m_Effect = ReadShortText(info, "NormalEffect");
        m_Beam.m_TouchEffect = ReadShortText(info, "TouchEffect");
        m_Beam.m_Sound = ReadShortText(info, "SoundName");
    }

    GAMEPROTO_SC_LASER_POINT m_Beam;
};
REGISTER_CLASS(LaserPoint, kPointProperties);

class LaserPointActiveZone : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags = kObjectFlags;
            if (value == kCreatedFromLevel) {
                info.Read("Dims", m_Zone.m_vDims);
                m_Zone.m_LinkedObject = ReadShortText(info, "LinkObj");
            }
        } else if (message == EngineMessage::AllObjectsCreated) {
            g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_LASERPOINT_ACTIVEZONE, m_Zone));
        }
        return result;
    }

private:
    GAMEPROTO_SC_LASER_ACTIVE_ZONE m_Zone;
};
REGISTER_CLASS(LaserPointActiveZone, kZoneProperties);
