// What a player does that his tech card wants to know. In every other mode nothing happens.
#pragma once

class CCharacter;

void TechCardHook_OnWeaponSlotChange(CCharacter* character, int slot);  ///< the old slot is still in hand
