// Kinds of damage that the Wave mode treats in ways of its own, beside those of character/damage.h.
#pragma once

#include <cstdint>

enum WaveDamageType : std::int32_t {
    kDamageOverTime = 14,
    kDamageCardShot = 15,  ///< of a Hunter or Shock card
    kDamageTowerShot = 16,
    kDamageTowerShotOnShield = 22,  ///< does no harm
    kDamageJoker = 42,
};
