// Whom a skill can choose among.
#pragma once

#include "rules/ai_levels.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <span>

class CCharacter;

/// Living players in the order of their slots, from slot 8 on. For one call: the next hit may change them.
class LivingPlayers {
public:
    explicit LivingPlayers(int lastSlot = kLastAIModeSlot);

    CCharacter* Draw();  ///< with `Rand`, and it is out of the list. Null for an empty one
    template <class Test>
    void Keep(Test fits) {
        const auto end = std::remove_if(m_Players.begin(), m_Players.begin() + static_cast<std::ptrdiff_t>(m_nCount),
                                        [&](CCharacter* player) { return !fits(*player); });
        m_nCount = static_cast<std::size_t>(end - m_Players.begin());
    }
    bool IsEmpty() const { return m_nCount == 0; }
    std::span<CCharacter* const> Get() const { return std::span(m_Players).first(m_nCount); }

private:
    std::array<CCharacter*, kLastAIModeSlot - kFirstAIModeSlot + 1> m_Players{};
    std::size_t m_nCount = 0;
};
