/*
 * Draws hits and misses for one chance into a table, then gives them out at random or in order.
 */
#include "modes/defence/hit_table.h"

#include "shell/random.h"

#include <algorithm>

void AI2HitTable::Setup(int size, Mode mode, float probability) {
    m_Entries.assign(static_cast<std::size_t>(std::max(size, 0)), false);
    m_Mode = mode;
    m_fProbability = probability;
    Fill();
}

void AI2HitTable::Fill() {
    m_nCursor = 0;
    // The random number may be exactly 0, which would pass the comparison even for a chance of 0.
    for (std::size_t i = 0; i < m_Entries.size(); ++i)
        m_Entries[i] = m_fProbability > 0 && GetRandomClosed() <= m_fProbability;
}

/// The last entry is drawn a little more often than the others.
bool AI2HitTable::Draw() {
    if (m_Entries.empty()) return false;
    if (m_Mode == kOneAfterTheOther) {
        if (m_nCursor >= m_Entries.size()) Fill();
        return m_Entries[m_nCursor++];
    }
    const std::size_t size = m_Entries.size();
    // With 100 entries the product runs up to 105, and everything from 99 on is held at the last
    // index: about 6 draws in 105, against 1 for each other entry.
    return m_Entries[std::min(static_cast<std::size_t>(GetRandomClosed() * static_cast<double>(size + 5)), size - 1)];
}
