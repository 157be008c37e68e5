// The seven bags of weapons that a user brings along, as the match changes them.
#pragma once

#include "equipment/weapon_place.h"
#include "shell/room_info.h"

#include <array>
#include <cstdint>

/// What `CCharacter::m_anSpareWeapon` holds for a player.
enum SpareWeapon {
    kSpareFunctionWeapon = 0,  ///< of the two item weapons, the one that isn't in their slot
    kSpareNanoWeapon = 1,      ///< made for a mutant's kind
    kSpareMeleeWeapon = 2,     ///< his own, while a mutant holds something else
};

/// A slot of a bag that was worn before: its weapon waits there with its ammunition.
struct BagSlot {
    bool m_bRefill = true;  ///< fill the weapon when the bag is worn again
    bool m_bCreate = true;  ///< make a weapon when none waits; a dropped one is gone for good
    WeaponPlace m_nWeapon;
};
using BagCache = std::array<std::array<BagSlot, 8>, kBagCount>;

using WeaponKillRecords = std::array<std::array<WeaponKillRecord, 3>, kBagCount>;

/// A killer's weapon that its victim may take into his own bag.
struct ScannedWeapon {
    int m_nWeaponId = -1;
    int m_nSlot = -1;
    bool m_bReady = false;            ///< the next bag change puts it in
    std::uint32_t m_nDeathTime = 0;   ///< clock, ms: a scan must follow soon
    std::uint32_t m_nMarkerTime = 0;  ///< clock at the last marker on the map
    WeaponPlace m_nChargeWeapon;      ///< fired the charged shots of the last one
};

/// One of the twenty weapons that a random melee weapon can turn into.
struct RandomWeapon {
    WeaponPlace m_nWeapon;
    float m_fWeight = 0;  ///< of 1000
};
using RandomWeapons = std::array<RandomWeapon, 20>;
