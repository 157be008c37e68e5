// Whom a flag, a gate or a trick has let pass, for what counts once for each player in a match, or in each of his
// lives.
#pragma once

#include "engine/types.h"

#include <algorithm>
#include <vector>

class PassList {
public:
    enum Span { kMatch, kLife };

    explicit PassList(Span span = kMatch) : m_eSpan(span) { s_Lists.push_back(this); }
    ~PassList() { std::erase(s_Lists, this); }
    PassList(const PassList&) = delete;
    PassList& operator=(const PassList&) = delete;

    bool Has(HOBJECT player) const { return std::ranges::find(m_Players, player) != m_Players.end(); }
    void Add(HOBJECT player) { m_Players.push_back(player); }
    std::size_t Count() const { return m_Players.size(); }

    static void ClearAll() {  ///< by the rule, at the start of a match
        for (PassList* const list : s_Lists) list->m_Players.clear();
    }
    static void EndLife(HOBJECT player) {
        for (PassList* const list : s_Lists)
            if (list->m_eSpan == kLife) std::erase(list->m_Players, player);
    }

private:
    const Span m_eSpan;
    std::vector<HOBJECT> m_Players;

    inline static std::vector<PassList*> s_Lists;
};
