// The sample's matches in the canyon, with what their bosses do.
#include "tests/match/match_player.h"

namespace {

// Pairs a match of the sample with bits of text that its told story must contain.
struct CanyonStory {
    const char* match;
    std::vector<const char*> parts;
};
struct CanyonMatch : MatchPlayer, testing::WithParamInterface<CanyonStory> {};

TEST_P(CanyonMatch, IsWonAgainstItsBosses) {
    Describe(GetParam().match);
    // The game type is read from the description, so the match has to be described first.
    StartServer(description.room.gameType);
    OrderDescribed();
    // A match that doesn't end within the limit stops the test here and prints its story so far.
    ASSERT_TRUE(RunToEnd(600)) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell());
    // Each part is looked up by itself: one that is missing doesn't hide the next, and their order
    // isn't checked.
    for (const char* const part : GetParam().parts)
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << testing::PrintToString(story);
}

INSTANTIATE_TEST_SUITE_P(Sample, CanyonMatch,
                         testing::Values(CanyonStory{"canyon",
                                                     {"plants an explosive", "Mission 3 is cleared", "Team 1 has won"}},
                                         CanyonStory{"canyon-hard",
                                                     {"Uranus breathes fire on his way", "Mission 6 begins",
                                                      "Mission 5 is cleared", "Team 1 has won"}}),
                         [](const auto& info) {
                             return MatchPlayer::NameOfSample({info.param.match, info.index});
                         });

}  // namespace
