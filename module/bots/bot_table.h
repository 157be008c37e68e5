// Rows that a bot may draw from, by two keys.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

// The lists lie under the first key, then the second. Reading never creates an entry, so unknown
// keys leave the table as it is.
struct BotTable {
    std::map<int, std::map<int, std::vector<std::int32_t>>> m_Lists;

    int GetBotListCount(int key1, int key2) const {
        const std::vector<std::int32_t>* const list = Find(key1, key2);
        return list ? static_cast<int>(list->size()) : 0;
    }

    /// -1 when there is none.
    std::int32_t GetBotListEntry(int key1, int key2, int index) const {
        // The count is 0 for a missing list, so no index passes the check and the null from Find
        // is never dereferenced.
        return index >= 0 && index < GetBotListCount(key1, key2) ? (*Find(key1, key2))[index] : -1;
    }

private:
    const std::vector<std::int32_t>* Find(int key1, int key2) const {
        const auto lists = m_Lists.find(key1);
        if (lists == m_Lists.end()) return nullptr;
        const auto list = lists->second.find(key2);
        return list != lists->second.end() ? &list->second : nullptr;
    }
};
