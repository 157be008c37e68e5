// Rays that only the level's geometry stops.
#pragma once

#include "shell/globals.h"

/// A door or lift that the clients have moved out of its place in the level (world/moving_part.cpp).
bool IsMovedAway(HOBJECT object);

inline constexpr auto RayFilterObjectType2 = [](HOBJECT object) {
    return g_pCommon->TypeOf(object) == ObjectType::WorldModel && !IsMovedAway(object);
};
inline bool IsLevelBetween(const LTVector& from, const LTVector& to) {
    return g_pServer->CastSegment(from, to, kCastSight, RayFilterObjectType2).has_value();
}
