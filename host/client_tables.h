// What clients know of the tables, for made-up players. `folder` is the one of the sample.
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
    int reserve = 0;             ///< rounds that are carried besides
    int nanoReserve = 0;         ///< the same where there are mutants
    float range = 0;             ///< cm
    float falloff = 0;           ///< share of the damage that each metre costs
    std::uint32_t interval = 0;  ///< milliseconds between shots
    int slot = 0;                ///< of the belt
    bool isMelee = false;
    bool stiffens = false;  ///< the mutants who come near
};

/// By number. Empty without a table.
std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& folder);
/// By their kind, as in "hound" or "mechanical device".
std::map<int, std::string> ReadMonsterNames(const std::filesystem::path& folder);
int ReadMapKind(const std::filesystem::path& folder, int map);      ///< a MapKind
int ReadMapGameType(const std::filesystem::path& folder, int map);  ///< what the map is made for

}  // namespace host
