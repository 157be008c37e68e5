/*
 * Checks who is named for the three awards of a round and what an award pays. SetUp builds a
 * winning side of four and one loser with far better numbers. The tests then edit match records
 * through RecordOf, have the round manager fill m_RoundAwards and read the result back with
 * ExpectAward. A fill can be repeated within a round and goes by the records as they are then.
 */
#include "protocol/match_notices.h"
#include "tests/rules/round_fixture.h"

namespace {

/// Four winners in slots 0 to 3.
struct RoundAwards : RoundFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        for (std::uint8_t slot = 0; slot < 4; ++slot) Enter(slot, 0).m_tMatchRecord.m_nUserNumber = 100 + slot;
        // His 50s beat the records of the winners, so he would take awards from them if the losing
        // side were considered.
        Enter(8, 1).m_tMatchRecord = {.m_nUserNumber = 108, .m_nPoints = 50, .m_nAssists = 50, .m_nHeadshots = 50};
        g_pRoundMgr->m_nRoundWinner = 0;
    }
    static MatchRecord& RecordOf(int slot) { return g_pCharacterMgr->GetCharacter(slot)->m_tMatchRecord; }
    // An award that nobody earned keeps user number -1 and is not marked as awarded, whatever its
    // kind says.
    static void ExpectAward(int award, AwardKind kind, int userNumber) {
        const RoundAward& given = g_pRoundMgr->m_RoundAwards[award];
        EXPECT_EQ(given.m_nKind, kind) << award;
        EXPECT_EQ(given.m_nUserNumber, userNumber) << award;
        EXPECT_EQ(given.m_bAwarded, userNumber != -1) << award;
    }
};

TEST_F(RoundAwards, GoToTheBestOfTheWinners) {
    g_pRoundMgr->FillRoundAwardsTeam();
    ExpectAward(0, AwardKind::MostPoints, -1);
    ExpectAward(1, AwardKind::MostCounterC, -1);
    ExpectAward(2, AwardKind::None, -1);

    // 2 points with 2 objectives outrank 3 points, so award 0 goes to slot 2. A distance of 179 is
    // one short of what counts.
    RecordOf(1).m_nPoints = 3;
    RecordOf(2).m_nPoints = 2;
    RecordOf(2).m_nObjectives = 2;
    RecordOf(3).m_nAssists = 1;
    RecordOf(0).m_nMovedDistance = 179;
    g_pRoundMgr->FillRoundAwardsTeam();
    ExpectAward(0, AwardKind::MostPoints, 102);
    ExpectAward(1, AwardKind::MostCounterC, 103);
    ExpectAward(2, AwardKind::None, -1);
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(3)->m_nAwardCount, 1u);

    RecordOf(0).m_nMovedDistance = 180;
    g_pRoundMgr->FillRoundAwardsTeam();
    ExpectAward(2, AwardKind::MostCounterH, 100);
    // One headshot goes before the distance, though slot 0 still has his 180.
    RecordOf(1).m_nHeadshots = 1;
    g_pRoundMgr->FillRoundAwardsTeam();
    ExpectAward(2, AwardKind::MostCounterE, 101);
}

TEST_F(RoundAwards, PayByTheNumberOfPlayers) {
    const HCLIENT client = engine.AddClient();
    GetRoomInfo()->nWinType = kWinByRounds;
    g_pRoundMgr->m_nRoomMaxConnectUser = 10;
    RecordOf(1).m_nPoints = 3;
    EXPECT_TRUE(g_pRoundMgr->AwardRoundEPTeam({}));
    const auto notice = HeardOnce<GAMEPROTO_SC_ROUNDMVP>(client, MSG_SC_ROUNDMVP);
    EXPECT_EQ(notice.m_nKind, 1);
    EXPECT_EQ(notice.m_nTeam, 0);
    EXPECT_EQ(notice.m_Awards[0].m_nUserNumber, 101);
    const CCharacter& winner = *g_pCharacterMgr->GetCharacter(1);
    EXPECT_EQ(winner.m_nAwardReward, 7u) << "five players";
    // Two more make seven players. The reward is added to the 7 already there, so 12 means a
    // second payment of 5.
    for (const std::uint8_t slot : {9, 10}) Enter(slot, 1);
    g_pRoundMgr->AwardRoundEPTeam({});
    EXPECT_EQ(winner.m_nAwardReward, 7u + 5) << "seven players are beyond the table";
}

TEST_F(RoundAwards, OfADeathMatchNeedSomebodyWhoStandsOut) {
    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    // Equal damage leaves it to the 2 points of slot 1, and equal ace kills below to the 4 multi
    // kills of slot 2.
    RecordOf(0).m_nDamageDealt = RecordOf(1).m_nDamageDealt = 500;
    RecordOf(1).m_nPoints = 2;
    RecordOf(2).m_nAceKills = RecordOf(3).m_nAceKills = 1;
    RecordOf(2).m_nMultiKills = 4;
    RecordOf(0).m_nHeadshots = 50;  // as many as the one in slot 8
    g_pRoundMgr->FillRoundAwardsDeathMatch();
    ExpectAward(0, AwardKind::MostPoints, 108);
    ExpectAward(1, AwardKind::TopKiller, 101);
    ExpectAward(2, AwardKind::MostCounterF, 102);
}

}  // namespace
