/*
 * Manages the areas where players slide down ropes or along walls. An area takes its place in
 * g_Areas as its number, finds its two nodes by name and tells clients about both; a fly node at
 * the start makes it a sliding wall. Its ropes are a pool of CRappel objects, each marked with its
 * user's number or kNoPlayer. Numbers are given out once all objects exist, and go on counting
 * until ClearRappelAreas empties the list.
 */
#include "world/rappel_area.h"

#include "ai/level/fly_node.h"
#include "ai/level/map_tables.h"
#include "ai/level/sl_node.h"
#include "character/character.h"
#include "character/find_character.h"
#include "player/carry.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/character_box.h"
#include "world/object_property.h"

#include <optional>

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    Real("Speed", 100),  // has no effect
    Text("Start", "", kPropertyObject),
    Text("End", "", kPropertyObject),
};

constexpr std::uint32_t kClientFlags = kFlagForClients | kFlagVisible;
constexpr std::size_t kLongestName = 255;
constexpr int kMaxWallNodes = 256;  // clients know a node by 8 bits

// Entries are only appended, so a number stays with its area until the whole list is cleared.
std::vector<HOBJECT> g_Areas;  // by their index

/// Of a node of either class, none for anything else.
std::optional<int> GetNodeIndex(HOBJECT object) {
    // A dynamic_cast of a null pointer gives null, so an object without a class falls through to
    // no index.
    BaseClass* const node = g_pServer->ObjectOf(object);
    if (const auto* const flyNode = dynamic_cast<const AIFlyNode*>(node)) return flyNode->GetIndex();
    if (const auto* const wayPoint = dynamic_cast<const SLNode*>(node)) return wayPoint->GetIndex();
    return {};
}

}  // namespace

// ---- Ropes

REGISTER_CLASS(CRappel);

CRappel::CRappel() = default;
CRappel::~CRappel() = default;

std::uint32_t CRappel::EngineMessageFn(EngineMessage message, void* data, float value) {
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    // Set after the base class has had its turn, because this replaces the flags as a whole.
    if (message == EngineMessage::PreCreate) static_cast<ObjectCreateInfo*>(data)->flags = kClientFlags;
    return answer;
}

std::uint32_t CRappel::ObjectMessageFn(HOBJECT /*sender*/, MessageReader message) {
    // The rope becomes free but the object stays, ready for the next TakeRope.
    if (message.ReadBits(32) == kObjectMessageReset) m_nUser = kNoPlayer;
    return 1;
}

// Prefers a free rope of this area and creates one only when all are in use, so the pool grows to
// the largest number of users at one time. False means that no rope could be created.
bool CRappelArea::TakeRope(std::uint8_t player) {
    ReleaseRope(player);  // somebody may have left the match with it
    CRappel* rope = nullptr;
    // The callback runs on for the remaining ropes, so the test of rope makes the first free one
    // win.
    ForEachOf<CRappel>(m_Ropes, [&](CRappel& known) {
        if (!rope && known.m_nUser == kNoPlayer) rope = &known;
    });
    if (!rope) {
        rope = dynamic_cast<CRappel*>(g_pServer->CreateObject(g_pServer->FindClass("CRappel"), {}));
        if (!rope) return false;
        // Without this entry neither ReleaseRope, a reset nor RelayVelAndRot would reach the new
        // rope.
        Enter(m_Ropes, rope->m_hObject);
    }
    rope->m_nUser = player;
    return true;
}

// Does nothing for a player without a rope here, which lets TakeRope call it first in any case.
void CRappelArea::ReleaseRope(std::uint8_t player) {
    ForEachOf<CRappel>(m_Ropes, [=](CRappel& rope) {
        if (rope.m_nUser == player) rope.m_nUser = kNoPlayer;
    });
}

void CRappelArea::RelayVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT& movement) {
    ForEachOf<CRappel>(m_Ropes, [&](const CRappel& rope) {
        // Movement counts only from a player who holds a rope of this area. As TakeRope releases
        // before it gives, he has one at most, and the message goes out once.
        if (rope.m_nUser != movement.m_nPlayer) return;
        SendToClient(
            Pack(MSG_SC_RAPPEL_VELANDROT, GAMEPROTO_SC_RAPPEL_VELANDROT{.m_nArea = static_cast<std::uint8_t>(m_nIndex),
                                                                        .m_nPlayer = movement.m_nPlayer,
                                                                        .m_vVelocity = movement.m_vVelocity,
                                                                        .m_vRotation = movement.m_vRotation,
                                                                        .m_fValue = movement.m_fValue}),
            {});
    });
}

// ---- Areas

REGISTER_CLASS(CRappelArea, kProperties);

CRappelArea::CRappelArea() = default;
CRappelArea::~CRappelArea() = default;

std::uint32_t CRappelArea::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
        return 1;
    }
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    if (message != EngineMessage::PreCreate) return answer;
    auto& info = *static_cast<ObjectCreateInfo*>(data);
    info.flags = kClientFlags;
    // For an area created any other way the names stay empty, and so both nodes stay null.
    if (value == kCreatedFromLevel) {
        ReadText(info, "Start", m_sStart, kLongestName);
        ReadText(info, "End", m_sEnd, kLongestName);
        info.Read("Dims", m_vDims);
    }
    return answer;
}

std::uint32_t CRappelArea::ObjectMessageFn(HOBJECT /*sender*/, MessageReader message) {
    if (message.ReadBits(32) == kObjectMessageReset)
        ForEachOf<CRappel>(m_Ropes, [](CRappel& rope) { rope.m_nUser = kNoPlayer; });
    return 1;
}

/// Null, and reported, when it is missing or no node.
HOBJECT CRappelArea::FindNode(const std::string& name) const {
    const HOBJECT node = FindObjectByName(name, m_hObject);
    // Tests whether there is an index, not its value, so node 0 is accepted. A missing object was
    // already reported by FindObjectByName; only one of another class is reported below.
    if (!node || GetNodeIndex(node)) return node;
    PrintLog(PrintLevel::Error, "%s: \"%s\" is no node", g_pServer->ObjectName(m_hObject), name);
    return {};
}

void CRappelArea::OnAllObjectsCreated() {
    // Taken before the handle is added, so the first area gets 0 and the number equals its place
    // in the list.
    m_nIndex = static_cast<int>(g_Areas.size());
    g_Areas.push_back(m_hObject);
    g_pPhysics->SetDims(m_hObject, m_vDims);
    m_hStart = FindNode(m_sStart);
    m_hEnd = FindNode(m_sEnd);
    // The start node alone decides; the class of the end node isn't looked at.
    m_bSlidingWall = IsAIFlyNode(m_hStart);
    g_pServer->SetCreationMessage(
        m_hObject,
        Pack(MSG_SC_INIT_RAPPEL_AREA, GAMEPROTO_SC_INIT_RAPPEL_AREA{
                                          .m_vDims = m_vDims,
                                          .m_nArea = static_cast<std::uint8_t>(m_nIndex),
                                          .m_nStartNode = static_cast<std::uint8_t>(GetNodeIndex(m_hStart).value_or(0)),
                                          .m_nEndNode = static_cast<std::uint8_t>(GetNodeIndex(m_hEnd).value_or(0))}));
}

/// The area reaches twice as far as its size says.
bool CRappelArea::IsPlayerInside(HOBJECT player) const {
    const CCharacter* const character = FindCharacterById(player);
    if (!character || character->tCharacterIndex == kNoPlayer) return false;
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return IsObjectInBox(player, BoxAround(position, m_vDims * 2));
}

std::vector<LTVector> CRappelArea::GetWallPoints() const {
    std::vector<LTVector> points;
    const auto first = GetNodeIndex(m_hStart), last = GetNodeIndex(m_hEnd);
    if (!first || !last || !g_pAIFlyNodeManager) return points;
    // Goes upwards only, so an end below the start gives no points. Numbers without a node are
    // skipped: from 3 to 6 without a 5 the way is 3, 4, 6. The 64-bit index can't overflow when
    // the last number is the largest int.
    for (std::int64_t index = *first; index <= *last && index - *first < kMaxWallNodes; ++index)
        if (const AIFlyNode* const node = g_pAIFlyNodeManager->Find(static_cast<int>(index)))
            points.push_back(node->GetPosition());
    return points;
}

CarryWay CRappelArea::GetWay() const {
    constexpr float kAside = 500;  // a rope swings, and whoever lets go jumps off
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    // The doubled size is the same as in IsPlayerInside, widened by kAside along each axis: a size
    // of (50, 200, 50) becomes (600, 900, 600).
    CarryWay way{.m_fAside = kAside, .m_Area = BoxAround(position, m_vDims * 2 + LTVector{1, 1, 1} * kAside)};
    if (m_bSlidingWall) {
        way.m_Points = GetWallPoints();
    } else {
        // A rope is a straight way of two points, start first. An end whose position can't be had
        // is left out.
        for (const HOBJECT node : {m_hStart, m_hEnd})
            if (LTVector end; g_pServer->GetPosition(node, end)) way.m_Points.push_back(end);
    }
    return way;
}

void CRappelArea::SendSlidingWallNodes(HCLIENT client) const {
    const auto first = GetNodeIndex(m_hStart), last = GetNodeIndex(m_hEnd);
    if (!m_bSlidingWall || !first || !last) return;
    const auto find = [](std::int64_t index) {
        return g_pAIFlyNodeManager ? g_pAIFlyNodeManager->Find(static_cast<int>(index)) : nullptr;
    };
    // Unlike GetWallPoints this sends a message for a number without a node too, with the fields
    // at their defaults, so from 3 to 6 there are four in any case.
    for (std::int64_t index = *first; index <= *last && index - *first < kMaxWallNodes; ++index) {
        GAMEPROTO_SC_SLIDINGWALL_NODE message{.m_nArea = static_cast<std::uint8_t>(m_nIndex)};
        if (const AIFlyNode* const node = find(index)) {
            message.m_vStart = node->GetPosition();
            message.m_rRotation = node->GetRotation();
        }
        // A piece of wall ends where the next node stands. For the last number this looks one past
        // the end node, and m_vEnd keeps its default when nothing is there.
        if (const AIFlyNode* const next = find(index + 1)) message.m_vEnd = next->GetPosition();
        SendToClient(Pack(MSG_SC_SLIDINGWALL_NODE, message), client);
    }
}

CRappelArea* FindRappelArea(int index) {
    // Any number may be asked for; one that no area has gives null, which callers must test.
    if (index < 0 || index >= std::ssize(g_Areas)) return nullptr;
    return FindObject<CRappelArea>(g_Areas[static_cast<std::size_t>(index)]);
}

// Forgets the handles without removing the objects; the next area to enter gets 0 again.
void ClearRappelAreas() { g_Areas.clear(); }

void LetRopeGo(CCharacter& player) {
    if (!player.m_bOnRappel) return;
    // Copied first, so that the area and EndRappel get the same number. The player's rappel ends
    // even when the area can't be found.
    const int index = player.m_nRappelId;
    if (CRappelArea* const area = FindRappelArea(index)) area->ReleaseRope(player.tCharacterIndex);
    player.EndRappel(index);
}

void SendAllSlidingWallNodes(HCLIENT client) {
    // Needs no choice of areas here, since one that is no sliding wall returns before it sends
    // anything.
    ForEachOf<CRappelArea>(g_Areas, [=](const CRappelArea& area) { area.SendSlidingWallNodes(client); });
}
