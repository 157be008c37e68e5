// The bosses of the BattleShip map and the speedilo host: each fights with all it has, dies, and comes back as new.
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/defence/battleship/rule.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/behemoth.h"
#include "modes/defence/monsters/mother_crawler.h"
#include "protocol/ai.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "tests/support/defence_match.h"

#include <set>

namespace {

// The first two points lead to each other, so a walker on them goes to and fro. Point 10000 stands
// apart at a height of 800 and marks the upper floor: players on the deck are below it.
constexpr std::string_view kDeck = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 90 -2500
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 1500 90 -2500
    NextIndex 1
AI2MapWayPoint
    Index 10000
    Pos 0 800 -2800
)";

// What a boss is expected to show in a fight. Skills must match exactly, so an unlisted one fails
// the test; animations outside the list of attacks are ignored.
struct Kind {
    const char* name;
    float height = 90;           ///< at which it spawns
    std::set<int> skills = {};   ///< that clients hear of
    std::set<int> attacks = {};  ///< animations of its blows
};

class ShipBosses : public DefenceMatch, public testing::WithParamInterface<Kind> {
protected:
    /// The death of a boss ends the round: here monsters don't grow stronger by it.
    void BeginOnShip(std::string_view level = kDeck) {
        constexpr int kBattleShip = 44;
        // The grade script has to be replaced before the match begins. The health and armour below
        // are set once it runs and before a test spawns its first boss.
        m_Scripts.Add("Script_Host/AI2_Defence/AI2GradeSystem.nut",
                      R"(function GetAI2GradeInfo(kind, round) { ::AI2_GradeInfo <- "1, 1, 1, 0"; })");
        BeginDefence(level, kBattleShip);
        RunScriptString(
            "Behemoth_HP <- 12000; Behemoth_DamageDecrease <- 0.8;"
            "ReactorB_HP <- 20000; ReactorB_DamageDecrease <- 0.85;"
            "MotherCrawler_HP <- 3000;");
    }
    // The cast to a reference throws if the match runs under another rule, so a test that forgot
    // BeginOnShip stops here.
    static CGameRule_AI2BattleShip& Rule() { return dynamic_cast<CGameRule_AI2BattleShip&>(*GetGameRule()); }

    static AI2ServerObject& Spawn(const std::string& kind, const LTVector& place) {
        Rule().CreateAIObject(kind, place, {}, {}, true, 1);
        return *Find(kind).back();
    }
    // Counts what has been heard since messages were last forgotten, not since the last call.
    std::size_t CountLanded(MessageNumber number) const { return Heard(At(8).Client(), number).size(); }
    void Hurt(const AI2ServerObject& monster, float damage, int type = 0) {
        // The damage comes from slot 8, whichever boss it hits; tests that need another attacker
        // send it themselves.
        DamageStruct{.m_fDamageAmount = damage, .m_eDamageType = type}.Send(Player(8).m_hObject, monster.m_hObject,
                                                                            true);
    }
};

TEST_P(ShipBosses, FightWithAllTheyHaveAndComeBackAsNew) {
    const Kind& kind = GetParam();
    BeginOnShip();
    const LTVector start{-500, kind.height, 600};
    AI2ServerObject& monster = Spawn(kind.name, start);
    const int index = monster.GetAIIndex(), health = monster.m_nMaxHealth;
    std::set<int> skills, attacks;
    bool hurts = false;
    // At most 150 s in steps of a tenth; the fight ends as soon as everything expected has been
    // seen.
    for (int i = 0; i < 1500 && !(skills == kind.skills && attacks == kind.attacks && hurts); ++i) {
        // He changes place each 15 s: steps 0 to 149 have him at z 0, steps 150 to 299 at z 1500,
        // and so on.
        At(8).StandAt({-500, 0, i / 150 % 2 == 0 ? 0.0f : 1500.0f});  // it comes after him
        // Once a second it is hit for a hundredth of its full health, but not when it is down to a
        // quarter, so these hits can't kill it.
        if (i % 10 == 0 && monster.m_nHealth > health / 4) Hurt(monster, static_cast<float>(health) / 100);
        Run(0.1f);
        hurts |= Player(8).m_nHealth < Player(8).m_nMaxHealth;
        // He is healed after each step so that he outlives the fight. Whether he was hurt has to
        // be noted before that.
        Player(8).m_nHealth = Player(8).m_nMaxHealth;
        for (const MessageNumber number : {MSG_SC_AI2MODE_ACTIVE_AI_SKILL, MSG_SC_AI2MODE_ACTIVE_AI_SKILL_AND_WARNING})
            for (const int skill : HeardSkills(number)) skills.insert(skill);
        for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION))
            if (kind.attacks.contains(notice.m_nAnimation)) attacks.insert(notice.m_nAnimation);
        ForgetMessages();
    }
    EXPECT_EQ(skills, kind.skills);
    EXPECT_EQ(attacks, kind.attacks);
    EXPECT_TRUE(hurts);
    EXPECT_NEAR(PlaceOf(monster).y, 90, 200);

    // Armour makes one blow of full health too little: a boss with 20000 that keeps off 0.85 loses
    // 3000 by it and needs seven. The limit ends the loop if it doesn't die.
    for (int i = 0; i < 200 && monster.m_bAlive; ++i) Hurt(monster, static_cast<float>(health));
    ASSERT_FALSE(monster.m_bAlive);
    At(8).StandAt({-500, 0, 0});
    Run(25);
    ForgetMessages();
    AI2ServerObject& second = Spawn(kind.name, start);
    // The dead one's object is used again, which is the point of the test: a target, an action or
    // a phase left over from the first life would show up in the checks below. Only its index is
    // new.
    ASSERT_EQ(&second, &monster);
    EXPECT_NE(second.GetAIIndex(), index);
    EXPECT_EQ(second.m_nHealth, health);
    EXPECT_FALSE(second.IsInAction());
    EXPECT_FALSE(second.m_hPendingTarget || second.m_hAggressor);
    Run(0.3f);
    EXPECT_EQ(second.m_nPhase, 1);
    // The cast gives null for monsters that aren't of this class, and for those no opening may be
    // heard.
    EXPECT_EQ(Heard(At(8).Client(), MSG_SC_AI2MODE_BATTLESHIP_BOSS_OPENING).size(),
              dynamic_cast<BattleShipBoss*>(&second) ? 1u : 0u);
    Run(5);
    EXPECT_NEAR(PlaceOf(second).y, 90, 200);
    EXPECT_LE(CountGreedySteps(second, 40), 3) << "only whoever calls others may take some";
}

// The names serve both to spawn the monster and to name the test. The Behemoth starts 10600 higher
// than the others and has to come down to the deck, which the checks of its height rely on.
INSTANTIATE_TEST_SUITE_P(All, ShipBosses,
                         testing::Values(Kind{.name = "Behemoth", .height = 90 + 10600, .skills = {1, 2, 3, 4}},
                                         Kind{.name = "ReactorBehemoth", .skills = {1, 2, 3, 4, 5, 6}},
                                         Kind{.name = "MotherCrawler", .skills = {0, 1}, .attacks = {16}},
                                         Kind{.name = "SpeediloHost", .attacks = {8}}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(ShipBosses, HaveArmourButWhileTheyAreWeak) {
    BeginOnShip();
    auto& boss = dynamic_cast<BattleShipBoss&>(Spawn("Behemoth", {-500, 90 + 10600, 1500}));
    const int health = boss.m_nHealth;
    Hurt(boss, 1000);
    // An armour of 0.8 leaves a fifth of the damage: 200 of 1000.
    EXPECT_NEAR(boss.m_nHealth, health - 200, 1);
    const int left = boss.m_nHealth;
    // Each hit comes to 4 × 0.2 = 0.8, less than a whole point. Ten of them would make 8 if the
    // fractions were added up, but they are dropped.
    for (int i = 0; i < 10; ++i) Hurt(boss, 4);
    EXPECT_EQ(boss.m_nHealth, left) << "small hits do nothing";
    // The action is set by hand instead of waiting for it. While it lasts the armour doesn't
    // count, and the whole 1000 goes through.
    boss.m_nAction = kBossWeakness;
    Hurt(boss, 1000);
    EXPECT_EQ(boss.m_nHealth, left - 1000);
    Rule().RemoveAllMonsters();
    EXPECT_FALSE(boss.m_bAlive) << "no armour helps against the end of the match";
}

TEST_F(ShipBosses, SpareWhoLeavesTheirFireAtOnce) {
    BeginOnShip();
    const auto& boss = dynamic_cast<BattleShipBoss&>(Spawn("ReactorBehemoth", {-500, 90, 900}));
    RunUntil([&] { return boss.m_nAction == kBossMachineGun && boss.m_nStep == 2; });
    const int health = Player(8).m_nHealth;
    for (int i = 0; i < 300 && boss.m_nAction == kBossMachineGun; ++i) {
        // One step in four he is 300 beside the aim, and in the other three he stands right in it.
        // If every moment in the fire counted, he would lose far more than the 3 points allowed
        // below.
        const float aside = i % 4 == 0 ? 300 : 0;
        g_pServer->SetPosition(Player(8).m_hObject, boss.m_vAim + LTVector{aside, 0, 0});
        Run(0.1f);
    }
    // The loop may also end by its limit. The health says something only once the firing is over.
    ASSERT_NE(boss.m_nAction, kBossMachineGun);
    EXPECT_GE(Player(8).m_nHealth, health - 3) << "only its last moment counts";
}

/// But nobody takes the place of a target who has done them nothing.
TEST_F(ShipBosses, TurnOnWhoeverHurtsThemMuchMore) {
    BeginOnShip();
    const AI2ServerObject& boss = Spawn("ReactorBehemoth", {-500, 90, 600});
    Run(4);
    const HOBJECT first = Player(8).m_hObject, second = Player(9).m_hObject;
    // The first 1000 don't turn it, as its target has done nothing yet. When slot 8 has done 500
    // against 1000, it turns to slot 9. At 1400 against 1000 it stays there, and at 1600 it turns
    // back to slot 8.
    for (const auto& [slot, damage, target] :
         {std::tuple(9, 1000, first), {8, 500, second}, {8, 900, second}, {8, 200, first}}) {
        DamageStruct{.m_fDamageAmount = static_cast<float>(damage)}.Send(Player(slot).m_hObject, boss.m_hObject, true);
        Run(0.3f);
        EXPECT_EQ(boss.GetTargetHandle(), target) << slot << " has hurt it by " << damage;
    }
}

/// So that who fights a boss can buy weapons against it.
TEST_F(ShipBosses, PayWhoHurtsThem) {
    BeginOnShip();
    RunScriptString("AI2BattleShip_BossCareSystem_Damage <- 100; AI2BattleShip_BossCareSystem_AddFuel <- 20");
    for (const auto& [kind, pay] : {std::pair("MotherCrawler", 20), {"SpeediloHost", 0}}) {
        const AI2ServerObject& monster = Spawn(kind, {-500, 90, 1500});
        const int fuel = Player(8).GetFuel();
        // Damage adds up over the hits: 99 pays nothing, one more makes 100 and pays 20, and at
        // 110 it is still one payment. The host of the speedilos pays nothing at all.
        for (const auto& [damage, paid] : {std::pair(99.0f, 0), {1.0f, pay}, {10.0f, pay}}) {
            Hurt(monster, damage);
            EXPECT_EQ(Player(8).GetFuel(), fuel + paid) << kind;
        }
        Rule().RemoveAllMonsters();
    }
}

/// In each life anew.
TEST_F(ShipBosses, AnswerTheLossOfHalfTheirHealth) {
    BeginOnShip();
    const std::tuple<const char*, float, MessageNumber, int> cases[] = {
        {"Behemoth", 90 + 10600, MSG_SC_AI2MODE_ACTIVE_AI_SKILL, kBossBreastFire},
        {"ReactorBehemoth", 90, MSG_SC_AI2MODE_ACTIVE_AI_SKILL, kBossNuclearBoom},
        {"MotherCrawler", 90, MSG_SC_AI2MODE_ACTIVE_AI_SKILL_AND_WARNING, 0}};
    for (const auto& [kind, height, notice, answer] : cases) {
        for (const int life : {1, 2}) {
            const AI2ServerObject& monster = Spawn(kind, {-500, height, 1000});
            Run(2.5f);  // the bosses are still coming
            EXPECT_TRUE(HeardSkills(notice).empty()) << kind << " in life " << life;
            // Hits until half is reached, whatever the armour leaves: at 150 of 20000 a hit that
            // takes 67. Doubling the health instead of halving the maximum keeps the comparison
            // exact for odd numbers.
            for (int hits = 0; hits < 1000 && 2 * monster.m_nHealth > monster.m_nMaxHealth; ++hits) Hurt(monster, 1000);
            ASSERT_LE(2 * monster.m_nHealth, monster.m_nMaxHealth) << kind << " in life " << life;
            Run(1);
            EXPECT_EQ(HeardSkills(notice), std::vector{answer}) << kind << " in life " << life;
            Rule().RemoveAllMonsters();
            Run(25);
            // The answer heard in the first life would otherwise fail the check for silence at the
            // start of the second.
            ForgetMessages();
        }
    }
}

TEST_F(ShipBosses, CallNoDronesWithoutPlacesForThem) {
    BeginOnShip();
    // Two places give six drones, three for each; with none the boss still goes through the action
    // but calls nobody.
    for (const auto& [points, drones] : {std::pair(0, 0u), {2, 6u}}) {
        RunScriptString("ReactorB_SummonPointCount <- " + std::to_string(points));
        auto& boss = dynamic_cast<BattleShipBoss&>(Spawn("ReactorBehemoth", {-500, 90, 1500}));
        for (int i = 0; i < 200 && boss.m_nAction != kBossSummon; ++i) Run(0.1f);
        ASSERT_EQ(boss.m_nAction, kBossSummon);
        // By 4.8 s the drones are there while the action is about to end; one second later it must
        // be over, with or without drones.
        Run(4.8f);
        EXPECT_EQ(Find("BattleShipHarpoonDrone").size(), drones);
        Run(1);
        EXPECT_NE(boss.m_nAction, kBossSummon);
        Rule().RemoveAllMonsters();
        Run(25);
    }
}

/// Hits of kDamageChildCall do it, whatever their grade leaves of them.
TEST_F(ShipBosses, LetSmallOnesOutWhenCalled) {
    constexpr MessageNumber kLanded = MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_PROJECTTILE_DESTROY;
    BeginOnShip();
    AI2ServerObject& mother = Spawn("MotherCrawler", {-500, 90, 1500});
    // The scale leaves a tenth of each hit, yet the call counts the full damage: 149 isn't enough
    // and one more, 150, lets two out. The ordinary hit of 100 in between adds nothing to it.
    mother.m_AIData.fDamageScale = 0.1f;
    Hurt(mother, 149, kDamageChildCall);
    Hurt(mother, 100);
    Run(15);
    EXPECT_EQ(CountLanded(kLanded), 0u);
    Hurt(mother, 1, kDamageChildCall);
    Run(15);
    EXPECT_EQ(CountLanded(kLanded), 2u);
}

/// Her way may lead over a jump of the navigation mesh.
TEST_F(ShipBosses, GoOnAfterAJump) {
    BeginOnShip();
    for (const char* const kind : {"MotherCrawler", "ReactorBehemoth"}) {
        AI2ServerObject& monster = Spawn(kind, {-500, 90, 1500});
        Run(6);
        const LTVector start = PlaceOf(monster);
        monster.GetController()->SetJump(start + LTVector{300, 0, 0}, 1, 0.8f, 0);  // as on a link of its path
        // The jump is begun by hand, so the flags of a monster in the air are set along with it;
        // the controller must then come to an end by itself within 10 s.
        monster.m_bWallJumping = monster.m_bStateFlag = true;
        for (int i = 0; i < 10 && monster.GetController()->IsBusy(); ++i) Run(1);
        EXPECT_FALSE(monster.GetController()->IsBusy()) << kind;
        EXPECT_GT(HorizontalDistance(PlaceOf(monster), start), 200) << kind;
        Rule().RemoveAllMonsters();
        Run(25);
    }
}

/// Here everybody is above the marker of the upper floor.
TEST_F(ShipBosses, WaitBelowTheStairsAndClawWhoeverIsInReach) {
    BeginOnShip(R"(
AI2MapWayPoint
    Index 10000
    Pos 0 0 0
)");
    // With a delay of 100 s nothing is thrown during this test, so the health lost below comes
    // from her claws.
    RunScriptString("MotherCrawler_UpFloorProjectileFirstDelayTimer <- 100");
    const AI2ServerObject& mother = Spawn("MotherCrawler", {-500, 90, 1200});
    Run(1);
    const LTVector place = PlaceOf(mother);
    Run(5);  // people are safe at first
    EXPECT_EQ(PlaceOf(mother), place);
    EXPECT_EQ(Player(8).m_nHealth, Player(8).m_nMaxHealth);
    // He comes within 250 of her. She has to strike from where she stands, as her place is
    // compared once more at the end.
    At(8).StandAt({place.x, 0, place.z - 250});
    Run(3);
    EXPECT_LT(Player(8).m_nHealth, Player(8).m_nMaxHealth);
    EXPECT_EQ(PlaceOf(mother), place);
}

/// Without an interval it's one in each frame.
TEST_F(ShipBosses, ThrowCrawlersAtWhoHasFledUpstairs) {
    BeginOnShip();
    for (const auto& [interval, thrown] : {std::pair(0, 100), {3, 3}}) {
        RunScriptString(
            "MotherCrawler_UpFloorProjectileFirstDelayTimer <- 2;"
            "MotherCrawler_UpFloorProjectileSpeed <- 5000;"
            "MotherCrawler_UpFloorProjectileTime <- " +
            std::to_string(interval));
        Spawn("MotherCrawler", {-500, 90, 0});
        At(9).StandAt({2500, 0, 1500});
        for (int i = 0; i < 130; ++i) {
            // He is put back at height 900 in each step, above the marker at 800, so that he can't
            // fall to the deck meanwhile. Slot 9 stays below and far away.
            At(8).StandAt({-500, 900, -500});
            Run(0.1f);
        }
        // The tolerance is a whole number: 100 / 10 allows 10 more or fewer, while 3 / 10 is 0 and
        // demands exactly three.
        EXPECT_NEAR(CountLanded(MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_UPFLOOR_PROJECTTILE_DESTROY), thrown,
                    thrown / 10);
        Rule().RemoveAllMonsters();
        // What is still in the air may land first and is then forgotten, so it isn't counted for
        // the next interval.
        Run(12);
        ForgetMessages();
    }
}

}  // namespace
