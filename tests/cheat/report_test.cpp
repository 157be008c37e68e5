/*
 * Reports one player in a team match through ReportOptionHack until a kick starts. The running
 * count is kept in the fixture's offences.
 */
#include "tests/cheat/cheat_fixture.h"

namespace {

struct Reports : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        option = &Activate<CAutoAimOption>();
        option->m_bKickUser = true;
    }
    bool Report(int subCode, bool force = false) { return ReportOptionHack(*option, player, subCode, offences, force); }

    Fighter* player = nullptr;
    CAutoAimOption* option = nullptr;
    int offences = 0;
};

}  // namespace

TEST_F(Reports, BeginAboveTheLimit) {
    option->m_nLimitCount = 2;
    EXPECT_FALSE(Report(1));
    EXPECT_FALSE(Report(1));
    EXPECT_EQ(player->m_fKickTimer, 0);
    // The kick comes above the limit, not at it: with a limit of 2, the third report starts the
    // timer.
    EXPECT_TRUE(Report(1));
    EXPECT_EQ(player->m_fKickTimer, 5);
    EXPECT_EQ(player->m_KickInfo.m_nSubCode, 1);
    EXPECT_EQ(player->m_KickInfo.m_nKickPoint, 100);
    EXPECT_TRUE(Report(4, true)) << "one report is enough";
    // The forced report neither raises the count nor replaces the sub code of the kick already
    // set.
    EXPECT_EQ(player->m_KickInfo.m_nSubCode, 1);
    EXPECT_EQ(offences, 3);
}

TEST_F(Reports, AreOnlyCountedUnlessPlayersAreKicked) {
    option->m_bKickUser = false;
    for (int i = 0; i < 100; ++i) EXPECT_FALSE(Report(0));
    option->m_KickoutFilters = {3};
    // With kicking off, a forced report whose sub code is filtered still starts the timer but sets
    // no kick info.
    EXPECT_TRUE(Report(3, true));
    EXPECT_EQ(player->m_fKickTimer, 5);
    EXPECT_FALSE(player->m_KickInfo.m_bSet);
}
