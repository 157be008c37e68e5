// Camera points of a level, and the shot that shows them. The clients move the camera; here is what they need for it,
// and when the shot is over.
#pragma once

#include "world/point_list.h"

#include <array>
#include <cstdint>
#include <span>

struct AIEventInfo;
struct CameraEventInfo;

class CCameraPointMgr {
public:
    void Reset();  ///< before a world starts
    void Register(HOBJECT point) { m_Points.Add(point); }
    int FindIndex(std::string_view name) const { return m_Points.FindIndex(name); }
    void SendPointData();  ///< all points, to all clients

    // A shot takes the place of the one before. When it ends, `next` goes to the level's camera events, which may go on
    // with another one; 0 for none. False when there is nothing to show.

    bool StartFromAction(const AIEventInfo* event, int next = 0);
    bool StartFromObject(const CameraEventInfo* event, int next = 0);
    void Update();  ///< every frame: ends a shot when its time is over

private:
    void Start(std::span<const std::string, 5> points, float seconds, bool isSecondKind, int next);

    PointList m_Points;
    bool m_bActive = false;
    std::uint32_t m_nStartTime = 0;
    std::uint32_t m_nDuration = 0;  ///< milliseconds
    int m_nNext = 0;
};
