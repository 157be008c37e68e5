// The gunman of the canyon: his states, and what players do about his explosive and his gas.
#include "character/damage.h"
#include "modes/ai3/canyon/player.h"
#include "modes/ai3/canyon/rule.h"
#include "modes/ai3/defense_core.h"
#include "modes/ai3/monsters/common/leaps.h"
#include "modes/ai3/monsters/longbill_controller.h"
#include "modes/ai3/monsters/longbill_objects.h"
#include "protocol/longbill.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "tests/support/own_scripts.h"
#include "tests/support/packed_tables.h"
#include "tests/support/tower_match.h"

namespace {

using Mind = WesleyLongbillMind;
constexpr int kRow = 247, kCanyonMap = 45;

/// A canyon in which nothing happens by itself, and where an explosive ruins the fourth mission.
constexpr const char* kCanyon = R"(
    class AI3DezivIdovur {
        MaxRound = 4;
        function LoadAIScripts() { ScriptLoader().LoadScript("Script_Host/AI3_DezivIdovur/WesleyLongbill.nut"); }
        function SetRespawnData(rows) { AI3_AddRow(rows, 1, 0, 0.0, 0.0, 1, {FireSpeedilo = 1}); }
        function GetAiMissionData(missions) {
            local mission = AiMissionInfo();
            mission.m_iType = 4;
            mission.m_iEndIndex = 1;
            missions.push_back(mission);
        }
    }
    class AI3WallCore2 { Health = 4000.0; Radius = 200.0; })";

/// People stand at z = 0, or hide in a corner. At the first hiding place he turns his back to them, behind a wall; from
/// the second one he looks at them.
constexpr LTVector kCorner{-1800, 0, -1800};
// The first box stands between the hiding place 100 at z = 1460 and the people at z = 0. Node 101
// lies in the open and is turned by 180 degrees to face them. The second box screens kCorner from
// the side where he fights.
constexpr const char* kLevel = R"(
box -900 0 1100  -500 300 1160
box -2000 0 -1600  -1300 400 -1540
AI3WallCore2
    Name Core
    Pos 1200 90 700
SLNode
    Pos -1500 90 1500
    Index 4500
    Type LightWayPoint
SLNode
    Pos 1500 90 1500
    Index 4501
    Type LightWayPoint
SLNode
    Pos -700 90 1460
    Index 100
    Type LightWayPoint
SLNode
    Pos 700 90 1060
    Index 101
    Type LightWayPoint
    Rotation 0 180 0
SLNode
    Pos 0 90 1800
    Index 200
    Type LightWayPoint
SLNode
    Pos 0 90 1000
    Index 300
    Type LightWayPoint
SLNode
    Pos 0 90 700
    Index 301
    Type LightWayPoint
)";
// These counts have to fit the nodes of kLevel: the two hiding places are the nodes 100 and 101.
// Whoever adds or removes such a node must change its count as well.
constexpr const char* kPlaces =
    "WesleyLongbill.PointCountLeapJump <- 2; WesleyLongbill.PointCountHide <- 2;"
    "WesleyLongbill.PointCountAimShooting <- 1;";

// What he does when he is idle.
constexpr const char* kPlantsC4 = "WesleyLongbill.SettingC4_RunPriority <- 100.0;";
constexpr const char* kThrowsGas =
    "WesleyLongbill.SettingC4_RunPriority <- 0.0; WesleyLongbill.ThrowGasShell_RunPriority <- 100.0;";
constexpr const char* kHides =
    "WesleyLongbill.SettingC4_RunPriority <- 0.0; WesleyLongbill.ThrowGasShell_RunPriority <- 0.0;"
    "WesleyLongbill.AimShooting_RunPriority <- 0.0; WesleyLongbill.HidingThrowGasShell_RunPriority <- 0.0;"
    "WesleyLongbill.Leap_Cool <- 1000.0;";

// Starts the canyon with the small script above in place of a full mission, and adds the boss with
// whatever script values a test asks for.
struct Longbill : TowerMatch {
    Longbill() : m_Scripts{{"Script_Host/AI3_DezivIdovur/AI3DezivIdovur.nut", kCanyon}} {
        // m_Scripts is set up before this body runs, so its folder is there to be named, ahead of
        // the packed tables and the samples.
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
    }
    void SetUp() override { SeedRandom(3); }

    // The level has to begin before kPlaces is run, as the values are set on top of what the
    // canyon's scripts have loaded.
    void BeginCanyon(std::string_view level = kLevel) {
        BeginTower(level, kCanyonMap);
        ASSERT_TRUE(RunScriptString(kPlaces));
    }
    // The values are set before the boss is added, so he has them from his first moment. The
    // default "0" is a script that changes nothing. EXPECT_TRUE is used because ASSERT_TRUE can't
    // stand in a function that returns something.
    AI3ServerObject& AddBoss(const std::string& values = "0") {
        EXPECT_TRUE(RunScriptString(values));
        return AddMonster("WesleyLongbill", kRow, {0, 90, 1400});
    }
    // Throws if the monster has another controller, so a wrong row shows at once instead of giving
    // a null mind.
    static WesleyLongbillController& MindOf(const AI3ServerObject& boss) {
        return dynamic_cast<WesleyLongbillController&>(*boss.m_pController);
    }
    void RunUntil(const std::function<bool()>& isDone, float seconds = 60) {
        for (float time = 0; time < seconds && !isDone(); time += 0.1f) Run(0.1f);
        ASSERT_TRUE(isDone());
    }
    void RunUntilState(const AI3ServerObject& boss, Mind::State state) {
        RunUntil([&] { return MindOf(boss).GetState() == state; });
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
    bool IsInGas(int slot) const {
        return dynamic_cast<const CAI3DezivIdovur_PlayerController&>(At(slot).Character()).m_bInGas;
    }
    /// What his client has been told of the gas.
    std::vector<std::pair<bool, float>> HeardOfGas(int slot) const {
        std::vector<std::pair<bool, float>> states;
        for (const auto& notice : At(slot).Heard<GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON>(
                 MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON))
            states.emplace_back(notice.m_bPoisoned, notice.m_fSpeedRate);
        return states;
    }

    const OwnScripts m_Scripts;
};

/// All but the two that nothing leads to. Each is told to the clients, and each way to hurt people is used.
TEST_F(Longbill, DoesAllThatHeCan) {
    // Where the hit lands, as the last argument of ShootObject.
    constexpr int kHead = 2;
    BeginCanyon();
    AI3ServerObject& boss = AddBoss("WesleyLongbill.HidingToRun_RunPriority <- 100.0; WesleyLongbill.Leap_Cool <- 25.0;");
    std::set<int> heard, hurting;
    // At most 400 seconds in steps of 0.1, and fewer once enough different states have been heard.
    // States numbered from kDead on belong neither to this count nor to the expected set.
    for (int i = 0; i < 4000 && heard.size() < Mind::kDead; ++i) {
        // A round lasts 1000 steps. Up to 500 the players stand in the open, from 501 to 700 one
        // of them comes near if the boss is hiding, and from 701 both are out of sight. Step 1650,
        // for example, is number 650 of its round, so the player comes near.
        const bool isHidden = i % 1000 > 700, isNear = i % 1000 > 500 && MindOf(boss).GetState() == Mind::kHiding;
        const LTVector place = PlaceOf(boss);
        // Standing 150 units beside him gives him somebody to strike, while the other player stays
        // in the open as a target.
        At(8).StandAt(isHidden ? kCorner : isNear ? LTVector{place.x + 150, 0, place.z} : LTVector{-500, 0, 0});
        At(9).StandAt(isHidden ? kCorner : LTVector{500, 0, 0});
        // The hits come every 900 steps and the rounds every 1000, so they meet different parts of
        // a round: 0, 900, 800, 700 and 600.
        if (i % 900 == 0) At(9).ShootObject(boss.m_hObject, 300, kHead);
        // He gets his health back after each shot and before time runs on, so that he lives until
        // the loop is over.
        boss.m_nHealth = boss.m_nMaxHealth;
        Run(0.1f);
        // Other monsters may report states as well, so the index picks out his.
        for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AIMODE_FSM_STATE>(MSG_SC_AIMODE_FSM_STATE))
            if (notice.m_nAIIndex == boss.GetAIIndex()) heard.insert(notice.m_nState);
        for (const int slot : {8, 9}) {
            // Lost health is put down to the state he is in at the end of the step, up to 0.1
            // seconds after the hit.
            if (Health(slot) < 100) hurting.insert(MindOf(boss).GetState());
            // Full health for the next step, or the same loss would be counted again under a later
            // state.
            At(slot).Character().m_nHealth = 100;
        }
        // The next step must find its own notices alone.
        ForgetMessages();
    }
    std::set<int> all;
    for (int state = Mind::kIdle; state < Mind::kDead; ++state) all.insert(state);
    // Both sets have to be equal, so a state too many fails just like a missing one.
    EXPECT_EQ(heard, all);
    for (const Mind::State state :
         {Mind::kMeleeAttack, Mind::kHidingShooting, Mind::kHidingNormalShooting, Mind::kAimShooting})
        EXPECT_TRUE(hurting.contains(state)) << state;
    // Nothing heals him any more, so this hit is final, and kDead must be the last state told.
    At(8).ShootObject(boss.m_hObject, 60000);
    Run(0.2f);
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_AIMODE_FSM_STATE>(MSG_SC_AIMODE_FSM_STATE).back().m_nState, Mind::kDead);
}

TEST_F(Longbill, ComesBackAsNew) {
    BeginCanyon();
    // No priorities or cool times are changed here. The values in kPlaces, set by BeginCanyon, are
    // the one change to his scripts.
    LiveTwice({"WesleyLongbill", kRow, {}});
}

}  // namespace
