// Vectors and boxes as the headless engine reckons with them.
#pragma once

#include "engine/types.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vectors {

// Small arithmetic on vectors, rotations and axis-aligned boxes, without any state. Length and
// Unrotate build on Dot and Cross. A Box holds its lowest and highest corner, and Meets relies on
// minimum being no greater than maximum along each axis.
constexpr float Dot(const LTVector& a, const LTVector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr LTVector Cross(const LTVector& a, const LTVector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Length(const LTVector& a) { return std::sqrt(Dot(a, a)); }
inline bool IsFinite(const LTVector& a) { return std::isfinite(a.x) && std::isfinite(a.y) && std::isfinite(a.z); }
constexpr LTVector Lowest(const LTVector& a, const LTVector& b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr LTVector Highest(const LTVector& a, const LTVector& b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

// Lets a loop go through the components: v.*axis is x, then y, then z.
constexpr std::array<float LTVector::*, 3> kAxes = {&LTVector::x, &LTVector::y, &LTVector::z};

/// The vector as it looks from inside the rotation.
inline LTVector Unrotate(const LTRotation& r, const LTVector& v) {
    // Negating x, y and z turns the rotation round, which holds only for a quaternion of length 1.
    // The sum below then rotates v without building a matrix.
    const LTVector axis{-r.x, -r.y, -r.z};
    const LTVector twice = Cross(axis, v) * 2;
    return v + twice * r.w + Cross(axis, twice);
}

struct Box {
    LTVector minimum, maximum;

    static constexpr Box Around(const LTVector& centre, const LTVector& halfExtents) {
        return {centre - halfExtents, centre + halfExtents};
    }
    constexpr bool Meets(const Box& other) const {  // also when they only touch
        return minimum.x <= other.maximum.x && other.minimum.x <= maximum.x && minimum.y <= other.maximum.y &&
               other.minimum.y <= maximum.y && minimum.z <= other.maximum.z && other.minimum.z <= maximum.z;
    }
};

}  // namespace vectors
