// Matches that one side leaves, or both.
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "tests/support/played_match.h"

namespace {

struct LeavingSides : PlayedMatch {
    void BeginByKills() {
        Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 40, .rounds = 1, .respawnTime = 3});
    }
    void Leave(std::initializer_list<int> slots) {
        for (const int slot : slots) At(slot).Leave();
        Run(0.1f);
    }
};

TEST_F(LeavingSides, LoseThoughTheyWereAhead) {
    BeginByKills();
    Run(3);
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
    GetRoomInfo()->bFlag2 = true;
    Leave({8, 9});
    EXPECT_EQ(RunToReport().m_nEndReason, kVoidMatch);
}

TEST_F(LeavingSides, LoseToWhoeverStaysLast) {
    BeginByKills();
    Leave({0, 1});
    Leave({8, 9});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nEndReason, kTooFewPlayers);
}

TEST_F(LeavingSides, KeepWhatTheyHaveWon) {
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 1});
    Run(2);
    Kill(At(8), At(0));
    Kill(At(8), At(1));
    Leave({8, 9});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nEndReason, kDecided);
}

}  // namespace
