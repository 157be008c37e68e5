#include "nav/flight.h"

#include <cmath>

bool CalcLaunchSpeed(float distance, float rise, float gravity, float angle, float& speed) {
    const float cosine = std::cos(angle);
    if (cosine == 0) return false;
    const float root =
        static_cast<float>(std::sqrt(static_cast<double>(gravity) / (2 * (std::tan(angle) * distance - rise))));
    speed = distance / cosine * root;
    return true;
}

float CalcFlightTime(float distance, float speed, float angle) { return distance / (std::cos(angle) * speed); }
