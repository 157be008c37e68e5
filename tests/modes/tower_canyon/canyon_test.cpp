// Matches in the canyon: from stage to stage, won and lost.
#include "character/damage.h"
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/canyon/rule.h"
#include "modes/tower_canyon/defense_core.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/fire.h"
#include "protocol/player.h"
#include "protocol/world_machines.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "tests/match/match_player.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"
#include "world/jump_stand.h"

#include <numbers>

namespace {

/// One monster comes in each stage, in the last two a boss. They do nothing.
constexpr const char* kScripts = R"(
    AI3_MonsterRows.Statue <- 226;
    AI3_MonsterRows.BossStatue <- 247;
    class Statue {
        function Respawn(monster) {
            AI3_SetUpMonster(monster, 100, 0.0);
            monster.SearchRange = 0.0;
            monster.StuckLifeTime = 0.0;
        }
    }
    class BossStatue extends Statue {}
    class AI3DezivIdovur {
        MaxRound = 4;
        function LoadAIScripts() {}
        function SetRespawnData(rows) {
            for (local stage = 1; stage <= 4; ++stage)
                AI3_AddRow(rows, stage, 0, 0.0, 0.0, 1, stage < 3 ? {Statue = 1} : {BossStatue = 1});
        }
        function GetAiMissionData(missions) {
            foreach (row in [[1, 3, 12.0, 0, 1, 2, 0], [2, 0, 0.0, 0, 1, 0, -1], [3, 0, 0.0, 2, 3, 4, 1],
                             [4, 4, 2.0, 2, 3, 0, -1], [5, 0, 0.0, 3, 4, 6, 7], [1, 2, 0.0, 0, 1, 0, 0]]) {
                local mission = AiMissionInfo();
                mission.m_iType = row[0];
                mission.m_iTimeEndType = row[1];
                mission.m_fMissionTime = row[2];
                mission.m_iStartIndex = row[3];
                mission.m_iEndIndex = row[4];
                mission.m_iSubType = row[5];
                mission.m_iRewardIndex = row[6];
                missions.push_back(mission);
            }
        }
    }
    class AI3DezivIdovurDropBox {
        DropPositionListCount = 1;
        DropPositionList1 = "1";
        DropItemListCount = 1;
        DropItemList1 = "5";
        DropEventCount = 1;
        DropEvent1 = "1,2,5,0,1,1,1,1";
    }
    class AI3WallCore1 { Health = 1000.0; Radius = 200.0; }
    class AI3WallCore2 { Health = 1000.0; Radius = 200.0; }
    AI3_RoundClearPoint <- 0;
    function GetDezivIdovurRoundClearPoint(level) { ::AI3_RoundClearPoint = 10 * level; })";

constexpr const char* kLevel = R"(
AI3WallCore1
    Name Left
    Pos -1500 90 0
AI3WallCore1
    Name Right
    Pos 1500 90 0
AI3WallCore2
    Name Second
    Pos 0 90 1500
AI3EventVolume
    Index 3
    Pos 0 100 500
    Dims 200 200 100
AI3JumpStand
    Name Stand
    StandIndex 3
    Pos 0 50 1800
    Dims 100 100 100
GameStartPoint
    Name ItemBox01
    Pos 500 0 500
)";

class Canyon : public PlayedMatch {
protected:
    static constexpr int kEasy = 16, kAsceticism = 19;

    explicit Canyon(const char* scripts = kScripts)
        : m_Scripts{{"Script_Host/AI3_DezivIdovur/AI3DezivIdovur.nut", scripts}} {
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
    }

    void BeginCanyon(int variant = kEasy, std::string_view level = kLevel) {
        constexpr int kMap = 45;
        PlayedMatch::Begin({.gameType = kGameTypeAI3, .winType = variant, .rounds = 1, .users = Users({8, 9, 10, 11})},
                           level, kMap);
    }
    static CAI3DezivIdovur_GameRule& Rule() { return dynamic_cast<CAI3DezivIdovur_GameRule&>(*GetGameRule()); }
    static AI3DefenseCore& Core(const char* name) {
        return *LevelList<AI3DefenseCore>::Find(
            [=](const AI3DefenseCore& core) { return g_pServer->ObjectName(core.m_hObject) == name; });
    }
    static void HitByNobody(const AI3DefenseCore& core, float damage) {
        DamageStruct{.m_fDamageAmount = damage}.Send({}, core.m_hObject);
    }
    static AI3ServerObject* FindMonster() {
        for (const auto& [index, object] : GetAI3Manager()->m_mapAIObjects)
            if (object->m_bAlive) return dynamic_cast<AI3ServerObject*>(object);
        return nullptr;
    }
    /// Who comes within the half minute that lies between two stages.
    void KillNextMonster(float after = 0.2f) {
        for (int i = 0; i < 300 && !FindMonster(); ++i) Run(0.1f);
        Run(after);
        ASSERT_TRUE(FindMonster());
        At(8).ShootObject(FindMonster()->m_hObject, 1000);
        ASSERT_FALSE(FindMonster());
    }
    void HoldFirstCores() {
        Run(13);
        ASSERT_EQ(FindMonster(), nullptr);
    }
    static CAI3DezivIdovur_PlayerController& Player(const MatchClient& client) {
        return dynamic_cast<CAI3DezivIdovur_PlayerController&>(client.Character());
    }
    static LTVector StartPoint(int number) {
        return PlaceOf(g_pServer->FindObjects("GameStartPoint" + std::to_string(number)).front());
    }
    /// What clients hear of a mission: its states, and behind each the seconds that are left.
    std::vector<std::pair<int, int>> HeardStates(const MatchClient& client, std::uint32_t mission) {
        std::vector<std::pair<int, int>> states;
        for (MessageReader notice : Heard(client.Client(), MSG_SC_UPDATE_AI_MISSION_STATE)) {
            const auto state = static_cast<int>(notice.ReadBits(8));
            if (notice.ReadBits(8) == mission) states.emplace_back(state, static_cast<int>(notice.ReadBits(32)));
        }
        return states;
    }

    const OwnScripts m_Scripts;
};

TEST_F(Canyon, IsWonWithTheThirdStageAndRanksItsPlayers) {
    BeginCanyon();
    Run(8);
    At(10).ShootObject(FindMonster()->m_hObject, 20);
    ForgetMessages();
    HoldFirstCores();
    EXPECT_EQ(HeardStates(At(8), 1).back(), std::pair(int{kMissionCleared}, 0));
    EXPECT_EQ(HeardStates(At(8), 2).back(), std::pair(int{kMissionCleared}, 0));
    At(10).Leave();  // his result is still announced
    Run(5);
    auto ranks = Heard(At(8).Client(), MSG_SC_UPDATE_AI_MISSION_CLEAR_RANKDATA);
    ASSERT_EQ(ranks.size(), 1u);
    EXPECT_EQ(ranks[0].ReadBits(8), 1u);
    ASSERT_EQ(ranks[0].ReadBits(16), 4u);
    EXPECT_EQ(ranks[0].ReadBits(8), 10u) << "who has done most comes first";
    ranks[0].ReadBits(8);
    EXPECT_EQ(ranks[0].ReadBits(32), 20u);
    EXPECT_GE(ranks[0].ReadBits(8), 1u);
    EXPECT_EQ(ranks[0].ReadBits(1), 1u) << "and has the chance box in a party of four";

    KillNextMonster();
    ForgetMessages();
    KillNextMonster(2);
    EXPECT_EQ(HeardStates(At(8), 4),
              (std::vector<std::pair<int, int>>{{kMissionRunning, 0}, {kMissionRunning, 1}, {kMissionFailed, 0}}));
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAILevel, 3);
    EXPECT_EQ(report.m_nBossKills[8], 1);
    EXPECT_GE(report.m_nGradedBox[8][0], 1);
    EXPECT_GE(report.m_nGradedBox[8][1], 1);
}

TEST_F(Canyon, CarePackageFallsSoLongAfterItsStageHasBegun) {
    BeginCanyon();
    HoldFirstCores();
    ForgetMessages();
    RunUntil([this] { return At(8).CountHeard(MSG_SC_LEVELEND) > 0; });
    Run(4);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR), 0u);
    Run(1.5f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR), 1u);
}

/// After his death nobody is hurt any more. His mission has a reward that doesn't exist.
TEST_F(Canyon, HasALastBossInTheHardestDifficulties) {
    BeginCanyon(kAsceticism);
    HoldFirstCores();
    KillNextMonster();
    KillNextMonster();
    Run(44);  // the stage's break, slow motion, results, the next break, and 7 seconds more
    EXPECT_EQ(GetRoomInfo()->nAILevel, 5);
    EXPECT_LT(VectorDistance(At(9).Character().GetPosition(), StartPoint(4 * 5 + 1)), 100);
    Run(4);
    DamageStruct{.m_fDamageAmount = 10}.Send({}, At(9).Object());
    const int health = At(9).Character().m_nHealth;
    EXPECT_LT(health, 100);
    KillNextMonster();
    Run(1);
    DamageStruct{.m_fDamageAmount = 10}.Send({}, At(9).Object());
    EXPECT_EQ(At(9).Character().m_nHealth, health);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAILevel, 4);
    EXPECT_EQ(report.m_nBossKills[8], 2);
}

TEST_F(Canyon, WhoComesWhileABossFallsSeesItInSlowMotion) {
    away = {11};
    BeginCanyon();
    HoldFirstCores();
    KillNextMonster();
    KillNextMonster();
    RunUntil([this] { return At(8).CountHeard(MSG_SC_TIME_LAPSE) > 0; });
    ForgetMessages();
    ASSERT_TRUE(At(11).Enter());
    EXPECT_EQ(At(11).CountHeard(MSG_SC_TIME_LAPSE), 1u);
    Run(7);
    EXPECT_EQ(At(11).CountHeard(MSG_SC_TIME_LAPSE), 2u) << "and its end";
}

TEST_F(Canyon, IsLostWithTheLastOfTheFirstCores) {
    BeginCanyon();
    Run(1);
    for (int i = 0; i < 5; ++i) At(8).ShootObject(Core("Left").m_hObject, 60000);
    EXPECT_EQ(Core("Left").GetHealth(), 1000);
    HitByNobody(Core("Left"), 390);
    EXPECT_TRUE(HeardStates(At(8), 2).empty());
    HitByNobody(Core("Left"), 700);
    Run(1);
    EXPECT_EQ(HeardStates(At(8), 2), (std::vector<std::pair<int, int>>{{kMissionFailed, 0}}));
    HitByNobody(Core("Second"), 5000);
    Run(1);
    EXPECT_EQ(Rule().m_Missions.GetMissionState(1), kMissionRunning);
    HitByNobody(Core("Right"), 5000);
    Run(0.5f);
    EXPECT_EQ(Rule().m_Missions.GetMissionState(1), kMissionFailed);
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
}

TEST_F(Canyon, IsWonAlsoWhenAllLeaveAfterItsLastBoss) {
    BeginCanyon();
    HoldFirstCores();
    KillNextMonster();
    KillNextMonster();
    Run(1);
    for (const int slot : {8, 9, 10, 11}) At(slot).Leave();
    EXPECT_EQ(RunToReport().m_nOutcome, 1);
}

TEST_F(Canyon, DoesntMindCoresThatFallTooLate) {
    BeginCanyon();
    HoldFirstCores();
    HitByNobody(Core("Left"), 5000);
    HitByNobody(Core("Right"), 5000);
    KillNextMonster();
    KillNextMonster();
    HitByNobody(Core("Second"), 5000);
    EXPECT_EQ(RunToReport().m_nOutcome, 1);
}

TEST_F(Canyon, KnowsTheRespawnPointsBehindAGroupWithoutAny) {
    constexpr int kPoint = 7;
    BeginCanyon();
    Run(8);
    ASSERT_TRUE(FindMonster());
    ASSERT_TRUE(
        RunScriptString("AI3DezivIdovur_MaxMapPoint <- 3; AI3DezivIdovur_MapPoint0 <- \"1\";"
                        "AI3DezivIdovur_MapPoint1 <- \"\"; AI3DezivIdovur_MapPoint2 <- \"7\";"));
    Rule().LoadRespawnData();
    Rule().SpawnAtGroupPoint(*FindMonster(), 2);
    EXPECT_EQ(FindMonster()->m_nSpawnNodeId, kPoint);
}

TEST_F(Canyon, LetsPlayersComeBackWhereTheyHaveGot) {
    away = {11};
    BeginCanyon();
    Run(4);
    const auto& stand =
        dynamic_cast<const AI3JumpStand&>(*g_pServer->ObjectOf(g_pServer->FindObjects("Stand").front()));
    At(8).StandAt({0, 0, 500});
    Run(1);
    At(9).StandAt({0, 0, 500});
    EXPECT_EQ(Player(At(8)).m_nMapPoint, 1);
    EXPECT_FALSE(stand.m_bEnabled);
    Run(2);
    EXPECT_EQ(Player(At(8)).m_nMapPoint, 3);
    EXPECT_EQ(Player(At(10)).m_nMapPoint, 1);
    EXPECT_TRUE(stand.m_bEnabled);
    Run(3);
    EXPECT_TRUE(stand.m_bEnabled) << "the second one has closed it";

    ASSERT_TRUE(At(11).Enter());
    Run(1);
    EXPECT_EQ(HeardStates(At(11), 1).front().first, kMissionRunning);
    EXPECT_LT(VectorDistance(At(11).Character().GetPosition(), StartPoint(3 * 5 + 3)), 100);
}

TEST_F(Canyon, TakesTheDeadAlong) {
    BeginCanyon();
    Run(8);
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(9).Object(), true);
    ASSERT_FALSE(Player(At(9)).m_bAlive);
    Player(At(9)).WarpToMapPoint(3);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_PLAYER_WARP_ROT), 1u);
    EXPECT_TRUE(Player(At(9)).m_bSuperMode);
}

TEST_F(Canyon, BelievesThatPlayersLookWhereItHasTurnedThem) {
    auto& option = GetCheckOption<CAutoAimOption>();
    const CAutoAimOption before = option;
    BeginCanyon();
    Run(8);
    ASSERT_TRUE(FindMonster());
    g_pServer->SetRotation(g_pServer->FindObjects("GameStartPoint" + std::to_string(3 * 5)).front(),
                           MakeRotationFromForwardUp({1, 0, 0}));
    option.m_bActive = option.m_bKickUser = true;
    option.m_nCode = 30;
    Player(At(8)).WarpToMapPoint(3);
    Run(1);
    GAMEPROTO_CS_CLIENTFIRE fire{.m_nBulletCount = 1,
                                 .m_nWeaponId = At(8).WeaponIn(kTargetSlotPrimary),
                                 .m_vPosition = At(8).Eyes(),
                                 .m_fViewAngles = {std::numbers::pi_v<float> / 2, 0}};
    fire.m_Bullets[0].m_nHitCount = 1;
    fire.m_Bullets[0].m_Hits[0] = {
        .m_vPoint = PlaceOf(FindMonster()->m_hObject), .m_hObject = FindMonster()->m_hObject, .m_nDamage = 10};
    const int health = FindMonster()->m_nHealth;
    At(8).Say(MSG_CS_CLIENTFIRE, fire);
    EXPECT_FALSE(Player(At(8)).m_bHackReported);
    EXPECT_LT(FindMonster()->m_nHealth, health);
    option = before;
}

TEST_F(Canyon, JumpStandsCarryWhoStandsOnThem) {
    BeginCanyon();
    const HOBJECT stand = g_pServer->FindObjects("Stand").front();
    At(8).StandAt({0, 0, 1800});
    Run(0.5f);
    const auto say = [&](int slot, std::uint32_t number, HOBJECT object) {
        At(slot).Say(number, GAMEPROTO_CS_JUMPSTAND_TRY_USE{.m_hStand = object});
        return Player(At(slot)).m_bJumpStandFlight;
    };
    for (const HOBJECT wrong : {HOBJECT{}, HOBJECT{0xFFFFFFFF}, At(9).Object(), Core("Left").m_hObject})
        EXPECT_FALSE(say(8, MSG_CS_JUMPSTAND_TRY_USE, wrong));
    EXPECT_FALSE(say(9, MSG_CS_JUMPSTAND_TRY_USE, stand));
    EXPECT_FALSE(say(8, MSG_CS_JUMPSTAND_TRY_USE, stand)) << "it is closed";
    dynamic_cast<AI3JumpStand&>(*g_pServer->ObjectOf(stand)).SetEnabled(true);
    EXPECT_TRUE(say(8, MSG_CS_JUMPSTAND_TRY_USE, stand));
    EXPECT_TRUE(IsCarriedAt(Player(At(8)), {0, 900, 3000})) << "the level doesn't say where the path is";
    EXPECT_FALSE(say(8, MSG_CS_JUMPSTAND_END, stand));
    Run(1.1f);
    EXPECT_FALSE(IsCarriedAt(Player(At(8)), {0, 900, 3000}));

    EXPECT_TRUE(say(8, MSG_CS_JUMPSTAND_TRY_USE, stand));
    Run(13);
    EXPECT_FALSE(Player(At(8)).m_bJumpStandFlight) << "nobody flies for ever";
    At(8).StandAt({0, 0, 0});
    Run(0.5f);
    EXPECT_FALSE(say(8, MSG_CS_JUMPSTAND_TRY_USE, stand)) << "he has been there, but isn't any more";
}

/// His last report is from the air.
TEST_F(Canyon, PlayersMayStrikeWhereAJumpStandLeavesThem) {
    BeginCanyon();
    const HOBJECT stand = g_pServer->FindObjects("Stand").front();
    dynamic_cast<AI3JumpStand&>(*g_pServer->ObjectOf(stand)).SetEnabled(true);
    auto& option = GetCheckOption<CKnifeHack>();
    const CKnifeHack before = std::exchange(option, {});
    option.m_bActive = option.m_bKickUser = true;
    const LTVector place{0, 0, 1800};
    const std::uint16_t knife = At(8).WeaponIn(kTargetSlotMelee);
    const auto isTooFar = [&] { return HackKnife::Check(&Player(At(8)), {}, knife, {300, 0, 0}, true); };
    const auto say = [&](std::uint32_t number) { At(8).Say(number, GAMEPROTO_CS_JUMPSTAND_END{.m_hStand = stand}); };
    At(8).StandAt(place);
    Run(0.5f);
    say(MSG_CS_JUMPSTAND_TRY_USE);
    EXPECT_FALSE(isTooFar());
    say(MSG_CS_JUMPSTAND_END);
    EXPECT_FALSE(isTooFar());
    At(8).StandAt(place);
    say(MSG_CS_JUMPSTAND_END);
    EXPECT_TRUE(isTooFar()) << "he hasn't flown since";
    option = before;
}

/// Who takes C4 apart names its owner, and may name anybody.
TEST_F(Canyon, TakesNoC4FromWhoHasNone) {
    BeginCanyon();
    Run(8);
    ASSERT_TRUE(FindMonster());
    for (const int index : {-1, FindMonster()->GetAIIndex(), 0x7FFFFFFF})
        for (const MessageNumber number :
             {MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4, MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START,
              MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP}) {
            MessageWriter request = Pack(number);
            request.WriteBits(static_cast<std::uint32_t>(index), 32);
            At(8).Say(request);
            At(8).Say(number);
        }
    Run(1);
    EXPECT_TRUE(FindMonster() && At(8).Character().m_bAlive);
}

TEST_F(Canyon, PoisonEndsWithTimeOrLife) {
    BeginCanyon();
    Run(4);
    const auto heard = [this] {
        std::vector<bool> states;
        for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON))
            states.push_back(notice.ReadBits(1) != 0);
        ForgetMessages();
        return states;
    };
    ForgetMessages();
    Player(At(8)).SetGasPoison(true, 1000, 0.5f);
    Run(0.9f);
    EXPECT_TRUE(Player(At(8)).IsGasPoisoned());
    Run(0.3f);
    EXPECT_FALSE(Player(At(8)).IsGasPoisoned());
    EXPECT_EQ(heard(), (std::vector{true, false}));
    Player(At(8)).SetGasPoison(true, 60000, 0.5f);
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, At(8).Object());
    EXPECT_FALSE(At(8).Character().m_bAlive || Player(At(8)).IsGasPoisoned());
    EXPECT_EQ(heard(), (std::vector{true, false}));
}

struct Lack {
    const char* object;  ///< that the level doesn't have
    const char* line;
};
struct PoorCanyon : Canyon, testing::WithParamInterface<Lack> {};

/// One line says it, and the rest is played.
TEST_P(PoorCanyon, IsWonAllTheSame) {
    std::string log, level = kLevel;
    for (std::size_t place = 0; (place = level.find(GetParam().object)) != level.npos;)
        level.erase(place, level.find("\nAI3", place) - place);
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    BeginCanyon(kEasy, level);
    HoldFirstCores();
    KillNextMonster();
    KillNextMonster();
    EXPECT_EQ(RunToReport().m_nOutcome, 1);
    engine.onPrint = {};
    const std::size_t place = log.find(GetParam().line);
    ASSERT_NE(place, log.npos) << log;
    EXPECT_EQ(log.find(GetParam().line, place + 1), log.npos) << log;
}
INSTANTIATE_TEST_SUITE_P(Lacks, PoorCanyon,
                         testing::Values(Lack{"AI3WallCore1", "the level has no wall core for mission 1"},
                                         Lack{"AI3WallCore2", "the level has no wall core for mission 3"},
                                         Lack{"AI3EventVolume", "the level has no AI3EventVolume 3"},
                                         Lack{"AI3JumpStand", "the level has no AI3JumpStand 3"}),
                         [](const auto& info) { return info.param.object; });

/// Neither monsters nor missions.
struct EmptyCanyon : Canyon {
    EmptyCanyon() : Canyon("class AI3DezivIdovur { MaxRound = 4; function LoadAIScripts() {} }") {}
};

TEST_F(EmptyCanyon, IsLost) {
    BeginCanyon();
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
}

/// In turn with the tower, and again in the world that is there, which is put in order before anybody comes.
struct CanyonMatches : MatchPlayer {
    std::vector<std::string> Play(const std::string& name, bool loadsWorld) {
        std::vector<std::string> story = PlayToEnd(name, loadsWorld);
        story.erase(story.begin(), std::ranges::find(story, "Anna enters."));
        return story;
    }
    static bool Tells(const std::vector<std::string>& story, std::string_view part) {
        return std::ranges::any_of(story, [=](const std::string& line) { return line.find(part) != line.npos; });
    }
};

TEST_F(CanyonMatches, GoTheSecondTimeLikeTheFirst) {
    StartServer(kGameTypeAI3);
    const std::vector<std::string> first = Play("canyon", true);
    for (const char* const part : {"Mission 3 is cleared", "Jump stand 1 opens", "uses a jump stand", "care package",
                                   "ranks and boxes for mission 3", "Team 1 has won the round"})
        EXPECT_TRUE(Tells(first, part)) << part << " is missing in " << LastLines(first);
    EXPECT_TRUE(Tells(Play("tower", true), "Team 1 has won the round"));
    EXPECT_TRUE(Tells(Play("canyon-lost", true), "The monsters have won the round"));
    ExpectSameStory(Play("canyon", false), first);
}

}  // namespace
