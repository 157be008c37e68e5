// Marked points of a level, which clients know by their number.
#pragma once

#include "engine/types.h"
#include "protocol/level_events.h"

#include <string>
#include <string_view>
#include <vector>

/// The point that an object of the level marks.
GAMEPROTO_SC_POINT_DATA::Point GetMarkedPoint(HOBJECT object);

/// False for one more than clients can be told of, which is reported.
bool HasRoomForPoint(std::size_t known, HOBJECT object);

class PointList {
public:
    void Clear();
    void Add(HOBJECT object);                    ///< under its name
    int FindIndex(std::string_view name) const;  ///< the first one, whatever the letter case; -1 for none
    void SendPointData(MessageNumber number);    ///< to everybody; nothing when there are none

private:
    std::vector<std::string> m_Names;  ///< in lower case
    GAMEPROTO_SC_POINT_DATA m_Data;
};
