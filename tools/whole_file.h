// Files that are there whole or not at all, also when the program that writes them is killed.
#pragma once

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

/// Throws std::runtime_error with the file's name, for example when the disk is full.
inline void WriteWholeFile(const std::filesystem::path& file, std::string_view bytes) {
    std::filesystem::path part = file;
    part += ".new";
    errno = 0;
    std::ofstream out(part, std::ios::binary);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    out.close();
    if (!out) {
        const std::string reason = std::strerror(errno);
        std::error_code ignored;
        std::filesystem::remove(part, ignored);
        throw std::runtime_error(file.string() + " can't be written: " + reason);
    }
    std::filesystem::rename(part, file);
}

inline void WriteWholeFile(const std::filesystem::path& file, std::span<const std::byte> bytes) {
    WriteWholeFile(file, std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}
