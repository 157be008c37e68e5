#include "ai/level/map_tables.h"

namespace {

template <class Key, class Value>
Value* FindIn(std::map<Key, Value>& table, int index) {
    const auto entry = table.find(static_cast<Key>(index));
    return entry != table.end() ? &entry->second : nullptr;
}

}  // namespace

AIMapNodeInfo* AIMapNodeManager::Find(int index) { return FindIn(m_Nodes, index); }
AIMapPointInfo* AIMapPointManager::Find(int index) { return FindIn(m_Points, index); }
AIRespawnPointData* AIRespawnPointManager::FindRespawnPoint(int number) { return FindIn(m_Points, number); }
AeroRespawnInfo* AIRespawnPointManager::FindAeroRespawnInfo(int number) { return FindIn(m_AeroPoints, number); }
WaveRespawnInfo* AIRespawnPointManager::FindWaveRespawnInfo(int number) { return FindIn(m_WavePoints, number); }
