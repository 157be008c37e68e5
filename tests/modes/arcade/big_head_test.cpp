/*
 * Plays matches of the big head mode with two teams of two and checks points, head levels, the
 * show time and the report. Begin writes a small script, starts the match and waits until players
 * can be hurt; the tests then kill until a team has its 20 points. The show time starts with that
 * kill, and the Run calls after it are counted against its length. The members teamDamage and away
 * have to be set before Begin.
 */
#include "modes/arcade/big_head.h"
#include "character/damage_types.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "modes/arcade/big_head/player.h"
#include "protocol/big_head.h"
#include "protocol/damage.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/weapon.h"
#include "tests/support/gun_field.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"

namespace {

using Time = GAMEPROTO_SC_BIGHEAD_TIME;

constexpr std::uint16_t kSpade = 11, kBodyArmour = 131;

struct BigHeadTest : PlayedMatch {
    /// A kill is worth 10 points, 20 make a show time of 10 s.
    void Begin(int showTime = 10, std::string_view objects = {}) {
        m_Scripts.Add("Script/Mode/BigHead/BigHead.nut",
                      "BHMODE_SHOWTIME_POINT <- 20; BHMODE_SHOWTIME <- " + std::to_string(showTime) + R"(;
BHMODE_WEAPONINDEX <- 11; BHMODE_BIGHEAD_DAMAGE <- 0.5; BHMODE_BIGHEAD_KNIFEDAMAGE <- 0.5; BHMODE_BIGHEAD_SPEED <- 1.2;
BHMODE_POINT_LV1 <- 8; BHMODE_POINT_LV2 <- 9; BHMODE_POINT_LV3 <- 10; BHMODE_POINT_LV4 <- 11; BHMODE_POINT_LV5 <- 12;
BHMODE_BONUS_KNIFE <- 1; BHMODE_BONUS_GRANADE <- 2; BHMODE_BONUS_HEADSHOT <- 3; BHMODE_BONUS_BIGHEADKILL <- 4;
BHMODE_BONUS_WALLSHOT <- 5;)");
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
        host::Room ordered{.gameType = kGameTypeBigHead, .winType = 2, .goal = 1, .respawnTime = 1};
        ordered.teamDamage = teamDamage;
        ordered.users = Users({0, 1, 8, 9});
        for (auto& [slot, user] : ordered.users) user.clothes = {kBodyArmour};
        PlayedMatch::Begin(std::move(ordered), objects);
        Run(4);  // nobody is protected any more
        ForgetMessages();
    }
    // The cast to a reference throws when the slot has a character of another mode.
    GamePlayer_BigHead& Player(int slot) const { return dynamic_cast<GamePlayer_BigHead&>(At(slot).Character()); }
    std::uint16_t InHand(int slot) const { return Player(slot).m_pWeapon ? Player(slot).m_pWeapon->m_nWeaponId : 0; }

    bool teamDamage = false;
    const OwnScripts m_Scripts{};
};

TEST_F(BigHeadTest, ATeamThatKillsEnoughHasItsShowTime) {
    Begin();
    const std::uint16_t rifle = InHand(1);
    Kill(At(0), At(8));
    // Heads start at level 2: a kill lifts the killer to 3, a death lowers the victim to 1.
    EXPECT_EQ(Player(0).m_nHeadLevel, 3);
    EXPECT_EQ(Player(8).m_nHeadLevel, 1);
    EXPECT_EQ(At(9).Heard<Time>(MSG_SC_BIGHEAD_TIME).back().m_nPoints, 10);
    EXPECT_FALSE(IsTeamInShowTime(&Player(0)));

    Kill(At(0), At(9));
    const Time start = At(9).Heard<Time>(MSG_SC_BIGHEAD_TIME).back();
    // The second kill is worth 11 at the higher level, but the team's count stops at the 20 it
    // needs. The report below has the full 21.
    EXPECT_EQ(start.m_nPoints, 20);
    // A share of the show time and not seconds: 1 is all of it.
    EXPECT_EQ(start.m_fTimeLeft, 1);
    for (const int slot : {0, 1}) {
        EXPECT_TRUE(IsBigHead(&Player(slot)));
        EXPECT_EQ(InHand(slot), kSpade);
    }
    // 4 s of the 10 are gone after this. With Run(2) and Run(6) below it makes 12, so the show
    // time is over there.
    Run(4);

    // He keeps the weapon, whatever he asks for, and in the next life.
    At(1).Say(MSG_CS_REQ_CHANGEWEAPON, GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = 0});
    At(1).Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = 0});
    At(1).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(InHand(1), kSpade);
    EXPECT_NE(Player(1).GetWeaponSlotItem(0), kNoWeapon);
    At(8).Shoot(At(0), 40);
    // 40 * BHMODE_BIGHEAD_DAMAGE = 20, taken from 100.
    EXPECT_EQ(Player(0).m_nHealth, 80) << "half of it";
    At(0).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(Player(0).m_nHealth, 80) << "a bag heals nobody";
    At(8).Say(MSG_CS_SETARMOR_REQ, GAMEPROTO_CS_SETARMOR_REQ{.m_nSlot = 1, .m_nItemId = kBodyArmour});
    ASSERT_NE(GetArmor(Player(8).m_anArmorIndex[1]), nullptr);
    At(0).Shoot(At(8), 1);
    EXPECT_FALSE(Player(8).m_bAlive) << "a blow is enough, whatever he wears";
    EXPECT_EQ(Player(0).m_BigHeadKills.m_nCount, 1);
    Kill(At(9), At(0));
    EXPECT_EQ(Player(9).m_BigHeadsKilled.m_nCount, 1);
    Run(2);
    EXPECT_EQ(InHand(0), kSpade);
    At(0).Say(MSG_CS_SETARMOR_REQ, GAMEPROTO_CS_SETARMOR_REQ{.m_nSlot = 1, .m_nItemId = kBodyArmour});
    ASSERT_NE(GetArmor(Player(0).m_anArmorIndex[1]), nullptr);
    EXPECT_EQ(At(0).Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE).back().m_nArmor, 0) << "it doesn't serve him yet";

    Run(6);
    EXPECT_FALSE(IsTeamInShowTime(&Player(1)));
    EXPECT_EQ(Player(1).m_nHeadLevel, 2);
    EXPECT_EQ(InHand(1), rifle);
    EXPECT_NE(GetWeapon(Player(1).GetWeaponSlotItem(2))->m_nWeaponId, kSpade);

    const GameEndImage report = [&] {
        Run(40);
        return RunToReport();
    }();
    EXPECT_EQ(report.m_nBigHeadAward, (std::array{100, 100, 109}));
    EXPECT_EQ(report.m_nBigHeadPoints[0], 21) << "the larger the head, the more";
    // Index 5 counts the deaths with a big head. Others go by the level at death, as for slot 8,
    // who first died at level 2.
    EXPECT_EQ(report.m_nBigHeadDeaths[0][5], 1);
    EXPECT_EQ(report.m_nBigHeadDeaths[8][2], 1);
    EXPECT_EQ(report.m_nShowTime[0][0], 7) << "all slots of the team count";
    EXPECT_EQ(report.m_nShowTime[0][1], 1);
    EXPECT_EQ(report.m_nShowTimePlayers[1][0], 2);
}

TEST_F(BigHeadTest, ASuicideCostsOnlyTheHighestLevel) {
    Begin();
    const auto die = [&](int slot) {
        // He names himself as the attacker. 1000 is enough in a show time, too, where half of it
        // is still 500.
        At(slot).Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = 112,
                                                        .m_nDamage = 1000,
                                                        .m_nDamageType = kDamageExplosion,
                                                        .m_nAttacker = static_cast<std::uint8_t>(slot),
                                                        .m_bSelf = true});
        // A failed ASSERT leaves this lambda and not the test, so the checks after the call still
        // run.
        ASSERT_FALSE(At(slot).Character().m_bAlive) << At(slot).Character().m_nHealth;
    };
    die(9);
    EXPECT_EQ(Player(9).m_nHeadLevel, 2);
    Player(8).SetHeadLevel(4);
    die(8);
    EXPECT_EQ(Player(8).m_nHeadLevel, 3);
    EXPECT_EQ(At(0).Heard<Time>(MSG_SC_BIGHEAD_TIME).back().m_nPoints, 0);

    Run(5);
    for (const int victim : {8, 9}) Kill(At(0), At(victim));
    // Slot 1 has a big head by now. His suicide counts as a death with one, but nobody gets a big
    // head kill for it.
    die(1);
    EXPECT_EQ(Player(1).m_BigHeadKills.m_nCount, 0);
    EXPECT_EQ(Player(1).m_BigHeadsKilled.m_nCount, 0);
    EXPECT_EQ(Player(1).m_nDeaths[5], 1);
}

TEST_F(BigHeadTest, HisBlowTakesAQuarterOfAMatesHealth) {
    teamDamage = true;
    Begin();
    for (const int victim : {8, 9}) Kill(At(0), At(victim));
    At(0).Shoot(At(1), 1);
    // A mate loses 25 of 100, whatever the 1 in the report says; an opponent would be dead.
    EXPECT_EQ(Player(1).m_nHealth, 75);
}

TEST_F(BigHeadTest, WhoComesInTheShowTimeIsPartOfIt) {
    away = {1};
    // 30 s, so that the show time still lasts when he has come in and 4 s have passed.
    Begin(30);
    Kill(At(0), At(8));
    Kill(At(0), At(9));
    ASSERT_TRUE(At(1).Enter());
    Run(4);
    EXPECT_TRUE(At(1).IsAlive());
    EXPECT_EQ(InHand(1), kSpade);
    EXPECT_EQ(GetBigHeadScale(&Player(1)), 5);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_BIGHEAD_INFO), 1u);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_BIGHEAD_KILL), 1u) << "of the team that has one";
}

TEST_F(BigHeadTest, TheRoundsEndTellsHowMuchOfTheShowWasLeft) {
    Begin(100);
    for (const int victim : {8, 9}) Kill(At(0), At(victim));
    const auto last = [&] { return At(9).Heard<Time>(MSG_SC_BIGHEAD_TIME).back(); };
    RunUntil([&] { return last().m_bRoundEnd; });
    EXPECT_EQ(last().m_nPoints, 0);
    // Between 40 and 60 of the 100 s are left when the round ends, told as a share.
    EXPECT_GT(last().m_fTimeLeft, 0.4f);
    EXPECT_LT(last().m_fTimeLeft, 0.6f);
}

TEST_F(BigHeadTest, NobodySitsAtAMachineGunInHisShowTime) {
    Begin(10, GunField::kObjects);
    const GunField field{engine};
    const std::uint16_t rifle = InHand(1);
    // Use gives back the slot of whoever sits at the gun afterwards, or kNoPlayer.
    ASSERT_EQ(field.Use(At(1)), 1);
    EXPECT_NE(InHand(1), rifle);
    for (const int victim : {8, 9}) Kill(At(0), At(victim));
    EXPECT_EQ(InHand(1), kSpade);
    EXPECT_EQ(field.Use(At(1)), kNoPlayer);
    Run(4);
    EXPECT_EQ(field.Use(At(8)), 8) << "it is free for the others";
    // He sits there no more, so letting go of the gun mustn't bring back his rifle early. That
    // comes after Run(8), 12 s after the start.
    At(1).Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ);
    EXPECT_EQ(InHand(1), kSpade);
    Run(8);
    EXPECT_EQ(InHand(1), rifle);
}

TEST_F(BigHeadTest, NobodyKeepsItsWeaponWhoHangsOnARopeAtItsEnd) {
    Begin(10, "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n");
    const std::uint16_t knife = At(1).WeaponIn(kTargetSlotMelee), rifle = InHand(1);
    for (const int victim : {8, 9}) Kill(At(0), At(victim));
    At(1).StandAt({0, 0, 0});
    At(1).AskForRope(true);
    ASSERT_TRUE(Player(1).m_bOnRappel);
    // The show time ends while he hangs on the rope. His weapons are compared after he has let go
    // and the match has run on for a moment.
    Run(12);
    ASSERT_FALSE(IsBigHead(&Player(1)));
    At(1).AskForRope(false);
    Run(0.1f);
    EXPECT_EQ(At(1).WeaponIn(kTargetSlotMelee), knife);
    EXPECT_EQ(InHand(1), rifle);
}

TEST_F(BigHeadTest, IsPlayedWithoutShowTimes) {
    // With a length of 0 the 21 points of two kills start nothing, and the head just grows from
    // level 2 to 4.
    Begin(0);
    Kill(At(0), At(8));
    Kill(At(0), At(9));
    EXPECT_FALSE(IsTeamInShowTime(&Player(0)));
    EXPECT_EQ(Player(0).m_nHeadLevel, 4);
    const GameEndImage report = [&] {
        Run(50);
        return RunToReport();
    }();
    EXPECT_EQ(report.m_nBigHeadAward, (std::array{100, -1, -1}));
}

}  // namespace
