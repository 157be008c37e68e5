/*
 * Finds rows of host tables by what their columns hold, and turns some of those rows into ids,
 * texts or health. The searches give a null table the same answer as a failed search, an empty row
 * that counts as false, so callers need one check for both. Where several rows would fit, the
 * order of the rows in the table matters.
 */
#include "data/table_searches.h"

#include "data/host_tables.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/numbers.h"
#include "shell/utils.h"

#include <algorithm>

HostRow GetCurrentMapRow() {
    const HostTable* const maps = g_pServer->GetHostTable(kMapTable);
    return maps ? maps->GetRowAt(GetCurrentMapIndex()) : HostRow();
}

HostRow FindRowMatch(const HostTable* table, int id, int a, int b, int c, int d, int level) {
    if (!table || id == 0) return {};
    // Rows for level 7 serve all higher levels too: level 9 finds a row of level 7, or one of
    // level 0.
    level = std::min(level, 7);
    return table->FindRow([=](HostRow row) {
        // The wildcards differ by column. A 0 for `a` or `b` fits any row, but a 0 in the row
        // doesn't fit a caller's other value. For `c` the wildcard is -1 on both sides, so 0 is an
        // ordinary value there. For `d` it is 0 on both sides.
        return row.Int(0) == id && (a == 0 || row.Int(1) == a) && (b == 0 || row.Int(2) == b) &&
               (c == -1 || row.Int(3) == -1 || row.Int(3) == c) && (d == 0 || row.Int(4) == 0 || row.Int(4) == d) &&
               (row.Int(6) == 0 || row.Int(6) == level);
    });
}

HostRow FindRowByKey2(const HostTable* table, int map, int difficulty) {
    if (!table) return {};
    return table->FindRow([=](HostRow row) { return row.Int(2) == map && row.Int(4) == difficulty; });
}

HostRow FindRowInRange(const HostTable* table, int id, int value) {
    if (!table) return {};
    // Both ends belong to the range: a row of 4, 2, 8 fits id 4 with the values 2 to 8.
    return table->FindRow([=](HostRow row) { return row.Int(0) == id && row.Int(1) <= value && value <= row.Int(2); });
}

HostRow FindRowCovering(const HostTable* table, int value) {
    if (!table) return {};
    return table->FindRow([=](HostRow row) { return row.Int(0) <= value && value <= row.Int(1); });
}

void ReportMissingTables(std::initializer_list<int> tables) {
    for (const int table : tables)
        if (!g_pServer->GetHostTable(table))
            PrintLog(PrintLevel::Error, "Host table %d is missing, which the match needs", table);
}

void ReportMissingPlayerCounts(int id, HostRow (*find)(const HostTable* table, int players)) {
    const HostTable* const table = g_pServer->GetHostTable(id);
    std::string missing;
    // Without the table the loop doesn't run, so its absence is left to ReportMissingTables and
    // not told as a list of all counts.
    for (int players = 2; table && players <= kMaxPlayers; ++players)
        if (!find(table, players)) missing += (missing.empty() ? "" : ", ") + std::to_string(players);
    if (!missing.empty()) PrintLog(PrintLevel::Error, "Host table %d has no row for %s players", id, missing);
}

HostRow FindRowByMask(const HostTable* table, std::uint32_t mask, std::uint32_t flags) {
    // The flags only decide whether there is a search at all. The rows are then compared with the
    // mask alone.
    if (!table || (flags & mask) == 0) return {};
    return table->FindRow([=](HostRow row) { return (static_cast<std::uint32_t>(row.Int(0)) & mask) != 0; });
}

HostRow GetRowAtIfKeys(const HostTable* table, int index, int map, int stage) {
    const HostRow row = table ? table->GetRowAt(index) : HostRow();
    // An empty row reads as zeros and so passes for map 0 and stage 0, but what goes back is still
    // that empty row.
    return row.Int(0) == map && row.Int(1) == stage ? row : HostRow();
}

int FindReplacement(const HostTable* table, int weaponId) {
    const HostRow row = table ? table->FindRowById(static_cast<std::int16_t>(weaponId)) : HostRow();
    // Read as unsigned, so that -1 can only mean that there is no row: a stored -1 comes back as
    // 65535.
    return row ? static_cast<std::uint16_t>(row.Int(1)) : -1;
}

bool IsReplacement(const HostTable* table, int weaponId) {
    const int id = static_cast<std::int16_t>(weaponId);
    return table && table->FindRow([=](HostRow row) { return row.Int(1) == id; });
}

std::string FindNamedString(const HostTable* table, int key, std::string_view otherwise) {
    const HostRow row = table ? table->FindRowById(key) : HostRow();
    return row ? row.Text(1) : std::string(otherwise);
}

void ApplyRowModifier(HostRow row, bool keep, int& health, int& maximumHealth) {
    if (!row) return;
    // Mode 1 without `keep` sets both values anew: base 1000 and added 200 give 1200 of 1200.
    // Otherwise modes 0 to 2 add to both, and mode 0 also lifts health to the floor: 300 of 500
    // with 100 added is 400 of 600, and a floor of 800 makes that 800 of 800. Other modes change
    // nothing.
    const int mode = row.Int("mode"), floor = row.Int("floor_health"), added = row.Int("added_health");
    if (mode == 1 && !keep) {
        health = maximumHealth = CappedSum(added, row.Int("base_health"));
    } else if (mode >= 0 && mode <= 2) {
        maximumHealth = CappedSum(maximumHealth, added);
        health = CappedSum(health, added);
        if (mode == 0 && health < floor) health = maximumHealth = floor;
    }
}

int StageRowKey(int mapKind, int difficulty) {
    struct Entry {
        int mapKind, firstKey;
    };
    // Each map kind has a block of keys, and the difficulty counts within it: kind 13 with
    // difficulty 2 gives 9 + 2 = 11. The blocks are 3 keys wide, but that of kind 20 has 5, from
    // 21 to 25. The difficulty isn't checked against the width, so a new entry needs a block wide
    // enough for its difficulties.
    constexpr Entry kEntries[] = {{0, 0}, {3, 3}, {9, 6}, {13, 9}, {15, 12}, {18, 15}, {19, 18}, {20, 21}, {21, 26}};
    const auto entry = std::ranges::find(kEntries, mapKind, &Entry::mapKind);
    return entry == std::end(kEntries) ? 101 : CappedSum(entry->firstKey, difficulty);
}
