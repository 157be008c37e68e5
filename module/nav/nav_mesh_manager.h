// The navigation meshes of the current map, in slots from 0 to 7.
#pragma once

#include "engine/types.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class DataStream;

class NavMeshManager {
public:
    static constexpr unsigned kSlots = 8;

    void ReleaseAll();  ///< empties all slots: before a map's meshes are loaded, never after

    bool LoadNavMesh(DataStream& file, float scale, unsigned slot);
    bool LoadPolygonGroups(DataStream& file, unsigned slot);
    void SetWorldOffset(const LTVector& offset);  ///< each mesh sets it to 0
    bool ApplyGroupCommand(std::span<const std::byte> wallFile, unsigned slot);
    void OpenPolygonGroup(int group, unsigned slot);  ///< the way through a door or a broken wall; -1 for none
    void ClosePolygonGroup(int group, unsigned slot);

    std::uint32_t generation = 0;  ///< goes up by one before a map's meshes are loaded
};

/// The file of polygon groups, which all meshes of a map share.
std::string MakeRefFileName(std::string_view meshFile);

NavMeshManager* GetNavigationManager();  ///< null without a server
/// All navigation files of the current map, into empty slots.
void LoadMapNavigation();
