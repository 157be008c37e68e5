/*
 * Reads the weapons from one readable table into a map by their index. Text fetches a field,
 * Number turns it into a float, and ReadClientWeapons builds the records from both.
 */
#include "host/client_weapons.h"

#include "data/lta.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace host {

namespace {

std::string Text(const CLTAElement& weapon, std::string_view key) {
    const CLTAElement* const field = FindLTAChild(weapon, key);
    const CLTAElement* const value = field ? field->Value(1) : nullptr;
    // A field that is missing or has no value gives an empty text, which strtof in Number reads as
    // 0.
    return value ? std::string(value->Text()) : "";
}

float Number(const CLTAElement& weapon, std::string_view key) {
    return std::strtof(Text(weapon, key).c_str(), nullptr);
}

}  // namespace

std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    CLTADocument document;
    std::map<int, ClientWeapon> weapons;
    // A text that can't be parsed gives an empty map, not an error.
    if (!ParseLTAText(text, document)) return weapons;
    for (const CLTAElement* const weapon : CollectLTAChildren(document.Root(), "Weapon")) {
        // If two records share an index the later one stays. Pellets are at least 1, and the range
        // is turned from metres into centimetres.
        weapons[static_cast<int>(Number(*weapon, "WeaponIndex"))] = {
            .name = Text(*weapon, "WeaponName"),
            .damage = static_cast<int>(Number(*weapon, "AmmoDamage")),
            .pellets = std::max(1, static_cast<int>(Number(*weapon, "ShotsPerAmmo"))),
            .magazine = static_cast<int>(Number(*weapon, "AmmoPerMagazine")),
            .range = Number(*weapon, "Range") * 100,
            .interval = static_cast<std::uint32_t>(Number(*weapon, "ContinuousShotInterval")),
            .slot = static_cast<int>(Number(*weapon, "TargetSlot"))};
    }
    return weapons;
}

}  // namespace host
