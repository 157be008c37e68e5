// Creeps: their delivery, who wins them, what they give, and how they end.
#include "modes/wave/cards/commander_flag.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/wave.h"
#include "protocol/way_points.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"
#include "world/mounted_object.h"

#include <set>

namespace {

// The tests start a Wave match with a creep volume at the origin, let its creep land, move players
// in and out of it and then read the messages they heard and the state of the volume. Players at
// 300 from the centre count as inside and those at 1000 as outside. BeginWith comes first, then
// Deliver, then Win, and a creep that was won has to be destroyed before Deliver can bring the
// next one. The text below stops after the key WeaponType, and BeginWith completes it with the
// kind.
constexpr const char* kPlaces = R"(
CCReepVolume
    Name         Place
    Pos          0 100 0
    Dims         400 100 400
    VolumeIndex  2
    WeaponType   )";

/// Players 0 and 1 against 8 and 9, all far away from the creep in the middle.
struct Creeps : PlayedMatch {
    static constexpr float kFlight = 5, kDomination = 15;

    // The kind may carry further lines of the same object, as the mortar test does with its
    // MountedWeapon, whereas more starts objects of its own.
    void BeginWith(std::string_view kind, std::string_view more = "") {
        Begin({.gameType = kGameTypeWave}, std::string(kPlaces).append(kind).append("\n").append(more));
        Run(4);  // nobody is protected any more
        ForgetMessages();
    }
    // Looks the volume up by name on every call. A missing object or one of another class throws
    // here and so fails the test.
    static CCReepVolume& Place() {
        return dynamic_cast<CCReepVolume&>(*g_pServer->ObjectOf(g_pServer->FindObjects("Place").at(0)));
    }
    /// Ten seconds later it has landed.
    void Deliver() {
        // Without this the match would sit out the full wait between creeps. The ASSERT below
        // leaves only this helper, not the test that called it.
        WaveCreepMgr::GetInstance().ShortenResetWaits();
        Run(10.2f);
        ASSERT_EQ(Place().m_nState, CCReepVolume::kActive);
    }
    // One player needs fifteen seconds, and the half second is a margin. It works only while
    // nobody of the other team is inside, and the player still stands there afterwards.
    void Win(MatchClient& player) {
        player.StandAt({300, 0, 0});
        Run(kDomination + 0.5f);
    }
    // Counts what this player was told, not what he began: the start goes to the whole team that
    // dominates, wherever its members stand, and not to the enemy.
    static std::size_t CountStarts(const MatchClient& player) {
        return player.Heard<GAMEPROTO_SC_START_TANGO_DOMINATION>(MSG_SC_TANGO_DOMINATION).size();
    }
};

TEST_F(Creeps, ComeByHelicopterAndKillWhoeverStandsBelow) {
    BeginWith("Buff", "WayPoint\n Name HelicopterMid\n Pos 0 1000 3000\n PointType CargoHelicopter\n");
    MatchClient &below = At(0), &beside = At(8);
    WaveCreepMgr::GetInstance().ShortenResetWaits();
    Run(1);
    // The two stand one unit to either side of a limit of 100: at 99 the landing creep kills, at
    // 101 it does not. Both are inside the volume.
    below.StandAt({99, 0, 0});
    beside.StandAt({0, 0, 101});
    Run(3);
    const auto flights = below.Heard<GAMEPROTO_SC_NJ_CARGO_HELICOPTER>(MSC_SC_NJ_CARGO_HELICOPTER);
    ASSERT_EQ(flights.size(), 1u);
    const auto& flight = flights[0];
    EXPECT_EQ(flight.m_nPoints[0], 0);
    EXPECT_EQ(flight.m_nPoints[1], 1);
    EXPECT_EQ(flight.m_nPoints[flight.m_nPointCount - 1], 4) << "the place of index 2 lies to the left";
    EXPECT_EQ(flight.m_nLanding, 5);
    // The way point is 3162 away from the origin, the square root of 1000² + 3000², so a route
    // through it cannot be shorter.
    EXPECT_GE(flight.m_nDistance, 3162u);
    EXPECT_EQ(flight.m_nCreepKind, kCreepBuff);
    EXPECT_TRUE(below.IsAlive());

    // The distance divided by 1000 gives the seconds until the helicopter is there, and the creep
    // then needs its own five. For 3162 that is about 8.2 seconds.
    Run(static_cast<float>(flight.m_nDistance) / 1000 + kFlight);
    EXPECT_EQ(below.Heard<GAMEPROTO_SC_CREATE_TANGO>(MSG_SC_TANGO_CREATED).size(), 1u);
    EXPECT_FALSE(below.IsAlive());
    EXPECT_TRUE(beside.IsAlive());
    EXPECT_EQ(CountStarts(beside), 1u) << "he was there before it";
}

TEST_F(Creeps, ComeEvenWhenAFrameLastsLongerThanTheirFlight) {
    BeginWith("Buff");
    // ShortenResetWaits is not needed here, because such huge steps use up the wait by themselves.
    for (int frame = 0; frame < 3; ++frame) WaveCreepMgr::GetInstance().Update(1000);
    Run(kFlight + 1);
    EXPECT_EQ(Place().m_nState, CCReepVolume::kActive);
}

TEST_F(Creeps, AreWonByTheTeamThatStaysAlone) {
    BeginWith("Buff");
    Deliver();
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    anna.StandAt({300, 0, 0});
    Run(5);
    EXPECT_EQ(CountStarts(ada), 1u);
    EXPECT_EQ(CountStarts(ben), 0u);

    ben.StandAt({-300, 0, 0});
    // Twenty seconds would be more than enough to win, so this shows that time stands still while
    // both teams are inside.
    Run(20);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_PAUSE_DOMINATION), 1u);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATED), 0u);
    // Ben leaves and Ada arrives before the next frame, so one message tells of both the
    // resumption and the bonus. Anna's 5 seconds are kept. Two players then count double: after 3
    // seconds it stands at 11 of 15, after 6 it would be 17, so the creep is won in between.
    ben.StandAt({-300, 0, 1000});
    ada.StandAt({300, 0, 100});
    Run(3);
    const auto starts = ada.Heard<GAMEPROTO_SC_START_TANGO_DOMINATION>(MSG_SC_TANGO_DOMINATION);
    ASSERT_EQ(starts.size(), 2u);
    EXPECT_NEAR(starts[1].m_fElapsed, 5, 0.5f);
    EXPECT_EQ(starts[1].m_fBonus, 1);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATED), 0u);
    Run(3);
    const auto won = ben.Heard<GAMEPROTO_SC_DOMINATED_TANGO>(MSG_SC_TANGO_DOMINATED);
    ASSERT_EQ(won.size(), 1u) << "two are twice as fast";
    EXPECT_EQ(won[0].m_nTeam, 0);
    EXPECT_EQ(won[0].m_fScoringTime, 60);
    EXPECT_EQ(Place().m_nState, CCReepVolume::kCaptured);
    EXPECT_EQ(Place().m_nTeam, 0);
}

TEST_F(Creeps, PassToTheEnemyWhoIsLeft) {
    BeginWith("Buff");
    Deliver();
    MatchClient &anna = At(0), &ben = At(8);
    anna.StandAt({300, 0, 0});
    Run(10);
    ben.StandAt({-300, 0, 0});
    Run(0.5f);
    anna.StandAt({300, 0, -1000});
    // Had Anna's ten seconds passed to Ben, he would have reached twenty by now. His own count
    // reaches fifteen only during the next run.
    Run(10);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATED), 0u) << "he begins anew";
    Run(6);
    ASSERT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATED), 1u);
    EXPECT_EQ(Place().m_nTeam, 1);

    // The others destroy it, and the next one takes its time.
    ben.StandAt({-300, 0, 1000});
    anna.StandAt({300, 0, 0});
    // Destroying a creep that was won also takes an enemy who stays there alone, and sixteen
    // seconds are enough for it.
    Run(16);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATION_DESTROYED), 1u);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_CANCE_DESTORY), 1u);
    EXPECT_EQ(Place().m_nState, CCReepVolume::kInactive);
    // Anna still stands inside, but an inactive volume must not be destroyed a second time.
    Run(2);
    EXPECT_EQ(ben.CountHeard(MSG_SC_TANGO_DOMINATION_DESTROYED), 1u);
}

TEST_F(Creeps, GiveATeamWhatTheyAreFor) {
    BeginWith("Random");
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    // The flag keeps Ada in play although the shot takes all her health. A medical creep won by
    // her team must leave her at zero.
    CFlagImmortal(ada.Object(), 3600).Apply({1000001}, ada.Character());
    ben.Shoot(ada, 150);
    ASSERT_TRUE(ada.Character().m_bImmortal);
    std::set<int> kinds;
    // The kind is drawn at random, so the loop goes on until three different ones have come, and
    // 30 deliveries keep it from running forever. If all three were equally likely, one would be
    // missed about once in 64,000 runs.
    for (int creeps = 0; creeps < 30 && kinds.size() < 3; ++creeps) {
        // With both at 50, a medical creep shows up as full health for Anna and as no change for
        // Ben.
        for (const MatchClient* const player : {&anna, &ben}) player->Character().m_nHealth = 50;
        Deliver();
        ForgetMessages();
        Win(anna);
        switch (Place().m_nKind) {
            case kCreepArmor:
                EXPECT_NE(anna.Character().m_anArmorIndex[0], 255);
                EXPECT_EQ(ben.Character().m_anArmorIndex[0], 255);
                break;
            case kCreepLaptop:
                EXPECT_EQ(anna.CountHeard(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_ACK), 1u);
                EXPECT_EQ(ben.CountHeard(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_ACK), 0u);
                break;
            case kCreepMedical:
                EXPECT_EQ(anna.Character().m_nHealth, FindPlayerReplicationInfo(anna.Object())->m_MaxHealth);
                EXPECT_EQ(ben.Character().m_nHealth, 50);
                EXPECT_EQ(ada.Character().m_nHealth, 0) << "nothing saves her";
                break;
            default: ADD_FAILURE() << "such creeps come later";
        }
        kinds.insert(Place().m_nKind);
        anna.StandAt({300, 0, -1000});
        // Nobody is inside any more, yet the creep ends by itself within eleven seconds. Only then
        // can the next pass call Deliver.
        Run(11);
        EXPECT_EQ(anna.CountHeard(MSG_SC_TANGO_DOMINATION_DESTROYED), 1u);
    }
    EXPECT_EQ(kinds.size(), 3u);
}

TEST_F(Creeps, LendAMortarUntilItIsEmpty) {
    BeginWith("Mortar\n MountedWeapon Mortar", R"(
CMountedMortar
    Name             Mortar
    MountedType      1
    LocationTrigger  Room
    LocationWeapon   Room
WorldModel
    Name  Room
    Pos   0 50 0
    Dims  100 50 100
)");
    const CMountedObject& mortar = *CMountedObjectMgr::GetInstance().GetMount(0);
    Deliver();
    // Landing alone does not unlock the mortar. It takes a team that wins the creep.
    EXPECT_FALSE(mortar.IsEnabled());
    Win(At(8));
    EXPECT_TRUE(mortar.IsEnabled());
    EXPECT_EQ(Place().m_nTeam, 1);
    MatchClient& newcomer = At(1);
    // A player who enters later has missed the message that unlocked the mortar, so he must be
    // told of its state on entering, and he alone.
    newcomer.Leave();
    ForgetMessages();
    ASSERT_TRUE(newcomer.Enter());
    Run(0.1f);
    EXPECT_EQ(newcomer.CountHeard(MSG_SC_INIT_MOUNTED_MORTAR), 1u);
    EXPECT_EQ(newcomer.CountHeard(MSG_SC_ENABLE_MOUNTED_WEAPON), 1u);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ENABLE_MOUNTED_WEAPON), 0u) << "he knows it";
    // No frame runs between these calls and the checks, so the mortar must be locked and the creep
    // destroyed within the calls.
    for (int i = 0; i < 2; ++i) WaveCreepMgr::GetInstance().OnMortarEndScore();
    EXPECT_FALSE(mortar.IsEnabled());
    EXPECT_EQ(At(0).CountHeard(MSG_SC_TANGO_DOMINATION_DESTROYED), 1u);
    Deliver();
}

TEST_F(Creeps, OfAStartedRoundReplaceTheOldOnes) {
    BeginWith("Random", R"(
CCReepVolume
    Name        Second
    Pos         0 100 600
    Dims        100 100 100
    WeaponType  mortar
CCReepVolume
    Name        Third
    Pos         600 100 0
    Dims        100 100 100
    WeaponType  nothing
)");
    // The match has already set up its creeps, so this is a second start. If the old ones stayed,
    // more than two would land. The volume with the unknown kind delivers nothing, which leaves
    // two out of three.
    WaveCreepMgr::GetInstance().StartCreeps();
    WaveCreepMgr::GetInstance().ShortenResetWaits();
    Run(11);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_TANGO_CREATED), 2u);
}

}  // namespace
