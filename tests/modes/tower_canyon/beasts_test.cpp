// The beasts of the tower that leap over its floor.
#include "character/damage.h"
#include "modes/tower_canyon/monsters/glacial_beast.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/tower_match.h"

#include <numbers>

namespace {

enum Row { kBabyBeast = 221, kGlacialBeast };
constexpr int kHardFloor = 99, kBelly = 4;
constexpr const char* kBallsBeforeItLeaps = "GlacialBeast.BigleapCoolTime <- 3.0;";
// These are the codes by which HeardSteps picks out a skill of GlacialBeast. 5 is left out, so
// kSwing is 7.
enum Skill { kBigLeap = 1, kIceBlood, kSpikeBall, kFrozenBreath, kWeaponHit = 6, kSwing };

// Puts a beast into a tower match, bends its settings by script and follows it through the skill
// notices that the client in slot 8 hears, together with the players' health and the beast's
// place. Settings are written before AddMonster, so that the beast lives under them from its first
// moment.
struct Beasts : TowerMatch {
    using Steps = std::vector<int>;

    // The same seed before each test makes the random choices of the beasts repeat. A change that
    // draws one more random number can therefore shift what they do here.
    void SetUp() override { SeedRandom(3); }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }

    /// What clients hear of a skill of GlacialBeast. 0: of BabyBeast, which has only one.
    Steps HeardSteps(int skill) const {
        Steps steps;
        // The reader is a copy, so reading moves only its own position. After two fields of 32
        // bits comes a code. For BabyBeast it is the step itself; for GlacialBeast it names the
        // skill and the step follows. A notice that goes on with 1, 2 thus adds 2 for kBigLeap.
        for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AI3MODE_AI_SKILL_INFO)) {
            notice.ReadBits(32);
            notice.ReadBits(32);
            const auto code = static_cast<int>(notice.ReadBits(32));
            if (skill == 0) steps.push_back(code);
            if (skill != 0 && code == skill) steps.push_back(static_cast<int>(notice.ReadBits(32)));
        }
        return steps;
    }
};

TEST_F(Beasts, BabyBeastFightsAndComesBackAsNew) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("BabyBeast_BigleapPercent <- 100.0;"));
    LiveTwice({"BabyBeast", kBabyBeast, {"M-combo1_Claws"}, {0}});
}

TEST_F(Beasts, GlacialBeastFightsAndComesBackAsNew) {
    BeginTower();
    GetRoomInfo()->nAILevel = kHardFloor;
    bool hits = false;
    LiveTwice({"GlacialBeast", kGlacialBeast, {}, {kBigLeap, kSpikeBall, kFrozenBreath, kSwing}},
              [&](AI3ServerObject& monster, int step) {
                  // The boss survives this; the tests of its ball deal the same 10000 before they
                  // wait for one.
                  if (step == 200) At(8).ShootObject(monster.m_hObject, 10000);
                  // It attacks only at times, so the flag gathers what is seen over all steps.
                  hits |= monster.IsAttacking();
              });
    EXPECT_TRUE(hits);
}

TEST_F(Beasts, LeapOverPeopleAndComeDownOnThem) {
    BeginTower();
    ASSERT_TRUE(
        RunScriptString("BabyBeast_BigleapPercent <- 100.0; BabyBeast_BigleapRange <- 6;"
                        "BabyBeast_BigleapDamageRange <- 6;"));
    // Far off, so that only player 8 is where the beast comes down.
    At(9).StandAt({1500, 0, -1500});
    AI3ServerObject& beast = AddMonster("BabyBeast", kBabyBeast, {-500, 90, 1800});
    beast.m_fMoveSpeed = 300;
    float top = 0;
    // The condition also does the measuring: it is asked again and again while the match runs, so
    // the highest point is caught although the beast is on the ground at the end.
    RunUntil([&] {
        top = std::max(top, PlaceOf(beast).y);
        return HeardSteps(0).size() == 4;
    });
    EXPECT_EQ(HeardSteps(0), (Steps{2, 3, 6, 7}));
    EXPECT_NEAR(top, 1700, 50);
    EXPECT_NEAR(PlaceOf(beast).y, 98, 10);
    // Coming down costs 40 of 100, and only the one who is under it.
    EXPECT_EQ(Health(8), 60);
    EXPECT_EQ(Health(9), 100);
}

TEST_F(Beasts, StayOverTheMiddleOfTheFloor) {
    BeginTower();
    ASSERT_TRUE(
        RunScriptString("BabyBeast_BigleapPercent <- 100.0; BabyBeast_BigleapRange <- 0;"
                        "BabyBeast_BigleapCenterRange <- 8;"));
    // Both players stand at the far end, so the beast has reason to go well beyond the limit that
    // is set here.
    At(9).StandAt({0, 0, -1900});
    At(8).StandAt({0, 0, -1900});
    AI3ServerObject& beast = AddMonster("BabyBeast", kBabyBeast, {0, 90, 1900});
    float furthest = 0;
    RunUntil([&] {
        // Only places high in the air count; z is sampled there and the smallest value is kept.
        if (PlaceOf(beast).y > 1600) furthest = std::min(furthest, PlaceOf(beast).z);
        // The check for an empty list has to come first, because back() may not be called on one.
        return !HeardSteps(0).empty() && HeardSteps(0).back() == 3;
    });
    // The range of 8 in the script means 800 units from the middle, so z goes down to about -800
    // though the players are at -1900.
    EXPECT_NEAR(furthest, -800, 50);
}

TEST_F(Beasts, NeverLandOutsideTheLevel) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("GlacialBeast.BigleapMoveTimeMin <- 9.0; GlacialBeast.BigleapRange <- 40;"));
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500});
    beast.m_fMoveSpeed = 20;
    // The lists are compared as a whole, so this holds only while step 6 is the newest, and an
    // unexpected step in between would keep it from ever holding.
    RunUntil([&] { return HeardSteps(kBigLeap) == Steps{2, 3, 6}; });
    EXPECT_GT(PlaceOf(beast).z, -2000);
    EXPECT_NEAR(PlaceOf(beast).y, 300, 1);
}

TEST_F(Beasts, CorpsesFallDown) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("BabyBeast_BigleapPercent <- 100.0;"));
    AI3ServerObject& beast = AddMonster("BabyBeast", kBabyBeast, {0, 90, 1900});
    RunUntil([&] { return PlaceOf(beast).y > 1500; });
    At(8).ShootObject(beast.m_hObject, 10000);
    ASSERT_FALSE(beast.m_bAlive);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3_DEAD_DROP), 1u);
    // It falls from above 1500 to its resting height of 140 within this time.
    Run(0.7f);
    EXPECT_FLOAT_EQ(PlaceOf(beast).y, 140);
}

TEST_F(Beasts, EnoughDamageBringsTheFlyingBossDown) {
    BeginTower();
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {0, 90, 1500});
    // Only the first step has been heard, so the shots hit the boss early in its leap.
    RunUntil([&] { return HeardSteps(kBigLeap) == Steps{2}; });
    At(8).ShootObject(beast.m_hObject, 1000, kBelly);
    At(8).ShootObject(beast.m_hObject, 1000, kBelly);
    Run(1);
    EXPECT_TRUE(beast.m_bGroggy);
    Run(3);
    EXPECT_FALSE(beast.m_bGroggy);
    // An undisturbed leap goes 2, 3, 6, as the test of the level's borders shows; one that is shot
    // down goes on with 4, 5 and 7.
    EXPECT_EQ(HeardSteps(kBigLeap), (Steps{2, 4, 5, 7}));
    // On the ground, 300 into the belly make it bleed, as the next test shows; here 2000 do not.
    EXPECT_TRUE(HeardSteps(kIceBlood).empty());
}

TEST_F(Beasts, BossBleedsIceThatHurtsWhoStandsInIt) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("GlacialBeast.IceBloodRange <- 30.0; GlacialBeast.IceBloodMaxCount <- 4;"));
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {0, 90, 1500});
    beast.m_bHoldPosition = true;
    // Damage elsewhere must not count: these 1000 alone would be more than the 300 that are
    // needed.
    At(8).ShootObject(beast.m_hObject, 1000, 1);
    At(8).ShootObject(beast.m_hObject, 200, kBelly);
    EXPECT_TRUE(HeardSteps(kIceBlood).empty());
    // 200 + 100 reach 300 and bring three patches of ice at once.
    At(8).ShootObject(beast.m_hObject, 100, kBelly);
    EXPECT_EQ(HeardSteps(kIceBlood), (Steps{1, 1, 1}));
    // Another 300 would bring three more, but the script allows four in all, so only one is added.
    At(8).ShootObject(beast.m_hObject, 300, kBelly);
    EXPECT_EQ(HeardSteps(kIceBlood), (Steps{1, 1, 1, 1}));
    Run(1.5f);
    EXPECT_GT(At(8).CountHeard(MSG_SC_AI3_DAMAGESITE_EFFECT), 5u);
    EXPECT_LE(Health(8), 90);
    EXPECT_GE(Health(8), 80);
    EXPECT_EQ(Health(8), Health(9));
    Run(5);
    // Four patches with three notices each make 12. They are gone by then, so health must not fall
    // any more.
    EXPECT_EQ(HeardSteps(kIceBlood).size(), 12u);
    const int health = Health(8);
    Run(1);
    EXPECT_EQ(Health(8), health);
}

TEST_F(Beasts, BossBreathesColdOnThoseBeforeIt) {
    BeginTower();
    GetRoomInfo()->nAILevel = kHardFloor;
    // Player 9 is 700 behind the beast, which the half turn makes face the other way.
    At(9).StandAt({-500, 0, 1900});
    AI3ServerObject& beast =
        AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1200}, RotationFromEuler(0, std::numbers::pi_v<float>, 0));
    beast.m_bHoldPosition = true;
    RunUntil([&] { return HeardSteps(kFrozenBreath) == Steps{2, 4}; });
    // Two hits of 30 take 100 down to 40.
    EXPECT_EQ(Health(8), 40);  // in each of two seconds
    EXPECT_EQ(Health(9), 100);
}

TEST_F(Beasts, BossSwingsAroundItself) {
    BeginTower();
    GetRoomInfo()->nAILevel = kHardFloor;
    ASSERT_TRUE(RunScriptString("GlacialBeast.SwingPercent <- 100.0;"));
    // One player on each side, both 300 from the beast, so a blow to one side only would spare one
    // of them.
    At(8).StandAt({-500, 0, 1000});
    At(9).StandAt({-500, 0, 1600});
    AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1300});
    RunUntil([&] { return At(8).CountHeard(MSG_SC_AI3MODE_ACTIVE_AI_SKILL) == 1; });
    Run(1.5f);  // it goes on swinging after 2 s
    EXPECT_EQ(Health(8), 85);
    EXPECT_EQ(Health(9), 85);
    // Shows that the 15 points were lost to the swing and not to an ordinary blow.
    EXPECT_TRUE(HeardSteps(kWeaponHit).empty());
}

TEST_F(Beasts, BossThrowsABallThatLeavesSpikes) {
    BeginTower();
    ASSERT_TRUE(RunScriptString(kBallsBeforeItLeaps));
    At(9).StandAt({1500, 0, -1500});
    auto& beast = dynamic_cast<GlacialBeast&>(AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500}));
    beast.m_fMoveSpeed = 10;
    At(8).ShootObject(beast.m_hObject, 10000);
    RunUntil([&] { return At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE) == 1; });
    EXPECT_EQ(HeardSteps(kSpikeBall), (Steps{3, 4, 6}));
    // The burst itself costs 40. The spikes take the next 40 further down, where 60 become 20.
    EXPECT_EQ(Health(8), 60);
    beast.m_LeapPause = {};  // it has done its part
    MessageReader notice = Heard(At(8).Client(), MSG_SC_AI3MODE_BOOM_PROJECTILE).front();
    // The fields can only be read in their order: the object, a number, then the place of the
    // burst.
    notice.ReadObject();
    EXPECT_EQ(notice.ReadBits(32), 10u);
    const LTVector spikes = notice.ReadPosition();
    At(8).StandAt({spikes.x, 0, spikes.z});
    // The spikes do not hurt at once; whoever steps in has at least this long.
    Run(0.8f);
    EXPECT_EQ(Health(8), 60);
    Run(5);
    EXPECT_EQ(Health(8), 20);
    EXPECT_EQ(Health(9), 100);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_DESTROY_PROJECTILE), 1u);
}

TEST_F(Beasts, BallRollsPastTheDead) {
    BeginTower();
    ASSERT_TRUE(RunScriptString(kBallsBeforeItLeaps));
    auto& beast = dynamic_cast<GlacialBeast&>(AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500}));
    beast.m_fMoveSpeed = 10;
    At(8).ShootObject(beast.m_hObject, 10000);
    RunUntil([&] { return HeardSteps(kSpikeBall) == Steps{3, 4}; });
    // Puts the body on the ball's way, between the beast at z = 1500 and the place of the burst
    // near 300.
    At(9).StandAt({-500, 0, 1000});
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(9).Character().m_hObject, true);
    ASSERT_FALSE(At(9).Character().m_bAlive);
    RunUntil([&] { return At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE) == 1; });
    MessageReader notice = Heard(At(8).Client(), MSG_SC_AI3MODE_BOOM_PROJECTILE).front();
    notice.ReadObject();
    notice.ReadBits(32);
    EXPECT_NEAR(notice.ReadPosition().z, 300, 20);
}

TEST_F(Beasts, BallBurstsOnceWhetherShotOrWithItsOwner) {
    BeginTower();
    ASSERT_TRUE(RunScriptString(kBallsBeforeItLeaps));
    // Slows the ball down, so that it is still rolling when the shots are fired.
    ASSERT_TRUE(RunScriptString("GlacialBeast.SpikeBallSpeed <- 10.0;"));
    auto& beast = dynamic_cast<GlacialBeast&>(AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500}));
    beast.m_fMoveSpeed = 10;
    At(8).ShootObject(beast.m_hObject, 10000);
    // The pass that kills the boss has to be the last, since the first needs it alive to throw
    // another ball.
    for (const bool isShot : {true, false}) {
        RunUntil([&] { return beast.m_hBall != HOBJECT{}; });
        // The handle is copied, because the boss's own field changes when the ball is gone and the
        // next one comes.
        const HOBJECT ball = beast.m_hBall;
        ForgetMessages();
        // One shot of 900 is not enough. In the first pass the second shot bursts the ball; in the
        // other one the boss dies before it, and the shot that follows must not cause a second
        // burst.
        At(8).ShootObject(ball, 900);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE), 0u);
        if (!isShot) At(8).ShootObject(beast.m_hObject, 60000);
        At(8).ShootObject(ball, 900);
        EXPECT_EQ(beast.m_bAlive, isShot);
        Run(2);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE), 1u);
    }
}

}  // namespace
