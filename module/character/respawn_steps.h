// The steps of a respawn that have a source of their own, or that the return to a resumed match shares. Only for these.
#pragma once

#include "character/character.h"

#include <array>
#include <cstdint>

inline std::array<std::uint16_t, kWeaponSlots>& SlotsInUse(CCharacter& character) {
    return character.m_anWeaponSlot[character.m_nWeaponSlotSet];
}

// respawn.cpp

void StartLife(CCharacter& character);
void PlaceAt(CCharacter& character, const LTVector& position, const LTRotation& rotation);

// respawn_weapons.cpp

bool IsOnHiddenTeam(const CCharacter& character);  ///< ghosts, who have no secondary weapon
void FillMagazine(CWeapon& weapon);                ///< with nothing beside it
void TakeInHand(CCharacter& character, int slot, const WeaponSwitch& how);
void RenewBomb(CCharacter& character, std::uint16_t weaponId);  ///< kNoWeapon: he has none
void Arm(CCharacter& character, bool wasAlive);
void LoadWeapons(CCharacter& character, bool refills);  ///< and takes the first one in hand
