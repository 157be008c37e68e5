// Level geometry that scans its surroundings while it goes to and fro between way points. The clients show that; the
// server says where it goes.

#include "ai/level/sl_node.h"
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "world/level_object.h"
#include "world/object_property.h"

#include <string>

namespace {

constexpr PropertyDef kProperties[] = {
    Real("fUpdateTime", 8),  // seconds from way point to way point
    Real("fDimOffsetY"),    Vector("CheckZoneDim", {}, kPropertyBox),
    Text("NormalEffect"),   Text("ActiveEffect"),
    Text("ActiveSound"),    Text("MovingSound"),
    LongInt("StartNode"),  // the way points that follow it have the next numbers
};

constexpr float kUpdateInterval = 0.1f;
constexpr std::size_t kLongestEffect = 31;

/// Index of the last node of a chain, -1 without one.
int FindLastNode(int first) {
    const HOBJECT start = FindSLNodeHandle(static_cast<std::int16_t>(first), kSLNodeMovingScanner);
    const auto* const node = FindObject<SLNode>(start);
    return node ? node->GetWayFromHere().back()->GetIndex() : -1;
}

}  // namespace

class MovingScanner : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }
    void OnUpdate() override;
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_MOVINGSCANNER, m_ForClients)); }

    GAMEPROTO_SC_MOVINGSCANNER m_ForClients;
    std::string m_sName;
    int m_nNode = 0;
    int m_nLastNode = -1;  ///< not known yet
    bool m_bForward = true;
    std::uint32_t m_nLastStep = 0;  ///< milliseconds
};
REGISTER_CLASS(MovingScanner, kProperties);

void MovingScanner::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.objectType = ObjectType::WorldModel;
    info.flags = kFlagVisible | kFlagSolid;
    if (!isFromLevel) return;
    info.modelFile = info.name;  // the level keeps its brushes by name
    m_sName = info.name;
    m_ForClients.m_Name = info.name;
    info.Read("fUpdateTime", m_ForClients.m_fUpdateTime);
    info.Read("fDimOffsetY", m_ForClients.m_fDimOffsetY);
    info.Read("CheckZoneDim", m_ForClients.m_vCheckZoneDim);
    const auto readText = [&](const char* property, auto& out) {
        std::string text;
        ReadText(info, property, text, kLongestEffect);
        out = text;
    };
    readText("NormalEffect", m_ForClients.m_NormalEffect);
    readText("ActiveEffect", m_ForClients.m_ActiveEffect);
    readText("ActiveSound", m_ForClients.m_ActiveSound);
    readText("MovingSound", m_ForClients.m_MovingSound);
    info.Read("StartNode", m_ForClients.m_nStartNode);
}

void MovingScanner::OnUpdate() {
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    if (m_nLastNode == -1) m_nLastNode = FindLastNode(m_ForClients.m_nStartNode);
    if (m_nLastNode < 1) return;  // there is nowhere to go
    if (m_nNode <= 0) m_bForward = true;
    if (m_nNode >= m_nLastNode) m_bForward = false;

    const std::uint32_t now = g_pServer->Milliseconds();
    if (static_cast<float>(now - m_nLastStep) < m_ForClients.m_fUpdateTime * 1000) return;
    m_nLastStep = now;
    const int from = m_nNode;
    m_nNode += m_bForward ? 1 : -1;
    SendToClient(Pack(MSG_SC_CHANGE_MOVINGSCANNER_POINT,
                      GAMEPROTO_CHANGE_MOVINGSCANNER_POINT{
                          .m_hScanner = m_hObject, .m_nOldNode = from, .m_nNewNode = m_nNode, .m_Name = m_sName}),
                 {});
}
