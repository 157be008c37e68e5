/*
 * Computes points on a curve that is blended from four neighbouring points. Build stores the
 * points and gives each a knot, its t between 0 and 1. GetPoint finds the two knots around t,
 * turns t into a u within that stretch and weighs the four points with the function for m_eMode.
 * Until Build has been given points, GetPoint answers a default vector.
 */
#include "shell/spline.h"

#include "shell/math.h"

#include <algorithm>
#include <array>

namespace {

/// How much each of four neighbouring points counts at u, from 0 at the second to 1 at the third.
using Weights = std::array<float, 4>;

Weights LinearWeights(float u) { return {0, 1 - u, u, 0}; }

Weights BSplineWeights(float u) {
    const float u2 = u * u, u3 = u2 * u;
    return {(-u3 + 3 * u2 - 3 * u + 1) / 6, (3 * u3 - 6 * u2 + 4) / 6, (-3 * u3 + 3 * u2 + 3 * u + 1) / 6, u3 / 6};
}

Weights CatmullRomWeights(float u) {
    const float u2 = u * u, u3 = u2 * u;
    return {-0.5f * u3 + u2 - 0.5f * u, 1.5f * u3 - 2.5f * u2 + 1, -1.5f * u3 + 2 * u2 + 0.5f * u,
            0.5f * u3 - 0.5f * u2};
}

Weights HermiteWeights(float u) {
    constexpr float kTangent = 0.75f;  // of the way from the point before to the point after
    const float u2 = u * u, u3 = u2 * u;
    // The curve leaves along `to - before` and arrives along `after - from`; with 0.5 for kTangent
    // these would be the Catmull-Rom weights.
    const float leave = kTangent * (u3 - 2 * u2 + u), arrive = kTangent * (u3 - u2);
    return {-leave, 2 * u3 - 3 * u2 + 1 - arrive, -2 * u3 + 3 * u2 + leave, arrive};
}

// In the order of SplinePath::Mode, whose value is the index.
constexpr std::array kWeights{LinearWeights, BSplineWeights, CatmullRomWeights, HermiteWeights};

float WrapParameter(float t) {
    // -0.25 becomes 0.75, and 2.25 becomes 0.25 below, but 1 itself stays, so the end can be
    // reached.
    if (t < 0) return t - std::trunc(t) + 1;
    return t > 1 ? t - std::trunc(t) : t;
}

}  // namespace

void SplinePath::Clear() {
    m_eMode = Linear;
    m_bClosed = false;
    m_Points.clear();
    m_Knots.clear();
}

void SplinePath::Build(const std::vector<LTVector>& points, bool uniform, bool closed) {
    m_bClosed = closed;
    m_Points = points;
    m_Knots.clear();
    if (points.empty()) return;
    if (closed) m_Points.push_back(points.front());

    m_fLength = 0;
    m_Knots.push_back(0);
    for (std::size_t i = 1; i < m_Points.size(); ++i)
        m_Knots.push_back(m_fLength += VectorDistance(m_Points[i - 1], m_Points[i]));
    // Stretches of 100 and 300 give the knots 0, 0.25 and 1, or 0, 0.5 and 1 if uniform. Points
    // that all coincide are numbered too, as there is no length to divide by.
    if (uniform || m_fLength == 0)
        for (std::size_t i = 0; i < m_Knots.size(); ++i) m_Knots[i] = static_cast<float>(i);
    const float end = m_Knots.back();
    for (float& knot : m_Knots)
        if (end > 0) knot /= end;
}

LTVector SplinePath::GetPoint(float t) const {
    if (m_Points.empty()) return {};
    t = WrapParameter(t);
    if (m_Points.size() == 1) return m_Points[0];
    if (m_Points.size() == 2) return m_Points[0] + (m_Points[1] - m_Points[0]) * t;

    const std::size_t last = m_Points.size() - 1;
    // The stretch that begins at this point; one that ends at t goes before the next.
    const auto from =
        static_cast<std::size_t>(std::lower_bound(m_Knots.begin() + 1, m_Knots.end() - 1, t) - m_Knots.begin() - 1);
    const std::size_t to = from + 1;
    // A closed path A B C is stored as A B C A, so C comes before the first point and B after the
    // last. An open one repeats its end point.
    const std::size_t before = from > 0 ? from - 1 : m_bClosed ? last - 1 : 0;
    const std::size_t after = to < last ? to + 1 : m_bClosed ? 1 : last;

    const float length = m_Knots[to] - m_Knots[from];
    const auto mode = std::min<std::size_t>(m_eMode, kWeights.size() - 1);
    // Neighbours that coincide may make a stretch without length, where u is 0 instead of a
    // division by zero.
    const Weights w = kWeights[mode](length > 0 ? (t - m_Knots[from]) / length : 0);
    return m_Points[before] * w[0] + m_Points[from] * w[1] + m_Points[to] * w[2] + m_Points[after] * w[3];
}
