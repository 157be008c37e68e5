// Ground for monsters of tests: meshes made from a level's geometry.
#pragma once

#include "engine/server.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <string_view>
#include <vector>

class NavMeshManager;

class MemoryFile : public DataStream {
public:
    explicit MemoryFile(std::vector<std::byte> bytes) : m_Bytes(std::move(bytes)) {}

    std::size_t Length() const override { return m_Bytes.size(); }
    std::size_t Read(void* destination, std::size_t bytes) override {
        bytes = std::min(bytes, m_Bytes.size() - m_nPosition);
        if (bytes > 0) std::memcpy(destination, &m_Bytes[m_nPosition], bytes);
        m_nPosition += bytes;
        return bytes;
    }
    void Seek(std::size_t position) override { m_nPosition = std::min(position, m_Bytes.size()); }

private:
    std::vector<std::byte> m_Bytes;
    std::size_t m_nPosition = 0;
};

/// Loads what the sample's tool makes of the level: the ground into slot 0, the one with walls into slot 4.
void LoadNavigation(NavMeshManager& meshes, std::string_view level);
/// A plain of 100 m by 100 m.
void LoadPlain(NavMeshManager& meshes);
