/*
 * Feeds movement reports and gauge requests to a player and checks the state they leave in him and
 * the messages others hear. MovementReports sends reports through Request in a team match, while
 * GhostGauges sets the engine's clock by hand and calls the gauge methods directly. Both fixtures
 * put the player in slot 0 and forget the messages of the setup, so a test hears what its own
 * calls caused. Position, gauge value and clock carry over from step to step inside a test, so the
 * order of its steps matters.
 */
#include "protocol/movement.h"

#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "shell/shell_state.h"
#include "tests/player/combat_fixture.h"
#include "tests/support/allocations.h"

#include <limits>

namespace {

constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

struct MovementReports : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        // Without the acknowledged respawn a report still moves the player but nobody is told, as
        // IsShownOnceThePlayerIsThere checks.
        player->m_bRespawnAck = true;
        ForgetMessages();
    }
    void Move(GAMEPROTO_CS_VELANDROT report) {
        EXPECT_TRUE(Request(*player, &CPlayerObj::OnMsgVelAndRot, std::move(report)));
    }
    int MovedDistance() const { return player->m_tMatchRecord.m_nMovedDistance; }

    Fighter* player = nullptr;
};

}  // namespace

TEST_F(MovementReports, FollowsTheClient) {
    // He starts at x = 0, so the way is 100. With an interval of 50 the speed is expected as 100 *
    // 100 / 50 = 200.
    Move({.m_vPosition = {100, 0, 0}, .m_nInterval = 50, .m_bMoveState = true});
    const LTVector position = player->GetPosition();
    EXPECT_NEAR(position.x, 100, 1);
    EXPECT_EQ(player->m_vReportedPos, position);
    EXPECT_NEAR(player->m_fMoveSpeed, 200, 2);
    EXPECT_TRUE(player->GetMoveStateFlag());
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_VELOCITY>({}, MSG_SC_VELOCITY).m_nPlayer, 0);

    // Kept for comparison: the second report brings no rotation of its own and must leave the
    // facing as it was.
    const LTVector facing = player->m_vFacing;
    EXPECT_NEAR(VectorLength(facing), 1, 0.01);
    // Only z changes, so the distance is 70. There is no interval to divide by, and the distance
    // itself stands in as the speed.
    Move({.m_vPosition = {100, 0, 70}});
    EXPECT_NEAR(player->m_fMoveSpeed, 70, 1) << "without time it is the distance";
    EXPECT_EQ(player->m_vFacing, facing);
}

TEST_F(MovementReports, IsShownOnceThePlayerIsThere) {
    // A notice needs both an acknowledged respawn and no event hold. The position is taken over in
    // all three rows.
    const struct {
        bool hasAcknowledged, isHeld;
        std::size_t notices;
    } cases[] = {{true, false, 1}, {false, false, 0}, {true, true, 0}};
    float x = 0;
    for (const auto& [hasAcknowledged, isHeld, notices] : cases) {
        ForgetMessages();
        player->m_bRespawnAck = hasAcknowledged;
        g_pSShell->m_bEventHold = isHeld;
        // x grows to 50, 100 and 150, so a report that was dropped would show as an old position.
        Move({.m_vPosition = {x += 50, 0, 0}});
        EXPECT_EQ(Heard({}, MSG_SC_VELOCITY).size(), notices);
        EXPECT_NEAR(player->GetPosition().x, x, 1);
    }
    // The shell is reached through a global pointer, so the flag is put back and not left set
    // behind this test.
    g_pSShell->m_bEventHold = false;
}

TEST_F(MovementReports, CountsWhatWasWalked) {
    Move({.m_vPosition = {900, 0, 0}});
    const int walked = MovedDistance();
    EXPECT_NEAR(walked, 900, 2);
    // From 900 to 1950 is a step of 1050, over the limit. The relay step after it is just 50 long
    // and would count but for its flag.
    Move({.m_vPosition = {1950, 0, 0}});
    Move({.m_vPosition = {1900, 0, 0}, .m_bRelay = true});
    EXPECT_EQ(MovedDistance(), walked) << "a jump over 1000, and being moved, are no way";
    player->m_bAlive = false;
    // 500 from the last place, a length that would count if he were alive.
    Move({.m_vPosition = {1400, 0, 0}});
    EXPECT_EQ(MovedDistance(), walked) << "nor is the flight of a dead man's camera";
}

TEST_F(MovementReports, RefusesWhatIsNoNumber) {
    // The position is fine, but one bad field is enough to drop the whole report.
    Move({.m_vPosition = {300, 0, 0}, .m_fHeight = kNotANumber});
    // 1e30 is a finite float, yet its square is beyond the float range and becomes infinite.
    Move({.m_vPosition = {1e30f, 0, 0}});  // nor is his distance to others
    EXPECT_TRUE(
        Request(*player, &CPlayerObj::OnMsgGunDirRot, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0, kNotANumber, 0}}));
    EXPECT_EQ(player->GetPosition().x, 0);
    EXPECT_TRUE(Heard({}, MSG_SC_VELOCITY).empty());
    EXPECT_TRUE(Heard({}, MSG_SC_GUNDIRROT).empty());
    // The same request with real numbers gets through, which shows that the one above was refused
    // for its value.
    EXPECT_TRUE(Request(*player, &CPlayerObj::OnMsgGunDirRot, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0.5f, 1, 0}}));
    EXPECT_EQ(player->m_GunDirection.pitch, 0.5f);
}

TEST_F(MovementReports, TakesNoMemory) {
    Move({.m_vPosition = {20, 0, 0}});  // the engine of the tests lists what has moved, and the list grows once
    // Switched off before the count, since keeping a record of sent messages would need memory of
    // its own.
    engine.sent.isOn = false;
    MessageWriter message;
    // Written outside the counted call, so the memory of the writer isn't held against the
    // handler.
    GAMEPROTO_CS_VELANDROT{.m_bHasVelocity = true, .m_vVelocity = {300, 0, 0}, .m_vPosition = {40, 0, 0}}.Write(
        message);
    EXPECT_EQ(CountAllocations([&] { Answer<&CPlayerObj::OnMsgVelAndRot>(*player, message, 0); }), 0);
    // Proves that the handler did its work and didn't reach zero allocations by returning early.
    EXPECT_NEAR(player->m_vReportedPos.x, 40, 1);
}

// ---- Gauges

namespace {

struct GhostGauges : CombatFixture {
    // Empties the gauge and sets the clock to 100000. The times in the tests below are offsets
    // from that moment.
    void Begin(int gameType, bool isGhost) {
        StartFight(gameType);
        player = &AddPlayer(0, 0);
        player->m_bFuryGhost = isGhost;
        player->m_GhostGauge = {};
        At(100000);
        ForgetMessages();
    }
    void At(std::uint32_t now) { engine.SetMilliseconds(now); }
    // A reference, so tests both read the gauge and set it through this.
    float& Value() { return player->m_GhostGauge.m_fValue; }

    Fighter* player = nullptr;
};

}  // namespace

TEST_F(GhostGauges, HaveStates) {
    Begin(kGameTypeGhostElimination, false);
    // The same value means different states for the two sides: 150 is state 2 for a ghost but 1
    // for a human. The upper ends differ too: 400 is cut to 300 for a ghost and to 200 for a
    // human.
    const struct {
        float value;
        int ghost, human;
        float ghostValue, humanValue;
    } cases[] = {{9.9f, 0, 0, 9.9f, 9.9f}, {10, 1, 0, 10, 10},    {100, 1, 0, 100, 100}, {150, 2, 1, 150, 150},
                 {200, 2, 2, 200, 200},    {250, 3, 2, 250, 200}, {400, 3, 2, 300, 200}};
    for (const auto& [value, ghost, human, ghostValue, humanValue] : cases) {
        Value() = value;
        player->SetGhostGaugeLevel();
        EXPECT_EQ(player->m_GhostGauge.m_nState, ghost) << value;
        EXPECT_EQ(Value(), ghostValue);
        // Set again, because the ghost's method may have cut it, as it does with 400.
        Value() = value;
        player->SetShotGaugeState();
        EXPECT_EQ(player->m_GhostGauge.m_nState, human) << value;
        EXPECT_EQ(Value(), humanValue);
    }
}

TEST_F(GhostGauges, OfGhostsFillByMovingAndPayForActions) {
    Begin(kGameTypeGhostElimination, true);
    player->OnGhostMoveKeyInfo({});
    player->RegainGhostGaugeByMove(300);
    EXPECT_EQ(Value(), 0) << "no key is held";
    GAMEPROTO_CS_GHOST_KEY_STATE keys;
    keys.m_bMoveKey = true;
    player->OnGhostMoveKeyInfo(keys);
    // The first gain comes after 1000 ms, the next 200 ms later. A long gap isn't paid at once:
    // 4000 brings one step of 4, though 2800 ms hold fourteen times 200. Yet 4100 pays again after
    // just 100 ms, so the wait isn't simply counted from the last gain.
    const std::pair<std::uint32_t, float> steps[] = {{999, 0}, {1000, 4}, {1199, 4}, {1200, 8}, {4000, 12}, {4100, 16}};
    for (const auto& [time, value] : steps) {
        At(100000 + time);
        player->RegainGhostGaugeByMove(300);
        EXPECT_EQ(Value(), value) << time;
    }
    Value() = 50;
    GAMEPROTO_CS_ANIM action;
    action.m_nAction = 3;
    Request(*player, &CPlayerObj::OnMsgAnim, action);
    // Action 3 costs 33, and 50 - 33 = 17. The second one costs more than is left, and the gauge
    // stops at 0 instead of going below.
    EXPECT_EQ(Value(), 17);
    Request(*player, &CPlayerObj::OnMsgAnim, action);
    EXPECT_EQ(Value(), 0);
}

TEST_F(GhostGauges, OfHumansFillByShootingAndDrain) {
    Begin(kGameTypeGhostElimination, false);
    Arm(*player, kRifle);
    player->AddGhostGaugeForShot();
    const float cost = g_pRoundMgr->GetShotCost(GetWeaponBute(kRifle)->WeaponClass);
    EXPECT_EQ(Value(), cost);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_GHOSTGAUGEINFO>({}, MSG_SC_GHOSTGAUGEINFO).m_fGauge, cost);

    Value() = 50;
    // The shot was at 100000. Draining starts three seconds later, so 2999 ms change nothing and
    // 3000 ms take 10.
    At(102999);
    player->OnGaugeRecoveryReq();
    EXPECT_EQ(Value(), 50);
    At(103000);
    player->OnGaugeRecoveryReq();
    EXPECT_EQ(Value(), 40);
    player->OnGaugeRecoveryReq();
    EXPECT_EQ(Value(), 40) << "once a second";
}

TEST_F(GhostGauges, OfStandingStillAreWorthAKill) {
    Begin(kGameTypeZeda4, false);
    player->m_fStandStillRate = 10;
    player->m_fStandStillGauge = 85;
    RespawnInfo& record = *g_pRoundMgr->GetRespawnInfo(0);
    record.m_bInUse = record.m_bInRound = true;
    // Steps of 10 from 85, cut at 100. The kill is given when 100 is reached, and the gauge keeps
    // showing 100 until the next step sets it to 0 without a second kill.
    const std::pair<float, int> steps[] = {{95, 0}, {100, 1}, {0, 1}, {10, 1}};
    std::uint32_t now = 100000;
    for (const auto& [value, kills] : steps) {
        At(now += 1000);
        player->OnNvsGhostStopTime();
        player->OnNvsGhostStopTime();  // too early
        EXPECT_EQ(player->m_fStandStillGauge, value);
        EXPECT_EQ(player->m_tScore[kScoreKills], kills);
    }
    // Eight calls were made, but just the one that gave the kill sent him a score.
    EXPECT_EQ(Heard(player->m_hClient, MSG_SC_SCORE).size(), 1u) << "he sees it at once";
    for (const bool says : {true, false}) {
        // He counts as moving in two ways. In the first pass a start of moving is noted, in the
        // second that is cleared and a report carries him 300 units away. Five seconds are long
        // enough for another gain, so the unchanged 10 is due to the movement.
        player->m_GhostGauge.m_nMoveStart = says ? now : 0;
        At(now += 5000);
        if (!says) player->OnMsgVelAndRot({.m_vPosition = {300, 0, 0}, .m_nInterval = 10});
        player->OnNvsGhostStopTime();
        EXPECT_EQ(player->m_fStandStillGauge, 10) << "he moves";
    }
    At(now += 5000);
    player->m_bAlive = false;
    player->OnNvsGhostStopTime();
    EXPECT_EQ(player->m_fStandStillGauge, 10) << "he is dead";
}
