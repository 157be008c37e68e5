/*
 * Checks what a player's death and his entry do to a match: how long he waits, which life he uses
 * up, whether a kill reaches the goal, who is kept as first killer and what a resumed match gives
 * back. Room data is set by hand, deaths go straight to OnPlayerDie, and the results are read from
 * the round manager, the character or the messages sent.
 */
#include "protocol/match_notices.h"
#include "tests/rules/round_fixture.h"

namespace {

struct Deaths : RoundFixture {
    // Sets the time to 1 before the death, so the result tells what the death did: 4 is the room's
    // respawn time, 1 means that the earlier time was left alone, and kNoRespawn that he stays
    // out.
    float GetWaitAfterDeath(int gameType, int winType) {
        GetRoomInfo()->nGameType = gameType;
        GetRoomInfo()->nWinType = winType;
        g_pRoundMgr->m_RespawnInfo[0].m_fTimeToRespawn = 1;
        g_pRoundMgr->OnPlayerDie(0, kNoPlayer, 0);
        return g_pRoundMgr->GetTimeToRespawn(0);
    }
};

TEST_F(Deaths, GameTypeSaysWhoComesBack) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& player = Enter(0, 0);
    GetRoomInfo()->fRespawnTime = 4;
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeTeamMatch, kWinByRounds), kNoRespawn);
    EXPECT_TRUE(g_pRoundMgr->m_RespawnInfo[0].m_bDead && !player.m_bAlive);
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeDeathMatch, kWinByKills), 4);
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeBotMixedMatch, kWinByRounds), 4);
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeLimitedWeapons, kWinByRounds), kNoRespawn);
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeLimitedWeapons, kWinByTime), 4);
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeGhostInjection, kWinGhostVariant12), 1) << "he has a time already";
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeZeda4, kWinByRounds), kNoRespawn);
    player.m_bNano = true;
    EXPECT_EQ(GetWaitAfterDeath(kGameTypeZeda4, kWinByRounds), 1) << "a mutant, too";
}

TEST_F(Deaths, LivesAreUsedUpInTheirOrder) {
    StartFight(kGameTypeAI2);
    CCharacter& player = Enter(8, 0);
    GetRoomInfo()->fRespawnTime = 4;
    // One life of each kind makes three returns: the extra life goes first, then the second, then
    // the base life, which alone raises m_nBaseLivesUsed. The fourth death finds none and brings
    // no respawn.
    player.m_nExtraLife = player.m_nSecondLife = player.m_nBaseLife = 1;
    const auto die = [&] {
        g_pRoundMgr->OnPlayerDie(8, kNoPlayer, 0);
        return std::tuple(player.m_nExtraLife, player.m_nSecondLife, player.m_nBaseLife, player.m_nBaseLivesUsed,
                          g_pRoundMgr->GetTimeToRespawn(8));
    };
    EXPECT_EQ(die(), std::tuple(0, 1, 1, 0, 4.0f));
    EXPECT_EQ(die(), std::tuple(0, 0, 1, 0, 4.0f));
    EXPECT_EQ(die(), std::tuple(0, 0, 0, 1, 4.0f));
    EXPECT_EQ(die(), std::tuple(0, 0, 0, 1, kNoRespawn));
}

TEST_F(Deaths, KillGoalIsLowerForTheLargerHandicap) {
    StartFight(kGameTypeTeamDeathMatch);
    Enter(0, 0);
    Enter(1, 0);
    Enter(8, 1);
    RoomInfo& room = *GetRoomInfo();
    room.nWinType = kWinByKills;
    room.nGoal = 50;
    const auto reachesGoal = [](int score, std::uint8_t victim, std::uint8_t killer) {
        g_pRoundMgr->m_TeamTable.m_Teams[0].m_nRoundWins = score;
        // Cleared each time, so that a killer found later comes from this very call.
        g_pRoundMgr->m_nDecidingKiller = kNoPlayer;
        return g_pRoundMgr->OnPlayerDie(victim, killer, 0);
    };
    EXPECT_FALSE(reachesGoal(40, 8, 0));
    EXPECT_TRUE(reachesGoal(50, 8, 0));
    EXPECT_EQ(g_pRoundMgr->m_nDecidingKiller, 0);
    EXPECT_FALSE(reachesGoal(50, 1, 0)) << "of the same team";
    EXPECT_FALSE(reachesGoal(50, 8, kNoPlayer));

    // With both flags set the goal of 50 no longer holds: with a larger handicap of 9, a score of
    // 3 is too low but 5 is enough.
    room.bFixedStarts = room.bHandicap = true;
    room.anTeamHandicap = {9, 4};
    EXPECT_FALSE(reachesGoal(3, 8, 0));
    EXPECT_TRUE(reachesGoal(5, 8, 0));
    // A fixed round time takes that lower goal away again, so the same 5 ends nothing.
    room.bFixedRoundTime = true;
    EXPECT_FALSE(reachesGoal(5, 8, 0));
}

TEST_F(Deaths, FirstKillerOfTheRoundIsKept) {
    StartFight(kGameTypeTeamMatch);
    Enter(0, 0);
    Enter(8, 1);
    // A death without a killer leaves the place free for slot 8, who then keeps it when slot 0
    // kills him in turn.
    g_pRoundMgr->OnPlayerDie(0, kNoPlayer, 0);
    EXPECT_EQ(g_pRoundMgr->m_nFirstKiller, kNoPlayer);
    g_pRoundMgr->OnPlayerDie(0, 8, 0);
    g_pRoundMgr->OnPlayerDie(8, 0, 0);
    EXPECT_EQ(g_pRoundMgr->m_nFirstKiller, 8);
    EXPECT_EQ(g_pRoundMgr->m_nFirstKillState, 2);
}

TEST_F(Deaths, UserOfAResumedMatchKeepsHisResults) {
    StartFight(kGameTypeTeamDeathMatch);
    ResumeRecord& record = GetRoomExtInfo()->tSlot[5];  // records aren't kept by slot
    record.bInUse = true;
    // The record lies at index 5 but the player enters slot 0, so only his user number can connect
    // the two.
    record.nUserNumber = 100;
    record.anScore = {10, -1, 12, 13, 14, 15, 16};
    record.anCounterB[10] = 9;
    record.anResult = {1, 2, 3};
    record.anShotCount[6] = 77;
    const CCharacter& player = Enter(0, 0);
    EXPECT_EQ(player.m_tScore[kScoreKills], 10);
    EXPECT_EQ(player.m_tScore[kScoreDeaths], 0) << "no server counts below that";
    EXPECT_EQ(player.m_tScore[kScoreHeadKills], 15);
    EXPECT_EQ(player.m_tScore[kScoreRoundsSurvived], 16);
    EXPECT_EQ(player.m_tScore[kScoreGroupHeadKills + 10], 9);
    EXPECT_EQ(player.m_tScore[kScoreBombsDefused], 3);
    EXPECT_EQ(GetUserInfoSlot(0)->tBag[6].nShotCount, 77u);
}

TEST_F(Deaths, RespawnOfAMutantIsAnnounced) {
    StartFight(kGameTypeNano);
    const HCLIENT client = engine.AddClient();
    // This call must stay silent, so that the notice read below is the one for 2.5 seconds.
    g_pRoundMgr->SetNanoRespawnTime(3, kNoRespawn);
    g_pRoundMgr->SetNanoRespawnTime(3, 2.5f);
    const auto notice = HeardOnce<GAMEPROTO_SC_NANO3_RESPAWN>(client, MSG_SC_NANO_RESPAWNING);
    EXPECT_EQ(notice.m_nPlayer, 3);
    EXPECT_EQ(notice.m_fSeconds, 2.5f);
}

}  // namespace
