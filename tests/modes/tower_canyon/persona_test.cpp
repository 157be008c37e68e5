// The boss of the tower with six skills, and the monster that comes flying.
#include "modes/tower_canyon/monsters/persona.h"

#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/allocations.h"
#include "tests/support/tower_match.h"
#include "world/damage_site.h"

namespace {

// kWingedTearer goes on counting and is 236.
enum Row { kPersona = 235, kWingedTearer };
// The order is fixed by the protocol of the skill notices: kFireBottle is 3, the third value that
// TellWhoJoinsLateWhatBurns reads.
enum Skill { kGroggy, kDragonStrike, kAdrenalin, kFireBottle, kSpitFire, kGrenade };
constexpr int kHardFloor = 99;

/// Three places that can burn: the players stand on the outer ones.
constexpr const char* kFloor = R"(
SLNode
    Pos -500 10 0
SLNode
    Pos 0 10 800
    Index 1
SLNode
    Pos 500 10 0
    Index 2
DamageSite
    Name DamageSite_persona_00
    Pos -500 100 0
    Dimension 200 200 200
    UpdateInterval 0.5
DamageSite
    Name DamageSite_persona_01
    Pos 0 100 800
    Dimension 200 200 200
    UpdateInterval 0.5
DamageSite
    Name DamageSite_persona_02
    Pos 500 100 0
    Dimension 200 200 200
    UpdateInterval 0.5
)";

// Allow() narrows the persona down to a few skills and must come before AddPersona(). The tests
// then watch its skill objects directly, count the burning places and compare the health of
// players 8 and 9.
struct Personas : TowerMatch {
    void SetUp() override { SeedRandom(3); }
    /// Only these, one after the other, as soon as they can.
    static void Allow(std::initializer_list<const char*> skills) {
        // A difficulty of 9 shuts a skill out. Groggy isn't in the list, since the persona doesn't
        // choose it: it comes from being hurt.
        std::string script =
            "foreach (skill in [\"DragonStrike\", \"Adrenalin\", \"FireBottle\", \"SpitFire\", "
            "\"Grenade\"]) { Persona[skill + \"_Difficulty\"] <- 9; }";
        // Appended behind the foreach, so it overrides the 9 for the allowed ones. The copy into a
        // std::string is needed for the + with the literals.
        for (const std::string skill : skills)
            script += "Persona." + skill + "_Difficulty <- 0; Persona." + skill + "_Probability <- 1.0; Persona." +
                      skill + "_CoolTime <- 1.0;";
        // A failed ASSERT leaves only this function. The test is marked as failed but goes on with
        // the old values.
        ASSERT_TRUE(RunScriptString(script));
    }
    Persona& AddPersona() {
        auto& persona = dynamic_cast<Persona&>(AddMonster("Persona", kPersona, {0, 90, 1500}));
        persona.m_fMoveSpeed = 1;
        return persona;
    }
    // Adds up the places that are on, 0 to 3. All three sites must exist, because front() of an
    // empty list is undefined: call it only after BeginTower(kFloor).
    static int CountFires() {
        int count = 0;
        for (const char* const name : {"DamageSite_persona_00", "DamageSite_persona_01", "DamageSite_persona_02"})
            count += g_pRoundMgr->FindDamageSite(g_pServer->FindObjects(name).front())->IsOn();
        return count;
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
};

TEST_F(Personas, UseAllSkillsAndComeBackAsNew) {
    BeginTower(kFloor);
    GetRoomInfo()->nAILevel = kHardFloor;
    // Both skills are sure to be drawn, and then stay away for 30 and 25 seconds, which leaves
    // time for the others.
    ASSERT_TRUE(
        RunScriptString("Persona.DragonStrike_Probability <- 1.0; Persona.DragonStrike_CoolTime <- 30.0; "
                        "Persona.Adrenalin_CoolTime <- 25.0;"
                        "Persona.Adrenalin_Probability <- 1.0; Persona.Groggy_CoolTime <- 5.0;"));
    LiveTwice({"Persona",
               kPersona,
               {"M-combo1_Claws", "M-combo2_Claws"},
               {kGroggy, kDragonStrike, kAdrenalin, kFireBottle, kSpitFire, kGrenade}},
              [this](AI3ServerObject& monster, int) {
                  // Stunning needs damage during the breath, and without these shots kGroggy in
                  // the list above would depend on the fight.
                  if (dynamic_cast<Persona&>(monster).m_Skills.m_SpitFire.IsDrawingBreath())
                      At(8).ShootObject(monster.m_hObject, 150);
              });
    EXPECT_EQ(CountFires(), 0);
}

TEST_F(Personas, SetPlacesOnFireAsLongAsTheyLive) {
    BeginTower(kFloor);
    Allow({"FireBottle"});
    Persona& persona = AddPersona();
    RunUntil([] { return CountFires() == 1; });
    // Just over one UpdateInterval of 0.5, so the fire has hurt once: 200 - 6 = 194. The players
    // stand on different places, so one fire can reach only one of them.
    Run(0.6f);
    EXPECT_EQ(Health(8) + Health(9), 194) << "one of them stands in it";
    // Waits for a later bottle that has left the hand and not yet landed, so that the persona dies
    // with one in the air.
    RunUntil([&] { return persona.m_Skills.m_FireBottle.m_bThrown && persona.m_Skills.m_FireBottle.m_nPhase == 1; });
    At(8).ShootObject(persona.m_hObject, 60000);
    ASSERT_FALSE(persona.m_bAlive);
    EXPECT_EQ(CountFires(), 0);
    // Time for that bottle to come down. It must not light anything for a dead persona.
    Run(5);
    EXPECT_EQ(CountFires(), 0) << "a bottle was still in the air";
}

TEST_F(Personas, PutAFireOutThatHasNoTime) {
    BeginTower(kFloor);
    Allow({"FireBottle"});
    Persona& other = AddPersona();
    // Set between the two, so that only the second persona gets a field time of 0.
    ASSERT_TRUE(RunScriptString("Persona.FireBottle_FieldTime <- 0.0;"));
    Persona& persona = AddPersona();
    // Lit directly, without bottles. Each persona keeps the time of its own fields, so both burn
    // at first and the next updates put out just the second one's.
    other.m_Skills.m_FireBottle.IgniteField(1);
    persona.m_Skills.m_FireBottle.IgniteField(0);
    ASSERT_EQ(CountFires(), 2);
    Run(0.2f);
    EXPECT_EQ(CountFires(), 1) << "the other one's burns on";
}

TEST_F(Personas, TellWhoJoinsLateWhatBurns) {
    BeginTower(kFloor);
    Allow({"FireBottle"});
    Persona& persona = AddPersona();
    RunUntil([] { return CountFires() == 1; });
    Run(2);
    // Drops the notices of the throw, so the counts below hold nothing but what SyncToClient
    // sends, and that to player 8 alone.
    ForgetMessages();
    persona.SyncToClient(At(8).Client());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI3MODE_AI_SKILL_INFO), 0u);
    ASSERT_EQ(At(8).CountHeard(MSG_SC_AI3MODE_AI_SKILL_INFO), 1u);
    MessageReader step = Heard(At(8).Client(), MSG_SC_AI3MODE_AI_SKILL_INFO).front();
    // The head of the notice: the row, the monster's index and the number of the skill,
    // kFireBottle.
    for (const std::uint32_t value : {235u, static_cast<std::uint32_t>(persona.m_nAIIndex), 3u})
        EXPECT_EQ(step.ReadBits(32), value);
    // The number of the step is the place plus 2. The value is unsigned, so a step of 0 or 1 wraps
    // round to a huge number and fails the ASSERT, which also guards the index into m_Fields.
    const auto place = step.ReadBits(32) - 2;
    ASSERT_LT(place, 3u);
    EXPECT_GT(persona.m_Skills.m_FireBottle.m_Fields[place].burnTime, 0);
    // What is left of the burning time: two seconds after the fire began, 8 remain of 10.
    EXPECT_NEAR(step.ReadFloat(), 8, 0.2f);
}

TEST_F(Personas, AreStunnedByWhoHurtsThemWhileTheyDrawBreath) {
    BeginTower(kFloor);
    Allow({"SpitFire"});
    ASSERT_TRUE(RunScriptString("Persona.Groggy_CoolTime <- 0.5;"));
    Persona& persona = AddPersona();
    // Before the breath, so these 1500 must not count towards the stun.
    At(8).ShootObject(persona.m_hObject, 1500);
    const auto breathes = [&] { return persona.m_Skills.m_SpitFire.IsDrawingBreath(); };
    RunUntil(breathes);
    // 900 within the breath aren't enough, and 100 more make it 1000 and stun it at once. The
    // breath ends with that, so player 8 keeps his 100.
    At(8).ShootObject(persona.m_hObject, 900);
    EXPECT_FALSE(persona.m_bGroggy);
    At(8).ShootObject(persona.m_hObject, 100);
    EXPECT_TRUE(persona.m_bGroggy);
    EXPECT_FALSE(breathes());
    // Still stunned after 5.8 seconds and over it after 6.2, so the stun lasts about 6.
    Run(5.8f);
    EXPECT_TRUE(persona.m_bGroggy);
    EXPECT_EQ(Health(8), 100);
    Run(0.4f);
    EXPECT_FALSE(persona.m_bGroggy);
}

TEST_F(Personas, BreatheFireAtWhoStandsInFront) {
    BeginTower(kFloor);
    Allow({"SpitFire"});
    ASSERT_TRUE(RunScriptString("Persona.SpitFire_Range <- 30.0; Persona.SpitFire_RangeAngle <- 20.0;"));
    // Almost level with the persona at z 1500 and far to its side, so outside the angle when it
    // faces player 8.
    At(9).StandAt({1800, 0, 1400});
    Persona& persona = AddPersona();
    At(8).ShootObject(persona.m_hObject, 10);
    // Phase 2 comes after the last second of fire, so the whole loss is in: 100 - 20 - 3 * 10 =
    // 50.
    RunUntil([&] { return persona.m_Skills.m_SpitFire.m_nPhase == 2; });
    EXPECT_EQ(Health(8), 50) << "first 20, then 10 for each of three seconds";
    EXPECT_EQ(Health(9), 100);
}

TEST_F(Personas, TakeHardlyAnyMemoryForTheirSteps) {
    BeginTower(kFloor);
    Allow({"SpitFire"});
    Persona& persona = AddPersona();
    int taken = 0;
    for (int i = 0; i < 200; ++i) {
        Run(0.05f);
        // Counts one extra Update() after each step, not what the rest of the engine takes. Over
        // 200 of them 25 are allowed, one in eight.
        taken += CountAllocations(engine, [&] { persona.Update(); });
    }
    EXPECT_LE(taken, 25);
}

// --- Flying monsters

constexpr const char* kWay = R"(
AIFlyNode
    Index 3
    NextIndex 4
    Pos -1500 600 1500
AIFlyNode
    Index 4
    NextIndex 5
    Pos -1500 600 0
AIFlyNode
    Index 5
    NextIndex 6
    Pos 0 600 0
AIFlyNode
    Index 6
    NextIndex 7
    Pos 800 300 0
AIFlyNode
    Index 7
    Pos 1500 90 500
AIRespawnPoint
    Name AIRespawnPoint3
    Pos -1500 90 1500
)";

// Takes the seed and Health() from Personas, but levels with a way to fly in place of kFloor, so
// CountFires() is of no use here.
struct WingedTearers : Personas {
    AI3ServerObject& AddTearer() {
        AI3ServerObject* const monster = CreateMinion(kWingedTearer, "WingedTearer");
        // Point 3 lies below the fly node with Index 3, where the way begins. The short run lets
        // the monster set out, and counts in the times of the tests.
        GetAI3Manager()->PlaceAtRespawnPoint(*monster, 3);
        Run(0.1f);
        return *monster;
    }
};

TEST_F(WingedTearers, FightAndComeBackAsNew) {
    BeginTower();
    LiveTwice({"WingedTearer", kWingedTearer, {"M-combo1_Claws", "M-combo2_Claws"}});
}

TEST_F(WingedTearers, FlyAlongTheirWayAndGoOnByFoot) {
    BeginTower(kWay);
    AI3ServerObject& tearer = AddTearer();
    // With the 0.1 of AddTearer() it has flown for 2.5 seconds. Nodes 3 to 5 are 1500 + 1500
    // apart, which makes about 1200 a second.
    Run(2.4f);
    EXPECT_LT(VectorDistance(PlaceOf(tearer), {0, 600, 0}), 150);
    // The last two stretches are about 850 and 890, some 1.5 seconds, so by now it is on the
    // ground.
    Run(2.6f);
    EXPECT_LT(PlaceOf(tearer).y, 100);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_FAST_DROP), 3u);
    RunUntil([&] { return Health(8) + Health(9) < 200; });
}

TEST_F(WingedTearers, FallAwayFromTheirWayWhenTheyAreShotDown) {
    BeginTower(kWay);
    AI3ServerObject& tearer = AddTearer();
    // 1.2 seconds after the start it is close to node 4 and still at a height of 600, well before
    // the way goes down.
    Run(1.1f);
    const LTVector place = PlaceOf(tearer);
    EXPECT_GT(place.y, 500);
    At(8).ShootObject(tearer.m_hObject, 60000);
    ASSERT_FALSE(tearer.m_bAlive);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3_DEAD_DROP), 1u);
    Run(0.7f);
    // Measured from where it was hit: it is thrown 1000 to the side while it falls, and doesn't go
    // on along its way.
    EXPECT_NEAR(HorizontalDistance(PlaceOf(tearer), place), 1000, 1);
    EXPECT_NEAR(PlaceOf(tearer).y, 140, 1);
}

}  // namespace
