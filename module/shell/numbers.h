// Numbers that everybody uses: whole numbers out of floats, player slots, and places for weapons.
#ifndef SHELL_NUMBERS_H
#define SHELL_NUMBERS_H

#include "shell/game_types.h"

#include <cstdint>
#include <limits>

inline constexpr std::uint8_t kNoPlayer = 255;
inline constexpr std::uint8_t kNoTeam = 255;
inline constexpr std::uint16_t kNoWeapon = 65535;  ///< neither a weapon's id nor the handle of one
inline constexpr std::uint16_t kNoItem = 65535;    ///< neither an item's id nor the kind of one
inline constexpr int kMaxPlayers = 16;
constexpr bool IsSlot(int slot) { return slot >= 0 && slot < kMaxPlayers; }
/// Where users have teams, those of a half of the slots share one.
constexpr int TeamOfSlot(int slot) { return slot < kMaxPlayers / 2 ? 0 : 1; }

/// "TargetSlot", a weapon's place in the bag and on its owner.
enum TargetSlot : std::int32_t {
    kTargetSlotPrimary = 0,
    kTargetSlotSecondary = 1,
    kTargetSlotMelee = 2,
    kTargetSlotThrowable1 = 3,
    kTargetSlotThrowable2 = 4,
    kTargetSlotThrowable3 = 5,
    kTargetSlotBomb = 6,         ///< against monsters an item weapon
    kTargetSlotThrowableC4 = 7,  ///< in some modes the weapon of a tech card, or one that will be placed
};

/// The one way from a float to a whole number: cuts toward zero. What doesn't fit, and what is no number, gives
/// 0x80000000. A product that is to be cut is formed in double.
constexpr std::int32_t TruncateToInt32(double value) {
    return value > -2147483649.0 && value < 2147483648.0 ? static_cast<std::int32_t>(value)
                                                         : std::numeric_limits<std::int32_t>::min();
}

// The low bits of the same: what doesn't fit into 32 bits gives 0.
constexpr std::int16_t TruncateToInt16(double value) { return static_cast<std::int16_t>(TruncateToInt32(value)); }
constexpr std::uint16_t TruncateToUInt16(double value) { return static_cast<std::uint16_t>(TruncateToInt32(value)); }
constexpr std::uint8_t TruncateToUInt8(double value) { return static_cast<std::uint8_t>(TruncateToInt32(value)); }

#endif
