// The gunman of the canyon: his states, and what players do about his explosive and his gas.
#include "protocol/longbill.h"
#include "ai/kinds.h"
#include "character/damage.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/canyon/rule.h"
#include "modes/tower_canyon/defense_core.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/monsters/longbill_objects.h"
#include "protocol/player_requests.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "tests/support/allocations.h"
#include "tests/support/own_scripts.h"
#include "tests/support/packed_tables.h"
#include "tests/support/tower_match.h"

namespace {

using Mind = WesleyLongbillMind;
constexpr int kCanyonMap = 45;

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
    class AI3WallCore2 { Health = 4000.0; Radius = 200.0; }
    class AI3DezivIdovurDropBox { DropPositionListCount = 0; DropItemListCount = 0; DropEventCount = 0; }
    function GetDezivIdovurRoundClearPoint(level) {})";

/// People stand at z = 0, or hide in a corner. At the first hiding place he turns his back to them, behind a wall; from
/// the second one he looks at them. Their nodes hang high above the ground.
constexpr LTVector kCorner{-1800, 0, -1800};
constexpr const char* kLevel = R"(
box -900 0 1100  -500 300 1160
box -2000 0 -1600  -1300 400 -1540
AI3WallCore2
    Name Core
    Pos 1000 90 700
SLNode
    Pos -1500 90 1500
    Index 4500
    Type LightWayPoint
SLNode
    Pos 1500 90 1500
    Index 4501
    Type LightWayPoint
SLNode
    Pos -700 1200 1460
    Index 100
    Type LightWayPoint
SLNode
    Pos 700 1200 1060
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
constexpr const char* kPlaces =
    "WesleyLongbill.PointCountLeapJump <- 2; WesleyLongbill.PointCountHide <- 2;"
    "WesleyLongbill.PointCountAimShooting <- 1;";

// Only one thing at a time, and no shot of his hits.
constexpr const char* kOnlyHides = R"(
    WesleyLongbill.SettingC4_RunPriority <- 0.0;
    WesleyLongbill.ThrowGasShell_RunPriority <- 0.0;
    WesleyLongbill.AimShooting_RunPriority <- 0.0;
    WesleyLongbill.HidingThrowGasShell_RunPriority <- 0.0;
    WesleyLongbill.HidingToRun_RunPriority <- 0.0;
    WesleyLongbill.Leap_Cool <- 1000.0;
    foreach (way in ["NormalAttack", "HidingShooting", "AimShooting"]) WesleyLongbill[way + "_AccuracyRate"] <- -1.0;
)";
const std::string kPlantsC4 = std::string(kOnlyHides) + "WesleyLongbill.SettingC4_RunPriority <- 100.0;";
const std::string kThrowsGas = std::string(kOnlyHides) + "WesleyLongbill.ThrowGasShell_RunPriority <- 100.0;";

struct Longbill : TowerMatch {
    Longbill() : m_Scripts{{"Script_Host/AI3_DezivIdovur/AI3DezivIdovur.nut", kCanyon}} {
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
    }
    void SetUp() override { SeedRandom(3); }

    void BeginCanyon(std::string_view level = kLevel) {
        BeginTower(level, kCanyonMap);
        ASSERT_TRUE(RunScriptString(kPlaces));
    }
    AI3ServerObject& AddBoss(const std::string& values = "0") {
        EXPECT_TRUE(RunScriptString(values));
        return AddMonster("WesleyLongbill", kLongbillKind, {0, 90, 1400});
    }
    static WesleyLongbillController& MindOf(const AI3ServerObject& boss) {
        return dynamic_cast<WesleyLongbillController&>(*boss.m_pController);
    }
    void RunUntilState(const AI3ServerObject& boss, Mind::State state,
                       std::source_location where = std::source_location::current()) {
        RunUntil([&] { return MindOf(boss).GetState() == state; }, 60, where);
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
    constexpr int kHead = 2;
    BeginCanyon();
    AI3ServerObject& boss =
        AddBoss("WesleyLongbill.HidingToRun_RunPriority <- 100.0; WesleyLongbill.Leap_Cool <- 25.0;");
    std::set<int> heard, hurting;
    const std::set<int> ways{Mind::kMeleeAttack, Mind::kHidingShooting, Mind::kHidingNormalShooting,
                             Mind::kAimShooting};
    for (int i = 0; i < 6000 && (heard.size() < Mind::kDead || !std::ranges::includes(hurting, ways)); ++i) {
        const bool isHidden = i % 1000 > 700, isNear = i % 1000 > 500 && MindOf(boss).GetState() == Mind::kHiding;
        const LTVector place = PlaceOf(boss);
        At(8).StandAt(isHidden ? kCorner : isNear ? LTVector{place.x + 150, 0, place.z} : LTVector{-500, 0, 0});
        At(9).StandAt(isHidden ? kCorner : LTVector{500, 0, 0});
        if (i % 900 == 0) At(9).ShootObject(boss.m_hObject, 300, kHead);
        boss.m_nHealth = boss.m_nMaxHealth;
        Run(0.1f);
        for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AIMODE_FSM_STATE>(MSG_SC_AIMODE_FSM_STATE))
            if (notice.m_nAIIndex == boss.GetAIIndex()) heard.insert(notice.m_nState);
        for (const int slot : {8, 9}) {
            if (Health(slot) < 100) hurting.insert(MindOf(boss).GetState());
            At(slot).Character().m_nHealth = 100;
        }
        ForgetMessages();
    }
    std::set<int> all;
    for (int state = Mind::kIdle; state < Mind::kDead; ++state) all.insert(state);
    EXPECT_EQ(heard, all);
    EXPECT_TRUE(std::ranges::includes(hurting, ways)) << testing::PrintToString(hurting);
    At(8).ShootObject(boss.m_hObject, 60000);
    Run(0.2f);
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_AIMODE_FSM_STATE>(MSG_SC_AIMODE_FSM_STATE).back().m_nState, Mind::kDead);
}

TEST_F(Longbill, ComesBackAsNew) {
    BeginCanyon();
    LiveTwice({"WesleyLongbill", kLongbillKind, {}});
}

TEST_F(Longbill, RunsToAnotherHidingPlaceWhenHeSeesNobody) {
    constexpr LTVector kHidingPlaces[] = {{-700, 90, 1260}, {700, 90, 1260}};
    BeginCanyon();
    for (const int slot : {8, 9}) At(slot).StandAt(kCorner);
    AI3ServerObject& boss = AddBoss(std::string(kOnlyHides) + "WesleyLongbill.HidingToRun_RunPriority <- 100.0;");
    std::array<bool, 2> isSeen{};
    RunUntil([&] {
        for (std::size_t i = 0; i < 2; ++i)
            isSeen[i] |=
                MindOf(boss).GetState() == Mind::kHiding && HorizontalDistance(PlaceOf(boss), kHidingPlaces[i]) < 60;
        return isSeen[0] && isSeen[1];
    });
    EXPECT_EQ(GetRotationForward(MindOf(boss).m_rHidingRot).z > 0, PlaceOf(boss).x < 0);
}

// --- His explosive

struct LongbillC4 : Longbill {
    void Plant(const std::string& values = "0") {
        BeginCanyon();
        m_pBoss = &AddBoss(kPlantsC4 + values);
        RunUntil([&] { return MindOf(*m_pBoss).GetSettingC4() != nullptr; });
        ForgetMessages();
    }
    void Say(int slot, MessageNumber number) {
        At(slot).Say(number, MonsterNotice{.m_nAIIndex = m_pBoss->GetAIIndex()});
    }
    bool IsThere() const { return MindOf(*m_pBoss).GetSettingC4() != nullptr; }

    static constexpr MessageNumber kStart = MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START,
                                   kStop = MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP,
                                   kEnd = MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4;
    static constexpr LTVector kBeside{0, 0, 400};
    AI3ServerObject* m_pBoss = nullptr;
};

TEST_F(LongbillC4, IsBrokenUpByWhoWorksOnItForFourSeconds) {
    Plant();
    engine.SetPing(At(8).Client(), 500);  // that saves him nothing
    At(8).Say(MSG_CS_PING, GAMEPROTO_CS_PING{});
    At(8).StandAt(kBeside);
    Say(8, kStart);
    Run(3.8f);
    Say(8, kEnd);
    Say(9, kStart);  // too far away
    EXPECT_TRUE(IsThere());
    Run(0.4f);
    At(8).StandAt({0, 0, 250});
    Say(8, kEnd);
    At(9).StandAt(kBeside);
    Say(9, kEnd);
    EXPECT_TRUE(IsThere());
    At(8).StandAt(kBeside);
    Say(9, kStop);
    Say(8, kEnd);
    EXPECT_FALSE(IsThere());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_ACK), 1u);
    Run(0.5f);
    EXPECT_FALSE(g_pServer->ObjectOf(MindOf(*m_pBoss).m_hSettingC4));
}

TEST_F(LongbillC4, IsSafeFromTheDeadAndFromThoseWhoStop) {
    Plant();
    for (const int slot : {8, 9}) {
        At(slot).StandAt(kBeside);
        Say(slot, kStart);
    }
    Run(3);
    Say(8, kStop);
    Say(8, kStart);
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, At(9).Object());
    Run(1.5f);
    for (const int slot : {8, 9}) Say(slot, kEnd);
    EXPECT_TRUE(IsThere());
}

TEST_F(LongbillC4, HurtsTheCoreAndWhoeverSeesIt) {
    Plant("WesleyLongbill.SettingC4_BoomTime <- 3.0;");
    const auto* const core = LevelList<AI3DefenseCore>::All().front();
    const float health = core->GetHealth();
    At(8).StandAt({0, 0, 0});
    At(9).StandAt({-700, 0, 1300});  // behind the wall
    const auto& missions = dynamic_cast<CAI3DezivIdovur_GameRule&>(*GetAI3Rule()).m_Missions;
    EXPECT_EQ(missions.GetMissionState(4), kMissionRunning);
    RunUntil([&] { return !IsThere(); });
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_BOOM), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_INFO_UPDATE), 2u);
    EXPECT_EQ(core->GetHealth(), health - 800);
    EXPECT_EQ(Health(8), 60);
    EXPECT_EQ(Health(9), 100);
    EXPECT_EQ(missions.GetMissionState(4), kMissionFailed);
}

TEST_F(LongbillC4, GoesWithTheLastPlayers) {
    Plant();
    const HOBJECT explosive = MindOf(*m_pBoss).m_hSettingC4;
    for (const int slot : {8, 9}) At(slot).Leave();
    Run(0.1f);
    EXPECT_FALSE(g_pServer->ObjectOf(explosive)) << "it would go off in the next match";
}

// --- His gas

TEST_F(Longbill, GasSlowsWhoStandsInIt) {
    BeginCanyon();
    At(9).StandAt(kCorner);
    AddBoss(kThrowsGas);
    RunUntil([&] { return IsInGas(8); });
    using Notices = std::vector<std::pair<bool, float>>;
    Run(2);
    EXPECT_EQ(HeardOfGas(8), (Notices{{true, 0.5f}}));
    EXPECT_TRUE(HeardOfGas(9).empty());
    At(8).StandAt({500, 0, 0});
    Run(0.6f);
    EXPECT_EQ(HeardOfGas(8), (Notices{{true, 0.5f}, {false, 0.5f}}));
    At(8).StandAt({-500, 0, 0});
    Run(0.6f);
    EXPECT_TRUE(IsInGas(8));
    Run(8);  // until the cloud has gone
    EXPECT_FALSE(IsInGas(8));
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_DISAPPEAR), 1u);
}

TEST_F(Longbill, TakesAllWithHimWhenHeDies) {
    BeginCanyon();
    AI3ServerObject& boss = AddBoss(kThrowsGas + "WesleyLongbill.GasShell_GasLifeime <- 0.0;");
    RunUntil([&] { return IsInGas(8) || IsInGas(9); });
    MindOf(boss).m_RunPriorities[Mind::kC4Chance] = 100;
    RunUntil([&] { return MindOf(boss).GetSettingC4() != nullptr; });
    const HOBJECT explosive = MindOf(boss).m_hSettingC4, smoke = MindOf(boss).m_GasSmokes.front();
    ASSERT_TRUE(g_pServer->ObjectOf(smoke));
    ForgetMessages();
    At(8).ShootObject(boss.m_hObject, 60000);
    EXPECT_FALSE(boss.m_bAlive || g_pServer->ObjectOf(explosive) || g_pServer->ObjectOf(smoke));
    EXPECT_FALSE(IsInGas(8) || IsInGas(9));
    for (const int slot : {8, 9}) EXPECT_EQ(HeardOfGas(slot).back(), std::pair(false, 0.0f));
}

// --- What is done to him

TEST_F(Longbill, BecomesGroggyByHitsOnHisHead) {
    constexpr int kHead = 2, kChest = 4;
    BeginCanyon();
    AI3ServerObject& boss = AddBoss(std::string(kOnlyHides) + "WesleyLongbill.Groggy_Damage <- 100;");
    const auto shoot = [&](int damage, std::uint32_t node) {
        At(8).ShootObject(boss.m_hObject, damage, node);
        return MindOf(boss).GetState() == Mind::kGroggy;
    };
    RunUntilState(boss, Mind::kLeap);
    EXPECT_FALSE(shoot(60, kHead));
    EXPECT_FALSE(shoot(60, kHead)) << "he doesn't mind while he leaps";
    RunUntilState(boss, Mind::kHiding);
    EXPECT_FALSE(shoot(200, kChest));
    EXPECT_TRUE(shoot(1, kHead));
    EXPECT_TRUE(boss.m_bGroggy);
    RunUntilState(boss, Mind::kLeap);
    EXPECT_FALSE(boss.m_bGroggy);
    RunUntilState(boss, Mind::kHiding);  // he goes on with what he did
    EXPECT_FALSE(shoot(200, kHead)) << "not again so soon";
}

/// On his way to where the explosive goes.
TEST_F(Longbill, StopsWhenHeIsInterrupted) {
    constexpr int kHead = 2;
    BeginCanyon();
    AI3ServerObject& boss =
        AddBoss(kPlantsC4 + "WesleyLongbill.SettingC4_Cooltime <- 0.0; WesleyLongbill.Groggy_Damage <- 100;");
    const auto walksOn = [&] {
        const LTVector place = PlaceOf(boss);
        Run(0.5f);
        return HorizontalDistance(PlaceOf(boss), place) > 10;
    };
    RunUntilState(boss, Mind::kSkillWalk);
    EXPECT_TRUE(walksOn());
    At(8).ShootObject(boss.m_hObject, 200, kHead);
    ASSERT_EQ(MindOf(boss).GetState(), Mind::kGroggy);
    EXPECT_FALSE(walksOn());
    RunUntilState(boss, Mind::kSkillLeap);
    At(8).StandAt({0, 0, 600});
    RunUntilState(boss, Mind::kMeleeAttack);
    EXPECT_FALSE(walksOn());
}

TEST_F(Longbill, FallsDownWhenHeDiesInALeap) {
    BeginCanyon();
    AI3ServerObject& boss = AddBoss(kOnlyHides);
    RunUntil([&] { return PlaceOf(boss).y > 300; });
    At(8).ShootObject(boss.m_hObject, 60000);
    EXPECT_FALSE(boss.m_bAlive);
    EXPECT_NEAR(PlaceOf(boss).y, 90, 30);
}

// --- Levels and scripts that lack something

struct BadData {
    const char* name;
    const char* level;
    const char* script;
    const char* complaint;
};
struct LongbillWithBadData : Longbill, testing::WithParamInterface<BadData> {};

TEST_P(LongbillWithBadData, PlaysOn) {
    BeginCanyon(GetParam().level);
    int complaints = 0;
    engine.onPrint = [&](PrintLevel, std::string_view text) {
        if (text.find(GetParam().complaint) != text.npos) ++complaints;
    };
    AI3ServerObject& boss = AddBoss(GetParam().script);
    Run(30);
    EXPECT_EQ(complaints, 1);
    EXPECT_TRUE(boss.m_bAlive);
    At(8).ShootObject(boss.m_hObject, 60000);
    EXPECT_FALSE(boss.m_bAlive);
    engine.onPrint = nullptr;
}

INSTANTIATE_TEST_SUITE_P(
    All, LongbillWithBadData,
    testing::Values(BadData{"NoPlaces", "", "0", "LightWayPoints from 4500 on"},
                    BadData{"ManyPlaces", kLevel, "WesleyLongbill.PointCountHide <- 2000000000;", "2000000000"},
                    BadData{"NoC4Place", kLevel, "WesleyLongbill.PointCountSettingC4 <- 40;", "from 300 on"}),
    [](const auto& info) { return info.param.name; });

TEST_F(Longbill, TakesNoMemoryWhileHeWaits) {
    BeginCanyon();
    AI3ServerObject& boss = AddBoss(kOnlyHides);
    RunUntilState(boss, Mind::kHiding);
    for (const int slot : {8, 9}) At(slot).StandAt(kCorner);
    Run(5);
    int taken = 0;
    for (int i = 0; i < 50; ++i) {
        Run(0.05f);
        taken += CountAllocations(engine, [&] { boss.Update(); });
    }
    EXPECT_EQ(taken, 0);
}

}  // namespace
