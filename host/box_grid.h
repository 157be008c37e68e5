// Finds the boxes near a place or along a path without a walk through all of them.
#pragma once

#include "host/vectors.h"

#include <cstdint>
#include <vector>

namespace host {

/// Boxes by number, in columns of a grid seen from above. What lies outside the grid belongs to its rim. Searches don't
/// nest, and boxes don't move while one runs.
class BoxGrid {
public:
    using Box = vectors::Box;

    BoxGrid() { Reset({{-10000, -10000, -10000}, {10000, 10000, 10000}}); }

    void Reset(const Box& world);
    void Set(std::uint32_t item, const Box& box);  ///< adds it or moves it
    void Remove(std::uint32_t item);

    /// The numbers of all boxes that meet this one. The list is good until the next search.
    const std::vector<std::uint32_t>& InBox(const Box& box);
    /// The same for a box that moves from its place by `way`; a few more may be among them.
    const std::vector<std::uint32_t>& AlongWay(const Box& start, const LTVector& way);

private:
    static constexpr int kSide = 64;

    struct Range {
        int x0 = 0, x1 = -1, z0 = 0, z1 = -1;
        friend bool operator==(const Range&, const Range&) = default;
    };
    struct Item {
        Box box;
        Range range;
        std::uint32_t search = 0;  ///< the last one that has looked at it
    };

    int Column(float value, float origin, float perUnit) const;
    Range RangeOf(const Box& box) const;
    void Collect(int x, int z, const Box& box);

    std::vector<std::vector<std::uint32_t>> m_Cells;
    std::vector<Item> m_Items;
    std::vector<std::uint32_t> m_Found;
    std::uint32_t m_nSearch = 0;
    float m_fOriginX = 0, m_fOriginZ = 0, m_fPerX = 0, m_fPerZ = 0;  ///< cells for each centimetre
};

}  // namespace host
