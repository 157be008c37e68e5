// Rays that only the level's geometry stops.
#pragma once

#include "shell/globals.h"

inline constexpr auto RayFilterObjectType2 = [](HOBJECT object) {
    return g_pCommon->TypeOf(object) == ObjectType::WorldModel;
};
inline bool IsLevelBetween(const LTVector& from, const LTVector& to) {
    return g_pServer->CastSegment(from, to, kCastSight, RayFilterObjectType2).has_value();
}
