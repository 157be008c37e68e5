/*
 * Plays whole football matches through test clients and checks what those clients hear, how the
 * ball moves and what is scored. BeginPlay starts a match on the pitch of kPitch and runs it to
 * free play. After that the tests send client messages through PickUp, Kick, Move, Rest and Claim
 * and let time pass, since goals, fades and countdowns show up as the match runs. The rule is one
 * global instance, so phase and kick are read from there.
 */
#include "cheat/checks.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/soccer/rule.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/notices.h"
#include "protocol/player_requests.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "tests/support/allocations.h"
#include "tests/support/packed_tables.h"
#include "tests/support/played_match.h"

#include <cmath>

namespace {

constexpr int kSoccerMap = 37;
// The goals are named after the team that scores in them, not the one that owns the zone: kGoalOf0
// is the middle of the zone with Team 1 in kPitch, at z 1500. All three places repeat numbers from
// that text, so both have to change together.
constexpr LTVector kKickOff{0, 20, 0}, kGoalOf0{0, 100, 1500}, kGoalOf1{0, 100, -1500};

/// The goals are behind the starts, and the ball lies in the middle.
constexpr const char* kPitch =
    "GameStartPoint\n Name Ball\n Pos 0 20 0\n"
    "CSoccerGoalZone\n Name CSoccerGoalZone00\n Pos 0 100 1500\n Dims 300 100 100\n Team 1\n"
    "CSoccerGoalZone\n Name CSoccerGoalZone0\n Pos 0 100 -1500\n Dims 300 100 100\n Team 0\n"
    "CSoccerRespawnPoint\n Name CSoccerRespawnPoint0\n Pos -700 90 -500\n"
    "CSoccerRespawnPoint\n Name CSoccerRespawnPoint1\n Pos -700 90 500\n";

class Soccer : public PlayedMatch {
protected:
    // The users are filled in from slots, so whatever a caller puts into room.users is lost. The
    // 6.5 seconds carry the match past its opening, and forgetting the messages lets later counts
    // start at zero.
    void BeginPlay(host::Room room = {.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30},
                   std::initializer_list<int> slots = {0, 1, 8, 9}) {
        room.users = Users(slots);
        Begin(room, kPitch, kSoccerMap);
        Run(6.5f);
        ASSERT_EQ(Phase(), kSoccerPlay);
        ForgetMessages();
    }
    static int Phase() { return GameRule_SoccerMode::GetInstance().m_ePhase; }
    static bool HasBall(const MatchClient& player) { return player.Character().m_bHoldsSoccerBall; }
    static void StandIn(MatchClient& player, const LTVector& middle) { player.StandAt({middle.x, 0, middle.z}); }
    static void PickUp(MatchClient& player) {
        player.Say(MSG_CS_SOCCER_PICKUP_BALL, GAMEPROTO_CS_SOCCER_PICKUP_BALL{});
    }
    static void Kick(MatchClient& player) { player.Say(MSG_CS_SOCCER_DROP_BALL, GAMEPROTO_CS_SOCCER_DROP_BALL{}); }
    static void Claim(MatchClient& player, int scorer, const LTVector& ball) {
        player.Say(MSG_CS_SOCCER_BALLGOAL_IN, GAMEPROTO_CS_SOCCER_BALLGOAL_IN{
                                                  .m_nPlayer = static_cast<std::uint8_t>(scorer), .m_vPosition = ball});
    }
    // Move reports a ball in flight and Rest the place where it came to lie. After an accepted
    // Rest both are ignored until the next kick.
    static void Move(MatchClient& player, const LTVector& ball) {
        player.Say(MSG_CS_SOCCER_DROP_BALL_MOVE_POS, GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS{.m_vPosition = ball});
    }
    static void Rest(MatchClient& player, const LTVector& ball) {
        player.Say(MSG_CS_SOCCER_DROP_BALL_LAST_POS, GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS{.m_vPosition = ball});
    }
};

TEST_F(Soccer, WhoeverCarriesTheBallIntoTheOthersGoalScores) {
    BeginPlay();
    MatchClient &anna = At(0), &ben = At(8);
    EXPECT_EQ(GetSoccerBallPosition(), kKickOff);
    PickUp(anna);
    PickUp(ben);
    // A refused pick-up is answered too, with kNoPlayer, and both clients hear both answers.
    const auto answers = ben.Heard<GAMEPROTO_SC_SOCCER_PICKUP_BALL>(MSG_SC_SOCCER_PICKUP_BALL);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers[0].m_nPlayer, 0);
    EXPECT_EQ(answers[1].m_nPlayer, kNoPlayer) << "she has it";
    EXPECT_EQ(anna.CountHeard(MSG_SC_SOCCER_PICKUP_BALL), 2u);

    StandIn(anna, kGoalOf1);
    Run(0.3f);
    EXPECT_EQ(Phase(), kSoccerPlay) << "that is her own goal";
    StandIn(anna, kGoalOf0);
    Run(0.3f);
    const auto goals = ben.Heard<GAMEPROTO_SC_SOCCER_GOAL_IN>(MSG_SC_SOCCER_GOAL_IN);
    ASSERT_EQ(goals.size(), 1u);
    EXPECT_EQ(goals[0].m_nPlayer, 0);
    EXPECT_EQ(goals[0].m_nTeam, 0);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(0), 3);
    EXPECT_EQ(anna.Character().m_tScore[kScoreKills], 3);
    EXPECT_EQ(anna.Character().m_nKillStreak, 3) << "each counts like a kill";

    anna.Shoot(ben, 30);
    EXPECT_EQ(ben.Character().m_nHealth, 100) << "all celebrate";
    const LTVector place = ben.Character().GetPosition();
    // His client reports a walk to the middle, but the server has to keep him where he was during
    // the celebration.
    StandIn(ben, {});
    EXPECT_EQ(ben.Character().GetPosition(), place);

    // The goal fell at most 0.3 seconds ago, so up to 3.8 seconds after it no fade may have begun.
    // The next 7.5 seconds have to hold the fade, the whole count and the new kick-off.
    Run(3.5f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SOCCER_FADESTART), 0u);
    ForgetMessages();
    Run(7.5f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SOCCER_FADESTART), 1u);
    std::vector<int> counts;
    for (const auto& count : ben.Heard<GAMEPROTO_SC_SOCCER_START_COUNT>(MSG_SC_SOCCER_START_COUNT))
        counts.push_back(count.m_nCount);
    EXPECT_EQ(counts, (std::vector{5, 4, 3, 2, 1, 0}));
    EXPECT_EQ(Phase(), kSoccerPlay);
    EXPECT_FALSE(HasBall(anna));
    EXPECT_EQ(GetSoccerBallPosition(), kKickOff);
    EXPECT_EQ(anna.Character().GetPosition(), (LTVector{-1500, 90, -1000})) << "back at her start";
    Run(5);  // in which nobody can be hurt
    anna.Shoot(ben, 30);
    EXPECT_LT(ben.Character().m_nHealth, 100);
}

TEST_F(Soccer, StrictServersForgiveAStumbleBeforeTheKickOff) {
    engine.SetDataFolders({"sample/strict", PackedTables(), "sample"});
    BeginPlay();
    MatchClient& anna = At(0);
    GameRule_SoccerMode::GetInstance().RecordGoal(0);
    RunUntil([] { return Phase() == kSoccerCountdown; });
    const LTVector start = anna.Feet();
    // The distance counts from the start, not from the last step. The loop therefore moves her one
    // unit at a time up to 4, and the 200 afterwards is a jump of 196.
    const auto step = [&](float way) {
        anna.StandAt(start + LTVector{way, 0, 0});
        Run(0.1f);
        return anna.Character().m_bHackReported;
    };
    for (int i = 0; i < 5; ++i) EXPECT_FALSE(step(static_cast<float>(i)));
    EXPECT_TRUE(step(200)) << "nobody runs yet";
    for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
}

TEST_F(Soccer, OnlyWhoHasShotCanClaimTheGoalAndMoveTheBall) {
    BeginPlay();
    MatchClient &anna = At(0), &carla = At(1), &ben = At(8);
    anna.Character().m_rRotation = {};  // she looks along z
    PickUp(anna);
    Kick(anna);
    const LTVector& kick = GameRule_SoccerMode::GetInstance().m_vBallVelocity;
    // Together these are a speed of 2000 at 35 degrees upwards: 2000 * sin 35 = 1147.2 and 2000 *
    // cos 35 = 1638.3.
    EXPECT_NEAR(kick.y, 1147.2f, 0.1f);
    EXPECT_NEAR(kick.z, 1638.3f, 0.1f);

    const LTVector before = GetSoccerBallPosition();
    Move(ben, kGoalOf1);
    Rest(ben, kGoalOf1);
    Kick(ben);
    EXPECT_EQ(GetSoccerBallPosition(), before);
    // Four wrong claims: by a mate for herself, by a mate in the name of the shooter, by the
    // shooter in her own goal, and by the shooter at z 1300, which is 200 short of the goal's
    // middle while the zone reaches 100.
    Claim(carla, 1, kGoalOf0);
    Claim(carla, 0, kGoalOf0);
    Claim(anna, 0, kGoalOf1);
    Claim(anna, 0, {0, 100, 1300});
    Run(0.1f);
    EXPECT_EQ(Phase(), kSoccerPlay);

    // The field ends between x 1803 and 1803.5. A ball at rest just inside stays there, and later
    // reports don't move it; one just outside goes back to the kick-off.
    Rest(anna, {1803, 20, 0});
    EXPECT_EQ(GetSoccerBallPosition(), (LTVector{1803, 20, 0}));
    Rest(anna, {700, 20, 0});
    Move(anna, {700, 20, 0});
    EXPECT_EQ(GetSoccerBallPosition(), (LTVector{1803, 20, 0})) << "it lies there";
    PickUp(anna);
    Kick(anna);
    Rest(anna, {1803.5f, 20, 0});
    EXPECT_EQ(GetSoccerBallPosition(), kKickOff) << "it was out of the field";
    // The reset ends the flight, so further reports and even a claim for it count for nothing. A
    // second reset would show in the count below.
    Rest(anna, {1803.5f, 20, 0});
    Rest(anna, {1700, 20, 0});
    EXPECT_EQ(GetSoccerBallPosition(), kKickOff) << "her client reports the old flight";
    Claim(anna, 0, kGoalOf0);
    Run(0.1f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SOCCER_RESET_BALL), 1u);
    EXPECT_EQ(Phase(), kSoccerPlay);

    StandIn(anna, {});
    PickUp(anna);
    Kick(anna);
    // The claim is sent once, right after the kick, and the rule has to keep it until the ball
    // could have got there. At speed 2000 the 1500 units from the middle to the goal take 0.75
    // seconds, which lies between the checks at 0.6 and 0.9.
    Claim(anna, 0, kGoalOf0);
    Run(0.6f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SOCCER_GOAL_IN), 0u) << "no ball flies that fast";
    Run(0.3f);
    EXPECT_EQ(ben.CountHeard(MSG_SC_SOCCER_GOAL_IN), 1u);
}

TEST_F(Soccer, ABallThatLiesNowhereNearTheGoalIsNoGoal) {
    BeginPlay();
    PickUp(At(0));
    Kick(At(0));
    Rest(At(0), {500, 20, 0});
    // The long wait rules out the flight time as the reason for the refusal; what is left is the
    // ball at rest more than 1500 units from the goal.
    Run(5);
    Claim(At(0), 0, kGoalOf0);
    Run(0.1f);
    EXPECT_EQ(Phase(), kSoccerPlay);
}

TEST_F(Soccer, TheBallTakesNoMemory) {
    BeginPlay();
    MatchClient& anna = At(0);
    PickUp(anna);
    const auto fly = [&] { Move(anna, {0, 50, 0}); };
    EXPECT_EQ(CountAllocations(engine, [&] { Kick(anna); }), 0);
    EXPECT_EQ(CountAllocations(engine, fly), 0);
    // Shows that the move was accepted; a message that is ignored might allocate nothing either.
    EXPECT_EQ(GetSoccerBallPosition(), (LTVector{0, 50, 0}));
    EXPECT_EQ(CountAllocations(engine, [] { RuleHook_Update(0.1f); }), 0);
}

TEST_F(Soccer, ABallWhosePlayerLeavesIsMovedByAnotherClient) {
    away = {9};
    BeginPlay();
    PickUp(At(0));
    At(0).Leave();
    Run(0.1f);
    const auto movers = At(8).Heard<GAMEPROTO_SC_SOCCER_CHANGE_UPDATE_USER>(MSG_SC_SOCCER_CHANGE_UPDATE_USER);
    ASSERT_EQ(movers.size(), 1u);
    EXPECT_EQ(movers[0].m_nPlayer, 1);
    Rest(At(1), {100, 20, 100});

    ASSERT_TRUE(At(9).Enter());
    Run(1);
    const auto balls = At(9).Heard<GAMEPROTO_SC_SOCCER_DROP_BALL>(MSG_SC_SOCCER_DROP_BALL);
    ASSERT_FALSE(balls.empty());
    EXPECT_EQ(balls.back().m_vPosition, (LTVector{100, 20, 100}));
    EXPECT_EQ(balls.back().m_nKind, 1) << "it lies there";
    EXPECT_EQ(balls.back().m_nPlayer, kNoPlayer);
}

TEST_F(Soccer, AnotherClientAlsoMovesTheBallThatLies) {
    BeginPlay();
    PickUp(At(0));
    Kick(At(0));
    Rest(At(0), {100, 20, 100});
    At(0).Leave();
    Run(0.1f);
    const auto movers = At(8).Heard<GAMEPROTO_SC_SOCCER_CHANGE_UPDATE_USER>(MSG_SC_SOCCER_CHANGE_UPDATE_USER);
    ASSERT_EQ(movers.size(), 1u);
    EXPECT_EQ(GameRule_SoccerMode::GetInstance().m_nBallMover, movers[0].m_nPlayer);
    ASSERT_TRUE(At(8).Character().m_bAlive);
}

TEST_F(Soccer, AGoalBringsNobodyIntoPlayWhoWatchesOrLoads) {
    // BeginPlay can't serve here, because it fills room.users itself and would lose the observer
    // flag.
    host::Room room{.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30};
    room.users = Users({0, 1, 8, 9, 15});
    room.users[15].isObserver = true;
    loading = {9};
    Begin(room, kPitch, kSoccerMap);
    Run(6.5f);
    ASSERT_FALSE(At(15).Character().m_bAlive);
    ASSERT_FALSE(At(9).Character().m_bAlive);
    PickUp(At(0));
    StandIn(At(0), kGoalOf0);
    Run(6);
    ASSERT_EQ(Phase(), kSoccerCountdown);
    EXPECT_TRUE(At(8).Character().m_bAlive);
    EXPECT_FALSE(At(15).Character().m_bAlive);
    EXPECT_FALSE(At(9).Character().m_bAlive);
}

TEST_F(Soccer, EachRoundBeginsWithOneFreeBall) {
    BeginPlay({.gameType = kGameTypeTeamMatch, .goal = 9, .rounds = 9}, {0, 8});
    MatchClient &anna = At(0), &ben = At(8);
    // The celebration lasts longer than 3.5 seconds, so a goal with less than two seconds left is
    // still pending when the round ends.
    RunUntil([] { return g_pRoundMgr->m_fRoundTimeLeft < 2; }, 600);
    PickUp(ben);
    StandIn(ben, kGoalOf1);
    RunUntil([] { return g_pRoundMgr->IsBetweenRounds(); });
    EXPECT_TRUE(IsSoccerGoalPending()) << "they still celebrate";
    RunUntil([] { return !g_pRoundMgr->IsBetweenRounds(); });
    EXPECT_FALSE(IsSoccerGoalPending());
    EXPECT_EQ(g_pServer->FindObjects("SoccerBall").size(), 1u);
    PickUp(anna);
    EXPECT_TRUE(HasBall(anna));
}

/// The round may end at any moment between a goal and the next kick-off.
TEST_F(Soccer, NobodyIsSentBackToHisStartAfterTheEnd) {
    BeginPlay({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 1}, {0, 8});
    // With 4.7 seconds left the round ends during the fade, after the celebration and before the
    // countdown.
    RunUntil([] { return g_pRoundMgr->m_fRoundTimeLeft < 4.7f; }, 90);
    PickUp(At(0));
    StandIn(At(0), kGoalOf0);
    RunUntil([] { return g_pRoundMgr->IsBetweenRounds(); });
    ASSERT_EQ(Phase(), kSoccerFade);
    const LTVector place = At(0).Character().GetPosition();
    ForgetMessages();
    // A goal reaches the countdown within six seconds, and 4.7 + 3 = 7.7 have passed after this
    // wait, so a return to the starts would show.
    Run(3);
    EXPECT_EQ(At(0).Character().GetPosition(), place);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SOCCER_START_COUNT), 0u);
}

/// Who has the ball at the end may still run into the goal.
TEST_F(Soccer, NobodyScoresAfterTheEnd) {
    BeginPlay({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 1}, {0, 8});
    MatchClient &anna = At(0), &ben = At(8);
    // This kill puts team 1 ahead by one. A goal for team 0 after the end would add three and turn
    // the result around, so the winner shows whether it was counted.
    Kill(ben, anna);
    RunUntil([&] { return anna.Character().m_bAlive; });
    PickUp(anna);
    ASSERT_TRUE(HasBall(anna));
    RunUntil([] { return g_pRoundMgr->IsBetweenRounds(); }, 90);
    StandIn(anna, kGoalOf0);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nKills[0], 0);
}

}  // namespace
