// Invisible models of the weapons in the bots' hands, whose animations say when a blow hits.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// Milliseconds from the start of that animation of the weapon. They are looked up once.
std::span<const std::uint32_t> GetStrikeTimes(std::uint16_t weaponId, std::string_view animation);
void ForgetWeaponModels();  ///< with the world
void RemoveWeaponModels();  ///< with the match
