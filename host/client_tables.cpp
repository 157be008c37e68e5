/*
 * Reads weapons, monster names and map rules out of the data folder into plain values. Weapons and
 * maps come from the readable tables under "butes", monster names from three numbered tables under
 * "tables" that are joined by their ids. Nothing is kept between calls: each one reads its files
 * anew.
 */
#include "host/client_tables.h"

#include "data/host_tables.h"
#include "data/map_rule_types.h"
#include "host/host_tables.h"
#include "host/readable_tables.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <string_view>

namespace host {

namespace fs = std::filesystem;

namespace {

/// Without rows when the folder doesn't have it.
HostTable ReadTable(const fs::path& folder, int number) {
    const fs::path file = FindTableFile(folder / "tables", number);
    if (file.empty()) return HostTable(std::vector<std::string>());
    std::ifstream stream(file, std::ios::binary);
    return ParseHostTable(std::string(std::istreambuf_iterator<char>(stream), {}), file.string());
}

/// "SparkMole" becomes "spark mole".
std::string ToWords(std::string_view name) {
    // Each capital after the first letter starts a new word, so a run of them is pulled apart:
    // "AIBot" becomes "a i bot".
    std::string words;
    for (const char c : name) {
        const bool isCapital = c >= 'A' && c <= 'Z';
        if (isCapital && !words.empty()) words += ' ';
        words += isCapital ? static_cast<char>(c - 'A' + 'a') : c;
    }
    return words;
}

/// Those without a trigger to hold down name shots in a minute only.
std::uint32_t ReadInterval(const CLTAElement& weapon) {
    const float held = FieldNumber(weapon, "ContinuousShotInterval"), shots = FieldNumber(weapon, "ShotsPerMinute");
    // The interval of a held trigger wins when there is one. Otherwise 700 shots in a minute give
    // 60000 / 700 = 85.7, rounded up to 86 milliseconds. The test for shots <= 0 keeps the
    // division from running on zero.
    return static_cast<std::uint32_t>(held > 0 || shots <= 0 ? held : std::ceil(60'000 / shots));
}

int ReadOfMap(const std::filesystem::path& folder, int map, std::string_view field) {
    const CLTADocument document = ReadReadableTable(folder / "butes/bf009-maps.txt");
    // The first record with the number decides. A map that isn't in the table gives 0, which
    // callers can't tell from a field that holds 0.
    for (const CLTAElement* const record : FindLTALists(document.Root(), "Map"))
        if (static_cast<int>(FieldNumber(*record, "MapIndex")) == map)
            return static_cast<int>(FieldNumber(*record, field));
    return 0;
}

}  // namespace

std::map<int, ClientWeapon> ReadClientWeapons(const std::filesystem::path& folder) {
    const CLTADocument document = ReadReadableTable(folder / "butes/bf005-weapons.txt");
    std::map<int, ClientWeapon> weapons;
    for (const CLTAElement* const weapon : FindLTALists(document.Root(), "Weapon")) {
        constexpr int kKnife = 7, kPlenty = 1'000'000;
        const bool isMelee = FieldNumber(*weapon, "WeaponClass") == kKnife;
        const float reach = FieldNumber(*weapon, "KnifeNormalRange");  // an axe flies much farther than its blows go
        // Unlimited ammunition is a million rounds on top of both reserves, so that whoever counts
        // rounds needs no special case.
        const int unlimited = FieldNumber(*weapon, "UnlimitedAmmo") > 0 ? kPlenty : 0;
        // A later record with the same index replaces the earlier one. The table's ranges are in
        // metres, so a reach of 1.5 becomes 150 cm, and a weapon has at least one pellet even
        // where the field says 0.
        weapons[static_cast<int>(FieldNumber(*weapon, "WeaponIndex"))] = {
            .name = FieldText(*weapon, "WeaponName"),
            .damage = static_cast<int>(FieldNumber(*weapon, isMelee ? "KnifeNormalAmmoDamage" : "AmmoDamage")),
            .pellets = std::max(1, static_cast<int>(FieldNumber(*weapon, "ShotsPerAmmo"))),
            .magazine = static_cast<int>(FieldNumber(*weapon, "AmmoPerMagazine")),
            .reserve = unlimited + static_cast<int>(FieldNumber(*weapon, "MaxAmmo")),
            .nanoReserve = unlimited + static_cast<int>(FieldNumber(*weapon, "NanoMaxAmmo")),
            .range = (reach > 0 ? reach : FieldNumber(*weapon, "Range")) * 100,
            .falloff = FieldNumber(*weapon, "DamageFactorByDistance"),
            .interval = ReadInterval(*weapon),
            .slot = static_cast<int>(FieldNumber(*weapon, "TargetSlot")),
            .isMelee = isMelee,
            .stiffens = FieldNumber(*weapon, "StiffEffectDuration") > 0};
    }
    return weapons;
}

std::map<int, std::string> ReadMonsterNames(const std::filesystem::path& folder) {
    // Names come in two passes, and emplace keeps the first one given to a kind. So the class
    // names go before the weapons, which only fill the gaps.
    const HostTable types = ReadTable(folder, kAIObjectTypeTable), control = ReadTable(folder, kAIControlTable),
                    weapons = ReadTable(folder, kAIWeaponTable);
    std::map<int, std::string> names;
    for (int i = 0; i < types.GetRowCount(); ++i)
        if (const HostRow type = types.GetRowAt(i); !type.Text("class_name").empty()) {
            const std::string& name = type.Text("class_name");  // those of several kinds say nothing
            // The empty name still takes the kind's place, so the second pass can't name such a
            // kind after one weapon.
            names.emplace(type.Int("ai_kind"), name.ends_with("ServerObject") ? "" : ToWords(name));
        }
    // Those without a class of their own are told apart by their weapons.
    for (int i = 0; i < control.GetRowCount(); ++i) {
        const HostRow type = types.FindRowById(control.GetRowAt(i).Int("object_type_id"));
        const HostRow weapon = weapons.FindRowById(control.GetRowAt(i).Int("weapon_id"));
        // A control row whose type or weapon isn't found is passed over. If several rows share a
        // kind, the first weapon names it.
        if (type && weapon) names.emplace(type.Int("ai_kind"), ToWords(weapon.Text("first_name")));
    }
    return names;
}

int ReadMapKind(const std::filesystem::path& folder, int map) { return ReadOfMap(folder, map, "MapRuleSubType"); }

// For a map that isn't in the table this translates rule type 0.
int ReadMapGameType(const std::filesystem::path& folder, int map) {
    return MapRuleTypeToGameType(ReadOfMap(folder, map, "MapRuleType"));
}

}  // namespace host
