// Searches in host tables that know the meaning of columns. A row that wasn't found is false.
#pragma once

#include "engine/host_table.h"

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

HostRow GetCurrentMapRow();  ///< in the map table; false without the table

// The table may be null, as it is when the hosting server has none.

/// Item abilities: 0 for `a`, `b` or `d` and -1 for `c` fit everything, and so do levels of 0 in the table.
HostRow FindRowMatch(const HostTable* table, int id, int a, int b, int c, int d, int level);
HostRow FindRowByKey2(const HostTable* table, int map, int difficulty);                  ///< AI maps
HostRow FindRowInRange(const HostTable* table, int id, int value);                       ///< Nano health, by players
HostRow FindRowCovering(const HostTable* table, int value);                              ///< first nanos, by players
HostRow FindRowByMask(const HostTable* table, std::uint32_t mask, std::uint32_t flags);  ///< magic options
HostRow GetRowAtIfKeys(const HostTable* table, int index, int map, int stage);           ///< bonus missions

/// What a match can't do without: a line for each table that isn't there.
void ReportMissingTables(std::initializer_list<int> tables);
/// And one for a table that lacks rows for some numbers of players.
void ReportMissingPlayerCounts(int table, HostRow (*find)(const HostTable* table, int players));

int FindReplacement(const HostTable* table, int weaponId);  ///< of a weapon, or -1
bool IsReplacement(const HostTable* table, int weaponId);

std::string FindNamedString(const HostTable* table, int key, std::string_view otherwise);

/// Applies a row of Nano health.
void ApplyRowModifier(HostRow row, bool keep, int& health, int& maximumHealth);

/// Turns a map kind and the room's difficulty into the key of stage rows; 101 for a map kind that has none.
int StageRowKey(int mapKind, int difficulty);
