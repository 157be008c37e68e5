/*
 * Shares tables between server processes through named memory blocks. One server calls
 * OpenOrCreate, writes the records and then MarkComplete; others call Open and wait for IsComplete
 * before they read.
 */
#include "data/file_mapping.h"

#include "shell/globals.h"

#include <atomic>

namespace {

constexpr std::uint32_t kFilling = 1;
constexpr std::uint32_t kComplete = 2;

}  // namespace

bool FileMappingEntry::Open() {
    // A block that is already held is used again. True says only that the sizes fit, not that the
    // records are complete.
    if (m_Memory.empty()) m_Memory = g_pServer->FindSharedBlock(m_Name);
    return m_Memory.size() > sizeof(Header) && GetHeader().size <= m_Memory.size() - sizeof(Header);
}

bool FileMappingEntry::OpenOrCreate(std::size_t bytes) {
    // The header keeps the size in 32 bits, and a size of zero marks a new block.
    if (bytes == 0 || bytes > UINT32_MAX) return false;
    if (m_Memory.empty()) m_Memory = g_pServer->CreateSharedBlock(m_Name, sizeof(Header) + bytes);
    if (m_Memory.size() < sizeof(Header) + bytes) return false;
    Header& header = GetHeader();
    // Only a new block gets a header; one that exists keeps its size and state.
    if (header.size == 0) header = {static_cast<std::uint32_t>(bytes), kFilling};
    return header.size == bytes;
}

bool FileMappingEntry::IsComplete() const {
    return !m_Memory.empty() && std::atomic_ref(GetHeader().state).load(std::memory_order_acquire) == kComplete;
}

void FileMappingEntry::MarkComplete() {
    // The release store pairs with the acquire load in IsComplete: whoever sees the block complete
    // also sees the records written before.
    if (!m_Memory.empty()) std::atomic_ref(GetHeader().state).store(kComplete, std::memory_order_release);
}

std::span<std::byte> FileMappingEntry::Records() const {
    return m_Memory.empty() ? m_Memory : m_Memory.subspan(sizeof(Header), GetHeader().size);
}

void FileMappingEntry::Close() {
    if (!m_Memory.empty()) g_pServer->ReleaseSharedBlock(m_Name);
    m_Memory = {};
}

CFileMappingTester& CFileMappingTester::GetInstance() {
    static CFileMappingTester object;
    return object;
}

FileMappingEntry& CFileMappingTester::GetMapping(std::string_view tableName) {
    // Entries can't be copied, so they are built in place. References stay valid until Clear.
    return m_Entries.try_emplace(std::string(tableName), std::string(tableName) + "Mapping").first->second;
}
