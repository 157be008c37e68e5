// Whole files.
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

/// Empty when there is none.
inline std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
