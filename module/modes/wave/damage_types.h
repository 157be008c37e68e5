// Kinds of damage that the Wave mode treats in ways of its own, beside those of character/damage.h.
#pragma once

#include <cstdint>

enum WaveDamageType : std::int32_t {
    kDamageOverTime = 14,
    kDamageCardShot = 15,  ///< of a Hunter or Shock card
    kDamageTowerShot = 16,
    kDamageSoldierShotOnShield = 21,  ///< does no harm, like the next one
    kDamageTowerShotOnShield = 22,
    kDamageJoker = 42,
};
