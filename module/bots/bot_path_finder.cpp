/*
 * Loads the ways worked out for the current map and finds one by its two path points. Load takes
 * the bytes from a mapping that servers share, or else from a copy of the file in m_Own, and lets
 * m_Bytes view whichever holds them. ReadIndex then walks the index at the front and notes in
 * m_Offsets where the ways start. Lookup goes from key to offset to ReadWay, which cuts its spans
 * out of m_Bytes and copies nothing.
 */
#include "bots/bot_path_finder.h"

#include "data/map_bute.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr std::uint32_t kEndOfIndex = 0xFFFFFFFF;
constexpr std::size_t kUnreadEntry = 16;  // bytes; each record of the index ends with some
constexpr std::size_t kPointSize = 12, kValueSize = 4;

// The target is in the upper half: from 1 to 2 gives 0x00020001.
constexpr std::uint32_t MakeKey(std::uint16_t from, std::uint16_t to) { return std::uint32_t{to} << 16 | from; }

/// None when the bytes end before.
std::optional<std::uint32_t> ReadWord(std::span<const std::byte> bytes, std::size_t position) {
    std::uint32_t word = 0;
    // The size is tested first because the subtraction would wrap around for fewer than four
    // bytes.
    if (bytes.size() < sizeof word || position > bytes.size() - sizeof word) return {};
    std::memcpy(&word, &bytes[position], sizeof word);
    return word;
}

void Complain(const char* about, const std::string& mappingName) {
    g_pServer->Print(PrintLevel::Error,
                     FormatString("AIBotPathFinder::Load() - %s. MappingName = %s", about, mappingName.c_str()));
}

}  // namespace

void AIBotPathFinder::Load() {
    m_Offsets.clear();
    m_Bytes = {};
    m_Own.clear();
    m_Mapping.reset();

    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return;
    const std::string mapFile(map->MapFileName.View());
    const std::string mappingName = "ZR_MemMap_" + mapFile;
    m_Mapping.emplace(mappingName);
    const bool isThere = m_Mapping->Open();
    if (isThere && m_Mapping->IsComplete()) {
        m_Bytes = m_Mapping->Records();
        return ReadIndex(mappingName);
    }

    const std::size_t dot = mapFile.rfind('.');
    // Only the last extension is replaced, so "a.b.dat" leads to "a.b.apf". On failure m_Bytes
    // stays empty and Lookup finds nothing.
    if (dot == mapFile.npos || !ReadFile(mapFile.substr(0, dot) + ".apf")) return m_Mapping.reset();
    if (!isThere && m_Mapping->OpenOrCreate(m_Own.size())) {
        // Another server may have filled the mapping since Open failed, hence the second question.
        if (!m_Mapping->IsComplete()) std::ranges::copy(m_Own, m_Mapping->Records().begin());
        // Must come after the copy, since others read the records as soon as they see the mark.
        m_Mapping->MarkComplete();
        m_Own = {};
        m_Bytes = m_Mapping->Records();
    } else {  // whoever is filling the mapping may never come to its end
        if (!isThere && !m_Own.empty()) Complain("CreateFile -> CreateFileMapping Fail", mappingName);
        m_Mapping.reset();
        m_Bytes = m_Own;
    }
    ReadIndex(mappingName);
}

bool AIBotPathFinder::ReadFile(const std::string& file) {
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(file);
    if (!stream) return false;
    m_Own.resize(stream->Length());
    return stream->Read(m_Own.data(), m_Own.size()) == m_Own.size();
}

void AIBotPathFinder::ReadIndex(const std::string& mappingName) {
    std::size_t position = 0;
    int missing = 0;
    while (const std::optional<std::uint32_t> key = ReadWord(m_Bytes, position)) {
        if (*key == kEndOfIndex) {
            if (missing > 0) Complain(FormatString("%d ways lead beyond the end", missing).c_str(), mappingName);
            return;
        }
        const std::optional<std::uint32_t> offset = ReadWord(m_Bytes, position + 4);
        const std::optional<std::uint32_t> unread = ReadWord(m_Bytes, position + 8);
        if (!offset || !unread) break;
        // The first record of a key wins. A way that runs past the end is counted but keeps its
        // entry; Lookup gives none for it.
        if (m_Offsets.emplace(*key, *offset).second) missing += !ReadWay(*offset);
        // With 2 unread entries the next record starts 12 + 32 = 44 bytes on.
        position += 12 + kUnreadEntry * *unread;
    }
    Complain(FormatString("nReadCount >= nMemMapSize. nMemMapSize = %zu", m_Bytes.size()).c_str(), mappingName);
}

std::optional<AIBotPathFinder::Way> AIBotPathFinder::Lookup(std::uint16_t from, std::uint16_t to) const {
    const auto found = m_Offsets.find(MakeKey(from, to));
    return found != m_Offsets.end() ? ReadWay(found->second) : std::nullopt;
}

std::optional<AIBotPathFinder::Way> AIBotPathFinder::ReadWay(std::size_t start) const {
    const std::optional<std::uint32_t> word = ReadWord(m_Bytes, start);
    if (!word) return {};
    Way way{.count = static_cast<int>(*word)};
    // A count of 0, or one that is negative as an int, is returned with empty spans and not as
    // none.
    if (way.count < 1) return way;
    const std::span<const std::byte> record = m_Bytes.subspan(start + sizeof *word);
    // Dividing avoids an overflow of the product. A count of 3 needs 48 bytes: 36 of points, then
    // 12 of values.
    if (record.size() / (kPointSize + kValueSize) < *word) return {};
    way.points = record.first(*word * kPointSize);
    way.values = record.subspan(way.points.size(), *word * kValueSize);
    return way;
}
