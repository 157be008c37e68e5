/*
 * Builds the course of a twister from a chain of level objects and sends players along it. Once
 * all objects exist, TwisterVolume follows the legs from the first one, packs them into its
 * creation message for clients, and joins their points and times into m_Way and m_fTime. Carry
 * later hands that way to a player. Each TwistVolumeInfo looks up its nodes and its next leg by
 * name when asked, so none of this works before the level has been created.
 */
#include "world/twister.h"

#include "ai/level/sl_node.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "world/object_property.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace {

constexpr PropertyDef kVolumeProperties[] = {
    LongInt("Index"),
    Text("StartInfoObj", "", kPropertyObject),  // the first leg
    Text("EndInfoObj", "", kPropertyObject),    // nobody needs the last one
    Text("SoundPath", "", kPropertyFile),
};
constexpr PropertyDef kLegProperties[] = {
    LongInt("MoveTime", 10),
    Text("EvenyKey"),  // the levels write it so
    Text("StartNode", "", kPropertyObject),
    Text("EndNode", "", kPropertyObject),
    Text("NextVolumeInfo", "", kPropertyObject),  // only read when there is an EndNode
};

// The limits that ReadText applies to names of objects and to other texts.
constexpr std::size_t kLinkLength = 255;
constexpr std::size_t kTextLength = 127;

/// Null for none. A name that belongs to something else is reported, like one that nothing has.
template <class Object>
const Object* Find(std::string_view name, HOBJECT asker) {
    // The cast tells the cases apart: a handle without a matching object has the wrong class and
    // is logged here. The callers have to check for null.
    const HOBJECT object = FindObjectByName(name, asker);
    const auto* const found = dynamic_cast<const Object*>(g_pServer->ObjectOf(object));
    if (object && !found)
        PrintLog(PrintLevel::Error, "%s: \"%s\" doesn't belong to a twister", g_pServer->ObjectName(asker), name);
    return found;
}

// Compares indices, not addresses. It looks only at the way that starts at this node, so the
// opposite direction needn't be connected.
bool LeadsTo(const SLNode& start, int index) {
    return std::ranges::any_of(start.GetWayFromHere(), [=](const SLNode* node) { return node->GetIndex() == index; });
}

}  // namespace

REGISTER_CLASS(TwisterVolume, kVolumeProperties);
REGISTER_CLASS(TwistVolumeInfo, kLegProperties);

void TwisterVolume::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    ReadText(info, "StartInfoObj", m_sFirstLeg, kLinkLength);
    ReadText(info, "SoundPath", m_sSound, kTextLength);
    info.Read("Index", m_nIndex);
    // The parent sets the type, flags and first update, which the volume needs to notice players.
    WaveVolume::OnPrecreate(info, createdFrom);
}

void TwisterVolume::OnAllObjectsCreated() {
    const auto* const firstLeg = Find<TwistVolumeInfo>(m_sFirstLeg, m_hObject);
    // Without a first leg there is no course message, and m_Entry stays empty, so the volume isn't
    // in the list of twisters.
    if (!firstLeg) return;
    std::vector<const TwistVolumeInfo*> legs;
    // BuildCourse also fills legs, which the loop below needs.
    g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_TWISTER_COURSE_INIT, BuildCourse(*firstLeg, legs)));
    for (const TwistVolumeInfo* const leg : legs) {
        std::ranges::copy(leg->GetWay(), std::back_inserter(m_Way));
        // The times add up: a leg of 3000 and one of 5 make 3 + 5 = 8 seconds.
        m_fTime += leg->GetTime();
    }
    m_Entry.emplace(*this);
    WaveVolume::OnAllObjectsCreated();
}

/// A ring of legs ends where it would begin again.
GAMEPROTO_SC_INIT_TWISTER TwisterVolume::BuildCourse(const TwistVolumeInfo& firstLeg,
                                                     std::vector<const TwistVolumeInfo*>& legs) const {
    // The index is cut to 8 bits, so the -1 of a volume without one goes out as 255.
    GAMEPROTO_SC_INIT_TWISTER course{.m_nIndex = static_cast<std::uint8_t>(m_nIndex), .m_Sound = m_sSound};
    // Legs A, B, C with C leading back to B give three entries: B is found in the list and the
    // loop ends.
    for (const TwistVolumeInfo* leg = &firstLeg; leg && std::ranges::find(legs, leg) == legs.end();
         leg = leg->FindNextLeg()) {
        // The message has a fixed number of places. Legs beyond it are reported and left out, both
        // here and in the server's own way.
        if (legs.size() == course.m_Legs.size()) {
            PrintLog(PrintLevel::Error, "%s: a twister has at most %d legs", g_pServer->ObjectName(m_hObject),
                     legs.size());
            break;
        }
        course.m_Legs[legs.size()] = leg->Describe();
        legs.push_back(leg);
    }
    // The first leg has been added by now, so size - 1 doesn't wrap around. The last filled place
    // is used rather than the array's end, which may be unused.
    course.m_nFirstNode = static_cast<std::uint16_t>(course.m_Legs.front().m_nFirstNode);
    course.m_nLastNode = static_cast<std::uint16_t>(course.m_Legs[legs.size() - 1].m_nLastNode);
    return course;
}

void TwisterVolume::Carry(CPlayerObj& player) const {
    constexpr float kAside = 1000;  // so far out it spins him
    LTVector own;
    g_pServer->GetPosition(m_hObject, own);
    // The way starts at the volume itself, so the player is led from the entrance to the first
    // node. The points are copied, as m_Way is needed again for the next player.
    CarryWay way{.m_Points = {own}, .m_fAside = kAside};
    std::ranges::copy(m_Way, std::back_inserter(way.m_Points));
    BeginCarry(player, std::move(way), m_fTime);
}

// Something that is no longer a character is dropped from the list without OnLeave.
bool TwisterVolume::KeepInside(HOBJECT object) { return FindCharacterById(object) != nullptr; }

std::uint32_t TwistVolumeInfo::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        const auto& info = *static_cast<ObjectCreateInfo*>(data);
        if (info.Find("MoveTime")) info.Read("MoveTime", m_nMoveTime);  // else 0, not what editors offer
        ReadText(info, "EvenyKey", m_sEventKey, kTextLength);
        ReadText(info, "StartNode", m_sStartNode, kLinkLength);
        ReadText(info, "EndNode", m_sEndNode, kLinkLength);
        // A leg without an EndNode ends the course, whatever its NextVolumeInfo says.
        if (info.Find("EndNode")) ReadText(info, "NextVolumeInfo", m_sNextLeg, kLinkLength);
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

GAMEPROTO_SC_INIT_TWISTER::Leg TwistVolumeInfo::Describe() const {
    GAMEPROTO_SC_INIT_TWISTER::Leg leg{.m_nMoveTime = m_nMoveTime};
    // The target has a fixed size; the limit on reading EvenyKey is what bounds this copy.
    std::ranges::copy(m_sEventKey, leg.m_EventKey.begin());
    const auto* const start = Find<SLNode>(m_sStartNode, m_hObject);
    const auto* const end = Find<SLNode>(m_sEndNode, m_hObject);
    // A leg that fails this keeps its time and event key but gets no nodes, and it still takes its
    // place in the course.
    if (start && end && LeadsTo(*start, end->GetIndex())) {
        leg.m_nFirstNode = start->GetIndex();
        leg.m_nLastNode = end->GetIndex();
    } else {
        PrintLog(PrintLevel::Error, "%s: no way leads from \"%s\" to \"%s\"", g_pServer->ObjectName(m_hObject),
                 m_sStartNode, m_sEndNode);
    }
    return leg;
}

// The points up to and including the end node. If the way runs through nodes 4, 7, 9 and 12 and
// the leg ends at 9, it returns three points.
std::vector<LTVector> TwistVolumeInfo::GetWay() const {
    const auto* const start = Find<SLNode>(m_sStartNode, m_hObject);
    const auto* const end = Find<SLNode>(m_sEndNode, m_hObject);
    std::vector<LTVector> way;
    if (!start || !end || !LeadsTo(*start, end->GetIndex())) return way;
    for (const SLNode* const node : start->GetWayFromHere()) {
        way.push_back(node->GetPosition());
        // After the push, so that the end node itself is part of the way.
        if (node->GetIndex() == end->GetIndex()) break;
    }
    return way;
}

/// Levels write milliseconds, but what editors offer can only be seconds.
float TwistVolumeInfo::GetTime() const {
    constexpr int kMostSeconds = 100;
    const auto time = static_cast<float>(m_nMoveTime);
    // 10 means 10 seconds and 3000 means 3. The border is sharp: 99 is 99 seconds, 100 is a tenth
    // of one.
    return m_nMoveTime < kMostSeconds ? time : time / 1000;
}

const TwistVolumeInfo* TwistVolumeInfo::FindNextLeg() const { return Find<TwistVolumeInfo>(m_sNextLeg, m_hObject); }
