/*
 * Feeds two movement checks with made-up reports along the x axis and counts the offences they
 * note: one judges how far a player gets in a time, the other how far he jumps between two
 * positions. Both fixtures start by wiping the player's record and sending still reports, so that
 * the first judged step has a place to begin from. There are two clocks, the interval that a
 * report claims and the server's, which tests move by hand. Zone factors belong to no player and
 * have to be reset.
 */
#include "player/carry.h"
#include "protocol/movement.h"
#include "tests/cheat/cheat_fixture.h"
#include "tests/support/allocations.h"

namespace {

struct MoveSpeed : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        option = &Activate<CMoveSpeedOption>();
        option->m_nMaxDistNormal = 300;
        player = &AddPlayer(0, 0);
        Start();
    }
    void Start() {
        x = 0;
        player->m_SpeedHackInfo = {};
        HackMoveSpeed::Reset(player);
        Report(0);  // this one ends the settling
    }
    // Takes a step, not a position: x keeps adding up until Start sets it back. The interval is in
    // hundredths of a second, so the default claims a tenth.
    void Report(float way, bool ducks = false, std::uint32_t interval = 10) {
        HackMoveSpeed::Detect(player, kRifle,
                              {.m_vPosition = {x += way, 0, 0}, .m_bRelay = ducks, .m_nInterval = interval});
    }
    int Offences() const { return player->m_SpeedHackInfo.m_nOffences; }

    CMoveSpeedOption* option = nullptr;
    Fighter* player = nullptr;
    float x = 0;
};

}  // namespace

// Ten steps a second: 300 are allowed in one, and 30 more for each tenth beyond it.
TEST_F(MoveSpeed, CountsTheFirstStepThatIsTooFar) {
    // Ten steps of 33 make 330, which still passes, and ten of 33.5 make 335, which doesn't. At
    // half the interval twenty steps of 16.5 and 16.7 make 330 and 334, with the same verdicts.
    const struct {
        float step;
        bool isOffence;
        std::uint32_t interval = 10;
    } cases[] = {{30, false}, {33, false}, {33.5f, true}, {60, true}, {16.5f, false, 5}, {16.7f, true, 5}};
    for (const auto& [step, isOffence, interval] : cases) {
        Start();
        for (std::uint32_t time = 0; time < 120; time += interval) Report(step, false, interval);
        EXPECT_EQ(Offences() > 0, isOffence) << step;
    }
}

TEST_F(MoveSpeed, AllowsMoreWhenThePlayerWasHit) {
    GetRoomInfo()->nGameType = kGameTypeNano;
    option->m_fKnockbackRatio = 1;
    for (const bool isHit : {false, true}) {
        Start();
        if (isHit) HackMoveSpeed::FlagCompensation(player);
        for (int i = 0; i < 11; ++i) Report(35);
        EXPECT_EQ(Offences(), isHit ? 0 : 1);
    }
}

// Of the factors 2 and 0.5 the smaller one takes nothing away: ten steps of 55 make 550, within
// twice 330. The later steps of 110 make 1100, which needs both the zone's factor and the option's
// rate of 2, since one alone allows 660.
TEST_F(MoveSpeed, ZonesOnlyWidenTheLimit) {
    HackMoveSpeed::MarkSubGravityZone();
    HackMoveSpeed::AddSubGravityZone(2);
    HackMoveSpeed::AddSubGravityZone(0.5f);
    for (int i = 0; i < 12; ++i) Report(55);
    EXPECT_EQ(Offences(), 0);
    option->m_fSubAccelationRate = 2;  // read once the level is there
    for (int i = 0; i < 12; ++i) Report(110);
    EXPECT_EQ(Offences(), 0);
    HackMoveSpeed::ResetZoneFactors();
    engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
    for (int i = 0; i < 13; ++i) Report(55);
    EXPECT_GT(Offences(), 0);
}

// The ratio of -0.5 halves the 300 for a second, so ten steps of 14.9 pass and ten of 15.1 make
// 151, which is too much. Only the longer row of 25 reports brings the offence; 15 are too few for
// ducking to be judged.
TEST_F(MoveSpeed, JudgesDucking) {
    option->m_fMaxDistRatioByDuck = -0.5f;
    const struct {
        float step;
        int reports;
        bool isOffence;
    } cases[] = {{14.9f, 25, false}, {15.1f, 25, true}, {15.1f, 15, false}};
    for (const auto& [step, reports, isOffence] : cases) {
        Start();
        for (int i = 0; i < reports; ++i) Report(step, true);
        EXPECT_EQ(Offences() > 0, isOffence) << step << " x " << reports;
    }
}

// Reaching the maximum is already an offence. 32 reports at 34 ms cover 1088 ms, enough for one
// full unit and not for a second, hence exactly one.
TEST_F(MoveSpeed, CountsReportsInAUnitOfTime) {
    option->m_fUnitTimePacketSend = 1;
    option->m_nMaxCountPacketSendUnitTime = 30;
    const struct {
        int interval;
        int offences;
    } cases[] = {{35, 0}, {34, 1}};  // ms: 29 reports in a second, or 30
    for (const auto& [interval, offences] : cases) {
        Start();
        for (int i = 0; i < 32; ++i) {
            engine.SetMilliseconds(g_pServer->Milliseconds() + static_cast<std::uint32_t>(interval));
            Report(0);
        }
        EXPECT_EQ(Offences(), offences) << interval;
    }
}

TEST_F(MoveSpeed, ComparesTheClientsClock) {
    option->m_bCheckTimeDiff = option->m_bCheckHostTime = true;
    option->m_nMaxPingForTimeCheck = 300;
    option->m_fHostTimeTolerance = 0.5f;
    // The server sees 0.1 seconds. With the tolerance of 0.5 the client may claim up to 0.6, so 60
    // passes and 61 doesn't; downwards 9 still passes and 8 is an offence.
    const struct {
        std::uint32_t interval;
        int offences;
    } cases[] = {{8, 1}, {9, 0}, {60, 0}, {61, 1}};  // hundredths; for the server 0.1 seconds have passed
    for (const auto& [interval, offences] : cases) {
        Start();
        Report(1);
        Report(0);  // who stands still isn't judged
        engine.SetMilliseconds(g_pServer->Milliseconds() + 100);
        Report(1, false, interval);
        EXPECT_EQ(Offences(), offences) << interval;
    }
}

TEST_F(MoveSpeed, CountsClientsWithoutAClock) {
    option->m_nClientZeroTimeCheckCount = 3;
    for (int i = 0; i < 3; ++i) Report(0, false, 0);
    EXPECT_EQ(Offences(), 0);
    Report(0, false, 0);
    EXPECT_EQ(Offences(), 1);
}

TEST_F(MoveSpeed, LeavesThePlayerAloneWhereTheLevelMovesHim) {
    HackMoveSpeed::SetBoostZone(player, 2);
    Report(1000), Report(1000);  // the record starts anew
    Report(1000);                // and settles
    EXPECT_EQ(Offences(), 0);
    // x is 3000 by now. Twenty steps bring him to 23000, still between the ends of the way, and
    // twenty more to 43000, far past its end at 25000.
    BeginCarry(*player, {.m_Points = {{0, 0, 0}, {25000, 0, 0}}, .m_fAside = 10}, 10);
    for (int i = 0; i < 20; ++i) Report(1000);
    EXPECT_EQ(Offences(), 0);
    for (int i = 0; i < 20; ++i) Report(1000);
    EXPECT_GT(Offences(), 0) << "he has left the way";
}

// At a course speed of 2, ten steps of 60 make 600, within 660. When the speed falls back to 1 he
// may go on for a while, until a second has passed on the server's clock.
TEST_F(MoveSpeed, FollowsWhatThePlayerWasTold) {
    player->m_Talk.courseSpeed = 2;
    for (int i = 0; i < 12; ++i) Report(60);
    player->m_Talk.courseSpeed = 1;
    for (int i = 0; i < 5; ++i) Report(60);  // said before he could know
    engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
    Report(60);
    for (int i = 0; i < 30; ++i) Report(30);
    EXPECT_EQ(Offences(), 0);
    for (int i = 0; i < 15; ++i) Report(60);
    EXPECT_GT(Offences(), 0);
}

TEST_F(MoveSpeed, StandingStillCostsNothing) {
    Report(0, true);  // the first message opens the record of what his client has said
    EXPECT_EQ(CountAllocations([&] {
                  for (int i = 0; i < 1000; ++i) Report(0, true);
              }),
              0);
}

// ---- Warps

namespace {

struct EscapeWarp : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        HackEscapeWarp::ResetZoneFactors();
        option = &Activate<CEscapeWarpOption>();
        option->m_fMaxDistDiff = 500;
        player = &AddPlayer(0, 0);
        Start();
    }
    void Start() {
        player->m_EscapeWarpHackInfo = {};
        HackEscapeWarp::InitPlayer(player);
        HackEscapeWarp::OnRespawn(player);
        Report(0), Report(0);
    }
    void Report(float x) { HackEscapeWarp::OnPositionPacket(player, {x, 0, 0}); }
    int Offences() const { return player->m_EscapeWarpHackInfo.m_nOffences; }

    CEscapeWarpOption* option = nullptr;
    Fighter* player = nullptr;
};

}  // namespace

TEST_F(EscapeWarp, CountsTheAllowedDistanceItself) {
    const struct {
        float way;
        int offences;
    } cases[] = {{499.9f, 0}, {500, 1}};
    for (const auto& [way, offences] : cases) {
        Start();
        Report(way);
        EXPECT_EQ(Offences(), offences) << way;
    }
}

// From 0 to 999 passes, though the plain limit is 500, and from 999 to 1999 is 1000, which is an
// offence: with these zones the limit is doubled, whatever the 4000 says.
TEST_F(EscapeWarp, GravityZonesWidenTheLimit) {
    option->m_fSubGravityDistRate = 1;
    HackEscapeWarp::MarkSubGravityZone();
    HackEscapeWarp::AddSubGravityZone(4000);
    HackEscapeWarp::AddSubGravityZone(500);
    Report(999);
    EXPECT_EQ(Offences(), 0);
    Report(1999);
    EXPECT_EQ(Offences(), 1);
    HackEscapeWarp::ResetZoneFactors();
}

// Ten packets span nine gaps: at 11 ms they take 99 ms, at 10 ms just 90, and the minimum itself
// already counts as too fast.
TEST_F(EscapeWarp, CountsReportsThatComeTooFast) {
    option->m_nPacketCountToCheck = 10;
    option->m_nMinAccumulatedPacketTime = 90;
    for (const std::uint32_t interval : {11, 10}) {
        Start();
        for (int i = 0; i < 9; ++i) {
            engine.SetMilliseconds(g_pServer->Milliseconds() + interval);
            Report(0);
        }
        EXPECT_EQ(Offences(), interval == 10) << interval;
    }
}

TEST_F(EscapeWarp, StartsAfreshWhenTheLevelHasMovedThePlayer) {
    BeginCarry(*player, {}, 10);
    Report(5000);
    EndCarry(*player);
    Report(10000), Report(15000);  // said before he could know
    engine.SetMilliseconds(g_pServer->Milliseconds() + 1001);
    Report(15100);
    EXPECT_EQ(Offences(), 0);
    Report(20000);
    EXPECT_EQ(Offences(), 1) << "what follows begins where he was";
}

TEST_F(EscapeWarp, StartsAfreshWhereTheServerPutsThePlayer) {
    player->SendPlayerWarp({5000, 0, 0});
    EXPECT_EQ(player->GetPosition(), (LTVector{5000, 0, 0}));
    Report(5000), Report(5000), Report(5100);
    EXPECT_EQ(Offences(), 0);
    Report(6000);
    EXPECT_EQ(Offences(), 1);
}

// Late means after more than 1 second, and far means more than 100, so only 101 after 1100 ms is
// an offence. Start isn't used, because its two reports would already take the place of the first
// position.
TEST_F(EscapeWarp, JudgesTheFirstPositionAfterARespawnWhenItComesLate) {
    option->m_fRespawnCheckTime = 1;
    option->m_fRespawnDistSqr = 100 * 100;
    for (const auto& [x, wait] : {std::pair(101.0f, 900u), {100.0f, 1100u}, {101.0f, 1100u}}) {
        player->m_EscapeWarpHackInfo = {};
        HackEscapeWarp::OnRespawn(player);
        engine.SetMilliseconds(g_pServer->Milliseconds() + wait);
        Report(x), Report(x), Report(x);
        EXPECT_EQ(Offences(), x > 100 && wait > 1000) << x << ' ' << wait;
    }
}
