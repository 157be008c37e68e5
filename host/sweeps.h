// Where a moving point or box meets boxes and triangles. Ways are vectors; times run from 0 at their start to 1.
#pragma once

#include "host/vectors.h"

#include <optional>

namespace host {

struct Meeting {
    float enter = 0, leave = 0;  ///< times
    LTVector normal;             ///< of the surface that is met at `enter`
    LTVector farNormal;          ///< of the one at `leave`
};

/// Empty when the point misses the box or begins inside.
std::optional<Meeting> MeetBox(const LTVector& from, const LTVector& way, const vectors::Box& box);

struct Triangle {
    Triangle(const std::array<LTVector, 3>& points, std::uint32_t surfaceType);

    std::array<LTVector, 3> corners;
    LTVector normal;
    std::uint32_t surface = 0;
};

/// From either side. The time when the point meets the triangle.
std::optional<float> MeetTriangle(const LTVector& from, const LTVector& way, const Triangle& triangle);

/// A box on its way. Gliding along a surface or out of it is no meeting.
std::optional<Meeting> SweepBox(const vectors::Box& start, const LTVector& way, const vectors::Box& box);
std::optional<Meeting> SweepBox(const vectors::Box& start, const LTVector& way, const Triangle& triangle);

/// Also when they only touch.
bool Overlap(const vectors::Box& box, const Triangle& triangle);

/// Points out of the second box where the first one is least deep in it.
LTVector ContactNormal(const vectors::Box& box, const vectors::Box& other);

}  // namespace host
