// What the guns and knives of computer players do.
#pragma once

#include <array>

struct WeaponBute;

float GetDamageAt(const WeaponBute& weapon, float metres);  ///< of one bullet, before the next one
/// The tables of computer players know three parts of the body, and the weapons many more.
float GetPartFactor(const std::array<float, 30>& factors, int hitPart);
