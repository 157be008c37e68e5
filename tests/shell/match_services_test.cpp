// Services that look at a running match.

#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "shell/hidden2_elimination.h"
#include "shell/random.h"
#include "shell/utils.h"
#include "tests/support/fighters.h"

namespace {

struct Player : CPlayerObj {
    bool isInZone = false;
    bool GetMoveStateFlag() const override { return isInZone; }
};

struct MatchServices : FightFixture {};

TEST_F(MatchServices, ShortRoundsGiveFewerPoints) {
    StartFight(kGameTypeTeamMatch);
    const auto scaled = [](float seconds, int points) {
        g_pRoundMgr->m_fRoundPlayTime = seconds;
        ScaleByRoundLimit(points);
        return points;
    };
    EXPECT_EQ(scaled(10, 30), 20);
    EXPECT_EQ(scaled(20, 30), 30);
    EXPECT_EQ(scaled(10, -30), -30);
    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    EXPECT_EQ(scaled(10, 30), 30);
}

TEST_F(MatchServices, APlayerKeepsHisZoneUntilHeLeavesIt) {
    StartFight(kGameTypeTeamMatch);
    auto& player = Add<Player>(0, 0);
    player.m_bRespawnAck = true;
    EXPECT_TRUE(UpdatePlayerSubZoneState(&player));
    EXPECT_TRUE(IsOutsideSubZoneProtection(&player));

    ReportSubZonePosition(&player, {1, 2, 3});
    player.m_SubZone.m_nZone = 1;
    player.isInZone = true;
    EXPECT_TRUE(IsSubZoneEntered(&player));
    EXPECT_FALSE(IsOutsideSubZoneProtection(&player));
    EXPECT_TRUE(UpdatePlayerSubZoneState(&player));
    EXPECT_TRUE(IsSubZoneEntered(&player));

    player.isInZone = false;
    EXPECT_FALSE(UpdatePlayerSubZoneState(&player));
    EXPECT_FALSE(IsSubZoneEntered(&player));

    GetUserInfoSlot(0)->bComputer = true;
    ReportSubZonePosition(&player, {1, 2, 3});
    EXPECT_FALSE(IsSubZoneEntered(&player));
    EXPECT_FALSE(IsStillInSubZone(nullptr));
}

TEST_F(MatchServices, AWreckTellsItsTeamToEveryClient) {
    StartMatch();
    const BaseClass* const wreck =
        g_pServer->CreateObject(g_pServer->FindClass("Wave_OneWayBrokenHummerTower"), {.userValue = 1});
    ASSERT_NE(wreck, nullptr);
    RunFrames();
    EXPECT_EQ(g_pCommon->Flags(wreck->m_hObject, FlagWord::User) & 0x7F, 1u);
    ASSERT_FALSE(engine.sent.creationMessages.empty());
    MessageReader message = engine.sent.creationMessages.back().Reader();
    EXPECT_EQ(message.ReadBits(16), MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER);
    EXPECT_EQ(message.ReadBits(8), 1u);
    EXPECT_EQ(message.ReadBits(8), 4u);
}

struct Hidden2Elimination : FightFixture {
    void Start() {
        StartFight(kGameTypeGhostElimination);
        event.m_pOwner = g_pRoundMgr;
        for (const int slot : {0, 1, 2, 3}) {
            Add(static_cast<std::uint8_t>(slot), slot % 2);
            g_pRoundMgr->m_RespawnInfo[slot].m_bInUse = true;
        }
    }
    void Kill(std::initializer_list<int> slots) {
        for (const int slot : slots) g_pRoundMgr->m_RespawnInfo[slot].m_bDead = true;
    }

    CRoundEndEventHidden2Elimination event;
};

TEST_F(Hidden2Elimination, TheLastTeamWins) {
    EXPECT_FALSE(event.CheckRoundEnd());
    Start();
    Kill({0});
    EXPECT_FALSE(event.CheckRoundEnd());
    Kill({2});
    g_pRoundMgr->m_bCountedRound = false;
    EXPECT_FALSE(event.CheckRoundEnd());
    g_pRoundMgr->m_bCountedRound = true;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 1);
    EXPECT_FALSE(event.GetResult().m_bTimeOver);
    EXPECT_EQ(event.GetGameMoney(1, false), 4500);
    g_pRoundMgr->m_TeamTable.m_Teams[1].m_nWinStreak = 3;
    EXPECT_EQ(event.GetGameMoney(0, true), 3200);
    Kill({1, 3});
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, kNoTeam);
}

TEST_F(Hidden2Elimination, TheClockAndAVoteDecideToo) {
    Start();
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, kNoTeam);
    EXPECT_TRUE(event.GetResult().m_bTimeOver);
    Kill({1});
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0);

    g_pRoundMgr->m_bDecisionVote = g_pRoundMgr->m_bDecisionReached = true;
    auto& teams = g_pRoundMgr->m_TeamTable.m_Teams;
    teams[0].m_nRoundDeaths = 3;
    teams[1].m_nRoundDeaths = 5;
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 1);
    teams[0].m_nRoundDeaths = 5;
    GetCharacterInSlot(2)->m_tMatchRecord.m_nPoints = 9;
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0);
    GetCharacterInSlot(3)->m_tMatchRecord.m_nPoints = 9;
    SeedRandom(1);
    std::set<int> winners;
    for (int i = 0; i < 20; ++i) {
        event.CheckRoundEnd();
        winners.insert(event.GetResult().m_nRoundWinner);
    }
    EXPECT_EQ(winners, (std::set<int>{0, 1}));
}

}  // namespace
