// The steps of a change of bags that have a source of their own. Only for these.
#pragma once

#include "player/player_obj.h"

// bag_change.cpp

/// All weapons of the bag that he wears now take the places of the old ones.
void ChangeWeapons(CPlayerObj& player, UserInfo& user);
void TakeFirstWeaponInHand(CPlayerObj& player, int firstSlot = 0);
bool IsInReplacementTable(std::uint16_t weaponId);  ///< as a weapon that is replaced, or as its replacement

// bag_rules.cpp

/// What people may have on a map for some weapons only. Bags hold no sniper rifles without a zoom there, either.
bool IsForWeaponMap(const WeaponBute& weapon);

// scan_offer.cpp

void RestoreScannedBag(UserInfo& user);  ///< as it was before the last scan

// scanned_weapon.cpp

/// A weapon that the player has scanned goes into the worn bag. Answers whether there was one.
bool TakeScannedWeapon(CPlayerObj& player, UserInfo& user);
