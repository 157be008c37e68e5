// What the operations on a character's weapons share. Only for them.
#pragma once

#include "character/character.h"
#include "data/weapon_bute.h"

#include <array>
#include <cstdint>

inline std::array<WeaponPlace, kWeaponSlots>& SlotsInUse(CCharacter& character) {
    return character.m_anWeaponSlot[character.m_nWeaponSlotSet];
}

constexpr bool IsThrowableSlot(int slot) { return slot >= kTargetSlotThrowable1 && slot <= kTargetSlotThrowable3; }

inline constexpr std::uint16_t kImmortalWeapon = 1153;  ///< weapon id; all that the immortal of a Wave match has

/// The way in which a weapon comes into the hand that the character has just been given.
inline constexpr WeaponSwitch kNewWeapon{.m_bHideOld = true, .m_bResetModes = true};

// weapon_slots.cpp

/// Null when the character has the weapon no more: it lies on the ground, or the table has handed it out again, maybe
/// to somebody else.
CWeapon* GetOwnWeapon(const CCharacter& character, std::uint16_t handle);
bool IsPartOf(std::uint16_t handle, const CWeapon& weapon);  ///< itself, or a linked part of it

// ammunition.cpp

void Refill(CCharacter& character, CWeapon& weapon);  ///< magazine and reserve, as much as this character may have
void FillMagazine(CWeapon& weapon);                   ///< with nothing beside it
void TellAboutWeapons(CCharacter& character);         ///< his own client: slots and ammunition

// weapon_in_hand.cpp

void PutOldWeaponAway(CCharacter& character, bool hide);  ///< his hand is empty then
void AttachToHand(CCharacter& character, const CWeapon& weapon);
void AnnounceWeapon(CCharacter& character, const CWeapon& weapon);  ///< to all: it is in his hand
WeaponBag* GetWornBag(const CCharacter& character);  ///< what the user has brought along; null for no user
/// The first two slots before the knife. One of them may be left out.
int GetNextSlot(CCharacter& character, int except = -1);

// bomb.cpp

void PlantBomb(CCharacter& planter);  ///< where he stands, if that is a place for it

// weapon_drops.cpp

void DropAtFeet(CCharacter& character, CWeapon& weapon);
void ArmFireBan(CCharacter& character);  ///< a player can't shoot at once after a change of weapons
