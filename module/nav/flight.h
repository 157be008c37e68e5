// Flights along a parabola, seen from the side. Angles are radians above the ground, speeds cm a second.
#pragma once

/// The speed that hits a place at that distance and height. False when the angle doesn't lead there.
bool CalcLaunchSpeed(float distance, float rise, float gravity, float angle, float& speed);
float CalcFlightTime(float distance, float speed, float angle);  ///< seconds; 0 for a flight that would never land
void GetParabolaPoint(float speed, float angle, float time, float gravity, float& distance, float& height);
