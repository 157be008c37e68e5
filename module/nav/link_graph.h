// Ways that monsters take off a mesh: along walls, and in jumps. Nodes lie on walls and ledges. Connections of the mesh
// lead into the graph: the two nodes at the ends of one carry its key, the index of its polygon.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

struct NavLinkNode {
    LTVector position;
    float radius = 0;  ///< whoever is that near stands at this node
    std::uint32_t connectionKey = 0xFFFFFFFF;
    std::vector<std::uint8_t> tags;  ///< of the groups by which the way goes on
    std::vector<int> neighbours;
};

struct NavLinkGroup {
    LTVector point;
    std::uint8_t tag = 0;
    std::vector<int> members;
};

/// A point of a way with the normal of its wall. The key is its node, -1 between nodes.
struct NavLinkPoint {
    LTVector position, normal;
    int key = -1;
};

/// What lies between two nodes, for both directions.
struct NavLinkRoute {
    struct Point {
        LTVector position, normal;
    };
    int from = 0, to = 0;
    std::vector<Point> points;
};

/// A jump from node a to node b: speed, gravity, angle, time and rate.
struct NavLinkInfo {
    std::array<float, 5> values{};
    int a = 0, b = 0;
};

class NavLinkGraph {
public:
    /// Takes the place of what was loaded. Of a file for several slots, only what belongs to this one. Else the graph
    /// stays empty, and the answer says what is wrong with the file.
    std::string Load(std::span<const std::byte> file, unsigned slot);
    void Clear();

    // Each answers false when there is no such way.

    bool BuildNodePath(int from, int to, std::vector<NavLinkPoint>& path) const;
    /// To any member of the node's group that is nearest to the point.
    bool PathToRandomGroupMember(int from, const LTVector& point, std::vector<NavLinkPoint>& path) const;
    bool PathFromRandomGroupMember(const LTVector& point, int to, std::vector<NavLinkPoint>& path) const;

    /// The nodes at the ends of a connection; the entry is the one that the point belongs to.
    bool FindEntryExitNodes(std::uint32_t connectionKey, const LTVector& point, int& entry, int& exit) const;
    const NavLinkNode* GetNodeByIndex(int index) const;   ///< null for none
    const NavLinkInfo* FindLinkInfo(int a, int b) const;  ///< null for none

private:
    struct Cell {
        int next = -1, route = -1;
    };
    class TableBuilder;

    Cell& At(int from, int to) {
        return m_Table[static_cast<std::size_t>(from) * m_Nodes.size() + static_cast<std::size_t>(to)];
    }
    const Cell& At(int from, int to) const { return const_cast<NavLinkGraph*>(this)->At(from, to); }
    const NavLinkRoute* RouteBetween(int from, int to) const;
    const NavLinkNode& Node(int index) const { return m_Nodes[static_cast<std::size_t>(index)]; }
    int PickGroupMember(int node, const LTVector& point) const;

    std::vector<NavLinkNode> m_Nodes;
    std::vector<int> m_KeyedNodes;
    std::vector<NavLinkGroup> m_Groups;
    std::vector<NavLinkRoute> m_Routes;
    std::vector<NavLinkInfo> m_Infos;
    std::vector<Cell> m_Table;  ///< for each node the next one on the way to each other
};
