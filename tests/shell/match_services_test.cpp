// Services that look at a running match.

#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "shell/utils.h"
#include "tests/support/fighters.h"

namespace {

// Lets a test decide whether the player stands in the zone, without any geometry.
struct Player : CPlayerObj {
    bool isInZone = false;
    bool GetMoveStateFlag() const override { return isInZone; }
};

struct MatchServices : FightFixture {};

TEST_F(MatchServices, ShortRoundsGiveFewerPoints) {
    StartFight(kGameTypeTeamMatch);
    // ScaleByRoundLimit changes its argument in place; here that is the lambda's own copy, which
    // is then returned.
    const auto scaled = [](float seconds, int points) {
        g_pRoundMgr->m_fRoundPlayTime = seconds;
        ScaleByRoundLimit(points);
        return points;
    };
    // A 10 second round leaves two thirds of 30 points, and one of 20 seconds leaves them whole.
    // Losses aren't softened, and a death match isn't scaled.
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
    // With no zone entered yet, the update succeeds and the player counts as outside.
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
    // The update that notices the departure returns false and also forgets the zone, so the player
    // isn't entered afterwards.
    EXPECT_FALSE(UpdatePlayerSubZoneState(&player));
    EXPECT_FALSE(IsSubZoneEntered(&player));

    GetUserInfoSlot(0)->bComputer = true;
    // The same report that let a person enter has no effect for a computer player.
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
    // The user value given at creation comes back twice: in the low seven bits of the user flags,
    // and as the first byte after the number of the creation message.
    EXPECT_EQ(g_pCommon->Flags(wreck->m_hObject, FlagWord::User) & 0x7F, 1u);
    ASSERT_FALSE(engine.sent.creationMessages.empty());
    MessageReader message = engine.sent.creationMessages.back().Reader();
    EXPECT_EQ(message.ReadBits(16), MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER);
    EXPECT_EQ(message.ReadBits(8), 1u);
    EXPECT_EQ(message.ReadBits(8), 4u);
}

}  // namespace
