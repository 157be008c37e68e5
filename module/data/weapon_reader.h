// Fills a weapon's record from its list in the table file.
#pragma once

#include "data/record_reader.h"
#include "data/weapon_bute.h"

void ReadWeapon(RecordReader& from, WeaponBute& weapon);

/// The part of it that fills motions, reactions, directions and decals, which have several values each.
void ReadWeaponEntries(RecordReader& from, WeaponBute& weapon);
