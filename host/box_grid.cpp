/*
 * Files numbered boxes in the columns of a 64 by 64 grid over x and z, so that a search looks only
 * at the cells it crosses. Set and Remove keep the cells in step with the range stored for each
 * item. Both searches fill the one shared list m_Found and mark items with the number of the
 * search, which is why a second search spoils the first one's result.
 */
#include "host/box_grid.h"

#include <utility>

using namespace vectors;

namespace host {

void BoxGrid::Reset(const Box& world) {
    m_Cells.assign(kSide * kSide, {});
    constexpr int usualItems = 16;  // so that objects move without taking memory
    for (std::vector<std::uint32_t>& cell : m_Cells) cell.reserve(usualItems);
    m_Items.clear();
    m_fOriginX = world.minimum.x;
    m_fOriginZ = world.minimum.z;
    constexpr float smallestCell = 50;
    // Cells are at least 50 wide. A world of 20000 gets cells of 312.5; one of 1600 would get 25,
    // so it takes 50 and fills only 32 of the 64 columns.
    m_fPerX = 1 / std::max((world.maximum.x - world.minimum.x) / kSide, smallestCell);
    m_fPerZ = 1 / std::max((world.maximum.z - world.minimum.z) / kSide, smallestCell);
}

int BoxGrid::Column(float value, float origin, float perUnit) const {
    // The clamp comes before the cast, so that places far outside still fit an int and land in the
    // rim.
    return static_cast<int>(std::clamp((value - origin) * perUnit, 0.0f, static_cast<float>(kSide - 1)));
}

BoxGrid::Range BoxGrid::RangeOf(const Box& box) const {
    return {Column(box.minimum.x, m_fOriginX, m_fPerX), Column(box.maximum.x, m_fOriginX, m_fPerX),
            Column(box.minimum.z, m_fOriginZ, m_fPerZ), Column(box.maximum.z, m_fOriginZ, m_fPerZ)};
}

void BoxGrid::Set(std::uint32_t item, const Box& box) {
    if (item >= m_Items.size()) m_Items.resize(item + 1);
    const Range range = RangeOf(box);
    // Most small moves stay within the same cells, and then only the box is replaced.
    if (m_Items[item].range != range) {
        Remove(item);
        for (int x = range.x0; x <= range.x1; ++x) {
            for (int z = range.z0; z <= range.z1; ++z) m_Cells[x * kSide + z].push_back(item);
        }
        m_Items[item].range = range;
    }
    m_Items[item].box = box;
}

void BoxGrid::Remove(std::uint32_t item) {
    if (item >= m_Items.size()) return;
    // Leaves the empty range behind, whose loops don't run, so removing an item twice does
    // nothing.
    const Range range = std::exchange(m_Items[item].range, {});
    for (int x = range.x0; x <= range.x1; ++x) {
        for (int z = range.z0; z <= range.z1; ++z) std::erase(m_Cells[x * kSide + z], item);
    }
}

void BoxGrid::Collect(int x, int z, const Box& box) {
    for (const std::uint32_t number : m_Cells[x * kSide + z]) {
        Item& item = m_Items[number];
        // A box that spans several cells turns up in each of them, but is tested and listed once
        // for a search.
        if (item.search == m_nSearch) continue;
        item.search = m_nSearch;
        if (item.box.Meets(box)) m_Found.push_back(number);
    }
}

const std::vector<std::uint32_t>& BoxGrid::InBox(const Box& box) {
    m_Found.clear();
    ++m_nSearch;
    const Range range = RangeOf(box);
    for (int x = range.x0; x <= range.x1; ++x) {
        for (int z = range.z0; z <= range.z1; ++z) Collect(x, z, box);
    }
    return m_Found;
}

const std::vector<std::uint32_t>& BoxGrid::AlongWay(const Box& start, const LTVector& way) {
    m_Found.clear();
    ++m_nSearch;
    const Box whole{Lowest(start.minimum, start.minimum + way), Highest(start.maximum, start.maximum + way)};
    const Range range = RangeOf(whole);
    for (int x = range.x0; x <= range.x1; ++x) {
        // The part of the way on which the box is over this strip of cells decides which of them it meets.
        float from = 0, to = 1;
        if (range.x0 != range.x1 && way.x != 0) {
            // Widened by 1 on both sides against rounding. A box from 0 to 10 with way.x = 100
            // meets a strip from 50 to 100 from (49 - 10) / 100 = 0.39 on, and leaves it at 1.01,
            // clamped to 1.
            const float near = m_fOriginX + static_cast<float>(x) / m_fPerX - 1;
            const float far = m_fOriginX + static_cast<float>(x + 1) / m_fPerX + 1;
            const float enters = (way.x > 0 ? near - start.maximum.x : far - start.minimum.x) / way.x;
            const float leaves = (way.x > 0 ? far - start.minimum.x : near - start.maximum.x) / way.x;
            // The rim also holds what lies outside the grid, so on that side the part of the way
            // isn't cut short.
            if ((way.x > 0 ? x > 0 : x < kSide - 1)) from = std::clamp(enters, 0.0f, 1.0f);
            if ((way.x > 0 ? x < kSide - 1 : x > 0)) to = std::clamp(leaves, 0.0f, 1.0f);
        }
        const float z0 = start.minimum.z + std::min(way.z * from, way.z * to) - 1;
        const float z1 = start.maximum.z + std::max(way.z * from, way.z * to) + 1;
        const int last = Column(z1, m_fOriginZ, m_fPerZ);
        for (int z = Column(z0, m_fOriginZ, m_fPerZ); z <= last; ++z) Collect(x, z, whole);
    }
    return m_Found;
}

}  // namespace host
