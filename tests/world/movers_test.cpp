/*
 * Watches the moving parts of a level from both sides: the moves that clients are told, and the
 * server's own answer to whether a body stands on such a part. StartLevel lets half a second pass
 * and then forgets what was sent, so the first move of a part is missing from the lists, and times
 * count from half a second on.
 */
#include "protocol/world_machines.h"
#include "tests/support/played_match.h"
#include "tests/world/level_fixture.h"
#include "world/moving_part.h"

namespace {

struct Movers : LevelFixture {
    /// Names and goals, in the order in which everybody hears of them.
    std::string Moves() const {
        // The target's x is cut to a whole number, so the levels use x as a mark for the goal.
        std::string moves;
        for (const auto& move : Heard<GAMEPROTO_SC_MOVELOCATION_MOVE>({}, MSG_SC_MOVELOCATION_MOVE))
            moves += move.m_Name.c_str() + std::to_string(static_cast<int>(move.m_vTarget.x)) + " ";
        return moves;
    }
    std::string Steps() const {
        std::string steps;
        for (const auto& step : Heard<GAMEPROTO_CHANGE_MOVINGSCANNER_POINT>({}, MSG_SC_CHANGE_MOVINGSCANNER_POINT))
            steps += std::to_string(step.m_nOldNode) + std::to_string(step.m_nNewNode) + " ";
        return steps;
    }
};

TEST_F(Movers, GoFromPlaceToPlace) {
    StartLevel(R"(
CMoveLocation
    Name       Lift
    Position1  1 0 0
    Time1      1
    Position2  2 0 0
    Time2      2
    Position4  4 0 0
    Time4      1
    Location3  Rope
CMoveLocation
    Name       Once
    IsLoop     0
    Position1  7 0 0
    Time1      1
CMoveLocation
    Name       Still
)");
    EXPECT_EQ(GetCreated(MSG_SC_MOVELOCATION).size(), 3u);
    // Lift starts for 1 at time 0, which is forgotten, for 2 at 1 s, for 1 at 3 s and for 2 again
    // at 4 s. The run ends at 4.5 s. Position3 is missing, so Position4 is never a goal.
    RunFor(4);
    // Rope is linked through Location3 and gets each goal just before Lift itself. Once has made
    // its only move already, and Still has none.
    EXPECT_EQ(Moves(), "Rope2 Lift2 Rope1 Lift1 Rope2 Lift2 ");
}

TEST_F(Movers, CarryWhoStandsOnThem) {
    StartLevel(R"(
CMoveLocation
    Name       Lift
    Dims       100 10 100
    IsLoop     0
    Position1  0 600 0
    Time1      4
)");
    const LTVector body{20, 90, 20};
    // The middle of the body is 100 above the lift's: 10 for half the lift and 90 for half the
    // body.
    const auto standsAt = [&](float height) { return IsOnMovingPart({0, height + 100, 0}, body); };
    // Two of the four seconds have passed then, so the lift is at 300.
    RunFor(1.5f);  // with the half second before it is half way up
    EXPECT_TRUE(standsAt(300));
    EXPECT_TRUE(standsAt(200)) << "he said so a moment ago";
    RunFor(5);
    EXPECT_TRUE(standsAt(600));
    EXPECT_FALSE(standsAt(1200));
    EXPECT_FALSE(IsOnMovingPart({300, 700, 0}, body)) << "beside it";
}

TEST_F(Movers, CarryNobodyWhereTheyNeverGo) {
    // Both times are shorter than a frame. With 0.002 s about eight legs fit into one frame, and
    // with 0 they would never use it up.
    for (const char* const time : {"0", "0.002"}) {
        SCOPED_TRACE(time);
        StartLevel("CMoveLocation\n    Name  Cart\n    Dims  100 10 100\n    Position1  400 0 0\n    Time1  " +
                   std::string(time) + "\n    Position2  0 0 300\n    Time2  " + time + "\n");
        const LTVector body{20, 90, 20};
        for (int frame = 0; frame < 5; ++frame) {
            RunFrames(1);
            // The cart counts as being at a goal in each frame, but never beyond the path between
            // its goals.
            EXPECT_TRUE(IsOnMovingPart({400, 100, 0}, body));
            EXPECT_FALSE(IsOnMovingPart({5000, 100, 0}, body));
            EXPECT_FALSE(IsOnMovingPart({0, 500, 0}, body));
        }
    }
}

struct MoversInMatches : PlayedMatch {};

TEST_F(MoversInMatches, AreForNewcomersWhereTheyAreForTheOthers) {
    Begin({}, R"(
CMoveLocation
    Name       Once
    IsLoop     0
    Position1  7 0 0
    Time1      1
)");
    At(9).Leave();
    // The move takes one second and is over by now.
    Run(2);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    const auto moves = At(9).Heard<GAMEPROTO_SC_MOVELOCATION_MOVE>(MSG_SC_MOVELOCATION_MOVE);
    // The newcomer gets a move of his own with hardly any time left, so the part is put where it
    // stands. Nobody else hears it again.
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_EQ(moves[0].m_vTarget.x, 7);
    EXPECT_LT(moves[0].m_fSeconds, 0.1f);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_MOVELOCATION_MOVE), 0u);
}

TEST_F(Movers, OfTheScanningKindTurnAtBothEnds) {
    StartLevel(R"(
MovingScanner
    Name         Eye
    fUpdateTime  1
SLNode
    Name         A
    Type         MovingScannerWayPoint
    NextNode     B
SLNode
    Name         B
    Type         MovingScannerWayPoint
    Index        1
    NextNode     C
SLNode
    Name         C
    Type         MovingScannerWayPoint
    Index        2
    NextNode     A
MovingScanner
    Name         Blind
    fUpdateTime  1
    StartNode    9
)");
    // With the half second before, that makes six seconds and six steps. C names A as its next,
    // but the scanner turns back there: 2 to 1 and not 2 to 0. StartNode 9 doesn't exist, so Blind
    // sends nothing.
    RunFor(5.5f);
    EXPECT_EQ(Steps(), "01 12 21 10 01 12 ") << "the ring ends at C, and the blind one stays where it is";
}

}  // namespace
