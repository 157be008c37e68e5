// What only the source files of AIServerObjectManager know of its state.
#pragma once

#include "ai/records.h"
#include "shell/timers.h"

#include <array>

class AISpawnWork {
public:
    struct DodgeZone {
        bool registered = false;
        bool flag = false;
        LTVector position;
        int weight = 0;  ///< how dangerous it is there
    };
    std::array<DodgeZone, 19> m_aDodgeZones;  ///< the level enters them
};
