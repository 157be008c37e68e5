// A server whose files a test writes, and whose log it reads.
#pragma once

#include "tests/support/match_fixture.h"
#include "tests/support/packed_tables.h"

#include <unistd.h>
#include <algorithm>
#include <filesystem>
#include <fstream>

class ServerFixture : public MatchFixture {
protected:
    // The folders and the options file must be in place before a derived fixture or a test starts
    // the server.
    ServerFixture() {
        engine.SetDataFolders({folder, PackedTables()});
        engine.SetSharedPrefix(sharedPrefix);
        WriteFile("GameOption.ini", "[Common]\nversion=1\n");  // the server would wait for it
        engine.onPrint = [this](PrintLevel, std::string_view text) { log.emplace_back(text); };
    }
    ~ServerFixture() override {
        // The callback writes to the log of this object, which is destroyed before the engine in
        // the base class, so it has to be taken off first.
        engine.onPrint = nullptr;
        engine.SetSharedPrefix("");  // releases what it shares
        std::filesystem::remove_all(folder);
        std::filesystem::remove_all("/dev/shm/" + sharedPrefix + "-" + std::to_string(getuid()));
    }

    void WriteFile(const std::filesystem::path& name, std::string_view content) const {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream(folder / name, std::ios::binary) << content;
    }
    // Compares whole log entries, so a longer entry that merely contains the text doesn't count.
    auto CountLogged(std::string_view line) const { return std::ranges::count(log, line); }

    // The process number keeps test runs at the same time apart. The folder below is built from
    // this name, so this member must be declared first.
    const std::string sharedPrefix = "server-test-" + std::to_string(getpid());
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / sharedPrefix;
    std::vector<std::string> log;
};
