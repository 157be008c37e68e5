#include "host/sweeps.h"

#include <limits>

using namespace vectors;

namespace {

constexpr float kNever = std::numeric_limits<float>::infinity();

/// Two bodies that move along one another, seen along one axis after the other. They meet when they overlap on all.
class Separation {
public:
    /// `distance` is the room between the bodies along the axis, negative while they overlap by that much; `depth` the
    /// same seen from the other side. `speed` is how fast the first closes in.
    /// Answers false when they never meet.
    bool Axis(const LTVector& axis, float firstMinimum, float firstMaximum, float secondMinimum, float secondMaximum,
              float speed) {
        const float before = secondMinimum - firstMaximum;  // above 0: the second lies ahead
        const float after = secondMaximum - firstMinimum;   // below 0: the second lies behind
        if (speed == 0) return before < 0 && after > 0;
        const float enters = (speed > 0 ? before : after) / speed;
        const float leaves = (speed > 0 ? after : before) / speed;
        if (enters > m_Meeting.enter) {
            m_Meeting.enter = enters;
            m_Meeting.normal = speed > 0 ? -axis : axis;
        }
        if (leaves < m_Meeting.leave) {
            m_Meeting.leave = leaves;
            m_Meeting.farNormal = speed > 0 ? axis : -axis;
        }
        return m_Meeting.enter < m_Meeting.leave;
    }

    std::optional<Meeting> Result() const {
        if (m_Meeting.enter < 0 || m_Meeting.enter > 1) return {};
        return m_Meeting;
    }

private:
    Meeting m_Meeting{-kNever, kNever, {}, {}};
};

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
    if (!(u >= -rim && v >= -rim && u + v <= 1 + rim)) return {};
    const float time = Dot(side2, other) / determinant;
    if (!(time >= 0 && time <= 1)) return {};
    return time;
}

std::optional<Meeting> SweepBox(const Box& start, const LTVector& way, const Box& box) {
    Separation separation;
    for (const auto axis : kAxes) {
        LTVector direction;
        direction.*axis = 1;
        if (!separation.Axis(direction, start.minimum.*axis, start.maximum.*axis, box.minimum.*axis, box.maximum.*axis,
                             way.*axis)) {
            return {};
        }
    }
    return separation.Result();
}

std::optional<Meeting> SweepBox(const Box& start, const LTVector& way, const Triangle& triangle) {
    const LTVector centre = (start.minimum + start.maximum) * 0.5f;
    const LTVector half = (start.maximum - start.minimum) * 0.5f;
    Separation separation;
    const auto along = [&](const LTVector& axis) {
        const float middle = Dot(centre, axis);
        const float reach = half.x * std::abs(axis.x) + half.y * std::abs(axis.y) + half.z * std::abs(axis.z);
        const auto [lowest, highest] = std::minmax(
            {Dot(triangle.corners[0], axis), Dot(triangle.corners[1], axis), Dot(triangle.corners[2], axis)});
        return separation.Axis(axis, middle - reach, middle + reach, lowest, highest, Dot(way, axis));
    };

    if (!along(triangle.normal)) return {};
    for (const auto axis : kAxes) {
        LTVector direction;
        direction.*axis = 1;
        if (!along(direction)) return {};
        for (int corner = 0; corner < 3; ++corner) {
            const LTVector edge = triangle.corners[(corner + 1) % 3] - triangle.corners[corner];
            const LTVector across = Cross(direction, edge);
            const float length = Length(across);
            if (length > 1e-3f && !along(across * (1 / length))) return {};
        }
    }
    return separation.Result();
}
