#include "host/client_tables.h"

#include "host/readable_tables.h"

#include <algorithm>
#include <cmath>

namespace host {

namespace {

/// Those without a trigger to hold down name shots in a minute only.
std::uint32_t ReadInterval(const CLTAElement& weapon) {
    const float held = FieldNumber(weapon, "ContinuousShotInterval"), shots = FieldNumber(weapon, "ShotsPerMinute");
    return static_cast<std::uint32_t>(held > 0 || shots <= 0 ? held : std::ceil(60'000 / shots));
}

}  // namespace

std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& folder) {
    const CLTADocument document = ReadReadableTable(folder / "butes/bf005-weapons.txt");
    std::map<int, ClientWeapon> weapons;
    for (const CLTAElement* const weapon : CollectLTAChildren(document.Root(), "Weapon")) {
        constexpr int kKnife = 7;
        const bool isMelee = FieldNumber(*weapon, "WeaponClass") == kKnife;
        weapons[static_cast<int>(FieldNumber(*weapon, "WeaponIndex"))] = {
            .name = FieldText(*weapon, "WeaponName"),
            .damage = static_cast<int>(FieldNumber(*weapon, isMelee ? "KnifeNormalAmmoDamage" : "AmmoDamage")),
            .pellets = std::max(1, static_cast<int>(FieldNumber(*weapon, "ShotsPerAmmo"))),
            .magazine = static_cast<int>(FieldNumber(*weapon, "AmmoPerMagazine")),
            .range = FieldNumber(*weapon, "Range") * 100,
            .falloff = FieldNumber(*weapon, "DamageFactorByDistance"),
            .interval = ReadInterval(*weapon),
            .slot = static_cast<int>(FieldNumber(*weapon, "TargetSlot")),
            .isMelee = isMelee,
            .stiffens = FieldNumber(*weapon, "StiffEffectDuration") > 0};
    }
    return weapons;
}

int ReadMapKind(const std::filesystem::path& folder, int map) {
    const CLTADocument document = ReadReadableTable(folder / "butes/bf009-maps.txt");
    for (const CLTAElement* const record : CollectLTAChildren(document.Root(), "Map"))
        if (static_cast<int>(FieldNumber(*record, "MapIndex")) == map)
            return static_cast<int>(FieldNumber(*record, "MapRuleSubType"));
    return 0;
}

}  // namespace host
