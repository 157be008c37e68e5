// The monsters of BrokenStation: what all of them can do, and what only some do.
#include "ai/animation_names.h"
#include "ai/skills/skill_list.h"
#include "data/host_tables.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/monsters/demolisher.h"
#include "modes/defence/monsters/disaster.h"
#include "protocol/skills.h"
#include "shell/math.h"
#include "tests/support/monster_trial.h"
#include "tests/support/sample_tables.h"

namespace {

// Checks the monsters of BrokenStation one kind at a time. StationMonsters runs a table of kinds
// through two lives and a walk to the finish, while StationMonster has a test for each special
// habit, such as bursting, raging or leaping. Those tests set script values first, add a monster
// with a chosen place and health, run the clock in small steps and compare health, speed, target
// or core damage. The delays and rates they set are what the expected numbers are worked out from,
// so a value and the times around it have to be changed together. The way leads from point 1 to
// point 2 inside the finish volume, far from the core itself.
constexpr std::string_view kWay = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 0 -2000
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 800 0 -2000
    NextIndex 2
DefenseCore
    Name Core
    Pos 800 90 -9000
AI2EventVolumeTrigger_Finish
    Name Finish
AI2EventVolume
    Pos 800 250 -2000
    Dims 400 250 400
    TriggerEventName Finish
)";

// Numbers follow from the order: 163 to 167 for the first five, then 170 to 174 from kDisaster on.
// A new name in the middle would shift those after it up to the next explicit number.
enum Row {
    kKaboomPot = 163,
    kSprinter,
    kSparkMole,
    kAcidPot,
    kStoneLouser,
    kDisaster = 170,
    kDemolisher,
    kGhostRunner,
    kEnergySpeater,
    kStagger,
};

struct StationMonsters : MonsterTrial {};

TEST_P(StationMonsters, FightAndComeBackAsNew) { LiveTwice(kWay); }

// The damage is set to 7 so that the result shows the monster's own figure, counted once. The loop
// ends early when the monster is gone, and gives it 20 s at most.
TEST_P(StationMonsters, WalkToTheCore) {
    BeginDefence(kWay);
    AI2ServerObject& monster = AddMonster({-1500, 90, -1500}, 500, GetParam().name, GetParam().row);
    monster.m_fSearchRange = 100;  // it sees nobody
    monster.m_nCoreDamage = 7;
    for (int i = 0; i < 20 && monster.m_bAlive; ++i) Run(1);
    EXPECT_EQ(Rule().m_nCoreDamage, 7);
}

// Pots have no attacks listed, as bursting is what they do, and the GhostRunner is marked as one
// that does no hurt. The rate of 100 makes the Demolisher's skill certain.
INSTANTIATE_TEST_SUITE_P(
    All, StationMonsters,
    testing::Values(MonsterKind{.name = "KaboomPot", .row = kKaboomPot},
                    MonsterKind{.name = "Sprinter", .row = kSprinter, .attacks = {8, 9}, .isLed = true},
                    MonsterKind{.name = "SparkMole", .row = kSparkMole, .attacks = {16, 8}},
                    MonsterKind{.name = "AcidPot", .row = kAcidPot},
                    MonsterKind{.name = "StoneLouser", .row = kStoneLouser, .attacks = {16, 8}},
                    MonsterKind{.name = "Disaster", .row = kDisaster, .attacks = {8, 9, 17, 16}, .skills = 1},
                    MonsterKind{.name = "Demolisher",
                                .row = kDemolisher,
                                .attacks = {16, 8},
                                .skills = 1,
                                .script = "Demolisher_SkillActiveRate <- 100"},
                    MonsterKind{.name = "GhostRunner", .row = kGhostRunner, .hurts = false},
                    MonsterKind{.name = "EnergySpeater", .row = kEnergySpeater, .attacks = {44, 46}},
                    MonsterKind{.name = "Stagger", .row = kStagger, .attacks = {8}}),
    MonsterTrial::GetName);

class StationMonster : public DefenceMatch {
protected:
    // Messages of the start are dropped, so that later counts begin at 0.
    void BeginSafe() {
        BeginDefence(kWay);
        Run(5);  // people are safe at first
        ForgetMessages();
    }
    /// The gun stands behind a player who is not hurt.
    void GoesForPlacedWeapons(const char* kind, int row, int damage) {
        // Both blows of the Demolisher are set to 40, so it doesn't matter which one lands first.
        // The gun is placed before its owner walks off to x -1900, and the loop stops at the first
        // loss of health, so the gun has lost exactly one blow or burst. The monster's 5000 health
        // keeps it alive meanwhile.
        BeginSafe();
        ASSERT_TRUE(
            RunScriptString("Demolisher_Weapon_Damage1Tower <- 40; Demolisher_Weapon_Damage2Tower <- 40;"
                            "AcidPot_Damage4Tower <- 70"));
        ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
        At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        Run(0.1f);
        const CAI2DefenceWeapon& gun = *Player(8).m_DefenceSystem.FindByKind(kDefenceSentryGun);
        At(8).StandAt({-1900, 0, 0});
        AddMonster({500, 90, 900}, 5000, kind, row);
        for (int i = 0; i < 150 && gun.m_nHP == gun.m_nMaxHP; ++i) Run(0.1f);
        EXPECT_EQ(gun.m_nHP, gun.m_nMaxHP - damage);
        EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth);
    }
    // Sends the damage straight to the monster in the player's name, without a weapon or a shot,
    // so the amount is exact and any distance will do.
    void Hurt(int slot, const AI2ServerObject& monster, float amount = 1) {
        DamageStruct{.m_fDamageAmount = amount}.Send(Player(slot).m_hObject, monster.m_hObject, true);
    }
};

/// What a pot takes along counts for whoever has shot it, and a pot beside it goes up, too.
TEST_F(StationMonster, PotsBurstWhoeverKillsThem) {
    BeginSafe();
    ASSERT_TRUE(
        RunScriptString("KaboomPot_Damage4Monster <- 60; KaboomPot_Damage4User <- 25; KaboomPot_BoomRange <- 6"));
    // The pots and the victim stand 500 apart in a row. The shot takes all 80 of the first; its
    // burst of 60 is more than the 50 of the second, whose own burst then does the same to the
    // victim. Everything happens within the one shot, as no time runs before the checks.
    AI2ServerObject &first = AddMonster({-500, 90, 400}, 80, "KaboomPot", kKaboomPot),
                    &second = AddMonster({-500, 90, 900}, 50, "KaboomPot", kKaboomPot),
                    &victim = AddMonster({-500, 90, 1400}, 50);
    const int health = Player(8).m_nHealth, fuel = Player(8).GetFuel();
    At(8).ShootObject(first.m_hObject, 80);
    EXPECT_FALSE(first.m_bAlive || second.m_bAlive || victim.m_bAlive);
    EXPECT_EQ(Player(8).m_nHealth, health - 25) << "the second one is too far away";
    EXPECT_EQ(Player(8).GetFuel(), fuel + first.m_nFuel + second.m_nFuel + victim.m_nFuel);
}

/// The blast of its weapon, and then its own.
TEST_F(StationMonster, KaboomPotsCanBurstTwice) {
    BeginSafe();
    ASSERT_TRUE(RunScriptString("KaboomPot_Damage4User <- 25; KaboomPot_Weapon_Delay <- 0.5"));
    AI2ServerObject& pot = AddMonster({500, 90, 550}, 80, "KaboomPot", kKaboomPot);
    // It can't walk, so the attack started by hand is what sets it off, with player 9 as its
    // target.
    pot.m_fMoveSpeed = 0;
    pot.SetTargetHandle(Player(9).m_hObject);
    pot.StartAttack(0);
    // At 0.3 s the delay of 0.5 s is still running; at 0.8 s it is over, and two blasts of 25 make
    // 50.
    Run(0.3f);
    EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth);
    Run(0.5f);
    EXPECT_FALSE(pot.m_bAlive);
    EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth - 50);
}

/// However hard a grade makes it.
TEST_F(StationMonster, PotsBurstAtOnceWhereTheyWantTo) {
    BeginSafe();
    AI2ServerObject& pot = AddMonster({500, 90, 400}, 80, "AcidPot", kAcidPot);
    // With this scale a hit counts for a tenth, so a pot that ended itself by ordinary damage
    // would live on.
    pot.m_AIData.fDamageScale = 0.1f;
    Run(1.5f);
    EXPECT_FALSE(pot.m_bAlive);
    EXPECT_LT(Player(9).m_nHealth, Player(9).m_nMaxHealth);
}

/// Also one that does them no harm.
TEST_F(StationMonster, SprintersAreFastBeforeAndAfterAHit) {
    BeginSafe();
    ASSERT_TRUE(RunScriptString("Sprinter_AccelationTime <- 2; Sprinter_AccelationRate <- 3"));
    AI2ServerObject& sprinter = AddMonster({-1500, 90, 1400}, 500, "Sprinter", kSprinter);
    Run(0.5f);
    EXPECT_EQ(sprinter.m_fMoveSpeedRate, 3);
    // The hit comes after 0.5 s and starts the 2 s anew, to about 2.5 s. The next check, at 2 s,
    // still finds the rate of 3, and the one at 3 s finds it back at 1.
    sprinter.m_bRestrictDamage = true;
    Hurt(8, sprinter);
    Run(1.5f);
    EXPECT_EQ(sprinter.m_fMoveSpeedRate, 3);
    Run(1);
    EXPECT_EQ(sprinter.m_fMoveSpeedRate, 1);
    // Although player 8 has hit it, it has taken no target and keeps to its way.
    EXPECT_FALSE(sprinter.GetTargetHandle());
    Run(15);
    EXPECT_EQ(Rule().m_nCoreDamage, 1) << "it has got through";
}

TEST_F(StationMonster, EnergySpeatersStayWithTheFirstWhoHurtsThem) {
    BeginSafe();
    AI2ServerObject& speater = AddMonster({-500, 90, 1400}, 500, "EnergySpeater", kEnergySpeater);
    Run(1);
    EXPECT_EQ(speater.GetTargetHandle(), Player(8).m_hObject) << "he is nearer";
    // Both hits are of 1, so it is their order that decides and not the harm done.
    Hurt(9, speater);
    Hurt(8, speater);
    Run(1);
    EXPECT_EQ(speater.GetTargetHandle(), Player(9).m_hObject);
    // No attacker is named. The death of its target is what frees the speater to look elsewhere.
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(9).m_hObject, true);
    Run(0.2f);
    EXPECT_NE(speater.GetTargetHandle(), Player(9).m_hObject);
}

TEST_F(StationMonster, DemolishersTearDownPlacedWeapons) { GoesForPlacedWeapons("Demolisher", kDemolisher, 40); }
TEST_F(StationMonster, AcidPotsBurstAtPlacedWeapons) { GoesForPlacedWeapons("AcidPot", kAcidPot, 70); }

/// Also after a hit that does them no harm.
TEST_F(StationMonster, DemolishersHardenForAWhile) {
    BeginSafe();
    ASSERT_TRUE(
        RunScriptString("Demolisher_SkillActiveRate <- 100; Demolisher_SkillActiveTime <- 2;"
                        "Demolisher_SkillDefenseRate <- 0.5; Demolisher_SkillSpeedRate <- 2"));
    auto& demolisher = dynamic_cast<Demolisher&>(AddMonster({-500, 90, 1400}, 500, "Demolisher", kDemolisher));
    const float speed = demolisher.m_fMoveSpeed;
    // The first hit does no harm but sets off the skill, so health stays 500. The second meets the
    // defense rate of 0.5: 20 becomes 10, and 490 is left. One skill message for two hits shows
    // that the second didn't start it again.
    for (const auto& [isSafe, left] : {std::pair(true, 500), {false, 490}}) {
        demolisher.m_bRestrictDamage = isSafe;
        Hurt(8, demolisher, 20);
        EXPECT_EQ(demolisher.m_nHealth, left);
    }
    EXPECT_EQ(demolisher.m_fMoveSpeed, 2 * speed);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), 1u);
    // Past the 2 s of the skill, both the speed and the damage scale have to be back, or the next
    // use would build on changed values.
    Run(2.5f);
    EXPECT_EQ(demolisher.m_fMoveSpeed, speed);
    EXPECT_EQ(demolisher.m_AIData.fDamageScale, 1);
    EXPECT_TRUE(demolisher.m_bAlive);
    AI2ObjectController& controller = *demolisher.GetAI2Controller();
    controller.ClearTarget();
    // A target may be up to about 1000 higher than the monster: 1001 is refused and 999 is taken.
    // The height is measured from where the monster stands now, as it has walked meanwhile.
    g_pServer->SetPosition(Player(8).m_hObject, {-500, controller.GetOwnerPosition().y + 1001, 0});
    EXPECT_FALSE(controller.SetTarget(Player(8).m_hObject, kKindPlayer));
    g_pServer->SetPosition(Player(8).m_hObject, {-500, controller.GetOwnerPosition().y + 999, 0});
    EXPECT_TRUE(controller.SetTarget(Player(8).m_hObject, kKindPlayer));
}

TEST_F(StationMonster, DisastersHowlAndRageOnce) {
    BeginSafe();
    ASSERT_TRUE(
        RunScriptString("Disaster_ActiveBerserkHPRate <- 0.5; Disaster_BerserkHowlingTime <- 2;"
                        "Disaster_BerserkTime <- 3; Disaster_BerserkSpeed <- 900; Disaster_BerserkDefense <- 0.5"));
    auto& disaster = dynamic_cast<Disaster&>(AddMonster({-500, 90, 1400}, 500, "Disaster", kDisaster));
    const float speed = disaster.m_fMoveSpeed;
    // Half of 500 is 250. After 249 it has 251 and stays calm; one more brings it to 250, which is
    // enough to begin.
    Hurt(8, disaster, 249);
    Run(0.3f);
    EXPECT_FALSE(disaster.IsHowling());
    Hurt(8, disaster, 1);
    Run(0.3f);
    ASSERT_TRUE(disaster.IsHowling());
    const LTVector place = PlaceOf(disaster);
    Run(1);
    EXPECT_EQ(PlaceOf(disaster), place);
    // The defense of 0.5 holds while it howls, so 20 takes 10 and leaves 240.
    Hurt(8, disaster, 20);
    EXPECT_EQ(disaster.m_nHealth, 240);
    // This is 2.3 s after the howl was set off, past its 2 s and into the 3 s of rage. Another 3 s
    // make 5.3 s, past the end of both. Health is still below half then, yet the skill was
    // announced once.
    Run(1);
    EXPECT_TRUE(disaster.IsBerserk());
    EXPECT_EQ(disaster.m_fMoveSpeed, 900);
    Run(3);
    EXPECT_FALSE(disaster.IsBerserk() || disaster.IsHowling());
    EXPECT_EQ(disaster.m_fMoveSpeed, speed);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), 1u);
}

/// A hard one doesn't outlive the others when all monsters are removed, and pots that burst then do no harm to that.
TEST_F(StationMonster, AllGoTogether) {
    BeginSafe();
    std::vector<AI2ServerObject*> pots;
    // Two KaboomPots and one AcidPot stand in a row, 200 behind the Disaster, so their bursts fall
    // among monsters that are being removed at the same time.
    for (const float x : {-800, -500, -200})
        pots.push_back(
            &AddMonster({x, 90, 1600}, 80, x < -300 ? "KaboomPot" : "AcidPot", x < -300 ? kKaboomPot : kAcidPot));
    auto& disaster = dynamic_cast<Disaster&>(AddMonster({-500, 90, 1400}, 500, "Disaster", kDisaster));
    // 200 of 500 is left, which makes it howl, the state in which it is hardest to kill.
    Hurt(8, disaster, 300);
    Run(0.3f);
    ASSERT_TRUE(disaster.IsHowling());
    Rule().RemoveAllMonsters();
    EXPECT_FALSE(disaster.m_bAlive);
    for (const AI2ServerObject* const pot : pots) EXPECT_FALSE(pot->m_bAlive);
    EXPECT_EQ(Rule().m_nProgress, 0) << "nobody has killed them";
}

TEST_F(StationMonster, StaggersMissWhoStepsAway) {
    BeginSafe();
    ASSERT_TRUE(RunScriptString("Stagger_Strike_Delay1 <- 1.0; Stagger_Weapon_FireRange1 <- 3.0"));
    AI2ServerObject& stagger = AddMonster({-500, 90, 250}, 500, "Stagger", kStagger);
    for (int i = 0; i < 20 && !stagger.IsAttacking(); ++i) Run(0.1f);
    ASSERT_TRUE(stagger.IsAttacking());
    // He leaves after the attack has begun but before its blow comes down at 1.0 s; the 1.2 s run
    // past that moment. From z 250 to -400 is 650, more than the range of 3.0 covers.
    At(8).StandAt({-500, 0, -400});
    Run(1.2f);
    EXPECT_EQ(Player(8).m_nHealth, Player(8).m_nMaxHealth);
}

/// Also one that takes longer than its interval, and at whoever has stepped back, but not far enough.
TEST_F(StationMonster, BlowsThatHaveBegunLand) {
    BeginSafe();
    // The fire range says how near a target must be for an attack to begin, the damage range how
    // far the blow reaches. At z -900 he is some 1150 away from the monster, beyond the first and
    // within the second. Both attacks get the same values, so either may be chosen.
    ASSERT_TRUE(RunScriptString(R"(
        StoneLouser_Weapon_FireRange1 <- 3.0; StoneLouser_Weapon_FireRange2 <- 3.0;
        StoneLouser_Weapon_DamageRange <- 14.0;
        StoneLouser_Attack1_Interval <- 0.5; StoneLouser_Attack2_Interval <- 0.5;
        StoneLouser_Strike_Delay1 <- 1.0; StoneLouser_Strike_Delay2 <- 1.0;)"));
    AI2ServerObject& monster = AddMonster({-500, 90, 250}, 500, "StoneLouser", kStoneLouser);
    for (int i = 0; i < 20 && !monster.IsAttacking(); ++i) Run(0.1f);
    ASSERT_TRUE(monster.IsAttacking());
    At(8).StandAt({-500, 0, -900});
    Run(1.2f);
    EXPECT_LT(Player(8).m_nHealth, Player(8).m_nMaxHealth);
}

TEST_F(StationMonster, AttacksComeOnceAnInterval) {
    BeginSafe();
    ASSERT_TRUE(RunScriptString("SparkMole_Attack1_Interval <- 1.3; SparkMole_Attack2_Interval <- 1.3"));
    AddMonster({-500, 90, 200}, 500, "SparkMole", kSparkMole);
    // Time to come near and start attacking, so that the walk doesn't shorten the count.
    Run(2);
    ForgetMessages();
    // 260 steps of 0.1 s are 26 s, and 26 / 1.3 gives 20 attacks; one more or less depends on
    // where the count begins. Health is filled up after each step so that nobody dies and ends the
    // attacks.
    for (int i = 0; i < 260; ++i) {
        Run(0.1f);
        for (const int slot : {8, 9}) Player(slot).m_nHealth = Player(slot).m_nMaxHealth;
    }
    int attacks = 0;
    for (const auto& notice : At(9).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION))
        attacks += notice.m_nAnimation == kAnimAttackStanding || notice.m_nAnimation == kAnimAttack;
    EXPECT_NEAR(attacks, 20, 1);
}

/// Another one who comes nearer has to hurt it more.
TEST_F(StationMonster, StoneLousersStayWithTheirTarget) {
    BeginSafe();
    AI2ServerObject& louser = AddMonster({-500, 90, 1400}, 500, "StoneLouser", kStoneLouser);
    AI2ObjectController& controller = *louser.GetAI2Controller();
    const HOBJECT first = Player(8).m_hObject, second = Player(9).m_hObject;
    Run(1);
    EXPECT_EQ(louser.GetTargetHandle(), first);
    At(9).StandAt({-500, 0, 500});
    Run(0.5f);
    EXPECT_EQ(louser.GetTargetHandle(), first);
    // Player 8 has done 20 harm and player 9 only 10, so the change is refused. With 11 more he
    // has 21, and it is accepted.
    Hurt(8, louser, 20);
    Hurt(9, louser, 10);
    EXPECT_FALSE(controller.SetTarget(second, kKindPlayer));
    Hurt(9, louser, 11);
    EXPECT_TRUE(controller.SetTarget(second, kKindPlayer));
    EXPECT_TRUE(controller.CanJump());
}

TEST_F(StationMonster, OnlyStoneLousersLeapWhereTheLevelSaysSo) {
    BeginDefence(R"(
AI2MapWayPoint
    Index 1
    Pos -1200 90 1200
    NextIndex 1
AI2EventVolumeTrigger_Jump
    Name Jump
AI2EventVolume
    Pos -1200 100 0
    Dims 200 100 150
    TriggerEventName Jump
)");
    // The volume lies at z 0, halfway between the start at -1200 and the way point at 1200. Both
    // kinds have to pass z 800, so the Stagger is shown to have gone through it without leaving
    // the ground. Each is removed before the next comes, so they can't get in each other's way.
    for (const auto& [kind, row] : {std::pair("StoneLouser", kStoneLouser), {"Stagger", kStagger}}) {
        AI2ServerObject& monster = AddMonster({-1200, 90, -1200}, 500, kind, row);
        monster.m_fSearchRange = 100;  // it sees nobody
        float highest = 0;
        for (int i = 0; i < 120; ++i) {
            Run(0.1f);
            highest = std::max(highest, PlaceOf(monster).y);
        }
        EXPECT_EQ(highest > 200, row == kStoneLouser) << kind;
        EXPECT_GT(PlaceOf(monster).z, 800) << kind;
        Rule().RemoveAllMonsters();
    }
}

TEST_F(StationMonster, EachLifeBeginsWithTheReachOfItsFirstAttack) {
    BeginSafe();
    AI2ServerObject& first = AddMonster({-500, 90, 1400}, 500, "StoneLouser", kStoneLouser);
    const float reach = first.GetCurrentFireRange();
    // The second attack has another reach, which would stay behind in the object if a new life
    // didn't reset it.
    first.StartAttack(1);
    EXPECT_NE(first.GetCurrentFireRange(), reach);
    first.m_AIData.fDamageScale = 0.001f;
    first.KillSelf();  // however tough it is
    // Time for the dead monster's object to be free for use again. Were the next one another
    // object, the last check would prove nothing, so the sameness of both is asserted first.
    Run(12);
    AI2ServerObject& second = AddMonster({-500, 90, 1400}, 500, "StoneLouser", kStoneLouser);
    ASSERT_EQ(&second, &first);
    EXPECT_EQ(second.GetCurrentFireRange(), reach);
}

/// Their way may lead over a jump of the navigation mesh, which they don't make.
TEST_F(StationMonster, GhostRunnersRunOnWhereOthersJump) {
    BeginSafe();
    AI2ServerObject& runner = AddMonster({-1500, 90, -1500}, 500, "GhostRunner", kGhostRunner);
    Run(0.5f);
    // Sets by hand the state of a monster in the middle of a jump. A runner that waited for such a
    // jump to end would never get to the finish.
    runner.m_bWallJumping = runner.m_bStateFlag = true;
    Run(15);
    EXPECT_EQ(Rule().m_nCoreDamage, 1);
}

/// Giants, too, walk around who stands in their way.
TEST_F(StationMonster, GetPastEachOther) {
    BeginDefence(R"(
AI2MapWayPoint
    Index 1
    Pos 1400 0 1000
    NextIndex 1
)");
    for (const auto& [kind, row] :
         {std::pair("Stagger", kStagger), {"Demolisher", kDemolisher}, {"Disaster", kDisaster}}) {
        // The first stands still right on the line from the second's start to the way point, so
        // the second has to leave that line to get to x 1400. The smallest horizontal gap in 10 s
        // shows that it went around and not through.
        AI2ServerObject& first = AddMonster({0, 90, 1000}, 500, kind, row);
        first.m_fMoveSpeed = 0;
        AI2ServerObject& second = AddMonster({-1400, 90, 1000}, 500, kind, row);
        first.m_fSearchRange = second.m_fSearchRange = 100;  // they see nobody
        float gap = 1000;
        for (int i = 0; i < 100; ++i) {
            Run(0.1f);
            gap = std::min(gap, HorizontalDistance(PlaceOf(first), PlaceOf(second)));
        }
        EXPECT_GT(PlaceOf(second).x, 1000) << kind;
        EXPECT_GT(gap, 100) << kind;
        Rule().RemoveAllMonsters();
    }
}

TEST_F(StationMonster, GiantsActFromWhereTheyStand) {
    BeginSafe();
    // A set with the skill 2, for when anybody is within 5 cm of its height.
    engine.SetTable(kSkillSetTable, MakeTable("031_skill_sets.txt", "1 1 0 0 0  2 0 0 0  7 0 0 0\n  threshold_0 5\n"));
    AI2ServerObject& giant = AddMonster({-500, 90, 1400}, 500, "Disaster", kDisaster);
    const LTVector place = PlaceOf(giant);
    CPlayerObj& player = Player(8);
    // He is put 100 in front of it at its own height, within the 5 that the skill allows. The
    // table has to be set before the monster is added and its skills are started.
    g_pServer->SetPosition(player.m_hObject, place - LTVector{0, 0, 100});
    giant.InitSkill(1, 0);
    ASSERT_TRUE(giant.UseSkill(giant.m_pSkillList->ChooseSkill()));
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_USED_SKILL>(MSG_SC_USED_SKILL).at(0).m_vPosition, place);

    // The giant is 100 away, inside the kick's range of 150. It is pushed away from the player,
    // towards greater z, and must neither rise nor sink.
    giant.m_fKnockWeight = 80;
    player.m_fRoundKickRange = 150;
    player.m_fRoundKickAngle = 0.1f;
    g_pAIServerObjectManager->ApplyRoundKick(&player);
    EXPECT_EQ(player.m_nRoundKickHits, 1);
    EXPECT_GT(PlaceOf(giant).z, place.z);
    EXPECT_EQ(PlaceOf(giant).y, place.y);
}

TEST_F(StationMonster, AcidSlowsOtherMonstersDown) {
    BeginSafe();
    AI2ServerObject& victim = AddMonster({-500, 90, 1400}, 500);
    // The burst works within this call: the victim, 200 away, is hurt and slowed before any time
    // has run. After 5 s the slowness has worn off.
    AddMonster({-500, 90, 1600}, 80, "AcidPot", kAcidPot).KillSelf();
    EXPECT_LT(victim.m_nHealth, 500);
    EXPECT_LT(victim.m_fMoveSpeedRate, 1);
    Run(5);
    EXPECT_EQ(victim.m_fMoveSpeedRate, 1);
}

}  // namespace
