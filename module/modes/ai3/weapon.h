// The base of the weapons of tower and canyon.
#pragma once

#include "ai/weapon.h"

class AI3Weapon : public AIWeaponEx {};
