// The mesh files of a map: meshes in the library's format of 2010, behind a few words of their own.
//
//     bare       size of the mesh, mesh of version 4
//     container  5, bit mask of the slots that use the mesh, its size, mesh of version 5
//
// A mesh is its header, followed by vertices, polygons, links, details of the polygons with their vertices and
// triangles, tree nodes, and connections that lead off the mesh. Links are room that the library fills.
#pragma once

#include <recastnavigation/DetourNavMesh.h>

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

inline constexpr std::int32_t kBareMesh = 4, kContainerMesh = 5;  ///< versions
inline constexpr std::int32_t kStoredMagic = DT_NAVMESH_MAGIC;

struct StoredMeshHeader {
    std::int32_t magic = kStoredMagic, version = kBareMesh, x = 0, y = 0;
    std::uint32_t userId = 0;
    std::int32_t polyCount = 0, vertCount = 0, maxLinkCount = 0, detailMeshCount = 0, detailVertCount = 0;
    std::int32_t detailTriCount = 0, bvNodeCount = 0, offMeshConCount = 0, offMeshBase = 0;
    float walkableHeight = 0, walkableRadius = 0, walkableClimb = 0;
    float bmin[3]{}, bmax[3]{}, bvQuantFactor = 0;
};
static_assert(sizeof(StoredMeshHeader) == 96);

/// Between the stored header and the library's present one, either way: all but magic numbers, versions and tile.
template <class From, class To>
void CopyMeshHeader(const From& from, To& to) {
    to.userId = from.userId;
    to.polyCount = from.polyCount;
    to.vertCount = from.vertCount;
    to.maxLinkCount = from.maxLinkCount;
    to.detailMeshCount = from.detailMeshCount;
    to.detailVertCount = from.detailVertCount;
    to.detailTriCount = from.detailTriCount;
    to.bvNodeCount = from.bvNodeCount;
    to.offMeshConCount = from.offMeshConCount;
    to.offMeshBase = from.offMeshBase;
    to.walkableHeight = from.walkableHeight;
    to.walkableRadius = from.walkableRadius;
    to.walkableClimb = from.walkableClimb;
    to.bvQuantFactor = from.bvQuantFactor;
    std::ranges::copy(from.bmin, to.bmin);
    std::ranges::copy(from.bmax, to.bmax);
}

struct StoredPolyDetail {
    std::uint16_t vertBase = 0, vertCount = 0, triBase = 0, triCount = 0;
};

/// Version 4 leaves out the last field.
constexpr std::size_t StoredConnectionSize(std::int32_t version) {
    return sizeof(dtOffMeshConnection) - (version == kBareMesh ? sizeof(dtOffMeshConnection::userId) : 0);
}

/// The stored mesh in the format of the present library. Else empty, and `problem` says what is wrong with it.
std::vector<std::byte> ConvertMesh(std::span<const std::byte> stored, std::int32_t version, std::string& problem);
