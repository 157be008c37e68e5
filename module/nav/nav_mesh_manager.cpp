/*
 * Keeps the meshes of up to eight slots and turns questions in world space into queries on the
 * tool of one slot. A path query converts its points with ToMesh, lets the tool work, and has
 * TakeRoute convert the route back into the public result lists. Those lists, the offset and the
 * scale are shared by the slots, so the next path query replaces the path of the last, whichever
 * slot it asks. Load a mesh first: it resets the offset, and groups and wall links need a mesh to
 * go into.
 */
#include "nav/nav_mesh_manager.h"

#include "engine/server.h"
#include "nav/link_file.h"
#include "nav/mesh_file.h"
#include "nav/query_tool.h"
#include "shell/byte_reader.h"
#include "shell/math.h"

// The tool is made even for a null mesh, so Tool() can be dereferenced; whoever needs the mesh has
// to check GetMesh().
Sample_SoloMeshSimple::Sample_SoloMeshSimple(std::unique_ptr<NavMesh> mesh, std::uint32_t loadNumber)
    : generation(loadNumber), m_pTool(std::make_unique<NavMeshTesterTool>(std::move(mesh))) {}

// Defined here because the header only declares NavMeshTesterTool, and its unique_ptr needs the
// full type to delete it.
Sample_SoloMeshSimple::~Sample_SoloMeshSimple() = default;

int Sample_SoloMeshSimple::GetPathPointCount() const {
    const bool hasPath =
        m_pTool->mode == NavMeshTesterTool::kStraightPath || m_pTool->mode == NavMeshTesterTool::kSmoothPath;
    return hasPath ? static_cast<int>(m_pTool->route.size()) : 0;
}

bool Sample_SoloMeshSimple::IsGroupUsable(int pointIndex) const {
    if (m_pTool->mode != NavMeshTesterTool::kStraightPath) return false;
    // A negative index becomes a huge one and counts as past the end, for which the answer is
    // true. The flag is compared whole, not by bit.
    const auto point = static_cast<std::size_t>(pointIndex);
    return point >= m_pTool->route.size() || m_pTool->route[point].flag != NavMeshTesterTool::kWallLink;
}

// ---- Loading

NavMeshManager::NavMeshManager() = default;
NavMeshManager::~NavMeshManager() = default;

void NavMeshManager::ReleaseAll() {
    for (auto& slot : m_Slots) slot.reset();
    resultPoints.clear();
}

void NavMeshManager::SetWorldOffset(const LTVector& offset) { m_vOffset = offset; }

bool NavMeshManager::LoadNavMesh(DataStream& file, float scale, unsigned slot) {
    // Offset and scale change even if this load fails, and they apply to the meshes in the other
    // slots too.
    m_vOffset = {};
    m_fScale = scale;
    problem.clear();
    filledSlots = 0;
    if (slot >= kSlots) return false;
    const auto bytes = ReadWhole<std::vector<std::byte>>(file);

    ByteReader reader(bytes);
    std::uint32_t version = 0, slots = 0, size = 0;
    // A second reader peeks at the first word, so that the main one still stands at the start: in
    // a bare file that word is already the size.
    if (!ByteReader(bytes).Read(version)) {
        problem = "is cut";
        return false;
    }
    // A bare file can't be mistaken for a container, since its first word is the size of a mesh
    // whose header alone takes 96 bytes, never 5.
    const bool isContainer = version == kContainerMesh;
    if (isContainer) {
        reader.Read(version);
        reader.Read(slots);
    }
    std::vector<std::byte> mesh;
    // The size is checked before the unread rest is cut to it, as a longer one would run past the
    // end. Bytes after the mesh are ignored.
    if (reader.Read(size) && size <= reader.Rest())
        mesh = ConvertMesh(std::span(bytes).last(reader.Rest()).first(size), isContainer ? kContainerMesh : kBareMesh,
                           problem);
    else
        problem = "is cut";

    // Hands over a copy each time, because the library works in the bytes and each slot needs a
    // mesh with groups of its own.
    const auto create = [&] { return mesh.empty() ? nullptr : NavMesh::Create(mesh, problem); };
    if (!isContainer) {
        filledSlots = 1u << slot;
        // Fills the slot even when the mesh is null, so queries there find a tool without a mesh.
        // A container leaves such a slot empty instead.
        m_Slots[slot] = std::make_unique<Sample_SoloMeshSimple>(create(), generation);
        return true;
    }
    // Slot 0 gets the mesh even if the mask leaves it out: 0x12 becomes 0x13, which means slots 0,
    // 1 and 4. For another slot the mask alone decides.
    if (slot == 0) slots |= 1;
    filledSlots = slots;
    for (unsigned i = 0; i < kSlots; ++i) {
        auto& place = m_Slots[i];
        // Clears out what an earlier map left, also in slots that the mask doesn't name. Meshes of
        // the present generation stay there.
        if (place && place->generation != generation) place.reset();
        if (!(slots >> i & 1)) continue;
        place.reset();
        if (std::unique_ptr<NavMesh> own = create())
            place = std::make_unique<Sample_SoloMeshSimple>(std::move(own), generation);
    }
    return true;
}

bool NavMeshManager::LoadPolygonGroups(DataStream& file, unsigned slot) {
    problem.clear();
    NavMeshTesterTool* const tool = ToolOf(slot);
    // The groups live in the mesh, so loading the mesh again drops them. An empty slot answers
    // false with no problem set.
    return tool && tool->GetMesh() && tool->GetMesh()->groups.Load(file, problem);
}

bool NavMeshManager::ApplyGroupCommand(std::span<const std::byte> wallFile, unsigned slot) {
    problem.clear();
    if (slot >= kSlots) return false;
    ByteReader reader(wallFile);
    std::uint32_t format = 0, reserved = 0, slots = 0;
    if (!reader.Read(format) || !reader.Read(reserved) || !reader.Read(slots)) {
        problem = "is cut";
        return false;
    }
    const auto load = [&](NavMeshTesterTool* tool, unsigned index) {
        // Wall links are taken only in straight path mode, so a tool that was switched for another
        // query must be set back first. This refusal leaves the problem empty.
        if (!tool || !tool->GetMesh() || tool->mode != NavMeshTesterTool::kStraightPath) return false;
        problem = tool->links.Load(wallFile, index);
        return problem.empty();
    };
    if (format != NavLinkFile::kManySlots) return load(ToolOf(slot), 0);
    // Named slots that are empty are passed over. The first failure ends the loop, and slots
    // before it keep their links.
    for (unsigned i = 0; i < kSlots; ++i)
        if ((slots >> i & 1) && m_Slots[i] && !load(ToolOf(i), i)) return false;
    return true;
}

std::string MakeRefFileName(std::string_view meshFile) {
    constexpr std::size_t kMostLetters = 255;
    const std::size_t dot = meshFile.rfind('.');
    // Changes the ending, so town.nav gives town.ref. A name without a dot gives just .ref.
    return std::string(meshFile.substr(0, dot == meshFile.npos ? 0 : std::min(dot, kMostLetters))) + ".ref";
}

// ---- Queries

Sample_SoloMeshSimple* NavMeshManager::GetSample(unsigned slot) {
    return slot < kSlots ? m_Slots[slot].get() : nullptr;
}

NavMeshTesterTool* NavMeshManager::ToolOf(unsigned slot) const {
    return slot < kSlots && m_Slots[slot] ? &m_Slots[slot]->Tool() : nullptr;
}

LTVector NavMeshManager::ToMesh(const LTVector& point) const {
    // The offset comes off before scaling, and z is mirrored last. With offset (100, 0, 0) and
    // scale 0.5, (110, 4, 6) becomes (5, 2, -3); ToWorld undoes the steps in reverse order and so
    // needs a scale other than 0.
    const LTVector way = (point - m_vOffset) * m_fScale;
    return {way.x, way.y, -way.z};
}

LTVector NavMeshManager::ToWorld(const LTVector& point) const {
    return LTVector{point.x, point.y, -point.z} / m_fScale + m_vOffset;
}

/// What names slot 0 means the level: all its meshes have the same groups, and nobody opens them in the others.
template <class Change>
void NavMeshManager::ChangeGroups(unsigned slot, Change change) {
    // Slot 3 runs for 3 alone, slot 0 for all eight. ToolOf answers null for a slot out of range,
    // so nothing happens then.
    for (unsigned i = slot; i < (slot == 0 ? kSlots : slot + 1); ++i)
        if (NavMeshTesterTool* const tool = ToolOf(i); tool && tool->GetMesh()) change(tool->GetMesh()->groups);
}

void NavMeshManager::OpenPolygonGroup(int group, unsigned slot) {
    ChangeGroups(slot, [&](PolygonGroupTable& groups) { groups.Open(group); });
}

void NavMeshManager::ClosePolygonGroup(int group, unsigned slot) {
    ChangeGroups(slot, [&](PolygonGroupTable& groups) { groups.Close(group); });
}

/// The results of the tool, in the world's space. False when there are none.
bool NavMeshManager::TakeRoute(NavMeshTesterTool& tool) {
    if (tool.mode == NavMeshTesterTool::kWallDistance) {
        // Reset first, so that a search without a hit doesn't leave the wall of an earlier one.
        hitPoint.reset();
        if (tool.wallHit) hitPoint = ToWorld(*tool.wallHit);
    }
    // These modes have no route, so true means only that there is a mesh. Whether a wall was found
    // is told by hitPoint.
    if (tool.mode != NavMeshTesterTool::kStraightPath && tool.mode != NavMeshTesterTool::kSmoothPath)
        return tool.GetMesh() != nullptr;
    // Appends, and relies on FindStraightPath having emptied the lists. The four grow together, so
    // one index fits them all.
    for (const NavMeshTesterTool::RoutePoint& point : tool.route) {
        resultPoints.push_back(ToWorld(point.position));
        pointFlags.push_back(point.flag);
        // Only mirrored, neither scaled nor shifted, so its length stays in the mesh's units.
        linkVectors.push_back({point.linkVector.x, point.linkVector.y, -point.linkVector.z});
        linkKeys.push_back(point.linkKey);
    }
    return !tool.route.empty();
}

bool NavMeshManager::FindStraightPath(const LTVector& from, const LTVector& to, unsigned slot, int currentIndex,
                                      std::span<const std::uint32_t> flags, std::span<const int> keys) {
    // Emptied before the slot is looked up, so an empty slot leaves no old path. The flags and
    // keys passed in must not be views of pointFlags and linkKeys, which are gone before the tool
    // reads them.
    resultPoints.clear();
    pointFlags.clear();
    linkVectors.clear();
    linkKeys.clear();
    NavMeshTesterTool* const tool = ToolOf(slot);
    if (!tool) return false;
    tool->Recalc(ToMesh(from), ToMesh(to), {.index = currentIndex, .flags = flags, .keys = keys});
    return TakeRoute(*tool);
}

bool NavMeshManager::FindPathPoints(const LTVector& from, const LTVector& to, unsigned slot) {
    return FindStraightPath(from, to, slot, 0, {}, {});
}

bool NavMeshManager::HasPath(const LTVector& from, const LTVector& to, unsigned slot) {
    NavMeshTesterTool* const tool = ToolOf(slot);
    return tool && tool->HasPath(ToMesh(from), ToMesh(to));
}

bool NavMeshManager::FindNearestPoly(const LTVector& point, unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    return tool && tool->IsPointOnMesh(ToMesh(point));
}

bool NavMeshManager::IsPointBlocked(const LTVector& point, unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    return tool && tool->IsPointBlocked(ToMesh(point));
}

bool NavMeshManager::GetLinkInfo(int keyA, int keyB, float& speed, float& gravity, float& angle, float& time,
                                 float& rate, unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    const NavLinkInfo* const info = tool ? tool->links.FindLinkInfo(keyA, keyB) : nullptr;
    // The five outputs stay untouched when there is no such link.
    if (!info) return false;
    speed = info->values[0];
    gravity = info->values[1];
    angle = info->values[2];
    time = info->values[3];
    rate = info->values[4];
    return true;
}

void NavMeshManager::SetToolMode(unsigned mode, unsigned slot) {
    if (NavMeshTesterTool* const tool = ToolOf(slot)) tool->mode = mode;
}

void NavMeshManager::SetWallSearchRadius(float radius, unsigned slot) {
    // Passed on as given: unlike points, the radius isn't converted by the scale here.
    if (NavMeshTesterTool* const tool = ToolOf(slot)) tool->wallSearchRadius = radius;
}

bool NavMeshManager::IsGroupFlagSet(int pointIndex, unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    const auto point = static_cast<std::size_t>(pointIndex);
    // Reads the route of this slot's tool and not pointFlags, which may hold the path of another
    // slot. A negative index fails the size check after the cast.
    return tool && point < tool->route.size() && (tool->route[point].flag & NavMeshTesterTool::kOffMesh);
}

bool NavMeshManager::GetSearchFlagA(unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    return tool && tool->GetMesh() && tool->GetMesh()->goalReached;
}

bool NavMeshManager::GetSearchFlagB(unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    // Also true when the search met a closed polygon but found a way round it to the goal.
    return tool && tool->GetMesh() && tool->GetMesh()->blockedPolyMet;
}

bool NavMeshManager::GetSearchFlagC(unsigned slot) {
    const NavMeshTesterTool* const tool = ToolOf(slot);
    // Set before the search begins. With a closed start no search runs, so flag B is false then.
    return tool && tool->GetMesh() && tool->GetMesh()->startPolyBlocked;
}
