// Races by real clients on a field with a course of three gates.
#include "ai/level/flag_object.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/character_mgr.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/arcade/racing/rule.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/arcade.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "protocol/world_machines.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/match/match_player.h"
#include "tests/support/played_match.h"

namespace {

// The rule for races is chosen by Begin through the AI game type, win type 5 and this map
// together.
constexpr int kPiste = 38;
// The gates and the finish lie on one line at x 0, so riding the course means standing at z 300,
// 600, 900 and 1500. Gate1 alone has a bonus and a start point, at z 350, and both numbers return
// in the tests. The jump takes check boxes 3 to 4; at z -400 lie a second box of index 4 and one
// of index 5, which mustn't count for it.
constexpr std::string_view kCourse = R"(
GameStartPoint
    Name     Again
    Pos      0 90 350
CCheckPointVolume
    Name     Gate1
    Pos      0 90 300
    Dims     500 100 20
    CheckBonusPoint 100
    StartPoint5     Again
CCheckPointVolume
    Name     Gate2
    Pos      0 90 600
    Dims     500 100 20
CCheckPointVolume
    Name     Gate3
    Pos      0 90 900
    Dims     500 100 20
FinishLineVolume
    Name     Finish
    Pos      0 90 1500
    Dims     500 100 20
RacingBalanceTrick
    Name     Rail
    Pos      -1000 90 0
    Dims     2 2 2
    TrickIndex 1
    FailType 1
RacingSchanze
    Name     Jump
    Pos      1000 90 0
    Dims     100 0 0
    SchanzeIndex 2
    SubDimsStartIndex 3
    SubDimsEndIndex 4
RacingTrickCheckBox
    Name     Near
    Pos      1000 90 600
    Dims     100 0 0
    CheckBoxIndex 4
RacingTrickCheckBox
    Name     SecondOfItsIndex
    Pos      1000 90 -400
    Dims     100 0 0
    CheckBoxIndex 4
RacingTrickCheckBox
    Name     Other
    Pos      1000 90 -400
    Dims     100 0 0
    CheckBoxIndex 5
AIFlagObject
    Name     Flag
    Pos      0 90 -600
    Dims     80 90 80
)";

// Begins races on the course above and speaks for the racers. The helpers send what a client would
// send after a trick, while Rule and Gauge read the state of the server directly.
struct Racing : PlayedMatch {
    // Hides the Begin of PlayedMatch, hence the qualified call inside. More level objects can be
    // appended to the course as text.
    void Begin(std::initializer_list<int> slots = {8, 9, 10}, std::string_view more = {}) {
        PlayedMatch::Begin({.gameType = kGameTypeAI, .winType = 5, .users = Users(slots)},
                           std::string(kCourse) + std::string(more), kPiste);
    }
    /// Into his gate and on.
    void Ride(MatchClient& racer, float z) {
        // The volumes notice a racer only while the server runs, so he stays 0.3 seconds before
        // the test goes on.
        racer.StandAt({0, 0, z});
        Run(0.3f);
    }
    // The level must have an object of that name, since front() of an empty list is undefined.
    HOBJECT Object(const char* name) { return engine.objects.Named(name).front(); }
    // The cast isn't checked, so this may be called only after a race has begun.
    static CGameRuleAIRacing& Rule() { return static_cast<CGameRuleAIRacing&>(RuleObject<CGameRuleAIRacing>()); }
    static int Gauge(const MatchClient& racer) { return Rule().RacingHook75(&racer.Character()); }

    void PassRail(MatchClient& racer, bool high) {
        racer.Say(MSG_CS_RACINGMODE_BALANCETRICK_PASS, GAMEPROTO_CS_RACINGMODE_BALANCETRICK_PASS{
                                                           .m_hTrick = Object("Rail"), .m_nIndex = 1, .m_bHigh = high});
    }
    void PassJump(MatchClient& racer) {
        racer.Say(MSG_CS_RACINGMODE_SCHANZE_PASS,
                  GAMEPROTO_CS_RACINGMODE_SCHANZE_PASS{.m_hTrick = Object("Jump"), .m_nIndex = 2});
    }
    // The default of 0.2 is a value that the server accepts; with 0.25 the boost is refused even
    // with a full gauge.
    void StartBoost(MatchClient& racer, float sign = 0.2f) {
        racer.Say(MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START,
                  GAMEPROTO_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START{.m_fSign = sign});
    }
};

TEST_F(Racing, FirstOneAtTheFinishEndsItForAll) {
    Begin();
    MatchClient &anna = At(8), &ben = At(9);
    // Four rides bring three messages about points, because the last one goes through Gate1 again.
    for (const float z : {300.f, 600.f, 900.f, 300.f}) Ride(anna, z);  // a gate counts once
    Ride(ben, 300);
    const auto points = anna.Heard<GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD>(MSG_SC_RACINGMODE_GAMEPOINT_ADD);
    ASSERT_EQ(points.size(), 3u);
    EXPECT_EQ(points[0].m_nChange, 200) << "100 points, twenty times for three players, shown in tenths";

    // Whoever finishes too early is thrown out, so the race is brought to 150 seconds after its
    // start. If 12 seconds have gone by, 138 are run.
    Run(150 - static_cast<float>(g_pServer->Milliseconds() - Rule().m_nStartTime) / 1000);
    ForgetMessages();
    Ride(anna, 1500);
    // He crosses the line as well, but hears of one finish only, that of the winner.
    Ride(ben, 1500);
    EXPECT_EQ(ben.Heard<GAMEPROTO_SC_FINISH_RACING>(MSG_SC_FINISH_RACING).size(), 1u);
    EXPECT_EQ(anna.Character().m_pWeapon->m_nWeaponId, kCarriedWeapon);
    EXPECT_NE(ben.Character().m_pWeapon->m_nWeaponId, kCarriedWeapon);

    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nModeUserNumber, room.users[8].number);
    EXPECT_EQ(report.m_nAILevel, 2) << "the last gate is the finish";
    EXPECT_EQ(report.m_nAIRounds[8], 2);
    // Ben has passed Gate1 alone. Anna's three gates count as 2, the highest level of this course.
    EXPECT_EQ(report.m_nAIRounds[9], 1);
    EXPECT_GT(report.m_nAIReward[8], report.m_nAIReward[9]);
    EXPECT_EQ(anna.CountHeard(MSG_SC_GAMEEND), 1u);
    ForgetMessages();
    // A racer who arrives after the end changes nothing: no second finish and no second end are
    // told.
    Ride(At(10), 1500);
    Run(6);
    EXPECT_EQ(ben.CountHeard(MSG_SC_FINISH_RACING) + ben.CountHeard(MSG_SC_GAMEEND), 0u) << "it is over";
}

TEST_F(Racing, IsReportedWhenEverybodyLeaves) {
    Begin({8, 9});
    for (const float z : {300.f, 600.f}) Ride(At(8), z);
    Ride(At(9), 300);
    // The furthest racer leaves first. The level of the report still comes from his two gates,
    // though the last one to leave has passed only one.
    At(8).Leave();
    Run(1);
    At(9).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nAIRounds[9], 1);
    EXPECT_EQ(report.m_nAILevel, 2) << "as far as anybody has come";
    // Nobody has finished, so no user number stands as the winner's.
    EXPECT_EQ(report.m_nModeUserNumber, -1);
}

TEST_F(Racing, SaysWhoRidesWhat) {
    constexpr int kGoldSnowboardItem = 178, kBikeItem = 179;
    auto users = Users({8, 9, 10});
    users[8].clothes = {10, kGoldSnowboardItem};
    users[9].clothes = {kBikeItem};
    PlayedMatch::Begin({.gameType = kGameTypeAI, .winType = 5, .users = users}, kCourse, kPiste);
    Rule().StartMatch();
    const auto told = At(10).Heard<GAMEPROTO_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO>(
        MSG_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO);
    ASSERT_EQ(told.size(), 1u);
    // Two of the three ride something, but only the snowboard is in this list; the bike shows in
    // GetVehicle alone.
    ASSERT_EQ(told[0].m_Items.size(), 1u);
    EXPECT_EQ(std::tuple(told[0].m_Items[0].m_nPlayer, told[0].m_Items[0].m_nEffect, told[0].m_Items[0].m_nItem),
              std::tuple(8, 93, kGoldSnowboardItem));
    EXPECT_EQ(GetVehicle(*GetUserInfoSlot(8)), kGoldSnowboard);
    EXPECT_EQ(GetVehicle(*GetUserInfoSlot(9)), kBike);
    EXPECT_EQ(GetVehicle(*GetUserInfoSlot(10)), kNoVehicle);
}

TEST_F(Racing, WhoArrivesTooEarlyIsSentAway) {
    Begin({8, 9});
    // Two racers give 10, where the three of a full race give 20.
    EXPECT_EQ(Rule().GetBonusPerPlayerNum(), 10);
    // Only seconds after the start, far short of the 150 at which the other tests finish. The race
    // goes on without him.
    Ride(At(8), 1500);
    EXPECT_TRUE(At(8).WasThrownOut());
    EXPECT_FALSE(Rule().CheckGameOver());
    EXPECT_EQ(Rule().GetBonusPerPlayerNum(), 10) << "one has gone, and counts still";
}

TEST_F(Racing, DeadStartAgainBehindTheirLastGate) {
    Begin();
    MatchClient& anna = At(8);
    const LTVector start = anna.Feet();
    Ride(anna, 300);
    // She dies well before the gate, at z 0, so coming back at 350 shows that the gate decides and
    // not the place of death.
    Ride(anna, 0);
    anna.Character().OnDeath(nullptr, {});
    Run(0.1f);
    for (int i = 0; i < 60 && !anna.IsAlive(); ++i) Run(1);
    EXPECT_NEAR(anna.Feet().z, 350, 1);
    MatchClient& ben = At(9);
    const LTVector place = ben.Feet();
    ben.Character().OnDeath(nullptr, {});
    Run(0.1f);
    for (int i = 0; i < 60 && !ben.IsAlive(); ++i) Run(1);
    EXPECT_EQ(ben.Feet(), place) << "he has passed none";
    // Had she begun at 350, the check above would prove nothing.
    EXPECT_NE(start.z, 350);
}

TEST_F(Racing, WhoHasNoLifeLeftWaitsLikeTheOthers) {
    Begin();
    GetRoomInfo()->fRespawnTime = 3;
    // Only slot 8 has no life left. Both are dead after 2.5 seconds and back after 3.5, so the
    // respawn time of 3 holds for either.
    At(8).Character().m_nBaseLife = 0;
    for (const int slot : {8, 9}) At(slot).Character().OnDeath(nullptr, {});
    Run(2.5f);
    EXPECT_FALSE(At(8).IsAlive() || At(9).IsAlive());
    Run(1);
    EXPECT_TRUE(At(8).IsAlive() && At(9).IsAlive());
}

TEST_F(Racing, JumpStandsThrowWhoStandsOnThem) {
    Begin({8, 9}, "JumpStand\n Name Stand\n Pos 2000 90 0\n Dims 100 100 100\n StandIndex 1\n");
    MatchClient& anna = At(8);
    // Asks for the stand and returns how often a throw has been told so far; the count isn't
    // cleared in between.
    const auto ask = [&] {
        anna.Say(MSG_CS_JUMPSTAND_TRY_USE, GAMEPROTO_CS_JUMPSTAND_TRY_USE{.m_hStand = Object("Stand")});
        return anna.CountHeard(MSG_SC_JUMPSTAND_USE);
    };
    EXPECT_EQ(ask(), 0u);
    anna.StandAt({2000, 0, 0});
    Run(0.3f);
    EXPECT_EQ(ask(), 1u);
}

TEST_F(Racing, TricksPayOnceAndKillWhoWasElsewhere) {
    Begin();
    MatchClient &anna = At(8), &ben = At(9), &carla = At(10);
    anna.StandAt({-1000, 0, 203});  // the box and 200 around it
    PassRail(anna, true);
    EXPECT_EQ(Gauge(anna), 100);
    ben.StandAt({-1000, 0, 0});
    PassRail(ben, false);
    EXPECT_EQ(Gauge(ben), 0) << "this one pays only its high form";
    EXPECT_TRUE(ben.Character().m_bAlive);
    // The low form paid nothing, but it was a use of the rail all the same, so the next one kills
    // him.
    PassRail(ben, true);
    EXPECT_FALSE(ben.Character().m_bAlive) << "a second time";

    // Near has index 4, within the jump's range of 3 to 4. The jump pays 80 on top of the 100 from
    // the rail.
    anna.StandAt({1000, 0, 600});  // in a check box of the jump
    PassJump(anna);
    EXPECT_EQ(Gauge(anna), 180);
    // Index 5 is outside the range, and of two boxes with index 4 only the first serves. Claiming
    // the jump from here is deadly.
    carla.StandAt({1000, 0, -400});  // in the box of another trick, and in the second one of an index
    PassJump(carla);
    EXPECT_FALSE(carla.Character().m_bAlive);

    // The next match in this world knows nothing of it.
    Rule().StartMatch();
    // She has used the jump in the match before, so surviving here shows that the start has
    // cleared it.
    anna.StandAt({1000, 0, 0});
    PassJump(anna);
    EXPECT_TRUE(anna.Character().m_bAlive);
}

TEST_F(Racing, WhomADeathHasThrownBackMayRideTheSameTricks) {
    Begin();
    MatchClient& anna = At(8);
    anna.StandAt({-1000, 0, 0});
    PassRail(anna, true);
    // Death forgets which tricks were ridden but not which were paid: the rail can be ridden
    // again, and the gauge stays at 100.
    anna.Character().OnDeath(nullptr, {});
    Run(0.1f);
    RunUntil([&] { return anna.IsAlive(); });
    anna.StandAt({-1000, 0, 0});
    PassRail(anna, true);
    EXPECT_TRUE(anna.Character().m_bAlive);
    EXPECT_EQ(Gauge(anna), 100) << "it pays once";
    PassRail(anna, true);
    EXPECT_FALSE(anna.Character().m_bAlive) << "a second time in this life";
}

TEST_F(Racing, FlagsCountForWhoIsThere) {
    Begin();
    MatchClient& anna = At(8);
    const auto pass = [&](float z) {
        // Always names slot 9 and claims the given place, while the server goes by the sender and
        // by where she really is.
        anna.Say(MSG_CS_AI_FLAGOBJ_PASS,
                 GAMEPROTO_CS_AI_FLAGOBJ_PASS{.m_hObject = Object("Flag"), .m_nPlayer = 9, .m_vPosition = {0, 90, z}});
        return Gauge(anna);
    };
    // The flag stands at z -600 and its reach is 100: from -499 it is 101 away, from -500 exactly
    // 100.
    anna.StandAt({0, 0, -499});
    EXPECT_EQ(pass(-600), 0) << "he is 101 away";
    anna.StandAt({0, 0, -500});
    // Her own place is right now, but the claimed point lies outside the flag's box, so nothing is
    // paid yet.
    EXPECT_EQ(pass(-500), 0) << "beside it";
    EXPECT_EQ(pass(-600), 100);
    // The same flag a second time adds nothing.
    EXPECT_EQ(pass(-600), 100);
    EXPECT_EQ(Gauge(At(9)), 0) << "whom he names";
}

TEST_F(Racing, FullGaugeIsGoodForSixSeconds) {
    Begin();
    MatchClient &anna = At(8), &ben = At(9);
    CGameRuleAIRacing& rule = Rule();
    const HOBJECT object = anna.Character().m_hObject;
    // Ten short of the full 600, so the boost is refused with a message to her client.
    rule.RacingHook73(object, 590, kSkiJump);
    StartBoost(anna);
    EXPECT_FALSE(rule.RacingHook74(&anna.Character()));
    EXPECT_EQ(anna.CountHeard(MSG_SC_RACINGMODE_TRICKGAUGE_BOOSTING_START_NACK), 1u);
    // 590 and 80 would make 670, but the gauge stops at 600.
    rule.RacingHook73(object, 80, kSkiJump);
    EXPECT_EQ(Gauge(anna), 600);
    StartBoost(anna, 0.25f);
    EXPECT_FALSE(rule.RacingHook74(&anna.Character()));
    StartBoost(anna);
    // The boost still runs at 5.9 seconds and is over at 6.1. Its start and its end are both told
    // to the others, which makes two messages for Ben.
    Run(5.9f);
    EXPECT_TRUE(rule.RacingHook74(&anna.Character()));
    Run(0.2f);
    EXPECT_FALSE(rule.RacingHook74(&anna.Character()));
    EXPECT_EQ(Gauge(anna), 0);
    EXPECT_EQ(ben.CountHeard(MSG_SC_RACINGMODE_BOOSTING_NOTIFY), 2u);
    Run(3.5f);
    EXPECT_FALSE(anna.WasThrownOut()) << "nothing comes through from her";
    // Her client owed a word that the boost has ended. The check comes with her next movement, so
    // she is thrown out here and not during the silence before.
    anna.StandAt(anna.Feet());
    Run(0.1f);
    EXPECT_TRUE(anna.WasThrownOut()) << "his client has never ended it";

    rule.RacingHook73(ben.Character().m_hObject, 600, kSkiJump);
    StartBoost(ben);
    // A death in the middle of the boost ends it on the server, so his client owes nothing
    // afterwards.
    ben.Character().OnDeath(nullptr, {});
    Run(10);
    EXPECT_FALSE(ben.WasThrownOut()) << "his death has ended it";
}

// The zones lie at x 1500, away from the gates, one every 200 along z from -300 to 500. The storm
// stands apart at 900, 800 and leads from StormBase up to StormEnd, 300 further along z and 300
// high.
constexpr std::string_view kZones = R"(
RacingSpeedVolume
    Name         Slope
    Pos          1500 90 -300
    Dims         200 100 20
    CourseSpeed  1.5
CameraAngleVolume
    Name         Bend
    Pos          1500 90 -100
    Dims         200 100 20
    UpDownAngle  10
    LeftRightAngle -20
CameraVolume
    Name         View
    Pos          1500 90 100
    Dims         200 100 20
    Index        1
    LinkedCamera Again
SkyBoxChangeVolume
    Name         Dusk
    Pos          1500 90 300
    Dims         200 100 20
    SkyBoxIndex  2
    PostProcessorName Evening
InfiniteBoostingRange
    Name         Sprint
    Pos          1500 90 500
    Dims         200 100 20
TwisterVolume
    Name              Storm
    Pos               900 100 800
    Dims              80 100 80
    Index             1
    StartInfoObj      StormRise
    EndInfoObj        StormRise
TwistVolumeInfo
    Name              StormRise
    MoveTime          2000
    StartNode         StormBase
    EndNode           StormEnd
SLNode
    Name              StormBase
    Pos               900 0 800
    Type              TwisterWayPoint
    Index             1
    NextNode          StormEnd
SLNode
    Name              StormEnd
    Pos               900 300 1100
    Type              TwisterWayPoint
    Index             2
)";

TEST_F(Racing, ZonesOfTheCourseChangeWhatHisClientShows) {
    Begin({8, 9}, kZones);
    MatchClient &anna = At(8), &ben = At(9);
    const auto rideThrough = [&] {
        ForgetMessages();
        // The last stop, at 700, is in no zone, so she has left each of them when the ride ends.
        for (const float z : {-300.f, -100.f, 100.f, 300.f, 500.f, 700.f}) {
            anna.StandAt({1500, 0, z});
            Run(0.3f);
        }
    };
    // The second pass repeats everything in the same world, which works only if StartMatch clears
    // what the zones remember of her.
    for (const int match : {1, 2}) {
        SCOPED_TRACE(match);
        rideThrough();
        EXPECT_EQ(anna.CountHeard(MSG_SC_RACING_SPEED), 1u);
        const auto angles = anna.Heard<GAMEPROTO_SC_CAMERAANGLE_TOUCH>(MSG_SC_CAMERAANGLE_TOUCH);
        ASSERT_EQ(angles.size(), 1u);
        EXPECT_EQ(angles[0].m_nLeftRight, -20);
        EXPECT_EQ(anna.CountHeard(MSG_SC_CAMERAANGLE_UNTOUCH), 1u);
        EXPECT_EQ(anna.CountHeard(MSG_SC_SKYBOXCHANGE_EVENT_NOTIFY), 1u);
        EXPECT_EQ(anna.CountHeard(MSG_SC_RACINGMODE_TRICKGAUGE_INFINITE), 1u);
        // The camera volume is told to Ben too, while speed and sky are told to her alone.
        EXPECT_EQ(ben.CountHeard(MSG_SC_CAMERA_VOLUME_START), 1u);
        EXPECT_EQ(ben.CountHeard(MSG_SC_RACING_SPEED) + ben.CountHeard(MSG_SC_SKYBOXCHANGE_EVENT_NOTIFY), 0u);
        // Speed and camera angle serve her once in a match; the sky changes again on each ride.
        rideThrough();
        EXPECT_EQ(anna.CountHeard(MSG_SC_RACING_SPEED) + anna.CountHeard(MSG_SC_CAMERAANGLE_TOUCH), 0u) << "once";
        EXPECT_EQ(anna.CountHeard(MSG_SC_SKYBOXCHANGE_EVENT_NOTIFY), 1u);

        // The endless zone lets the boost outlast the usual six seconds: it still runs after ten.
        StartBoost(anna);
        Run(10);
        EXPECT_TRUE(Rule().RacingHook74(&anna.Character())) << "without end";
        EXPECT_FALSE(anna.WasThrownOut());
        const auto enter = [&](int course, int value) {
            anna.Say(MSG_CS_TWISTER_COURSE_START_REQ,
                     GAMEPROTO_CS_TWISTER_COURSE_START_REQ{.m_nCourse = static_cast<std::uint8_t>(course),
                                                           .m_nValue = static_cast<std::uint8_t>(value),
                                                           .m_vPosition = {-900, 0, -800}});
        };
        enter(5, 8);
        EXPECT_EQ(ben.CountHeard(MSG_SC_TWISTER_COURSE_START_ACK), 0u) << "only into what there is";
        // Sent while she still stands at 1500, 700, far from the place that the request names, so
        // it gets no answer. Of three requests only the last one is told to Ben.
        enter(1, 77);
        anna.StandAt({-900, 0, -800});
        enter(1, 8);
        EXPECT_EQ(ben.CountHeard(MSG_SC_TWISTER_COURSE_START_ACK), 1u) << "it has to be near";
        // Ends the endless boost as well; otherwise the next pass would begin with it.
        Rule().StartMatch();
        EXPECT_FALSE(Rule().RacingHook74(&anna.Character()));
    }
}

TEST_F(Racing, ZonesServeEachRacerOnce) {
    Begin({8, 9}, kZones);
    MatchClient& anna = At(8);
    const auto rideThrough = [&] {
        ForgetMessages();
        for (const float z : {-300.f, -100.f, 100.f}) {
            anna.StandAt({1500, 0, z});
            Run(0.3f);
        }
        return std::pair(anna.CountHeard(MSG_SC_RACING_SPEED), anna.CountHeard(MSG_SC_CAMERAANGLE_TOUCH));
    };
    EXPECT_EQ(rideThrough(), std::pair(std::size_t{1}, std::size_t{1}));
    // Unlike the tricks, the zones aren't given back by a death: the second ride brings neither
    // message.
    anna.Character().OnDeath(nullptr, {});
    Run(0.1f);
    RunUntil([&] { return anna.IsAlive(); });
    EXPECT_EQ(rideThrough(), std::pair(std::size_t{0}, std::size_t{0})) << "also in his next life";
}

/// The movement checks leave him alone there, and nowhere else.
TEST_F(Racing, CarriesWhoIsThereAlongItsOwnWays) {
    Begin({8}, kZones);
    MatchClient& anna = At(8);
    auto& player = dynamic_cast<CPlayerObj&>(anna.Character());
    // The twister's point is StormEnd, where its way ends, not where she boards it.
    const LTVector twister{900, 300, 1100}, rail{-1000, 90, 0}, elsewhere{0, 90, -3000};
    const auto ask = [&](const LTVector& from, bool forTrick, const LTVector& place) {
        // Clears the carry of the last question, so an answer can't come from an earlier ride.
        // Then she is placed and asks either for the trick or for the twister.
        EndCarry(player);
        Run(1.1f);
        // The points are at the height of a character's middle, 90 above his feet.
        anna.StandAt(from - LTVector{0, 90, 0});
        MessageWriter trick = Pack(MSG_SC_RACINGMODE_USER_TRICK_RIDE);
        trick.WriteBits(1, 1);
        if (forTrick)
            anna.Say(trick);
        else
            anna.Say(
                MSG_CS_TWISTER_COURSE_START_REQ,
                GAMEPROTO_CS_TWISTER_COURSE_START_REQ{.m_nCourse = 1, .m_nValue = anna.Slot(), .m_vPosition = from});
        return IsCarriedAt(player, place);
    };
    EXPECT_TRUE(ask({900, 90, 800}, false, twister));
    // Being carried excuses only the places on that way, and a request made from elsewhere starts
    // no carry at all.
    EXPECT_FALSE(ask({900, 90, 800}, false, elsewhere));
    EXPECT_FALSE(ask(elsewhere, false, elsewhere));
    EXPECT_TRUE(ask(rail, true, rail));
    EXPECT_FALSE(ask(rail, true, elsewhere));
    EXPECT_FALSE(ask(elsewhere, true, elsewhere));
    EXPECT_TRUE(ask(rail, true, rail));
    Run(10);
    EXPECT_FALSE(IsCarriedAt(player, rail)) << "it has an end";
}

TEST_F(Racing, WhoComesLateIsSentAwayAndCannotWin) {
    Begin();
    engine.ReceiveFromServerApp(host::OrderLateUser(
        room, 11, {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}}));
    const HCLIENT late = Join("late");
    Send(late, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    EXPECT_EQ(MatchFixture::Heard(late, MSG_SC_RACINGMODE_LOADING_DELAY).size(), 1u);
    // Past the 150 seconds, so it can't be an early arrival that keeps the latecomer's finish from
    // ending the race.
    Run(151);
    Rule().TouchFinishLine(g_pCharacterMgr->GetCharacter(11)->m_hObject);
    EXPECT_FALSE(Rule().CheckGameOver());
    // The server tells him of the delay first, and the connection ends once his client has
    // answered.
    Send(late, Pack(MSG_CS_RACINGMODE_LOADING_DELAY_ACK));
    Run(0.1f);
    EXPECT_FALSE(engine.IsConnected(late));
}

TEST_F(Racing, LateOneHasNotPassedTheGatesOfWhomHeReplaces) {
    Begin();
    // Slot 10 gets two gates before its owner leaves; the newcomer takes the same slot and must be
    // reported with none.
    for (const float z : {300.f, 600.f}) Ride(At(10), z);
    At(10).Leave();
    Run(1);
    engine.ReceiveFromServerApp(host::OrderLateUser(
        room, 10, {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}}));
    const HCLIENT late = Join("late");
    Send(late, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    // Lets slot 8 finish in earnest, since the report comes only with a race that is over.
    Run(150);
    Ride(At(8), 1500);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nUserNumber[10], 500);
    EXPECT_EQ(report.m_nAIRounds[10], 0);
}

TEST_F(Racing, MonstersGoOffUnderWhoRunsIntoThem) {
    Begin({8, 9}, "AIRespawnPoint\n Name AIRespawnPoint1\n Pos -1500 90 1500\n");
    MatchClient &anna = At(8), &ben = At(9);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    // Monsters appear some time after the start, so up to 30 seconds are given for the first one.
    for (int i = 0; i < 30 && monsters.empty(); ++i) Run(1);
    ASSERT_FALSE(monsters.empty());
    AIServerObjectBase& monster = *monsters.begin()->second;
    const auto collide = [&](int player) {
        anna.StandAt(monster.GetPosition() - LTVector{50, 90, 0});
        anna.Say(MSG_CS_AI_COLLISION,
                 GAMEPROTO_CS_AI_COLLISION{
                     .m_hObject = monster.m_hObject, .m_nPlayer = player, .m_vPosition = monster.GetPosition()});
    };
    ForgetMessages();
    // Ben is close to the monster as well, so the first report fails only because Anna sends it in
    // his name.
    ben.StandAt(monster.GetPosition() - LTVector{0, 90, 50});
    collide(9);
    EXPECT_TRUE(monster.IsAlive()) << "he speaks for himself alone";
    collide(8);
    EXPECT_FALSE(monster.IsAlive());
    const auto points = anna.Heard<GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD>(MSG_SC_RACINGMODE_GAMEPOINT_ADD);
    // Other points may be told too, so the one of kind 4 is looked for by its kind and not by its
    // position.
    const auto combo = std::ranges::find(points, 4, &GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD::m_nKind);
    ASSERT_NE(combo, points.end());
    EXPECT_EQ(combo->m_nChange, 1);
}

TEST_F(Racing, CamerasOfTheDeadPushNoMonsters) {
    Begin({8, 9}, "AIRespawnPoint\n Name AIRespawnPoint1\n Pos -1500 90 1500\n");
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    for (int i = 0; i < 30 && monsters.empty(); ++i) Run(1);
    ASSERT_FALSE(monsters.empty());
    AIServerObjectBase& monster = *monsters.begin()->second;
    MatchClient& anna = At(8);
    // The dead camera goes first and must leave the monster where it is; the same three steps by a
    // living racer must move it.
    for (const bool lives : {false, true}) {
        anna.Character().m_bAlive = lives;
        // Read anew for each case, so both approaches begin 90 away from where the monster is now.
        const LTVector place = monster.GetPosition();
        for (const float distance : {90.0f, 60.0f, 40.0f})
            anna.Say(MSG_CS_VELANDROT,
                     GAMEPROTO_CS_VELANDROT{.m_vPosition = place - LTVector{distance, 0, 0}, .m_nInterval = 10});
        EXPECT_EQ(VectorDistance(monster.GetPosition(), place) > 1, lives);
    }
}

struct SampleRace : MatchPlayer {};

/// In the world that is there, and in a new one.
TEST_F(SampleRace, GoesAgainLikeTheFirst) {
    // One server plays all the races, so whatever a race leaves behind could show in the next one.
    StartServer(kGameTypeAI);
    const std::vector<std::string> first = PlayToEnd("racing", true);
    EXPECT_TRUE(std::ranges::any_of(first, [](const auto& line) { return line.ends_with(" wins the race."); }));
    EXPECT_TRUE(std::ranges::none_of(first, [](const auto& line) { return line.ends_with(" dies."); }))
        << "somebody wasn't believed to have done a trick";
    // Two races go on in the world that is there, then one loads it anew. Each has to tell the
    // same story as the first, so neither leftovers nor a fresh load may change the course of
    // events.
    for (const bool loadsWorld : {false, false, true}) {
        SCOPED_TRACE(loadsWorld);
        ExpectSameStory(PlayToEnd("racing", loadsWorld), first);
    }
}

}  // namespace
