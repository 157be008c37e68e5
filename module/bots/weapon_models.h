// Invisible models of the weapons in the bots' hands, whose animations say when a blow hits.
#pragma once

#include "engine/types.h"

#include <cstdint>

HOBJECT GetOrCreateWeaponModel(std::uint16_t weaponId);  ///< null for a weapon without record
void ForgetWeaponModels();                               ///< with the world
void RemoveWeaponModels();                               ///< with the match
