// How weapons get into a player's slots. Only for the sources that put them there. Bodies: slot_weapon.cpp
#pragma once

#include <cstdint>

class CPlayerObj;
class CWeapon;

/// Null when the player has given the weapon up: by now it may be somebody else's.
CWeapon* GetOwnWeapon(const CPlayerObj& player, std::uint16_t handle);

void FillAsListed(CWeapon& weapon);  ///< with the rounds of the weapon table, whatever the owner's items add
std::uint16_t CreateFilled(const CPlayerObj& player, int weaponId);  ///< kNoWeapon when that can't be

void PutIntoSlot(CPlayerObj& player, int slot, std::uint16_t handle);  ///< and into the bag that he wears
/// For a weapon that takes the place of another one, which is gone then if the two aren't linked.
void ReplaceInSlot(CPlayerObj& player, int slot, const CWeapon& weapon);
/// The same, but a bag that waits with its weapons keeps the other one for the next time.
void ReplaceInHand(CPlayerObj& player, int slot, const CWeapon& weapon);

/// A mutant's, after the weapon of its skill. Body: nano_weapon.cpp
void ReturnClaws(CPlayerObj& player);
