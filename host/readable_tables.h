// The module's own tables as people write them: the texts in a data folder's butes/.
#pragma once

#include "data/lta.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace host {

/// Without such a file the table is empty.
CLTADocument ReadReadableTable(const std::filesystem::path& file);

std::string FieldText(const CLTAElement& record, std::string_view key);  ///< its first value
float FieldNumber(const CLTAElement& record, std::string_view key);      ///< 0 when there is none

}  // namespace host
