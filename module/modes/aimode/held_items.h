// Defence weapons that wait to be placed, for the code below the AI modes.
#pragma once

class CPlayerObj;
class CWeapon;

CWeapon* GetWeaponBehindDefenceItem(const CPlayerObj& player, int slot);  ///< null where he holds none
void PutDefenceItemAway(CPlayerObj& player);  ///< what he had in hand before comes back; nothing for others
