/*
 * Checks how players are shared out among the teams of a round, which teams still have somebody
 * living, and the counters for wins, stage and gauge. Each test gets a new table once a team match
 * has been started, and several fill it by force before they ask it for anything. The game type
 * and a user's observer flag are changed in the room's data while the table is in use, so the
 * table has to look at them when it is called.
 */
#include "rules/team_table.h"

#include "data/host_tables.h"
#include "protocol/roles.h"
#include "tests/rules/round_fixture.h"

namespace {

struct TeamTable : RoundFixture {
    void SetUp() override { StartFight(kGameTypeTeamMatch); }
    // Seats players from slot 0 upward, one count for each team: {3, 2, 2} gives slots 0 to 2 to
    // team 0, 3 and 4 to team 1, 5 and 6 to team 2. A second call starts at slot 0 again and so
    // moves those who are already seated.
    void Fill(std::initializer_list<int> players) {
        std::uint8_t slot = 0, team = 0;
        for (const int count : players) {
            for (int i = 0; i < count; ++i) EXPECT_TRUE(m_Table.AssignTeam(slot++, team, true));
            ++team;
        }
    }

    CRoundTeamTable m_Table;
};

TEST_F(TeamTable, AutomaticChoiceTakesTheFirstOfTheSmallestTeams) {
    m_Table.SetTeamCount(3);
    // Seventeen has to leave the count at three, or the empty team 3 would be smaller than team 1
    // and be chosen below.
    m_Table.SetTeamCount(17);
    Fill({3, 2, 2});
    EXPECT_TRUE(m_Table.AssignTeam(15, kNoTeam));
    EXPECT_EQ(m_Table.GetTeamOfPlayer(15), 1);
    EXPECT_EQ(m_Table.GetTeamOfPlayer(14), kNoTeam);
    EXPECT_EQ(m_Table.CountTeamsWithPlayers(), 3);
    EXPECT_FALSE(m_Table.AssignTeam(14, 16));
}

TEST_F(TeamTable, BalancedTeamsRefuseTheLargerOne) {
    Fill({4, 2});
    m_Table.m_nAssignmentMode = 1;
    EXPECT_FALSE(m_Table.AssignTeam(10, 0));
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 4);
    EXPECT_TRUE(m_Table.AssignTeam(10, 0, true));
    m_Table.m_nAssignmentMode = 0;
    EXPECT_TRUE(m_Table.AssignTeam(11, 0));
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 6);
}

TEST_F(TeamTable, WhoChangesIsntCountedWhereHeWas) {
    Fill({2, 2});
    m_Table.m_nAssignmentMode = 1;
    EXPECT_FALSE(m_Table.AssignTeam(0, 1)) << "that would be three against one";
    // Without him it is one against two, so the automatic choice puts him back where he was.
    EXPECT_TRUE(m_Table.AssignTeam(0, kNoTeam));
    EXPECT_EQ(m_Table.GetTeamOfPlayer(0), 0);
    Fill({3, 2});
    // Three against two, but two against two without him, so he may stay as well as go.
    EXPECT_TRUE(m_Table.AssignTeam(0, 0));
    EXPECT_TRUE(m_Table.AssignTeam(0, 1));
}

TEST_F(TeamTable, WhoLeavesIsTakenOffAlsoWhenAnObserverHasHisSlot) {
    Fill({2, 1});
    GetUserInfoSlot(0)->bObserver = true;
    m_Table.RemovePlayerFromTeam(0);
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 1);
    m_Table.AssignTeam(0, 0);
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 1);
    GetUserInfoSlot(0)->bObserver = false;
    // He was taken off while he was an observer. Counting him off twice would leave team 0 empty.
    m_Table.RemovePlayerFromTeam(0);
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 1);
}

TEST_F(TeamTable, APlayerCountsAsLivingOnce) {
    Fill({1, 1});
    m_Table.MarkAlive(0);
    m_Table.MarkAlive(0);
    EXPECT_FALSE(m_Table.HasEnoughLiveTeams());
    m_Table.MarkAlive(1);
    EXPECT_TRUE(m_Table.HasEnoughLiveTeams());
    m_Table.RemovePlayerFromTeam(0);
    EXPECT_FALSE(m_Table.HasEnoughLiveTeams()) << "he was told to be alive twice, and has gone";
    GetRoomInfo()->nGameType = kGameTypeAI;
    EXPECT_TRUE(m_Table.HasEnoughLiveTeams());
}

TEST_F(TeamTable, PlayersWhoSwapTeamsStayAlive) {
    Fill({1, 1});
    m_Table.MarkAlive(0);
    m_Table.MarkAlive(1);
    m_Table.AddRoundDeath(1);
    m_Table.m_Slots[0].m_nPendingTeam = 1;
    m_Table.m_Slots[1].m_nPendingTeam = 0;
    // Both changes are made in one go and the living marks go along with the players, otherwise
    // there would be too few live teams.
    m_Table.ApplyPendingTeams();
    EXPECT_EQ(m_Table.GetTeamOfPlayer(0), 1);
    EXPECT_EQ(m_Table.GetTeamOfPlayer(1), 0);
    EXPECT_TRUE(m_Table.HasEnoughLiveTeams());
    EXPECT_EQ(m_Table.GetTeamPlayerCount(0), 1);
    EXPECT_EQ(m_Table.GetRoundDeaths(1), 0);
}

TEST_F(TeamTable, AWinEndsTheOthersStreak) {
    m_Table.AddRoundWin(0);
    m_Table.AddRoundWin(0);
    m_Table.AddRoundWin(1);
    EXPECT_EQ(m_Table.GetWinStreak(0), 0);
    EXPECT_EQ(m_Table.GetWinStreak(1), 1);
    m_Table.AddRoundWin(5);  // no team of this match
    EXPECT_EQ(m_Table.GetWinStreak(1), 0);
    // A draw counts as a win for team 0, which gets from two to three.
    m_Table.RoundDraw();
    EXPECT_EQ(m_Table.GetRoundWins(0), 3);
    EXPECT_EQ(m_Table.GetMaxRoundWins(), 3);
}

TEST_F(TeamTable, TheStageKeepsItsLimits) {
    const HCLIENT client = engine.AddClient();
    Add(0, 0);
    for (const auto& [players, stage] : {std::pair{14, 10}, {4, 5}, {9, 7}}) {
        ForgetMessages();
        m_Table.InitStage(players, 1);
        EXPECT_EQ(HeardOnce<GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO>(client, MSG_SC_HUMANBOSS_TRANSFORM_INFO).m_nStage,
                  stage);
    }
    GetRoomInfo()->nGameType = kGameTypeZeda4;
    // Six steps ahead don't complete the stage, but a single step back does.
    for (int i = 0; i < 6; ++i) m_Table.AdvanceStage();
    EXPECT_FALSE(m_Table.IsStageComplete());
    m_Table.StepBackStage();
    EXPECT_TRUE(m_Table.IsStageComplete());
}

TEST_F(TeamTable, TheLastRowOfTheStageTableHoldsOn) {
    EXPECT_EQ(m_Table.GetStageTableValue(), 100) << "without a table";
    HostTable stages({"id", "value"});
    stages.AddRow({0, 110});
    stages.AddRow({1, 130});
    engine.SetTable(kHumanBossStageTable, stages);
    GetRoomInfo()->nGameType = kGameTypeZeda4;
    // The third reading is past the two rows and gets the value of the last one.
    for (const int value : {110, 130, 130}) {
        EXPECT_EQ(m_Table.GetStageTableValue(), value);
        m_Table.AdvanceStage();
    }
}

TEST_F(TeamTable, TheGaugeStopsAtItsEnd) {
    GetRoomInfo()->nGameType = kGameTypeNano3;
    GetRoomInfo()->tNano.anGaugeStep = {10, 20, 30};
    GetRoomInfo()->tNano.nGaugeMax = 85;
    // The steps add up to 10, 30 and 60. With the last step used again the fourth would be 90,
    // which is cut to 85.
    for (const float gauge : {10, 30, 60, 85, 85}) {
        m_Table.AdvanceGauge();
        EXPECT_EQ(m_Table.GetGauge(), gauge);
    }
}

}  // namespace
