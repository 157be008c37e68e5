// Monsters of the defence maps as they are: they walk, claw, split and come back.
#include "character/damage.h"
#include "modes/defence/controller.h"
#include "modes/defence/level/path_point.h"
#include "modes/defence/monsters/common/blast.h"
#include "modes/defence/monsters/common/speed_burst.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/monsters/event_flyer.h"
#include "modes/defence/side_step.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "tests/support/defence_match.h"
#include "tests/support/fighters.h"

#include <algorithm>

namespace {

// The second point names itself as the next one, so the way ends there, at x 800. The core and the
// Finish volume lie at the same spot, so whoever walks to the end also arrives at the core.
constexpr std::string_view kWay = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 90 -2000
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 800 90 -2000
    NextIndex 2
DefenseCore
    Name Core
    Pos 800 90 -2000
AI2EventVolumeTrigger_Finish
    Name Finish
AI2EventVolume
    Pos 800 100 -2000
    Dims 400 100 400
    TriggerEventName Finish
)";

class Crawlers : public DefenceMatch {
protected:
    // Makes the monster through the rule, as the match itself would, and then fetches it as the
    // last one that Find lists. With several of a kind on the map, the newest must therefore stand
    // last. By default it starts at the way point with Index 1.
    AI2ServerObject& Spawn(const std::string& kind, const LTVector& place, HOBJECT aggressor = {}, int node = 1) {
        Rule().CreateAIObject(kind, place, {}, aggressor, true, node);
        return *Find(kind).back();
    }
    /// One of the test's own kind.
    static void BringIn(AI2ServerObject& monster, const LTVector& place) {
        // The order counts here. The kind id has to be set before LoadKindRecord, and health and
        // speed after it, so that the test's numbers stand in place of the record's. ApplyTuning
        // then works out the real values from them, and OnSpawn needs these and the start node.
        monster.SetAIIndex(900);
        monster.SetKindId(1);
        monster.LoadKindRecord();
        monster.m_nHP = 100;
        monster.m_fMoveSpeed = 500;
        monster.ApplyTuning();
        monster.m_nStartNode = 1;
        monster.OnSpawn(place, {}, 0);
        g_pServer->SetActive(monster.m_hObject, true);
        // The object makes its first update 0.1 seconds from now; without this request it would
        // stand idle.
        g_pServer->SetNextUpdate(monster.m_hObject, 0.1f);
    }
};

// Walks the whole of kWay: 1000 units along z to the first point, then 2300 along x to the core.
// After 3 seconds x must still be near -1500, which shows that it makes for the first point and
// doesn't cut across to the core.
TEST_F(Crawlers, BigOnesFollowTheirWayAndHurtTheCore) {
    BeginDefence(kWay);
    AI2ServerObject& crawler = Spawn("BigCrawler", {-1500, 90, -1000});
    crawler.m_fSearchRange = 100;  // it sees nobody
    Run(3);
    EXPECT_NEAR(PlaceOf(crawler).x, -1500, 50);
    EXPECT_LT(PlaceOf(crawler).z, -1300);
    Run(12);
    // Arriving costs the core one point and takes the monster off the map. That is a different end
    // from being shot, which would leave two small ones behind.
    EXPECT_EQ(Rule().m_nCoreDamage, 1);
    EXPECT_TRUE(Find("BigCrawler").empty());
    EXPECT_TRUE(Find("Crawler").empty()) << "nobody has killed it";
}

/// The first point hangs in the air.
TEST_F(Crawlers, GoOnFromPointsThatTheyCannotReach) {
    // A walker stays near y 90 and can't get to a point at y 500, so waiting until it is really
    // there would hold it forever. By way of the points it has 500 units along z and then 2100
    // along x to pass 600, all within 10 seconds.
    BeginDefence(R"(
AI2MapWayPoint
    Index 1
    Pos -1500 500 -1500
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 1000 90 -1500
    NextIndex 2
)");
    AI2ServerObject& crawler = Spawn("BigCrawler", {-1500, 90, -1000});
    crawler.m_fSearchRange = 100;  // it sees nobody
    Run(10);
    EXPECT_GT(PlaceOf(crawler).x, 600);
}

TEST_F(Crawlers, SplitWhenAPlayerKillsThem) {
    BeginDefence(kWay);
    // Fuel is noted before the shot, because the kill has to pay the shooter.
    const int fuel = Player(8).GetFuel();
    const AI2ServerObject& big = Spawn("BigCrawler", {-500, 90, 800});
    const int health = big.m_nMaxHealth;
    Run(0.3f);
    // Place and direction are copied while the big one is alive; the small ones are measured
    // against them after its death.
    const LTVector place = PlaceOf(big), forward = GetRotationForward(big.GetRotation());
    At(8).ShootObject(big.m_hObject, health);
    EXPECT_GT(Player(8).GetFuel(), fuel);
    const auto small = Find("Crawler");
    ASSERT_EQ(small.size(), 2u);
    for (const AI2ServerObject* const crawler : small) {
        // The distance is 100 and the dot product with the forward vector about 0, so they appear
        // beside the big one and not before or behind it. If it stood at x -500 and looked along
        // z, they would be at x -600 or -400.
        EXPECT_NEAR(HorizontalDistance(PlaceOf(*crawler), place), 100, 1);
        EXPECT_NEAR(DotProduct3(PlaceOf(*crawler) - place, forward), 0, 1);
        // The pieces of a split monster stay out of the rule's count, unlike monsters that the
        // rule has to reckon with.
        EXPECT_FALSE(crawler->CountsForRule());
    }
    const int before = Player(8).m_nHealth;
    Run(5);
    EXPECT_LT(Player(8).m_nHealth, before) << "they go for whoever has killed it";
    // The second player is unhurt, so the small ones were after the killer in particular and not
    // after just anybody.
    EXPECT_EQ(Player(9).m_nHealth, Player(9).m_nMaxHealth);
    Run(15);
    EXPECT_TRUE(Find("Crawler").empty()) << "their time is over";
}

TEST_F(Crawlers, SmallOnesDieWithoutATarget) {
    BeginDefence();
    Spawn("Crawler", {0, 90, 1000});
    Run(1.5f);
    EXPECT_EQ(Find("Crawler").size(), 1u);
    Run(1.5f);
    EXPECT_TRUE(Find("Crawler").empty());
}

/// Who waits in the pool keeps nothing of the life before.
TEST_F(Crawlers, ComeBackAsNew) {
    BeginDefence(kWay);
    AI2ServerObject& first = Spawn("BigCrawler", {0, 90, 1000});
    const int health = first.m_nMaxHealth;
    // Both fields get values that a new monster wouldn't have. If the reset forgot one of them, it
    // would show in the second life.
    first.m_bFinished = true;
    first.m_fMoveSpeedRate = 3;
    At(8).ShootObject(first.m_hObject, health);
    Run(10);
    const AI2ServerObject& second = Spawn("BigCrawler", {0, 90, 1000});
    // The same address proves that the object was used again. The checks below say nothing about
    // the reset if it is another object, so the test stops here in that case.
    ASSERT_EQ(&second, &first);
    EXPECT_FALSE(second.m_bFinished);
    EXPECT_EQ(second.m_nHealth, health);
    EXPECT_EQ(second.m_fMoveSpeedRate, 1);
    EXPECT_FALSE(second.m_hAggressor || second.GetTargetHandle());
    Run(1);
    // It also has to walk again: a finished flag or a dead state left over could keep it at z
    // 1000.
    EXPECT_NE(PlaceOf(second).z, 1000);
}

/// The health that the scripts have set counts once for the grade.
TEST_F(Crawlers, HaveTheStrengthOfTheirGrade) {
    BeginDefence();
    AI2ServerObject& crawler = Spawn("BigCrawler", {0, 90, 0});
    crawler.SetGradeValues({.hp = 1.15f, .speed = 1.5f, .damageTaken = 0.5f, .damageBonus = 7});
    // The record is loaded first and the health of 300 written over it, since ApplyTuning takes
    // what m_nHP holds at that moment.
    crawler.LoadKindRecord();
    crawler.m_nHP = 300;
    crawler.ApplyTuning();
    // 300 times 1.15 would be 345, but 1.15f lies a little below 1.15 and the fraction is dropped,
    // which leaves 344.
    EXPECT_EQ(crawler.m_nHealth, 344);
    // Spawning must not apply the grade a second time; 344 times 1.15 would give about 395.
    crawler.OnSpawn({0, 90, 0}, {}, 0);
    EXPECT_EQ(crawler.m_nMaxHealth, 344);
    const float speed = crawler.GetMoveSpeed();
    // The slow effect multiplies the rate of the grade: 1.5 times 0.5 is 0.75. It lasts one
    // second, and when it ends the rate has to go back to 1.5 and not to a plain 1.
    const WeaponBute ice{
        .SpecialWeaponType = 4, .SpecialWeaponEffectTimePerAmmo = 1, .SpecialWeaponSpeedRatePerAmmo = 0.5f};
    crawler.AddSlowEffect({.m_tWeaponType = 1}, ice);
    EXPECT_FLOAT_EQ(crawler.m_fMoveSpeedRate, 0.75f);
    Run(2);
    EXPECT_FLOAT_EQ(crawler.m_fMoveSpeedRate, 1.5f);
    EXPECT_GE(speed, 0);
    // The grade lets half of the damage through: 41 times 0.5 is 20.5, and 20 are taken off. The
    // damageBonus of 7 has no part in this.
    At(8).ShootObject(crawler.m_hObject, 41);
    EXPECT_EQ(crawler.m_nHealth, 344 - 20);
}

/// Rows: what it goes for. Columns: nothing, a player, a placed weapon and the core come by.
TEST_F(Crawlers, AndOthersChooseTheirTargets) {
    StartMatch(0);
    // Entry 0 is not filled by the loop below and stands for having no target.
    HOBJECT kinds[4];
    for (const auto& [place, flag] : {std::pair(1, kKindPlayer), {2, kKindPlacedWeapon}, {3, kKindCore}}) {
        // A plain object with nothing but its kind flag is enough, as the rules tell targets apart
        // by that flag.
        kinds[place] = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), {})->m_hObject;
        g_pCommon->SetFlags(kinds[place], FlagWord::Kind, flag, flag);
    }
    using Rule = bool (*)(HOBJECT present, HOBJECT other, bool usual);
    // Each group of three digits belongs to one present target, in the order nothing, player,
    // weapon, core. Its digits tell whether a player, a weapon or the core would replace it. In
    // "011 111 010 011" the first group means that a monster without a target passes over a player
    // but takes a weapon or the core; the third means that it leaves a weapon only for another
    // weapon.
    const std::tuple<const char*, Rule, std::string> cases[] = {
        {"any player", AnyPlayerFirst, "100 100 100 100"},
        {"weapons, then the core", WeaponsThenCore, "011 111 010 011"},
        {"weapons, then players, then the core", WeaponsThenPlayersThenCore, "111 110 010 111"},
        {"weapons, then the core for good", WeaponsThenCoreForGood, "011 011 001 000"},
        {"players, then the core for good", PlayersThenCoreForGood, "111 101 111 000"},
        {"the core until a player comes", CoreUntilPlayerComes, "001 000 000 100"},
    };
    for (const auto& [name, rule, expected] : cases) {
        std::string answers;
        for (const HOBJECT present : kinds) {
            if (!answers.empty()) answers += ' ';
            for (int other = 1; other < 4; ++other) answers += rule(present, kinds[other], false) ? '1' : '0';
        }
        EXPECT_EQ(answers, expected) << name;
    }
}

/// A kind that jumps. It has no target and no way.
struct Jumper : AI2ObjectController {
    using AI2ObjectController::AI2ObjectController;
    bool CanJump() const override { return true; }
    // Jumping is the only branch, so whatever distance the monster covers by itself comes from the
    // jump.
    void BuildBehaviorTree() override { MonsterTree(*this).Jump(); }
};

TEST_F(Crawlers, AndOthersJumpWhereTheLevelSaysSo) {
    BeginDefence(R"(
AI2EventVolumeTrigger_Jump
    Name Jump
AI2EventVolume
    Pos -1500 100 -1500
    Dims 200 100 150
    TriggerEventName Jump
)");
    AI2ServerObject& monster = AddMonster({-1500, 90, -2000});
    // The controller is exchanged after the monster has been made, so Init has to be called by
    // hand for the new one.
    monster.m_pController = std::make_unique<Jumper>(&monster);
    monster.m_pController->Init();
    float highest = 0;
    // Short steps are needed to catch the top of the jump; one run of 3 seconds would show only
    // where it lands. After three steps the monster is set down near the jump volume.
    for (int i = 0; i < 30; ++i) {
        if (i == 3) g_pServer->SetPosition(monster.m_hObject, {-1500, 70, -1640});
        Run(0.1f);
        highest = std::max(highest, PlaceOf(monster).y);
    }
    EXPECT_GT(highest, 200);
    // Once landed, it must be free for other actions again, and beyond the middle of the volume at
    // z -1500.
    EXPECT_FALSE(monster.GetController()->IsBusy());
    EXPECT_GT(PlaceOf(monster).z, -1400);
}

/// Two points of team 5, of which the second one has the number of the first of team 6.
TEST_F(Crawlers, AppearAtEachStartPointInTurn) {
    BeginDefence(R"(
AI2StartPoint
    Name AI2StartPoint7
    Pos 100 90 0
    GroupType 4
    TeamIndex 5
AI2StartPoint
    Name AI2StartPoint8
    Pos 200 90 0
    TeamIndex 5
AI2StartPoint
    Name AI2StartPoint8
    Pos 300 90 0
    TeamIndex 6
)");
    AI2StartPointMgr& points = Rule().m_StartPoints;
    MonsterPlace place;
    // Gives the x of the chosen point, or -1 if there is none. The place is filled from outside
    // the lambda, so its group and number can be read after each pick.
    const auto pick = [&](int team) { return points.PickStartPoint(team, place) ? place.position.x : -1; };
    EXPECT_EQ(pick(5), 100);
    EXPECT_EQ(place.groupType, 4);
    EXPECT_EQ(place.number, 7);
    EXPECT_EQ(pick(5), 200);
    EXPECT_EQ(pick(5), 100) << "all are free again";
    EXPECT_EQ(pick(9), -1) << "nobody knows that team";
    // Only a number is given, no team, so this closes point 8 of both teams. Team 5 would have 200
    // next but gets 100 again, and team 6 has nothing left.
    points.DisableStartPoints(8);
    EXPECT_EQ(pick(5), 100);
    EXPECT_EQ(pick(6), -1);
    points.RestoreDisabledStartPoints();
    EXPECT_EQ(pick(6), 300);
    // Here team and number are both looked at: 8 of team 5 lies at 200 and not at 300. A number
    // that the team doesn't have gives the zero vector.
    EXPECT_EQ(points.GetStartPointPosition(5, 8).x, 200);
    EXPECT_EQ(points.GetStartPointPosition(5, 9), LTVector{});

    EXPECT_TRUE(points.PickMarkedStartPoint(6, place)) << "each match begins with marks";
    // A marked pick uses up the mark. Team 6 has a single point, so the second pick fails until
    // the point is marked anew.
    EXPECT_FALSE(points.PickMarkedStartPoint(6, place));
    points.MarkStartPoints(6, 8);
    EXPECT_TRUE(points.PickMarkedStartPoint(6, place));
}

/// The common kind: on its way to the core until somebody hurts it.
struct BrawlerController : AI2ObjectController {
    using AI2ObjectController::AI2ObjectController;
    // Refuses every exchange of a target, so the first one to hurt it stays its target until he is
    // dead.
    bool CanChangeTarget(HOBJECT, HOBJECT) override { return false; }
    // The core is no target for the claws; only players and weapons are, and only while no other
    // action is running.
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }
    void BuildBehaviorTree() override {
        MonsterTree tree(*this);
        tree.Search();
        tree.StrikeBack();
        tree.Jump();
        tree.StopAtNewTarget();
        tree.WalkPath();
        tree.Fight(50, 50);
    }
};
// Brings its controller along through the virtual CreateController, so nothing has to be exchanged
// afterwards, and borrows the weapon of the big crawler to have something to hit with.
struct Brawler : Avenger {
    const char* GetWeaponClass() const override { return "BigCrawlerWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<BrawlerController>(this);
    }
};

TEST_F(Crawlers, AndOthersStrikeBack) {
    BeginDefence(kWay);
    auto& brawler = Create<Brawler>("AI2ServerObject");
    BringIn(brawler, {-1500, 90, -900});
    // BringIn goes around the rule's CreateAIObject, so the way points have to be handed over
    // here. Without them there would be no way to walk.
    brawler.m_pNodeGraph = &Rule().m_WayPoints;
    const auto hurt = [&](int slot) {
        // One point against a health of 100 makes it angry without killing it.
        DamageStruct{.m_fDamageAmount = 1}.Send(Player(slot).m_hObject, brawler.m_hObject, true);
    };
    Run(1.5f);
    EXPECT_LT(PlaceOf(brawler).z, -950) << "on its way";
    hurt(9);
    hurt(8);
    const int before = Player(9).m_nHealth;
    Run(10);
    EXPECT_LT(Player(9).m_nHealth, before);
    EXPECT_EQ(Player(8).m_nHealth, Player(8).m_nMaxHealth) << "he came second";
    // A blow from nobody kills the first target. The handle must be empty before the next hit, or
    // CanChangeTarget would keep player 8 out.
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(9).m_hObject, true);
    Run(0.2f);
    EXPECT_FALSE(brawler.GetTargetHandle());
    hurt(8);
    Run(0.2f);
    EXPECT_EQ(brawler.GetTargetHandle(), Player(8).m_hObject);
}

TEST_F(Crawlers, AndOthersBurst) {
    BeginDefence();
    Run(5);  // players are safe at first
    AI2ServerObject &pot = AddMonster({-500, 90, 300}), &near = AddMonster({-500, 90, 500}),
                    &far = AddMonster({-500, 90, 1200});
    pot.m_nHealth = 0;  // it is dying
    const int health = Player(8).m_nHealth;
    // One monster is 200 units away, inside the radius of 400, and drops from 1000 to 970; the
    // other is 900 away and keeps all. Monsters and players have their own damage, and player 9,
    // given as the cause, becomes the aggressor.
    EXPECT_TRUE(Burst(pot, pot.GetPosition(), {.radius = 400, .monsters = {.damage = 30}, .players = {.damage = 20}},
                      &Player(9)));
    EXPECT_EQ(near.m_nHealth, 970);
    EXPECT_EQ(near.m_hAggressor, Player(9).m_hObject);
    EXPECT_EQ(far.m_nHealth, 1000);
    EXPECT_EQ(Player(8).m_nHealth, health - 20);
    EXPECT_EQ(Player(9).m_nHealth, health);
}

TEST_F(Crawlers, AndOthersRunWhenTheyAreHurt) {
    BeginDefence();
    ASSERT_TRUE(RunScriptString("Mole_AccelationTime <- 2; Mole_AccelationRate <- 3;"));
    AI2ServerObject& monster = AddMonster({0, 90, 500});
    for (const bool fromStart : {true, false}) {
        SpeedBurst burst;
        burst.ReadTuning("Mole", fromStart);
        // The comma applies the burst first and then reads the rate which that has left on the
        // monster.
        const auto rate = [&] { return burst.Apply(monster), monster.m_fMoveSpeedRate; };
        EXPECT_EQ(rate(), fromStart ? 3 : 1);
        burst.Start();
        // The burst lasts 2 seconds: at 1.5 the rate is still 3, at 2.5 it is 1 again. The second
        // pass uses the same monster and so depends on that return to 1.
        Run(1.5f);
        EXPECT_EQ(rate(), 3);
        Run(1);
        EXPECT_EQ(rate(), 1);
    }
}

TEST_F(Crawlers, AndOthersStepAsideUnderFire) {
    StartMatch(0);
    // A probability of 100 takes the chance out of it, so each check below has one possible
    // result.
    ASSERT_TRUE(RunScriptString(R"(
        Mole_SideStep_ActiveSumDamage <- 50; Mole_SideStep_ActiveMinimumLength <- 300; Mole_SideStepTime <- 1;
        Mole_SideStep_ActiveProbability <- 100; Mole_SideStep_SpeedRate <- 2; Mole_SideStep_MoveValue <- 150;
        Mole_SideStep_CoolTime <- 3;)"));
    CAI2_AISystem_SideStep step("Mole");
    const LTVector here, goal{0, 0, 1000};
    step.AddDamage(60, here, {0, 0, 200});
    EXPECT_FALSE(step.IsActive()) << "too near";
    // 40 alone is below the limit of 50. The step starts because the 60 from before, when the goal
    // was only 200 away, are still in the sum.
    step.AddDamage(40, here, goal);
    ASSERT_TRUE(step.IsActive());
    EXPECT_EQ(step.GetSpeedRate(), 2);
    // It may go to either side, so only the size of the shift is checked.
    EXPECT_EQ(std::abs(step.Shift(here, goal).x), 150);
    // After 1.1 seconds the step of one second is over, and the goal comes back unchanged. The
    // cool time of 3 seconds still holds off a new step, however great the damage.
    step.Update(1.1f);
    EXPECT_EQ(step.Shift(here, goal), goal);
    step.AddDamage(60, here, goal);
    EXPECT_FALSE(step.IsActive()) << "so soon it won't do it again";
    step.Update(3);
    step.AddDamage(60, here, goal);
    EXPECT_TRUE(step.IsActive());
}

// ---- Flyers of a bonus round

struct Flyer : AI2EventServerObject {
    // Counts the steps along the path, so the test can tell a flyer that waits from one that is
    // under way.
    void OnPathStep() override { ++m_nSteps; }
    int m_nSteps = 0;
};

TEST_F(Crawlers, FlyersTakeEachPointAndGo) {
    BeginDefence(R"(
AI2PatternObject
    Name 3_2
    Pos 0 500 1000
AI2PatternObject
    Name 3_1
    Pos 0 500 0
)");
    auto& flyer = Create<Flyer>("AI2ServerObject");
    std::vector<HOBJECT> path;
    for (const char* const name : {"3_1", "3_2"}) {
        // A missing name makes at(0) throw, which fails the test right here. The path has grown by
        // one before the checks, so its size is also the order that the name must give: 1 for
        // "3_1", 2 for "3_2", though the level lists them the other way round.
        path.push_back(g_pServer->FindObjects(name).at(0));
        const auto* const point = dynamic_cast<const AI2PatternObject*>(g_pServer->ObjectOf(path.back()));
        ASSERT_NE(point, nullptr);
        EXPECT_EQ(point->GetGroup(), 3);
        EXPECT_EQ(point->GetOrder(), static_cast<int>(path.size()));
    }
    BringIn(flyer, {0, 90, 0});
    Run(1);
    EXPECT_EQ(flyer.m_nSteps, 0) << "it has no path yet";
    flyer.SetPath(path);
    // Halfway it must have climbed to the height of the points and be moving along z. Only behind
    // the last point, at z 1000, does it end its life by itself.
    Run(3);
    EXPECT_NEAR(PlaceOf(flyer).y, 500, 51);
    EXPECT_GT(PlaceOf(flyer).z, 100);
    EXPECT_TRUE(flyer.m_bAlive);
    Run(3);
    EXPECT_FALSE(flyer.m_bAlive) << "behind the last point";
    EXPECT_NEAR(PlaceOf(flyer).z, 1000, 51);
}

}  // namespace
