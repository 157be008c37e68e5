// Matches that one side leaves, or both.
#include "protocol/presence.h"
#include "protocol/round.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "tests/support/played_match.h"

namespace {

struct LeavingSides : PlayedMatch {
    void BeginByKills() {
        Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 40, .rounds = 1, .respawnTime = 3});
    }
    // The players of one call leave together, before time runs on. Separate calls put 0.1 seconds
    // between them, which lets a test say which side went first.
    void Leave(std::initializer_list<int> slots) {
        for (const int slot : slots) At(slot).Leave();
        Run(0.1f);
    }
};

TEST_F(LeavingSides, LoseThoughTheyWereAhead) {
    BeginByKills();
    Run(3);
    // The killer comes first: slot 8 puts his side ahead before it leaves, so a win by score would
    // name side 1.
    Kill(At(8), At(0));
    Run(30);
    ForgetMessages();
    Leave({8, 9});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nEndReason, kTooFewPlayers);
    EXPECT_EQ(g_pRoundMgr->m_nGameWinner, 0) << "it is paid";
}

TEST_F(LeavingSides, MakeAClanMatchVoidAtItsBeginning) {
    BeginByKills();
    // Together with a leave before any time has run, this turns the end from kTooFewPlayers into
    // kVoidMatch.
    GetRoomInfo()->bFixedStarts = true;
    Leave({8, 9});
    EXPECT_EQ(RunToReport().m_nEndReason, kVoidMatch);
}

struct LeftMonsters : LeavingSides, testing::WithParamInterface<float> {};

TEST_P(LeftMonsters, MakeAClanMatchVoidOnlyAtItsBeginning) {
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = Users({8, 9})});
    GetRoomInfo()->bFixedStarts = true;
    Run(GetParam());
    Leave({8, 9});
    // The values used are 5 and 31 seconds, one on each side of the 30 that the test takes as the
    // limit.
    EXPECT_EQ(RunToReport().m_nEndReason, GetParam() < 30 ? kVoidMatch : kDecided);
}

INSTANTIATE_TEST_SUITE_P(After, LeftMonsters, testing::Values(5.0f, 31.0f));

struct MovedClanMatch {
    int gameType;
    float seconds;  ///< before the move
    int endReason;
};
struct LeftAfterAMove : LeavingSides, testing::WithParamInterface<MovedClanMatch> {};

// After the move only 0.1 seconds pass before the end is decided. A match against monsters can
// therefore count as kDecided after 31 seconds only if the time before the move is kept; after 5
// seconds it is void. A team death match is still void after 16.
TEST_P(LeftAfterAMove, CountsWhatWasPlayedBefore) {
    const auto& [gameType, seconds, endReason] = GetParam();
    Begin({.gameType = gameType, .winType = gameType == kGameTypeAI ? 5 : kWinByKills, .goal = 40, .rounds = 1});
    Run(seconds);
    Move();
    GetRoomInfo()->bFixedStarts = true;
    Leave({0, 1, 8, 9});
    EXPECT_EQ(RunToReport().m_nEndReason, endReason);
}

INSTANTIATE_TEST_SUITE_P(Of, LeftAfterAMove,
                         testing::Values(MovedClanMatch{kGameTypeAI, 5, kVoidMatch},
                                         MovedClanMatch{kGameTypeAI, 31, kDecided},
                                         MovedClanMatch{kGameTypeEscapeTeamMatch, 31, kTooFewPlayers},
                                         MovedClanMatch{kGameTypeTeamDeathMatch, 16, kVoidMatch}));

struct LeftARoundAfterAMove : LeavingSides, testing::WithParamInterface<int> {};

/// As in a match that hasn't moved, only the running round counts.
TEST_P(LeftARoundAfterAMove, CountsOnlyThatRound) {
    Begin({.gameType = GetParam(), .rounds = 3});
    Run(31);
    Move();
    GetRoomInfo()->bFixedStarts = true;
    // Slot 8 kills the whole other side, which ends the first round.
    for (const int slot : {0, 1}) Kill(At(8), At(slot));
    // Rounds count from 0. Both conditions are needed to reach the beginning of the second one,
    // where leaving makes the match void in spite of the 31 seconds played earlier.
    RunUntil([] { return g_pRoundMgr->m_iCurrentRoundNum == 1 && g_pRoundMgr->m_bRoundStarted; });
    Leave({0, 1, 8, 9});
    EXPECT_EQ(RunToReport().m_nEndReason, kVoidMatch);
}

INSTANTIATE_TEST_SUITE_P(Of, LeftARoundAfterAMove, testing::Values(kGameTypeTeamMatch, kGameTypeEscapeTeamMatch));

TEST_F(LeavingSides, LoseToWhoeverStaysLast) {
    BeginByKills();
    // Side 1 is alone for 0.1 seconds, which is enough to win although it leaves as well.
    Leave({0, 1});
    Leave({8, 9});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nEndReason, kTooFewPlayers);
}

/// The last one changes to the side that has left.
TEST_F(LeavingSides, LoseToWhoeverTakesTheirPlace) {
    const host::Room room{
        .gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 40, .rounds = 1, .users = Users({0, 8})};
    Begin(room);
    Run(31);
    At(0).Leave();
    const UserInfo& ben = *GetUserInfoSlot(8);
    // The order gives Ben's user the slot 0 and must arrive before he leaves and enters again. The
    // assertion on the team count makes sure that he really came in on side 0.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, {.id = ben.szUserID, .number = ben.nUserNumber}));
    At(8).Leave();
    ASSERT_TRUE(At(8).Enter());
    ASSERT_EQ(g_pRoundMgr->m_TeamTable.GetTeamPlayerCount(0), 1);
    Leave({8});
    EXPECT_EQ(RunToReport().m_nWinner, 0);
}

/// With only computer players alive, people vote to end the round.
TEST_F(LeavingSides, WinNothingByKillingTheirMates) {
    // Team damage lets Ben shoot his mates. Slots 1 and 11 are computer players, who will be the
    // only ones alive.
    host::Room ordered{.rounds = 3, .teamDamage = true, .users = Users({0, 1, 8, 9, 10, 11})};
    for (const int slot : {1, 11}) ordered.users[slot].isComputer = true;
    Begin(ordered);
    MatchClient &anna = At(0), &ben = At(8);
    Run(4);
    for (MatchClient* const player : {&anna, &ben}) player->TakeWeapon(kTargetSlotPrimary);
    Run(1.5f);
    // Shoots until the mate is dead, 30 times at most, so that a shot without effect can't keep
    // the test running forever.
    for (const int mate : {9, 10})
        for (int shots = 0; shots < 30 && At(mate).IsAlive(); ++shots) ben.Shoot(At(mate), 100), Run(0.2f);
    Kill(anna, ben);
    // Anna has to die too, or a human would still be alive; this landing does it.
    anna.Say(MSG_CS_LANDINGSTATE, GAMEPROTO_CS_LANDINGSTATE{.m_fValue = 500});
    Run(1);
    ForgetMessages();
    // Three of the four humans vote, slot 10 doesn't. Messages were forgotten just before, so the
    // one round end found below follows the vote.
    for (const int slot : {0, 8, 9}) At(slot).Say(MSG_CS_GO_DECISION, GAMEPROTO_CS_GO_DECISION{});
    Run(1);
    const auto ends = anna.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
}

TEST_F(LeavingSides, KeepWhatTheyHaveWon) {
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 1});
    Run(2);
    Kill(At(8), At(0));
    Kill(At(8), At(1));
    // Both opponents are dead by now, so the only round is won and leaving can't turn the result
    // into kTooFewPlayers.
    Leave({8, 9});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nEndReason, kDecided);
}

}  // namespace
