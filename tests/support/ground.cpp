/*
 * Makes navigation files from the text of a level and loads them into a NavMeshManager from
 * memory. The meshes go in first, then the polygon groups for both slots, then the links as a
 * group command. A step that fails is reported with the manager's problem text, and the next ones
 * still run.
 */
#include "tests/support/ground.h"

#include "nav/nav_mesh_manager.h"
#include "tests/support/read_file.h"
#include "tools/make_meshes/mesh_maker.h"

#include <gtest/gtest.h>

#include <unistd.h>
#include <filesystem>
#include <iterator>

namespace {

/// What the table of groups saves; empty without one.
std::vector<std::byte> SaveGroups(const PolygonGroupTable& groups) {
    std::vector<std::byte> bytes;
    // The process number keeps test processes that run at the same time from writing the same
    // file.
    const std::filesystem::path file = std::filesystem::temp_directory_path() / ("groups-" + std::to_string(getpid()));
    if (groups.Save(file)) {
        const std::string text = ReadFile(file);
        std::ranges::copy(std::as_bytes(std::span(text)), std::back_inserter(bytes));
    }
    std::filesystem::remove(file);
    return bytes;
}

void Load(NavMeshManager& meshes, const NavigationFiles& files) {
    MemoryFile ground(files.ground), walls(files.walls);
    EXPECT_TRUE(meshes.LoadNavMesh(ground, 1, 0)) << meshes.problem;
    EXPECT_TRUE(meshes.LoadNavMesh(walls, 1, 4)) << meshes.problem;
    const std::vector<std::byte> groups = SaveGroups(files.groups);
    for (const unsigned slot : {0u, 4u}) {
        // A new file for each slot, because reading moves its position to the end.
        MemoryFile file(groups);
        if (!groups.empty()) EXPECT_TRUE(meshes.LoadPolygonGroups(file, slot)) << meshes.problem;
    }
    EXPECT_TRUE(meshes.ApplyGroupCommand(files.links, 4)) << meshes.problem;
}

}  // namespace

void LoadNavigation(NavMeshManager& meshes, std::string_view level) {
    Load(meshes, MakeNavigationFiles(host::ParseLevel(level, "test", {})));
}

void LoadPlain(NavMeshManager& meshes) {
    // Made on the first call and shared by later ones, as the level is the same each time.
    static const NavigationFiles files =
        MakeNavigationFiles(host::ParseLevel("box -5000 -50 -5000  5000 0 5000\n", "test", {}));
    Load(meshes, files);
}
