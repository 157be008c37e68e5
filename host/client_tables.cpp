#include "host/client_tables.h"

#include "data/lta.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace host {

namespace {

std::string Text(const CLTAElement& record, std::string_view key) {
    const CLTAElement* const field = FindLTAChild(record, key);
    const CLTAElement* const value = field ? field->Value(1) : nullptr;
    return value ? std::string(value->Text()) : "";
}

float Number(const CLTAElement& record, std::string_view key) {
    return std::strtof(Text(record, key).c_str(), nullptr);
}

/// False without such a file.
bool ReadTable(const std::filesystem::path& file, CLTADocument& table) {
    std::ifstream stream(file, std::ios::binary);
    return ParseLTAText(std::string{std::istreambuf_iterator<char>(stream), {}}, table);
}

}  // namespace

std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& folder) {
    CLTADocument document;
    std::map<int, ClientWeapon> weapons;
    if (!ReadTable(folder / "butes/bf005-weapons.txt", document)) return weapons;
    for (const CLTAElement* const weapon : CollectLTAChildren(document.Root(), "Weapon")) {
        constexpr int kKnife = 7;
        const bool isMelee = Number(*weapon, "WeaponClass") == kKnife;
        weapons[static_cast<int>(Number(*weapon, "WeaponIndex"))] = {
            .name = Text(*weapon, "WeaponName"),
            .damage = static_cast<int>(Number(*weapon, isMelee ? "KnifeNormalAmmoDamage" : "AmmoDamage")),
            .pellets = std::max(1, static_cast<int>(Number(*weapon, "ShotsPerAmmo"))),
            .magazine = static_cast<int>(Number(*weapon, "AmmoPerMagazine")),
            .range = Number(*weapon, "Range") * 100,
            .interval = static_cast<std::uint32_t>(Number(*weapon, "ContinuousShotInterval")),
            .slot = static_cast<int>(Number(*weapon, "TargetSlot")),
            .isMelee = isMelee,
            .stiffens = Number(*weapon, "StiffEffectDuration") > 0};
    }
    return weapons;
}

int ReadMapKind(const std::filesystem::path& folder, int map) {
    CLTADocument document;
    if (ReadTable(folder / "butes/bf009-maps.txt", document))
        for (const CLTAElement* const record : CollectLTAChildren(document.Root(), "Map"))
            if (static_cast<int>(Number(*record, "MapIndex")) == map)
                return static_cast<int>(Number(*record, "MapRuleSubType"));
    return 0;
}

}  // namespace host
