// The last boss of the canyon, with each of his attacks.
#include "modes/tower_canyon/monsters/uranus.h"

#include "ai/kinds.h"
#include "modes/tower_canyon/canyon/missions.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/monsters/uranus_controller.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "tests/support/allocations.h"
#include "tests/support/own_scripts.h"
#include "tests/support/tower_match.h"

#include <numbers>

namespace {

/// A stage that lasts, with the mission that he triggers.
constexpr const char* kScripts = R"(
    class AI3DezivIdovur {
        MaxRound = 4;
        function LoadAIScripts() { ScriptLoader().LoadScript("Script_Host/AI3_DezivIdovur/Uranus.nut"); }
        function SetRespawnData(rows) { AI3_AddRow(rows, 1, 0, 0.0, 0.0, 1, {FireSpeedilo = 1}); }
        function GetAiMissionData(missions) {
            local mission = AiMissionInfo();
            mission.m_iType = 6;
            mission.m_iEndIndex = 4;
            missions.push_back(mission);
        }
    }
    class AI3DezivIdovurDropBox { DropPositionListCount = 0; DropItemListCount = 0; DropEventCount = 0; }
    AI3_RoundClearPoint <- 0;
    function GetDezivIdovurRoundClearPoint(level) {})";

/// Both players are in the middle area, the second one in a shelter.
constexpr const char* kLevel = R"(
AI3EventVolume
    Index 6
    Type 1
    Pos 1300 100 0
    Dims 650 300 1000
AI3EventVolume
    Index 7
    Type 1
    Pos -1300 100 0
    Dims 650 300 1000
AI3EventVolume
    Index 8
    Type 1
    Pos 0 100 0
    Dims 640 300 1000
AI3EventVolume
    Index 9
    Type 1
    Pos 500 100 0
    Dims 100 200 100
SLNode
    Name Way1
    Pos 0 90 1700
    Index 1001
    NextNode Way2
SLNode
    Name Way2
    Pos 0 90 1500
    Index 1002
    NextNode Way3
SLNode
    Name Way3
    Pos 0 90 1300
    Index 1024
SLNode
    Pos -500 10 0
    Index 2028
    Type RappelWayPoint
SLNode
    Pos 0 10 -900
    Index 2040
    Type RappelWayPoint
SLNode
    Pos 1800 90 500
    Index 3500
    Type RollingLaserPoint
SLNode
    Pos -200 90 -900
    Index 3501
    Type RollingLaserPoint
SLNode
    Pos -1800 90 500
    Index 3502
    Type RollingLaserPoint
SLNode
    Pos 200 90 -900
    Index 3503
    Type RollingLaserPoint
)";

// Sets up a match around one boss. A test picks his attack with Allow, brings him in with
// AddUranus and runs until his controller is in the state it wants. It then reads the state
// notices that client 8 has heard and the health of players 8 and 9.
struct UranusMatch : TowerMatch {
    UranusMatch() : m_Scripts{{"Script_Host/AI3_DezivIdovur/AI3DezivIdovur.nut", kScripts}} {
        // The constructor's body runs before SetUp, so the folders are in place by the time
        // BeginTower starts the stage.
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
    }
    void SetUp() override {
        constexpr int kCanyon = 45;
        // Both generators get a fixed seed before the match begins. The tests expect exact healths
        // and state sequences, which draws that differ from run to run could upset.
        SeedRandom(3);
        SRand(3);
        BeginTower(kLevel, kCanyon);
    }
    /// He uses only that attack. Empty: none.
    static void Allow(const std::string& attack) {
        // Sets twelve script values, six attacks in two phases each. For "Breath", Breath_Percent0
        // and Breath_Percent1 become 10 and the other ten 0. A misspelt name matches nothing and
        // acts like the empty one.
        ASSERT_TRUE(RunScriptString(
            "foreach (attack in [\"HeadLaser\", \"Missile\", \"OverloadRay\", \"Earthquake\", \"TentacleLaser\", "
            "\"Breath\"]) { foreach (phase in [0, 1]) Uranus[attack + \"_Percent\" + phase] <- attack == \"" +
            attack + "\" ? 10 : 0; }"));
    }
    // He starts at z 1800, 100 beyond the first node of his way, which leads over 1700 and 1500 to
    // 1300. The cast to a reference throws if the object is of another class.
    Uranus& AddUranus() {
        return dynamic_cast<Uranus&>(
            AddMonster("Uranus", kUranusKind, {0, 90, 1800}, RotationFromEuler(0, std::numbers::pi_v<float>, 0)));
    }
    static UranusController& Mind(const Uranus& boss) { return dynamic_cast<UranusController&>(*boss.m_pController); }
    // The default argument is evaluated at the call, so the place handed on to RunUntil is the
    // line in the test and not this one.
    void RunUntilState(const Uranus& boss, int state, std::source_location where = std::source_location::current()) {
        RunUntil([&] { return Mind(boss).GetState() == state; }, 60, where);
    }
    std::vector<int> HeardStates() const {
        std::vector<int> states;
        for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AIMODE_FSM_STATE>(MSG_SC_AIMODE_FSM_STATE))
            states.push_back(notice.m_nState);
        return states;
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }

    const OwnScripts m_Scripts;
};

TEST_F(UranusMatch, HeComesWithARoarWalksInAndFights) {
    Allow("");
    ASSERT_TRUE(RunScriptString("Uranus.PainDamageMax <- 1500;"));
    Uranus& boss = AddUranus();
    ASSERT_TRUE(RunScriptString("Uranus.Breath_Damage <- 12;")) << "while he roars";
    RunUntilState(boss, UranusMind::kIdle);
    // The breath on the path cuts the walk in two, which is why kWalks stands here twice.
    EXPECT_EQ(HeardStates(), (std::vector<int>{UranusMind::kReacts, UranusMind::kWalks, UranusMind::kPathBreath,
                                               UranusMind::kWalks, UranusMind::kTurns, UranusMind::kIdle}));
    EXPECT_LT(HorizontalDistance(PlaceOf(boss), {0, 0, 1300}), 110);
    // The loss of 24 is twice the 12 set while he roared, so a damage value that changes after he
    // has appeared still counts.
    EXPECT_EQ(Health(8), 76) << "he has breathed into the middle on his way";

    ForgetMessages();
    At(8).ShootObject(boss.m_hObject, 400);
    Run(0.2f);
    EXPECT_TRUE(HeardStates().empty());
    // Damage adds up over several hits: 400 alone stays below the 1500 for pain, but with three
    // more it is 1600.
    for (int i = 0; i < 3; ++i) At(8).ShootObject(boss.m_hObject, 400);
    Run(0.2f);
    EXPECT_EQ(HeardStates(), (std::vector<int>{UranusMind::kReacts}));
    RunUntilState(boss, UranusMind::kIdle);
    // 501 is below 1500, so this isn't pain again. It brings the damage to 2101 in all, and he
    // answers with the head laser although Allow("") has given it no weight as a choice.
    At(8).ShootObject(boss.m_hObject, 501);
    Run(0.2f);
    EXPECT_EQ(HeardStates().back(), UranusMind::kHeadLaserAtOnce);
}

TEST_F(UranusMatch, HitsInHisWeakSpotClearAMission) {
    Uranus& boss = AddUranus();
    const auto countNews = [this] { return At(8).CountHeard(MSG_SC_UPDATE_AI_MISSION_STATE); };
    // The last argument tells where the shot lands. If these 5000 at spot 2 counted, the next shot
    // would already pass a fifth of his health and bring the news too early.
    At(8).ShootObject(boss.m_hObject, 5000, 2);
    At(8).ShootObject(boss.m_hObject, boss.m_nMaxHealth / 5 - 100, 1);
    EXPECT_EQ(countNews(), 0u);
    // This makes the damage at spot 1 exactly a fifth. With 10000 health it would be 1900 and then
    // 100.
    At(8).ShootObject(boss.m_hObject, 100, 1);
    EXPECT_EQ(countNews(), 1u);
}

TEST_F(UranusMatch, TheHitThatKillsHimCountsForTheMission) {
    Uranus& boss = AddUranus();
    At(8).ShootObject(boss.m_hObject, boss.m_nMaxHealth / 5 - 100, 1);
    // Leaves him 100 health while the mission still lacks 100 at spot 1. The next shot of 500
    // there covers both at once.
    At(8).ShootObject(boss.m_hObject, boss.m_nHealth - 100, 2);
    ForgetMessages();
    At(8).ShootObject(boss.m_hObject, 500, 1);
    ASSERT_FALSE(boss.m_bAlive);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_UPDATE_AI_MISSION_STATE), 1u);
}

TEST_F(UranusMatch, HeComesBackAsNew) {
    LiveTwice({"Uranus", kUranusKind, {}});
    ForgetMessages();
    Run(9);
    // His second life starts with the same two states as the first, and no more than these fit
    // into the 9 seconds.
    EXPECT_EQ(HeardStates(), (std::vector<int>{UranusMind::kReacts, UranusMind::kWalks}));
}

TEST_F(UranusMatch, WhoJoinsWhileHeBreathesHearsOfIt) {
    Allow("Breath");
    Uranus& boss = AddUranus();
    RunUntilState(boss, UranusMind::kChosenBreath);
    // Forgets the messages first, so each count belongs to a single sync. Client 9 must hear
    // nothing, as the sync is meant for the one client passed in.
    const auto tell = [&] {
        ForgetMessages();
        boss.SyncToClient(At(8).Client());
        EXPECT_EQ(At(9).CountHeard(MSG_SC_AI3MODE_AI_SKILL_INFO), 0u);
        return At(8).CountHeard(MSG_SC_AI3MODE_AI_SKILL_INFO);
    };
    EXPECT_EQ(tell(), 0u) << "he hasn't begun yet";
    Run(1.5f);
    EXPECT_EQ(tell(), 1u);
    Run(8);
    EXPECT_EQ(tell(), 0u);
}

struct UranusAttack {
    // Serves as the prefix of the script values in Allow and also as the test's name, so it has to
    // be made of letters and digits.
    const char* name;
    UranusMind::State state;
    int health8, health9;  ///< the least that they have had
};

struct UranusAttacks : UranusMatch, testing::WithParamInterface<UranusAttack> {};

TEST_P(UranusAttacks, HurtPlayers) {
    const UranusAttack& attack = GetParam();
    Allow(attack.name);
    // The two damage limits are raised so that the heavy shot below doesn't provoke him into a
    // reaction in place of the attack under test.
    ASSERT_TRUE(
        RunScriptString("Uranus.ActionBreath_StartNode <- \"6,7,8\"; Uranus.OverloadRay_CoolTime <- 5;"
                        "Uranus.AnglyDamageMax <- 60000; Uranus.PainDamageMax <- 60000;"));
    Uranus& boss = AddUranus();
    ASSERT_TRUE(
        RunScriptString("Uranus.Missile_MaxTarget <- 99; Uranus.Missile_Damage <- 24;"
                        "Uranus.Earthquake_Damage <- 22;"));
    // Takes three quarters of his health. Allow has set the weights for both phases, so the wanted
    // attack stays the one choice in either.
    At(8).ShootObject(boss.m_hObject, boss.m_nMaxHealth * 3 / 4);
    RunUntilState(boss, attack.state);
    // Nobody may have been hurt on his way in, or the losses measured below would not belong to
    // this attack alone.
    EXPECT_EQ(Health(8) + Health(9), 200);
    int least8 = 100, least9 = 100;
    // The condition also takes the samples, each time it is checked. Keeping the minimum preserves
    // a 0 even if the player has health again by the time the boss is idle.
    RunUntil([&] {
        least8 = std::min(least8, Health(8));
        least9 = std::min(least9, Health(9));
        return Mind(boss).GetState() == UranusMind::kIdle;
    });
    EXPECT_EQ(least8, attack.health8);
    EXPECT_EQ(least9, attack.health9);
    const bool isSlowed = dynamic_cast<CAI3DezivIdovur_PlayerController&>(At(9).Character()).IsGasPoisoned();
    EXPECT_EQ(isSlowed, attack.state == UranusMind::kEarthquake);
}

TEST_P(UranusAttacks, TakeHardlyAnyMemoryForTheirSteps) {
    const UranusAttack& attack = GetParam();
    Allow(attack.name);
    ASSERT_TRUE(RunScriptString("Uranus.OverloadRay_CoolTime <- 5; Uranus.AnglyDamageMax <- 60000;"));
    Uranus& boss = AddUranus();
    At(8).ShootObject(boss.m_hObject, boss.m_nMaxHealth * 3 / 4);
    RunUntilState(boss, attack.state);
    int taken = 0;
    // Covers 200 steps of 0.05, which is 10 seconds of the attack. What Run allocates is left out;
    // the count is for the extra Update called directly, and 25 in 200 calls allows one in eight.
    for (int i = 0; i < 200; ++i) {
        Run(0.05f);
        taken += CountAllocations(engine, [&] { boss.Update(); });
    }
    EXPECT_LE(taken, 25);
}

// Missile and Earthquake follow from the damage that HurtPlayers sets: 100 - 24 = 76 and 100 - 22
// = 78. The other healths rest on script values that the test leaves alone, so they change with
// those.
INSTANTIATE_TEST_SUITE_P(All, UranusAttacks,
                         testing::Values(UranusAttack{"HeadLaser", UranusMind::kHeadLaser, 70, 100},
                                         UranusAttack{"Missile", UranusMind::kMissiles, 76, 100},
                                         UranusAttack{"OverloadRay", UranusMind::kOverloadRay, 0, 100},
                                         UranusAttack{"Earthquake", UranusMind::kEarthquake, 78, 78},
                                         UranusAttack{"TentacleLaser", UranusMind::kTentacleLaser, 75, 75},
                                         UranusAttack{"Breath", UranusMind::kChosenBreath, 80, 80}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
