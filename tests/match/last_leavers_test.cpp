// Everybody leaves a match that runs. Whoever ends it by that is in the report of the match, the others have had their
// own.
#include "shell/globals.h"
#include "shell/shell_state.h"
#include "tests/match/match_player.h"

namespace {

struct LastLeavers : MatchPlayer, testing::WithParamInterface<std::string> {
    void LeaveOneByOne() {
        ForgetMessages();
        match->End();
        for (int frame = 0; frame < 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
        ASSERT_EQ(reports.size(), 1u);
    }
};

TEST_P(LastLeavers, AreReportedOnce) {
    BeginSample(GetParam());
    Run(40);
    LeaveOneByOne();
    int last = -1;
    for (const auto& [slot, user] : description.room.users) {
        if (user.isComputer || user.isObserver) continue;
        const bool isInReport = reports[0].m_nUserNumber[slot] == user.number;
        EXPECT_EQ(std::ranges::count(leavers, user.number, &UserStatImage::m_nUserNumber) + isInReport, 1) << user.id;
        if (isInReport) last = slot;
    }
    ASSERT_NE(last, -1);
    EXPECT_NE(reports[0].m_nTeam[last], kNoTeam);
}
INSTANTIATE_TEST_SUITE_P(Matches, LastLeavers,
                         testing::Values("bomb", "bots-mixed", "broken-station", "captains", "coins", "front",
                                         "infection", "kings", "monsters", "racing", "spy", "super-soldier-kills",
                                         "tower"),
                         LastLeavers::NameOfSample);

/// Where only the end of the match pays for the time.
struct PaidByTime : LastLeavers {};
TEST_P(PaidByTime, SoIsWhoLeavesLast) {
    BeginSample(GetParam());
    Run(70);
    LeaveOneByOne();
    EXPECT_EQ(std::ranges::count_if(reports[0].m_nGP, [](int award) { return award > 0; }), 1);
}
INSTANTIATE_TEST_SUITE_P(Matches, PaidByTime, testing::Values("infection", "spy"), LastLeavers::NameOfSample);

/// The server application has said that something is wrong.
struct AbnormalMatch : LastLeavers {};
TEST_P(AbnormalMatch, IsReportedWithoutItsPlayers) {
    Describe(GetParam());
    Shorten();
    StartServer(0);
    OrderDescribed();
    g_pSShell->m_bAbnormalState = true;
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
