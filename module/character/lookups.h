// Small tables of facts about items, users and matches against monsters. Nothing here keeps state.
#pragma once

#include "engine/host_table.h"
#include "engine/types.h"

#include <cstdint>
#include <vector>

class CCharacter;
struct CharacterTypeBute;
struct ItemBute;
struct UserInfo;

/// Model of an item that replaces the whole look (a vehicle), -1 for none or for a null item.
int GetSpecialDressId(const ItemBute* item);
/// The first one among the user's dress items, or kNoItem.
int GetDressItemKind(const UserInfo* user);

/// Weapons and devices that players place in the AI modes, by DefenceWeaponKind and grade; kNoItem for none.
int GetSpecialItemId(int kind, int grade);
int GetSpecialItemKind(int itemId);  ///< back again, kNoItem for an item that isn't special
bool IsSpecialItem(int itemId);

// Matches against monsters.

int GetAIStageKind();  ///< an AIStageKind, 0 for none
/// The last level of the hardest maps of one kind, which counts as the second section.
bool IsTimedBossLevel();
/// The two sections of a match in which damage and deaths count for themselves: 0, 1, or -1 outside them.
int GetAISection();

/// Points on a circle around the centre, the first one along z.
void MakeRingPoints(std::vector<LTVector>& out, const LTVector& centre, float radius, int count);

int GetCharacterTypeOfItem(std::int32_t itemId);                        ///< index of the type, 0 for none
const CharacterTypeBute* GetCharacterTypeOfUser(const UserInfo* user);  ///< null for none
/// The row of an ability, if the character's type has it.
HostRow GetCharacterAbility(const CCharacter& character, int ability);
/// Whether the character type of the user in a slot has an ability that exempts it from the dress check.
bool HasVVIPBuffFlags(int slot);
/// Whether weapons lie about on the current map.
bool IsCurrentMapFlagSet();
int GetMapRuleType();  ///< of the current map, a MapRule; -1 without a map
/// Whether the rounds that a player's items add also fit into weapons which he has found.
bool IsCurrentMapBonusShared();
bool IsBelowTheMap(const LTVector& position);  ///< whoever is so deep has fallen out of it
