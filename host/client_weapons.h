// What a game client knows of weapons: the table lies on both sides.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>

namespace host {

struct ClientWeapon {
    std::string name;
    int damage = 0;   ///< of one pellet
    int pellets = 1;  ///< of one shot
    int magazine = 0;
    float range = 0;             ///< cm
    std::uint32_t interval = 0;  ///< milliseconds between shots
    int slot = 0;                ///< of the belt
};

/// By number, from the readable table. Empty when there is none.
std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& file);

}  // namespace host
