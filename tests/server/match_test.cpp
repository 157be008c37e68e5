/*
 * Checks that two clients in a running match get separate objects, and that removing one client
 * takes only its own object away.
 */
#include "tests/support/match_fixture.h"

namespace {

struct Match : MatchFixture {};

TEST_F(Match, PlayersComeAndGo) {
    StartMatch();
    const HCLIENT first = Join("first"), second = Join("second");
    RunFrames(10);
    EXPECT_NE(TheServer().ClientObject(first), TheServer().ClientObject(second));
    engine.RemoveClient(first);
    RunFrames(2);
    EXPECT_EQ(TheServer().ClientObject(first), nullptr);
    EXPECT_NE(TheServer().ClientObject(second), nullptr);
}

}  // namespace
