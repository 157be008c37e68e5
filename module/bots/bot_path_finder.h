// The ways from each path point of a map to every other, worked out beforehand. They stand in a file beside the map,
// which the servers of a machine read once for all of them.
#pragma once

#include "data/file_mapping.h"
#include "shell/singleton.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

class AIBotPathFinder : public CSingleton<AIBotPathFinder> {
public:
    /// One way, as it stands in the file: for each point three floats, and a value.
    struct Way {
        int count = 0;
        std::span<const std::byte> points, values;
    };

    void Load();  ///< those of the current map, in place of any others
    /// None when there is no such way. It is good until others are loaded.
    std::optional<Way> Lookup(std::uint16_t from, std::uint16_t to) const;

private:
    bool ReadFile(const std::string& file);
    void ReadIndex(const std::string& mappingName);
    std::optional<Way> ReadWay(std::size_t start) const;  ///< none when the file ends before

    std::optional<FileMappingEntry> m_Mapping;
    std::vector<std::byte> m_Own;        ///< when they can't be shared
    std::span<const std::byte> m_Bytes;  ///< of either
    std::map<std::uint32_t, std::uint32_t> m_Offsets;
};
