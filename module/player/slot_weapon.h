// How weapons get into a player's slots. Only for the sources that put them there.
#pragma once

#include "character/weapon_steps.h"

#include <cstdint>

class CCharacter;
class CPlayerObj;
class CWeapon;
struct NanoCharacterBute;

/// In matches against monsters an item lets the weapons of all bags wait with their ammunition.
bool KeepsBags(CPlayerObj& player);

/// Of different kinds, with a certain item. Body: buy_requests.cpp
bool MayHaveSeveralGrenades(const CPlayerObj& player);

void FillAsListed(CWeapon& weapon);  ///< with the rounds of the weapon table, whatever the owner's items add
std::uint16_t CreateFilled(const CPlayerObj& player, int weaponId);  ///< kNoWeapon when that can't be

/// With its linked weapons, if they may be used here. Body: ammo.cpp
void RefillSlot(CPlayerObj& player, int slot);

/// He gets up from a mounted gun, or lets a rope go, before something else comes into his hand.
void LeaveGunAndRope(CCharacter& character);

/// What belongs into the slot: a lent weapon, a rope, or a defence item may lie over it. Body: swap.cpp
WeaponPlace& GetPlaceBelow(CPlayerObj& player, int slot);

/// Of the bag's weapon; answers whether there was one. The weapon of the character's type may hide it; that one stays
/// for the next bag. A lent one is given back.
bool EmptySlot(CPlayerObj& player, int slot);
void LeaveToBag(CPlayerObj& player, int slot);  ///< the same, but the weapon may wait in its bag
/// And into the bag that he wears, if no other one waits there. The weapon of the character's type lets it go first.
void PutIntoSlot(CPlayerObj& player, int slot, std::uint16_t handle);
/// The same, but a bag that waits with its weapons keeps the other one for the next time.
void ReplaceInHand(CPlayerObj& player, int slot, const CWeapon& weapon);

// The weapon of a mutant's skill. Bodies: nano_weapon.cpp

/// What the player is, if he may have one: null for anybody else. `skill` is the one that he asks for.
const NanoCharacterBute* ReadNanoWeaponRequest(const CPlayerObj& player, MessageReader message, int& skill);
CWeapon* ProvideNanoWeapon(CPlayerObj& player, std::uint16_t weaponId);  ///< the one he had before, if it is the same
void TakeInsteadOfClaws(CPlayerObj& player, CWeapon& weapon);            ///< and tells everybody
void ReturnClaws(CPlayerObj& player);
