#include "tests/support/ground.h"

#include "nav/mesh_file.h"
#include "nav/nav_mesh_manager.h"
#include "nav/query_tool.h"
#include "tools/make_meshes/mesh_maker.h"

#include <gtest/gtest.h>

#include <unistd.h>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

struct Files {
    std::vector<std::byte> ground, groups, walls, links;
};

std::unique_ptr<NavMesh> Open(const std::vector<std::byte>& stored, std::int32_t version) {
    std::string problem;
    auto mesh = NavMesh::Create(ConvertMesh(stored, version, problem), problem);
    EXPECT_EQ(problem, "");
    return mesh;
}

Files MakeFiles(std::string_view level) {
    const MeshMaker maker(host::ParseLevel(level, "test", {}));
    Files files;
    const auto ground = maker.MakeMesh(kBareMesh);
    const auto mesh = Open(ground, kBareMesh);
    files.ground = PackBareMesh(ground);
    maker.FindGroups(*mesh);
    const std::filesystem::path file = std::filesystem::temp_directory_path() / ("groups-" + std::to_string(getpid()));
    if (mesh->groups.Save(file)) {
        std::ifstream stream(file, std::ios::binary);
        const std::string text{std::istreambuf_iterator<char>(stream), {}};
        const auto bytes = std::as_bytes(std::span(text));
        files.groups.assign(bytes.begin(), bytes.end());
    }
    std::filesystem::remove(file);
    const auto climbs = maker.FindClimbs(*mesh);
    const auto walls = maker.MakeMesh(kContainerMesh, climbs);
    files.walls = PackContainerMesh(walls, 1u << 4);
    files.links = PackLinks(climbs, *Open(walls, kContainerMesh));
    return files;
}

void Load(NavMeshManager& meshes, const Files& files) {
    MemoryFile ground(files.ground), walls(files.walls), groups(files.groups);
    EXPECT_TRUE(meshes.LoadNavMesh(ground, 1, 0)) << meshes.problem;
    if (!files.groups.empty()) EXPECT_TRUE(meshes.LoadPolygonGroups(groups, 0)) << meshes.problem;
    EXPECT_TRUE(meshes.LoadNavMesh(walls, 1, 4)) << meshes.problem;
    EXPECT_TRUE(meshes.ApplyGroupCommand(files.links, 4)) << meshes.problem;
}

}  // namespace

void LoadNavigation(NavMeshManager& meshes, std::string_view level) { Load(meshes, MakeFiles(level)); }

void LoadPlain(NavMeshManager& meshes) {
    static const Files files = MakeFiles("box -5000 -50 -5000  5000 0 5000\n");
    Load(meshes, files);
}
