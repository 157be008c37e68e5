/*
 * Checks where a player may be, with regard to walls, jump height, flight, hovering, the box of
 * the level and the ground, and puts honest players through the same checks. The first fixture
 * mostly calls the checks directly, with one player who is judged and a second who answers about
 * him. The later ones send position messages through a running match, where an accusation shows as
 * a reported or removed character. They copy the shared options and write them back at the end. A
 * player's record lasts through a test, so it has to be cleared between cases.
 */
#include "character/character_mgr.h"
#include "protocol/cheat.h"
#include "protocol/movement.h"
#include "protocol/weapon.h"
#include "protocol/world_machines.h"
#include "tests/cheat/cheat_fixture.h"
#include "tests/support/allocations.h"
#include "tests/support/gun_field.h"
#include "tests/support/played_match.h"
#include "tests/support/strict_warps.h"
#include "world/mounted_object.h"
#include "world/sub_zone.h"

#include <deque>
#include <numbers>
#include <random>

namespace {

struct UserPosition : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch, Room());
        option = &Activate<CCheckUserPositionHackOption>();
        option->m_HostCheckMatchType = {kGameTypeTeamMatch};
        option->m_fBoxScale = 10;
        option->m_fMaxStandOnDistance = 20;
        option->m_fMaxNormalJumpHeight = 100;
        option->m_nMaxFlyPacketCount = 50;
        player = &AddBody(0, {});
        checker = &AddBody(1, {0, 0, 500});
        Start();
    }
    // Cases in one test share the player, so his counters and his start on the floor are set back
    // here.
    void Start() {
        CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
        HackCheckUserPosition::InitPlayer(player);
        HackCheckUserPosition::ResetRecord(player, 1);
        info.m_nOffences = info.m_nWallPasses = info.m_nLevitations = 0;
        info.m_bLevitating = false;
        HackCheckUserPosition::SetRespawnPosition(player, {0, kHalfHeight, 0});
    }
    /// The middle of the body is half of it higher.
    void Report(float x, float height) {
        HackCheckUserPosition::PushPosition(player, {x, height + kHalfHeight, 0});
        g_pServer->SetPosition(player->m_hObject, {x, height + kHalfHeight, 0});
    }
    int Offences() const { return player->m_UserPositionHackInfo.m_nOffences; }

    CCheckUserPositionHackOption* option = nullptr;
    Fighter* player = nullptr;
    Fighter* checker = nullptr;
};

}  // namespace

// The body at 200 is passed without a count. The room's wall lies between 480 and 560, so only the
// last step goes through something that counts.
TEST_F(UserPosition, OnlyWallsAreInTheWay) {
    AddBody(2, {200, 0, 0});  // somebody stands there
    for (const float x : {100.0f, 200.0f, 300.0f, 480.0f}) Report(x, 0);
    EXPECT_EQ(player->m_UserPositionHackInfo.m_nWallPasses, 0);
    Report(560, 0);
    EXPECT_EQ(player->m_UserPositionHackInfo.m_nWallPasses, 1);
}

TEST_F(UserPosition, JumpsAndFlightsEndAtTheirLimits) {
    // The loop starts at 1, so 51 and 52 stand for 50 and 51 reports in the air, and only the
    // latter exceeds the 50 allowed. At 90 he is below the jump limit of 100, so it is the
    // duration alone that is judged.
    const struct {
        float height;
        int reports;
        int offences;
    } cases[] = {{100, 10, 0}, {100.5f, 2, 1}, {90, 51, 0}, {90, 52, 1}};
    for (const auto& [height, reports, offences] : cases) {
        Start();
        Report(0, 0);
        Report(0, 0.5f);
        player->m_UserPositionHackInfo.m_bOnGround = false;
        player->m_UserPositionHackInfo.m_fTakeOffHeight = kHalfHeight;
        for (int i = 1; i < reports; ++i) Report(0, height);
        EXPECT_EQ(Offences(), offences) << height << " x " << reports;
    }
}

TEST_F(UserPosition, JumpsInZonesFollowTheirGravity) {
    option->m_bKickUser = true;
    option->m_fSubGravityValue = 1;
    g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), {.objectType = ObjectType::Volume, .containerCode = 19});
    // Half the gravity allows twice the height: 100 becomes 200, so 199 passes and 201 doesn't. A
    // jump rate of 1.5 makes it 150, and without gravity 500 is allowed too. In a volume that is
    // no zone the plain 100 holds, even at gravity 0.
    const struct {
        float gravity, height;
        int subCode;  // 0 for no offence
        float jumpRate = 1;
        bool isOtherVolume = false;
    } cases[] = {{-1700, 101, 11},      {-850, 199, 0},         {-850, 201, 11},       {0, 500, 0},
                 {-1700, 149, 0, 1.5f}, {-1700, 151, 11, 1.5f}, {0, 101, 11, 1, true}, {0, 99, 0, 1, true}};
    for (const auto& [gravity, height, subCode, jumpRate, isOtherVolume] : cases) {
        Start();
        player->m_bHackReported = false;
        player->m_KickInfo = {};
        player->m_tCurrentRegion->m_vGravity = {0, gravity, 0};
        player->m_tCurrentRegion->m_fJumpHeightRate = jumpRate;
        player->m_tCurrentRegion->m_bNoZone = isOtherVolume;
        player->m_UserPositionHackInfo.m_bOnGround = false;
        player->m_UserPositionHackInfo.m_fTakeOffHeight = kHalfHeight;
        g_pServer->SetPosition(player->m_hObject, {});
        HackCheckUserPosition::PushPosition(player, {0, height + kHalfHeight, 0});
        EXPECT_EQ(player->m_KickInfo.m_nSubCode, subCode) << gravity << ", " << height;
    }
}

TEST_F(UserPosition, SkippedDetectionsDontCount) {
    // The four skipped ones are the report from the floor and three at 150, so the next at that
    // height, over the limit of 100, is the first to count.
    HackCheckUserPosition::SetSkipCount(player, 4);
    Report(0, 0);
    player->m_UserPositionHackInfo.m_bOnGround = false;
    player->m_UserPositionHackInfo.m_fTakeOffHeight = kHalfHeight;
    for (int i = 0; i < 3; ++i) Report(0, 150);
    EXPECT_EQ(Offences(), 0);
    Report(0, 150);
    EXPECT_EQ(Offences(), 1);
}

TEST_F(UserPosition, OnlyTheCheckersAnswersCount) {
    for (CPlayerObj* const each : {player, checker}) {
        each->m_UserPositionHackInfo.m_bClientCheck = true;
        each->m_UserPositionHackInfo.m_bHostCheck = false;
    }
    option->m_fMaxNanoJumpHeight = 1;
    option->m_nNonGravityZoneMaxFlyPacketCount = 1;
    const auto answer = [&](CPlayerObj* from, std::uint8_t about) {
        HackCheckUserPosition::OnHackAck(from, MSG_CS_FLY_HACK_ACK, about);
    };
    // Four answers, and only the last one counts: he can't answer for himself, slot 5 holds
    // nobody, and one who is watching isn't judged.
    answer(player, 0);
    answer(checker, 5);
    player->m_Talk.isWatching = true;
    answer(checker, 0);
    player->m_Talk.isWatching = false;
    EXPECT_EQ(Offences(), 0);
    answer(checker, 0);
    EXPECT_EQ(Offences(), 1);

    KickUserPosition(player, MSG_CS_DZCC_CLIENT_ACK, 0, 32);
    EXPECT_TRUE(player->IsAlive());
    const auto tellBox = [](CPlayerObj* who, float size) {
        HackCheckUserPosition::OnDamageZoneBox(
            who, {.m_vMin = {-size, -size, -size}, .m_vMax = {size, size, size}, .m_nVersion = 3});
    };
    player->m_UserPositionHackInfo.m_vPosition = {500, 0, 0};
    tellBox(player, 1000);
    KickUserPosition(checker, MSG_CS_DZCC_CLIENT_ACK, 0, 32);
    EXPECT_TRUE(player->IsAlive() && !player->m_bHackReported) << "he is where his own client lets him go";
    tellBox(player, 400);
    KickUserPosition(checker, MSG_CS_DZCC_CLIENT_ACK, 0, 0);
    EXPECT_TRUE(player->m_bHackReported) << "without a limit the first answer does";
}

TEST_F(UserPosition, HoversNoLongerThanAllowed) {
    option->m_nLevitationCheckCount = 10;
    // The same report over and over: neither height nor vertical speed changes, which is what
    // hovering looks like.
    const GAMEPROTO_CS_VELANDROT report{.m_vPosition = {0, 500, 0}, .m_vReference = {0, 1, 0}, .m_bMoveState = true};
    const auto hover = [&](int reports) {
        Start();
        player->m_UserPositionHackInfo.m_fLastHeight = player->m_UserPositionHackInfo.m_fLastVerticalSpeed = 0;
        player->m_UserPositionHackInfo.m_nSameHeight = player->m_UserPositionHackInfo.m_nSameSpeed = 0;
        // Runs once more than asked for, as the first report only gives the others something to
        // compare with. So 10 makes ten equal ones, within the limit, and 11 one too many.
        for (int i = 0; i <= reports; ++i) HackCheckUserPosition::CheckLevitation(player, report);
        return Offences() > 0;
    };
    EXPECT_FALSE(hover(10));
    EXPECT_TRUE(hover(11));
    player->m_bSuperJump = true;
    EXPECT_FALSE(hover(11));

    struct Passenger : Fighter {
        bool IsAlwaysFalse189() override { return true; }
    };
    player = &Add<Passenger>(0, 0);
    EXPECT_TRUE(hover(11));
    GetRoomInfo()->nGameType = kGameTypeAI;
    EXPECT_FALSE(hover(11)) << "the mode moves him";
}

TEST_F(UserPosition, StaysInsideTheBoxOfTheLevel) {
    option->m_nDZBoxInCheckCount = 2;
    HackCheckUserPosition::OnDamageZoneBox(player, {.m_vMax = {100, 100, 100}, .m_nVersion = 3});
    const auto report = [&](float x) {
        HackCheckUserPosition::CheckDamageZoneBox(player, {.m_vPosition = {x, 0, 0}});
        return Offences() > 0;
    };
    for (int i = 0; i < 5; ++i) EXPECT_FALSE(report(100));
    // Two reports outside are allowed, and one inside doesn't wipe the count: the third outside is
    // the offence. 100, the edge, is still inside.
    EXPECT_FALSE(report(100.1f));
    EXPECT_FALSE(report(100.1f));
    EXPECT_FALSE(report(100));
    EXPECT_TRUE(report(100.1f));
}

TEST_F(UserPosition, MovedBeforeTheRoundBegan) {
    option->m_fAfterFreezingDistance = 50;
    option->m_nLimitCountOfAFD = 0;
    // The smaller way has to come first, since the flag isn't cleared between the two. 50 itself
    // is already too far.
    for (const float way : {49.9f, 50.0f}) {
        HackCheckUserPosition::SetRespawnPosition(player, {});
        player->m_UserPositionHackInfo.m_vPosition = {way, 0, 0};
        HackCheckUserPosition::CheckAfterFreezing(player);
        EXPECT_EQ(player->m_bHackReported, way == 50);
    }
}

TEST_F(UserPosition, ParametersGoOutWithoutOptions) {
    const HCLIENT client = Join();
    auto& joined = dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacterByClient(client));
    for (ICheckHack* const each : GetCheckOptions()) each->m_bActive = false;
    ForgetMessages();
    SendCheckParameters(&joined);
    std::vector<int> types;
    for (const auto& parameter : Heard<GAMEPROTO_SC_HACK_PARAMETER>(client, MSG_SC_HACK_PARAMETER))
        types.push_back(parameter.m_nType);
    EXPECT_EQ(types, (std::vector<int>{1, 2, 6, 5}));
}

TEST_F(UserPosition, OnlyWhoIsBelowTheFloorIsInTheGround) {
    CEarthHackOption& earth = Activate<CEarthHackOption>();
    earth.m_fMaxYOffset = 80;
    HackEarth::SetChecker(player, 1);
    const auto isSunk = [&](float feet, CPlayerObj* responder) {
        g_pServer->SetPosition(player->m_hObject, {0, feet + kHalfHeight, 0});
        const int before = player->m_EarthHackInfo.m_nOffences;
        HackEarth::OnVerificationAck(responder, 0);
        return player->m_EarthHackInfo.m_nOffences > before;
    };
    EXPECT_FALSE(isSunk(0, checker));
    EXPECT_TRUE(isSunk(-40, checker));
    EXPECT_FALSE(isSunk(-40, player)) << "he isn't his own checker";
}

// A client 150 ms away whose messages come in heaps runs in circles and jumps, for ten minutes.
TEST_F(UserPosition, HonestPlayersAreNeverReported) {
    // All three checks may kick, and the speed limit of 300 lies close above the 280 that he runs.
    option->m_bKickUser = true;
    option->m_nLevitationCheckCount = 10;
    option->m_fVelocityGapLimit = option->m_fPositionGapLimit = 1;
    auto& speed = Activate<CMoveSpeedOption>();
    speed.m_bKickUser = speed.m_bCheckTimeDiff = true;
    speed.m_nMaxDistNormal = 300;
    speed.m_nMaxPingForTimeCheck = 300;
    auto& warp = Activate<CEscapeWarpOption>();
    warp.m_bKickUser = true;
    warp.m_fMaxDistDiff = 200;
    Start();
    HackMoveSpeed::Reset(player);
    HackEscapeWarp::InitPlayer(player);
    HackEscapeWarp::OnRespawn(player);
    player->m_bRespawnAck = true;
    player->m_nPing = 150;

    // A jump with these numbers rises 500 * 500 / 3400, about 74, below the 100 allowed, and lasts
    // nearly 0.6 seconds.
    constexpr float speedOfARunner = 280, radius = 300, gravity = 1700, take = 500;
    std::mt19937 random(1);
    std::deque<GAMEPROTO_CS_VELANDROT> onTheWay;
    float jump = -1;  // seconds since the last one began
    int steps = 0;
    for (int frame = 0; frame < 10 * 60 * 60; ++frame) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + 17);
        // Six frames of 17 ms are 102 ms, while the report claims 100, so the client's clock runs
        // a little slow against the server's.
        if (frame % 6 == 0) {
            const float angle = 0.1f * static_cast<float>(++steps) * speedOfARunner / radius;
            if (jump < 0 && random() % 20 == 0) jump = 0;
            const float rise = jump < 0 ? 0 : take * jump - gravity / 2 * jump * jump;
            const float vertical = jump < 0 ? 0 : take - gravity * jump;
            onTheWay.push_back({.m_vPosition = {std::cos(angle) * radius, kHalfHeight + std::max(rise, 0.0f),
                                                std::sin(angle) * radius},
                                .m_nInterval = 10,
                                .m_vReference = {0, vertical, 0},
                                .m_bMoveState = jump >= 0});
            // On the report at 0.6 seconds the rise is 300 - 306 = -6; the position above is held
            // at the floor, and the jump is over.
            jump = jump < 0 || rise < 0 ? -1 : jump + 0.1f;
        }
        // Once two or more are waiting, about one frame in thirty delivers all of them at once, in
        // order. The inner loop empties the queue, which also ends the outer one.
        for (; onTheWay.size() > 1 && random() % 30 == 0;) {
            while (!onTheWay.empty()) {
                Request(*player, &CPlayerObj::OnMsgVelAndRot, onTheWay.front());
                onTheWay.pop_front();
            }
        }
        ASSERT_FALSE(player->m_bHackReported) << frame;
    }
    EXPECT_EQ(Offences() + player->m_SpeedHackInfo.m_nOffences + player->m_EscapeWarpHackInfo.m_nOffences, 0);
    EXPECT_EQ(player->m_UserPositionHackInfo.m_nWallPasses, 0);

    const auto report = [&](float x) {
        const LTVector position{x, kHalfHeight, 0};
        HackCheckUserPosition::PushPosition(player, position);
        HackEscapeWarp::OnPositionPacket(player, position);
        HackCheckUserPosition::CheckLevitation(player, {.m_vPosition = position});
    };
    report(0);
    EXPECT_EQ(CountAllocations([&] {
                  for (int i = 0; i < 100; ++i) report(static_cast<float>(i));
              }),
              0);
}

TEST_F(UserPosition, WhoGoesThroughWallsIsPutBackOrReported) {
    checker->m_UserPositionHackInfo.m_bClientCheck = true;
    checker->m_UserPositionHackInfo.m_bHostCheck = false;
    option->m_bKickUser = option->m_bWallPallLastCheck = true;
    option->m_nLimitCount = 1;
    Activate<CEscapeWarpOption>().m_fMaxDistDiff = 200;
    // From 400 to 600 there is a wall and the step is 200, just what the warp option allows; 601
    // is one too far, and from 300 to 400 nothing is in the way.
    const auto tell = [&](float from, float to) {
        HackCheckUserPosition::SetRespawnPosition(player, {from, kHalfHeight, 0});
        player->m_UserPositionHackInfo.m_vPosition.x = to;
        HackCheckUserPosition::OnReceiveWallPassPacket(checker, MSG_CS_WALL_PASS_HACK_ACK, 0);
        return player->m_UserPositionHackInfo.m_nWallPasses;
    };
    EXPECT_EQ(tell(300, 400), 0) << "there is no wall";
    EXPECT_EQ(tell(400, 601), 0) << "too far for a step";
    EXPECT_EQ(tell(400, 600), 1);
    option->m_bRespawn = player->m_bRespawnAck = true;
    // With m_bRespawn he is put back and the count starts again, instead of leading to a kick.
    EXPECT_EQ(tell(400, 600), 0);
    EXPECT_FALSE(player->m_bRespawnAck) << "he starts anew";
    EXPECT_FALSE(player->m_bHackReported);
    option->m_bRespawn = false;
    tell(400, 600), tell(400, 600);
    EXPECT_TRUE(player->m_bHackReported);
}

/// Jumps by their laws, with real messages, on a server that throws out whoever gets too high.
struct HonestJumps : PlayedMatch {
    ~HonestJumps() override { option = before; }

    // The options start from their defaults and not from the loaded data, and the player's record
    // is initialised once more, because she joined before they were set.
    MatchClient& Begin(std::string_view objects) {
        PlayedMatch::Begin({}, objects);
        option = {};
        option.m_bActive = option.m_bKickUser = true;
        option.m_nCode = 23;
        option.m_HostCheckMatchType = {GetGameType()};
        option.m_fMaxNormalJumpHeight = 150;
        option.m_fMaxStandOnDistance = 20;
        option.m_nMaxFlyPacketCount = 200;
        option.m_fSubGravityValue = 1;
        option.m_fBoxScale = 0.5f;
        HackCheckUserPosition::InitPlayer(&At(0).Character());
        return At(0);
    }
    void Report(const LTVector& feet) {
        // The position is the middle of the body, 90.5 above the feet. Each report claims 3
        // hundredths while the server runs a thirtieth of a second.
        At(0).Say(MSG_CS_VELANDROT,
                  GAMEPROTO_CS_VELANDROT{.m_vPosition = feet + LTVector{0, 90.5f, 0}, .m_nInterval = 3});
        Run(1.0f / 30);
    }
    /// To another place, which may be higher; there she stands for a moment.
    void Jump(const LTVector& from, const LTVector& to, float speed = 600, float gravity = 1700) {
        const float rise = to.y - from.y;
        // The later of the two times at which the curve passes the target's height, so she lands
        // from above. It needs speed * speed to be at least 2 * gravity * rise; at 600 that allows
        // a rise of about 105. On level ground the jump takes 1200 / 1700, about 0.7 seconds.
        const float whole = (speed + std::sqrt(speed * speed - 2 * gravity * rise)) / gravity;
        for (float time = 0; time < whole; time += 1.0f / 30) {
            LTVector feet = from + (to - from) * (time / whole);
            feet.y = from.y + speed * time - gravity / 2 * time * time;
            Report(feet);
        }
        for (int i = 0; i < 10; ++i) Report(to);
    }
    bool IsThrownOut() const {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(0);
        return !character || dynamic_cast<const CPlayerObj&>(*character).m_bHackReported;
    }

    CCheckUserPositionHackOption& option = GetCheckOption<CCheckUserPositionHackOption>();
    const CCheckUserPositionHackOption before = option;
};

TEST_F(HonestJumps, AreAsHighAsTheirZonesAllow) {
    Begin(
        "CSubGravityZone\n Name Low\n Pos 500 300 0\n Dims 300 300 300\n Gravity 0 -425 0\n"
        "CSubGravityZone\n Name Pad\n Pos -500 100 0\n Dims 100 100 100\n Gravity 0 -1700 0\n fJumpHeightRate 3\n");
    // With 500 and a gravity of 425 she rises about 294, where a quarter of the gravity allows
    // 600. From the pad 850 takes her to 212.5, within three times 150, and the same jump in the
    // middle is over the plain 150.
    const LTVector middle{0, 0, 0}, low{500, 0, 0}, pad{-500, 0, 0};
    for (int i = 0; i < 12; ++i) {  // the server looks after her every two seconds
        Jump(middle, middle);
        Jump(low, low, 500, 425);
        ASSERT_FALSE(IsThrownOut()) << "in the low gravity, " << i;
        Jump(middle, middle);
        Jump(pad, pad, 850);
        ASSERT_FALSE(IsThrownOut()) << "from the pad, " << i;
    }
    Jump(middle, middle, 850);
    EXPECT_TRUE(IsThrownOut()) << "there is no zone";
}

TEST_F(HonestJumps, GoOnAboveAWind) {
    Begin("CSubGravityZone\n Name Wind\n Pos 500 200 0\n Dims 100 200 100\n Gravity 0 -1700 0\n Accelation 0 3400 0\n");
    for (int i = 0; i < 5; ++i) {
        for (float x = 300; x < 500; x += 10) Report({x, 0, 0});
        // It lifts her to its top, from where she flies as much higher, and she steers aside.
        LTVector feet{500, 0, 0};
        // The wind's 3400 against 1700 of gravity leaves 1700 upwards, so she gains speed for 300
        // and coasts for about as much again. Without the steps aside she would sink back into the
        // wind.
        for (float speed = 0; feet.y >= 0; feet.y += speed / 30) {
            speed += (feet.y < 300 && feet.x < 600 ? 1700.0f : -1700.0f) / 30;
            if (feet.y > 300) feet.x += 10;
            Report(feet);
        }
        for (int still = 0; still < 10; ++still) Report({feet.x, 0, 0});
        ASSERT_FALSE(IsThrownOut()) << i;
    }
    Jump({800, 0, 0}, {800, 0, 0}, 850);
    EXPECT_TRUE(IsThrownOut()) << "no wind lifts her there";
}

TEST_F(HonestJumps, GoOnAboveTheEdgesThatTheyPass) {
    Begin(
        "CSubGravityZone\n Name Wind\n Pos 500 200 0\n Dims 100 200 100\n Gravity 0 -1700 0\n Accelation 0 3400 0\n"
        "box 610 0 -200  900 500 200\n");
    for (int still = 0; still < 12; ++still) Report({500, 0, 0});
    // The wind throws her up high above the balcony beside it, where she lands.
    LTVector feet{500, 0, 0};
    // Once above 400 she goes aside by 30 a report, so she passes the edge of the box at 610 while
    // still rising and stops at 700, over its top at 500. What lies below her changes in mid-air,
    // and the height that the wind gave her must still be allowed.
    for (float speed = 0; speed >= 0 || feet.y > 500; feet.y += speed / 30) {
        speed += (feet.y < 400 ? 1700.0f : -1700.0f) / 30;
        if (feet.y > 400) feet.x = std::min(feet.x + 30, 700.0f);
        Report(feet);
    }
    EXPECT_FALSE(IsThrownOut());
}

// 1040 takes her to about 318, under four times 150 but far above the pad's volume, so its rate
// has to last for the whole jump.
TEST_F(HonestJumps, GoOnAboveTheirPad) {
    Begin("CSubGravityZone\n Name Pad\n Pos -500 50 0\n Dims 100 50 100\n Gravity 0 -1700 0\n fJumpHeightRate 4\n");
    option.m_fMaxStandOnDistance = 100;
    for (int still = 0; still < 12; ++still) Report({-500, 0, 0});
    for (int i = 0; i < 3; ++i) Jump({-500, 0, 0}, {-500, 0, 0}, 1040);
    EXPECT_FALSE(IsThrownOut());
    for (int still = 0; still < 12; ++still) Report({0, 0, 0});
    Jump({0, 0, 0}, {0, 0, 0}, 1040);
    EXPECT_TRUE(IsThrownOut()) << "there is no pad";
}

/// On a server that throws out whoever runs too fast.
struct HonestRuns : HonestJumps {
    ~HonestRuns() override { speed = speedBefore; }

    void BeginSpeedCheck() {
        speed = {};
        speed.m_bActive = speed.m_bKickUser = true;
        speed.m_nCode = 3;
        speed.m_nMaxDistNormal = 450;
        HackMoveSpeed::Reset(&At(0).Character());
    }
    /// To and fro, faster in the middle. So many reports come at once.
    void RunAcross(float usual, float middle, float z, int heap) {
        int waiting = 0;
        float x = -900, direction = 1;
        for (int i = 0; i < 200; ++i) {
            // A report stands for a tenth of a second, so a speed of 800 makes steps of 80; the
            // server's time follows only after a whole heap. With heaps of 7, the last 4 of the
            // 200 reports come without any time after them.
            x += direction * (std::abs(x) < 500 ? middle : usual) / 10;
            if (std::abs(x) > 900) direction = x < 0 ? 1.0f : -1.0f;
            At(0).Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = {x, 90.5f, z}, .m_nInterval = 10});
            if (++waiting < heap) continue;
            Run(0.1f * static_cast<float>(std::exchange(waiting, 0)));
        }
    }

    CMoveSpeedOption& speed = GetCheckOption<CMoveSpeedOption>();
    const CMoveSpeedOption speedBefore = speed;
};

TEST_F(HonestRuns, AreAsFastAsTheirZonesAllow) {
    Begin("CSubGravityZone\n Name Fast\n Pos 0 100 0\n Dims 500 100 100\n Gravity 0 -1700 0\n fMovementSpeedRate 2\n");
    // Leaves only the speed check to throw her out.
    option.m_bActive = false;
    BeginSpeedCheck();
    // The zone reaches 500 to both sides, as far as the faster part of the run. Twice 450 allows
    // her 800 there; at z = 500 she is outside it and the same run is too fast.
    for (const int heap : {1, 7}) {
        RunAcross(400, 800, 0, heap);
        ASSERT_FALSE(IsThrownOut()) << heap << " reports at once";
    }
    RunAcross(400, 800, 500, 1);
    EXPECT_TRUE(IsThrownOut()) << "she runs beside the zone";
}

TEST_F(HonestRuns, GoOnWhereTheGroundMoves) {
    Begin(
        "CMoveLocation\n Name Ferry\n Pos 0 600 0\n Dims 300 10 300\n"
        " Position1 3000 600 0\n Time1 6\n Position2 0 600 0\n Time2 6\n");
    BeginSpeedCheck();
    // She walks to and fro on it, where she sees it, and what she says of that comes 0.4 s later.
    ForgetMessages();
    std::deque<LTVector> onTheWay;
    float start = 0, target = 0, seconds = 0, time = 0;
    for (int i = 0; i < 60 * 40; ++i) {
        for (const auto& move : At(0).Heard<GAMEPROTO_SC_MOVELOCATION_MOVE>(MSG_SC_MOVELOCATION_MOVE)) {
            // The message names only the target, so the start must be the other end of the line, 0
            // or 3000.
            start = move.m_vTarget.x == 0 ? 3000.0f : 0.0f;
            target = move.m_vTarget.x;
            seconds = move.m_fSeconds;
            time = 0;
        }
        ForgetMessages();
        if (seconds == 0) {
            Run(1.0f / 60);
            continue;
        }
        time += 1.0f / 60;
        const float ferry = start + (target - start) * std::min(time / seconds, 1.0f);
        // The ferry alone makes 500 a second, more than the 450 she is allowed, and her walk adds
        // up to 300. 700.5 is the deck at 610 plus 90.5 to the middle of her body.
        onTheWay.push_back({ferry + 200 * std::sin(static_cast<float>(i) / 40), 700.5f, 0});
        if (onTheWay.size() > 24) {
            // Three frames are five hundredths of a second, so the claimed intervals go 1, 2, 2.
            At(0).Say(MSG_CS_VELANDROT,
                      GAMEPROTO_CS_VELANDROT{.m_vPosition = onTheWay.front(), .m_nInterval = i % 3 ? 2u : 1u});
            onTheWay.pop_front();
        }
        Run(1.0f / 60);
        ASSERT_FALSE(IsThrownOut()) << i << ", for " << At(0).Character().m_KickInfo.m_nSubCode;
    }
    EXPECT_GT(seconds, 0) << "the ferry has never gone";
}

TEST_F(HonestJumps, MayEndDeepDown) {
    Begin({});
    option.m_bActive = false;
    At(0).StandAt({0, 5000, 0});
    const StrictWarps checks;
    HackEscapeWarp::OnRespawn(&At(0).Character());
    const auto report = [&](const LTVector& feet) {
        At(0).Say(MSG_CS_VELANDROT,
                  GAMEPROTO_CS_VELANDROT{.m_vPosition = feet + LTVector{0, 90.5f, 0}, .m_nInterval = 10});
        Run(0.1f);
    };
    // After t seconds she is 850 * t * t lower. Near the end a tenth of a second takes her almost
    // 400 down, which is fair in a long fall; the last report below makes the same step from a
    // standstill.
    for (float time = 0; time < 2.4f; time += 0.1f) report({0, 5000 - 850 * time * time, 0});
    EXPECT_FALSE(IsThrownOut());
    report({0, 0, 0});
    report({0, 0, 0});
    EXPECT_FALSE(IsThrownOut());
    report({0, -400, 0});
    EXPECT_TRUE(IsThrownOut()) << "no fall begins so fast";
}

TEST_F(HonestRuns, LeadToMountedWeapons) {
    Begin(
        "CMountedObject\n Name Gun\n Pos 0 90 0\n MountedType 1\n LocationTrigger Place\n LocationWeapon Room\n"
        "WorldModel\n Name Place\n Pos 0 90 -100\n Dims 20 50 20\n"
        "WorldModel\n Name Room\n Pos 0 90 0\n Dims 20 20 20\n");
    option.m_bActive = false;
    BeginSpeedCheck();
    for (int i = 0; i < 5; ++i) Report({0, 0, -100});
    // The gun stands 100 from the place where she sits down. Her reports from the old place still
    // pass, as does the one leap onto the gun; the same step back later is an offence, 100 in 3
    // hundredths of a second.
    GunField{engine}.SitDown(At(0));
    ASSERT_EQ(CMountedObjectMgr::GetInstance().GetMount(0)->GetUser(), 0);
    for (int i = 0; i < 5; ++i) Report({0, 0, -100});
    EXPECT_FALSE(IsThrownOut()) << "she hasn't heard yet that it is hers";
    for (int i = 0; i < 100; ++i) Report({0, 0, 0});
    EXPECT_FALSE(IsThrownOut());
    Report({0, 0, -100});
    EXPECT_TRUE(IsThrownOut()) << "she can't take it along";
}

TEST_F(HonestJumps, BeginAnewInWater) {
    Begin("CSubGravityZone\n Name Tank\n Pos 1000 300 0\n Dims 100 300 100\n bWater 1\n");
    Jump({850, 0, 0}, {1000, 50, 0});
    for (float height = 50; height < 510; height += 5) Report({1000, height, 0});
    // 900 reports are 30 seconds without ground, far more than the 200 reports a flight may last;
    // only the water, up to 600, excuses it.
    for (int i = 0; i < 900; ++i) Report({1000, 510 + 20 * std::sin(static_cast<float>(i) / 10), 0});
    EXPECT_FALSE(IsThrownOut()) << "she swims";
    // The jump is measured from the water's height: she reaches more than 600, which counted from
    // the floor would be far over the limit of 150.
    Jump({1000, 510, 0}, {1000, 510, 0});
    EXPECT_FALSE(IsThrownOut());
}
