// A place of the level where bots may walk. Ways and scripts call it by its number.
#pragma once

#include "engine/types.h"

#include <string>

struct AIBotPathPointData {
    LTVector position;  ///< at the height of a bot's body, once `ABMapInfo` has looked for the ground
    LTRotation rotation;
    float levelHeight = 0;  ///< where the level has it
    int pointIndex = -1;
    std::string areaName;  ///< of the strategic area that it belongs to, in small letters; most belong to none
    int areaId = -1;
    std::string name;
    bool ignoreBotRotation = false;
};
