/*
 * Finds when and where a moving point or box meets a box or triangle, mostly by comparing the
 * extents of two bodies axis after axis. Each sweep feeds its axes to one Overlaps, which narrows
 * the span of times in which the bodies overlap along all axes so far, and stops at the first axis
 * that keeps them apart. AllAxes supplies the axes for triangles, both to the sweep and to the
 * motionless test Overlap. MeetTriangle solves for the point directly instead.
 */
#include "host/sweeps.h"

#include <limits>

using namespace vectors;

namespace host {

namespace {

constexpr float kNever = std::numeric_limits<float>::infinity();

/// Looks at two bodies along one axis after the other, while the first one moves. They meet when they overlap along
/// all.
class Overlaps {
public:
    /// `speed` is the first one's way along the axis. Answers false when they never meet.
    bool Along(const LTVector& axis, float minimum, float maximum, float otherMinimum, float otherMaximum,
               float speed) {
        const float ahead = otherMinimum - maximum;   // the way until they touch, when the other lies ahead
        const float behind = otherMaximum - minimum;  // the way until the first has passed it
        // Without motion along this axis the times stay as they are; the bodies must already
        // overlap here, and touching is not enough.
        if (speed == 0) return ahead < 0 && behind > 0;
        // A first body from 0 to 1, another from 3 to 4 and a speed of 10 give ahead 2 and behind
        // 4, so they overlap from 0.2 to 0.4. Moving back towards a body behind it, both distances
        // are negative and change roles, so the times come out positive again.
        const float enter = (speed > 0 ? ahead : behind) / speed;
        const float leave = (speed > 0 ? behind : ahead) / speed;
        // The latest entry counts, as only then the last gap closes. On a tie the axis tested
        // first keeps its normal.
        if (enter > m_Meeting.enter) {
            m_Meeting.enter = enter;
            m_Meeting.normal = speed > 0 ? -axis : axis;
        }
        if (leave < m_Meeting.leave) {
            m_Meeting.leave = leave;
            m_Meeting.farNormal = speed > 0 ? axis : -axis;
        }
        return m_Meeting.enter < m_Meeting.leave;
    }

    std::optional<Meeting> Result() const {
        // An entry before 0 means that they overlapped at the start, one after 1 that the way ends
        // too early. Without any motion it stays at minus infinity and is refused too.
        if (m_Meeting.enter < 0 || m_Meeting.enter > 1) return {};
        return m_Meeting;
    }

private:
    Meeting m_Meeting{-kNever, kNever, {}, {}};
};

/// Calls `test` with each axis along which a box and a triangle can lie apart, until it answers false.
template <class Test>
bool AllAxes(const Triangle& triangle, Test test) {
    // Up to 13 axes: the triangle's normal, the box's three, and each of these crossed with the
    // three edges.
    if (!test(triangle.normal)) return false;
    for (const auto axis : kAxes) {
        LTVector direction;
        direction.*axis = 1;
        if (!test(direction)) return false;
        for (int corner = 0; corner < 3; ++corner) {
            const LTVector across = Cross(direction, triangle.corners[(corner + 1) % 3] - triangle.corners[corner]);
            const float length = Length(across);
            // An edge almost parallel to the box's axis gives no usable direction. The others are
            // brought to length 1, since a sweep may return them as normals.
            if (length > 1e-3f && !test(across * (1 / length))) return false;
        }
    }
    return true;
}

struct Span {
    float minimum, maximum;
};

Span Along(const Box& box, const LTVector& axis) {
    const LTVector half = (box.maximum - box.minimum) * 0.5f;
    const float middle = Dot(box.minimum + half, axis);
    const float reach = half.x * std::abs(axis.x) + half.y * std::abs(axis.y) + half.z * std::abs(axis.z);
    return {middle - reach, middle + reach};
}

Span Along(const Triangle& triangle, const LTVector& axis) {
    const auto [lowest, highest] =
        std::minmax({Dot(triangle.corners[0], axis), Dot(triangle.corners[1], axis), Dot(triangle.corners[2], axis)});
    return {lowest, highest};
}

}  // namespace

Triangle::Triangle(const std::array<LTVector, 3>& points, std::uint32_t surfaceType)
    : corners(points), surface(surfaceType) {
    const LTVector across = Cross(points[1] - points[0], points[2] - points[0]);
    const float length = Length(across);
    if (length > 0) normal = across * (1 / length);
}

std::optional<Meeting> MeetBox(const LTVector& from, const LTVector& way, const Box& box) {
    return SweepBox({from, from}, way, box);
}

std::optional<float> MeetTriangle(const LTVector& from, const LTVector& way, const Triangle& triangle) {
    const LTVector side1 = triangle.corners[1] - triangle.corners[0];
    const LTVector side2 = triangle.corners[2] - triangle.corners[0];
    const LTVector across = Cross(way, side2);
    const float determinant = Dot(side1, across);
    if (determinant == 0) return {};
    const LTVector start = from - triangle.corners[0];
    const float u = Dot(start, across) / determinant;
    const LTVector other = Cross(start, side1);
    const float v = Dot(way, other) / determinant;
    constexpr float rim = 1e-5f;  // neighbours leave no gap between them
    // u and v are the shares of the two sides in the point where the plane is met. The negated
    // form refuses a NaN as well.
    if (!(u >= -rim && v >= -rim && u + v <= 1 + rim)) return {};
    const float time = Dot(side2, other) / determinant;
    if (!(time >= 0 && time <= 1)) return {};
    return time;
}

std::optional<Meeting> SweepBox(const Box& start, const LTVector& way, const Box& box) {
    Overlaps overlaps;
    for (const auto axis : kAxes) {
        LTVector direction;
        direction.*axis = 1;
        if (!overlaps.Along(direction, start.minimum.*axis, start.maximum.*axis, box.minimum.*axis, box.maximum.*axis,
                            way.*axis)) {
            return {};
        }
    }
    return overlaps.Result();
}

std::optional<Meeting> SweepBox(const Box& start, const LTVector& way, const Triangle& triangle) {
    Overlaps overlaps;
    const bool meet = AllAxes(triangle, [&](const LTVector& axis) {
        const Span own = Along(start, axis), other = Along(triangle, axis);
        return overlaps.Along(axis, own.minimum, own.maximum, other.minimum, other.maximum, Dot(way, axis));
    });
    return meet ? overlaps.Result() : std::nullopt;
}

bool Overlap(const Box& box, const Triangle& triangle) {
    return AllAxes(triangle, [&](const LTVector& axis) {
        const Span own = Along(box, axis), other = Along(triangle, axis);
        return own.minimum <= other.maximum && other.minimum <= own.maximum;
    });
}

LTVector ContactNormal(const Box& box, const Box& other) {
    LTVector normal;
    float least = kNever;
    for (const auto axis : kAxes) {
        const float above = other.maximum.*axis - box.minimum.*axis;  // how far to go up the axis to be free
        const float below = box.maximum.*axis - other.minimum.*axis;
        if (std::min(above, below) >= least) continue;
        least = std::min(above, below);
        normal = {};
        // With a box from 9 to 12 and the other from 0 to 10, above is 1 and below is 12, so the
        // normal points up this axis.
        normal.*axis = above <= below ? 1.0f : -1.0f;
    }
    return normal;
}

}  // namespace host
