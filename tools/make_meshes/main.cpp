// make_meshes LEVEL TO: makes the navigation files of a level. From "worlds/arena.txt" come, in the folder TO,
// "arena.obj.nav" with the ground, "arena.obj.nav5" with the ground and the walls that monsters climb over,
// "arena.obj.nav5_wall" with the ways along these walls, and "arena.obj.ref" with the polygons that doors close.
#include "tools/make_meshes/mesh_maker.h"

#include "host/text_file.h"
#include "tools/whole_file.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

std::string ReadFile(const fs::path& path) {
    std::ifstream stream(path, std::ios::binary);
    stream.exceptions(std::ios::badbit | std::ios::failbit);
    return {std::istreambuf_iterator<char>(stream), {}};
}

void MakeMeshes(const fs::path& level, const fs::path& to) {
    const NavigationFiles files = MakeNavigationFiles(host::ParseLevel(ReadFile(level), level.string(), {}));
    const std::string name = (to / level.stem()).string() + ".obj";
    files.groups.Save(name + ".ref.new");
    fs::rename(name + ".ref.new", name + ".ref");
    const std::string wallName = name + ".nav" + std::to_string(kWallSlot + 1);
    WriteWholeFile(wallName, files.walls);
    WriteWholeFile(wallName + "_wall", files.links);
    WriteWholeFile(name + ".nav", files.ground);  // the last one: it says that all are made
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("make_meshes LEVEL TO\n", stderr);
        return 2;
    }
    try {
        MakeMeshes(argv[1], argv[2]);
    } catch (const host::TextFileError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", argv[1], error.what());
        return 1;
    }
}
