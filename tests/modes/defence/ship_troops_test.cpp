// The troops of the BattleShip map: each fights with all it has, dies, and comes back as new.
#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/parts.h"
#include "modes/defence/monsters/force_field_trooper.h"
#include "modes/defence/monsters/jet_pack_trooper.h"
#include "modes/defence/side_step.h"
#include "protocol/game_objects.h"
#include "shell/math.h"
#include "tests/support/monster_trial.h"

namespace {

// Sets the ship's troops against player 8 in a tiny level: two waypoints and two landing points. A
// parametrised suite puts one kind after another through LiveTwice, while OnStep disturbs the
// monster at fixed steps. The tests on Ship then check what single kinds do. They start with
// BeginOnShip, set script values before the spawn so that chance plays no part, let game time pass
// with Run, and compare the monster's state or the messages that the client heard. Those messages
// pile up until ForgetMessages, so a forgotten call changes later counts.
constexpr std::string_view kShip = R"(
AI2MapWayPoint
    Index 1
    Pos -1500 90 -1800
    NextIndex 2
AI2MapWayPoint
    Index 2
    Pos 1500 90 -1800
    NextIndex 2
SLNode
    Pos -500 0 600
    Type TwisterWayPoint
    Index 1
SLNode
    Pos 2500 0 2500
    Type TwisterWayPoint
    Index 2
)";

// Disturbs a life at three fixed steps, so that a jump, a violent end and broken parts happen
// within the same trial as the normal fight.
struct ShipTroops : MonsterTrial {
    void OnStep(AI2ServerObject& monster, int step) override {
        // The kinds without attacks in the table are the drone and the suicide crawlers, whose one
        // way to hurt is to burst.
        const bool bursts = GetParam().attacks.empty();
        if (step == 30) {  // as on a link of its path
            monster.GetController()->SetJump(PlaceOf(monster) + LTVector{200, 0, 0}, 10, 0.8f, 0);
            monster.m_bStateFlag = true;
        }
        // The jump of step 30 must be over by now, for a monster still in the air would be busy.
        // It is then put close to the player and shot for 1000, so that its burst happens near
        // somebody.
        if (step == 60 && bursts) {
            EXPECT_FALSE(monster.GetController()->IsBusy()) << "it has landed";
            g_pServer->SetPosition(monster.m_hObject, {-500, 90, 300});
            At(8).ShootObject(monster.m_hObject, 1000);
        }
        // Breaks the parts late in the trial. Were they to stay broken in the next life, the
        // monster would not come back as new.
        if (step == 100) CParts::SetPartsState(monster.m_hObject, kPartDestroyed);
    }
};

TEST_P(ShipTroops, FightAndComeBackAsNew) { LiveTwice(kShip); }

/// The attack 22 is their landing: kAnimJumpLand.
INSTANTIATE_TEST_SUITE_P(
    All, ShipTroops,
    testing::Values(MonsterKind{.name = "ForceFieldTrooper", .row = 207, .attacks = {8, 22}, .skills = 2},
                    MonsterKind{.name = "JetPackTrooper", .row = 206, .attacks = {8, 22}, .skills = 3},
                    MonsterKind{.name = "NormalJetPackTrooper", .row = 218, .attacks = {8, 22}},
                    MonsterKind{.name = "JetPackDemolisher", .row = 204, .attacks = {8, 16, 22}},
                    MonsterKind{.name = "MortarBot",
                                .row = 210,
                                .attacks = {22, 44, 45, 46},
                                .script = "MortarBot_Weapon_Interval <- 2.0; MortarBot_Weapon_Delay <- 1.2"},
                    MonsterKind{.name = "BattleShipHarpoonDrone", .row = 203},
                    MonsterKind{.name = "SuicideBoomCrawler", .row = 201},
                    MonsterKind{.name = "CocoonSuicideBoomCrawler", .row = 220},
                    MonsterKind{.name = "BossChildSuicideBoomCrawler", .row = 208},
                    MonsterKind{.name = "CocoonSpeedilo", .row = 212, .attacks = {8}},
                    MonsterKind{.name = "CocoonEnergySpeater", .row = 213, .attacks = {44, 46}},
                    MonsterKind{.name = "CocoonBigCrawler", .row = 214, .attacks = {8, 16}}),
    MonsterTrial::GetName);

// ---- What only some of them do

struct Kind {
    // Also the prefix of the script settings that TroopsStepAsideUnderFire puts together, so it
    // must match the scripts letter for letter.
    const char* name;
    int row;  ///< of host table 22
};
constexpr Kind kForceFieldTrooper{"ForceFieldTrooper", 207}, kJetPackTrooper{"JetPackTrooper", 206},
    kHarpoonDrone{"BattleShipHarpoonDrone", 203}, kDemolisher{"JetPackDemolisher", 204}, kMortar{"MortarBot", 210},
    kCocoon{"Cocoon", 211}, kBossChild{"BossChildCocoon", 209};

// The two tests of the side step pass it to BeginOnShip; the others run on map 0.
constexpr int kBattleShip = 44;  // a map

class Ship : public DefenceMatch {
protected:
    // Leaves player 8 open to damage and his list of messages empty. Tests that expect an exact
    // count or a complete list of skills rely on both.
    void BeginOnShip(int map = 0) {
        BeginDefence(kShip, map);
        RunUntil([&] { return !Player(8).m_bSuperMode; });  // nothing hurts who has just come
        ForgetMessages();
    }
    // Gives 500 health, which the tests reckon with: a hit of 30 leaves 470, and one of 500 kills.
    // The reference can still be read after the monster's death, but a later spawn may use the
    // same object again.
    AI2ServerObject& Spawn(const Kind& kind, const LTVector& place) {
        return AddMonster(place, 500, kind.name, kind.row);
    }
    /// The living one that came last; null for none.
    static AI2ServerObject* FindLast(std::string_view kind) {
        const std::vector<AI2ServerObject*> found = Find(kind);
        return found.empty() ? nullptr : found.back();
    }
};

// Rate 100 makes the dash certain and rate -1 rules the force field out, so the list of skills
// must hold the dash alone.
TEST_F(Ship, TroopersDashFromAfar) {
    BeginOnShip();
    ASSERT_TRUE(
        RunScriptString("ForceFieldTrooper_DashSkillRate <- 100.0;"
                        "ForceFieldTrooper_ForceFieldSkillRate <- -1.0;"));
    AI2ServerObject& trooper = Spawn(kForceFieldTrooper, {-500, 90, 1400});
    Run(1.5f);
    EXPECT_EQ(HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), std::vector<int>{kTrooperDash});
    EXPECT_GT(trooper.GetMoveSpeed(), 600);
    ForgetMessages();
    Run(2);
    EXPECT_EQ(HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL), std::vector<int>{kTrooperDash}) << "he is there";
    // He started 1400 from this point, so he has come more than 1050 nearer in 3.5 s. His speed is
    // back at 400 by then.
    EXPECT_LT(VectorDistance(PlaceOf(trooper), {-500, 90, 0}), 350);
    EXPECT_EQ(trooper.GetMoveSpeed(), 400);
}

/// Until lightning hits it. A ratio of 0 protects from nothing.
TEST_F(Ship, AForceFieldTakesAShareOfTheDamage) {
    BeginOnShip();
    // The ratio works as a divisor: at 3 a hit of 30 takes 30 / 3 = 10. At 0 nothing is divided
    // and the whole 30 is taken.
    for (const auto& [ratio, taken] : {std::pair(3, 10), {0, 30}}) {
        ASSERT_TRUE(
            RunScriptString("ForceFieldTrooper_ForceFieldSkillRate <- 100.0;"
                            "ForceFieldTrooper_ForceFieldSkillDefenceRatio <- " +
                            std::to_string(ratio)));
        AI2ServerObject& trooper = Spawn(kForceFieldTrooper, {-500, 90, 1400});
        Run(1);
        EXPECT_EQ(HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_SKILL), std::vector<int>{kTrooperForceField})
            << "it stands still";
        // The skill has been announced, but the field isn't up yet after 1 s, so this hit takes
        // its full 30: 500 - 30 = 470.
        At(8).ShootObject(trooper.m_hObject, 30);
        EXPECT_EQ(trooper.m_nHealth, 470);
        // Makes it 2.5 s since the spawn, past the 2 s that a field needs.
        Run(1.5f);
        At(8).ShootObject(trooper.m_hObject, 30);
        EXPECT_EQ(trooper.m_nHealth, 470 - taken);
        ForgetMessages();
        DamageStruct{.m_eDamageType = kDamageLightning}.Send({}, trooper.m_hObject, true);
        EXPECT_EQ(HeardSkills(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL), std::vector<int>{kTrooperForceField});
        // Read after the lightning, so that whatever the lightning itself took doesn't enter the
        // sum. The next hit must take its full 30 again.
        const int health = trooper.m_nHealth;
        At(8).ShootObject(trooper.m_hObject, 30);
        EXPECT_EQ(trooper.m_nHealth, health - 30);
        // The next pass spawns its own trooper and expects one skill in the list, so neither this
        // one nor his messages may be left over.
        trooper.KillSelf();
        ForgetMessages();
    }
}

/// What a grade leaves of a hit doesn't matter for that, but what a force field does. A mortar counts hits twice.
TEST_F(Ship, TroopsStepAsideUnderFire) {
    BeginOnShip(kBattleShip);
    // The sum to reach is 60. Two hits of 30 do it without a field, and six do with one, as each
    // then counts for 10. The mortar counts 30 twice and needs a single hit.
    for (const auto& [kind, fieldRate, hits] :
         {std::tuple(kForceFieldTrooper, -1, 2), {kForceFieldTrooper, 100, 6}, {kMortar, -1, 1}}) {
        const std::string step = std::string(kind.name) + "_SideStep_";
        // A minimum length of 0 lets no distance hold the monster back, and a probability of 100
        // leaves the sum of damage as the one condition.
        ASSERT_TRUE(RunScriptString(step + "ActiveSumDamage <- 60;" + step + "ActiveMinimumLength <- 0;" + step +
                                    "ActiveProbability <- 100; ForceFieldTrooper_ForceFieldSkillRate <- " +
                                    std::to_string(fieldRate)));
        AI2ServerObject& monster = Spawn(kind, {-500, 90, 1400});
        // No hit takes health now, so the sum has to come from the damage before this scale. The
        // monster also lives through as many hits as it takes.
        monster.m_AIData.fDamageScale = 0;
        Run(2.5f);  // a field needs 2 s
        int count = 0;
        // Asks before it hits, so count ends as the number of hits that were needed. If the
        // monster doesn't step aside at all, it stops at 10 and the comparison fails.
        for (; count < 10 && !monster.GetAI2Controller()->GetSideStep()->IsActive(); ++count)
            DamageStruct{.m_fDamageAmount = 30}.Send(Player(8).m_hObject, monster.m_hObject, true);
        EXPECT_EQ(count, hits) << kind.name;
        monster.Kill(kKilledByLevel, &monster, kDamageExplosion, 0);
        EXPECT_FALSE(monster.m_bAlive) << "no field helps where it can't stand";
    }
}

/// Also when it has been hurt enough before, by somebody who was too near then.
TEST_F(Ship, NobodyStepsAsideForAHitOfNothing) {
    BeginOnShip(kBattleShip);
    ASSERT_TRUE(
        RunScriptString("MortarBot_SideStep_ActiveSumDamage <- 60; MortarBot_SideStep_ActiveMinimumLength <- 1600;"
                        "MortarBot_SideStep_ActiveProbability <- 100"));
    AI2ServerObject& mortar = Spawn(kMortar, {-500, 90, 1400});
    // The mortar stands at z 1400. From z 0 the shooter is 1400 away, under the 1600 required, so
    // 60 damage is summed up without a step. From z -1000 he is 2400 away: a hit of 0 still does
    // nothing, though the sum is full, and a hit of 1 sets it off.
    for (const auto& [place, amount, steps] : {std::tuple(0.0f, 60.0f, false), {-1000, 0, false}, {-1000, 1, true}}) {
        At(8).StandAt({-500, 0, place});
        DamageStruct{.m_fDamageAmount = amount}.Send(Player(8).m_hObject, mortar.m_hObject, true);
        EXPECT_EQ(mortar.GetAI2Controller()->GetSideStep()->IsActive(), steps);
    }
}

/// Who leaps one after the other lands on different sides of the goal; each match begins with the first side.
TEST_F(Ship, JetPackTroopersDontLandOnEachOther) {
    BeginOnShip();
    std::vector<std::pair<int, int>> sides;
    for (int i = 0; i < 5; ++i) {
        Spawn(kJetPackTrooper, {-500, 90, 1500});
        ForgetMessages();
        Run(2.3f);
        for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AI2MODE_ACTIVE_AI_SKILL)) {
            // A reader goes forward with each read, so the two values before the skill's number
            // must be read even though they aren't used.
            notice.ReadBits(32);
            notice.ReadBits(32);
            if (notice.ReadBits(32) != kTrooperStormLanding) continue;
            // The goal is the TwisterWayPoint with index 1 in kShip. What counts is how far beside
            // it the trooper comes down, and on which side.
            const LTVector way = notice.ReadDirection() - LTVector{-500, 0, 600};
            EXPECT_TRUE(std::abs(way.x) >= 100 && std::abs(way.x) <= 300) << way.x;
            sides.emplace_back(way.x > 0 ? 1 : -1, way.z > 0 ? 1 : -1);
        }
    }
    // Neighbours in this list differ, which is what keeps two troopers in a row apart. A side may
    // come again later: the second and the fourth are the same.
    EXPECT_EQ(sides, (std::vector<std::pair<int, int>>{{-1, -1}, {1, -1}, {1, 1}, {1, -1}, {-1, -1}}));
    EXPECT_EQ(Rule().m_nTrooperLeaps, 5);
    // A new order for the room sets the counter back, so the next match starts the list from its
    // beginning.
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_EQ(Rule().m_nTrooperLeaps, 0);
}

TEST_F(Ship, HarpoonDronesDontBurstAtTheCore) {
    BeginOnShip();
    // Both drones end at the same place near the player. The one that dies at the finish leaves
    // his health as it was, the other one takes some of it.
    for (const bool atFinish : {true, false}) {
        AI2ServerObject& drone = Spawn(kHarpoonDrone, {-500, 90, 200});
        const int health = Player(8).m_nHealth;
        atFinish ? drone.DieAtFinish() : drone.KillSelf();
        EXPECT_FALSE(drone.m_bAlive);
        EXPECT_EQ(Player(8).m_nHealth == health, atFinish);
    }
}

TEST_F(Ship, DemolishersLoseTheirJetPackOnce) {
    constexpr int kShield = 19;
    BeginOnShip();
    AI2ServerObject& demolisher = Spawn(kDemolisher, {-500, 90, 1400});
    EXPECT_EQ(CParts::GetPartState(demolisher.m_hObject, kShield), kPartShown);
    // The index belongs to no part of this monster but names another one, so the call must not
    // send a notice.
    demolisher.OnPartDestroyed(demolisher.GetAIIndex() + 1, kShield);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2_PARTS_DESTROY), 0u) << "another one's";
    CParts::SetPartsState(demolisher.m_hObject, kPartDestroyed);
    demolisher.OnPartDestroyed(demolisher.GetAIIndex(), kShield);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2_PARTS_DESTROY), 1u);
}

/// It shoots at where he stood when it aimed.
TEST_F(Ship, WhoRunsEscapesAMortar) {
    BeginOnShip();
    Spawn(kMortar, {-500, 90, 1400});
    // The animation kAnimSkill2 is the sign that it has aimed and the target place is fixed.
    const auto hasAimed = [&] {
        return std::ranges::any_of(At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION),
                                   [](const auto& notice) { return notice.m_nAnimation == kAnimSkill2; });
    };
    // Looks every 0.1 s for up to 10 s, so that the player moves soon after the aiming and well
    // before the shell comes down.
    for (int i = 0; i < 100 && !hasAimed(); ++i) Run(0.1f);
    ASSERT_TRUE(hasAimed());
    At(8).StandAt({-1500, 0, 0});
    ForgetMessages();
    Run(2.8f);
    EXPECT_EQ(Player(8).m_nHealth, Player(8).m_nMaxHealth);
    // Nothing else may have been created since ForgetMessages, or the first message would not
    // surely be the shell. Its fields are then read in the order in which they were written.
    ASSERT_EQ(engine.sent.creationMessages.size(), 1u);
    MessageReader shell = engine.sent.creationMessages[0].Reader();
    EXPECT_EQ(shell.ReadBits(16), static_cast<std::uint32_t>(MSG_SC_GAMEOBJECT_CREATE));
    EXPECT_EQ(shell.ReadBits(16), kObjectMortarBotProjectile);
    shell.ReadObject();
    EXPECT_EQ(shell.ReadBits(32), 0u);
    EXPECT_NEAR(shell.ReadFloat(), 1.2f, 0.2f) << "seconds of its flight";
    // The 2.8 s cover the shot and about 1.2 s of flight, so the shell has come down and is gone,
    // and the player is unhurt.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_GAMEOBJECT_DESTROY), 1u);
}

// ---- Cocoons

TEST_F(Ship, CocoonsHatchWhenTheirTimeComesOrSomebodyIsNear) {
    BeginOnShip();
    // Hatching takes 3 s, and the other chances are 0, so that a CocoonBigCrawler must come out.
    ASSERT_TRUE(
        RunScriptString("Cocoon_CreateDelayTime <- 3; Cocoon_Speedilo <- 0; Cocoon_EnergySpeater <- 0;"
                        "Cocoon_BigCrawler <- 100; Cocoon_BoomCrawler <- 0;"));
    Rule().m_Kinds["CocoonBigCrawler"] = 214;
    // What hatches from a common cocoon counts for the rule's monsters, and what the boss's cocoon
    // brings doesn't.
    for (const auto& [kind, isCounted] : {std::pair(kCocoon, true), {kBossChild, false}}) {
        const AI2ServerObject& cocoon = Spawn(kind, {-500, 90, 1400});
        // At 2 s the cocoon is whole, at 3.5 s it has hatched: the 3 s of the script lie between.
        Run(2);
        EXPECT_TRUE(cocoon.m_bAlive);
        EXPECT_EQ(FindLast("CocoonBigCrawler"), nullptr);
        Run(1.5f);
        EXPECT_EQ(cocoon.GetAIIndex(), -1) << "nothing is left of it";
        AI2ServerObject* const crawler = FindLast("CocoonBigCrawler");
        ASSERT_NE(crawler, nullptr);
        EXPECT_EQ(crawler->CountsForRule(), isCounted);
        // The next pass expects to find no crawler before its own cocoon hatches, and FindLast
        // sees the living.
        crawler->KillSelf();
    }
    // At z 100 the player is near enough to set it off, so 0.3 s suffice instead of 3 s.
    const AI2ServerObject& disturbed = Spawn(kCocoon, {-500, 90, 100});
    Run(0.3f);
    EXPECT_FALSE(disturbed.m_bAlive) << "beside a player";
    EXPECT_NE(FindLast("CocoonBigCrawler"), nullptr);
}

TEST_F(Ship, WhoKillsACocoonHasACrawlerAfterHim) {
    BeginOnShip();
    ASSERT_TRUE(RunScriptString("Cocoon_KillAndRespawnAIPercent <- 100;"));
    Rule().m_Kinds["CocoonCrawler"] = 219;
    const AI2ServerObject& cocoon = Spawn(kCocoon, {-500, 90, 1400});
    // Takes exactly the 500 health it was spawned with. No time passes before the crawler is
    // looked for, so it must come with the death itself.
    At(8).ShootObject(cocoon.m_hObject, 500);
    EXPECT_FALSE(cocoon.m_bAlive);
    const AI2ServerObject* const crawler = FindLast("CocoonCrawler");
    ASSERT_NE(crawler, nullptr);
    EXPECT_EQ(crawler->m_hAggressor, Player(8).m_hObject);
}

}  // namespace
