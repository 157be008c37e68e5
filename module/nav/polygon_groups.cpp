// A file has the number of its groups, then for each one its size, its key and its polygons with 16 bits each.
#include "nav/polygon_groups.h"

#include "shell/byte_reader.h"

#include <algorithm>
#include <fstream>

bool PolygonGroupTable::Load(DataStream& file, std::string& problem) {
    // The flags are emptied before anything is read and filled again only at the end, so a refused
    // file leaves no polygon blocked.
    m_PolyBlocked.clear();
    const auto bytes = ReadWhole<std::vector<std::byte>>(file);
    ByteReader reader(bytes);

    const auto refuse = [&](std::string why) {
        problem = std::move(why);
        return false;
    };
    std::int32_t groups = 0, left = 0;
    if (!reader.Read(groups) && !bytes.empty()) return refuse("is cut");  // without groups, Save leaves an empty file
    // Collected here and moved into the member after the last group, so a file that breaks off
    // half way can't close some of its doors.
    std::vector<char> blocked;
    for (std::int32_t i = 0; i < groups; ++i) {
        std::int32_t count = 0, key = -1;
        std::vector<std::uint16_t> refs;
        if (!reader.Read(count) || !reader.Read(key)) return refuse("is cut");
        if (!IsGroup(key)) return refuse("has a group " + std::to_string(key) + "; there are 0 to 199");
        // A negative count is taken as 0: the group then lists nothing, and reading goes on with
        // the next one.
        if (!reader.ReadList(refs, std::max(count, 0))) return refuse("is cut, or its counts are wrong");
        for (const std::uint16_t ref : refs) {
            // Such a polygon is counted and skipped, and the load still succeeds. This also keeps
            // the flags to 8192 entries at most.
            if (ref > kMostRef) {
                ++left;
                continue;
            }
            // Grows just far enough: reference 700 in an empty list makes 701 entries, of which 0
            // to 699 start as open.
            if (ref >= blocked.size()) blocked.resize(ref + std::size_t{1});
            blocked[ref] = true;
            m_Groups[static_cast<std::size_t>(key)].push_back(ref);
        }
    }
    m_PolyBlocked = std::move(blocked);
    if (left > 0) problem = "lists " + std::to_string(left) + " polygons beyond 8191, which stay open";
    return true;
}

bool PolygonGroupTable::Save(const std::filesystem::path& file) const {
    std::ofstream out(file, std::ios::binary);
    // The type of the argument sets how many bytes are written, hence the cast at each call.
    const auto write = [&](auto number) { out.write(reinterpret_cast<const char*>(&number), sizeof number); };
    const auto count = std::ranges::count_if(m_Groups, [](const auto& group) { return !group.empty(); });
    // Opening the stream has already emptied the file, and Load takes an empty file as one without
    // groups.
    if (count == 0) return false;
    write(static_cast<std::int32_t>(count));
    for (std::size_t key = 0; key < m_Groups.size(); ++key) {
        // Left out of the count above as well; the two must agree, or Load would look for groups
        // that aren't there.
        if (m_Groups[key].empty()) continue;
        write(static_cast<std::int32_t>(m_Groups[key].size()));
        write(static_cast<std::int32_t>(key));
        for (const std::uint32_t ref : m_Groups[key]) write(static_cast<std::uint16_t>(ref));
    }
    // Flushed first, so that a write error still in the buffer shows in the answer.
    return out.flush().good();
}

// The key must be checked by the caller, as it is used as an index. For a polygon in two groups
// the last call wins. The flags don't grow here: a reference beyond them is passed over and stays
// open.
void PolygonGroupTable::SetBlocked(int key, bool isBlocked) {
    for (const std::uint32_t ref : m_Groups[static_cast<std::size_t>(key)])
        if (ref < m_PolyBlocked.size()) m_PolyBlocked[ref] = isBlocked;
}

void PolygonGroupTable::Open(int key) {
    if (!IsGroup(key)) return;
    // A key that is already open keeps its place in the order.
    if (!std::ranges::count(m_OpenKeys, key)) m_OpenKeys.push_back(key);
    SetBlocked(key, false);
}

void PolygonGroupTable::Close(int key) {
    if (!IsGroup(key)) return;
    std::erase(m_OpenKeys, key);
    SetBlocked(key, true);
}

int PolygonGroupTable::FindGroupOfPolygon(std::uint32_t ref) const {
    // The lowest key wins when several groups hold the polygon.
    const auto found =
        std::ranges::find_if(m_Groups, [&](const auto& group) { return std::ranges::find(group, ref) != group.end(); });
    return found == m_Groups.end() ? -1 : static_cast<int>(found - m_Groups.begin());
}

void PolygonGroupTable::AddPolygonToGroup(int key, std::uint32_t ref) {
    if (!IsGroup(key)) return;
    std::vector<std::uint32_t>& group = m_Groups[static_cast<std::size_t>(key)];
    // Changes the membership alone; the flag follows with the next Open or Close of the key.
    if (std::ranges::find(group, ref) == group.end()) group.push_back(ref);
}

bool PolygonGroupTable::RemovePolygonFromGroup(int key, std::uint32_t ref) {
    if (!IsGroup(key)) return false;
    std::vector<std::uint32_t>& group = m_Groups[static_cast<std::size_t>(key)];
    const auto found = std::ranges::find(group, ref);
    if (found == group.end()) return false;
    group.erase(found);
    return true;
}

void PolygonGroupTable::ClearGroup(int key) {
    if (IsGroup(key)) m_Groups[static_cast<std::size_t>(key)].clear();
}
