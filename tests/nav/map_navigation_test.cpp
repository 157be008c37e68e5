// The navigation files of a map, as its match loads them.
#include "nav/mesh_file.h"
#include "nav/nav_mesh_manager.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "tests/support/packed_tables.h"
#include "tests/support/played_match.h"
#include "tools/make_meshes/mesh_maker.h"

#include <unistd.h>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

constexpr int kArena = 26;  // a map on the level that has all kinds of navigation files

struct MapNavigation : PlayedMatch {
    MapNavigation() {
        // Collects everything the engine prints, so that tests can look for complaints about
        // navigation files.
        engine.onPrint = [this](PrintLevel, std::string_view text) { log += text; };
    }
    // The engine belongs to the base class and outlives the log. Without this it could still print
    // into a string that is gone.
    ~MapNavigation() override { engine.onPrint = {}; }

    void LoadMap(int map, int gameType) {
        engine.SetLevel("Arena.dat", {});
        const auto order = host::OrderMap(static_cast<std::int16_t>(map), static_cast<std::uint8_t>(gameType));
        EXPECT_EQ(engine.ReceiveFromServerApp(order), 0u);
    }

    void LoadArena() {
        LoadMap(kArena, kGameTypeAI);
        LoadMapNavigation();  // there a bot match does it
    }

    std::string log;
};

TEST_F(MapNavigation, ComesAndGoesWithItsMap) {
    ASSERT_EQ(engine.Start(kGameTypeAI), StartResult::Ok);
    // Each round opens the door again and then leaves the map. The next round expects it closed,
    // so an opened group must not survive the change of maps.
    for (int match = 0; match < 3; ++match) {
        LoadArena();
        EXPECT_TRUE(g_pNavMeshManager->FindNearestPoly({0, 0, 0}, 0));
        EXPECT_TRUE(g_pNavMeshManager->FindNearestPoly({0, 0, 0}, 4));
        constexpr LTVector kShedDoor{-1605, 0, 1205};
        constexpr int kShedGroup = 0;
        for (const unsigned slot : {0u, 4u}) EXPECT_TRUE(g_pNavMeshManager->IsPointBlocked(kShedDoor, slot)) << slot;
        // Opened once, the door must be free in both slots, although each is asked separately.
        g_pNavMeshManager->OpenPolygonGroup(kShedGroup, 0);
        for (const unsigned slot : {0u, 4u}) EXPECT_FALSE(g_pNavMeshManager->IsPointBlocked(kShedDoor, slot)) << slot;
        // A map without navigation files follows. The samples of the arena must be gone, not
        // merely unused.
        LoadMap(kGameTypeTeamDeathMatch, kGameTypeTeamDeathMatch);
        EXPECT_FALSE(g_pNavMeshManager->GetSample(0));
        EXPECT_FALSE(g_pNavMeshManager->GetSample(4));
    }
    EXPECT_EQ(log.find("Navigation:"), log.npos) << log;
}

TEST_F(MapNavigation, ClosesDoorsInAllSlotsOfAMesh) {
    // The process id keeps test runs that go on at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("shared-mesh-" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    const std::string text = ReadFile("sample/worlds/arena.txt");
    // The mask 0b101 names slots 0 and 2, so one file fills both. Slot 4 is not in it, and its
    // door is checked along with theirs.
    const auto mesh = PackContainerMesh(MeshMaker(host::ParseLevel(text, "arena", {})).MakeMesh(kContainerMesh), 0b101);
    std::ofstream(folder / "arena.obj.nav", std::ios::binary)
        .write(reinterpret_cast<const char*>(mesh.data()), static_cast<std::streamsize>(mesh.size()));
    // The own folder stands first, so its mesh is taken before the one in the sample folder.
    // Whatever it lacks is still found in the others.
    engine.SetDataFolders({folder, PackedTables(), "sample"});
    ASSERT_EQ(engine.Start(kGameTypeAI), StartResult::Ok);
    LoadArena();
    // Everything has been read by now. Removing the folder before the checks leaves nothing behind
    // when one of them fails.
    std::filesystem::remove_all(folder);
    constexpr LTVector kShedDoor{-1605, 0, 1205};
    for (const unsigned slot : {0u, 2u, 4u}) EXPECT_TRUE(g_pNavMeshManager->IsPointBlocked(kShedDoor, slot)) << slot;
}

TEST_F(MapNavigation, IsNamedWhenItIsBroken) {
    const auto folder = std::filesystem::temp_directory_path() / ("broken-meshes-" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    for (const char* const file : {"arena.obj.nav", "arena.obj.nav5_wall", "arena.obj.ref"})
        std::ofstream(folder / file) << "nothing that one could walk on";
    engine.SetDataFolders({folder, PackedTables(), "sample"});
    ASSERT_EQ(engine.Start(kGameTypeAI), StartResult::Ok);
    LoadArena();
    EXPECT_NE(log.find("Navigation: Arena.obj.nav is cut"), log.npos) << log;
    EXPECT_NE(log.find("Navigation: Arena.obj.nav5_wall has format"), log.npos) << log;
    EXPECT_NE(log.find("Navigation: Arena.obj.ref"), log.npos) << log;
    // A mesh that can't be read leaves its slot without ground, but the others keep theirs: slot 4
    // still finds a polygon.
    EXPECT_FALSE(g_pNavMeshManager->FindNearestPoly({0, 0, 0}, 0));
    EXPECT_TRUE(g_pNavMeshManager->FindNearestPoly({0, 0, 0}, 4));

    // Now the sound mesh of the sample folder is used, while the file of polygon groups is still
    // broken. Finding the same place from the front and from the back proves that it was named
    // just once.
    std::filesystem::remove(folder / "arena.obj.nav");
    log.clear();
    LoadArena();
    std::filesystem::remove_all(folder);
    const std::size_t groups = log.find("Arena.obj.ref");
    EXPECT_NE(groups, log.npos) << log;
    EXPECT_EQ(log.rfind("Arena.obj.ref"), groups) << "two slots have this file: " << log;
}

}  // namespace
