// The canyon's troopers, in a hall in which only they are.
#include "ai/kinds.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "protocol/game_objects.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "tests/support/allocations.h"
#include "tests/support/tower_match.h"

namespace {

// The second value follows from the first: kHumpty is 245.
enum Row { kHauntedTrooper = 244, kHumpty };
// The states 0 to 4 are common to the troopers that these tests watch. From 5 on the numbers mean
// something else for each kind, so the tests name those themselves.
enum State { kAppears, kLands, kDecides, kSeeks, kFights };

/// Monsters that a test places come from point -1, and leap to the node of that number.
constexpr const char* kNodes = R"(
SLNode
    Pos 0 90 900
    Index -1
    Type TwisterWayPoint
SLNode
    Pos -400 90 1000
    Index 1
    Type RappelWayPoint
SLNode
    Pos 400 90 1000
    Index 2
    Type RappelWayPoint
SLNode
    Pos 0 90 1400
    Index 3
    Type RappelWayPoint
)";

// One kind for the tests that all troopers go through. Its script text is run once the tower
// stands, and an empty one leaves the values as they are.
struct TrooperKind {
    TowerKind kind;
    int states;  ///< that clients hear of, from 0 on
    const char* tuning;
};

struct Troopers : TowerMatch {
    // The monsters choose by chance. A fixed seed makes them choose alike in every run, so the
    // waits and the exact damages below hold.
    void SetUp() override { SeedRandom(5); }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }

    // Adds to what the set already holds, so it can be called after each step. Notices about other
    // monsters are passed over by their index.
    void HearStates(const AI3ServerObject& monster, std::set<int>& states) const {
        using Notice = GAMEPROTO_SC_AIMODE_FSM_STATE;
        for (const Notice& notice : At(8).Heard<Notice>(MSG_SC_AIMODE_FSM_STATE))
            if (notice.m_nAIIndex == monster.GetAIIndex()) states.insert(notice.m_nState);
    }
    /// Places it, and waits until it is in that state.
    AI3ServerObject& AddInState(const char* name, int row, const LTVector& place, int state) {
        AI3ServerObject& monster = AddMonster(name, row, place);
        // Waits 30 seconds at most. A monster that never gets there fails the test, but is
        // returned all the same.
        for (int i = 0; i < 300 && GetState(monster) != state; ++i) Run(0.1f);
        EXPECT_EQ(GetState(monster), state);
        return monster;
    }
    static int GetState(const AI3ServerObject& monster) { return monster.GetAI3Controller()->GetState(); }
};

struct EachTrooper : Troopers, testing::WithParamInterface<TrooperKind> {};

TEST_P(EachTrooper, HasAllItsStatesAndComesBackAsNew) {
    const auto& [kind, count, tuning] = GetParam();
    BeginTower(kNodes);
    ASSERT_TRUE(RunScriptString(tuning));
    std::set<int> states;
    // The callback is called with a step number, and the long watch takes place at step 0 only.
    LiveTwice(kind, [&](AI3ServerObject& monster, int step) {
        if (step > 0) return;
        // The old range is kept and given back at i == 60, after six seconds. Until then the
        // trooper finds no target and has to go through the states of one who is alone.
        const float range = std::exchange(monster.m_fSearchRange, 0.0f);  // at first it sees nobody
        for (int i = 0; i < 1200 && static_cast<int>(states.size()) < count && monster.m_bAlive; ++i) {
            if (i == 60) monster.m_fSearchRange = range;
            // Every eight seconds a light shot, for states that a trooper takes up only when it is
            // hurt. 5 is little enough for it to live through the watch.
            if (i % 80 == 79) At(8).ShootObject(monster.m_hObject, 5);
            Run(0.1f);
            // Refilled after each step, so that the players don't die and there is somebody to
            // fight.
            for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
            HearStates(monster, states);
            // Only after the states have been taken from them. This way each step looks at new
            // messages only.
            ForgetMessages();
        }
    });
    // The loop above stops by the number of states. Here each number is looked for, so an
    // unexpected state can't stand in for one that is missing.
    for (int state = 0; state < count; ++state) EXPECT_TRUE(states.contains(state)) << state;
}

TEST_P(EachTrooper, TakesHardlyAnyMemoryForItsSteps) {
    constexpr int kSteps = 200;
    BeginTower(kNodes);
    AI3ServerObject& monster = AddMonster(GetParam().kind.name, GetParam().kind.row, {-500, 90, 1800});
    int taken = 0;
    for (int i = 0; i < kSteps; ++i) {
        Run(0.05f);
        for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
        // The monster's own update is called once more, outside Run, so that what the rest of the
        // match allocates isn't counted. 25 for 200 updates means that most of them must do
        // without.
        taken += CountAllocations(engine, [&] { monster.Update(); });
    }
    EXPECT_LE(taken, 25) << "only for ways, searches and blows";
}

// The SkullTrooper raises its shield and uses its gun by chance. Both are set to 1.0 here, so that
// it doesn't take too long until all seven states have been seen.
INSTANTIATE_TEST_SUITE_P(
    All, EachTrooper,
    testing::Values(TrooperKind{{"HauntedTrooper", kHauntedTrooper, {"M-combo1_Claws", "M-combo2_Claws"}}, 7, ""},
                    TrooperKind{{"Humpty", kHumpty, {"M-bigshot_Claws", "M-skill_01_1"}}, 9, ""},
                    TrooperKind{{"SkullTrooper", kSkullTrooperKind, {"M-combo1_Claws", "M-bigshot_Claws"}},
                                7,
                                "SkullTrooper.Shield_Probability <- 1.0; SkullTrooper.Melee_GunProbability <- 1.0;"}),
    [](const auto& info) { return info.param.kind.name; });

/// What kills all monsters kills them in the air, too.
TEST_F(Troopers, AreSafeUntilTheyHaveLandedOnSomebody) {
    BeginTower(kNodes);
    AI3ServerObject& monster = AddMonster("HauntedTrooper", kHauntedTrooper, {0, 90, 1800});
    Run(1);
    ASSERT_EQ(GetState(monster), kAppears);
    // A shot of 50 must not leave a mark as long as it hasn't landed.
    At(8).ShootObject(monster.m_hObject, 50);
    EXPECT_EQ(monster.m_nHealth, monster.m_nMaxHealth);
    // The place of node -1, where the trooper comes down. The landing takes 30 from who stands
    // there, and slot 9 is left alone.
    At(8).StandAt({0, 0, 900});
    for (int i = 0; i < 100 && GetState(monster) == kAppears; ++i) Run(0.1f);
    EXPECT_EQ(GetState(monster), kLands);
    EXPECT_EQ(Health(8), 70);
    EXPECT_EQ(Health(9), 100);
    At(8).ShootObject(monster.m_hObject, 50);
    EXPECT_LT(monster.m_nHealth, monster.m_nMaxHealth);

    AI3ServerObject& other = AddMonster("SkullTrooper", kSkullTrooperKind, {0, 90, 1800});
    Run(1);
    // Unlike the shots, this isn't stopped by the fact that the other one is still in the air.
    GetAI3Manager()->KillAllAIObjects(nullptr, false);
    EXPECT_FALSE(other.m_bAlive);
}

/// The place that its shots hit wanders from the trooper to its target. Who stands on the way is hit, too.
TEST_F(Troopers, HauntedTrooperSweepsItsFireOverPeople) {
    BeginTower();
    // No pause before it fires, 600 units a second for the place that is hit, and 10 seconds until
    // the same player can be hurt again.
    ASSERT_TRUE(
        RunScriptString("HauntedTrooper.Gun_CoolTime <- 0.0; HauntedTrooper.Gun_FireTargetSpeed <- 600.0;"
                        "HauntedTrooper.Gun_HitInterval <- 10.0;"));
    constexpr int kFires = 6;
    AI3ServerObject& monster = AddMonster("HauntedTrooper", kHauntedTrooper, {-500, 90, 1900});
    // Almost straight in front of the trooper and 1000 units away, so the fire comes over him
    // before it gets to slot 8.
    At(9).StandAt({-480, 0, 900});
    monster.GetAI3Controller()->SetTarget(At(8).Object(), 0);
    // Otherwise it could turn to slot 9, and there would be nobody on the way.
    monster.GetAI3Controller()->m_bReSearchWithTarget = false;
    for (int i = 0; i < 100 && GetState(monster) != kFires; ++i) Run(0.1f);
    ASSERT_EQ(GetState(monster), kFires);
    EXPECT_EQ(Health(8) + Health(9), 200);
    // In two seconds the fire wanders up to 1200 units: past slot 9, who loses 8, but not yet as
    // far as slot 8.
    Run(2);
    EXPECT_EQ(Health(9), 92);
    EXPECT_EQ(Health(8), 100);
    // Now it has come to slot 8. Slot 9 isn't hurt again, because his 10 seconds haven't run out.
    Run(1.6f);
    EXPECT_EQ(Health(9), 92) << "again after the pause only";
    EXPECT_EQ(Health(8), 92);
    auto notices = Heard(At(8).Client(), MSG_SC_AI3MODE_AI_SKILL_INFO);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].ReadBits(32), unsigned{kHauntedTrooper});
    EXPECT_EQ(notices[0].ReadBits(32), static_cast<unsigned>(monster.GetAIIndex()));
    EXPECT_EQ(notices[0].ReadBits(32), 6u);
    // Clients are told the speed that the script has set, so they can draw the same sweep.
    EXPECT_EQ(notices[0].ReadFloat(), 600);
}

TEST_F(Troopers, SkullTrooperRaisesItsShieldAgainstWhoHurtsIt) {
    constexpr int kShields = 6, kShieldNode = 8;
    BeginTower();
    ASSERT_TRUE(RunScriptString("SkullTrooper.Shield_Probability <- 1.0;"));
    AI3ServerObject& monster = AddInState("SkullTrooper", kSkullTrooperKind, {-500, 90, 1500}, kDecides);
    // A hit on the shield's node takes 30 of 100 and doesn't make it raise the shield. The next
    // shot, past the shield, takes all 100, which makes 130 together.
    At(9).ShootObject(monster.m_hObject, 100, kShieldNode);
    EXPECT_EQ(monster.m_nMaxHealth - monster.m_nHealth, 30);
    EXPECT_EQ(GetState(monster), kDecides);
    At(9).ShootObject(monster.m_hObject, 100);
    EXPECT_EQ(monster.m_nMaxHealth - monster.m_nHealth, 130);
    EXPECT_EQ(GetState(monster), kShields);
    // It turns to the one who shot, whoever its target was before.
    EXPECT_EQ(monster.m_hTarget, At(9).Object());
    EXPECT_EQ(monster.m_fMoveSpeedRate, 1.5f);
    // Longer than the shield stays up. The higher speed belongs to that state and has to end with
    // it.
    Run(3.2f);
    EXPECT_NE(GetState(monster), kShields);
    EXPECT_EQ(monster.m_fMoveSpeedRate, 1);
}

TEST_F(Troopers, HollowSkelBlowsItselfUpUnlessItIsShotInTime) {
    constexpr int kBurns = 5;
    BeginTower();
    AI3ServerObject& shot = AddInState("HollowSkel", kHollowSkelKind, {-500, 90, 600}, kBurns);
    // Killed while it burns. The 1.5 seconds that follow are longer than the second one below
    // needs to blow up, so slot 8 would have been hurt by then.
    At(8).ShootObject(shot.m_hObject, 1000);
    EXPECT_FALSE(shot.m_bAlive);
    Run(1.5f);
    EXPECT_EQ(Health(8), 100);

    AI3ServerObject& monster = AddInState("HollowSkel", kHollowSkelKind, {-500, 90, 600}, kBurns);
    // The dead monster's object is used again. That makes this a check as well that nothing of the
    // first burning is left over.
    EXPECT_EQ(&monster, &shot);
    // It blows up between 0.8 and 1.2 seconds after it began to burn. Slot 8 loses 25, slot 9 is
    // out of reach, and the monster dies of it and is gone from sight at once.
    Run(0.8f);
    EXPECT_EQ(Health(8), 100);
    EXPECT_TRUE(monster.m_bAlive);
    Run(0.4f);
    EXPECT_EQ(Health(8), 75);
    EXPECT_EQ(Health(9), 100);
    EXPECT_FALSE(monster.m_bAlive);
    EXPECT_EQ(g_pCommon->Flags(monster.m_hObject, FlagWord::Main) & kFlagVisible, 0u);
}

TEST_F(Troopers, HollowSkelComesOutOfTheGroundAndComesBackAsNew) {
    BeginTower();
    LiveTwice({"HollowSkel", kHollowSkelKind, {"M-Rezen"}});
}

/// Who has run away isn't hurt, but who has come there is.
TEST_F(Troopers, ThrowAtThePlaceWhereTheirTargetStood) {
    struct Thrower {
        const char* name;
        int row;
        unsigned objectKind;
        const char* tuning;
    };
    BeginTower();
    // Both throw in the same match, one after the other. The tuning leaves Humpty neither its dash
    // nor its call, so that the throw is what remains.
    for (const auto& [name, row, objectKind, tuning] :
         {Thrower{"SkullTrooper", kSkullTrooperKind, kObjectSkullTrooperProjectile,
                  "SkullTrooper.Gun_CoolTime <- 0.0;"},
          Thrower{"Humpty", kHumpty, kObjectHumptyWeapon,
                  "Humpty.Dash_Probability <- 0.0; Humpty.CallSkel_Probability <- 0.0;"}}) {
        ASSERT_TRUE(RunScriptString(tuning));
        At(8).StandAt({-500, 0, 0});
        At(9).StandAt({1900, 0, -1900});
        for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
        AI3ServerObject& monster = AddMonster(name, row, {-500, 90, 1400});
        ForgetMessages();
        // A reference, so the loop sees what is created after ForgetMessages. It stops with the
        // first object, while that is still in the air.
        const auto& created = engine.sent.creationMessages;
        for (int i = 0; i < 200 && created.empty(); ++i) Run(0.1f);
        ASSERT_EQ(created.size(), 1u) << name;
        MessageReader notice = created[0].Reader();
        EXPECT_EQ(notice.ReadBits(16), static_cast<std::uint32_t>(MSG_SC_GAMEOBJECT_CREATE));
        EXPECT_EQ(notice.ReadBits(16), objectKind);
        // The two change places in mid-flight: the target is far away, and slot 9 stands where it
        // was. A throw that followed its target would hurt the wrong one.
        At(8).StandAt({-1900, 0, -1900});
        At(9).StandAt({-500, 0, 0});
        // The monster stays where it is, so the 15 that slot 9 loses come from the throw and not
        // from a blow at close range.
        monster.m_bHoldPosition = true;
        Run(1.6f);
        EXPECT_EQ(Health(8), 100) << name;
        EXPECT_EQ(Health(9), 85) << name;
        // Dead before the next round, where its throws would be mixed up with those of the other
        // kind.
        At(8).ShootObject(monster.m_hObject, 60000);
    }
}

TEST_F(Troopers, HumptyRunsOverEachOnTheWayOnce) {
    constexpr int kDashes = 6;
    BeginTower();
    // A chance above 1 is met by any number from 0 to 1. No skeletons are called, so the dash is
    // the only thing that hurts.
    ASSERT_TRUE(
        RunScriptString("Humpty.Dash_Probability <- 1.1; Humpty.Dash_Interval <- 0.5; Humpty.CallSkel_Count <- 0.0;"));
    AI3ServerObject& monster = AddInState("Humpty", kHumpty, {-500, 90, 1700}, kDashes);
    LTVector body;
    g_pPhysics->GetDims(At(9).Object(), body);
    // His near side is 20 units outside the body's radius: the radius, then 20, then half his
    // width. The dash still has to reach him there.
    At(9).StandAt({-500 + monster.m_fBodyRadius + 20 + body.x / 2, 0, 800});  // it only brushes him
    for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
    monster.GetAI3Controller()->SetTarget(At(8).Object(), 0);
    for (int i = 0; i < 50 && GetState(monster) == kDashes; ++i) Run(0.1f);
    // He is within reach for several steps, but a single dash takes 25 from him only once.
    EXPECT_EQ(Health(9), 75);
    EXPECT_EQ(monster.m_fMoveSpeedRate, 1);

    for (int i = 0; i < 300 && GetState(monster) != kDashes; ++i) Run(0.1f);
    ASSERT_EQ(GetState(monster), kDashes);
    // The same spot seen from above, but 500 units higher. One step of the dash is enough to show
    // that height counts.
    At(9).StandAt(PlaceOf(monster) + LTVector{0, 500, 0});
    for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
    Run(0.1f);
    EXPECT_EQ(Health(9), 100) << "he stands on a rock above it";
}

/// One at each node around it, and so many at once. A SkullTrooper near it makes them more.
TEST_F(Troopers, HumptyCallsSkeletons) {
    constexpr int kCalls = 8;
    BeginTower(kNodes);
    // It calls whenever it can, one skeleton at a time and no more than three alive. The skeletons
    // do no damage, so the players live through the test.
    ASSERT_TRUE(
        RunScriptString("Humpty.Dash_Probability <- 0.0; Humpty.CallSkel_Probability <- 1.1;"
                        "Humpty.CallSkel_Interval <- 0.5; Humpty.CallSkel_Count <- 1.0; Humpty.Skel_Concurrency <- 3;"
                        "HollowSkel.Suicide_Damage <- 0.0;"));
    const auto count = [] {
        return std::ranges::count_if(GetAI3Manager()->m_mapAIObjects, [](const auto& entry) {
            return entry.second->GetAIKind() == kHollowSkelKind && entry.second->m_bAlive;
        });
    };
    AI3ServerObject& monster = AddInState("Humpty", kHumpty, {0, 90, 1800}, kCalls);
    EXPECT_EQ(count(), 1);
    // Near enough to count. The next call then brings two instead of one, so there are three,
    // which is also the most that the script allows.
    AddMonster("SkullTrooper", kSkullTrooperKind, {300, 90, 1500});
    // Lets the first call come to its end, so that the loop waits for a new one.
    Run(1.3f);
    for (int i = 0; i < 100 && GetState(monster) != kCalls; ++i) Run(0.1f);
    EXPECT_EQ(count(), 3);
    for (const auto& [index, object] : GetAI3Manager()->m_mapAIObjects)
        if (object->GetAIKind() == kHollowSkelKind) EXPECT_TRUE(dynamic_cast<AI3ServerObject&>(*object).m_bSummoned);

    // Thrown by the test itself, 1000 units at a speed of 1000, so it lands after one second. The
    // limit of three holds for the calls and not for what a projectile brings, hence a fourth.
    ThrowFrom(monster, "HumptySkelProjectile", {0, 90, 1800}, {.target = {1000, 90, 1800}, .speed = 1000});
    Run(1.5f);
    EXPECT_EQ(count(), 4);
}

}  // namespace
