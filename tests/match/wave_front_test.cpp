// The sample's match of two teams with soldiers, towers and camps.
#include "tests/match/match_player.h"

namespace {

struct WaveFront : MatchPlayer {};

TEST_F(WaveFront, IsWonByWhoeverBringsDownACamp) {
    frameTime = 2 * kFrame;
    BeginSample("front");
    ASSERT_TRUE(RunToEnd(720)) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell());
    for (const char* const part : {"A tower of team 0 falls", "A tower of team 1 falls", "An armoured car", "is open",
                                   "The camp of team", " kills ", "has won"})
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << testing::PrintToString(story);

    match->End();
    ForgetMessages();
    story.clear();
    OrderDescribed();
    Run(45);
    EXPECT_TRUE(WasTold("A tower of team")) << "the next match has towers again: " << testing::PrintToString(story);
}

}  // namespace
