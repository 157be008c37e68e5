// Vectors, rotations and boxes. Angles are radians; a rotation turns column vectors.
#pragma once

#include "engine/types.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

constexpr LTVector operator*(float factor, const LTVector& v) { return v * factor; }
constexpr LTVector operator/(const LTVector& v, float divisor) { return {v.x / divisor, v.y / divisor, v.z / divisor}; }
constexpr LTVector& operator+=(LTVector& a, const LTVector& b) { return a = a + b; }
constexpr LTVector& operator-=(LTVector& a, const LTVector& b) { return a = a - b; }
constexpr LTVector& operator*=(LTVector& v, float factor) { return v = v * factor; }

/// Stands for "no position".
inline constexpr LTVector kInvalidVector{-100000, -100000, -100000};
constexpr void SetInvalidVector(LTVector& v) { v = kInvalidVector; }

constexpr float DotProduct3(const LTVector& a, const LTVector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr LTVector CrossProduct(const LTVector& a, const LTVector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr float VectorLengthSqr(const LTVector& v) { return DotProduct3(v, v); }
inline float VectorLength(const LTVector& v) { return std::sqrt(VectorLengthSqr(v)); }
constexpr float VectorDistanceSqr(const LTVector& a, const LTVector& b) { return VectorLengthSqr(a - b); }
inline float VectorDistance(const LTVector& a, const LTVector& b) { return VectorLength(a - b); }

/// Over the ground: height doesn't count.
constexpr float HorizontalDistanceSqr(const LTVector& a, const LTVector& b) {
    return (a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z);
}
inline float HorizontalDistance(const LTVector& a, const LTVector& b) { return std::sqrt(HorizontalDistanceSqr(a, b)); }
constexpr LTVector WayOverGround(const LTVector& from, const LTVector& to) { return {to.x - from.x, 0, to.z - from.z}; }

/// A zero vector stays as it is.
inline LTVector& Normalize(LTVector& v) {
    const float length = VectorLength(v);
    return length > 0 ? v = v / length : v;
}
inline LTVector Normalized(LTVector v) { return Normalize(v); }

/// Between two directions of length 1, in radians.
inline float AngleBetween(const LTVector& a, const LTVector& b) {
    return std::acos(std::clamp(DotProduct3(a, b), -1.0f, 1.0f));
}

inline bool IsFinite(const LTVector& v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

// Rotations.

constexpr float InRadians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

struct EulerAngles {
    float pitch = 0, yaw = 0, roll = 0;

    friend constexpr bool operator==(const EulerAngles&, const EulerAngles&) = default;
};

/// The three axes of a rotated object: where it looks, its right and its up.
constexpr LTVector GetRotationForward(const LTRotation& q) {
    return {2 * (q.x * q.z + q.w * q.y), 2 * (q.y * q.z - q.w * q.x), 1 - 2 * (q.x * q.x + q.y * q.y)};
}
constexpr LTVector GetRotationRight(const LTRotation& q) {
    return {1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.w * q.z), 2 * (q.x * q.z - q.y * q.w)};
}
constexpr LTVector QuaternionUpVector(const LTRotation& q) {
    return {2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z), 2 * (q.z * q.y + q.x * q.w)};
}

LTRotation QuaternionMultiply(const LTRotation& a, const LTRotation& b);  ///< turns by b first, then by a
LTRotation QuaternionFromAxisAngle(const LTVector& axis, float angle);
void RotateAroundAxis(LTRotation& rotation, const LTVector& axis, float angle);
LTRotation QuaternionSlerp(const LTRotation& from, const LTRotation& to, float t);  ///< t from 0 to 1
LTVector RotateVector(const LTRotation& rotation, const LTVector& v);
inline LTVector TurnAboutUp(const LTVector& direction, float degrees) {
    return RotateVector(QuaternionFromAxisAngle({0, 1, 0}, InRadians(degrees)), direction);
}

EulerAngles QuaternionToEuler(const LTRotation& rotation);
/// Turns about z by the roll first, then about x by the pitch, then about y by the yaw.
LTRotation RotationFromEuler(float pitch, float yaw, float roll);
inline LTRotation RotationFromEuler(const EulerAngles& angles) {
    return RotationFromEuler(angles.pitch, angles.yaw, angles.roll);
}
/// The same direction with every angle in its usual range.
EulerAngles NormalizeEulerAngles(const EulerAngles& angles);

/// `forward` has unit length. `up` is only a hint.
LTRotation MakeRotationFromForwardUp(const LTVector& forward, const LTVector& up = {0, 1, 0});

/// Row by row, for column vectors.
struct Matrix4 {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    friend constexpr bool operator==(const Matrix4&, const Matrix4&) = default;
};

Matrix4 QuaternionToMatrix(const LTRotation& rotation);
LTRotation MatrixToQuaternion(const Matrix4& matrix);
LTVector TransformPoint(const Matrix4& matrix, const LTVector& point);

// Boxes along the axes.

struct Box {
    LTVector minimum, maximum;
};

constexpr Box BoxAround(const LTVector& centre, const LTVector& halfExtents) {
    return {centre - halfExtents, centre + halfExtents};
}

/// Touching counts.
constexpr bool BoxesOverlap(const Box& a, const Box& b) {
    return a.maximum.x >= b.minimum.x && b.maximum.x >= a.minimum.x && a.maximum.y >= b.minimum.y &&
           b.maximum.y >= a.minimum.y && a.maximum.z >= b.minimum.z && b.maximum.z >= a.minimum.z;
}

/// Whether any part of the box is that near, as the engine searches for objects in a sphere.
constexpr bool TouchesSphere(const Box& box, const LTVector& centre, float radius) {
    const auto gap = [](float low, float high, float at) { return at < low ? low - at : at > high ? at - high : 0; };
    const float x = gap(box.minimum.x, box.maximum.x, centre.x), y = gap(box.minimum.y, box.maximum.y, centre.y),
                z = gap(box.minimum.z, box.maximum.z, centre.z);
    return radius >= 0 && x * x + y * y + z * z <= radius * radius;
}

constexpr bool IsPointInBox(const LTVector& point, const LTVector& minimum, const LTVector& maximum) {
    return BoxesOverlap({point, point}, {minimum, maximum});
}
/// On a face is outside.
constexpr bool IsPointInsideBox(const LTVector& point, const Box& box) {
    return box.minimum.x < point.x && point.x < box.maximum.x && box.minimum.y < point.y && point.y < box.maximum.y &&
           box.minimum.z < point.z && point.z < box.maximum.z;
}
