// Mistakes in a data folder and a match that the server takes without a word.
#pragma once

#include "engine/host_table.h"
#include "engine/object.h"
#include "host/data_files.h"

#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace host {

struct MatchDescription;

/// One line for each, with the file that has to be mended. `tables` are those of the folder, `classes` those of the
/// module. `sample` is the folder that has all scripts, and all columns of tables, that the module reads.
std::vector<std::string> FindMistakes(const std::filesystem::path& data, const std::filesystem::path& sample,
                                      const std::map<int, HostTable>& tables, const MatchDescription& match,
                                      std::span<const ClassDef* const> classes);

/// The level of a map, which the table of maps names.
std::optional<NamedText> FindLevel(const std::filesystem::path& data, int map);

/// Where an object of the level gets its name, 0 when there is none.
int FindObjectLine(const NamedText& level, const std::string& name);

}  // namespace host
