// What the abilities of a player's items are worth.
#pragma once

#include "engine/host_table.h"

class CPlayerObj;

/// The ability's row for so many items; without a number, the one that fits any number of them.
HostRow GetItemAbility(int ability, int level = 0);
/// The ability's row for as many items as the player has of it. False without such an item.
HostRow FindItemAbility(CPlayerObj& player, int ability, bool anyLevel = false);
