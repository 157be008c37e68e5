// Tables in memory that other servers of the machine map as well: eight bytes of header, then the records.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

class FileMappingEntry {
public:
    explicit FileMappingEntry(std::string_view name) : m_Name(name) {}
    ~FileMappingEntry() { Close(); }
    FileMappingEntry(const FileMappingEntry&) = delete;
    FileMappingEntry& operator=(const FileMappingEntry&) = delete;

    bool Open();  ///< false when no server has made it
    /// For records of that size. False when there is no memory for it, or one made for another size.
    bool OpenOrCreate(std::size_t bytes);
    bool IsComplete() const;
    void MarkComplete();  ///< once all records stand in it; nobody writes them any more
    std::span<std::byte> Records() const;
    void Close();

private:
    struct Header {
        std::uint32_t size;  ///< of the records
        std::uint32_t state;
    };

    Header& GetHeader() const { return *reinterpret_cast<Header*>(m_Memory.data()); }

    std::string m_Name;
    std::span<std::byte> m_Memory;
};

/// All of this process.
class CFileMappingTester {
public:
    static CFileMappingTester& GetInstance();

    FileMappingEntry& GetMapping(std::string_view tableName);
    void Clear() { m_Entries.clear(); }

private:
    std::map<std::string, FileMappingEntry, std::less<>> m_Entries;
};
