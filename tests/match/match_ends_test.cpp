// What ends with a match, and what stays when people leave it.
#include "character/character_mgr.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"

namespace {

// Plays short team matches and checks their outcome when players leave or a vote is still open at
// the end. Users 0 to 3 are on one side and 8 is alone on the other, so his death decides a round.
// BeginLastRound makes that round the only one; the last test has three, so there a won round
// doesn't settle the match.
constexpr float kPeace = 4;  // seconds in which nothing hurts at first

class MatchEnds : public PlayedMatch {
protected:
    void BeginLastRound(std::initializer_list<int> slots) {
        host::Room last{.gameType = kGameTypeTeamMatch, .rounds = 1};
        last.users = Users(slots);
        Begin(last);
        Run(kPeace);
    }
};

TEST_F(MatchEnds, AVoteGoesWithItsMatch) {
    BeginLastRound({0, 1, 2, 3, 8});
    At(0).Say(MSG_CS_FORCELEAVE_REQUEST, GAMEPROTO_CS_FORCELEAVE_REQUEST{.m_nTargetUserNumber = 101});
    ASSERT_EQ(At(1).CountHeard(MSG_SC_FORCELEAVE_POLLSTART), 1u);
    for (const int voter : {2, 3})
        At(voter).Say(MSG_CS_FORCELEAVE_POLLSELECT, GAMEPROTO_CS_FORCELEAVE_POLLSELECT{.m_bAgrees = true});
    Kill(At(0), At(8));
    RunToReport();
    // Long enough for a result of the vote to arrive, if the vote had outlived its match.
    Run(16);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_FORCELEAVE_POLLRESULT), 0u);
    EXPECT_FALSE(At(1).WasThrownOut());
}

TEST_F(MatchEnds, TheWinnersMayLeaveBeforeTheReport) {
    BeginLastRound({0, 1, 8});
    Kill(At(0), At(8));
    // The round is decided, but the report isn't out yet.
    Run(1);
    for (const int winner : {0, 1}) At(winner).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 1u);
    EXPECT_EQ(report.m_nEndReason, 0u);
}

TEST_F(MatchEnds, SoMayEverybody) {
    BeginLastRound({0, 1, 8});
    Kill(At(0), At(8));
    Run(1);
    for (const int slot : {0, 1, 8}) At(slot).Leave();
    EXPECT_EQ(RunToReport().m_nWinner, 0);
}

TEST_F(MatchEnds, WhoeverGivesUpLoses) {
    host::Room match{.gameType = kGameTypeTeamMatch, .rounds = 3};
    match.users = Users({0, 1, 8});
    Begin(match);
    Run(kPeace);
    // This wins one round of three. The two then leave, and the match goes to the side that stays.
    Kill(At(0), At(8));
    Run(1);
    for (const int slot : {0, 1}) At(slot).Leave();
    EXPECT_EQ(RunToReport().m_nWinner, 1);
}

}  // namespace
