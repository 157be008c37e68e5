// All data tables together.
#pragma once

#include <cstddef>
#include <span>

/// False when a table is missing or wrong, which is printed. The rest isn't loaded then.
bool LoadAllTables();
void ClearAllTables();  ///< at the server's end

/// Tables whose bytes clients and server compare.
enum TableKind {
    kTableBotNames = 1,
    kTableCharacterTypes = 4,
    kTableBasicPlayerInfo = 5,
    kTableExperience = 7,
    kTableGamePoints = 8,
    kTableMaps = 11,
    kTableMissions = 12,
    kTableModelNodes = 13,
    kTablePrivateItems6 = 14,  ///< item models of the character type with "ButeType" 6
    kTablePublicItems = 15,
    kTablePrivateItems5 = 17,  ///< and with 5
};

/// All records of a table, empty when it isn't loaded. Bytes beyond them count as zeros.
std::span<const std::byte> GetTableMemory(int kind);
