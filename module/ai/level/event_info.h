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
    std::array<std::string, 5> params;  ///< names of camera points
    float duration = 0;                 ///< seconds
};
