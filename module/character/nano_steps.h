// What the sources about mutants and the human boss share.
#pragma once

#include "character/character.h"
#include "engine/host_table.h"

inline constexpr int kSilentSkill = 78;  ///< its kind keeps the skill of the one before
inline constexpr int kEveOfDeathHealth = 500;

constexpr bool IsBossNano(int nanoId) { return (nanoId >= 16 && nanoId <= 24) || (nanoId >= 31 && nanoId <= 33); }

// nano_state.cpp

HostRow GetNanoRow(const CCharacter& character);               ///< values of its kind of mutant
int GetNanoWeaponId(const CCharacter& character, int nanoId);  ///< its claws; -1 for none
HostRow GetHumanBossRow();
int GetHumanBossKind();      ///< a character type; 0 without the table
bool UsesSecondHumanBoss();  ///< its kind and weapon stand in columns of their own
/// From the room's table for so many players. `grown` when the mutant keeps the health that it has.
void ApplyNanoHealth(CCharacter& character, int nanoId, bool grown);

// nano_growth.cpp

void ResetMoveChecks(CCharacter& character);  ///< a player moves otherwise from now on
