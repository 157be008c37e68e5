#pragma once

#include "engine/types.h"

#include <cmath>

/// Radians. Turns about z by the roll first, then about x by the pitch, then about y by the yaw.
inline LTRotation RotationFromAngles(double pitch, double yaw, double roll, LTRotation* yawAlone = nullptr) {
    const double sp = std::sin(pitch / 2), cp = std::cos(pitch / 2);
    const double sy = std::sin(yaw / 2), cy = std::cos(yaw / 2);
    const double sr = std::sin(roll / 2), cr = std::cos(roll / 2);
    if (yawAlone) *yawAlone = {0, static_cast<float>(sy), 0, static_cast<float>(cy)};
    return {static_cast<float>(cy * sp * cr + sy * cp * sr), static_cast<float>(sy * cp * cr - cy * sp * sr),
            static_cast<float>(cy * cp * sr - sy * sp * cr), static_cast<float>(cy * cp * cr + sy * sp * sr)};
}
