// The monsters of the Shipyard: what all of them can do, and what only some do.
#include "character/damage.h"
#include "modes/defence/monsters/shark_merman.h"
#include "modes/defence/monsters/sice_crab.h"
#include "modes/defence/monsters/tripod.h"
#include "shell/math.h"
#include "tests/support/monster_trial.h"

#include <string>

namespace {

// Tries the Shipyard's monsters in a level of one waypoint and six numbered nodes. One suite sends
// the listed kinds through two lives each; the tests on ShipyardMonster look closer at the TriPod,
// the harpoon drone, the shark and the bubbles. Those tests begin with BeginSafe, which sets
// script values before anything spawns and clears the messages, and then compare state and
// messages at chosen times. Several of them turn on the fact that a dead monster's object serves
// again, so nothing of its former life may show in the next.
enum Row {
    kWaterSpeedilo = 175,
    // Counts on from 175, so this is 176 and kSharkMerMan is 180. A name put in between would
    // shift the rows after it.
    kSiceCrab,
    kHarpoonDrone,
    kMachinegunDrone,
    kTriPod,
    kSharkMerMan,
    kBonusHarpoonDrone = 192,
    kBonusMachinegunDrone
};

/// The TriPod's laser sweeps over both players.
std::string GetLevel() {
    std::string level = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 90 -2000
    NextIndex 1
)";
    // Makes the nodes 40 to 45, the even ones at x -1000 and the odd ones at x 1000. Each pair
    // spans 2000 along the x axis at z 0.
    for (int i = 40; i < 46; ++i)
        level += "SLNode\n    Index " + std::to_string(i) + "\n    Pos " + (i % 2 ? "1000 0 0\n" : "-1000 0 0\n");
    return level;
}

struct ShipyardMonsters : MonsterTrial {};

TEST_P(ShipyardMonsters, FightAndComeBackAsNew) { LiveTwice(GetLevel()); }

// The shark's script makes its skill certain, so that the one skill expected of it doesn't hang on
// chance.
INSTANTIATE_TEST_SUITE_P(
    All, ShipyardMonsters,
    testing::Values(MonsterKind{.name = "WaterSpeedilo", .row = kWaterSpeedilo, .attacks = {16}},
                    MonsterKind{.name = "SiceCrab", .row = kSiceCrab, .attacks = {59}},
                    MonsterKind{.name = "HarpoonDrone", .row = kHarpoonDrone, .hurts = false},
                    MonsterKind{.name = "BonusHarpoonDrone", .row = kBonusHarpoonDrone, .hurts = false},
                    MonsterKind{.name = "BonusMachinegunDrone", .row = kBonusMachinegunDrone, .hurts = false},
                    MonsterKind{.name = "MachinegunDrone", .row = kMachinegunDrone, .attacks = {16, 8}},
                    MonsterKind{.name = "TriPod", .row = kTriPod, .skills = 4},
                    MonsterKind{.name = "SharkMerMan",
                                .row = kSharkMerMan,
                                .attacks = {16, 17},
                                .skills = 1,
                                .script = "SharkMerMan_SkillActiveRate <- 100"}),
    MonsterTrial::GetName);

class ShipyardMonster : public DefenceMatch {
protected:
    // The default script is a bare 0, which runs and changes nothing, so that tests without
    // settings pass the same check. The messages of the first 5 s are dropped, as the tests count
    // from zero.
    void BeginSafe(const char* script = "0") {
        BeginDefence(GetLevel());
        ASSERT_TRUE(RunScriptString(script));
        Run(5);  // people are safe at first
        ForgetMessages();
    }
};

TEST_F(ShipyardMonster, TheTriPodRisesInEachOfItsLives) {
    // The laser is the certain choice of the first phase, and with a time of 0 it is over as soon
    // as it starts.
    BeginSafe("TriPod_LaserSkillRate_Phase1 <- 100; TriPod_LaserSkillTime <- 0");
    AI2ServerObject* first = nullptr;
    for (int life = 0; life < 2; ++life) {
        AI2ServerObject& boss = AddMonster({0, 90, 1400}, 500, "TriPod", kTriPod);
        // The second life must use the object of the first, or the test would say nothing about
        // what is left over from it.
        if (first) ASSERT_EQ(&boss, first);
        first = &boss;
        // The boss is placed at y 90 and starts far below: -14410 after 9 s and -4410 after 11 s.
        // The first skill comes after 12 s, so none is heard at 11 s and one at 13 s.
        Run(9);
        EXPECT_EQ(PlaceOf(boss).y, 90 - 14500) << life;
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_BOSS_OPENING), 1u);
        Run(2);
        EXPECT_EQ(PlaceOf(boss).y, 90 - 4500) << life;
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), 0u);
        Run(2);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), 1u);
        Run(2);
        ForgetMessages();
        boss.KillSelf();
        // No time passes between the death and this list, so both changes of phase come from
        // KillSelf. The first 32 bits of the second one are skipped to get at the phase.
        auto phases = Heard(At(8).Client(), MSG_SC_AI2MODE_SHIPYARD_CHANGE_CLIENTPHASE);
        ASSERT_EQ(phases.size(), 2u);
        phases[1].ReadBits(32);
        EXPECT_EQ(phases[1].ReadBits(32), 4u) << "a laser without a time is at its end at once";
        // Longer than the 12 s after which a living boss begins its skills, so phases still
        // waiting would show up here. It also gives the object time to become free for the next
        // life.
        Run(12);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_CHANGE_CLIENTPHASE), 2u) << "the dead have no phases";
        ForgetMessages();
    }
}

/// Phases of the life before don't count either.
TEST_F(ShipyardMonster, TheTriPodFightsInThreePhases) {
    BeginSafe();
    AI2ServerObject& boss = AddMonster({0, 90, 1400}, 1000, "TriPod", kTriPod);
    Run(0.2f);
    EXPECT_EQ(boss.m_nPhase, 1);
    // Of 1000 health the shots leave 650 and then 300, which puts the boss in phase 2 and phase 3.
    // The short run afterwards gives it time to notice.
    for (const int phase : {2, 3}) {
        At(8).ShootObject(boss.m_hObject, 350);
        Run(0.2f);
        EXPECT_EQ(boss.m_nPhase, phase);
    }
    ForgetMessages();
    // Tells player 9 alone where the boss stands; player 8 knows already and must hear nothing
    // twice.
    boss.SyncToClient(At(9).Client());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_SHIPYARD_CHANGE_CLIENTPHASE), 1u) << "for who has just joined";
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_CHANGE_CLIENTPHASE), 0u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_SHIPYARD_BOSS_OPENING), 1u) << "it still rises";
    boss.KillSelf();
    // Leaves the object time to become free. The next monster gets the same one, and its phase
    // must be 1 again, not the 3 it died with.
    Run(12);
    EXPECT_EQ(&AddMonster({0, 90, 1400}, 1000, "TriPod", kTriPod), &boss);
    Run(0.2f);
    EXPECT_EQ(boss.m_nPhase, 1);
}

/// Its wall of light has no ends, and burns who stays in it.
TEST_F(ShipyardMonster, TheTriPodsLaserBurnsBehindItsNodes) {
    BeginSafe("TriPod_LaserSkillRate_Phase1 <- 100");
    // The nodes end at x 1000, so x 3000 is beyond them but on the same line, at z 0. Player 9
    // stands between the nodes but 500 off the line, and must stay unhurt.
    At(8).StandAt({3000, 0, 0});
    At(9).StandAt({0, 0, 500});
    AI2ServerObject& boss = AddMonster({0, 90, 1400}, 1000, "TriPod", kTriPod);
    // The sweep starts at 12 + 2.5 = 14.5 s, so the player has been in the light for 0.7 s at
    // most. From there on he loses 15 a second: 15 at 16.2 s and 30 at 17.2 s.
    Run(15.2f);  // it begins after 12 s, and sweeps 2.5 s later
    const int health = Player(8).m_nHealth;
    EXPECT_EQ(health, Player(8).m_nMaxHealth) << "not at the first touch";
    Run(1);
    EXPECT_EQ(Player(8).m_nHealth, health - 15);
    Run(1);
    EXPECT_EQ(Player(8).m_nHealth, health - 30);
    EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth);
    ForgetMessages();
    boss.SyncToClient(At(9).Client());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), 1u) << "for who has just joined";
}

/// Also when nobody is there for the second one.
TEST_F(ShipyardMonster, TheTriPodsMissilesFollowTheirTargets) {
    BeginSafe("TriPod_LaserSkillRate_Phase1 <- 0; TriPod_MissileSkillRate_Phase1 <- 100");
    // Kills player 9, so that player 8 is the one living target left.
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(9).m_hObject, true);
    AddMonster({0, 90, 1400}, 1000, "TriPod", kTriPod);
    // Stops at the first damage, within 40 s at the latest. One skill must have been announced by
    // then, so the damage comes from the first missiles.
    for (int i = 0; i < 40 && Player(8).m_nHealth == Player(8).m_nMaxHealth; ++i) Run(1);
    EXPECT_LT(Player(8).m_nHealth, Player(8).m_nMaxHealth);
    // The inner int makes this a vector of int, as HeardSkills returns one.
    EXPECT_EQ(HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), std::vector{int{TriPodLife::kMissiles}});
}

/// Nobody earns anything by its end, and nobody is hurt.
TEST_F(ShipyardMonster, AHarpoonDroneDivesAtWhoeverShootsAtIt) {
    BeginSafe();
    AI2ServerObject& drone = AddMonster({-500, 90, 1400}, 500, "HarpoonDrone", kHarpoonDrone);
    // With no range and no target the drone can't find anybody by itself, so the target it has
    // later must come from the shot.
    drone.m_fSearchRange = 0;
    drone.GetAI2Controller()->ClearTarget();
    Run(1);
    EXPECT_FALSE(drone.GetTargetHandle());
    At(9).ShootObject(drone.m_hObject, 1);
    // Read after the shot, so that fuel earned by the shot itself isn't mistaken for a reward for
    // the drone's end.
    const int fuel = Player(9).GetFuel();
    Run(0.3f);
    EXPECT_EQ(drone.GetTargetHandle(), Player(9).m_hObject);
    EXPECT_EQ(drone.m_fMoveSpeedRate, 1.5f);
    Run(6);
    EXPECT_FALSE(drone.m_bAlive);
    EXPECT_EQ(Player(9).GetFuel(), fuel);
    EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth);
}

TEST_F(ShipyardMonster, NobodyShakesAHarpoonDroneOffByDying) {
    BeginSafe();
    const AI2ServerObject& drone = AddMonster({-500, 90, 1800}, 500, "HarpoonDrone", kHarpoonDrone);
    // Kept apart, because it is compared again after the player has left.
    const HOBJECT attacker = Player(9).m_hObject;
    Run(1);
    At(9).ShootObject(drone.m_hObject, 1);
    // The attacker dies before the drone has had any time to react to his shot. It must take him
    // as its target all the same, and lets go of him when he leaves the match.
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, attacker, true);
    Run(0.3f);
    ASSERT_FALSE(Player(9).IsAlive());
    EXPECT_EQ(drone.GetTargetHandle(), attacker);
    At(9).Leave();
    Run(0.2f);
    EXPECT_TRUE(drone.m_bAlive);
    EXPECT_NE(drone.GetTargetHandle(), attacker);
}

/// Also when its grade leaves nothing of the hit. If it dies in its leap, clients hear that this is over.
TEST_F(ShipyardMonster, ASharkLeapsAfterAHit) {
    BeginSafe("SharkMerMan_SkillActiveRate <- 100; SharkMerMan_SkillActiveLength <- 30");
    // The cast throws if the class name yields another type, so a wrong name fails here and not
    // later on.
    auto& shark = dynamic_cast<SharkMerMan&>(AddMonster({-500, 90, 1400}, 500, "SharkMerMan", kSharkMerMan));
    shark.m_AIData.fDamageScale = 0;
    // Three hits on one shark: one of 0, one of 10 while its damage is restricted, and one of 10
    // that counts. Each pass first checks that the hit before it caused no leap, and the last hit
    // is checked after the loop.
    for (const auto& [amount, isSafe] : {std::pair(0.0f, false), {10.0f, true}, {10.0f, false}}) {
        EXPECT_FALSE(shark.IsInSkill());
        shark.m_bRestrictDamage = isSafe;
        DamageStruct{.m_fDamageAmount = amount}.Send(Player(8).m_hObject, shark.m_hObject, true);
    }
    EXPECT_TRUE(shark.IsInSkill());
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL), 0u);
    shark.m_AIData.fDamageScale = 1;
    shark.KillSelf();
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL), 1u);
}

/// That holds it in the air, and then the jump goes on.
TEST_F(ShipyardMonster, ASharkLeapsInAJumpToo) {
    BeginSafe("SharkMerMan_SkillActiveRate <- 100; SharkMerMan_SkillActiveLength <- 30");
    auto& shark = dynamic_cast<SharkMerMan&>(AddMonster({-500, 90, 1400}, 500, "SharkMerMan", kSharkMerMan));
    Run(1);
    const LTVector goal = PlaceOf(shark) + LTVector{300, 0, 0};
    shark.GetController()->SetJump(goal, 5, 0.8f, 0);  // as on a link of its path
    // Set by hand because no path link starts this jump; the controller alone doesn't set the
    // flags.
    shark.m_bStateFlag = shark.m_bWallJumping = true;
    Run(0.5f);
    const LTVector place = PlaceOf(shark);
    EXPECT_GT(place.y, goal.y + 20);
    // The shark is more than 20 above its goal here. The leap must freeze it there, so after a
    // whole second its place is exactly the same.
    At(8).ShootObject(shark.m_hObject, 10);
    Run(1);
    EXPECT_TRUE(shark.IsInSkill());
    EXPECT_EQ(PlaceOf(shark), place);
    // The order of these waits matters: the leap ends first, and then the jump it interrupted runs
    // on to its goal.
    RunUntil([&] { return !shark.IsInSkill(); });
    RunUntil([&] { return !shark.GetController()->IsBusy(); });
    EXPECT_EQ(PlaceOf(shark).x, goal.x);
    EXPECT_TRUE(shark.IsInSkill()) << "it strikes where it lands";
}

/// It strikes once in its life when it lands, and never without a value for its damage.
TEST_F(ShipyardMonster, ASharkStrikesWhereItFirstLands) {
    BeginSafe("SharkMerMan_SkillRange <- 30");
    auto& shark = dynamic_cast<SharkMerMan&>(AddMonster({-500, 90, 1400}, 500, "SharkMerMan", kSharkMerMan));
    const int damage = shark.m_nStrikeDamage;
    // Two landings of the same shark. The first costs the player the full strike damage, the
    // second nothing, and it doesn't start the skill either.
    for (const int lost : {damage, 0}) {
        const int health = Player(8).m_nHealth;
        shark.GetController()->SetJump(PlaceOf(shark) + LTVector{200, 0, 0}, 10, 0.8f, 0);  // as on a link of its path
        shark.m_bStateFlag = true;
        // Waits up to 5 s for the flag to drop, which marks the landing. The strike hits within
        // the next 0.6 s, and the skill is over 0.6 s after that.
        for (int i = 0; i < 50 && shark.m_bStateFlag; ++i) Run(0.1f);
        EXPECT_EQ(shark.IsInSkill(), lost != 0);
        Run(0.6f);
        EXPECT_EQ(Player(8).m_nHealth, health - lost);
        Run(0.6f);
        EXPECT_FALSE(shark.IsInSkill());
    }
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL), 1u);
}

/// Without a speed it would hang in the air for ever.
TEST_F(ShipyardMonster, ABubbleWithoutASpeedBurstsAtOnce) {
    BeginSafe();
    ProjectileLaunch launch{.target = {0, 90, 0}, .damage = 5, .radius = 300};
    // The launch is handed over as a bare pointer, so it must live at least until CreateObject
    // returns.
    g_pServer->CreateObject(g_pServer->FindClass("BubbleProjectile"), {.position = {0, 90, 2000}, .userData = &launch});
    Run(0.3f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_BUBBLE_BOOM), 1u);
    // The burst and the removal are two messages: the first comes within 0.3 s, the second by 3.5
    // s.
    Run(3.2f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_BUBBLE_DESTROY), 1u);
}

TEST_F(ShipyardMonster, BubblesBurstAtTheLivingOnly) {
    BeginSafe();
    for (const bool isAlive : {false, true}) {
        ForgetMessages();
        // Halfway on the bubble's way from z 2000 to z 0. At speed 500 it gets there after 2 s,
        // and after 2.5 s it would be at z 750, still short of its target. A burst by then can
        // therefore only come from him.
        At(9).StandAt({0, 0, 1000});
        if (!isAlive) DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(9).Object(), true);
        ASSERT_EQ(At(9).Character().IsAlive(), isAlive);
        ProjectileLaunch launch{.target = {0, 90, 0}, .speed = 500, .damage = 5, .radius = 300};
        g_pServer->CreateObject(g_pServer->FindClass("BubbleProjectile"),
                                {.position = {0, 90, 2000}, .userData = &launch});
        Run(2.5f);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_BUBBLE_BOOM), isAlive ? 1u : 0u);
        // Gives the dead player up to 30 s to come back, since the second pass needs him alive.
        for (int i = 0; i < 300 && !At(9).Character().IsAlive(); ++i) Run(0.1f);
    }
}

}  // namespace
