/*
 * Answers whether a level part has moved away, was in the way of a body or is under its feet, from
 * what the part itself computes. The last two questions go through the listed parts. Those that
 * have been home for longer than kLateReport are left out, because a player's report may come
 * late, but not that late.
 */
#include "world/moving_part.h"

#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/object_list.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::uint32_t kLateReport = 2000;  // ms
constexpr float kStandingHeight = 30;        // cm above it that still count as standing

Box GetHomeBox(const MovingPart& part) {
    LTVector position, dims;
    g_pServer->GetPosition(part.m_hObject, position);
    g_pPhysics->GetDims(part.m_hObject, dims);
    return BoxAround(position, dims);
}

/// Whether the segment touches the box.
bool Meets(const LTVector& from, const LTVector& to, const Box& box) {
    // The stretch of the segment that is inside the box, cut down axis by axis. From x 0 to 10, a
    // box from 2 to 4 leaves 0.2 to 0.4; if first passes last, the axes have no stretch in common.
    float first = 0, last = 1;
    for (float LTVector::*const axis : {&LTVector::x, &LTVector::y, &LTVector::z}) {
        const float way = to.*axis - from.*axis;
        const float near = box.minimum.*axis - from.*axis, far = box.maximum.*axis - from.*axis;
        // Parallel to these two sides, so there is nothing to divide by, and only where the
        // segment starts counts.
        if (way == 0) {
            if (near > 0 || far < 0) return false;
            continue;
        }
        first = std::max(first, std::min(near / way, far / way));
        last = std::min(last, std::max(near / way, far / way));
    }
    return first <= last;
}

}  // namespace

bool IsMovedAway(HOBJECT object) {
    const auto* const part = FindObject<MovingPart>(object);
    if (!part) return false;
    const LTVector shift = part->GetShift();
    LTVector dims;
    g_pPhysics->GetDims(object, dims);
    return std::abs(shift.x) > dims.x || std::abs(shift.y) > dims.y || std::abs(shift.z) > dims.z;
}

bool IsWayThroughMovedPart(const LTVector& from, const LTVector& to, const LTVector& dims) {
    return LevelList<MovingPart>::Find([&](const MovingPart& part) {
        if (part.GetTimeAtHome() > kLateReport) return false;
        const Box home = GetHomeBox(part);
        // Grown by the body's size, so the body can be tested as a point on its way.
        return Meets(from, to, {home.minimum - dims, home.maximum + dims});
    });
}

bool IsOnMovingPart(const LTVector& position, const LTVector& dims) {
    const LTVector feet = position - LTVector{0, dims.y, 0};
    return LevelList<MovingPart>::Find([&](const MovingPart& part) {
        if (part.GetTimeAtHome() > kLateReport) return false;
        const LTVector shift = part.GetShift(), late = part.GetReach(kLateReport / 1000.0f);
        // A lift that can go 100 up or down in 2 s lets the feet be up to 130 above or below its
        // top.
        const LTVector margin{dims.x + std::abs(late.x), kStandingHeight + std::abs(late.y), dims.z + std::abs(late.z)};
        Box top = GetHomeBox(part);
        top.minimum.y = top.maximum.y;
        return IsPointInBox(feet, top.minimum + shift - margin, top.maximum + shift + margin);
    });
}
