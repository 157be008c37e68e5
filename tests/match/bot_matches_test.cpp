// The sample's matches of people and bots, one after the other in one process.
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"

namespace {

struct BotMatches : MatchPlayer, testing::WithParamInterface<std::string> {
    const SteadyTime time;

    std::vector<std::string> PlayAnew(bool loadsWorld) {
        SRand(1);  // the order draws what the bots have
        SeedRandom(1);
        const auto story = PlayToEnd(GetParam(), loadsWorld);
        match.reset();
        description = {};
        log = {};
        leavers = {};
        return story;
    }
};

/// In the world that is there, and in a new one.
TEST_P(BotMatches, GoAgainLikeTheFirst) {
    StartServer(0);
    const std::vector<std::string> first = PlayAnew(true);
    std::size_t bytes = 0;
    for (int played = 1; played < 6; ++played) {
        SCOPED_TRACE(played);
        const auto story = PlayAnew(played % 4 == 3);
        const auto [now, then] = std::ranges::mismatch(story, first);
        EXPECT_TRUE(now == story.end() && then == first.end())
            << "line " << now - story.begin() << " of " << story.size() << ": " << (now == story.end() ? "" : *now)
            << " | " << (then == first.end() ? "" : *then);
        if (played == 3) bytes = CountLiveBytes();
    }
    EXPECT_LE(CountLiveBytes(), bytes + 1024);
}
INSTANTIATE_TEST_SUITE_P(Matches, BotMatches, testing::Values("bots-kills", "bots-mixed", "bots-knives", "bots-bomb"),
                         BotMatches::NameOfSample);

}  // namespace
