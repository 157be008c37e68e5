// Points along which the Wave mode's monsters and helicopters move.
#pragma once

#include <string_view>

struct WayPoint {
    int m_nIndex = 0;  ///< by which clients know it
};

class WayPointList {
public:
    static WayPointList& GetInstance();

    const WayPoint* FindByTypeAndName(int type, std::string_view name) const;  ///< null for none; type 1: helicopters
    void Clear();                                                              ///< before a world starts
};
