// Marked places of a level of the Kings mode. Scripts name them by number.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <map>

struct KingsMapPointRecord {
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint32_t m_nIndex = 0;
};

/// There is one in worlds of the Kings mode: g_pKingsMapPointRegistry.
class KingsMapPointRegistry {
public:
    void Add(const KingsMapPointRecord& point);
    void Clear();

    // Null for a point that the level doesn't have.

    const KingsMapPointRecord* FindPoint(int index) const;      ///< any but 1001 to 2000
    const KingsMapPointRecord* FindBandPoint(int index) const;  ///< 1001 to 2000

    int CountBandPoints() const { return static_cast<int>(m_BandPoints.size()); }

private:
    std::map<std::uint32_t, KingsMapPointRecord> m_Points;
    std::map<std::uint32_t, KingsMapPointRecord> m_BandPoints;
};

/// As FindPoint, also when there is no registry.
const KingsMapPointRecord* FindKingsPoint(int index);
