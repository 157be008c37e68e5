#include "host/match_file.h"
#include "host/text_file.h"

#include <gtest/gtest.h>

namespace {

TEST(MatchFile, SaysWhatIsPlayedAndByWhom) {
    const host::MatchDescription match = host::ParseMatch(
        "map 7\n"
        "game team-death-match  # a comment\n"
        "kills 50\n"
        "minimum 3\n"
        "player Anna 1\n"
        "    weapons 101 102\n"
        "computer 1\n"
        "player Ben 0\n",
        "test");
    EXPECT_EQ(match.map, 7);
    EXPECT_EQ(match.minimumPlayers, 3);
    EXPECT_EQ(match.room.gameType, kGameTypeTeamDeathMatch);
    EXPECT_EQ(match.room.winType, 1);
    EXPECT_EQ(match.room.goal, 50);
    ASSERT_EQ(match.room.users.size(), 3u);
    EXPECT_EQ(match.room.users.at(8).weapons, (std::vector<std::int32_t>{101, 102}));
    EXPECT_TRUE(match.room.users.at(9).isComputer);
    EXPECT_EQ(match.room.users.at(0).id, "Ben");
}

TEST(MatchFile, MistakesAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"game bomb\n", "test:1: the match has no map"},
        {"map 1\ncomputer 0\n", "test:1: the match has no player"},
        {"player \"\" 0\n", "test:1: a name has 1 to 12 letters"},
        {"map 1\nmap\n", "test:2: expected: map NUMBER"},
        {"map 1\nrounds many\n", "test:2: \"many\" is no whole number"},
        {"map 512\n", "test:1: 512 isn't from 1 to 511"},
        {"map 1\n  weapons 5\n", "test:2: there is no player above this line"},
        {"player Anna 2\n", "test:1: 2 isn't from 0 to 1"},
        {"player Anna 0\nplayer Anna 1\n", "test:2: there are two players \"Anna\""},
        {"player Anna 0\n  weapons 1 2 3 4 5 6 7\n", "test:2: there are more than 6"},
        {"game chess\n", "test:1: there is no game \"chess\", but: bomb"},
    };
    for (const auto& [text, error] : cases) {
        try {
            host::ParseMatch(text, "test");
            ADD_FAILURE() << text;
        } catch (const host::TextFileError& what) {
            EXPECT_EQ(std::string(what.what()).find(error), 0u) << what.what();
        }
    }
}

}  // namespace
