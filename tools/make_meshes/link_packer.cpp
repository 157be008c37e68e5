// Wall links: six nodes for each wall, in a row from foot to foot.
#include "nav/link_file.h"
#include "shell/math.h"
#include "tools/make_meshes/mesh_maker.h"

#include <array>

namespace {

constexpr int kNodes = 6;  // of one wall
constexpr float kNodeRadius = 100;
constexpr LTVector kUp{0, 1, 0};

// Collects the file as raw bytes without padding between values. The order of the calls and the
// type of each argument are the format, which is why even zeros are written with an explicit type.
class LinkWriter {
public:
    template <class T>
    void Write(const T& value) {
        const auto bytes = std::as_bytes(std::span(&value, 1));
        m_Bytes.insert(m_Bytes.end(), bytes.begin(), bytes.end());
    }
    void WriteCount(std::size_t count) { Write(static_cast<std::int32_t>(count)); }
    // Leaves the writer empty, so it comes last.
    std::vector<std::byte> Take() { return std::move(m_Bytes); }

private:
    std::vector<std::byte> m_Bytes;
};

// Up one side, across the top and down the other: places 0 and 5 are the feet, and the functions
// below rely on this order.
std::array<LTVector, kNodes> NodesOf(const Climb& climb) {
    return {climb.feet[0], climb.bottoms[0], climb.tops[0], climb.tops[1], climb.bottoms[1], climb.feet[1]};
}

/// Of the surface between a node and the next one.
LTVector NormalBehind(const Climb& climb, int node) {
    const LTVector across = Normalized(climb.feet[1] - climb.feet[0]);
    // From node 1 to 2 the way goes up the first side, which faces the first foot. From 3 to 4 it
    // goes down the side that faces the other one; the ground and the top face up.
    if (node == 1) return -across;
    return node == 3 ? across : kUp;
}

}  // namespace

std::vector<std::byte> PackLinks(std::span<const Climb> climbs, const NavMesh& mesh) {
    const std::size_t nodes = climbs.size() * kNodes;
    // Connections are numbered by adding the wall to this base, so the mesh must have been built
    // from the same climbs in the same order.
    const auto firstConnection = static_cast<std::uint32_t>(mesh.Mesh().getTile(0)->header->offMeshBase);
    LinkWriter file;
    file.Write(NavLinkFile::kOneSlot);
    file.Write(std::uint32_t{0});
    file.Write(std::uint32_t{0});
    file.Write(static_cast<std::uint16_t>(nodes));
    // One entry for each foot, written by the first loop below.
    file.Write(static_cast<std::uint16_t>(climbs.size() * 2));
    const auto tagOf = [](std::size_t wall) { return static_cast<std::uint8_t>(wall); };

    // Whoever is on a wall leaves it at the foot that is nearer to where he goes.
    for (std::size_t wall = 0; wall < climbs.size(); ++wall) {
        for (int side = 0; side < 2; ++side) {
            for (int i = 0; i < 3; ++i) file.Write(climbs[wall].feet[side]);
            file.Write(tagOf(wall));
            file.WriteCount(1);
            // The node at that foot: for wall 1 it is 6 on the first side and 11 on the other.
            file.Write(static_cast<std::uint32_t>(wall * kNodes + (side == 0 ? 0 : kNodes - 1)));
        }
    }
    for (std::size_t i = 0; i < nodes; ++i) {
        const std::size_t wall = i / kNodes, place = i % kNodes;
        const bool isFoot = place == 0 || place == kNodes - 1;
        file.Write(NodesOf(climbs[wall])[place]);
        file.Write(kNodeRadius);
        file.Write(static_cast<std::uint32_t>(i));
        file.Write(std::uint32_t{0});
        file.WriteCount(1);
        file.Write(tagOf(wall));
        file.Write(std::uint16_t{0});
        // The nodes between the feet belong to no connection of the mesh.
        file.Write(isFoot ? firstConnection + static_cast<std::uint32_t>(wall) : NavLinkFile::kNoConnection);
        file.Write(std::int32_t{-1});
        // Has to match the neighbours written next. A foot has one, so node 5 isn't joined to node
        // 6 of the next wall.
        file.WriteCount(isFoot ? 1 : 2);
        if (place != 0) file.Write(static_cast<std::uint32_t>(i - 1));
        if (place != kNodes - 1) file.Write(static_cast<std::uint32_t>(i + 1));
    }
    // A square table with an entry for each pair of nodes: two walls have 12 nodes and so 144
    // entries.
    for (std::size_t i = 0; i < nodes * nodes; ++i) file.Write(std::uint32_t{0});

    // Six nodes in a row have five links between them, so two walls give 10. The loops below must
    // write exactly as many.
    file.WriteCount(climbs.size() * (kNodes - 1));
    for (std::size_t wall = 0; wall < climbs.size(); ++wall) {
        const auto points = NodesOf(climbs[wall]);
        for (std::size_t place = 0; place + 1 < kNodes; ++place) {
            const auto node = static_cast<std::uint32_t>(wall * kNodes + place);
            file.Write(node);
            file.Write(node + 1);
            file.WriteCount(2);
            for (const LTVector& point : {points[place], points[place + 1]}) {
                file.Write(point);
                // Both ends of a link get the same normal, so a node between two surfaces appears
                // with a different one in each link.
                file.Write(NormalBehind(climbs[wall], static_cast<int>(place)));
            }
        }
    }
    file.WriteCount(0);
    return file.Take();
}
