// Files of wall links: the nodes of a graph with their groups, routes and jumps.
#pragma once

#include "nav/link_graph.h"

struct NavLinkFile {
    static constexpr std::uint32_t kOneSlot = 100, kManySlots = 101;  ///< formats
    static constexpr std::uint32_t kNoConnection = 0xFFFFFFFF;

    std::uint32_t format = kOneSlot;
    std::uint32_t slotMask = 0;
    std::vector<NavLinkNode> nodes;
    std::vector<std::uint32_t> nodeSlots;  ///< 0 for a node of all slots
    std::vector<NavLinkGroup> groups;
    std::vector<NavLinkRoute> routes;
    std::vector<NavLinkInfo> infos;

    /// Says what is wrong, or nothing.
    std::string Read(std::span<const std::byte> bytes);
    /// Leaves what belongs to that slot, with new numbers. What names a node of another slot goes with it.
    void KeepSlot(std::uint32_t slot);
};
