// Ways over a yard with crates, a ramp, a door and a wall, on the meshes that the sample's tool makes.
#include "nav/nav_mesh_manager.h"
#include "nav/query_tool.h"
#include "shell/math.h"
#include "tests/support/allocations.h"
#include "tests/support/ground.h"

#include <gtest/gtest.h>

namespace {

// Builds the navigation mesh of one small yard and asks the manager for ways, nearest polygons and
// walls on it. The fixture loads the yard anew for each test, so a door that one test opens is
// shut again for the next. Walk starts a search, and the manager keeps what it finds in its own
// members, which Length and the checks read afterwards. The last number of a query picks a slot: 0
// walks on the ground, and 4 may climb the low wall too. One test checks the mesh search against a
// plain scan of the polygons.
constexpr std::uint32_t kWallLink = 8;

/// 20 m by 40 m. A wall with a door in it lies across the middle, and a low one that can be climbed in the north.
constexpr std::string_view kYard = R"(
box  -1000 -50 -2000  1000   0 2000
box  -1000   0   -20  -200 400   20
box    200   0   -20  1000 400   20
box   -300   0  -1200  300 260 -900      # a crate
box   -700   0  1000   700 250 1050      # a low wall
triangle  600 0 -1500   600 0 -1100   900 120 -1100
triangle  600 0 -1500   900 120 -1100   900 120 -1500
box    900   0 -1500  1000 120 -1100
Door
    Pos  0 200 0
    Dims 200 200 20
    IndexForAINavigator 7
)";

struct Navigation : testing::Test {
    Navigation() { LoadNavigation(meshes, kYard); }

    // Begins a way from nothing: index 1 and no flags or keys of an earlier way. The points go to
    // meshes.resultPoints, so look at them before the next search.
    bool Walk(const LTVector& from, const LTVector& to, unsigned slot = 0) {
        return meshes.FindStraightPath(from, to, slot, 1, {}, {});
    }
    // Adds up the gaps between neighbouring points of the last search. The loop begins at 1, so no
    // points or a single one give 0.
    float Length() const {
        float length = 0;
        for (std::size_t i = 1; i < meshes.resultPoints.size(); ++i)
            length += VectorDistance(meshes.resultPoints[i - 1], meshes.resultPoints[i]);
        return length;
    }

    NavMeshManager meshes;
};

TEST_F(Navigation, LeadsRoundCratesAndUpTheRamp) {
    ASSERT_TRUE(Walk({0, 0, -1500}, {0, 0, -600}));
    EXPECT_GT(meshes.resultPoints.size(), 3u);
    // Checks the corner points of the way, not the lines between them. Points right on the crate's
    // edge may pass, as the comparisons are strict.
    for (const LTVector& point : meshes.resultPoints)
        EXPECT_FALSE(std::abs(point.x) < 300 && point.z > -1200 && point.z < -900) << point.x << " " << point.z;
    // Straight through the crate it would be 900. Round its bare corners it is about 424 + 300 +
    // 424 = 1148, and a little more with room for the walker.
    EXPECT_GT(Length(), 1000);
    EXPECT_LT(Length(), 1400);
    EXPECT_TRUE(meshes.GetSearchFlagA(0));

    EXPECT_TRUE(meshes.FindNearestPoly({-500, 0, -500}, 0));
    // The ramp climbs from 0 at x 600 to 120 at x 900, so at x 750 its surface is at 60.
    EXPECT_TRUE(meshes.FindNearestPoly({750, 60, -1300}, 0)) << "the ramp";
    EXPECT_FALSE(meshes.FindNearestPoly({0, 0, -1050}, 0)) << "in the crate";
    EXPECT_FALSE(meshes.FindNearestPoly({0, 900, -500}, 0)) << "in the air";
}

TEST_F(Navigation, StopsAtTheDoorUntilItOpens) {
    const LTVector south{0, 0, -600}, north{0, 0, 600};
    // Gives a huge number when there is no way at all, so that a failed search can't pass for one
    // that ends south of the door.
    const auto lastZ = [&] { return Walk(south, north) ? meshes.resultPoints.back().z : 1e6f; };
    // A shut door doesn't make the search fail: it returns a way that ends on the near side, with
    // flag B set instead of A.
    EXPECT_LT(lastZ(), 0);
    EXPECT_FALSE(meshes.GetSearchFlagA(0));
    EXPECT_TRUE(meshes.GetSearchFlagB(0));
    EXPECT_TRUE(meshes.IsPointBlocked({0, 0, 0}, 0));
    EXPECT_FALSE(meshes.IsPointBlocked(south, 0));
    EXPECT_FALSE(Walk({0, 0, 0}, north));
    // Flag C tells that the start itself was blocked. The next search fails because of its goal,
    // and must clear the flag again.
    EXPECT_TRUE(meshes.GetSearchFlagC(0));
    EXPECT_FALSE(Walk(south, {0, 5000, 0})) << "in the air";
    EXPECT_FALSE(meshes.GetSearchFlagC(0)) << "that was somebody else";

    meshes.OpenPolygonGroup(7, 0);
    EXPECT_NEAR(lastZ(), 600, 1);
    EXPECT_TRUE(meshes.GetSearchFlagA(0));
    EXPECT_FALSE(meshes.GetSearchFlagB(0));

    meshes.ClosePolygonGroup(7, 0);
    // The yard has no group -1 or 200. Opening them must neither fail nor open door 7, which has
    // just been shut.
    meshes.OpenPolygonGroup(-1, 0);
    meshes.OpenPolygonGroup(200, 0);
    EXPECT_LT(lastZ(), 0);
}

/// The search leaves out what can't be the nearest one.
TEST_F(Navigation, FindsTheNearestPolygonAroundTheDoor) {
    const NavMesh& mesh = *meshes.GetSample(0)->Tool().GetMesh();
    const dtMeshTile& tile = *mesh.Mesh().getTile(0);
    int blocked = 0;
    // 27 values of x by 30 of z give 810 points, on both sides of the door and in it.
    for (float x = -390; x < 400; x += 30) {
        for (float z = -290; z < 300; z += 20) {
            const LTVector point{x, 30, z};
            dtPolyRef nearest = 0;
            float best = 1e9f;
            for (int i = 0; i < tile.header->polyCount; ++i) {
                // An off-mesh connection is a link between two places and no ground to stand on,
                // so the scan passes over it.
                if (tile.polys[i].getType() == DT_POLYTYPE_OFFMESH_CONNECTION) continue;
                // A Detour reference holds the polygon's index in its lowest bits. The base
                // reference of the tile has 0 there, so the index can simply be put in.
                const dtPolyRef ref = mesh.Mesh().getPolyRefBase(&tile) | static_cast<dtPolyRef>(i);
                LTVector closest;
                mesh.Query().closestPointOnPoly(ref, &point.x, &closest.x, nullptr);
                const float distance = VectorDistanceSqr(closest, point);
                // The strict comparison keeps the first of several polygons that are equally near.
                if (distance < best) best = distance, nearest = ref;
            }
            const LTVector reach{400, 800, 400};
            const dtPolyRef found = mesh.FindNearestMeshPoly(point, reach);
            LTVector closest;
            mesh.Query().closestPointOnPoly(found, &point.x, &closest.x, nullptr);
            // Compares distances and not references, since on a shared edge two polygons are
            // equally near and either is right. Exact equality is fine, as both numbers come from
            // the same calculation.
            EXPECT_EQ(VectorDistanceSqr(closest, point), best) << x << " " << z;
            EXPECT_EQ(mesh.IsNearestPolyBlocked(point, reach), mesh.IsPolyBlocked(found)) << x << " " << z;
            blocked += mesh.IsPolyBlocked(nearest);
        }
    }
    // Without enough points whose nearest polygon is blocked, the comparison above would say
    // nothing about the door.
    EXPECT_GT(blocked, 10);
}

TEST_F(Navigation, LeadsOverTheWallInItsOwnSlot) {
    const LTVector south{0, 0, 800}, north{0, 0, 1300};
    ASSERT_TRUE(Walk(south, north));
    // Straight over the wall it is 500. Round its end at x 700 it is more than 1400, so anything
    // over 1000 shows that slot 0 didn't climb.
    EXPECT_GT(Length(), 1000) << "round it";
    ASSERT_TRUE(Walk(south, north, 4));
    EXPECT_EQ(meshes.pointFlags.size(), meshes.resultPoints.size());
    float highest = 0;
    std::size_t onWall = 0;
    for (std::size_t i = 0; i < meshes.resultPoints.size(); ++i) {
        highest = std::max(highest, meshes.resultPoints[i].y);
        onWall += meshes.pointFlags[i] == kWallLink;
    }
    EXPECT_EQ(highest, 250);
    EXPECT_GT(onWall, 5u);
    EXPECT_NEAR(meshes.resultPoints.back().z, 1300, 1);

    // Up the south side, whose normal looks south.
    const auto up = std::ranges::find_if(meshes.linkVectors, [](const LTVector& normal) { return normal.z != 0; });
    ASSERT_NE(up, meshes.linkVectors.end());
    EXPECT_NEAR(up->z, -1, 0.01);

    // From the top the way goes on to the foot that is nearer to the goal.
    const auto flags = meshes.pointFlags;
    // Copies, because the next search gets these as its input and writes its own results into the
    // same members.
    const auto keys = meshes.linkKeys;
    const auto top = std::ranges::find(meshes.resultPoints, 250, &LTVector::y) - meshes.resultPoints.begin();
    const LTVector place = meshes.resultPoints[static_cast<std::size_t>(top)];
    // Starts in the middle of the climb: the index and the old flags and keys tell the search at
    // which point of the earlier way he is. The goal is now back in the south.
    ASSERT_TRUE(meshes.FindStraightPath(place, south, 4, static_cast<int>(top), flags, keys));
    EXPECT_EQ(meshes.pointFlags.front(), kWallLink);
    EXPECT_NEAR(meshes.resultPoints.back().z, 800, 1);
    // Nobody else's way begins there.
    ASSERT_TRUE(Walk({-500, 0, 1500}, {500, 0, 1500}, 4));
    // Flags 1 and 2 are Detour's marks for the start and the end. A wall flag here would mean that
    // the climb before had leaked into this way.
    EXPECT_EQ(meshes.pointFlags, (std::vector<std::uint32_t>{1, 2}));
}

TEST_F(Navigation, FindsTheNearestWallOrNone) {
    meshes.SetToolMode(NavMeshTesterTool::kWallDistance, 0);
    meshes.SetWallSearchRadius(250, 0);
    EXPECT_TRUE(meshes.FindPathPoints({-850, 0, -600}, {}, 0));
    ASSERT_TRUE(meshes.hitPoint);
    EXPECT_LT(meshes.hitPoint->x, -850);
    EXPECT_NEAR(meshes.hitPoint->z, -600, 1);
    // The nearest obstacle is the crate's corner, about 360 away (200 across and 300 along),
    // beyond the radius of 250. The query still succeeds, but leaves no hit point.
    EXPECT_TRUE(meshes.FindPathPoints({-500, 0, -600}, {}, 0));
    EXPECT_FALSE(meshes.hitPoint);
    for (const unsigned mode : {0u, 2u, 4u, 99u}) {
        meshes.SetToolMode(mode, 0);
        EXPECT_TRUE(meshes.FindPathPoints({0, 0, -1500}, {0, 0, -600}, 0)) << mode;
    }
}

TEST_F(Navigation, AllocatesNothingOnceItHasBegun) {
    const auto ask = [&] {
        Walk({0, 0, -1500}, {0, 0, -600});
        Walk({0, 0, 800}, {0, 0, 1300}, 4);
        meshes.HasPath({0, 0, -1500}, {0, 0, -600}, 0);
    };
    // The first round may allocate while the buffers grow. The same questions again must then fit
    // into them.
    ask();
    EXPECT_EQ(CountAllocations(ask), 0);
}

TEST_F(Navigation, FollowsTheOriginOfTheLevel) {
    const LTVector offset{1000, 50, -300};
    // From here on, questions and answers are in the coordinates of the level: -500, 0, -500 in
    // the yard becomes 500, 50, -800.
    meshes.SetWorldOffset(offset);
    ASSERT_TRUE(Walk(LTVector{-500, 0, -500} + offset, LTVector{500, 0, -500} + offset));
    ASSERT_EQ(meshes.resultPoints.size(), 2u);
    EXPECT_LT(VectorDistance(meshes.resultPoints.back(), LTVector{500, 0, -500} + offset), 25);
}

}  // namespace
