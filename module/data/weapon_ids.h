// Ids of weapons that several rules treat in ways of their own, as the weapon table numbers them. Those of the tech
// cards stand in modes/wave/cards/card_weapon_ids.h.
#pragma once

#include <cstdint>

enum WeaponId : std::uint16_t {
    kSoldierGun = 12,       ///< of the Wave modes' soldiers
    kAntiNanoWeapon = 126,  ///< hurts only mutants, whatever level its owner has
    kTowerBreaker = 794,    ///< hurts towers in the pause before and after an attack, and is never refilled
    kTowerGun = 802,
    kBomberWeapon = 803,  ///< its hits aren't booked for a boss
    kMortarWeapon = 822,
    kHunterGun = 841,       ///< of the tech card; items add no rounds
    kCarriedWeapon = 953,   ///< in the hands of somebody whom a boss has grabbed, and of a race's winner
    kSpeediloClaws = 1376,  ///< an item of death messages
    kSheepWeapon = 1393,    ///< for kTargetSlotMelee
};
