/*
 * Follows a player's stay in a sub zone: a reported position begins it, the flag that the test
 * player overrides lets it go on, and the first update without that flag ends it and returns
 * false.
 */
#include "player/sub_zones.h"

#include "player/player_obj.h"
#include "tests/support/fighters.h"

namespace {

struct Player : CPlayerObj {
    bool isInZone = false;
    bool GetMoveStateFlag() const override { return isInZone; }
};

struct SubZones : FightFixture {};

TEST_F(SubZones, APlayerKeepsHisZoneUntilHeLeavesIt) {
    StartFight(kGameTypeTeamMatch);
    auto& player = Add<Player>(0, 0);
    player.m_bRespawnAck = true;
    // Without a zone there is nothing to lose, so the update succeeds.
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

    // A computer player's report doesn't enter a zone at all.
    GetUserInfoSlot(0)->bComputer = true;
    ReportSubZonePosition(&player, {1, 2, 3});
    EXPECT_FALSE(IsSubZoneEntered(&player));
    EXPECT_FALSE(IsStillInSubZone(nullptr));
}

}  // namespace
