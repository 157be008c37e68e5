// What a player does that his tech card wants to know. In every other mode nothing happens.
#pragma once

#include "engine/message.h"
#include "engine/types.h"

#include <cstdint>

class CCharacter;
class CPlayerObj;
class CWeapon;
struct GAMEPROTO_CS_DAMAGE_AI;

// What his card adds, 0 without one.
float TechCardHook_GetShotDamage(CCharacter* player);     ///< the most that a shot of the card does
float TechCardHook_GetMoveSpeedRate(CCharacter* player);  ///< a part of the usual speed

/// Sees each message of a client first, from behind its number.
void TechCardHook_OnClientMessage(int number, HOBJECT player, MessageReader message);
void TechCardHook_OnAmmoReload(CPlayerObj* player, CWeapon* weapon);  ///< it begins
void TechCardHook_OnReloadFinish(CPlayerObj* player, CWeapon* weapon);
void TechCardHook_OnMountWeapon(HOBJECT player);
void TechCardHook_OnReleaseMountedWeapon(HOBJECT player);
void TechCardHook_OnRappelInteract(HOBJECT player);                       ///< after every request about a rope
void TechCardHook_OnWeaponSlotChange(CCharacter* character, int slot);    ///< the old slot is still in hand
void TechCardHook_OnWeaponSlotSelect(CCharacter* character, int slot);    ///< he has dropped what it held
void TechCardHook_OnPickUpWeapon(CCharacter* character, int targetSlot);  ///< his client asks for one that lies there
/// The clients know of the new weapon in hand.
void TechCardHook_OnSetCurrentWeapon(CCharacter* character, std::uint16_t weaponId);
void TechCardHook_OnDamageAI(CCharacter* attacker, const GAMEPROTO_CS_DAMAGE_AI& hits);  ///< before they take health

/// What level and gems add to the magazine and the reserve of a weapon, as a part of them.
float GetWaveAmmoRate(const CWeapon& weapon, const CCharacter* character);
