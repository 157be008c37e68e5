// Everybody leaves a match that runs, and has a report of his own. Whoever ends it by that is in that of the match,
// too.
#include "ai/manager/object_manager.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/shell_state.h"
#include "tests/match/match_player.h"

namespace {

// Lets players leave running sample matches and checks what the server reports to its application.
// HearServerApp gathers the reports of matches and of single users in two lists, which the tests
// count; it has to be called before the messages are forgotten. The derived fixtures change the
// moment: somebody is still loading when the others go, the first one leaves while the others
// load, or the match has been declared abnormal.
struct LastLeavers : MatchPlayer, testing::WithParamInterface<std::string> {
    void LeaveOneByOne() {
        ForgetMessages();
        match->End();
        // One second for the engine alone, in which the reports can go out.
        for (int frame = 0; frame < 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
        ASSERT_EQ(reports.size(), 1u);
    }
};

TEST_P(LastLeavers, AreReportedOnce) {
    BeginSample(GetParam());
    Run(40);
    LeaveOneByOne();
    int inReport = 0;
    for (const auto& [slot, user] : description.room.users) {
        if (user.isComputer || user.isObserver) continue;
        EXPECT_EQ(std::ranges::count(leavers, user.number, &UserStatImage::m_nUserNumber), 1) << user.id;
        // Whoever left before the end no longer has his number in the report of the match. Exactly
        // one user still has it, and he is in no team.
        if (reports[0].m_nUserNumber[slot] != user.number) continue;
        ++inReport;
        EXPECT_EQ(reports[0].m_nTeam[slot], kNoTeam);
    }
    EXPECT_EQ(inReport, 1);
}
INSTANTIATE_TEST_SUITE_P(Matches, LastLeavers,
                         testing::Values("bomb", "bots-mixed", "broken-station", "captains", "coins", "front",
                                         "infection", "kings", "monsters", "racing", "spy", "super-soldier-kills",
                                         "tower"),
                         LastLeavers::NameOfSample);

/// He hasn't come into the world yet when everybody else has left.
struct LastLoaders : LastLeavers {};
TEST_P(LastLoaders, AreReportedOnce) {
    BeginSample(GetParam());
    Run(40);
    const HCLIENT late = JoinLate();
    ForgetMessages();
    match->End();
    engine.RunFrame(kFrame);
    engine.RemoveClient(late);
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u);
    // 500 is the number that JoinLate gives its user.
    EXPECT_EQ(std::ranges::count(leavers, 500, &UserStatImage::m_nUserNumber), 1);
    EXPECT_EQ(std::ranges::count_if(reports[0].m_nGP, [](int award) { return award > 0; }), 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, LastLoaders,
                         testing::Values("bomb", "coins", "front", "infection", "kings", "racing", "spy", "tower"),
                         LastLeavers::NameOfSample);

/// The others still load when the first one leaves again.
struct FirstComers : LastLeavers {
    void ComeAndGo() {
        // Only this frame moves the made-up players, and it brings the first one in. The 240
        // frames after it run the engine alone, so the others stay outside.
        RunFrame();
        ASSERT_TRUE(Player(0).IsInside());
        for (int frame = 0; frame < 120; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
        Player(0).Leave();
        for (int frame = 0; frame < 120; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
    }
};
TEST_P(FirstComers, EndNothing) {
    BeginSample(GetParam());
    ComeAndGo();
    EXPECT_TRUE(reports.empty());
    EXPECT_EQ(leavers.size(), 1u);
    // The round has up to 70 seconds to begin with those who have come after him.
    for (int i = 0; i < 70 && !g_pRoundMgr->m_bRoundStarted; ++i) Run(1);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    Run(25);
    EXPECT_TRUE(reports.empty());
    if (GetParam() == "monsters" || GetParam() == "front")
        EXPECT_FALSE(g_pAIServerObjectManager->m_mapAIObjects.empty());
}
INSTANTIATE_TEST_SUITE_P(Matches, FirstComers,
                         testing::Values("bomb", "coins", "front", "infection", "kings", "monsters", "racing", "spy",
                                         "team-death-match", "tower"),
                         LastLeavers::NameOfSample);

TEST_P(FirstComers, AreFollowedByNobody) {
    BeginSample(GetParam());
    ComeAndGo();
    // A minute in which the engine runs and no player acts, so nobody else comes in. Then the
    // match has to be reported by itself.
    for (int frame = 0; frame < 60 * 60; ++frame) engine.RunFrame(kFrame);
    HearServerApp();
    EXPECT_EQ(reports.size(), 1u);
}

/// The server application has said that something is wrong.
struct AbnormalMatch : LastLeavers {};
TEST_P(AbnormalMatch, IsReportedWithoutItsPlayers) {
    Describe(GetParam());
    // Has to stand between Describe and OrderDescribed, since the match is ordered from the
    // shortened description.
    Shorten();
    StartServer(0);
    OrderDescribed();
    g_pSShell->m_bAbnormalState = true;
    // At most 15 minutes. The reports are read before the players' update, after which the
    // messages are gone.
    for (int frame = 0; frame < 900 * 60 && reports.empty(); ++frame) {
        engine.RunFrame(kFrame);
        HearServerApp();
        match->Update(kFrame);
    }
    ASSERT_EQ(reports.size(), 1u);
    for (const auto& [slot, user] : description.room.users) EXPECT_NE(reports[0].m_nUserNumber[slot], user.number);
}
INSTANTIATE_TEST_SUITE_P(Matches, AbnormalMatch, testing::Values("bomb", "coins", "spy", "infection", "tower-lost"),
                         LastLeavers::NameOfSample);

}  // namespace
