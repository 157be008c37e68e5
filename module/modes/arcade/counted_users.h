// Whose results a rule keeps for each slot: those of a leaver are reported, until somebody else gets his place.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

class CountedUsers {
public:
    /// Before counting and reporting. True once for each new one: what stands there is of whoever was before him.
    bool IsSomebodyElse(std::uint8_t slot);

private:
    std::array<std::int32_t, kMaxPlayers> m_anUserNumber{};
};
