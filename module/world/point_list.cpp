/*
 * Collects marked points under their names and sends them to clients in one message. Names and
 * points stand in two lists of equal length, so the index that FindIndex returns is also the
 * point's place in the message.
 */
#include "world/point_list.h"

#include "data/text_values.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>

GAMEPROTO_SC_POINT_DATA::Point GetMarkedPoint(HOBJECT object) {
    GAMEPROTO_SC_POINT_DATA::Point point;
    g_pServer->GetPosition(object, point.m_vPosition);
    g_pServer->GetRotation(object, point.m_rRotation);
    return point;
}

bool HasRoomForPoint(std::size_t known, HOBJECT object) {
    constexpr std::size_t kRoom = decltype(GAMEPROTO_SC_POINT_DATA::m_Points)::static_capacity;
    // The limit comes from the message's own array type and follows any change there.
    if (known < kRoom) return true;
    PrintLog(PrintLevel::Error, "%s: clients know no more than %d such points", g_pServer->ObjectName(object), kRoom);
    return false;
}

void PointList::Clear() {
    m_Names.clear();
    m_Data.m_Points.clear();
}

void PointList::Add(HOBJECT object) {
    // Tested before either list grows, or a name could be left without its point.
    if (!HasRoomForPoint(m_Names.size(), object)) return;
    m_Names.push_back(ToLowerCopy(g_pServer->ObjectName(object)));
    m_Data.m_Points.push_back(GetMarkedPoint(object));
}

int PointList::FindIndex(std::string_view name) const {
    const auto found = std::ranges::find(m_Names, ToLowerCopy(name));
    return found != m_Names.end() ? static_cast<int>(found - m_Names.begin()) : -1;
}

void PointList::SendPointData(MessageNumber number) {
    if (!m_Names.empty()) SendToClient(Pack(number, m_Data), {});
}
