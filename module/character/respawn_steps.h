// The steps of a respawn that have a source of their own, or that the return to a resumed match shares. Only for these.
#pragma once

#include "character/weapon_steps.h"

#include <cstdint>

// respawn.cpp

inline constexpr int kHumanHealth = 100;
void StartLife(CCharacter& character);
void PlaceAt(CCharacter& character, const LTVector& position, const LTRotation& rotation);

// engine_messages.cpp

void TakeStandingSize(CCharacter& character);  ///< a corpse is smaller, up to its next animation

// update.cpp

/// Who is out of the world dies, or comes back to a start point when nothing can kill him.
void CheckFall(CCharacter& character);

// respawn_weapons.cpp

bool IsOnHiddenTeam(const CCharacter& character);  ///< ghosts, who have no secondary weapon
void TakeInHand(CCharacter& character, int slot, const WeaponSwitch& how);
void RenewBomb(CCharacter& character, std::uint16_t weaponId);  ///< kNoWeapon: he has none
void Arm(CCharacter& character, bool wasAlive);
void LoadWeapons(CCharacter& character, bool refills);  ///< and takes the first one in hand
