/*
 * Turns a mesh stored in an older layout into the bytes that the present Detour library takes.
 * ConvertMesh looks at the header, then Mesh reads the file into lists, checks them and packs them
 * anew. The order matters: the checks index the lists by the counts that were read, and Pack
 * narrows numbers whose range the checks have limited. Each step ends the conversion when it
 * fails, with the reason in problem and an empty result.
 */
#include "nav/mesh_file.h"

#include "nav/reach.h"
#include "shell/byte_reader.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr float kNarrowest = 100;               // the library cuts the world into pieces of the mesh's width
constexpr std::int32_t kMostPolygons = 0x8000;  // neighbours are named with 15 bits
// Detour keeps two bits for each of the three edges, and its boundary flag is 1, so the product
// sets the flag on all three.
constexpr unsigned char kAllEdgesOutside = DT_DETAIL_EDGE_BOUNDARY * 0b010101;

// A NaN fails too, as no comparison with it holds.
bool IsUsable(float value) { return std::abs(value) <= kFarthest; }

struct Mesh {
    StoredMeshHeader header;
    std::vector<std::array<float, 3>> verts, detailVerts;
    std::vector<dtPoly> polys;
    std::vector<StoredPolyDetail> details;
    std::vector<std::array<unsigned char, 4>> triangles;
    std::vector<dtBVNode> tree;
    std::vector<dtOffMeshConnection> connections;

    bool Read(ByteReader file, std::int32_t version);
    bool IsSound() const;
    std::vector<std::byte> Pack();

private:
    bool IsSoundHeader() const;
    bool IsSound(std::size_t polygon) const;
    bool IsSound(const dtOffMeshConnection& connection) const;
    bool IsSoundTree() const;
};

bool Mesh::Read(ByteReader file, std::int32_t version) {
    // The lists stand in the order of the file. The stored links are passed over, since Pack makes
    // room for new ones; their count is checked before it is cast and multiplied.
    if (!file.Read(header) || !file.ReadList(verts, header.vertCount) || !file.ReadList(polys, header.polyCount) ||
        !file.Fits(header.maxLinkCount, sizeof(dtLink)) ||
        !file.Skip(static_cast<std::size_t>(header.maxLinkCount) * sizeof(dtLink)) ||
        !file.ReadList(details, header.detailMeshCount) || !file.ReadList(detailVerts, header.detailVertCount) ||
        !file.ReadList(triangles, header.detailTriCount) || !file.ReadList(tree, header.bvNodeCount))
        return false;
    const std::size_t size = StoredConnectionSize(version);
    if (!file.Fits(header.offMeshConCount, size)) return false;
    connections.resize(static_cast<std::size_t>(header.offMeshConCount));
    for (dtOffMeshConnection& connection : connections) {
        // A stored connection may be shorter than the present one, and what it lacks at the end
        // stays 0. Its size must not exceed the present one, or the loop would write past the
        // array.
        std::array<std::byte, sizeof(dtOffMeshConnection)> bytes{};
        // The results needn't be looked at, as Fits has already asked for the bytes of all
        // connections.
        for (std::size_t i = 0; i < size; ++i) file.Read(bytes[i]);
        std::memcpy(&connection, bytes.data(), sizeof connection);
    }
    return true;
}

bool Mesh::IsSoundHeader() const {
    const float factors[] = {header.walkableHeight, header.walkableRadius, header.walkableClimb, header.bvQuantFactor};
    for (std::size_t i = 0; i < 3; ++i)
        if (!IsUsable(header.bmin[i]) || !IsUsable(header.bmax[i])) return false;
    // Width is asked for along x and z only, so a flat mesh passes. Connections come after the
    // ground polygons: with 10 polygons and 2 connections the base must be 8, and there must be at
    // least 8 details, one for each ground polygon.
    return header.bmax[0] - header.bmin[0] >= kNarrowest && header.bmax[2] - header.bmin[2] >= kNarrowest &&
           std::ranges::all_of(factors, [](float factor) { return factor >= 0 && IsUsable(factor); }) &&
           header.polyCount > 0 && header.polyCount < kMostPolygons && header.offMeshBase >= 0 &&
           header.offMeshBase == header.polyCount - header.offMeshConCount &&
           header.detailMeshCount >= header.offMeshBase;
}

/// Its corners, neighbours and triangles are there.
bool Mesh::IsSound(std::size_t polygon) const {
    const dtPoly& poly = polys[polygon];
    const auto groundPolygons = static_cast<std::size_t>(header.offMeshBase);
    const bool isConnection = polygon >= groundPolygons;
    if (poly.getType() != (isConnection ? DT_POLYTYPE_OFFMESH_CONNECTION : DT_POLYTYPE_GROUND)) return false;
    // Limits the corners before the loop, because a polygon has room for DT_VERTS_PER_POLYGON
    // corners and neighbours.
    if (isConnection ? poly.vertCount != 2 : poly.vertCount < 3 || poly.vertCount > DT_VERTS_PER_POLYGON) return false;
    for (std::size_t i = 0; i < poly.vertCount; ++i) {
        const unsigned short neighbour = poly.neis[i];
        // A neighbour is stored as its number plus 1, with 0 for none. So with 8 ground polygons
        // the value 8 is still right and names polygon 7. With DT_EXT_LINK set it names a side of
        // the tile and not a polygon.
        if (poly.verts[i] >= verts.size() || (!(neighbour & DT_EXT_LINK) && neighbour > groundPolygons)) return false;
    }
    // Connections have no triangles, and the list of details may end before their numbers.
    if (isConnection) return true;

    const StoredPolyDetail& detail = details[polygon];
    constexpr int kMost = 255;  // the present format has a byte for each count
    if (detail.vertCount > kMost || detail.triCount == 0 || detail.triCount > kMost ||
        detail.vertBase + detail.vertCount > header.detailVertCount ||
        detail.triBase + detail.triCount > header.detailTriCount)
        return false;
    return std::all_of(triangles.begin() + detail.triBase, triangles.begin() + detail.triBase + detail.triCount,
                       [&](const auto& triangle) {
                           // The fourth byte holds the flags of the edges and isn't a corner.
                           return std::all_of(triangle.begin(), triangle.begin() + 3, [&](unsigned char corner) {
                               // Numbers below the polygon's own count name its corners, those
                               // after them its detail vertices. With 4 corners and 2 detail
                               // vertices, 0 to 5 are right.
                               return corner < poly.vertCount + detail.vertCount;
                           });
                       });
}

bool Mesh::IsSound(const dtOffMeshConnection& connection) const {
    // A connection must name a polygon from the range behind the ground polygons.
    return std::ranges::all_of(connection.pos, IsUsable) && connection.rad >= 0 && IsUsable(connection.rad) &&
           connection.poly >= header.offMeshBase && connection.poly < header.polyCount;
}

/// A node names its polygon, or, below 0, how many nodes are skipped when it isn't met.
bool Mesh::IsSoundTree() const {
    for (std::size_t i = 0; i < tree.size(); ++i) {
        // Widened so that even the lowest number can be negated.
        const std::int64_t value = tree[i].i;
        // A skip may lead at most to the end of the tree: in one of 10 nodes, node 7 may hold -3
        // but not -4. Without this a search would run past the list. Leaves must name ground
        // polygons.
        if (value >= 0 ? value >= header.offMeshBase : -value > static_cast<std::int64_t>(tree.size() - i))
            return false;
    }
    return true;
}

bool Mesh::IsSound() const {
    const auto isUsable = [](const std::array<float, 3>& point) { return std::ranges::all_of(point, IsUsable); };
    // The header goes first, as the checks of polygons, tree and connections rely on its counts.
    if (!IsSoundHeader() || !std::ranges::all_of(verts, isUsable) || !std::ranges::all_of(detailVerts, isUsable))
        return false;
    for (std::size_t i = 0; i < polys.size(); ++i)
        if (!IsSound(i)) return false;
    return IsSoundTree() && std::ranges::all_of(connections, [&](const auto& each) { return IsSound(each); });
}

template <class T>
void Append(std::vector<std::byte>& bytes, std::span<T> items) {
    const auto added = std::as_bytes(items);
    bytes.insert(bytes.end(), added.begin(), added.end());
}

std::vector<std::byte> Mesh::Pack() {
    constexpr int kLinksPerConnection = 4;  // to the ground at both ends, and back
    // Counted anew instead of taken from the file. Two triangles and one connection with its 2
    // corners give 4 + 1 + 3 + 3 + 2 = 13.
    int links = kLinksPerConnection * header.offMeshConCount + 1;
    for (const dtPoly& poly : polys) links += poly.vertCount;

    dtMeshHeader present{.magic = DT_NAVMESH_MAGIC, .version = DT_NAVMESH_VERSION};
    CopyMeshHeader(header, present);
    // Set after CopyMeshHeader, so that the new count stands whatever was copied.
    present.maxLinkCount = links;

    std::vector<dtPolyDetail> presentDetails;
    for (const StoredPolyDetail& detail : details) {
        // For the ground polygons IsSound has limited both counts to 255, so the casts lose
        // nothing.
        presentDetails.push_back({.vertBase = detail.vertBase,
                                  .triBase = detail.triBase,
                                  .vertCount = static_cast<unsigned char>(detail.vertCount),
                                  .triCount = static_cast<unsigned char>(detail.triCount)});
    }
    // Old files don't say which edges of a triangle lie on the outline of its polygon, and the library relies on some.
    for (auto& triangle : triangles)
        if (!(triangle[3] & kAllEdgesOutside)) triangle[3] = kAllEdgesOutside;

    // Detour finds the parts by their order and the counts in the header, so neither may change
    // without the other.
    std::vector<std::byte> bytes;
    Append(bytes, std::span(&present, 1));
    Append(bytes, std::span(verts));
    Append(bytes, std::span(polys));
    // Leaves zeroed room for the links, which the library fills in when it adds the tile.
    bytes.resize(bytes.size() + static_cast<std::size_t>(links) * sizeof(dtLink));
    Append(bytes, std::span(presentDetails));
    Append(bytes, std::span(detailVerts));
    Append(bytes, std::span(triangles));
    Append(bytes, std::span(tree));
    Append(bytes, std::span(connections));
    return bytes;
}

}  // namespace

std::vector<std::byte> ConvertMesh(std::span<const std::byte> stored, std::int32_t version, std::string& problem) {
    // Read on its own, so that magic and version are judged before anything whose layout depends
    // on them. The mesh then starts again from the first byte with a new reader.
    StoredMeshHeader header;
    Mesh mesh;
    if (!ByteReader(stored).Read(header))
        problem = "is cut";
    else if (header.magic != kStoredMagic)
        problem = "holds no mesh";
    else if (header.version != version)
        problem = "has version " + std::to_string(header.version) + " instead of " + std::to_string(version);
    else if (!mesh.Read(ByteReader(stored), version))
        problem = "is cut, or its counts are wrong";
    else if (!mesh.IsSound())
        problem = "is damaged";
    else
        return mesh.Pack();
    return {};
}
