// The sounds that the server may name to clients by their number.
#pragma once

#include "data/record_types.h"

#include <cstdint>
#include <optional>
#include <string_view>

struct SoundBute {
    FixedText<32> Name;
};
static_assert(sizeof(SoundBute) == 32);

inline constexpr int kMaxSounds = 8192;
inline constexpr std::uint16_t kNoSound = 65535;

bool LoadSoundButeTable();
void ClearSoundButeTable();
int GetSoundButeCount();
/// Null for an unknown name; the number is kNoSound then. An empty name leaves the number alone.
const SoundBute* FindSoundButeIndex(std::string_view name, std::uint16_t* number = nullptr);
std::optional<std::int16_t> FindSound(std::string_view name);  ///< the number that clients know it by; none for unknown
