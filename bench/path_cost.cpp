// What a way over the sample's meshes costs.
#include "engine/server.h"
#include "nav/nav_mesh_manager.h"
#include "tests/support/ground.h"
#include "tests/support/read_file.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <random>

namespace {

std::vector<std::byte> ReadPacked(const char* name) {
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "packed";
    const std::string text = ReadFile(folder / name);
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

template <class Query>
void Measure(const char* what, Query query) {
    constexpr int kQueries = 20000;
    std::mt19937 random(1);
    std::uniform_real_distribution<float> x(-1900, 1900), z(-2900, 2900);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < kQueries; ++i) query(LTVector{x(random), 0, z(random)}, LTVector{x(random), 0, z(random)});
    const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
    std::printf("%-17s %8.2f\n", what, time.count() / kQueries);
}

}  // namespace

int main() {
    NavMeshManager meshes;
    MemoryFile ground(ReadPacked("arena.obj.nav")), walls(ReadPacked("arena.obj.nav5"));
    meshes.LoadNavMesh(ground, 1, 0);
    meshes.LoadNavMesh(walls, 1, 4);
    meshes.ApplyGroupCommand(ReadPacked("arena.obj.nav5_wall"), 4);
    std::puts("\nmicroseconds        a query");
    Measure("way", [&](const LTVector& from, const LTVector& to) { meshes.FindStraightPath(from, to, 0, 1, {}, {}); });
    Measure("way over walls",
            [&](const LTVector& from, const LTVector& to) { meshes.FindStraightPath(from, to, 4, 1, {}, {}); });
    Measure("ground", [&](const LTVector& from, const LTVector&) { meshes.FindNearestPoly(from, 0); });
}
