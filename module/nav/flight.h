// Flights along a parabola, seen from the side. Angles are radians above the ground, speeds cm a second.
#pragma once

/// The speed that hits a place at that distance and height. False when the angle points straight up. It is no number
/// when the angle is too flat.
bool CalcLaunchSpeed(float distance, float rise, float gravity, float angle, float& speed);
float CalcFlightTime(float distance, float speed, float angle);  ///< seconds
