/*
 * Numbers the points of a level and makes them findable by type and name or by type and index. A
 * point reads its settings in OnPrecreate, joins the shared list in OnAllObjectsCreated, packs its
 * data for clients right after that, and leaves the list in its destructor. The list holds plain
 * pointers and does not own the points.
 */
#include "modes/wave/creeps/way_points.h"

#include "protocol/way_points.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/object_property.h"

#include <algorithm>

namespace {

constexpr const char* kPointTypes[] = {"None", "CargoHelicopter"};
constexpr PropertyChoices kChoices[] = {{"PointType", kPointTypes}};
constexpr std::size_t kPointNameLength = 32;

constexpr PropertyDef kProperties[] = {
    Text("PointType", kPointTypes[kWayPointNone], kPropertyChoices),
    Text("PointName"),
    Real("PointTime"),
};

struct WayPointPlugin : ChoicePlugin {
    WayPointPlugin() : ChoicePlugin(kChoices) {}
};

}  // namespace

REGISTER_CLASS(WayPoint, kProperties, MakePlugin<WayPointPlugin>);

WayPoint::~WayPoint() { WayPointList::GetInstance().Remove(this); }

void WayPoint::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    // A point that does not come from a level has no properties to read and keeps the values it
    // already has.
    if (!isFromLevel) return;
    std::string type;
    info.Read("PointType", type);
    // Any text but "CargoHelicopter", an unknown one included, gives kWayPointNone.
    m_nType = type == kPointTypes[kWayPointHelicopter] ? kWayPointHelicopter : kWayPointNone;
    ReadText(info, "PointName", m_Name, kPointNameLength);
    info.Read("PointTime", m_fTime);
}

void WayPoint::OnAllObjectsCreated() {
    m_vPosition = GetPosition();
    if (m_Name.empty()) m_Name = g_pServer->ObjectName(m_hObject).substr(0, kNameLength);
    // Must precede SendInfo: Register assigns the index that goes into the message, which would
    // otherwise still be 0.
    WayPointList::GetInstance().Register(this);
    SendInfo();
}

void WayPoint::SendInfo() const {
    GAMEPROTO_SC_WAYPOINT info;
    info.m_Point = {.m_nIndex = static_cast<std::uint16_t>(m_nIndex),
                    .m_nType = static_cast<std::uint8_t>(m_nType),
                    .m_Name = m_Name,
                    .m_fTime = m_fTime};
    SetCreationMessage(Pack(MSG_SC_WAYPOINT, info));
}

WayPointList& WayPointList::GetInstance() {
    static WayPointList points;
    return points;
}

void WayPointList::Register(WayPoint* point) {
    m_Points.push_back(point);
    // The first point gets 1. The count does not drop in Remove: after three points and one
    // removal the next is still 4, so no index is given twice until Clear.
    point->m_nIndex = ++m_nCount;
}

void WayPointList::Remove(const WayPoint* point) { std::erase(m_Points, point); }
// Numbering starts at 1 again. The points themselves are not deleted; when one is destroyed later,
// its Remove finds nothing to erase.
void WayPointList::Clear() { *this = {}; }

const WayPoint* WayPointList::FindByTypeAndName(int type, std::string_view name) const {
    const auto isIt = [&](const WayPoint* point) { return point->m_nType == type && point->m_Name == name; };
    const auto point = std::ranges::find_if(m_Points, isIt);
    return point != m_Points.end() ? *point : nullptr;
}

const WayPoint* WayPointList::FindByTypeAndIndex(int type, int index) const {
    const auto isIt = [&](const WayPoint* point) { return point->m_nType == type && point->m_nIndex == index; };
    const auto point = std::ranges::find_if(m_Points, isIt);
    return point != m_Points.end() ? *point : nullptr;
}
