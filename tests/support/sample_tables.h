// Host tables with rows of a test's own, under the names that the sample gives their columns:
//
//     engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "6 1 1 -1 0 0 1 5 0 0\n"));
#pragma once

#include "data/host_tables.h"
#include "host/host_tables.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <utility>

/// The file is one of the sample's tables, or has its whole path.
inline HostTable MakeTable(const std::filesystem::path& sampleFile, const std::string& rows) {
    std::ifstream file("sample/tables" / sampleFile);
    std::string text;
    bool hasColumns = false;
    for (std::string line; std::getline(file, line); text += line + '\n') {
        const bool goesOn = line.empty() || line[0] == '#' || line[0] == ' ';
        if (!goesOn && std::exchange(hasColumns, true)) break;  // the sample's own rows
    }
    return host::ParseHostTable(text + rows, sampleFile.string());
}
