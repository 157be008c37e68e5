// What files of meshes, polygon groups and wall links may say, and what becomes of broken ones.
#include "nav/link_file.h"
#include "nav/mesh_file.h"
#include "nav/nav_mesh_manager.h"
#include "nav/polygon_groups.h"
#include "shell/math.h"
#include "tests/support/ground.h"
#include "tools/make_meshes/mesh_maker.h"

#include <gtest/gtest.h>

#include <random>

namespace {

using Bytes = std::vector<std::byte>;

// Appends the raw bytes of a value, so the type of each argument decides how much is written: a
// plain 1 takes four bytes and std::uint8_t{1} takes one. Whoever changes a literal's type moves
// everything after it.
struct FileWriter {
    Bytes bytes;

    template <class T>
    FileWriter& operator<<(const T& value) {
        const auto added = std::as_bytes(std::span(&value, 1));
        bytes.insert(bytes.end(), added.begin(), added.end());
        return *this;
    }
};

// ---- Wall links

struct LinkNode {
    // Written only in the format with many slots. In format 100 this number has no effect.
    std::uint32_t slot;
    std::uint32_t connection;
    std::vector<std::uint32_t> neighbours;
};

/// Nodes a metre apart along x, all with tag 1; one group with tag 1, a jump, and a route between two nodes, whose ends
/// lie so much above them.
Bytes MakeLinks(std::uint32_t format, const std::vector<LinkNode>& nodes, std::vector<std::uint32_t> members,
                std::array<std::uint32_t, 2> route, std::array<std::uint32_t, 2> jump, float routeEnd = 0) {
    FileWriter file;
    file << format << 0u << 0xFFu << static_cast<std::uint16_t>(nodes.size()) << std::uint16_t{1};
    file << LTVector{} << LTVector{} << LTVector{} << std::uint8_t{1} << static_cast<std::int32_t>(members.size());
    for (const std::uint32_t member : members) file << member;
    for (std::uint32_t i = 0; i < nodes.size(); ++i) {
        file << LTVector{static_cast<float>(i) * 100, 0, 0} << 10.0f << i << 0u;
        if (format == NavLinkFile::kManySlots) file << nodes[i].slot;
        file << 1 << std::uint8_t{1} << std::uint16_t{0} << nodes[i].connection << -1;
        file << static_cast<std::int32_t>(nodes[i].neighbours.size());
        for (const std::uint32_t neighbour : nodes[i].neighbours) file << neighbour;
    }
    // A table with one entry for each pair of nodes, here all 0: three nodes need nine entries.
    for (std::size_t i = 0; i < nodes.size() * nodes.size(); ++i) file << 0u;
    // One route with its two nodes, then its two points. Each point lies at the x of its node and
    // has the normal {0, 0, 1 + node}, so a test can tell from the normal which end it has got.
    file << 1 << route[0] << route[1] << 2;
    for (const std::uint32_t end : route)
        file << LTVector{static_cast<float>(end) * 100, routeEnd, 0} << LTVector{0, 0, 1.0f + end};
    file << 1 << std::array<float, 5>{1, 2, 3, 4, 5} << jump[0] << jump[1];
    return file.bytes;
}

constexpr std::uint32_t kNone = NavLinkFile::kNoConnection;

// The keys alone show the way a path takes. A point that is no node has the key -1.
std::vector<int> KeysOf(const std::vector<NavLinkPoint>& path) {
    std::vector<int> keys;
    for (const NavLinkPoint& point : path) keys.push_back(point.key);
    return keys;
}

TEST(WallLinks, LeadFromNodeToNodeAlongTheirRoutes) {
    NavLinkGraph graph;
    // A node that is its own neighbour does no harm.
    ASSERT_EQ(graph.Load(MakeLinks(100, {{0, 5, {0, 1}}, {0, kNone, {0, 2}}, {0, 5, {1}}}, {2}, {1, 0}, {0, 2}), 0),
              "");
    std::vector<NavLinkPoint> path;
    ASSERT_TRUE(graph.BuildNodePath(0, 2, path));
    // The route is stored from node 1 to node 0 and walked the other way. Its end at node 0 is the
    // point with key -1, its end at node 1 carries that node's key, and the last step to node 2
    // has no route.
    EXPECT_EQ(KeysOf(path), (std::vector{0, -1, 1, 2}));
    EXPECT_EQ(path[0].normal, (LTVector{0, 0, 1})) << "that of the route's end here";
    EXPECT_EQ(path[2].position, (LTVector{100, 0, 0}));
    EXPECT_EQ(path[2].normal, (LTVector{0, 0, 2}));
    EXPECT_EQ(path[3].normal, (LTVector{0, 1, 0}));
    ASSERT_TRUE(graph.BuildNodePath(2, 0, path));
    EXPECT_EQ(KeysOf(path), (std::vector{2, 1, 0})) << "the last step has no points of its own";
    // Node 2 is the only member of the group, so the random choice has just one outcome.
    ASSERT_TRUE(graph.PathToRandomGroupMember(0, {}, path));
    EXPECT_EQ(path.back().key, 2);
    // No path leads from a node to itself, from a negative node, or to node 3 where the last is 2.
    for (const auto& [from, to] : {std::pair{0, 0}, {-1, 1}, {0, 3}})
        EXPECT_FALSE(graph.BuildNodePath(from, to, path)) << from << " " << to;

    int entry = 0, exit = 0;
    // Nodes 0 and 2 share connection 5. The point is 5 away from node 2 and about 200 from node 0,
    // so one enters at 2 and leaves at 0.
    EXPECT_TRUE(graph.FindEntryExitNodes(5, {200, 0, 5}, entry, exit));
    EXPECT_EQ(entry, 2);
    EXPECT_EQ(exit, 0);
    EXPECT_FALSE(graph.FindEntryExitNodes(6, {}, entry, exit));
    ASSERT_TRUE(graph.FindLinkInfo(0, 2));
    EXPECT_EQ(graph.FindLinkInfo(0, 2)->values[4], 5);
    // A jump holds in one direction only.
    EXPECT_FALSE(graph.FindLinkInfo(2, 0));
}

TEST(WallLinks, BeginAtTheNearerEndOfARoute) {
    NavLinkGraph graph;
    const std::vector<LinkNode> nodes{{0, kNone, {0, 1}}, {0, kNone, {0, 2}}, {0, kNone, {1}}};
    // The route is stored once in each direction, and the path must be the same. Its ends lie 5
    // above the nodes, so a path that began at the far end would show x = 100 first.
    for (const auto& route : {std::array{0u, 1u}, {1u, 0u}}) {
        ASSERT_EQ(graph.Load(MakeLinks(100, nodes, {2}, route, {0, 2}, 5), 0), "");
        std::vector<NavLinkPoint> path;
        ASSERT_TRUE(graph.BuildNodePath(0, 2, path));
        ASSERT_EQ(path.size(), 4u);
        EXPECT_EQ(path[1].position, (LTVector{0, 5, 0}));
        EXPECT_EQ(path[2].position, (LTVector{100, 5, 0}));
    }
}

TEST(WallLinks, KeepWhatBelongsToTheirSlot) {
    // Loaded for slot 2, the node of slot 1 is dropped and the one of slot 0 stays, as 0 stands
    // for all slots. The rest move up: old nodes 1, 2 and 3 become 0, 1 and 2. The jump from 3 to
    // 2 is therefore found as 2 to 1, and the neighbours are renumbered in the same way.
    const std::vector<LinkNode> nodes{{1, 5, {1}}, {0, 5, {0, 2}}, {2, 5, {1, 0}}, {2, 5, {2}}};
    NavLinkGraph graph;
    ASSERT_EQ(graph.Load(MakeLinks(101, nodes, {0, 2}, {0, 1}, {3, 2}), 2), "");
    EXPECT_FALSE(graph.GetNodeByIndex(3));
    std::vector<NavLinkPoint> path;
    ASSERT_TRUE(graph.BuildNodePath(2, 0, path));
    EXPECT_EQ(KeysOf(path), (std::vector{2, 1, 0}));
    EXPECT_TRUE(graph.FindLinkInfo(2, 1));
    EXPECT_FALSE(graph.PathToRandomGroupMember(1, {}, path)) << "a group with a node of another slot is gone";
    int entry = 0, exit = 0;
    ASSERT_TRUE(graph.FindEntryExitNodes(5, {200, 0, 0}, entry, exit));
    EXPECT_EQ(std::pair(entry, exit), std::pair(1, 2)) << "nodes of all slots end no connection";
}

TEST(WallLinks, RefuseNodesThatDontExist) {
    const std::vector<LinkNode> nodes{{0, kNone, {1}}, {0, kNone, {0}}};
    NavLinkGraph graph;
    // A sound file is loaded first, so that the checks below also show that a refused file leaves
    // no nodes of the earlier one.
    EXPECT_EQ(graph.Load(MakeLinks(100, nodes, {1}, {0, 1}, {0, 1}), 0), "");
    // One thing is wrong in each: a group member 2 of two nodes, a route to a node far out of
    // range, a jump from node 2, an unknown format, and a neighbour 7 of a single node.
    for (const Bytes& broken :
         {MakeLinks(100, nodes, {2}, {0, 1}, {0, 1}), MakeLinks(100, nodes, {1}, {0, 0xFFFFFFFF}, {0, 1}),
          MakeLinks(100, nodes, {1}, {0, 1}, {2, 1}), MakeLinks(102, nodes, {1}, {0, 1}, {0, 1}),
          MakeLinks(100, {{0, kNone, {7}}}, {0}, {0, 0}, {0, 0})}) {
        EXPECT_NE(graph.Load(broken, 0), "");
        EXPECT_FALSE(graph.GetNodeByIndex(0));
    }
}

TEST(WallLinks, LeadNowhereBeyondTheWorldWhenTheyAreDamaged) {
    const std::vector<LinkNode> nodes{{0, 5, {1}}, {4, kNone, {0, 2}}, {0, kNone, {1, 3}}, {4, 5, {2}}};
    // The fixed seed gives the same damage in each run, so the number printed with a failure is
    // enough to find its file again.
    std::mt19937 random(1);
    int loaded = 0;
    for (int i = 0; i < 4000; ++i) {
        Bytes file = MakeLinks(i % 2 ? 100 : 101, nodes, {0, 3}, {1, 2}, {0, 3});
        for (int change = 0; change < 2; ++change) file[random() % file.size()] = std::byte(random());
        NavLinkGraph graph;
        if (!graph.Load(file, 4).empty()) continue;
        ++loaded;
        std::vector<NavLinkPoint> path;
        for (int from = 0; from < 4; ++from) {
            for (int to = 0; to < 4; ++to) {
                // When there is no direct path, one to a member of the group is tried. Either of
                // them fills the path that is checked next. A position that isn't a number fails
                // the comparison as well.
                if (!graph.BuildNodePath(from, to, path) && !graph.PathToRandomGroupMember(from, {}, path)) continue;
                for (const NavLinkPoint& point : path) EXPECT_LT(VectorLength(point.position), 2e7f) << i;
            }
        }
    }
    // If nearly all files were refused, the loop would have tested nothing.
    EXPECT_GT(loaded, 100);
}

// ---- Polygon groups

TEST(PolygonGroups, LeaveOutWhatTheyCantClose) {
    FileWriter file;
    // Two groups are announced. The first has three polygons and the key 7, and its 8192 is one
    // beyond the highest that can be closed. The bytes so far are kept as the file that is cut,
    // since the second group is missing there.
    file << 2 << 3 << 7 << std::uint16_t{5} << std::uint16_t{8192} << std::uint16_t{6};
    const Bytes first = file.bytes;
    file << 1 << 199 << std::uint16_t{9};
    PolygonGroupTable groups;
    std::string problem;
    MemoryFile sound(file.bytes), cut(first);
    ASSERT_TRUE(groups.Load(sound, problem));
    EXPECT_EQ(problem, "lists 1 polygons beyond 8191, which stay open");
    for (const std::uint32_t ref : {5u, 6u, 9u}) EXPECT_TRUE(groups.IsPolyBlocked(ref));
    groups.Open(7);
    // Opening a group twice must not list its key twice.
    groups.Open(7);
    EXPECT_EQ(groups.GetOpenKeys(), std::vector{7});
    EXPECT_FALSE(groups.IsPolyBlocked(5));
    EXPECT_TRUE(groups.IsPolyBlocked(9));
    EXPECT_EQ(groups.FindGroupOfPolygon(9), 199);

    EXPECT_FALSE(groups.Load(cut, problem));
    EXPECT_FALSE(groups.IsPolyBlocked(9)) << "nothing is closed by half a file";
    MemoryFile empty({});
    problem.clear();
    EXPECT_TRUE(groups.Load(empty, problem)) << "so they are saved when there are none";
    EXPECT_EQ(problem, "");
    // A group without polygons but with the key 200. The key 199 was accepted above, so this is
    // the first one too high.
    FileWriter unknown;
    unknown << 1 << 0 << 200;
    MemoryFile unknownGroup(unknown.bytes);
    EXPECT_FALSE(groups.Load(unknownGroup, problem));
}

// ---- Meshes

struct MeshFiles : testing::Test {
    // Ground of 2000 by 2000 with a wall 1600 long across its middle. There is a gap of 200 at
    // both ends, so a way from one side to the other exists without climbing.
    MeshFiles() : maker(host::ParseLevel("box -1000 -50 -1000  1000 0 1000\nbox -800 0 -20  800 200 20", "test", {})) {}

    bool HasGround(unsigned slot) { return meshes.FindNearestPoly({500, 0, 500}, slot); }
    bool Load(const Bytes& bytes, unsigned slot) {
        MemoryFile file(bytes);
        return meshes.LoadNavMesh(file, 1, slot);
    }

    MeshMaker maker;
    NavMeshManager meshes;
};

TEST(LevelMeshes, CloseDoorsForClimbersToo) {
    // The connection over each wall counts as a polygon: with some number of walls they need another bit.
    std::string level = "box -3000 -50 -1000  9000 0 1000\n", objects = R"(
CNullObject
    Pos                  500 0 300
AIBurrowSite
    Pos                  -2500 0 0
    Dims                 200 100 1100
    IndexForAINavigator  3
)";
    // The walls add up from round to round, 700 apart, so meshes with one to twelve of them are
    // tried. Each is loaded into a fresh manager and must close the same place.
    for (int wall = 0; wall < 12; ++wall) {
        const std::string x = std::to_string(wall * 700);
        level += "box " + x + " 0 -600  " + std::to_string(wall * 700 + 40) + " 200 600\n";
        NavMeshManager meshes;
        LoadNavigation(meshes, level + objects);
        // The offset is the position of the CNullObject above. Questions are still asked in the
        // coordinates of the level: its ground ends at x = 9000, so 8900 is found and 9200 is not.
        meshes.SetWorldOffset({500, 0, 300});
        for (const unsigned slot : {0u, kWallSlot}) {
            EXPECT_TRUE(meshes.IsPointBlocked({-2500, 0, 0}, slot)) << wall << ' ' << slot;
            EXPECT_FALSE(meshes.IsPointBlocked({-1500, 0, 0}, slot)) << wall << ' ' << slot;
            EXPECT_TRUE(meshes.FindNearestPoly({8900, 0, 900}, slot)) << "its place in the level";
            EXPECT_FALSE(meshes.FindNearestPoly({9200, 0, 0}, slot));
        }
    }
}

TEST_F(MeshFiles, FillTheSlotsThatTheyName) {
    // The bare mesh names no slot and goes where it is told, to 5. The container has bits for
    // slots 1 and 2, and ground is then found in slot 0 too, for which it was loaded.
    const Bytes bare = PackBareMesh(maker.MakeMesh(kBareMesh)), mesh = maker.MakeMesh(kContainerMesh);
    EXPECT_TRUE(Load(bare, 5));
    EXPECT_TRUE(Load(PackContainerMesh(mesh, 0b110), 0));
    for (const unsigned slot : {0u, 1u, 2u, 5u}) EXPECT_TRUE(HasGround(slot)) << slot;
    EXPECT_FALSE(meshes.GetSample(3));
    EXPECT_FALSE(meshes.GetSample(8));
    EXPECT_TRUE(Load(PackContainerMesh(mesh, 1), 3));
    EXPECT_TRUE(HasGround(1)) << "each slot has a mesh of its own";

    // Once the generation has moved on, the meshes loaded before no longer count. A container with
    // an empty mask loads without complaint and leaves all slots without a sample.
    ++meshes.generation;
    EXPECT_TRUE(Load(PackContainerMesh(mesh, 0), 3));
    for (unsigned slot = 0; slot < NavMeshManager::kSlots; ++slot) EXPECT_FALSE(meshes.GetSample(slot)) << slot;
    EXPECT_FALSE(Load(bare, 8));
}

TEST_F(MeshFiles, AreRefusedWhenTheyAreBroken) {
    const Bytes ground = PackBareMesh(maker.MakeMesh(kBareMesh));
    // One foot on each side of the wall, which reaches from z = -20 to 20. This puts a connection
    // into the second file, so that its bytes are damaged too.
    Climb climb{.feet = {{0, 0, -110}, {0, 0, 110}}};
    const Bytes walls = PackContainerMesh(maker.MakeMesh(kContainerMesh, std::span(&climb, 1)), 1);
    std::mt19937 random(1);
    for (const Bytes& sound : {ground, walls}) {
        ASSERT_TRUE(Load(sound, 0) && meshes.problem.empty()) << meshes.problem;
        // Cuts the file at every 97th byte. A refused file must say why and leave the slot empty,
        // even though the sound mesh was in it before.
        for (std::size_t size = 97; size < sound.size(); size += 97) {
            Load(Bytes(sound.begin(), sound.begin() + static_cast<std::ptrdiff_t>(size)), 0);
            EXPECT_NE(meshes.problem, "") << size;
            EXPECT_FALSE(HasGround(0));
        }
        for (int i = 0; i < 1000; ++i) {
            Bytes broken = sound;
            // Three bytes are changed in a fresh copy each time. Every second round keeps to the
            // first 200 bytes, where a random hit in a long file would seldom land.
            for (int change = 0; change < 3; ++change)
                broken[random() % (i % 2 ? 200 : broken.size())] = std::byte(random());
            // Whether it loads doesn't matter. If it does, the searches below have to come to an
            // end and stay within the mesh in each of the three modes.
            Load(broken, 0);
            for (const unsigned mode : {0u, 3u, 1u}) {
                meshes.SetToolMode(mode, 0);
                meshes.SetWallSearchRadius(250, 0);
                meshes.FindPathPoints({0, 0, -500}, {0, 0, 500}, 0);
            }
            HasGround(0);
        }
    }
}

}  // namespace
