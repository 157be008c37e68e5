// What a player's client is told when a life begins or ends, and when he joins. Of the bomb: bomb.cpp
#pragma once

#include "engine/types.h"

#include <cstdint>

class CCharacter;
class CPlayerObj;
class CWeapon;
struct GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY;
struct GAMEPROTO_SC_SENDC4OBJECT;

GAMEPROTO_SC_SENDC4OBJECT GetBombNotice();                 ///< where the planted bomb is, or that there is none
GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY GetBombTimeNotice();  ///< only while one is planted
void AnnouncePlantedBomb();                                ///< to everybody; nothing while none is planted
/// Where a weapon lies; nothing when it doesn't, or when his client may not hear of it.
void TellOfDroppedWeapon(CPlayerObj& player, const CWeapon& weapon);
/// The weapons on the ground that his client may hear of: all, or those that are made for a slot.
void TellOfDroppedWeapons(CPlayerObj& player, int targetSlot = -1);
void TellOfBombCarrier(HCLIENT client, std::uint8_t carrier);
void ShowHealing(CCharacter& character);  ///< to everybody
/// How long the round has been going on, or what is left of it, by the game type.
void SendRoundTimeTo(HCLIENT client);
/// What he has done to whom in this life. Body: hit_statistics.cpp
void SendHitStatistics(const CPlayerObj& player);
