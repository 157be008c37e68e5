// The beasts of the tower that leap over its floor.
#include "modes/ai3/monsters/glacial_beast.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/tower_match.h"

namespace {

enum Row { kBabyBeast = 221, kGlacialBeast };
// The first number of each step that GlacialBeast reports. No skill here has number 5, so kSwing
// is 7.
enum Skill { kBigLeap = 1, kIceBlood, kSpikeBall, kFrozenBreath, kWeaponHit = 6, kSwing };

// Adds monsters to a tower match with players in slots 8 and 9. Most tests judge a monster by two
// things: the skill steps that the client of slot 8 has heard, and the health that the two have
// left.
struct Beasts : TowerMatch {
    using Steps = std::vector<std::pair<int, int>>;

    // The same seed for each test, since the exact lists of steps below depend on what the
    // monsters choose.
    void SetUp() override { SeedRandom(3); }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }

    /// The steps of its skills that clients hear of: code and value, of BabyBeast only the first. Without the places
    /// where it is going to land.
    Steps HeardSteps() const {
        // For a landing place the notice carries something other than a value after the code, so
        // such a notice is left out and the rest of it stays unread.
        constexpr int kLandingPoint = 8;
        Steps steps;
        for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AI3MODE_AI_SKILL_INFO)) {
            notice.ReadBits(32);
            notice.ReadBits(32);
            // The code is read in a statement of its own. Two reads among the arguments of one
            // call could happen in either order and swap code and value.
            const auto code = static_cast<int>(notice.ReadBits(32));
            if (code != kLandingPoint) steps.emplace_back(code, static_cast<int>(notice.ReadBits(32)));
        }
        return steps;
    }
    // Looks at the condition before each tenth of a second and once more in the assertion. A
    // failing ASSERT_TRUE leaves this helper alone, so the calling test goes on after a timeout
    // and its later checks may fail too.
    void RunUntil(const std::function<bool()>& isDone, float seconds = 30) {
        for (float time = 0; time < seconds && !isDone(); time += 0.1f) Run(0.1f);
        ASSERT_TRUE(isDone());
    }
};

TEST_F(Beasts, BabyBeastFightsAndComesBackAsNew) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("BabyBeast_BigleapPercent <- 100.0;"));
    LiveTwice({"BabyBeast", kBabyBeast, {"M-combo1_Claws"}, {0}});
}

TEST_F(Beasts, GlacialBeastFightsAndComesBackAsNew) {
    BeginTower();
    GetRoomInfo()->nAILevel = 99;  // a hard floor
    ASSERT_TRUE(RunScriptString("GlacialBeast.SwingPercent <- 50.0;"));
    LiveTwice(
        {"GlacialBeast", kGlacialBeast, {"M-combo1_Claws", "M-combo2_Claws"}, {kBigLeap, kSpikeBall, kFrozenBreath, kSwing}},
        [this](AI3ServerObject& monster, int step) {
            // A hit of 10000 doesn't kill this boss: in the ball tests below it fights on after
            // the same one.
            if (step == 200) At(8).ShootObject(monster.m_hObject, 10000);
        });
}

TEST_F(Beasts, LeapOverPeopleAndComeDownOnThem) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("BabyBeast_BigleapPercent <- 100.0; BabyBeast_BigleapRange <- 6;"
                                "BabyBeast_BigleapDamageRange <- 6;"));
    // About 3860 units from where the beast starts, so that the leap can hurt the player in slot 8
    // and spare this one.
    At(9).StandAt({1500, 0, -1500});
    AI3ServerObject& beast = AddMonster("BabyBeast", kBabyBeast, {-500, 90, 1800});
    beast.m_fMoveSpeed = 600;
    // Without any weapon the beast can't claw anybody, so the health lost below must come from the
    // leap.
    beast.m_pInventory->Clear();
    beast.SetCurrentWeapon(nullptr);
    Run(0.1f);
    // What was heard during the first tenth of a second must not count among the four steps
    // awaited below.
    ForgetMessages();
    float top = 0;
    RunUntil([&] {
        // The condition also records the highest place. It is sampled ten times a second and can
        // miss the very top, hence the wide tolerance of 50 below.
        top = std::max(top, PlaceOf(beast).y);
        return HeardSteps().size() == 4;
    });
    std::vector<int> steps;
    for (const auto& [code, value] : HeardSteps()) steps.push_back(code);
    // BabyBeast sends the step itself as the code, so the values are dropped and the order of the
    // codes is what counts.
    EXPECT_EQ(steps, (std::vector{2, 3, 6, 7}));
    EXPECT_NEAR(top, 1700, 50);
    EXPECT_NEAR(PlaceOf(beast).y, 98, 10);
    // The landing takes 40 of 100 from the one beneath it.
    EXPECT_EQ(Health(8), 60);
    EXPECT_EQ(Health(9), 100);
}

TEST_F(Beasts, CorpsesFallDown) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("BabyBeast_BigleapPercent <- 100.0;"));
    AI3ServerObject& beast = AddMonster("BabyBeast", kBabyBeast, {0, 90, 1900});
    // High in the leap, whose top is near 1700, so the shot kills the beast in the air.
    RunUntil([&] { return PlaceOf(beast).y > 1500; });
    At(8).ShootObject(beast.m_hObject, 10000);
    ASSERT_FALSE(beast.m_bAlive);
    // No time has run since the shot: the notice goes out with the deadly hit itself, and once.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3_DEAD_DROP), 1u);
    Run(0.7f);
    // It was above 1500 when it was shot, so the corpse has come down more than 1300 units within
    // 0.7 seconds.
    EXPECT_FLOAT_EQ(PlaceOf(beast).y, 140);
}

TEST_F(Beasts, EnoughDamageBringsTheFlyingBossDown) {
    BeginTower();
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {0, 90, 1500});
    // Waits for the very first step of the leap. The whole list is compared, so a different skill
    // coming first would let the wait time out.
    RunUntil([&] { return HeardSteps() == Steps{{kBigLeap, 2}}; });
    // The last argument says where the hit lands. The two hits follow each other with no time
    // between them, while the boss is still at step 2 of its leap.
    At(8).ShootObject(beast.m_hObject, 1000, 4);
    At(8).ShootObject(beast.m_hObject, 1000, 4);
    Run(1);
    // It is down one second after the hits and has recovered by the fourth.
    EXPECT_TRUE(beast.m_bGroggy);
    Run(3);
    EXPECT_FALSE(beast.m_bGroggy);
    // A leap that is broken off still reports its end: 2, then 4 and 5, then 7.
    EXPECT_EQ(HeardSteps(), (Steps{{kBigLeap, 2}, {kBigLeap, 4}, {kBigLeap, 5}, {kBigLeap, 7}}));
    // Both still have their 100, so the boss that is shot down hurts nobody as it lands.
    EXPECT_EQ(Health(8) + Health(9), 200);
}

TEST_F(Beasts, BossBleedsIceThatHurtsWhoStandsInIt) {
    BeginTower();
    // The wide range lets the ice reach both players, and the limit of 4 is what the second round
    // of hits runs into.
    ASSERT_TRUE(RunScriptString("GlacialBeast.IceBloodRange <- 30.0; GlacialBeast.IceBloodMaxCount <- 4;"));
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {0, 90, 1500});
    beast.m_bHoldPosition = true;
    // A hit of 1000 at place 1 brings no ice. At place 4 a sum of 200 isn't enough either, but 300
    // is.
    At(8).ShootObject(beast.m_hObject, 1000, 1);
    At(8).ShootObject(beast.m_hObject, 200, 4);
    EXPECT_TRUE(HeardSteps().empty());
    At(8).ShootObject(beast.m_hObject, 100, 4);
    EXPECT_EQ(HeardSteps(), (Steps(3, {kIceBlood, 1})));
    // The first 300 brought three pieces of ice. Three more would make six, but the limit of 4
    // leaves room for one.
    At(8).ShootObject(beast.m_hObject, 300, 4);
    EXPECT_EQ(HeardSteps().size(), 4u);
    Run(1.5f);
    EXPECT_GT(At(8).CountHeard(MSG_SC_AI3_DAMAGESITE_EFFECT), 5u);
    // Within 1.5 seconds the ice takes more than 10 health and at most 20, and the same from both
    // players.
    EXPECT_LT(Health(8), 90);
    EXPECT_GE(Health(8), 80);
    EXPECT_EQ(Health(8), Health(9));
    Run(5);
    // Four pieces of ice make twelve steps in all, which is three for each.
    EXPECT_EQ(HeardSteps().size(), 12u);
    const int health = Health(8);
    Run(1);
    // By now the ice has gone, so another second costs no health.
    EXPECT_EQ(Health(8), health);
}

TEST_F(Beasts, BossThrowsABallThatLeavesSpikes) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("GlacialBeast.BigleapCoolTime <- 8.0; GlacialBeast.BigleapCenterRange <- 0;"));
    At(9).StandAt({1500, 0, -1500});
    AI3ServerObject& beast = AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500});
    beast.m_fMoveSpeed = 10;
    // The boss survives this hit and throws its ball afterwards.
    At(8).ShootObject(beast.m_hObject, 10000);
    RunUntil([&] { return At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE) == 1; });
    EXPECT_EQ(HeardSteps(), (Steps{{kSpikeBall, 3}, {kSpikeBall, 4}, {kSpikeBall, 6}}));
    // The burst itself takes 40 of 100.
    EXPECT_EQ(Health(8), 60);
    Run(0.9f);
    // The spikes don't hurt at once: nothing is lost in the first 0.9 seconds. Later they take
    // another 40, which leaves 20.
    EXPECT_EQ(Health(8), 60);
    Run(5);
    EXPECT_EQ(Health(8), 20);
    EXPECT_EQ(Health(9), 100);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_DESTROY_PROJECTILE), 1u);
}

/// It bursts once, and so it does when somebody shoots it.
TEST_F(Beasts, BallBurstsWithItsOwner) {
    BeginTower();
    // A ball this slow is still on its way when the shots below are fired at it.
    ASSERT_TRUE(RunScriptString("GlacialBeast.BigleapCoolTime <- 8.0; GlacialBeast.SpikeBallSpeed <- 10.0;"));
    // The cast gives access to m_hBall. On a reference it throws if the row makes another class,
    // so it can't yield null.
    auto& beast = dynamic_cast<GlacialBeast&>(AddMonster("GlacialBeast", kGlacialBeast, {-500, 90, 1500}));
    beast.m_fMoveSpeed = 10;
    At(8).ShootObject(beast.m_hObject, 10000);
    RunUntil([&] { return beast.m_hBall != HOBJECT{}; });
    // Kept apart from the beast, so that the last shot at the ball doesn't depend on what the
    // member holds after its owner's death.
    const HOBJECT ball = beast.m_hBall;
    // One hit of 900 leaves the ball whole.
    At(8).ShootObject(ball, 900);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE), 0u);
    At(8).ShootObject(beast.m_hObject, 60000);
    ASSERT_FALSE(beast.m_bAlive);
    // The ball now has two reasons to burst, the death of its owner and a second hit, and still
    // one burst may be told.
    At(8).ShootObject(ball, 900);
    Run(2);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_BOOM_PROJECTILE), 1u);
}

}  // namespace
