// Points along which the Wave mode's monsters and helicopters move.
#pragma once

class WayPointList {
public:
    static WayPointList& GetInstance();

    void Clear();  ///< before a world starts
};
