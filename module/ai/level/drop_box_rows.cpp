// The table of supply boxes becomes the groups that AIDropBoxHandler keeps.

#include "ai/level/drop_box_handler.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

/// Their places are the kinds, from 1.
constexpr const char* kKindNames[] = {"MainWeapon", "SubWeapon", "HpCapsule",     "Ammo",     "Grenade",
                                      "Heal",       "Random",    "SpecialWeapon", "AirStrike"};

// Only logs. The caller decides what follows: an unknown kind or spot is skipped and the reading
// goes on, while an unknown weapon ends the list of items.
void Report(HostRow row, std::string_view what, std::string_view name) {
    PrintLog(PrintLevel::Error, "Host table %d, boxes with the event key %d: there is no %s \"%s\"",
             int{kDropBoxGroupTable}, row.Int("event_key"), what, name);
}

// A name's place in kKindNames plus 1 is its kind, so "Ammo", the fourth, becomes 4. The order of
// the names is kept, because ReadItems judges the items by the first kind alone.
void ReadKinds(HostRow row, BoxGroup& group) {
    for (const std::string& name : row.Texts("kinds")) {
        const auto kind = std::ranges::find(kKindNames, std::string_view(name));
        if (kind != std::end(kKindNames))
            group.kinds.push_back(static_cast<BoxKind>(kind - std::begin(kKindNames) + 1));
        else
            Report(row, "kind of box", name);
    }
}

// The names are looked up while the table loads, so the objects must exist in the level by then.
void ReadSpots(HostRow row, BoxGroup& group) {
    for (const std::string& name : row.Texts("spots")) {
        if (const HOBJECT spot = FindFirstObject(name))
            group.spots.push_back({spot, name});
        else
            Report(row, "object", name);
    }
}

/// False where an item is no weapon: what follows it doesn't count.
bool ReadItems(HostRow row, BoxGroup& group) {
    for (const std::int32_t item : row.Ints("items")) {
        // Needs at least one kind, which ReadGroup checks before the call. Items of an air strike
        // are taken as they are, without a look at the weapon table.
        if (group.kinds.front() == kBoxAirStrike) {
            group.specials.push_back(item);
            continue;
        }
        const WeaponBute* const weapon = GetWeaponBute(static_cast<std::uint16_t>(item));
        if (!weapon) {
            Report(row, "weapon", std::to_string(item));
            return false;
        }
        // A group of special weapons keeps each weapon whatever its slot. In other groups the slot
        // picks the list, and a weapon in none of the three slots is left out without ending the
        // reading.
        if (group.kinds.front() == kBoxSpecialWeapon)
            group.specials.push_back(item);
        else if (weapon->TargetSlot == kTargetSlotPrimary)
            group.mainWeapons.push_back(item);
        else if (weapon->TargetSlot == kTargetSlotSecondary)
            group.subWeapons.push_back(item);
        else if (IsThrowableSlot(*weapon))
            group.grenades.push_back(item);
    }
    return true;
}

BoxGroup ReadGroup(HostRow row) {
    // The count is drawn once, as the row is read, and stays with the group. A count_max below
    // count_min is raised to it: 3 and 0 give 3.
    const int minimum = row.Int("count_min");
    BoxGroup group{.level = row.Int("level"),
                   .spawnTime = row.Int("spawn_time"),
                   .count = GetRandomInt(minimum, std::max(minimum, row.Int("count_max"))),
                   .eventKey = static_cast<std::uint32_t>(row.Int("event_key"))};
    ReadKinds(row, group);
    ReadSpots(row, group);
    // After an unknown weapon the group still goes back with its kinds, its spots and the items
    // before that one, but the values and extras below keep their defaults.
    if (group.kinds.empty() || !ReadItems(row, group)) return group;
    group.valueA = row.Real("value_a");
    group.valueB = row.Real("value_b");
    group.extra1 = static_cast<std::uint32_t>(row.Int("extra_1"));
    group.extra2 = static_cast<std::uint32_t>(row.Int("extra_2"));
    return group;
}

}  // namespace

void AIDropBoxHandler::LoadBoxGroups() {
    const HostTable* const table = g_pServer->GetHostTable(kDropBoxGroupTable);
    // Groups that are there already are never doubled by a second call. If no row has matched so
    // far, a later call reads the table again.
    if (!m_Groups.empty() || !table) return;
    for (int i = 0; i < table->GetRowCount(); ++i) {
        const HostRow row = table->GetRowAt(i);
        if (row.Int("map") != GetCurrentMapIndex() || row.Int("stage") != GetRoomInfo()->nStage) continue;
        // A group without a single known kind is dropped, so code that takes the first kind of a
        // kept group finds one.
        if (BoxGroup group = ReadGroup(row); !group.kinds.empty()) m_Groups.push_back(std::move(group));
    }
}
