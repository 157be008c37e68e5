// What the bookings of a kill share. Only for them.
#pragma once

#include "character/character.h"

/// Counters of weapons and of head kills.
void CountByWeapon(CCharacter& killer, const KillRecord& kill);
/// Experience and game points for so many kills.
void PayKills(const CCharacter& killer, const KillRecord& kill, int count);
/// What the way of killing earns: head kills, streaks, knives, grenades.
void RewardSkill(CCharacter& killer, const KillRecord& kill);
