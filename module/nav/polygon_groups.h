// Polygons of a mesh that are opened and closed together: the ground below a door, or below a wall that can be broken.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

class DataStream;

class PolygonGroupTable {
public:
    static constexpr int kGroups = 200;              ///< keys from 0
    static constexpr std::uint32_t kMostRef = 8191;  ///< the highest polygon reference that a file can list

    /// Adds the groups of the file, and closes them all. Else false; `problem` also tells what had to be left out.
    bool Load(DataStream& file, std::string& problem);
    bool Save(const std::filesystem::path& file) const;  ///< false when all groups are empty

    void Open(int key);
    void Close(int key);
    bool HasPolygons() const { return !m_PolyBlocked.empty(); }  ///< without any, none is ever blocked
    bool IsPolyBlocked(std::uint32_t ref) const { return ref < m_PolyBlocked.size() && m_PolyBlocked[ref]; }

    int FindGroupOfPolygon(std::uint32_t ref) const;  ///< -1 for none
    void AddPolygonToGroup(int key, std::uint32_t ref);
    bool RemovePolygonFromGroup(int key, std::uint32_t ref);
    void ClearGroup(int key);

    const std::vector<int>& GetOpenKeys() const { return m_OpenKeys; }  ///< in the order in which they were opened

private:
    static bool IsGroup(int key) { return key >= 0 && key < kGroups; }
    void SetBlocked(int key, bool isBlocked);

    std::array<std::vector<std::uint32_t>, kGroups> m_Groups;
    std::vector<char> m_PolyBlocked;  ///< up to the highest reference in the file
    std::vector<int> m_OpenKeys;
};
