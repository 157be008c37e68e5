// Camera points of a level, and the shot that shows them.
#pragma once

class CCameraPointMgr {
public:
    void Reset();          ///< before a world starts
    void Update();         ///< every frame: ends a shot when its time is over
    void SendPointData();  ///< all points, to all clients
};
