// Mistakes in a data folder and a match that the server takes without a word.
#pragma once

#include "engine/object.h"

#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace host {

struct MatchDescription;

/// One line for each, with the file that has to be mended. `classes` are those of the module. Throws TextFileError when
/// a table in tables/ can't be read: nothing in there would count.
std::vector<std::string> FindMistakes(const std::filesystem::path& data, const MatchDescription& match,
                                      std::span<const ClassDef* const> classes);

}  // namespace host
