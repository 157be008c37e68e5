// The tables of the sample, as the build has packed them: a data folder for servers that tests start.
#pragma once

#include <filesystem>

inline std::filesystem::path PackedTables() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "packed";
}
