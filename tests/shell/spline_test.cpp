/*
 * Builds paths through a few points and compares positions at given times with values worked out
 * by hand. Build takes the points, whether time is spread evenly over the segments, and whether
 * the path is closed; the mode has to be set before it. GetPoint then maps a time from 0 to 1 to a
 * place.
 */
#include "shell/spline.h"

#include "shell/math.h"

#include <gtest/gtest.h>

namespace {

// The segments are 1, 2 and 3 long, 6 together, so even and length-based times differ.
const std::vector<LTVector> kPoints{{0, 0, 0}, {1, 0, 0}, {1, 2, 0}, {4, 2, 0}};

void ExpectNear(const LTVector& expected, const LTVector& actual) {
    EXPECT_NEAR(VectorDistance(expected, actual), 0, 1e-5) << actual.x << ' ' << actual.y << ' ' << actual.z;
}

TEST(SplinePath, FewPointsNeedNoCurve) {
    SplinePath path;
    ExpectNear({0, 0, 0}, path.GetPoint(0.5f));
    for (const bool closed : {false, true}) {
        path.Build({{1, 2, 3}}, false, closed);
        ExpectNear({1, 2, 3}, path.GetPoint(0.7f));
    }
    path.Build({{0, 0, 0}, {4, 0, 0}}, false, false);
    ExpectNear({1, 0, 0}, path.GetPoint(0.25f));
    // Times outside 0 to 1 wrap round: -0.25 is 0.75, or 3 of 4 units, and 1.5 is 0.5.
    ExpectNear({3, 0, 0}, path.GetPoint(-0.25f));
    ExpectNear({2, 0, 0}, path.GetPoint(1.5f));
}

TEST(SplinePath, TimeIsSpreadByLengthOrEvenly) {
    SplinePath path;
    path.Build({{0, 0, 0}, {1, 0, 0}, {3, 0, 0}}, false, false);
    EXPECT_EQ(path.GetLength(), 3);
    EXPECT_EQ(path.GetKnots(), (std::vector<float>{0, 1 / 3.0f, 1}));
    // The second segment runs from time 1/3 to 1, so 2/3 is its middle: 1 + 2 / 2.
    ExpectNear({2, 0, 0}, path.GetPoint(2 / 3.0f));
    path.Build(kPoints, true, false);
    EXPECT_EQ(path.GetKnots(), (std::vector<float>{0, 1 / 3.0f, 2 / 3.0f, 1}));
    EXPECT_EQ(path.GetLength(), 6);
}

TEST(SplinePath, CurvesPassThroughTheirPointsAndBSplinesNearThem) {
    for (const auto mode : {SplinePath::Linear, SplinePath::CatmullRom, SplinePath::Hermite}) {
        SplinePath path;
        path.m_eMode = mode;
        path.Build(kPoints, true, false);
        // With even times, point i lies at i / 3. Time 1 is the last point and doesn't wrap to the
        // first.
        for (int i = 0; i < 4; ++i) ExpectNear(kPoints[i], path.GetPoint(static_cast<float>(i) / 3));
    }
    SplinePath path;
    path.m_eMode = SplinePath::BSpline;
    path.Build(kPoints, true, true);  // closed: the last point comes before the first
    // The weights 1, 4 and 1 over 6 belong to the uniform cubic B-spline at a knot; here they give
    // (5/6, 1/3, 0).
    ExpectNear((kPoints[3] + kPoints[0] * 4 + kPoints[1]) / 6, path.GetPoint(0));
    ExpectNear(path.GetPoint(0), path.GetPoint(1));
    path.m_eMode = SplinePath::Hermite;
    path.Build(kPoints, true, false);
    // Both ends of the middle segment have x = 1, but their neighbours at 0 and 4 bend the curve.
    // The usual Catmull-Rom weights would give 0.875, so this tells the two modes apart.
    ExpectNear({0.8125f, 1, 0}, path.GetPoint(0.5f));
}

TEST(SplinePath, PointsInOnePlaceAreNoDivisionByZero) {
    SplinePath path;
    // The total length is 0, so no time can be got by dividing by it.
    path.Build({{5, 0, 0}, {5, 0, 0}, {5, 0, 0}}, false, false);
    ExpectNear({5, 0, 0}, path.GetPoint(0.4f));
    // Only the first segment is empty here; all the time goes to the second, whose middle is 6.
    path.Build({{5, 0, 0}, {5, 0, 0}, {7, 0, 0}}, false, false);
    ExpectNear({5, 0, 0}, path.GetPoint(0));
    ExpectNear({6, 0, 0}, path.GetPoint(0.5f));
}

}  // namespace
