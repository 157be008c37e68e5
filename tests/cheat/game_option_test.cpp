/*
 * Loads option files through the one CGameOption instance and checks the values taken over and the
 * errors printed. The fixture makes a folder of its own and points the engine at it, and a test
 * writes its file there before calling Load. The instance outlives a test, so a test has to load
 * before it relies on a value.
 */
#include "cheat/game_option.h"

#include "tests/support/match_fixture.h"

#include <unistd.h>
#include <fstream>

namespace {

struct GameOption : MatchFixture {
    GameOption() {
        std::filesystem::create_directories(folder);
        engine.SetDataFolders({folder});
    }
    ~GameOption() override { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("options-test-" + std::to_string(getpid()));
};

TEST_F(GameOption, FollowsTheFile) {
    CGameOption& options = CGameOption::GetInstance();
    // There is no file yet: Load reports that, and the interval has its default.
    EXPECT_FALSE(options.Load());
    EXPECT_EQ(options.GetPingInterval(), 10000);

    // An interval below 5000 is raised to that, so 1000 becomes 5000, while 7500 is kept.
    for (const auto& [text, interval] : {std::pair("1000", 5000), {"7500", 7500}}) {
        std::ofstream(folder / "GameOption.ini") << "[Common]\nversion = 3\n[Ping]\nPingInterval = " << text << "\n";
        options.Load();
        EXPECT_EQ(options.GetVersion(), 3);
        EXPECT_EQ(options.GetPingInterval(), interval);
    }
}

/// Or a check that somebody has switched on doesn't run, and nobody knows why.
TEST_F(GameOption, MistakesAreNamed) {
    std::vector<std::string> log;
    engine.onPrint = [&](PrintLevel level, std::string_view text) {
        if (level == PrintLevel::Error) log.emplace_back(text);
    };
    std::ofstream(folder / "GameOption.ini") << "[speedhack]\r\naktive = 1\r\nactive = yes\r\nallowDistance = 1.5\r\n"
                                                "[speed hack]\nactive = 1\nkickUser = 1\n"
                                                "[EditHack]\nTARGET0 = \"never closed\nlimitCount 5\n";
    CGameOption::GetInstance().Load();
    EXPECT_EQ(log, (std::vector<std::string>{
                       "GameOption.ini:2: [speedhack] doesn't read \"aktive\"",
                       "GameOption.ini:3: \"active\" needs a number, not \"yes\"",
                       "GameOption.ini:5: there is no section [speed hack]",
                       "GameOption.ini:9: the quotes stay open",
                       "GameOption.ini:10: there is no \"=\"",
                   }));

    // The sample files must load without a single error, so a renamed key has to be renamed there
    // too.
    for (const std::string sample : {"sample", "sample/strict"}) {
        log.clear();
        engine.SetDataFolders({sample});
        EXPECT_TRUE(CGameOption::GetInstance().Load());
        EXPECT_TRUE(log.empty()) << sample << testing::PrintToString(log);
    }
}

}  // namespace
