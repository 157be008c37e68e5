/*
 * Loads the game options from an ini file in a folder named after the process, and checks the
 * values with and without that file.
 */
#include "data/game_option.h"

#include "tests/support/match_fixture.h"

#include <unistd.h>
#include <fstream>

namespace {

struct GameOption : MatchFixture {};

TEST_F(GameOption, FollowsTheFile) {
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("options-test-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    engine.SetDataFolders({folder});
    CGameOption& options = CGameOption::GetInstance();
    EXPECT_FALSE(options.Load());
    EXPECT_EQ(options.GetPingInterval(), 10000);

    // The interval has a floor of 5000, so 1000 is raised and 7500 stays; without a file it is
    // 10000.
    for (const auto& [text, interval] : {std::pair("1000", 5000), {"7500", 7500}}) {
        std::ofstream(folder / "GameOption.ini") << "[Common]\nversion = 3\n[Ping]\nPingInterval = " << text << "\n";
        options.Load();
        EXPECT_EQ(options.GetVersion(), 3);
        EXPECT_EQ(options.GetPingInterval(), interval);
    }
    std::filesystem::remove_all(folder);
}

}  // namespace
