// How late a player's client may hear of something, and be heard. Whoever has to hold a key, or to answer in time, did
// it when his client says so.
#pragma once

#include "character/character.h"

#include <algorithm>
#include <cstdint>

/// Milliseconds to his client and back, but nobody gains by a line that is slower than usual ones.
inline std::uint32_t GetLineTime(const CCharacter& player) {
    constexpr std::uint32_t kSlowestLine = 1000;
    return std::min(player.m_nPing, kSlowestLine);
}
