/*
 * Enters nodes placed in the level into the manager's table under their index, and finds them
 * again through their object handle. A node enters during PreCreate but learns its position and
 * rotation only at InitialUpdate, so whoever looks one up earlier gets a node without a place.
 */
#include "ai/level/fly_node.h"

#include "ai/level/map_tables.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),
    LongInt("NextIndex"),
    LongInt("Type"),
    Vector("Dir", {}, kPropertyBox),
};

}  // namespace

REGISTER_CLASS(AIFlyNode, kProperties);

AIFlyNode::AIFlyNode() = default;
AIFlyNode::~AIFlyNode() = default;

std::uint32_t AIFlyNode::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::InitialUpdate) {
        g_pServer->GetPosition(m_hObject, m_vPosition);
        g_pServer->GetRotation(m_hObject, m_rRotation);
        // The base class doesn't hear of this message.
        return 1;
    }
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    if (message != EngineMessage::PreCreate) return answer;
    auto& info = *static_cast<ObjectCreateInfo*>(data);
    info.objectType = ObjectType::Plain;
    if (value != kCreatedFromLevel) return answer;
    info.modelFile = info.name.substr(0, 127);
    info.Read("Index", m_nIndex);
    info.Read("NextIndex", m_nNextIndex);
    // Must follow the reading of Index, because Register files the node under it.
    if (g_pAIFlyNodeManager) g_pAIFlyNodeManager->Register(*this);
    return answer;
}

void AIFlyNodeManager::Register(const AIFlyNode& node) { m_Nodes[node.GetIndex()] = node.m_hObject; }

AIFlyNode* AIFlyNodeManager::Find(int index) const {
    const auto node = m_Nodes.find(index);
    // The handle may no longer lead to a node, so a known index can give null too.
    return node != m_Nodes.end() ? FindObject<AIFlyNode>(node->second) : nullptr;
}
