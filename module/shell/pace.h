// How often something may happen by the server's clock. Whatever a slow line has held back may come at once:
//
//     if (!pace.Take(g_pServer->Milliseconds(), 500, kSlowLine)) return;  // twice a second
#pragma once

#include "shell/capped_sum.h"

#include <algorithm>
#include <cstdint>
#include <optional>

inline constexpr int kSlowLine = 500;  // ms

class Pace {
public:
    /// False when it comes too early, which costs nothing. Times are milliseconds.
    bool Take(std::uint32_t now, int interval, int slack) {
        const int early = m_Next ? std::max(static_cast<std::int32_t>(*m_Next - now), 0) : 0;
        if (early > slack) return false;
        m_Next = now + static_cast<std::uint32_t>(CappedSum(early, interval));
        return true;
    }

private:
    std::optional<std::uint32_t> m_Next;
};
