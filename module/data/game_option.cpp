/*
 * Loads the options file into the shared CIniReader and keeps only the version; the ping interval
 * is looked up there at each call.
 */
#include "data/game_option.h"

#include "cheat/checks.h"
#include "cheat/options.h"
#include "data/ini_reader.h"

#include <algorithm>

CGameOption& CGameOption::GetInstance() {
    static CGameOption object;
    return object;
}

bool CGameOption::Load() {
    CIniReader& file = CIniReader::GetInstance();
    if (!file.Load(".\\GameOption.ini")) return false;
    m_nVersion = file.GetInt("Common", "version");
    // Stops at the first check that fails, so those behind it are not loaded.
    return std::ranges::all_of(GetCheckOptions(), [](ICheckHack* option) { return option->Load(); });
}

int CGameOption::GetPingInterval() const {
    // A missing key gives 10000, while 3000 is raised to 5000.
    return std::max(CIniReader::GetInstance().GetInt("ping", "pingInterval", 10000), 5000);
}
