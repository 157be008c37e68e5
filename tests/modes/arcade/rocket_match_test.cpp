/*
 * Plays a team death match through protocol messages and checks the rocket launcher that lasts for
 * one life: how many rockets it holds, when it goes away and which explosions count. The tuning
 * values go into a script before the match begins. Clients then send shots and explosion reports,
 * and slot 9 is the one whose received messages are checked. The time sent back with a shot serves
 * as that rocket's number, so a test must collect the shots before it can report an explosion.
 */
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "protocol/purchase.h"
#include "protocol/weapon.h"
#include "tests/support/allocations.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"

namespace {

constexpr int kRocketMap = 40;
constexpr std::uint16_t kLauncher = 1720;

class Rockets : public PlayedMatch {
protected:
    // The script and the folders must be set before Begin. The tests rely on a chance of 100
    // giving two rockets and a chance of 0 giving one. Dropping the messages of the start lets
    // later counts cover only what a test causes.
    void BeginRockets(int bonusChance) {
        scripts.Add("Script/SpecialRpgKnife.nut", "SpecialRpgKnife_WeaponIndex <- 1720;\nBonusAmmoChance <- " +
                                                      std::to_string(bonusChance) +
                                                      ".0;\nSpecialRpgKnife_RPGWarHeadMoveTime <- 3000;\n");
        engine.SetDataFolders({scripts.folder, PackedTables(), "sample"});
        host::Room room{.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 1};
        room.users = Users({0, 1, 8, 9});
        for (auto& [slot, user] : room.users) user.weapons = {101, -1, 110};
        Begin(room, {}, kRocketMap);
        Run(6);  // at first nobody can be hurt
        ForgetMessages();
    }
    // The message names slot 9 whoever sends it. The rocket still belongs to the sender, as the
    // explosion test shows.
    static void Shoot(MatchClient& player, const LTVector& start = {0, 900, 0}) {
        player.Say(MSG_CS_SPECIALRPGKNIFE_WARHEAD_SHOOT,
                   GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT{.m_Shot = {.m_nPlayer = 9, .m_vStart = start}});
    }
    static void Explode(MatchClient& player, std::uint32_t time, int shooter) {
        player.Say(MSG_CS_SPECIALRPGKNIFE_WARHEAD_BOOM,
                   RocketBoomReport{.m_nTime = time, .m_nPlayer = static_cast<std::uint8_t>(shooter), .m_nValue = 7});
    }
    static void ChangeBag(MatchClient& player) {
        player.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    }
    // Gives -1 when another weapon or none is in hand, to tell that apart from 0, an empty
    // launcher.
    static int CountRockets(const MatchClient& player) {
        const CWeapon* const weapon = player.Character().m_pWeapon;
        return weapon && weapon->m_nWeaponId == kLauncher ? weapon->m_nClip : -1;
    }
    std::vector<std::uint32_t> HearShots() {
        std::vector<std::uint32_t> times;
        for (const auto& shot :
             At(9).Heard<GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK>(MSG_SC_SPECIALRPGKNIFE_WARHEAD_SHOOT_ACK))
            times.push_back(shot.m_nTime);
        return times;
    }
    std::vector<RocketBoomNotice> HearBooms() {
        return At(9).Heard<RocketBoomNotice>(MSG_SC_SPECIALRPGKNIFE_WARHEAD_BOOM_ACK);
    }

    OwnScripts scripts{{}};
};

TEST_F(Rockets, LastForOneLife) {
    BeginRockets(100);
    MatchClient& anna = At(0);
    EXPECT_EQ(CountRockets(anna), 2);
    anna.TakeWeapon(kTargetSlotMelee);
    EXPECT_EQ(CountRockets(anna), 2) << "the knife is for later";
    ChangeBag(anna);
    EXPECT_EQ(anna.CountHeard(MSG_SC_SPECIALRPGKNIFE_BONUS_RPG_AMMO), 1u);
    Shoot(anna);
    ChangeBag(anna);
    EXPECT_EQ(CountRockets(anna), 1) << "another bag has no more of them";
    EXPECT_EQ(anna.CountHeard(MSG_SC_SPECIALRPGKNIFE_BONUS_RPG_AMMO), 1u);
    // One rocket is left for these two shots, so the total heard stays at two, and the empty
    // launcher gives way to the knife.
    Shoot(anna);
    Shoot(anna);
    EXPECT_EQ(HearShots().size(), 2u);
    EXPECT_EQ(anna.Character().GetCurrentWeaponSlot(), kTargetSlotMelee);
    ChangeBag(anna);
    EXPECT_EQ(anna.Character().GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon) << "nor a gun of its own";
    EXPECT_EQ(anna.Character().GetCurrentWeaponSlot(), kTargetSlotMelee);
    EXPECT_EQ(anna.CountHeard(MSG_SC_SPECIALRPGKNIFE_WEARSACK_NOTRPG), 1u);
}

TEST_F(Rockets, ArentForSale) {
    BeginRockets(0);
    Shoot(At(0));
    At(0).Say(MSG_CS_BUYAMMO, GAMEPROTO_CS_BUYAMMO{.m_nSlot = kTargetSlotPrimary, .m_bFull = true});
    Shoot(At(0));
    EXPECT_EQ(HearShots().size(), 1u);
}

TEST_F(Rockets, TakeNoMemory) {
    BeginRockets(100);
    Shoot(At(0));
    // Slot 0 has fired before and slot 8 has not, so this covers both a repeated shot and a
    // player's first one.
    EXPECT_EQ(CountAllocations(engine, [&] { Shoot(At(0)); }), 0);
    EXPECT_EQ(CountAllocations(engine, [&] { Shoot(At(8)); }), 0);
    Run(5.1f);
    EXPECT_EQ(HearBooms().size(), 3u);
}

TEST_F(Rockets, GoWithTheirOwner) {
    BeginRockets(0);
    MatchClient &anna = At(0), &ben = At(8);
    Shoot(ben);
    Shoot(ben);
    ASSERT_EQ(ben.Character().GetCurrentWeaponSlot(), kTargetSlotMelee);
    // The handle is read while she is alive. He will stand where she fell with an empty primary
    // slot, so neither distance nor a full slot can explain the refusal.
    const std::uint16_t hers = anna.Character().GetWeaponSlotItem(kTargetSlotPrimary);
    Kill(ben, anna);
    ben.StandAt(anna.Feet());
    ben.Say(MSG_CS_PICKUPWEAPONREQ, GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = hers, .m_vPosition = ben.Middle()});
    EXPECT_EQ(ben.Character().GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon) << "hers isn't for him";
}

TEST_F(Rockets, ExplodeWhereTheirShooterSaysOrByThemselves) {
    BeginRockets(0);
    Shoot(At(0));
    Shoot(At(8));
    Shoot(At(1));
    const std::vector<std::uint32_t> times = HearShots();
    ASSERT_EQ(times.size(), 3u);
    EXPECT_EQ(times[1], times[0] + 1) << "each has a number of its own";
    // Refused in turn: a stranger naming the shooter, a stranger naming himself, and a shooter
    // giving the number of somebody else's rocket.
    Explode(At(9), times[0], 0);
    Explode(At(9), times[0], 9);
    Explode(At(0), times[1], 0);
    EXPECT_TRUE(HearBooms().empty());
    Explode(At(0), times[0], 0);
    Explode(At(0), times[0], 0);
    ASSERT_EQ(HearBooms().size(), 1u);
    EXPECT_TRUE(HearBooms()[0].m_bHit);
    EXPECT_EQ(HearBooms()[0].m_nValue, 7);

    At(8).Leave();
    Run(0.1f);
    ASSERT_EQ(HearBooms().size(), 2u);
    EXPECT_EQ(HearBooms()[1].m_nTime, times[1]);
    EXPECT_FALSE(HearBooms()[1].m_bHit);
    // Only the rocket of slot 1 is left. It is still flying after 4.9 seconds and has exploded by
    // 5.1.
    Run(4.8f);
    EXPECT_EQ(HearBooms().size(), 2u);
    Run(0.2f);
    EXPECT_EQ(HearBooms().size(), 3u);
}

TEST_F(Rockets, HitWhoStandsBeforeTheLauncher) {
    BeginRockets(0);
    MatchClient &anna = At(0), &ben = At(8);
    anna.StandAt({0, 0, 0});
    At(1).StandAt({0, 0, 40});  // of her team
    ben.StandAt({0, 0, 120});
    Shoot(anna, {0, 90, 200});
    // He is 120 from her but only 80 from the rocket's start at 200, so he is spared. Later he is
    // 10 from the shooter and 140 from the start, and dies.
    EXPECT_TRUE(ben.Character().m_bAlive) << "the rocket began nearer to him than she stands";
    EXPECT_TRUE(HearBooms().empty());
    ben.StandAt({0, 0, 50});
    At(9).StandAt({1000, 0, 0});
    Shoot(At(1), {0, 90, 190});
    EXPECT_FALSE(ben.Character().m_bAlive);
    EXPECT_EQ(HearBooms().size(), 1u);
}

}  // namespace
