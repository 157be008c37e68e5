// The way that a bot walks.
#pragma once

#include "engine/types.h"

#include <vector>

struct BotMovePath {
    float length = 0;
    std::vector<LTVector> points;
    std::vector<int> pointKeys;  ///< one for each point

    void Clear() {
        length = 0;
        points.clear();
        pointKeys.clear();
    }
};
