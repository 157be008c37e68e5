/*
 * Loads numbered point lists from script values and hands them out by number. Find sees what the
 * last Read stored, and the next Read makes its pointers stale.
 */
#include "ai/manager/bonus_patterns.h"

#include "data/text_values.h"
#include "script/script_host.h"

#include <algorithm>

void BonusRoundPatterns::Read() {
    constexpr int kMaxPatterns = 100;
    constexpr std::size_t kMaxPoints = 101;
    m_Patterns.clear();
    m_nCount = 0;
    ReadScriptValues({{m_strMap + "_BonusRound_MaxPattern", &m_nCount}});
    m_nCount = std::clamp(m_nCount, 0, kMaxPatterns);
    for (int pattern = 1; pattern <= m_nCount; ++pattern) {
        const std::string name = m_strMap + "_BonusRound_Pattern" + std::to_string(pattern);
        std::string text;
        if (HasScriptValue(name)) GetScriptString(name, text);  // the count may be beyond all sense
        std::vector<int> points = ParseIntList(text);
        if (points.size() > kMaxPoints) points.resize(kMaxPoints);
        // A pattern without points leaves a gap: with a count of 3 and an empty second list,
        // Find(2) is null.
        if (!points.empty()) m_Patterns[pattern] = std::move(points);
    }
}

const std::vector<int>* BonusRoundPatterns::Find(int pattern) const {
    const auto entry = m_Patterns.find(pattern);
    return entry != m_Patterns.end() ? &entry->second : nullptr;
}
