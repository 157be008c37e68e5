/*
 * Checks whom the round manager picks for an award, and how it counts a team's members. Slots 0, 1
 * and 2 are on the winning side and slot 8 on the losing one, with user numbers of 100 plus the
 * slot, so that 102 means slot 2. The tests change health, match records or respawn data by hand
 * and then call a picker or counter.
 */
#include "tests/rules/round_fixture.h"

namespace {

struct Awards : RoundFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        g_pRoundMgr->m_nRoundWinner = 0;
        for (const std::uint8_t slot : {0, 1, 2, 8})
            Enter(slot, TeamOfSlot(slot)).m_tMatchRecord.m_nUserNumber = 100 + slot;
    }
    CCharacter& Player(int slot) { return *g_pCharacterMgr->GetCharacter(slot); }

    /// The winner's user number, -1 for none.
    int PickSurvivor(const std::array<int, 3>& health) {
        for (int slot = 0; slot < 3; ++slot) Player(slot).m_nHealth = health[slot];
        RoundAward award;
        return g_pRoundMgr->AwardLowHealthSurvivor(award) ? award.m_nUserNumber : -1;
    }
};

TEST_F(Awards, WeakestSurvivorWinsUnlessATieCameBefore) {
    Player(8).m_nHealth = 1;  // his team has lost
    EXPECT_EQ(PickSurvivor({10, 30, 30}), 100);
    // Slots 0 and 1 tie at 30 first, and slot 2 doesn't win although he is weaker than both.
    EXPECT_EQ(PickSurvivor({30, 30, 10}), -1);
    // Slot 1 without health is no survivor, so 49 wins over 50.
    EXPECT_EQ(PickSurvivor({50, 0, 49}), 102);
    GetUserInfoSlot(2)->bObserver = true;
    EXPECT_EQ(PickSurvivor({50, 0, 49}), -1);
}

TEST_F(Awards, FirstPlanterOfTheWinnersWins) {
    RoundAward award;
    Player(8).m_tMatchRecord.m_bPlantedBomb = true;
    EXPECT_FALSE(g_pRoundMgr->AwardBombPlanter(award));
    Player(1).m_tMatchRecord.m_bPlantedBomb = Player(2).m_tMatchRecord.m_bPlantedBomb = true;
    EXPECT_TRUE(g_pRoundMgr->AwardBombPlanter(award));
    EXPECT_EQ(award.m_nUserNumber, 101);
    EXPECT_EQ(award.m_nKind, AwardKind::BombPlanter);
    EXPECT_FALSE(g_pRoundMgr->AwardBombDefuser(award));
}

TEST_F(Awards, TieIsBrokenByDamage) {
    int userNumber = 0;
    Player(1).m_tMatchRecord.m_nDamageDealt = 5;
    Player(2).m_tMatchRecord.m_nDamageDealt = 3;
    Player(8).m_tMatchRecord.m_nDamageDealt = 9;
    CCharacter* const tied[] = {&Player(2)};
    // Slot 2 is tied with 3; slots 1 and 8 have more, with 5 and 9.
    EXPECT_TRUE(g_pRoundMgr->PickTieBreakByCounterD(tied, userNumber));
    EXPECT_EQ(userNumber, 108) << "the last one with more than they have";
    // Now slots 1 and 8 share 9, so nobody is picked and the number is set to -1.
    Player(1).m_tMatchRecord.m_nDamageDealt = 9;
    EXPECT_FALSE(g_pRoundMgr->PickTieBreakByCounterD(tied, userNumber));
    EXPECT_EQ(userNumber, -1);
}

TEST_F(Awards, ObserversAndLatecomersAreNoTeamMembers) {
    EXPECT_EQ(g_pRoundMgr->CountTeamMembers(0), 3);
    g_pRoundMgr->m_RespawnInfo[0].m_bDead = true;  // but he has played
    g_pRoundMgr->m_RespawnInfo[1].m_bObserver = true;
    g_pRoundMgr->m_RespawnInfo[2].m_bDead = true;
    g_pRoundMgr->m_RespawnInfo[2].m_bInRound = false;
    EXPECT_EQ(g_pRoundMgr->CountTeamMembers(0), 1);
}

}  // namespace
