// The files that the module reads, below the folders that the hosting program names.
#pragma once

#include "engine/server.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

/// A text with the path of its file, for messages.
struct NamedText {
    std::string file, text;
};

std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Finds files whatever the letter case and the kind of slash of their names, and never outside its folders. Links in
/// them are followed.
class DataFiles {
public:
    /// The folders in the order in which they are searched. One that doesn't exist has no files.
    explicit DataFiles(std::vector<std::filesystem::path> folders) : m_Folders(std::move(folders)) {}

    std::optional<std::filesystem::path> Find(std::string_view name) const;  ///< files only, no folders
    std::unique_ptr<DataStream> Open(std::string_view name) const;           ///< null when there is none
    std::optional<std::string> ReadText(std::string_view name) const;        ///< the whole file
    /// Levels and models are texts to this engine: "Worlds\\Arena.dat" is read from "Worlds/Arena.txt".
    std::optional<NamedText> ReadDescription(std::string_view name) const;
    std::optional<std::string> Checksum(std::string_view name) const;  ///< 16 hexadecimal digits

private:
    std::vector<std::filesystem::path> m_Folders;
};

}  // namespace host
