// The tables of the sample, as the build has packed them: a data folder for servers that tests start.
#pragma once

#include "data/ini_reader.h"
#include "tests/support/read_file.h"
#include "tools/pack_tables/pack.h"

#include <filesystem>
#include <string>

inline std::filesystem::path PackedTables() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "packed";
}

inline CIniReader ReadSampleSettings() {
    CIniReader settings;
    settings.Parse(ReadFile(PackedTables() / "Setting.ini"), CIniReader::Echo::Off);
    return settings;
}

/// A table of a test's own, with the key of the sample, whose other tables the server loads as well.
inline std::string PackLikeSample(std::string_view text) {
    const auto packed = PackText(text, ParsePackKey(ReadSampleSettings().GetString("GameMgmt", "TableKey")));
    return {reinterpret_cast<const char*>(packed.data()), packed.size()};
}
