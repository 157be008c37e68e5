// Defence weapons that wait to be placed, for the code below the AI modes.
#pragma once

class CPlayerObj;
class WeaponPlace;

/// Where the weapon is that belongs into `place`: such an item may lie over it.
WeaponPlace& GetPlaceBehindDefenceItem(CPlayerObj& player, WeaponPlace& place);
bool HoldsDefenceItem(const CPlayerObj& player);
void GiveDefenceItemBack(CPlayerObj& player);  ///< what he had in hand before comes back, and his fuel
