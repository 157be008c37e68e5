#include "ai/level/sl_node.h"

#include "protocol/level_events.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "world/object_property.h"

#include <array>
#include <vector>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),
    Text("Type", "Normal", kPropertyChoices),
    Text("NextNode", "", kPropertyObject),
};

/// By SLNodeType.
constexpr const char* kTypes[kSLNodeTypeCount] = {"Normal",
                                                  "LightWayPoint",
                                                  "RappelWayPoint",
                                                  "RollingLaserPoint",
                                                  "MovingScannerWayPoint",
                                                  "BreathType1_StripPoint",
                                                  "BreathType2_LinePoint",
                                                  "TwisterWayPoint"};

constexpr PropertyChoices kChoices[] = {{"Type", kTypes}};

struct CSLNodePlugin : ChoicePlugin {
    CSLNodePlugin() : ChoicePlugin(kChoices) {}
};

constexpr std::size_t kLongestName = 31;

std::array<std::vector<HOBJECT>, kSLNodeTypeCount> g_Nodes;  // by type, in order of creation

}  // namespace

REGISTER_CLASS(SLNode, kProperties, MakePlugin<CSLNodePlugin>);

SLNode::SLNode() = default;
SLNode::~SLNode() = default;

std::uint32_t SLNode::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
        return 1;
    }
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    if (message != EngineMessage::PreCreate) return answer;
    constexpr std::uint32_t kClientFlags = 0x1000001;
    auto& info = *static_cast<ObjectCreateInfo*>(data);
    info.flags = kClientFlags;
    if (value != kCreatedFromLevel) return answer;

    std::string type;
    info.Read("Type", type);
    const int choice = FindChoice(kTypes, type);
    if (choice >= 0)
        m_nType = static_cast<unsigned>(choice);
    else
        PrintLog(PrintLevel::Error, "%s: there is no Type \"%s\"", info.name, type);
    ReadText(info, "NextNode", m_sNextNode, kLongestName);
    info.Read("Index", m_nIndex);
    return answer;
}

void SLNode::OnAllObjectsCreated() {
    m_hNextNode = FindObjectByName(m_sNextNode, m_hObject);
    if (m_hNextNode && !GetNextNode())
        PrintLog(PrintLevel::Error, "%s: \"%s\" is no node", g_pServer->ObjectName(m_hObject), m_sNextNode);
    const SLNode* const next = GetNextNode();
    g_pServer->SetCreationMessage(
        m_hObject, Pack(MSG_SC_INIT_NODE,
                        GAMEPROTO_SC_INIT_NODE{.m_nNode = static_cast<std::uint16_t>(m_nIndex),
                                               .m_nType = static_cast<std::uint8_t>(m_nType),
                                               .m_nNextNode = static_cast<std::uint16_t>(next ? next->m_nIndex : 0)}));
    if (m_nType < kSLNodeTypeCount) g_Nodes[m_nType].push_back(m_hObject);
}

LTVector SLNode::GetPosition() const {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return position;
}

SLNode* SLNode::GetNextNode() const { return dynamic_cast<SLNode*>(g_pServer->ObjectOf(m_hNextNode)); }

HOBJECT FindSLNodeHandle(std::int16_t index, unsigned type) {
    if (type >= kSLNodeTypeCount) return {};
    for (const HOBJECT handle : g_Nodes[type]) {
        const auto* const node = dynamic_cast<const SLNode*>(g_pServer->ObjectOf(handle));
        if (node && node->GetIndex() == index) return handle;
    }
    return {};
}

void ClearSLNodeTypeLists() { g_Nodes = {}; }
