/*
 * Keeps the nodes of a level in one list per type and searches these lists by number, by distance
 * or at random. A node reads its properties at PreCreate but enters its list at AllObjectsCreated,
 * so the searches find nothing earlier. In that same step it looks up the next node by name and
 * packs number, type and successor into its creation message. The lists hold plain pointers and
 * are shared by the whole file, which is why the destructor takes a node out again.
 */
#include "ai/level/sl_node.h"

#include "protocol/level_events.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/utils.h"
#include "world/object_property.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

constexpr std::uint32_t kObjectFlags = kFlagForClients | kFlagVisible;
constexpr std::size_t kNextNameLength = 31;

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),
    Text("Type", "Normal", kPropertyChoices),
    Text("NextNode", "", kPropertyObject),
};

// The place of a name in this table becomes the node's type, so the order must match SLNodeType.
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

/// By type, in the order in which they came.
std::array<std::vector<SLNode*>, kSLNodeTypeCount> g_Nodes;

// Any type outside the table, such as kSLNodeTypeCount, gives an empty span, so the searches need
// no check of their own.
std::span<SLNode* const> GetNodes(unsigned type) {
    return type < g_Nodes.size() ? std::span<SLNode* const>(g_Nodes[type]) : std::span<SLNode* const>();
}

}  // namespace

REGISTER_CLASS(SLNode, kProperties, MakePlugin<CSLNodePlugin>);

// Looks through all lists. A node that never entered one is simply not found, and no pointer to a
// dead node stays behind.
SLNode::~SLNode() {
    for (std::vector<SLNode*>& nodes : g_Nodes) std::erase(nodes, this);
}

std::uint32_t SLNode::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
        return 1;
    }
    const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
    if (message == EngineMessage::PreCreate) {
        // The base class has already run, so these flags replace what it has set.
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.flags = kObjectFlags;
        if (value == kCreatedFromLevel) ReadProperties(info);
    }
    return result;
}

void SLNode::ReadProperties(const ObjectCreateInfo& info) {
    std::string type;
    info.Read("Type", type);
    // An unknown name leaves m_nType at kSLNodeTypeCount. Such a node enters no list, but it can
    // still be the next one of another node.
    if (const int choice = FindChoice(kTypes, type); choice >= 0)
        m_nType = static_cast<unsigned>(choice);
    else
        PrintLog(PrintLevel::Error, "%s: there is no Type \"%s\"", info.name, type);
    ReadText(info, "NextNode", m_sNextNode, kNextNameLength);
    info.Read("Index", m_nIndex);
}

void SLNode::OnAllObjectsCreated() {
    m_hNextNode = FindObjectByName(m_sNextNode, m_hObject);
    const SLNode* const next = GetNextNode();
    // The name led to an object, but to one of another class. Having no object of that name is not
    // reported.
    if (m_hNextNode && !next)
        PrintLog(PrintLevel::Error, "%s: \"%s\" is no node", g_pServer->ObjectName(m_hObject), m_sNextNode);
    // No next node is sent as 0, just like a next node with the number 0. The order among nodes
    // doesn't matter here, because the numbers were read at PreCreate. They are cut to 16 bits: -1
    // goes out as 65535.
    g_pServer->SetCreationMessage(
        m_hObject, Pack(MSG_SC_INIT_NODE,
                        GAMEPROTO_SC_INIT_NODE{.m_nNode = static_cast<std::uint16_t>(m_nIndex),
                                               .m_nType = static_cast<std::uint8_t>(m_nType),
                                               .m_nNextNode = static_cast<std::uint16_t>(next ? next->m_nIndex : 0)}));
    if (m_nType < kSLNodeTypeCount) g_Nodes[m_nType].push_back(this);
}

LTVector SLNode::GetPosition() const {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return position;
}

/// Whoever is created earlier may ask before the name has been looked up.
SLNode* SLNode::GetNextNode() const {
    const HOBJECT next = m_hNextNode ? m_hNextNode : FindFirstObject(m_sNextNode);
    return FindObject<SLNode>(next);
}

// Stops at the first node that is already in the list, wherever that is. If A leads to B, B to C
// and C back to B, the way is A, B, C.
std::vector<const SLNode*> SLNode::GetWayFromHere() const {
    std::vector<const SLNode*> way;
    for (const SLNode* node = this; node && std::ranges::find(way, node) == way.end(); node = node->GetNextNode())
        way.push_back(node);
    return way;
}

// Of nodes with the same number the one that entered first is found. The number is compared as a
// 16-bit one, so a node numbered above 32767 can't be reached.
HOBJECT FindSLNodeHandle(std::int16_t index, unsigned type) {
    const auto nodes = GetNodes(type);
    const auto found = std::ranges::find(nodes, index, &SLNode::GetIndex);
    return found != nodes.end() ? (*found)->m_hObject : HOBJECT{};
}

SLNode* FindNearestSLNode(unsigned type, const LTVector& target, const LTVector& centre, float radius) {
    SLNode* nearest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (SLNode* const node : GetNodes(type)) {
        const LTVector position = node->GetPosition();
        const float distance = VectorDistanceSqr(position, target);
        // The circle around the centre ignores height, but the distance to the target includes it.
        // A node exactly on the circle is outside, unlike in the two searches below. Of equally
        // near nodes the first one stays.
        if (HorizontalDistanceSqr(position, centre) >= radius * radius || distance >= best) continue;
        nearest = node;
        best = distance;
    }
    return nearest;
}

SLNode* FindRandomSLNodeInRadius(unsigned type, const LTVector& point, float radius) {
    const auto isNear = [&](const SLNode* node) {
        return VectorDistanceSqr(node->GetPosition(), point) <= radius * radius;
    };
    const auto nodes = GetNodes(type);
    // Counts first and draws afterwards, so that each near node has its own number and no list has
    // to be built.
    const auto count = static_cast<int>(std::ranges::count_if(nodes, isNear));
    if (count == 0) return nullptr;
    int draw = GetRandomUpTo(count - 1);
    // The draw goes down only at near nodes, because isNear is asked first. With three near nodes
    // and a draw of 2, the first two bring it to 0 and the third is taken. The count above 0
    // ensures that there is something to dereference.
    return *std::ranges::find_if(nodes, [&](const SLNode* node) { return isNear(node) && draw-- == 0; });
}

void CollectSLNodesInRadius(std::vector<SLNode*>& nodes, unsigned type, const LTVector& point, float radius,
                            bool sort) {
    const auto distance = [&](const SLNode* node) { return VectorDistanceSqr(node->GetPosition(), point); };
    std::ranges::copy_if(GetNodes(type), std::back_inserter(nodes),
                         [&](const SLNode* node) { return distance(node) <= radius * radius; });
    // Sorts the whole list, including what the caller had in it before. Nodes at equal distance
    // keep their order. The distance is not stored, so comparisons ask the engine for positions
    // again.
    if (sort) std::ranges::stable_sort(nodes, {}, distance);
}
