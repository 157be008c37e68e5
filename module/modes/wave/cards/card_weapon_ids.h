// The weapons of the tech cards, as the weapon table numbers them.
#pragma once

#include <cstdint>

enum CardWeaponId : std::uint16_t {
    kCardWeaponCharge = 795,  ///< Demolition
    kCardWeaponBlaster = 797,
    kCardWeaponAmpoule = 798,       ///< Medic
    kCardWeaponDeathGrenade = 801,  ///< falls where the player of a Demolition or Joker card dies
    kCardWeaponPanther = 830,
    kCardWeaponShield = 876,
    kCardWeaponGoldBlaster = 877,
    kCardWeaponFuzzy = 1029,
    kCardWeaponGoldFuzzy = 1371,
};
