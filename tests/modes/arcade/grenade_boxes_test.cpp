/*
 * Plays team matches on a map with two drop boxes and follows a box from its announcement through
 * its opening to its end, by a taker or by time. BeginMatch puts everybody far from both boxes,
 * RunUntilOpen waits for the first one, and the tests then count what slot 9 has heard. The rest
 * is about the grenades from the boxes: who gets one, how it is spent by a throw or a death, and
 * whom its kills belong to.
 */
#include "character/damage_types.h"
#include "equipment/weapon.h"
#include "modes/arcade/grenades/player.h"
#include "modes/arcade/grenades/rule.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "protocol/damage.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "tests/support/played_match.h"

namespace {

constexpr int kMap = 42;
constexpr std::uint16_t kGrenade = 1331;
constexpr int kSlot = kTargetSlotThrowable1;

using Box = GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX;
using Taken = GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX;

class GrenadeBoxes : public PlayedMatch {
protected:
    /// Rounds by wins have their first box after 19 seconds, and one every 30 from then on.
    void BeginMatch(int winType = kWinByRounds, bool isTestRoom = false) {
        host::Room match{.gameType = kGameTypeTeamDeathMatch, .winType = winType, .goal = 30, .respawnTime = 1};
        match.startWithAnyPlayer = isTestRoom;
        match.users = Users({0, 1, 8, 9});
        // Nobody brings anything for the throwable slot, so a grenade found there later must have
        // been given during the match.
        for (auto& [slot, user] : match.users) user.weapons = {-1, -1, 110};
        Begin(match,
              "GrenadeKnifeDropBox\n Name DropBoxFirst\n Pos 1000 50 0\n"
              "GrenadeKnifeDropBox\n Name DropBox01\n Pos 0 50 1000\n",
              kMap);
        // The row at x -1000 runs from z 0 to 1350 and stays at least 1000 away from either box,
        // so nobody takes one by accident.
        for (const int slot : {0, 1, 8, 9}) At(slot).StandAt({-1000, 0, static_cast<float>(slot * 150)});
    }
    // Slot 9 is the usual listener because no test moves him to a box; what he hears is what the
    // other team is told.
    std::vector<Box> Announced(int slot = 9) { return At(slot).Heard<Box>(MSG_SC_NOTIFY_GRENADEKNIFE_DROP_BOX); }
    std::vector<Box> Opened(int slot = 9) { return At(slot).Heard<Box>(MSG_SC_CREATE_GRENADEKNIFE_DROP_BOX); }
    std::vector<Taken> Gone(int slot = 9) { return At(slot).Heard<Taken>(MSG_SC_DESTROY_GRENADEKNIFE_DROP_BOX); }
    void RunUntilOpen() {
        // Steps of a tenth of a second, 50 seconds at most, so the times in the tests count from
        // the opening almost exactly.
        for (int i = 0; i < 500 && Opened().empty(); ++i) Run(0.1f);
        ASSERT_EQ(Opened().size(), 1u);
    }
    static int Grenade(const MatchClient& player) {
        const CWeapon* const weapon = GetWeapon(player.Character().GetWeaponSlotItem(kSlot));
        return weapon ? weapon->m_nWeaponId : -1;
    }
};

TEST_F(GrenadeBoxes, ComeAgainAndAgainAndGoByThemselves) {
    BeginMatch();
    RunUntilOpen();
    ASSERT_EQ(Announced().size(), 1u);
    EXPECT_EQ(Announced()[0].m_vPosition.x, 1000);
    EXPECT_EQ(Opened()[0].m_nBoxId, 0);
    // Counted from the opening: at 19 seconds the box is still there, at 21 it is gone with nobody
    // as its taker. The next one opens at 30 and is announced 7 seconds earlier, at 23, so it is
    // known at 24 and open at 31.
    Run(19);
    EXPECT_TRUE(Gone().empty());
    Run(2);
    ASSERT_EQ(Gone().size(), 1u);
    EXPECT_EQ(Gone()[0].m_nPlayer, kNoPlayer);
    EXPECT_EQ(Announced().size(), 1u);
    Run(3);
    EXPECT_EQ(Announced().size(), 2u) << "7 seconds before the next one opens";
    EXPECT_EQ(Opened().size(), 1u);
    Run(7);
    EXPECT_EQ(Opened().size(), 2u);
    EXPECT_EQ(Opened().back().m_nBoxId, 1);

    loading = {};
    At(8).Leave();
    // Slot 8 must hear of the open box when he enters; without this his older messages would count
    // too.
    ForgetMessages();
    ASSERT_TRUE(At(8).Enter());
    ASSERT_EQ(Opened(8).size(), 1u) << "who comes hears of it";
    EXPECT_TRUE(Opened(8)[0].m_bLate);
}

TEST_F(GrenadeBoxes, AreForTheWholeTeamOfWhoeverComesFirst) {
    BeginMatch();
    At(8).StandAt({1000, 0, 0});
    RunUntilOpen();
    Run(1);
    EXPECT_TRUE(Gone().empty()) << "he has waited there";
    // A box goes to whoever arrives once it is open. Slot 8 stood there before and gets nothing,
    // although he was first on the spot.
    At(0).StandAt({1000, 0, 30});
    Run(0.5f);
    for (const int slot : {0, 1, 8, 9}) {
        SCOPED_TRACE(slot);
        ASSERT_EQ(Gone(slot).size(), 1u);
        EXPECT_EQ(Gone(slot)[0].m_nPlayer, 0);
        // True for slot 1 alone: neither the taker himself nor the other team is told of a
        // teammate.
        EXPECT_EQ(Gone(slot)[0].m_bTeammate, slot == 1);
        EXPECT_EQ(Grenade(At(slot)), slot < 8 ? kGrenade : -1);
    }
    // The taker has the grenade in his hand at once, while his teammate keeps the weapon he was
    // holding.
    EXPECT_EQ(At(0).Character().GetCurrentWeaponSlot(), kSlot);
    EXPECT_EQ(At(1).Character().GetCurrentWeaponSlot(), kTargetSlotMelee);

    At(1).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(Grenade(At(1)), kGrenade) << "it goes along into the next bag";

    ForgetMessages();
    At(0).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kGrenade});
    EXPECT_EQ(Grenade(At(0)), -1);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GRENADEKNIFE_SPENDOUT_ALL_GRENADE), 1u);

    At(0).TakeWeapon(kTargetSlotMelee);
    At(0).Shoot(At(1), 50);
    EXPECT_EQ(At(1).Character().m_nHealth, 100) << "of his own team";
    // Death spends a grenade as a throw does. Slot 1 never threw his, yet a second throw is told
    // in his name, going straight down at 2500.
    Kill(At(8), At(1));
    EXPECT_EQ(Grenade(At(1)), -1);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GRENADEKNIFE_SPENDOUT_ALL_GRENADE), 2u);
    const auto thrown = At(9).Heard<GAMEPROTO_SC_THROWGRENADE>(MSG_SC_THROWGRENADE);
    ASSERT_EQ(thrown.size(), 2u);
    EXPECT_EQ(thrown[1].m_nPlayer, 1);
    EXPECT_EQ(thrown[1].m_vVelocity.y, -2500);
}

TEST_F(GrenadeBoxes, TheGrenadeOfTheDeadEarnsHimItsKills) {
    BeginMatch();
    // The cast to a reference throws if this match has made characters of another class, so the
    // test can't go on with the wrong rule.
    ASSERT_TRUE(dynamic_cast<GamePlayer_GrenadeKnife&>(At(0).Character()).GiveSlot3Weapon(kGrenade, true));
    Run(4);  // in which nothing hurts
    At(8).StandAt(At(0).Feet() + LTVector{100, 0, 0});
    Kill(At(8), At(0));
    // Read after his death and before the explosion, so the one kill added below can only be the
    // grenade's.
    const int kills = At(0).Character().m_tScore[kScoreKills];
    ForgetMessages();
    At(0).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kGrenade});
    EXPECT_EQ(At(9).CountHeard(MSG_SC_THROWGRENADE), 0u) << "it has fallen already";
    Run(0.5f);
    // The victim's own client reports the damage and names slot 0, who is dead by now, as the
    // attacker.
    At(8).Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                                 .m_nDamage = 200,
                                                 .m_nDamageType = kDamageExplosion,
                                                 .m_nAttacker = 0,
                                                 .m_bSelf = true,
                                                 .m_vSourcePos = At(8).Middle()});
    ASSERT_FALSE(At(8).Character().m_bAlive);
    EXPECT_EQ(At(0).Character().m_tScore[kScoreKills], kills + 1);
}

TEST_F(GrenadeBoxes, FollowTheTimesOfATestRoom) {
    BeginMatch(kWinByRounds, true);
    RunUntilOpen();
    ForgetMessages();
    At(0).Command("/ct BoxNext 10");
    const auto hearTimes = [&] {
        return At(9).Heard<GAMEPROTO_SC_GRENADEKNIFE_CHEAT_RESPAWN_TIME>(MSG_SC_GRENADEKINFE_CHEAT_RESPWAN_TIME);
    };
    auto times = hearTimes();
    ASSERT_EQ(times.size(), 1u);
    EXPECT_EQ(times[0].m_fFirst, 40);
    EXPECT_EQ(times[0].m_fInterval, 10);
    Run(10.5f);
    EXPECT_EQ(Opened().size(), 1u);
    ForgetMessages();
    At(0).Command("/ct boxnotify 5");
    At(0).Command("/ct boxnext nonsense");
    Run(30);
    EXPECT_TRUE(Announced().empty());
    // A bound, not an exact count: a word in place of a number mustn't set off a stream of
    // messages within these 30 seconds.
    EXPECT_LT(At(9).CountHeard(MSG_SC_GRENADEKINFE_CHEAT_RESPWAN_TIME), 4u);

    ForgetMessages();
    // Times set by command last until the next start. The offset goes from the ordered 5 back to
    // -7, which is the 7 seconds before the opening.
    GetGrenadeKnifeRule()->StartMatch();
    times = hearTimes();
    ASSERT_EQ(times.size(), 2u) << "the old ones, and those of the new round";
    EXPECT_EQ(times[0].m_fNotifyOffset, 5);
    EXPECT_EQ(times[1].m_fNotifyOffset, -7);
}

}  // namespace
