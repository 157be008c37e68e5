// What a map's events order from the objects of the level.
#pragma once

#include <array>
#include <cstdint>
#include <string>

/// One event of the map's table.
struct AIEventInfo {
    std::int32_t m_nEventID = -1;
    std::array<std::string, 5> m_strParam;  ///< names of camera points; the first one may be an effect point
    float m_fDelay = 0;                     ///< seconds; of a camera shot its length
    std::int32_t m_nParam = 0;              ///< the variant of what is to be done
};

/// One shot of the map's own table of shots.
struct CameraEventInfo {
    std::int32_t number = -1;
    std::int32_t gameType = 2;
    std::int32_t stage = 0, round = 0;  ///< for matches against monsters
    std::int32_t link = 0;              ///< 0: it comes at its time, else only after another shot
    float startTime = 0;                ///< seconds of the round
    std::array<std::string, 5> params;  ///< names of camera points
    float duration = 0;                 ///< seconds
    std::int32_t nextNumber = 0;        ///< the shot that is started right after this one
    std::int32_t endNumber = 0;         ///< the one that comes when this one is over
    bool active = true;                 ///< not played yet
};
