// Makes the navigation files of a level: what can be walked on, what doors close, and walls that monsters climb over.
// Points and boxes are in the mesh's space, where z runs the other way than in the level.
#pragma once

#include "host/level_file.h"
#include "nav/nav_mesh.h"

#include <cstddef>
#include <span>
#include <string>
#include <vector>

/// A door or a wall that can be broken, with the number of its polygon group.
struct Passage {
    LTVector minimum, maximum;
    int group = 0;
};

/// A way over a wall: from the ground up on one side, and down on the other.
struct Climb {
    LTVector feet[2];     ///< on the ground, before the wall
    LTVector bottoms[2];  ///< of the wall's sides
    LTVector tops[2];
};

class MeshMaker {
public:
    explicit MeshMaker(const host::Level& level);

    /// In the stored format of that version. Throws std::runtime_error when the level has no ground to walk on.
    std::vector<std::byte> MakeMesh(std::int32_t version, std::span<const Climb> climbs = {}) const;
    /// Puts the polygons of the mesh that lie in the passages into the groups.
    void FindGroups(const NavMesh& mesh, PolygonGroupTable& groups) const;
    /// Over free-standing walls with ground on both sides.
    std::vector<Climb> FindClimbs(const NavMesh& mesh) const;

private:
    struct Box {
        LTVector minimum, maximum;
    };
    std::vector<Box> m_Boxes;
    std::vector<std::array<LTVector, 3>> m_Triangles;
    std::vector<Passage> m_Passages;
    Box m_Bounds;
};

// The bytes of files.

inline constexpr unsigned kWallSlot = 4;  ///< of the mesh with the walls

/// All that belong to a level. Throws std::runtime_error like MakeMesh.
struct NavigationFiles {
    std::vector<std::byte> ground, walls, links;
    PolygonGroupTable groups;  ///< of both meshes
};
NavigationFiles MakeNavigationFiles(const host::Level& level);

std::vector<std::byte> PackBareMesh(std::span<const std::byte> mesh);
std::vector<std::byte> PackContainerMesh(std::span<const std::byte> mesh, std::uint32_t slotMask);
/// The connections of the mesh have the order of the climbs.
std::vector<std::byte> PackLinks(std::span<const Climb> climbs, const NavMesh& mesh);
