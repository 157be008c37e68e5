/*
 * Turns the boxes and triangles of a level into navigation meshes and the bytes of their files.
 * The constructor moves the geometry into the mesh's space, MakeMesh takes it through Recast and
 * Detour to one tile, and StoreMesh rewrites that tile in the stored layout. MakeNavigationFiles
 * does this twice: the first mesh shows where ground lies beside walls, and the second gets
 * connections over them. Both are opened again from their stored bytes before polygons are looked
 * up in them.
 */
#include "tools/make_meshes/mesh_maker.h"

#include "host/vectors.h"
#include "nav/mesh_file.h"
#include "shell/math.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

// Centimetres and degrees.
constexpr float kCellSize = 30, kCellHeight = 20;
constexpr float kAgentHeight = 200, kAgentRadius = 60, kAgentClimb = 90, kAgentSlope = 45;
constexpr float kLongestEdge = 1200, kEdgeError = 1.3f;
constexpr float kDetailDistance = 6 * kCellSize, kDetailError = kCellHeight;
// Islands below 64 cells are dropped, which is 64 * 30 * 30 = 57600 square centimetres; regions
// below 400 are merged into a neighbour where possible.
constexpr int kSmallestRegion = 64, kMergedRegion = 400;  // cells

// The casts round down: 200 / 20 gives 10 cells of height and 60 / 30 gives 2 of radius, but 90 /
// 20 = 4.5 gives 4, so the mesh joins steps of at most 80.
constexpr int kHeightCells = static_cast<int>(kAgentHeight / kCellHeight);
constexpr int kClimbCells = static_cast<int>(kAgentClimb / kCellHeight);
constexpr int kRadiusCells = static_cast<int>(kAgentRadius / kCellSize);

// Area 0 means unwalkable to Recast and 63 is plain walkable ground, which leaves 1 to 62 to tell
// passages from the ground.
constexpr int kPassageAreas = RC_WALKABLE_AREA - 1;  // areas from 1
constexpr unsigned char kGroundArea = 0, kConnectionArea = 5;

constexpr float kHighestClimb = 300, kShortestClimb = 1000, kThickestClimb = 100;
// Erosion takes 60 of ground beside a wall; one more cell puts the foot at 90, clear of the
// rounding to cells.
constexpr float kBeforeWall = kAgentRadius + kCellSize;

void Check(bool isDone) {
    if (!isDone) throw std::runtime_error("there is no ground to walk on, or too much of it");
}

/// One of the library's data structures, freed at the end.
template <class T, void (*release)(T*)>
struct Release {
    void operator()(T* data) const { release(data); }
};
template <class T, void (*release)(T*)>
using Owned = std::unique_ptr<T, Release<T, release>>;

// Wraps after 62 passages: indices 0 and 61 give areas 1 and 62, and index 62 gives 1 again. The
// result is never 0, which would make the ground unwalkable.
unsigned char PassageArea(std::size_t index) { return static_cast<unsigned char>(1 + index % kPassageAreas); }

// Copies the items as they lie in memory, so a type that goes through here must have the very
// layout of the file.
template <class T>
void Append(std::vector<std::byte>& bytes, std::span<T> items) {
    const auto added = std::as_bytes(items);
    bytes.insert(bytes.end(), added.begin(), added.end());
}
template <class T>
void AppendValue(std::vector<std::byte>& bytes, const T& value) {
    Append(bytes, std::span(&value, 1));
}

/// The library's present format in the one of the files.
std::vector<std::byte> StoreMesh(const unsigned char* data, std::int32_t version) {
    dtMeshHeader header;
    std::memcpy(&header, data, sizeof header);
    StoredMeshHeader stored{.version = version};
    CopyMeshHeader(header, stored);

    std::vector<std::byte> bytes;
    AppendValue(bytes, stored);
    data += sizeof header;
    // Each call moves the pointer on, so the calls must keep the order in which Detour lays out a
    // tile: vertices, polygons, links, detail meshes, their vertices and triangles, the tree, the
    // connections.
    const auto copy = [&](std::size_t size) {
        Append(bytes, std::span(data, size));
        data += size;
    };
    const auto count = [](int number) { return static_cast<std::size_t>(number); };
    copy(count(header.vertCount) * 3 * sizeof(float));
    copy(count(header.polyCount) * sizeof(dtPoly));
    copy(count(header.maxLinkCount) * sizeof(dtLink));
    for (int i = 0; i < header.detailMeshCount; ++i) {
        dtPolyDetail detail;
        std::memcpy(&detail, data, sizeof detail);
        data += sizeof detail;
        // The stored format has 16 bits for these two where Detour has 32; a base over 65535
        // throws rather than wrap round.
        constexpr unsigned kMost = 0xFFFF;
        Check(detail.vertBase <= kMost && detail.triBase <= kMost);
        AppendValue(bytes, StoredPolyDetail{static_cast<std::uint16_t>(detail.vertBase), detail.vertCount,
                                            static_cast<std::uint16_t>(detail.triBase), detail.triCount});
    }
    copy(count(header.detailVertCount) * 3 * sizeof(float));
    copy(count(header.detailTriCount) * 4);
    copy(count(header.bvNodeCount) * sizeof(dtBVNode));
    // The pointer steps over the library's whole struct, while only as many bytes are copied as
    // this version stores.
    for (int i = 0; i < header.offMeshConCount; ++i, data += sizeof(dtOffMeshConnection))
        Append(bytes, std::span(data, StoredConnectionSize(version)));
    return bytes;
}

/// Fills the cells below a box, which has no inside.
void AddBox(rcContext& context, rcHeightfield& field, const LTVector& minimum, const LTVector& maximum) {
    const auto cell = [](float value, float origin, float size) {
        return static_cast<int>(std::floor((value - origin) / size));
    };
    // The end of a box opens no new cell: from 0 to 60 with cells of 30 it fills cells 0 and 1,
    // since ceil(2) - 1 = 1.
    const auto lastCell = [](float value, float origin, float size) {
        return static_cast<int>(std::ceil((value - origin) / size)) - 1;
    };
    const int bottom = cell(minimum.y, field.bmin[1], field.ch);
    // Spans end above their last cell: a box from 0 to 90 reaches ceil(4.5) = 5. A flat box still
    // gets one cell of height.
    const int top = std::clamp(lastCell(maximum.y, field.bmin[1], field.ch) + 1, bottom + 1, RC_SPAN_MAX_HEIGHT);
    // rcCalcGridSize rounds to the nearest count, so the last part of a cell can lie outside the
    // field: a length of 100 gives 3 cells, while a box that long also asks for index 3.
    for (int z = cell(minimum.z, field.bmin[2], field.cs); z <= lastCell(maximum.z, field.bmin[2], field.cs); ++z)
        for (int x = cell(minimum.x, field.bmin[0], field.cs); x <= lastCell(maximum.x, field.bmin[0], field.cs); ++x)
            if (x >= 0 && z >= 0 && x < field.width && z < field.height)
                rcAddSpan(&context, field, x, z, static_cast<unsigned short>(bottom), static_cast<unsigned short>(top),
                          RC_WALKABLE_AREA, kClimbCells);
}

/// Both sides of a triangle carry.
void AddTriangle(rcContext& context, rcHeightfield& field, std::array<LTVector, 3> corners) {
    const LTVector normal = Normalized(CrossProduct(corners[1] - corners[0], corners[2] - corners[0]));
    constexpr float kDegree = 3.14159265f / 180;
    // The sign of the normal is dropped, since it depends on the order of the corners. At 30
    // degrees its y is 0.87, over cos(45) = 0.71; at 60 it is 0.5. Steep triangles are still
    // drawn, as obstacles.
    const bool isFlat = std::abs(normal.y) > std::cos(kAgentSlope * kDegree);
    rcRasterizeTriangle(&context, &corners[0].x, &corners[1].x, &corners[2].x, isFlat ? RC_WALKABLE_AREA : RC_NULL_AREA,
                        field, kClimbCells);
}

}  // namespace

MeshMaker::MeshMaker(const host::Level& level) {
    LTVector origin;  // the server puts the mesh where the null object stands
    for (const host::LevelObject& object : level.objects)
        if (object.className == "CNullObject") origin = object.info.position;
    const auto toMesh = [&](const LTVector& point) {
        const LTVector way = point - origin;
        return LTVector{way.x, way.y, -way.z};
    };
    for (const host::LevelBox& box : level.boxes) {
        const LTVector a = toMesh(box.minimum), b = toMesh(box.maximum);
        // Mirroring swaps the ends in z: with the origin at 0, 100 to 300 becomes -100 to -300, so
        // the corners are sorted again.
        m_Boxes.push_back({vectors::Lowest(a, b), vectors::Highest(a, b)});
    }
    for (const host::LevelTriangle& triangle : level.triangles)
        m_Triangles.push_back({toMesh(triangle.corners[0]), toMesh(triangle.corners[1]), toMesh(triangle.corners[2])});
    for (const host::LevelObject& object : level.objects) {
        // The margin of 45 to each side makes even a thin door cover cells: one without any depth
        // still gets a box 90 deep, three cells.
        constexpr LTVector kAround{kCellSize * 1.5f, kAgentClimb, kCellSize * 1.5f};
        Passage passage;
        if (!object.info.Find("IndexForAINavigator")) continue;
        object.info.Read("IndexForAINavigator", passage.group);
        if (passage.group < 0) continue;
        const LTVector middle = toMesh(object.info.position), halfExtents = object.dims + kAround;
        passage.minimum = middle - halfExtents;
        passage.maximum = middle + halfExtents;
        m_Passages.push_back(passage);
    }

    Check(!m_Boxes.empty() || !m_Triangles.empty());
    // Starts at a real point of the level, since a box at zero would stretch the grid to the
    // origin.
    m_Bounds = m_Boxes.empty() ? Box{m_Triangles[0][0], m_Triangles[0][0]} : m_Boxes[0];
    const auto include = [&](const LTVector& point) {
        m_Bounds = {vectors::Lowest(m_Bounds.minimum, point), vectors::Highest(m_Bounds.maximum, point)};
    };
    for (const Box& box : m_Boxes) {
        include(box.minimum);
        include(box.maximum);
    }
    for (const auto& triangle : m_Triangles) std::ranges::for_each(triangle, include);
}

// Draws the geometry into cells, cuts it down to where the agent fits, and traces polygons round
// what is left. Each step reads what earlier ones made, so their order is fixed.
std::vector<std::byte> MeshMaker::MakeMesh(std::int32_t version, std::span<const Climb> climbs) const {
    rcContext context(false);
    const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    int width = 0, height = 0;
    rcCalcGridSize(&m_Bounds.minimum.x, &m_Bounds.maximum.x, kCellSize, &width, &height);
    Check(rcCreateHeightfield(&context, *field, width, height, &m_Bounds.minimum.x, &m_Bounds.maximum.x, kCellSize,
                              kCellHeight));
    for (const Box& box : m_Boxes) AddBox(context, *field, box.minimum, box.maximum);
    for (const auto& triangle : m_Triangles) AddTriangle(context, *field, triangle);
    // The ledge filter has to follow this one, which could otherwise make spans walkable again
    // that the ledge filter had ruled out.
    rcFilterLowHangingWalkableObstacles(&context, kClimbCells, *field);
    rcFilterLedgeSpans(&context, kHeightCells, kClimbCells, *field);
    rcFilterWalkableLowHeightSpans(&context, kHeightCells, *field);

    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
    Check(rcBuildCompactHeightfield(&context, kHeightCells, kClimbCells, *field, *compact) &&
          rcErodeWalkableArea(&context, kRadiusCells, *compact));
    // Passages get other areas than the ground because regions don't cross areas: polygons then
    // end at the edge of the marked box instead of running through the door. Cells that erosion
    // made unwalkable stay so.
    for (std::size_t i = 0; i < m_Passages.size(); ++i)
        rcMarkBoxArea(&context, &m_Passages[i].minimum.x, &m_Passages[i].maximum.x, PassageArea(i), *compact);

    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    const Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    const Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    // A step that fails keeps the later ones from running. The longest edge goes in as 1200 / 30 =
    // 40 cells.
    Check(rcBuildDistanceField(&context, *compact) &&
          rcBuildRegions(&context, *compact, 0, kSmallestRegion, kMergedRegion) &&
          rcBuildContours(&context, *compact, kEdgeError, static_cast<int>(kLongestEdge / kCellSize), *contours) &&
          rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *mesh) &&
          rcBuildPolyMeshDetail(&context, *mesh, *compact, kDetailDistance, kDetailError, *detail));
    // Detour's usual filter turns down polygons with no flag set, so each gets one. The passage
    // areas have done their work once the polygons are cut, and are replaced.
    std::fill_n(mesh->flags, mesh->npolys, std::uint16_t{1});
    std::fill_n(mesh->areas, mesh->npolys, kGroundArea);

    std::vector<LTVector> ends;
    // Each climb gives two feet, start and end, which Detour reads as six floats in a row.
    for (const Climb& climb : climbs) ends.insert(ends.end(), std::begin(climb.feet), std::end(climb.feet));
    const std::vector<float> radii(climbs.size(), kAgentRadius);
    const std::vector<std::uint16_t> flags(climbs.size(), 1);
    const std::vector<std::uint8_t> areas(climbs.size(), kConnectionArea), ways(climbs.size(), DT_OFFMESH_CON_BIDIR);
    const std::vector<unsigned> ids(climbs.size());
    dtNavMeshCreateParams params{.verts = mesh->verts,
                                 .vertCount = mesh->nverts,
                                 .polys = mesh->polys,
                                 .polyFlags = mesh->flags,
                                 .polyAreas = mesh->areas,
                                 .polyCount = mesh->npolys,
                                 .nvp = mesh->nvp,
                                 .detailMeshes = detail->meshes,
                                 .detailVerts = detail->verts,
                                 .detailVertsCount = detail->nverts,
                                 .detailTris = detail->tris,
                                 .detailTriCount = detail->ntris,
                                 .offMeshConVerts = ends.empty() ? nullptr : &ends[0].x,
                                 .offMeshConRad = radii.data(),
                                 .offMeshConFlags = flags.data(),
                                 .offMeshConAreas = areas.data(),
                                 .offMeshConDir = ways.data(),
                                 .offMeshConUserID = ids.data(),
                                 .offMeshConCount = static_cast<int>(climbs.size()),
                                 .walkableHeight = kAgentHeight,
                                 .walkableRadius = kAgentRadius,
                                 .walkableClimb = kAgentClimb,
                                 .cs = kCellSize,
                                 .ch = kCellHeight,
                                 .buildBvTree = true};
    std::ranges::copy(mesh->bmin, params.bmin);
    std::ranges::copy(mesh->bmax, params.bmax);
    unsigned char* data = nullptr;
    int size = 0;
    // Also fails when there is no polygon at all, or with 65535 vertices and more.
    Check(dtCreateNavMeshData(&params, &data, &size));
    const std::unique_ptr<unsigned char, decltype(&dtFree)> owned(data, &dtFree);
    return StoreMesh(data, version);
}

// Takes the polygons whose middle lies in a passage, which is enough because MakeMesh cut them at
// the edges of the marked boxes. A polygon in two overlapping passages goes into both groups.
void MeshMaker::FindGroups(const NavMesh& mesh, PolygonGroupTable& groups) const {
    const dtMeshTile& tile = *mesh.Mesh().getTile(0);
    for (int i = 0; i < tile.header->offMeshBase; ++i) {
        const dtPoly& poly = tile.polys[i];
        LTVector middle;
        for (unsigned corner = 0; corner < poly.vertCount; ++corner) {
            const float* const point = &tile.verts[poly.verts[corner] * 3];
            middle += LTVector{point[0], point[1], point[2]} / poly.vertCount;
        }
        for (const Passage& passage : m_Passages)
            if (IsPointInBox(middle, passage.minimum, passage.maximum))
                groups.AddPolygonToGroup(passage.group, mesh.Mesh().getPolyRefBase(&tile) | static_cast<dtPolyRef>(i));
    }
}

std::vector<Climb> MeshMaker::FindClimbs(const NavMesh& mesh) const {
    std::vector<Climb> climbs;
    for (const Box& box : m_Boxes) {
        const LTVector size = box.maximum - box.minimum;
        const float length = std::max(size.x, size.z), thickness = std::min(size.x, size.z);
        // A box 1200 long, 200 high and 40 thick passes; a crate of 200 each way is too short.
        // Each wall gives at most one way, over its middle.
        if (size.y <= kAgentClimb || size.y > kHighestClimb || length < kShortestClimb || thickness > kThickestClimb)
            continue;
        const LTVector across = size.x > size.z ? LTVector{0, 0, 1} : LTVector{1, 0, 0};
        const LTVector middle = (box.minimum + box.maximum) * 0.5f;
        Climb climb;
        for (int side = 0; side < 2; ++side) {
            // With a wall 40 thick around z = 0 the sides are at -20 and 20 and the feet at -110
            // and 110.
            const LTVector wall = middle + across * (side == 0 ? -thickness / 2 : thickness / 2);
            climb.bottoms[side] = {wall.x, box.minimum.y, wall.z};
            climb.tops[side] = {wall.x, box.maximum.y, wall.z};
            climb.feet[side] = climb.bottoms[side] + across * (side == 0 ? -kBeforeWall : kBeforeWall);
        }
        const auto isGround = [&](const LTVector& foot) {
            constexpr LTVector kStep{0, kAgentClimb, 0};
            return mesh.HasGroundAt(foot, kStep, kStep);
        };
        if (std::ranges::all_of(climb.feet, isGround)) climbs.push_back(climb);
    }
    return climbs;
}

// ---- Files

namespace {

/// The mesh as a server will load it.
std::unique_ptr<NavMesh> Open(const std::vector<std::byte>& stored, std::int32_t version) {
    std::string problem;
    std::vector<std::byte> data = ConvertMesh(stored, version, problem);
    std::unique_ptr<NavMesh> mesh = data.empty() ? nullptr : NavMesh::Create(std::move(data), problem);
    if (!mesh) throw std::runtime_error("the mesh " + problem);
    return mesh;
}

}  // namespace

// The order is bound: climbs need an opened mesh of the ground, the second mesh needs the climbs,
// and the links need both the climbs and the second mesh.
NavigationFiles MakeNavigationFiles(const host::Level& level) {
    const MeshMaker maker(level);
    const std::vector<std::byte> ground = maker.MakeMesh(kBareMesh);
    const std::unique_ptr<NavMesh> groundMesh = Open(ground, kBareMesh);
    const std::vector<Climb> climbs = maker.FindClimbs(*groundMesh);
    const std::vector<std::byte> walls = maker.MakeMesh(kContainerMesh, climbs);
    const std::unique_ptr<NavMesh> wallMesh = Open(walls, kContainerMesh);
    NavigationFiles files{.ground = PackBareMesh(ground),
                          .walls = PackContainerMesh(walls, 1u << kWallSlot),
                          .links = PackLinks(climbs, *wallMesh)};
    // The connections can lift the count of polygons over a power of two: then the same ones have other references,
    // which mean nothing in the mesh of the ground.
    maker.FindGroups(*groundMesh, files.groups);
    maker.FindGroups(*wallMesh, files.groups);
    return files;
}

std::vector<std::byte> PackBareMesh(std::span<const std::byte> mesh) {
    std::vector<std::byte> bytes;
    AppendValue(bytes, static_cast<std::uint32_t>(mesh.size()));
    Append(bytes, mesh);
    return bytes;
}

// Twelve bytes come before the mesh: version, slots and size. The mask has a bit for each slot, so
// kWallSlot 4 gives 1 << 4 = 16.
std::vector<std::byte> PackContainerMesh(std::span<const std::byte> mesh, std::uint32_t slotMask) {
    std::vector<std::byte> bytes;
    AppendValue(bytes, static_cast<std::uint32_t>(kContainerMesh));
    AppendValue(bytes, slotMask);
    const std::vector<std::byte> bare = PackBareMesh(mesh);
    Append(bytes, std::span(bare));
    return bytes;
}
