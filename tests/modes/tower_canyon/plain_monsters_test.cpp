// The monsters of the tower that have no great skills, and what all monsters of tower and canyon have in common.
#include "ai/scripted/weapon.h"
#include "modes/tower_canyon/difficulty_grade.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "protocol/player.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/allocations.h"
#include "tests/support/tower_match.h"

namespace {

// The row numbers that go to AddMonster beside the type name. Names without a value count on from
// the one before, so kFireSpeedilo is 226 and kFrostSubject 230; a new name in the middle would
// shift those behind it up to the next explicit value.
enum Row {
    kGlacialBeast = 222,
    kBlaster = 225,
    kFireSpeedilo,
    kMagmaDemolisher,
    kExploBot,
    kFrostbite,
    kFrostSubject,
    kBonusFireSpeedilo = 232,
    kBonusMagmaDemolisher,
    kPenguin,
};

struct PlainMonsters : TowerMatch, testing::WithParamInterface<TowerKind> {};

// Each kind goes through LiveTwice with the skills listed for it below. The script globals are set
// before the monster exists, so that its first life already runs with them.
TEST_P(PlainMonsters, FightAndComeBackAsNew) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("Frostbite.Avoid <- 100; Frostbite.AvoidDist <- 0;"));
    LiveTwice(GetParam(), [this](AI3ServerObject& monster, int step) {
        // Falls on steps 20, 60, 100 and so on, so that being hit belongs to its life as well as
        // its own attacks.
        if (step % 40 == 20) At(8).ShootObject(monster.m_hObject, 50);
    });
}

// Runs ten seconds of fight (200 steps of 0.05) and counts what the monster allocates while it
// thinks and strikes.
TEST_P(PlainMonsters, TakeHardlyAnyMemoryForTheirSteps) {
    constexpr int kSteps = 200;
    BeginTower();
    AI3ServerObject& monster = AddMonster(GetParam().name, GetParam().row, {-500, 90, 1800});
    int taken = 0;
    for (int i = 0; i < kSteps; ++i) {
        Run(0.05f);
        // Filled up at each step, or the players would die and the monster would have nobody left
        // to fight.
        for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
        // An extra Update is called by hand within the count, so allocations made by the match
        // during Run don't enter the sum.
        taken += CountAllocations(engine, [&] { monster.Update(); });
    }
    // With 200 counted steps, even one allocation in every eighth step would already reach the
    // limit.
    EXPECT_LE(taken, 25) << "only for its first way and its first blow";
}

// The kind's name becomes the end of the test's name, so it has to be unique here and made of
// characters that GoogleTest allows in names.
INSTANTIATE_TEST_SUITE_P(
    All, PlainMonsters,
    testing::Values(TowerKind{"Blaster", kBlaster, {"M-combo1_Claws"}},
                    TowerKind{"FireSpeedilo", kFireSpeedilo, {"M-combo1_Claws"}},
                    TowerKind{"MagmaDemolisher",
                              kMagmaDemolisher,
                              {"M-skill_01_1", "M-skill_01_2", "M-skill_01_3", "M-combo1_Claws"}},
                    TowerKind{"ExploBot", kExploBot, {"M-combo1_Claws"}},
                    TowerKind{"Frostbite", kFrostbite, {"M-combo1_Claws", "M-combo2_Claws", "M-Rmove", "M-Lmove"}},
                    TowerKind{"FrostSubject", kFrostSubject, {"M-combo1_Claws", "M-combo2_Claws"}}),
    [](const auto& info) { return info.param.name; });

struct TowerMonsters : TowerMatch {
    /// Of kinds that have great scripts of their own, only the body.
    void MakeDummy(const std::string& name) {
        // Has to run before AddMonster of the same name, as the script class must exist when the
        // monster is set up. The helper returns void because ASSERT_TRUE can't be used in a
        // function that returns a value.
        ASSERT_TRUE(RunScriptString("class " + name + " { function Respawn(m) { AI3_SetUpMonster(m, 1000, 0.0) } }"));
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
};

// The patience of an idle monster ends between 20 and 26 seconds, and a hit starts it anew. At
// second 26 the shot one has waited 6 seconds and lives; at second 46 it has waited 26 and is
// gone. The boss outlasts both.
TEST_F(TowerMonsters, OnesThatGetNoFurtherGoUnlessTheyAreBosses) {
    BeginTower();
    MakeDummy("GlacialBeast");
    const auto add = [this](const char* name, int row, float x) -> AI3ServerObject& {
        AI3ServerObject& monster = AddMonster(name, row, {x, 90, 1800});
        monster.m_fSearchRange = 0;  // it sees nobody
        return monster;
    };
    AI3ServerObject &still = add("FireSpeedilo", kFireSpeedilo, 0), &shot = add("FireSpeedilo", kFireSpeedilo, 300),
                    &boss = add("GlacialBeast", kGlacialBeast, 600);
    // Held in place it can't get any further either, so it is spared for being a boss and not for
    // having moved.
    boss.m_bHoldPosition = true;
    Run(20);
    At(8).ShootObject(shot.m_hObject, 1);
    shot.m_bHoldPosition = true;  // or it would strike back
    EXPECT_TRUE(still.m_bAlive);
    Run(6);
    EXPECT_FALSE(still.m_bAlive);
    EXPECT_TRUE(shot.m_bAlive && boss.m_bAlive);
    Run(20);
    EXPECT_FALSE(shot.m_bAlive);
    EXPECT_TRUE(boss.m_bAlive);
}

// The second argument of KillAllAIObjects decides about bosses: false leaves them alive, true
// takes them too. A running spawn guard stops bullets but not this.
TEST_F(TowerMonsters, AreKilledTogetherAlsoThoseThatAreStillProtected) {
    BeginTower();
    MakeDummy("GlacialBeast");
    AI3ServerObject &plain = AddMonster("FireSpeedilo", kFireSpeedilo, {0, 90, 1800}),
                    &boss = AddMonster("GlacialBeast", kGlacialBeast, {600, 90, 1800});
    TimeController guard;
    guard.Start(60000);
    // The controller comes from the monster's own manager and is then overwritten with a guard of
    // a minute. No time passes in this test, so the guard still runs at the kill.
    plain.m_pSpawnGuardTimer = plain.m_pTimeControllerMgr->CreateController();
    *plain.m_pSpawnGuardTimer = guard;
    // Shows that the guard works at all; without this check the kill below would prove nothing
    // about protected monsters.
    At(8).ShootObject(plain.m_hObject, 10);
    EXPECT_EQ(plain.m_nHealth, plain.m_nMaxHealth);
    GetAI3Manager()->KillAllAIObjects(nullptr, false);
    EXPECT_FALSE(plain.m_bAlive);
    EXPECT_TRUE(boss.m_bAlive);
    GetAI3Manager()->KillAllAIObjects(nullptr, true);
    EXPECT_FALSE(boss.m_bAlive);
}

/// At first at random, and by the scripts' type once they have had a target. A new life begins so again.
TEST_F(TowerMonsters, ChooseTheirFirstTargetInAnotherWay) {
    BeginTower();
    ASSERT_TRUE(
        RunScriptString("class Chooser { function Respawn(m) { AI3_SetUpMonster(m, 100, 0.0);"
                        "m.SetAgroType(AgroType.FAR, AgroType.LEAST_HP, true) } }"));
    AI3ServerObject& monster = AddMonster("FireSpeedilo", kFireSpeedilo, {-500, 90, 1000});
    // The monster was made with its usual script class, so the new class takes effect by running
    // Respawn once more by hand.
    monster.m_strScriptClass = "Chooser";
    monster.CallScriptRespawn();
    AI3ObjectController& mind = *monster.GetAI3Controller();
    mind.Reset();
    EXPECT_EQ(mind.GetAgroType(), kAgroFar);
    Run(3);
    // Slot 9 is the farther one. Both players still have the same health, so this choice can come
    // from FAR alone, and only afterwards does the type turn to LEAST_HP.
    EXPECT_EQ(monster.m_hTarget, At(9).Character().m_hObject);
    EXPECT_EQ(mind.GetAgroType(), kAgroLeastHP);
    // Now slot 8 has less health than slot 9, which makes LEAST_HP and FAR point to different
    // players.
    At(8).Character().m_nHealth = 50;
    Run(3);
    EXPECT_EQ(monster.m_hTarget, At(8).Character().m_hObject);
    mind.Reset();
    EXPECT_EQ(mind.GetAgroType(), kAgroFar);
}

// A monster object is used again after its death. Plain's Respawn doesn't call SetAgroType, so
// whatever Chooser set would show in the second life if it weren't put back.
TEST_F(TowerMonsters, ChooseTargetsAsUsualWhereTheirScriptSaysNothing) {
    BeginTower();
    ASSERT_TRUE(
        RunScriptString("class Chooser { function Respawn(m) { AI3_SetUpMonster(m, 100, 0.0);"
                        "m.SetAgroType(AgroType.FAR, AgroType.LEAST_HP, false) } }"
                        "class Plain { HP = 100; function Respawn(m) { m.HP = HP } }"));
    const auto add = [](const char* script) -> AI3ServerObject& {
        auto* const monster = dynamic_cast<AI3ServerObject*>(
            GetAI3Manager()->CreateAI3Object(kFireSpeedilo, "FireSpeedilo", script));
        GetAI3Manager()->PlaceAt(*monster, {-500, 90, 1800}, {});
        return *monster;
    };
    AI3ServerObject& first = add("Chooser");
    EXPECT_EQ(first.GetAI3Controller()->GetAgroType(), kAgroFar);
    Run(0.1f);
    // Kills the first, and the six seconds that follow let its object become free for the next
    // creation.
    At(8).ShootObject(first.m_hObject, 1000);
    Run(6);
    AI3ServerObject& second = add("Plain");
    // The checks below mean something only if it is the same object; a fresh one would have the
    // usual values anyway.
    ASSERT_EQ(&second, &first);
    EXPECT_EQ(second.GetAI3Controller()->GetAgroType(), kAgroRandom);
    EXPECT_EQ(second.GetAI3Controller()->m_nAgroType, kAgroNear);
    EXPECT_TRUE(second.GetAI3Controller()->m_bReSearchWithTarget);
}

TEST_F(TowerMonsters, LeapToWhereAnArcLeads) {
    constexpr LTVector kGoal{500, 90, 1000};
    BeginTower();
    AI3ServerObject& monster = AddMonster("FireSpeedilo", kFireSpeedilo, {-500, 90, 1800});
    // A goal 2000 units higher can't be reached with these values. The refused leap must also
    // leave the monster out of the leaping state, or the second call would start from a wrong one.
    EXPECT_FALSE(Leap(monster, kGoal + LTVector{0, 2000, 0}, 15, 30));
    EXPECT_FALSE(IsLeaping(monster));
    ASSERT_TRUE(Leap(monster, kGoal, 15, 60));
    float highest = 0;
    // Ends after five seconds at the latest, so a leap that doesn't land fails the check below
    // instead of hanging the test.
    for (int i = 0; i < 100 && IsLeaping(monster); ++i) {
        Run(0.05f);
        highest = std::max(highest, PlaceOf(monster).y);
    }
    EXPECT_FALSE(IsLeaping(monster));
    // It starts at height 90, so more than 300 means a real arc and not a run along the floor.
    EXPECT_GT(highest, 300);
    EXPECT_LT(HorizontalDistance(PlaceOf(monster), kGoal), 100);
}

// Tells the blow from the explosion by time: the first loss of health marks the blow, the first
// destroyed object marks the explosion.
TEST_F(TowerMonsters, BlastersChargeExplodesOnceAfterAWhile) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("Blaster.ExplodeTimer <- 2.0; Blaster.Damage <- 30.0;"));
    AI3ServerObject& blaster = AddMonster("Blaster", kBlaster, {-500, 90, 600});
    int thrown = -1, exploded = -1;
    for (int i = 0; i < 200 && exploded < 0; ++i) {
        Run(0.1f);
        if (thrown < 0 && Health(8) < 100) {  // its blow has fallen
            thrown = i;
            // It stays where it is from now on and the health is filled again, so what slot 8
            // loses later is the work of the charge.
            blaster.m_bHoldPosition = true;
            At(8).Character().m_nHealth = 100;
        }
        if (!Heard(At(8).Client(), MSG_SC_GAMEOBJECT_DESTROY).empty()) exploded = i;
    }
    ASSERT_GE(thrown, 0);
    // ExplodeTimer is 2 seconds, which are 20 steps of 0.1.
    EXPECT_GE(exploded - thrown, 20);
    // 100 less the Damage of 30, once; a second explosion would leave 40.
    EXPECT_EQ(Health(8), 70);
}

/// Its first fight begins with one. A charge whose target goes leaves it as it was.
TEST_F(TowerMonsters, MagmaDemolisherChargesAtWhomIsFarAway) {
    BeginTower();
    AI3ServerObject& monster = AddMonster("MagmaDemolisher", kMagmaDemolisher, {-500, 90, 1700});
    const int moveType = monster.GetMoveType();
    const LTVector start = PlaceOf(monster);
    float fastest = 0;
    for (int i = 0; i < 100 && Health(8) == 100; ++i) {
        const LTVector before = PlaceOf(monster);
        Run(0.2f);
        // The way covered in one step divided by its 0.2 seconds. Above 800 means more than 160
        // units within a single step.
        fastest = std::max(fastest, VectorDistance(before, PlaceOf(monster)) / 0.2f);
    }
    // One blow of 25 ends the loop, since it runs only while slot 8 has its full 100.
    EXPECT_EQ(Health(8), 75);
    EXPECT_GT(fastest, 800);
    EXPECT_GT(VectorDistance(start, PlaceOf(monster)), 1000);
    // The charge changes how the monster moves, and both the type and the rate have to be back
    // once it has struck.
    EXPECT_EQ(monster.GetMoveType(), moveType);
    EXPECT_EQ(monster.m_fMoveSpeedRate, 1);

    AI3ServerObject& second = AddMonster("MagmaDemolisher", kMagmaDemolisher, {-500, 90, 1700});
    const auto winds = [&] { return !Heard(At(8).Client(), MSG_SC_USED_SKILL).empty(); };
    // The first monster's skill was heard too. Its messages are dropped and it is held in place,
    // so that winds() waits for the second one.
    ForgetMessages();
    monster.m_bHoldPosition = true;
    for (int i = 0; i < 50 && !winds(); ++i) Run(0.1f);
    ASSERT_TRUE(winds());
    // Takes away the target in the middle of the charge: the players are far off, the search range
    // is zero and the old target is cleared, so it can't find them again.
    for (const int slot : {8, 9}) At(slot).StandAt({-9000, 0, 0});
    second.m_fSearchRange = 0;
    second.GetController()->ClearTarget();
    Run(2);
    EXPECT_EQ(second.GetMoveType(), moveType);
}

TEST_F(TowerMonsters, ExploBotsThatAreShotInTimeDontExplode) {
    BeginTower();
    AI3ServerObject& bot = AddMonster("ExploBot", kExploBot, {-500, 90, 150});
    bot.m_bHoldPosition = true;
    At(8).ShootObject(bot.m_hObject, 1000);
    EXPECT_FALSE(bot.m_bAlive);
    // Leaves time for an explosion that would come late.
    Run(3);
    EXPECT_EQ(Health(8), 100);
}

TEST_F(TowerMonsters, IceBloodHurtsWhoStandsInItTwiceASecond) {
    BeginTower();
    ASSERT_TRUE(RunScriptString("FrostSubject.IceBlood <- 100; FrostSubject.IceBloodTime <- 2.0;"));
    AI3ServerObject& monster = AddMonster("FrostSubject", kFrostSubject, {-500, 90, 350});
    monster.m_bHoldPosition = true;
    At(8).ShootObject(monster.m_hObject, 1000);
    ASSERT_FALSE(monster.m_bAlive);
    // Lies between the second hurt at 1.0 and the third at 1.5 seconds. Two hurts cost 10 health,
    // so the four that fit into an IceBloodTime of 2 seconds cost 20.
    Run(1.3f);
    EXPECT_EQ(Health(8), 90);
    Run(5);
    EXPECT_EQ(Health(8), 80);  // in 2 seconds, and no more
    EXPECT_EQ(Health(9), 100);
}

// With an AvoidSpeed of zero a leap would have no way to come down. The first shot gives the
// occasion to avoid, and the second must still find a monster that can be killed.
TEST_F(TowerMonsters, FrostbiteThatWouldNeverLandDoesntLeap) {
    BeginTower();
    ASSERT_TRUE(
        RunScriptString("Frostbite.Avoid <- 100; Frostbite.AvoidDamage <- 0; Frostbite.AvoidDist <- 0;"
                        "Frostbite.AvoidSpeed <- 0.0;"));
    const AI3ServerObject& monster = AddMonster("Frostbite", kFrostbite, {-500, 90, 1400});
    At(8).ShootObject(monster.m_hObject, 10);
    Run(1);
    At(8).ShootObject(monster.m_hObject, 1000);
    EXPECT_FALSE(monster.m_bAlive);
}

/// They ignore people, also those who hurt them, and stop when it is dead.
TEST_F(TowerMonsters, ThoseOfTheBonusStageHuntThePenguin) {
    BeginTower();
    MakeDummy("Penguin");
    AI3ServerObject& speedilo = AddMonster("BonusRoundFireSpeedilo", kBonusFireSpeedilo, {-500, 90, 1000});
    AI3ServerObject& demolisher = AddMonster("BonusRoundMagmaDemolisher", kBonusMagmaDemolisher, {500, 90, 1000});
    Run(3);
    // Without a penguin they stay where they came, although both players are there.
    EXPECT_LT(VectorDistance(PlaceOf(speedilo), {-500, 90, 1000}), 50);

    AI3ServerObject& penguin = AddMonster("Penguin", kPenguin, {0, 90, 1900});
    // Time to choose the penguin first, so that the shot tests whether a hunter lets itself be
    // drawn away.
    Run(0.5f);
    At(8).ShootObject(speedilo.m_hObject, 10);
    Run(8);
    for (const AI3ServerObject* const hunter : {&speedilo, &demolisher}) {
        EXPECT_EQ(hunter->m_hTarget, penguin.m_hObject) << hunter->m_strTypeName;
        EXPECT_LT(VectorDistance(PlaceOf(*hunter), PlaceOf(penguin)), 700) << hunter->m_strTypeName;
    }
    // Both players still have their full 100.
    EXPECT_EQ(Health(8) + Health(9), 200);
    EXPECT_LT(penguin.m_nHealth, penguin.m_nMaxHealth);
}

TEST_F(TowerMonsters, ThoseOfTheBonusStageComeBackAsNew) {
    BeginTower();
    MakeDummy("Penguin");
    // Enough health to outlast both lives of both hunters, who would otherwise stop when it dies.
    AddMonster("Penguin", kPenguin, {0, 90, 1900}).SetHealth(100000);
    LiveTwice({"BonusRoundFireSpeedilo", kBonusFireSpeedilo, {"M-combo1_Claws"}, {}, false});
    LiveTwice({"BonusRoundMagmaDemolisher",
               kBonusMagmaDemolisher,
               {"M-skill_01_1", "M-skill_01_2", "M-skill_01_3", "M-combo1_Claws"},
               {},
               false});
}

TEST_F(TowerMonsters, DifficultyMakesThemTougher) {
    BeginTower();
    MakeDummy("GlacialBeast");
    GetRoomInfo()->nStage = 22;  // the second of five
    // The names are put together from the "Test" given to Reset below. Stage 22 arrives in the
    // functions as difficulty 1, counted from 0, and any other difficulty would get an empty
    // grade.
    ASSERT_TRUE(RunScriptString(
        "function GetTestLevelGrade(d) { AI3_Test_GradeInfo <- d == 1 ? \"50,20,300,7\" : \"\" }"
        "function GetTestAddSkillDamage(name, d) { AI3_TestSkillDamageInfo <- \"BigLeap,11,BigLeap,12,Ball,3,Odd\" }"
        "AI3_Test_GradeInfo <- \"\"; AI3_TestSkillDamageInfo <- \"\";"));
    CAI3DifficultyGradeSystem grades;
    grades.Reset("Test");
    AI3ServerObject& monster = AddMonster("FireSpeedilo", kFireSpeedilo, {0, 90, 1900});
    const int health = monster.m_nHealth;
    grades.ApplyGrade(monster, 0.5f);
    // The first number of the grade, 50, is added to the health, and the rate of 0.5 then halves
    // the sum.
    EXPECT_EQ(monster.m_nHealth, (health + 50) / 2);
    EXPECT_EQ(monster.m_nMaxHealth, monster.m_nHealth);
    EXPECT_EQ(monster.GetCurrentWeapon()->m_nDamageBonus, 7);
    // Skill damages are for bosses; a plain monster gets none of them.
    EXPECT_TRUE(monster.m_NamedValues.empty());
    At(8).ShootObject(monster.m_hObject, 52);
    EXPECT_EQ(monster.m_nHealth, monster.m_nMaxHealth - 10);

    AI3ServerObject& boss = AddMonster("GlacialBeast", kGlacialBeast, {0, 90, 1900});
    grades.ApplyGrade(boss, 0);
    // BigLeap stands in the list twice, with 11 and 12, and the first one counts. The rate of 0
    // doesn't touch these values.
    EXPECT_EQ(boss.GetNamedValue("BigLeap"), 11);
    EXPECT_EQ(boss.GetNamedValue("Ball"), 3);
    EXPECT_EQ(boss.GetNamedValue("Odd"), 3);  // like the one before
}

}  // namespace
