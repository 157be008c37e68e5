// The sample's matches in the boss arena.
#include "tests/match/match_player.h"

#include <fstream>

namespace {

// Plays two matches against bosses to their end and checks the outcome by what was told on the
// way. Begin reads a description from its file and starts the server before it orders the match.
// The tests then give RunToEnd a limit and search the story.
class BossArenaMatch : public MatchPlayer {
protected:
    void Begin(const std::string& name) {
        const std::string file = "sample/matches/" + name + ".txt";
        std::ifstream stream(file);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        description = host::ParseMatch(text, file);
        StartServer(description.room.gameType);
        OrderDescribed();
    }
};

TEST_F(BossArenaMatch, IsWonWithItsLastBoss) {
    Begin("boss-arena");
    ASSERT_TRUE(RunToEnd(900)) << testing::PrintToString(story) << testing::PrintToString(log);
    EXPECT_TRUE(match->WentWell());
    // Each part is looked up on its own, so their order isn't checked.
    for (const char* const part : {"Level 2", "Level 3", "Level 4", "Level 5", "Level 6", "Team 1 has won the round"})
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << testing::PrintToString(story);
}

TEST_F(BossArenaMatch, IsLostWhenTheTimeIsOver) {
    Begin("boss-arena-hard");
    ASSERT_TRUE(RunToEnd(600)) << testing::PrintToString(story) << testing::PrintToString(log);
    EXPECT_TRUE(match->WentWell());
    EXPECT_TRUE(WasTold("Team 0 has won the round")) << testing::PrintToString(story);
}

}  // namespace
