// Matches against monsters, for everybody outside their rules.
#pragma once

#include "shell/numbers.h"

#include <cstdint>

void SendAIModeNotice(int slot);  ///< of unlimited ammunition, to a player or, with -1, to all

/// Weapon id of a rocket launcher with rules of its own. The scripts name it.
extern std::uint16_t g_nSpecialRpgKnifeWeapon;
