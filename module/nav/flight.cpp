/*
 * Solves a throw for the speed that hits a place, the time until it gets there and the point
 * reached after a given time. The functions share no state.
 */
#include "nav/flight.h"

#include <cmath>

bool CalcLaunchSpeed(float distance, float rise, float gravity, float angle, float& speed) {
    const float cosine = std::cos(angle);
    if (cosine == 0) return false;
    const float root =
        static_cast<float>(std::sqrt(static_cast<double>(gravity) / (2 * (std::tan(angle) * distance - rise))));
    const float result = distance / cosine * root;
    // With gravity above 0, a place on or above the line of the launch angle makes the root
    // infinite or NaN; that ends here, and speed keeps its old value.
    if (!std::isfinite(result)) return false;
    speed = result;
    return true;
}

float CalcFlightTime(float distance, float speed, float angle) {
    const float time = distance / (std::cos(angle) * speed);
    return std::isfinite(time) && time > 0 ? time : 0;
}

void GetParabolaPoint(float speed, float angle, float time, float gravity, float& distance, float& height) {
    const double way = static_cast<double>(speed) * time;
    distance = static_cast<float>(std::cos(angle) * way);
    height = static_cast<float>(std::sin(angle) * way - gravity * 0.5 * time * time);
}
