/*
 * Turns the names that the module asks for into files below a list of folders, and hands those out
 * as a stream, a text or a checksum. A name is split into parts, and FindBelow then goes down one
 * folder for each part. Reading by name goes through Find, which searches the disk again at each
 * call, as nothing is remembered. A file that isn't found gives an empty result.
 */
#include "host/data_files.h"

#include <strings.h>
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <span>

namespace host {

namespace fs = std::filesystem;

namespace {

class FileStream : public DataStream {
public:
    // The file is opened at its end, where the position is the length. m_File has to be declared
    // before m_nLength, since members are initialized in that order. If opening fails, tellg gives
    // -1 and the length means nothing, which is why OpenFile drops such a stream.
    explicit FileStream(const fs::path& path)
        : m_File(path, std::ios::binary | std::ios::ate), m_nLength(static_cast<std::size_t>(m_File.tellg())) {
        m_File.seekg(0);
    }

    bool IsOpen() const { return m_File.is_open(); }
    std::size_t Length() const override { return m_nLength; }

    std::size_t Read(void* destination, std::size_t bytes) override {
        m_File.read(static_cast<char*>(destination), static_cast<std::streamsize>(bytes));
        return static_cast<std::size_t>(m_File.gcount());
    }

    void Seek(std::size_t position) override {
        m_File.clear();  // or a stream that has met its end stays there
        m_File.seekg(static_cast<std::streamoff>(std::min(position, m_nLength)));
    }

private:
    std::ifstream m_File;
    std::size_t m_nLength;
};

std::unique_ptr<DataStream> OpenFile(const fs::path& path) {
    auto stream = std::make_unique<FileStream>(path);
    if (!stream->IsOpen()) return nullptr;
    return stream;
}

/// The file of that name below the folder, empty when there is none. An exact name goes before one in other letters.
fs::path FindBelow(const fs::path& folder, std::span<const std::string> parts) {
    std::error_code error;
    if (parts.empty()) return fs::is_regular_file(folder, error) ? folder : fs::path();
    // A folder with the exact name may lack the rest of the path. The search then goes on below:
    // with "Worlds" and "worlds" side by side, both are tried.
    if (const fs::path found = FindBelow(folder / parts[0], parts.subspan(1)); !found.empty()) return found;
    std::vector<fs::path> others;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        const std::string name = entry.path().filename().string();
        if (name != parts[0] && strcasecmp(name.c_str(), parts[0].c_str()) == 0) others.push_back(entry.path());
    }
    // The system lists a folder in no particular order. Sorting makes the same file win each time.
    std::ranges::sort(others);
    for (const fs::path& other : others) {
        if (const fs::path found = FindBelow(other, parts.subspan(1)); !found.empty()) return found;
    }
    return {};
}

/// The parts of a name, empty when it leads out of the folder that it starts in.
std::vector<std::string> SplitName(std::string_view name) {
    std::vector<std::string> parts;
    while (!name.empty()) {
        const std::string_view part = name.substr(0, name.find_first_of("/\\"));
        // The slash goes with the part. The last part has none, hence the limit: for "a/b" first 2
        // characters are removed, then 1.
        name.remove_prefix(std::min(part.size() + 1, name.size()));
        if (part.empty() || part == ".") continue;
        if (part != "..")
            parts.emplace_back(part);
        else if (!parts.empty())
            parts.pop_back();
        else
            return {};
    }
    return parts;
}

}  // namespace

std::optional<std::string> ReadFile(const fs::path& path) {
    const std::unique_ptr<DataStream> stream = OpenFile(path);
    if (!stream) return {};
    std::string text(stream->Length(), '\0');
    text.resize(stream->Read(text.data(), text.size()));
    return text;
}

std::optional<fs::path> DataFiles::Find(std::string_view name) const {
    if (name.find('\0') != name.npos) return {};
    const std::vector<std::string> parts = SplitName(name);
    // Without parts FindBelow would test the folder itself.
    if (parts.empty()) return {};
    for (const fs::path& folder : m_Folders) {
        if (fs::path found = FindBelow(folder, parts); !found.empty()) return found;
    }
    return {};
}

std::unique_ptr<DataStream> DataFiles::Open(std::string_view name) const {
    const std::optional<fs::path> path = Find(name);
    return path ? OpenFile(*path) : nullptr;
}

std::optional<std::string> DataFiles::ReadText(std::string_view name) const {
    const std::optional<fs::path> path = Find(name);
    return path ? ReadFile(*path) : std::nullopt;
}

std::optional<NamedText> DataFiles::ReadDescription(std::string_view name) const {
    const std::size_t dot = name.find_last_of("./\\");
    // Only a dot behind the last slash begins an ending: "maps.v2/arena" becomes
    // "maps.v2/arena.txt".
    const std::string_view stem = dot != name.npos && name[dot] == '.' ? name.substr(0, dot) : name;
    const std::optional<fs::path> path = Find(std::string(stem) + ".txt");
    std::optional<std::string> text = path ? ReadFile(*path) : std::nullopt;
    if (!text) return {};
    return NamedText{path->string(), std::move(*text)};
}

std::optional<std::string> DataFiles::Checksum(std::string_view name) const {
    const std::optional<std::string> text = ReadText(name);
    if (!text) return {};
    std::uint64_t sum = 0xCBF29CE484222325u;  // FNV-1a
    // Where char is signed, a byte above 127 would otherwise change the upper bits of the sum too.
    for (const char c : *text) sum = (sum ^ static_cast<unsigned char>(c)) * 0x100000001B3u;
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(sum));
    return digits;
}

}  // namespace host
