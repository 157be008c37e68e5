// Level geometry that goes from place to place. The clients move it: the server tells them where to, and how fast.

#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/level_object.h"
#include "world/object_property.h"

#include <array>
#include <string>

namespace {

constexpr PropertyDef kProperties[] = {
    Bool("IsLoop", true),
    Vector("Position1"),
    Real("Time1"),  // seconds for the way there; 0 ends the row
    Vector("Position2"),
    Real("Time2"),
    Vector("Position3"),
    Real("Time3"),
    Vector("Position4"),
    Real("Time4"),
    Vector("Position5"),
    Real("Time5"),
    Vector("Position6"),
    Real("Time6"),
    Vector("Position7"),
    Real("Time7"),
    Text("Location1", "", kPropertyObject),  // these go with it
    Text("Location2", "", kPropertyObject),
    Text("Location3", "", kPropertyObject),
    Text("Location4", "", kPropertyObject),
};

constexpr float kShortestTime = 0.001f;

}  // namespace

class CMoveLocation : public LevelObject {
    struct Keyframe {
        LTVector m_vPosition;
        float m_fSeconds = 0;
    };

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, kShortestTime); }
    void OnUpdate() override;
    void OnAllObjectsCreated() override {
        SetCreationMessage(Pack(MSG_SC_MOVELOCATION, GAMEPROTO_SC_MOVELOCATION{.m_Name = m_sName}));
    }

    std::array<Keyframe, 7> m_Keyframes;
    std::size_t m_nNext = 0;
    bool m_bLoop = false;
    std::string m_sName;
    std::array<std::string, 4> m_sCompanions;
};
REGISTER_CLASS(CMoveLocation, kProperties);

void CMoveLocation::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= 0x1602001;  // kFlagVisible, kFlagSolid, and what only clients look at
    info.objectType = ObjectType::WorldModel;
    info.rotation = {};
    if (!isFromLevel) return;
    info.modelFile = info.name;  // the level keeps its brushes by name
    m_sName = info.name;
    info.Read("IsLoop", m_bLoop);
    for (std::size_t i = 0; i < m_Keyframes.size(); ++i) {
        info.Read("Position" + std::to_string(i + 1), m_Keyframes[i].m_vPosition);
        info.Read("Time" + std::to_string(i + 1), m_Keyframes[i].m_fSeconds);
    }
    for (std::size_t i = 0; i < m_sCompanions.size(); ++i)
        ReadText(info, "Location" + std::to_string(i + 1), m_sCompanions[i]);
}

void CMoveLocation::OnUpdate() {
    if (m_nNext == m_Keyframes.size() || m_Keyframes[m_nNext].m_fSeconds < kShortestTime) {
        if (!m_bLoop) return;
        m_nNext = 0;
    }
    const Keyframe& keyframe = m_Keyframes[m_nNext++];
    const auto send = [&](const std::string& name) {
        SendToClient(Pack(MSG_SC_MOVELOCATION_MOVE,
                          GAMEPROTO_SC_MOVELOCATION_MOVE{
                              .m_fSeconds = keyframe.m_fSeconds, .m_vTarget = keyframe.m_vPosition, .m_Name = name}),
                     {});
    };
    for (const std::string& companion : m_sCompanions)
        if (!companion.empty()) send(companion);
    send(m_sName);
    g_pServer->SetNextUpdate(m_hObject, keyframe.m_fSeconds);
}
