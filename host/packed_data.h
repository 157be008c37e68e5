// The files that the server can't read as they stand in a data folder: tables, scripts, ways and navigation meshes. The
// build packs those of the sample; those of any other data folder are packed before a match.
#pragma once

#include <filesystem>

namespace host {

/// Packs what has changed since last time, with the programs that lie in the folder `programs`, and answers where the
/// packed files are. What is wrong in one of the files is told on the standard error. Throws std::runtime_error.
std::filesystem::path PackData(const std::filesystem::path& data, const std::filesystem::path& programs);

}  // namespace host
