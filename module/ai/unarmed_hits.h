// What stands in place of a weapon in hits that come from none.
#pragma once

#include <cstdint>

/// The match itself hurts a monster.
inline constexpr std::uint16_t kScriptedHit = static_cast<std::uint16_t>(-999);
/// Damage that comes out of other damage.
inline constexpr std::uint16_t kFollowUpWeapon = 120;
