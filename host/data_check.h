// Mistakes in a data folder and a match that the server takes without a word.
#pragma once

#include "engine/host_table.h"
#include "engine/object.h"
#include "host/data_files.h"

#include <filesystem>
#include <functional>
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

/// The level that is played, which the table of maps names.
std::optional<NamedText> FindLevel(const std::filesystem::path& data, const MatchDescription& match);

/// How a message about an object of the level begins, by the object's name: "arena.txt:12: ", without the line when
/// several objects have the name.
using ObjectPlaces = std::map<std::string, std::string, std::less<>>;
ObjectPlaces FindObjects(const NamedText& level);

}  // namespace host
