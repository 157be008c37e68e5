// Scripts of a test's own, which take the place of the sample's: a data folder for the engine, before all others.
//
//     OwnScripts scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut", "AI2_MAXROUND_EASY <- 2;"}};
//     engine.SetDataFolders({scripts.folder, PackedTables(), "sample"});
#pragma once

#include "script/scramble.h"
#include "tests/support/packed_tables.h"

#include <unistd.h>

#include <initializer_list>
#include <utility>

struct OwnScripts {
    OwnScripts(std::initializer_list<std::pair<std::string, std::string>> scripts) {
        for (const auto& [name, text] : scripts) Add(name, text);
    }
    /// Before the server starts.
    void Add(const std::string& name, std::string_view text) const {
        const CIniReader settings = ReadSampleSettings();
        const ScriptCipher cipher = ParseScriptCipher(settings.GetString("GameMgmt", "ScriptKey"),
                                                      settings.GetString("GameMgmt", "ScriptLetters"));
        const std::filesystem::path path = folder / (name + ".enc");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << ScrambleScript(text, cipher);
    }
    ~OwnScripts() { std::filesystem::remove_all(folder); }
    OwnScripts(const OwnScripts&) = delete;
    OwnScripts& operator=(const OwnScripts&) = delete;

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("scripts-" + std::to_string(getpid()));
};
