// Host tables as text files. The first line names the columns and what they hold; every further line is a row:
//
//     id:i  name:t  range:f  weapons:i[]  skin_1..3:t
//     1     "Old rifle"  80.5  10,11,12  a.dtx  b.dtx
//     2     Knife
//         skin_3 c.dtx    # an indented line sets columns by name, or goes on with more numbers
//
// i is a whole number, f a real one, t a text; i[] and t[] are lists with commas between. Columns that a row doesn't
// mention are 0 or empty. The column names may go on in indented lines, too.
#pragma once

#include "engine/host_table.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

/// Throws TextFileError.
HostTable ParseHostTable(std::string_view text, std::string_view fileName);

/// Throws TextFileError.
std::vector<std::string> ReadColumnNames(const std::filesystem::path& file);

/// With which a table's file name begins; nothing for other files.
std::optional<int> TableNumber(const std::filesystem::path& path);
/// Empty when the folder doesn't have it.
std::filesystem::path FindTableFile(const std::filesystem::path& folder, int number);

/// All tables of a folder by their number, with which their file names begin: "061_item_abilities.txt". A table without
/// rows is left out: to the module that means that the server doesn't have it. Throws TextFileError.
std::map<int, HostTable> ReadHostTables(const std::filesystem::path& folder);

}  // namespace host
