// The weapon that a tech card puts into its player's hands, in a slot of its own.
#pragma once

#include <cstdint>

class CCharacter;

void GiveCardWeapon(CCharacter* player, std::uint16_t weaponId);
/// Notes before what he returns to.
void GiveCardWeaponSaving(CCharacter* player, std::uint16_t weaponId, std::uint16_t& savedWeapon, int& savedSlot);
bool HoldsCardWeapon(const CCharacter* player);  ///< the one that his own card gives
/// The dead keep theirs until they come back, and at the start of a match everybody may show what he will have.
bool CanFireCardWeapon(const CCharacter* player);
void RemoveCardWeapon(CCharacter* player, std::uint16_t weaponId);  ///< if it is in hand
void PutCardWeaponAway(CCharacter& player);  ///< he has in hand again what he had before; nothing without it
void RestoreWeaponSlot(CCharacter* player, int slot);
bool AttachCardWeapon(CCharacter* player, std::uint16_t weapon);  ///< false for no weapon
