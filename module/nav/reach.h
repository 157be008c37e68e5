// How far navigation reaches.
#pragma once

#include "engine/types.h"

#include <cmath>

/// Centimetres from the origin. The squares of such distances are still exact enough for the library.
inline constexpr float kFarthest = 1e7f;

inline bool IsInReach(const LTVector& point) {
    return std::abs(point.x) <= kFarthest && std::abs(point.y) <= kFarthest && std::abs(point.z) <= kFarthest;
}
