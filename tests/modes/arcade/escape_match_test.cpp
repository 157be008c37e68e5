/*
 * Plays the escape mode, where slots 0 and 1 hunt a VIP led by the server and slots 8 and 9 are on
 * his side. BeginEscape supplies the script values and a level of a few objects. A hunter in the
 * region Moving0 rouses the VIP. His death calls the helicopter, and hunters in EscapeBL0 then get
 * away one after the other; if he reaches EscapeVIP0 first, or is never found, the other side
 * wins. The tests follow this through the stages that clients hear and through m_nEscapeEvents in
 * the report.
 */
#include "data/mission_bute.h"
#include "data/sound_bute.h"
#include "modes/arcade/escape/rule.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/damage.h"
#include "protocol/escape.h"
#include "protocol/player.h"
#include "protocol/sender_notices.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/way_points.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/allocations.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"

#include <optional>
#include <utility>

namespace {

constexpr int kHarbour = 35;
// These go with the regions of kField: kNearVip is at Moving0, kHelicopter at EscapeBL0, and
// kElsewhere at neither.
constexpr LTVector kNearVip{0, 0, 1200}, kHelicopter{-1500, 0, 0}, kElsewhere{1500, 0, 0};

// The numbers of way points may have gaps: HeliPoint0 and HeliPoint2 make a way of two points.
constexpr const char* kField =
    "GameStartPoint\n Name GameStartPointAIVip\n Pos 0 140 1700\n"
    "MapRegion\n Name Moving0\n Pos 0 100 1200\n Dims 100 100 100\n"
    "MapRegion\n Name EscapeBL0\n Pos -1500 100 0\n Dims 100 100 100\n"
    "WayPoint\n Name HeliPoint0\n Pos 0 900 0\n PointType CargoHelicopter\n PointTime 2\n"
    "WayPoint\n Name HeliPoint2\n Pos 0 500 0\n PointType CargoHelicopter\n PointTime 60\n";

constexpr const char* kScript = R"(
AIVipCharacterType <- 59; AIVipWeaponButeIndex <- 1;
StartMatchRoundPlayTime <- 30.0; BlackListEscapeLimitTime <- 30.0; BlackListEscapeRemainTime <- 26.0;
BlackListEscapeIntervalTime <- 2.0; BlackListEscaepUsersMax <- 2;
AIVipViewRange <- 2500.0; AIVipViewAngle <- 70.0; AIVipShootAccuracyProbability <- 5.0; AIVipShootAccuracyDist <- 2.0;
AIVipShootRepeatCount <- "2,4"; AIVipShootAttackSpeed <- "600,1200";
AIVipShootModelNodeHitBoxProbability <- "10,60,30";
)";

class VipEscape : public PlayedMatch {
protected:
    void BeginEscape(const std::string& objects = kField, std::optional<int> observer = {}) {
        m_Scripts.Add("Script_Host/Mode/EscapeTeamMatch/EscapeTeamMatchRule.nut", kScript);
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
        host::Room order{.gameType = kGameTypeEscapeTeamMatch, .rounds = 1, .throwingAxes = throwingAxes};
        order.users = Users({0, 1, 8, 9});
        // When his slot isn't among the four users, this adds him as well.
        if (observer) order.users[*observer].isObserver = true;
        Begin(order, objects, kHarbour);
        // The VIP is in the level after this. KillVip relies on it and doesn't look whether there
        // is one.
        Run(0.5f);
    }
    std::vector<int> StagesHeardBy(const MatchClient& client) const {
        std::vector<int> stages;
        for (const auto& stage :
             Heard<GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE>(client.Client(), MSG_SC_ESCAPE_TEAMMATCH_STAGE))
            stages.push_back(stage.m_nStage);
        return stages;
    }
    static void KillVip(MatchClient& hunter, const LTVector& place = kNearVip, std::uint32_t node = 0) {
        // The hunter is put back in his place before each shot. The limit of 30 ends the loop when
        // nothing hurts the VIP, so the caller has to check whether he is dead.
        for (int shot = 0; shot < 30 && FindVip()->IsAlive(); ++shot) {
            hunter.StandAt(place);
            hunter.ShootObject(FindVip()->m_hObject, 30, node);
        }
    }

    bool throwingAxes = false;
    const OwnScripts m_Scripts{};
};

TEST_F(VipEscape, WhoKillsTheVipHasToReachTheHelicopter) {
    BeginEscape();
    MatchClient &anna = At(0), &carla = At(1), &ben = At(8);
    ASSERT_TRUE(FindVip());
    const int health = FindVip()->m_nHealth;
    ForgetMessages();
    ben.StandAt(kNearVip);
    ben.ShootObject(FindVip()->m_hObject, 30);
    Run(0.2f);
    EXPECT_EQ(FindVip()->m_nHealth, health) << "his own people don't hurt him";
    EXPECT_TRUE(FindVip()->IsControllerIdle());
    ben.StandAt(kElsewhere);

    // The same place where Ben has just stood without rousing the VIP: it takes a hunter.
    anna.StandAt(kNearVip);
    carla.StandAt(kNearVip);
    Run(0.2f);
    EXPECT_FALSE(FindVip()->IsControllerIdle());
    carla.StandAt(kElsewhere);
    KillVip(anna);
    ASSERT_FALSE(FindVip()->IsAlive());
    EXPECT_EQ(StagesHeardBy(ben), (std::vector<int>{kEscapeVipMoves, kEscapeVipDead}));
    const auto flights = ben.Heard<GAMEPROTO_SC_ESCAPE_TEAMMATCH_HELICOPTER>(MSG_SC_ESCAPE_TEAMMATCH_HELICOPTER);
    ASSERT_EQ(flights.size(), 1u);
    EXPECT_EQ(flights[0].m_nPointCount, 2);

    anna.StandAt(kHelicopter);
    carla.StandAt(kHelicopter);
    // Standing in the region isn't enough before the helicopter has come. After 5 s in all one
    // hunter is away, and the other has to wait for BlackListEscapeIntervalTime.
    Run(1);
    EXPECT_EQ(GameRule_EscapeTeamMatch::GetInstance().m_nEscaped, 0) << "it isn't there yet";
    Run(4);
    EXPECT_EQ(GameRule_EscapeTeamMatch::GetInstance().m_nEscaped, 1) << "one after the other";
    // Anna's character can still be shot at, but not hurt. Carla is hit, and still gets away
    // later.
    ben.Shoot(anna, 30);
    ben.Shoot(carla, 30);
    EXPECT_EQ(anna.Character().m_nHealth, 100) << "she is away";
    EXPECT_LT(carla.Character().m_nHealth, 100);
    RunUntil([] { return !g_pRoundMgr->m_bRoundStarted; });
    // She leaves after the round and nobody gets her slot, so her kill and her escape stay in the
    // report.
    anna.Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(g_pRoundMgr->m_nRoundWinner, 0);
    // Index 0 counts the VIP's death and 1 the hunters who got away. Further tests check 4 for his
    // escape, 5 for hunters too late after his death and 6 for a VIP who was never found.
    EXPECT_EQ(report.m_nEscapeEvents[0], 1);
    EXPECT_EQ(report.m_nEscapeEvents[1], 2);
    EXPECT_EQ(report.m_nVIPKills[0], 1u) << "also without her";
    EXPECT_EQ(report.m_nEscapes[0], 1u);
    EXPECT_EQ(report.m_nEscapes[1], 1u) << "Anna, who is away, doesn't keep her from it";
}

TEST_F(VipEscape, NobodyMakesADeadVipRun) {
    BeginEscape();
    ForgetMessages();
    // She shoots from 250 before him, outside Moving0, so he dies without having been roused. When
    // she enters the region afterwards, kEscapeVipMoves mustn't follow.
    KillVip(At(0), {0, 0, 1450});
    Run(5);
    At(0).StandAt(kNearVip);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(StagesHeardBy(At(8)), (std::vector<int>{kEscapeVipDead, kEscapeExitOpen, kEscapeRoundOver}));
    EXPECT_EQ(report.m_nEscapeEvents[5], 1) << "the hunters' time is over";
}

TEST_F(VipEscape, WhoGetsAPlaceHasntKilledTheVip) {
    BeginEscape();
    KillVip(At(0));
    // Her slot goes to another user, who mustn't get her kill. The event itself still counts.
    At(0).Leave();
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, {.id = "late", .number = 900}));
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nEscapeEvents[0], 1);
    EXPECT_EQ(report.m_nVIPKills[0], 0u);
}

TEST_F(VipEscape, AHitOnTheVipsHeadCountsForMissionsByRank) {
    BeginEscape();
    auto* const mission = const_cast<MissionBute*>(GetMissionBute(54));  // of the lowest rank, which all have
    ASSERT_TRUE(mission);
    // The table is shared with the other tests, so the old mission is kept to be put back. A goal
    // of 2 leaves the mission open at a progress of 1.
    const MissionBute before = std::exchange(*mission, {.Use1 = 1, .MissionType1 = 5, .GoalNum1 = 2});
    KillVip(At(0), kNearVip, 2);
    // An ASSERT here would leave the test before the mission is put back.
    EXPECT_EQ(At(0).Character().m_tMissionProgress.m_anProgress[0], 1u);
    *mission = before;
}

TEST_F(VipEscape, AnAxeInTheVipSoundsLikeOne) {
    throwingAxes = true;
    BeginEscape();
    At(0).StandAt(kNearVip);
    ForgetMessages();
    At(0).ShootObject(FindVip()->m_hObject, 30);
    const auto sounds = At(8).Heard<GAMEPROTO_SC_PLAYSOUND>(MSG_SC_PLAYSOUND);
    ASSERT_EQ(sounds.size(), 1u);
    EXPECT_EQ(sounds[0].m_nSound, FindSound("ThrowingAxe_Hit"));
}

TEST_F(VipEscape, HeSlowsDownAtCorners) {
    BeginEscape(
        "GameStartPoint\n Name GameStartPointAIVip\n Pos 600 140 1500\n"
        "AIMapPoint\n Name AIMapPoint0\n Pos 600 5 1950\n"  // behind the customs wall
        "MapRegion\n Name Moving0\n Pos 0 100 1200\n Dims 100 100 100\n");
    At(0).StandAt(kNearVip);
    Run(6);
    // A moving step replaces both values. If none is heard, 1e6 against 0 fails the check below.
    float slowest = 1e6f, fastest = 0;
    for (const auto& step :
         At(8).Heard<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_POS_VELOCITY>(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_POS_VELOCITY)) {
        const float speed = VectorLength(step.m_vVelocity);
        // A stop would count as the slowest speed and hide how he walks at the corner.
        if (speed == 0) continue;
        slowest = std::min(slowest, speed);
        fastest = std::max(fastest, speed);
    }
    EXPECT_NEAR(slowest, fastest / 10, 1);
}

TEST_F(VipEscape, EverybodyHearsWhatABlastDoesToTheVip) {
    BeginEscape();
    const int health = FindVip()->m_nHealth;
    ForgetMessages();
    At(0).StandAt(kNearVip);
    // The client itself tells whom the blast has hit. The same report is refused before the throw
    // and accepted after it.
    GAMEPROTO_CS_DAMAGE_AI report{.m_nAttacker = 0, .m_nWeaponId = At(0).WeaponIn(3)};
    report.m_vSourcePos = FindVip()->GetPosition();
    report.m_Targets.push_back({FindVip()->m_hObject, 40});
    At(0).Say(MSG_CS_DAMAGE_AI, report);
    EXPECT_EQ(FindVip()->m_nHealth, health) << "of a grenade that was never thrown";
    ForgetMessages();
    At(0).TakeWeapon(3);
    At(0).Say(MSG_CS_THROWGRENADE,
              GAMEPROTO_CS_THROWGRENADE{.m_vPosition = At(0).Eyes(), .m_nWeaponId = report.m_nWeaponId});
    At(0).Say(MSG_CS_DAMAGE_AI, report);
    EXPECT_EQ(FindVip()->m_nHealth, health - 40);
    const auto notices =
        At(8).Heard<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO>(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].m_nHealth, health - 40);
}

TEST_F(VipEscape, TheVipShootsHuntersBeforeHim) {
    // The rotation turns him towards Moving0, so Anna stands 500 straight before him.
    BeginEscape(
        "GameStartPoint\n Name GameStartPointAIVip\n Pos 0 140 1700\n Rotation 0 180 0\n"
        "MapRegion\n Name Moving0\n Pos 0 100 1200\n Dims 100 100 100\n");
    MatchClient &anna = At(0), &ben = At(8);
    ForgetMessages();
    anna.StandAt(kNearVip);
    // Up to 30 s. It stops when she is dead, so that a second life can't add another death.
    for (int i = 0; i < 60 && anna.Character().IsAlive(); ++i) Run(0.5f);
    EXPECT_FALSE(anna.Character().IsAlive());
    EXPECT_TRUE(At(1).Character().IsAlive());
    EXPECT_GT(ben.CountHeard(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE), 2u);
    const auto deaths = ben.Heard<GAMEPROTO_SC_PLAYERDIE>(MSG_SC_PLAYERDIE);
    ASSERT_EQ(deaths.size(), 1u);
    // The VIP has no slot of a player, so his AI index stands for the attacker.
    EXPECT_EQ(deaths[0].m_nAttacker, FindVip()->GetAIIndex());
}

TEST_F(VipEscape, TheVipHasEscapedWhereHisBoatIs) {
    // The region lies where he starts, so he has escaped without taking a step or being roused.
    BeginEscape(std::string(kField) + "MapRegion\n Name EscapeVIP0\n Pos 0 100 1700\n Dims 100 100 100\n");
    Run(1);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(g_pRoundMgr->m_nRoundWinner, 1);
    EXPECT_EQ(RunToReport().m_nEscapeEvents[4], 1);
}

TEST_F(VipEscape, WhoHasEscapedIsntCaughtAnyMore) {
    // On his way from z 1700 to -500 he comes through the boat's region at 900.
    BeginEscape(
        "GameStartPoint\n Name GameStartPointAIVip\n Pos 0 140 1700\n"
        "AIMapPoint\n Name AIMapPoint0\n Pos 0 5 -500\n"
        "MapRegion\n Name Moving0\n Pos 0 100 1200\n Dims 100 100 100\n"
        "MapRegion\n Name EscapeVIP0\n Pos 0 100 900\n Dims 100 100 100\n");
    constexpr LTVector kBehindVip{600, 0, 1900};
    At(1).StandAt(kBehindVip);
    At(0).StandAt(kNearVip);
    // Goes on frame by frame, for 10 s at most, so that the shots follow the escape at once.
    // Hearing that he moves is forgotten, or the loop would end there.
    for (int i = 0; i < 600 && StagesHeardBy(At(8)).empty(); ++i) {
        Run(1.0f / 60);
        if (StagesHeardBy(At(8)) == std::vector<int>{kEscapeVipMoves}) ForgetMessages();
    }
    KillVip(At(1), kBehindVip);
    Run(1);
    // There is no kEscapeVipDead, although Carla has shot at him after his escape.
    EXPECT_EQ(StagesHeardBy(At(8)), (std::vector<int>{kEscapeVipEscaped, kEscapeRoundOver}));
    EXPECT_EQ(g_pRoundMgr->m_nRoundWinner, 1);
}

TEST_F(VipEscape, WhoeverAsksForTheVipIsToldOnceAndAlone) {
    BeginEscape();
    Run(2);
    ForgetMessages();
    // All fifty are asked before the next frame. The 2 s after them would bring any further answer
    // to light.
    for (int i = 0; i < 50; ++i)
        At(0).Say(MSG_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ,
                  GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ{.m_nAIIndex = FindVip()->GetAIIndex()});
    Run(2);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ADD), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ADD), 0u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO), 0u);
}

TEST_F(VipEscape, WhoWatchesFromTheBeginningKnowsTheHelicoptersWay) {
    BeginEscape(kField, 15);
    EXPECT_TRUE(GameRule_EscapeTeamMatch::GetInstance().m_KnowsWayPoints.test(15));
}

TEST_F(VipEscape, HisStepsAndShotsTakeNoMemory) {
    BeginEscape(
        "GameStartPoint\n Name GameStartPointAIVip\n Pos 0 140 1700\n Rotation 0 180 0\n"
        "AIMapPoint\n Name AIMapPoint0\n Pos 0 5 -500\n"
        "MapRegion\n Name Moving0\n Pos 0 100 1200\n Dims 100 100 100\n");
    MatchClient& anna = At(0);
    // This rouses him. Then she goes to z -900, beyond his goal at -500, so that he has her before
    // him as he walks.
    anna.StandAt(kNearVip);
    Run(0.2f);
    anna.StandAt({0, 0, -900});
    int taken = 0, steps = 0, hits = 0;
    for (int i = 0; i < 400 && anna.IsAlive(); ++i) {
        Run(0.05f);
        const LTVector place = FindVip()->GetPosition();
        const int health = anna.Character().m_nHealth;
        // An update besides those of Run, so that nothing but the VIP's own work is counted.
        const int needed = CountAllocations(engine, [] { FindVip()->Update(); });
        // The update that kills her is left out, as it does more than a step or a shot.
        if (anna.Character().m_bAlive) taken += needed;
        steps += FindVip()->GetPosition() != place;
        hits += anna.Character().m_nHealth != health;
    }
    EXPECT_EQ(taken, 0);
    // A VIP who stands idle would take no memory either, so he must have walked and hit her.
    EXPECT_GT(steps, 50);
    EXPECT_GT(hits, 1);
}

TEST_F(VipEscape, HuntersWhoNeverFindHimHaveLost) {
    BeginEscape();
    // Nobody goes near him or shoots, so the round ends by its time alone.
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nEscapeEvents[6], 1);
    EXPECT_EQ(report.m_nWinner, 1);
}

TEST_F(VipEscape, WhoComesLateSeesTheHelicopterAndNoDeadVip) {
    away = {9};
    BeginEscape();
    KillVip(At(0));
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(3);
    // The newcomer is told the present stage first, and not the ones before it.
    EXPECT_EQ(StagesHeardBy(At(9)).front(), kEscapeVipDead);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_HELICOPTER), 1u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_WAYPOINT), 2u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ADD), 0u);
}

TEST_F(VipEscape, WhoStillLoadsHearsAllWhenHeCanUseIt) {
    loading = {9};
    BeginEscape();
    At(9).FinishLoading();
    // Nothing is forgotten before this, so the 2 also covers the time of loading: the points
    // weren't sent early and then again.
    EXPECT_EQ(At(9).CountHeard(MSG_SC_ESCAPE_TEAMMATCH_WAYPOINT), 2u);
    EXPECT_EQ(StagesHeardBy(At(9)), (std::vector<int>{kEscapeWaiting}));
}

}  // namespace
