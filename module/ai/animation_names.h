// Which animation of a model belongs to what a monster does. Empty for none.
#pragma once

#include <cstdint>
#include <string>

std::string GetAIAnimationName(int animation, std::uint16_t weaponId, bool withoutWeapon, bool jump = false);
std::string GetWaveAIAnimationName(int animation, std::uint16_t weaponId, std::uint8_t mode);

void StartAICombo();  ///< at the start of a match: blows with a knife come in pairs of the same kind
