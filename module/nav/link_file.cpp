/*
 * Reads a stored graph of wall links into lists and can then reduce them to one slot. The reader
 * goes through the bytes once, in the order of the file: header, groups, nodes, distances, routes,
 * infos. It checks the node numbers that it stores against the count in the header, so that
 * whoever uses the lists can index the nodes without asking again. KeepSlot relies on this and on
 * the slots that a successful Read has noted.
 */
#include "nav/link_file.h"

#include "nav/reach.h"
#include "shell/byte_reader.h"
#include "shell/math.h"

#include <algorithm>

namespace {

class LinkFileReader {
public:
    LinkFileReader(std::span<const std::byte> bytes, NavLinkFile& file) : m_Bytes(bytes), m_File(file) {}

    std::string Read() {
        std::uint32_t reserved = 0;
        std::uint16_t nodes = 0, groups = 0;
        if (!m_Bytes.Read(m_File.format) || !m_Bytes.Read(reserved) || !m_Bytes.Read(m_File.slotMask) ||
            !m_Bytes.Read(nodes) || !m_Bytes.Read(groups))
            return "is cut";
        if (m_File.format != NavLinkFile::kOneSlot && m_File.format != NavLinkFile::kManySlots)
            return "has format " + std::to_string(m_File.format) + " instead of 100 or 101";
        // Needed before the first record is read: the groups come ahead of the nodes and already
        // name them.
        m_nNodes = nodes;
        // One number for each pair of nodes, so 3 nodes have 9 of them in 36 bytes. They are
        // passed over, not kept.
        const std::size_t distances = std::size_t{nodes} * nodes * sizeof(std::uint32_t);
        const bool isRead = ReadRecords(m_File.groups, groups, &LinkFileReader::ReadGroup) &&
                            ReadRecords(m_File.nodes, nodes, &LinkFileReader::ReadNode) && m_Bytes.Skip(distances) &&
                            ReadCounted(m_File.routes, &LinkFileReader::ReadRoute) &&
                            ReadCounted(m_File.infos, &LinkFileReader::ReadInfo);
        return isRead ? "" : "is cut, or its counts or numbers are wrong";
    }

private:
    template <class Record>
    bool ReadRecords(std::vector<Record>& records, std::size_t count, bool (LinkFileReader::*read)(Record&)) {
        // Asks for one byte a record, the least that one can take; a record that needs more fails
        // in its own read.
        if (!m_Bytes.Fits(count, 1)) return false;
        // The record joins the list before it is read, and ReadNode takes its own number from
        // that.
        for (std::size_t i = 0; i < count; ++i)
            if (!(this->*read)(records.emplace_back())) return false;
        return true;
    }
    template <class Record>
    bool ReadCounted(std::vector<Record>& records, bool (LinkFileReader::*read)(Record&)) {
        std::int32_t count = 0;
        // The count must be tested before the cast, which would turn -1 into a huge number.
        return m_Bytes.Read(count) && count >= 0 && ReadRecords(records, static_cast<std::size_t>(count), read);
    }
    template <class Number>
    bool ReadList(std::vector<Number>& list) {
        std::int32_t count = 0;
        return m_Bytes.Read(count) && m_Bytes.ReadList(list, count);
    }

    bool IsNode(int index) const { return index >= 0 && index < m_nNodes; }
    bool ReadNodeIndex(int& index) { return m_Bytes.Read(index) && IsNode(index); }
    bool ReadNodeList(std::vector<int>& nodes) {
        return ReadList(nodes) && std::ranges::all_of(nodes, [&](int index) { return IsNode(index); });
    }
    bool ReadPoint(LTVector& point) { return m_Bytes.Read(point) && IsInReach(point); }

    bool ReadGroup(NavLinkGroup& group) {
        return m_Bytes.Skip(2 * sizeof(LTVector)) && ReadPoint(group.point) && m_Bytes.Read(group.tag) &&
               ReadNodeList(group.members);
    }
    bool ReadNode(NavLinkNode& node) {
        constexpr std::size_t kNumberAndValue = 8, kTwoFlags = 2;
        // The node being read is already the last of the list.
        const int index = static_cast<int>(m_File.nodes.size()) - 1;
        std::uint32_t slot = 0;
        std::int32_t partner = -1;
        // In a file of format 100 the slot isn't stored and stays 0, which stands for all slots.
        // The partner is checked against the node count but not kept; below 0 it passes.
        if (!ReadPoint(node.position) || !m_Bytes.Read(node.radius) || !m_Bytes.Skip(kNumberAndValue) ||
            (m_File.format == NavLinkFile::kManySlots && !m_Bytes.Read(slot)) || !ReadList(node.tags) ||
            !m_Bytes.Skip(kTwoFlags) || !m_Bytes.Read(node.connectionKey) || !m_Bytes.Read(partner) ||
            partner >= m_nNodes || !ReadNodeList(node.neighbours))
            return false;
        // Keeps nodeSlots in step with nodes, one entry for each.
        m_File.nodeSlots.push_back(slot);
        // A node that names itself would become its own predecessor in the search that builds the
        // table, and following the predecessors would never end.
        std::erase(node.neighbours, index);
        return true;
    }
    bool ReadRoute(NavLinkRoute& route) {
        if (!ReadNodeIndex(route.from) || !ReadNodeIndex(route.to) || !ReadList(route.points)) return false;
        return std::ranges::all_of(
            route.points, [](const auto& point) { return IsInReach(point.position) && IsFinite(point.normal); });
    }
    bool ReadInfo(NavLinkInfo& info) {
        return m_Bytes.Read(info.values) && ReadNodeIndex(info.a) && ReadNodeIndex(info.b) &&
               std::ranges::all_of(info.values, [](float value) { return std::isfinite(value); });
    }

    ByteReader m_Bytes;
    NavLinkFile& m_File;
    int m_nNodes = 0;
};

}  // namespace

std::string NavLinkFile::Read(std::span<const std::byte> bytes) { return LinkFileReader(bytes, *this).Read(); }

// Works once after each Read, as it uses up nodeSlots. With the slots 0, 2, 1, 2 and slot 2 asked
// for, the new numbers are 0, 1, -1, 2. Nodes of slot 0 stay for each slot, but keep their
// connection key only if slot 0 itself is asked for.
void NavLinkFile::KeepSlot(std::uint32_t slot) {
    std::vector<int> numbers(nodes.size(), -1);  // the new ones, -1 for what goes
    std::vector<NavLinkNode> kept;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        if (nodeSlots[i] != 0 && nodeSlots[i] != slot) continue;
        numbers[i] = static_cast<int>(kept.size());
        if (nodeSlots[i] != slot) nodes[i].connectionKey = kNoConnection;  // connections belong to one mesh
        kept.push_back(std::move(nodes[i]));
    }
    // Also writes the new number into the index, so each index may pass through here just once; a
    // second time it would be translated again.
    const auto isGone = [&](int& index) { return (index = numbers[static_cast<std::size_t>(index)]) == -1; };
    for (NavLinkNode& node : kept) std::erase_if(node.neighbours, isGone);
    std::erase_if(groups, [&](NavLinkGroup& group) {
        // A group that loses even one member goes as a whole, which the changed count shows. One
        // that was empty from the start stays.
        const std::size_t count = group.members.size();
        std::erase_if(group.members, isGone);
        return group.members.size() != count;
    });
    // If the first end is gone the second isn't translated, which doesn't matter, as the record
    // goes anyway.
    std::erase_if(routes, [&](NavLinkRoute& route) { return isGone(route.from) || isGone(route.to); });
    std::erase_if(infos, [&](NavLinkInfo& info) { return isGone(info.a) || isGone(info.b); });
    nodes = std::move(kept);
    nodeSlots.clear();
}
