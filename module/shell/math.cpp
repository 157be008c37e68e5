/*
 * Converts rotations between quaternions, matrices, Euler angles and axes under one convention:
 * the columns of a rotation matrix are the object's right, up and forward.
 * MakeRotationFromForwardUp builds such a matrix and leaves the rest to MatrixToQuaternion.
 * Nothing is kept between calls. Only QuaternionToMatrix makes up for a quaternion whose length
 * isn't 1.
 */
#include "shell/math.h"

#include "engine/rotation.h"

#include <algorithm>

LTRotation QuaternionMultiply(const LTRotation& a, const LTRotation& b) {
    return {a.x * b.w + a.w * b.x + a.y * b.z - a.z * b.y, a.y * b.w + a.w * b.y + a.z * b.x - a.x * b.z,
            a.z * b.w + a.w * b.z + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

LTRotation QuaternionFromAxisAngle(const LTVector& axis, float angle) {
    const float s = std::sin(angle * 0.5f);
    return {axis.x * s, axis.y * s, axis.z * s, std::cos(angle * 0.5f)};
}

void RotateAroundAxis(LTRotation& rotation, const LTVector& axis, float angle) {
    // The new turn is the left factor, so it comes after the present one, about an axis in fixed
    // coordinates rather than the object's own. The axis needs unit length.
    rotation = QuaternionMultiply(QuaternionFromAxisAngle(axis, angle), rotation);
}

LTRotation QuaternionSlerp(const LTRotation& from, const LTRotation& to, float t) {
    float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    const float sign = cosine < 0 ? -1.0f : 1.0f;  // the short way round
    cosine *= sign;

    float a = 1 - t;
    float b = t;
    // Near a cosine of 1 the divisor sin(angle) goes to 0, so almost equal rotations keep the
    // linear weights.
    if (1 - cosine > 0.0001f) {
        const float angle = std::acos(cosine);
        a = std::sin(a * angle) / std::sin(angle);
        b = std::sin(b * angle) / std::sin(angle);
    }
    b *= sign;
    return {a * from.x + b * to.x, a * from.y + b * to.y, a * from.z + b * to.z, a * from.w + b * to.w};
}

LTVector RotateVector(const LTRotation& rotation, const LTVector& v) {
    return GetRotationRight(rotation) * v.x + QuaternionUpVector(rotation) * v.y + GetRotationForward(rotation) * v.z;
}

EulerAngles QuaternionToEuler(const LTRotation& q) {
    const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, ww = q.w * q.w;
    // The sine of the pitch is -forward.y. Rounding can push it just past 1, where asin would give
    // NaN.
    return {std::asin(std::clamp(2 * (q.x * q.w - q.y * q.z), -1.0f, 1.0f)),
            std::atan2(2 * (q.y * q.w + q.z * q.x), ww - xx - yy + zz),
            std::atan2(2 * (q.x * q.y + q.z * q.w), ww - xx + yy - zz)};
}

LTRotation RotationFromEuler(float pitch, float yaw, float roll) { return RotationFromAngles(pitch, yaw, roll); }

EulerAngles NormalizeEulerAngles(const EulerAngles& angles) { return QuaternionToEuler(RotationFromEuler(angles)); }

LTRotation MakeRotationFromForwardUp(const LTVector& forward, const LTVector& up) {
    const bool isUsable = std::abs(DotProduct3(up, forward)) <= 0.9f;  // else it is too close to the direction itself
    // With forward and up both {0, 1, 0} the substitute is {1, 0, 0}, and right becomes {0, 0, 1}.
    LTVector right = CrossProduct(isUsable ? up : LTVector{forward.y, forward.z, forward.x}, forward);
    // The cross product is shorter than 1 unless its factors are perpendicular. Those of trueUp
    // are, so it needs no such step.
    Normalize(right);
    const LTVector trueUp = CrossProduct(forward, right);
    return MatrixToQuaternion({{right.x, trueUp.x, forward.x, 0,  //
                                right.y, trueUp.y, forward.y, 0,  //
                                right.z, trueUp.z, forward.z, 0,  //
                                0, 0, 0, 1}});
}

Matrix4 QuaternionToMatrix(const LTRotation& q) {
    const float lengthSqr = q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w;
    // Dividing by the squared length gives a pure rotation for any scale; a zero quaternion gives
    // the identity.
    const float s = lengthSqr > 0 ? 2 / lengthSqr : 0;
    const float xs = q.x * s, ys = q.y * s, zs = q.z * s;
    return {{1 - (q.z * zs + q.y * ys), q.x * ys - q.w * zs, q.x * zs + q.w * ys, 0,  //
             q.x * ys + q.w * zs, 1 - (q.z * zs + q.x * xs), q.y * zs - q.w * xs, 0,  //
             q.x * zs - q.w * ys, q.y * zs + q.w * xs, 1 - (q.x * xs + q.y * ys), 0,  //
             0, 0, 0, 1}};
}

LTRotation MatrixToQuaternion(const Matrix4& matrix) {
    const auto at = [&](int row, int column) { return matrix.m[row * 4 + column]; };

    const float trace = at(0, 0) + at(1, 1) + at(2, 2);
    // The trace of a rotation is 4w² - 1, so root is 2w. Close to a half turn w nears 0 and f
    // would blow up.
    if (trace >= -0.999f) {
        const float root = std::sqrt(trace + 1);
        const float f = 0.5f / root;
        return {(at(2, 1) - at(1, 2)) * f, (at(0, 2) - at(2, 0)) * f, (at(1, 0) - at(0, 1)) * f, root / 2};
    }

    int i = at(1, 1) > at(0, 0) ? 1 : 0;  // the largest component comes first: it is never near 0
    if (at(2, 2) > at(i, i)) i = 2;
    const int j = (i + 1) % 3;
    const int k = (i + 2) % 3;
    // A half turn about y has the diagonal -1, 1, -1: i is 1, root is 2, and the result is {0, 1,
    // 0, 0}.
    const float root = std::sqrt(at(i, i) - (at(j, j) + at(k, k)) + 1);
    const float f = 0.5f / root;
    std::array<float, 3> axis{};
    axis[i] = root / 2;
    axis[j] = (at(j, i) + at(i, j)) * f;
    axis[k] = (at(k, i) + at(i, k)) * f;
    return {axis[0], axis[1], axis[2], (at(k, j) - at(j, k)) * f};
}

LTVector TransformPoint(const Matrix4& matrix, const LTVector& p) {
    const auto row = [&](int r) {
        const float* m = &matrix.m[r * 4];
        return m[0] * p.x + m[1] * p.y + m[2] * p.z + m[3];
    };
    return LTVector{row(0), row(1), row(2)} / row(3);
}
