/*
 * Reads the server's option file, hands its values to the check options and then complains about
 * the mistakes found in it. The mistakes are gathered last, after the options have read their
 * keys. The ping interval is read from the same file whenever it is asked for.
 */
#include "cheat/game_option.h"

#include "cheat/checks.h"
#include "cheat/options.h"
#include "data/ini_reader.h"
#include "data/record_reader.h"
#include "shell/globals.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace {

constexpr const char* kFile = ".\\GameOption.ini";

// Somebody may be writing the file at the moment.
constexpr int kMostTries = 6;
constexpr std::chrono::milliseconds kTimeBetweenTries(200);

}  // namespace

CGameOption& CGameOption::GetInstance() {
    static CGameOption object;
    return object;
}

bool CGameOption::Load() {
    CIniReader& file = CIniReader::GetInstance();
    for (int tries = 1; !file.Load(kFile); ++tries) {
        // The sixth failure gives up without another pause, so the pauses add up to one second at
        // most.
        if (tries == kMostTries || g_pServer->OpenDataFile(kFile)) return false;  // an empty one stays empty
        std::this_thread::sleep_for(kTimeBetweenTries);
    }
    m_nVersion = file.GetInt("Common", "version");
    // Stops at the first option that fails; the ones after it aren't loaded.
    const bool areLoaded = std::ranges::all_of(GetCheckOptions(), [](ICheckHack* option) { return option->Load(); });
    GetPingInterval();  // so that the file's mistakes don't include it
    TableReport report("GameOption.ini");
    for (const auto& [line, mistake] : file.FindMistakes()) report.Complain(line, mistake);
    return areLoaded;
}

int CGameOption::GetPingInterval() const {
    // A missing entry gives 10000, and anything below 5000 is raised to that.
    return std::max(CIniReader::GetInstance().GetInt("ping", "pingInterval", 10000), 5000);
}
