/*
 * Checks who may defuse the bomb and what it pays, and where a fighter's money ends. A defuser
 * first asks for leave, which reserves the bomb for him until he cancels, succeeds or is deleted;
 * success then changes the bomb's state and his score.
 */
#include "data/tp_bute.h"
#include "equipment/explosive.h"
#include "tests/support/fighters.h"

namespace {

struct Defusing : FightFixture {
    void SetUp() override {
        StartFight(kGameTypeMoneyMatch);
        // Only created if starting the fight hasn't already done so.
        if (!g_pExplosive) Create<CExplosive>("BaseClass");
        g_pExplosive->m_nState = BombState::Planted;
        g_pExplosive->m_vPosition = {1000, 0, 0};
    }
};

TEST_F(Defusing, IsTheWorkOfOne) {
    CCharacter &first = Add(0, 0), &second = Add(1, 0);
    EXPECT_FALSE(first.OnReqCanDefuseC4()) << "too far away";
    EXPECT_FALSE(first.OnDefuseC4Success()) << "he hasn't begun";

    // 200 units from the bomb is near enough; where Add put them wasn't.
    PutAt(first, {800, 0, 0}), PutAt(second, {800, 0, 0});
    EXPECT_TRUE(first.OnReqCanDefuseC4());
    EXPECT_FALSE(second.OnReqCanDefuseC4());
    EXPECT_FALSE(second.OnDefuseC4Success());
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Planted);

    second.OnCancelDefuseC4();
    EXPECT_FALSE(second.OnReqCanDefuseC4()) << "only he who defuses can cancel it";
    first.OnCancelDefuseC4();
    EXPECT_TRUE(first.OnReqCanDefuseC4());
    // Deleting the character has to free the bomb, or nobody could defuse it any more.
    g_pCharacterMgr->DeleteCharacter(0);
    EXPECT_TRUE(second.OnReqCanDefuseC4()) << "the first one has left";
    EXPECT_TRUE(second.OnDefuseC4Success());
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Defused);
    EXPECT_EQ(second.m_tScore[kScoreBombsDefused], 1);
    EXPECT_TRUE(second.m_bDefusedThisLife && second.m_tMatchRecord.m_bDefusedBomb);

    const int money = second.m_nGameMoney;
    // A late cancel must not reopen the finished work.
    second.OnCancelDefuseC4();
    EXPECT_FALSE(second.OnDefuseC4Success()) << "it pays once";
    EXPECT_EQ(second.m_nGameMoney, money);
    EXPECT_EQ(g_pExplosive->GetDefuserUserNumber(), second.m_nUsn);
}

TEST_F(Defusing, IsForLivingOpponents) {
    CCharacter &planter = Add(0, 0), &friendOfHis = Add(1, 0), &opponent = Add(8, 1);
    // SetUp only set the state. Planting properly records who did it and for which team.
    g_pExplosive->m_nState = BombState::None;
    ASSERT_TRUE(g_pExplosive->Plant({1000, 0, 0}, {}, 0, planter.m_nUsn, true));
    for (CCharacter* const character : {&planter, &friendOfHis, &opponent}) PutAt(*character, {800, 0, 0});
    EXPECT_FALSE(planter.OnReqCanDefuseC4() || friendOfHis.OnReqCanDefuseC4());
    // The team is remembered from the planting: looking up slot 0 now would make the friend an
    // opponent.
    g_pRoundMgr->m_TeamTable.AssignTeam(0, 1, true);  // an opponent has come in place of the planter
    EXPECT_FALSE(friendOfHis.OnReqCanDefuseC4());
    opponent.m_bAlive = false;
    EXPECT_FALSE(opponent.OnReqCanDefuseC4());
    opponent.m_bAlive = true;
    EXPECT_TRUE(opponent.OnReqCanDefuseC4());
}

struct Money : FightFixture {};

TEST_F(Money, HasALimitAndCountsInOneGameType) {
    StartFight(kGameTypeMoneyMatch);
    const TPBute* const prices = GetTPBute();
    ASSERT_TRUE(prices);
    CCharacter& fighter = Add(0, 0);
    // Added in 16 bits, the sum would wrap around to MaxTP - 101, so the limit has to be applied
    // in a wider type.
    fighter.m_nGameMoney = static_cast<std::uint16_t>(prices->MaxTP - 100);
    fighter.AddGameMoney(65535);
    EXPECT_EQ(fighter.m_nGameMoney, prices->MaxTP);
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    fighter.m_nGameMoney = 5;
    fighter.AddGameMoney(10);
    EXPECT_EQ(fighter.m_nGameMoney, 5);
}

}  // namespace
