/*
 * Finds records by number and sorts the map points into regions. The lookups hand out pointers
 * into the tables, so callers change the records in place; such a pointer is good until the table
 * is cleared. The point lists are a copy made by BuildPointLists, which must run after points and
 * regions have their positions.
 */
#include "ai/level/map_tables.h"

#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>

namespace {

template <class Key, class Value>
Value* FindIn(std::map<Key, Value>& table, int index) {
    // The point tables have unsigned keys: -1 becomes 4294967295 here just as in Add, so it is
    // found again.
    const auto entry = table.find(static_cast<Key>(index));
    return entry != table.end() ? &entry->second : nullptr;
}

}  // namespace

AIMapNodeInfo* AIMapNodeManager::Find(int index) { return FindIn(m_Nodes, index); }
AIMapPointInfo* AIMapPointManager::Find(int index) { return FindIn(m_Points, index); }
AIRespawnPointData* AIRespawnPointManager::FindRespawnPoint(int number) { return FindIn(m_Points, number); }
AeroRespawnInfo* AIRespawnPointManager::FindAeroRespawnInfo(int number) { return FindIn(m_AeroPoints, number); }
WaveRespawnInfo* AIRespawnPointManager::FindWaveRespawnInfo(int number) { return FindIn(m_WavePoints, number); }

const AIMapRegionInfo* AIMapRegionManager::GetRegion(int region) const {
    return region >= 0 && region < GetCount() ? &m_Regions[static_cast<std::size_t>(region)] : nullptr;
}

const std::vector<LTVector>* AIMapRegionManager::FindRegion(const LTVector& point, int* region) const {
    const auto found = std::ranges::find_if(m_Regions, [&](const AIMapRegionInfo& candidate) {
        return IsPointInBox(point, candidate.m_vMinimum, candidate.m_vMaximum);
    });
    if (found == m_Regions.end()) return nullptr;
    // Stays untouched when no region holds the point.
    if (region) *region = static_cast<int>(found - m_Regions.begin());
    return &found->m_Points;
}

void AIMapRegionManager::BuildPointLists() {
    if (!g_pAIMapPointManager) return;
    for (AIMapRegionInfo& region : m_Regions) {
        // Makes a second call rebuild the list instead of doubling it.
        region.m_Points.clear();
        // A point in overlapping regions enters the list of each.
        for (const auto& [index, point] : g_pAIMapPointManager->GetPoints())
            if (IsPointInBox(point.m_vPosition, region.m_vMinimum, region.m_vMaximum))
                region.m_Points.push_back(point.m_vPosition);
    }
}
