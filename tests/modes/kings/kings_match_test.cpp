/*
 * Plays whole Kings matches through simulated clients and checks the stages, roles, points and
 * messages that come out. A test begins a match, advances it with RunTo as far as a named stage or
 * with Run for some seconds, and lets clients act in between. Stages follow one another, so a test
 * has to name them in the order in which the match reaches them. The rule and the point book are
 * singletons, so a flag that a test forces into them has to be put back.
 */
#include "tests/modes/kings/kings_match.h"
#include "character/damage_types.h"

#include "equipment/weapon.h"
#include "modes/kings/points.h"
#include "protocol/game_end.h"
#include "protocol/kings.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "world/start_point.h"

#include <set>

namespace {

TEST_F(KingsMatchTest, WhoeverWinsTheFightCommands) {
    BeginKings();
    MatchClient &best = At(0), &other = At(8);
    const LTVector place = best.Character().GetPosition();
    // StandAt takes the place of the feet, and a character's position lies 90 above them: place.y
    // - 60 comes out as place.y + 30. The 300 sideways are refused at this stage, while the height
    // is accepted.
    best.StandAt({place.x + 300, place.y - 60, place.z});
    EXPECT_EQ(best.Character().GetPosition(), (LTVector{place.x, place.y + 30, place.z})) << "he may only fall";
    RunTo(kKingsCommanderPreparation);
    EXPECT_TRUE(best.HasWeapon(kTargetSlotPrimary)) << "everybody gets his weapons";
    Run(4);
    best.Shoot(other, 30);
    EXPECT_EQ(other.Character().m_nHealth, 100) << "the fight hasn't begun";

    RunTo(kKingsCommanderFight);
    ForgetMessages();
    WinFight(0);
    RunTo(kKingsCommanderAnnouncement);
    Run(0.1f);
    EXPECT_TRUE(best.Heard<GAMEPROTO_SC_KINGS_DEATH_MATCH_END>(MSG_SC_KINGS_DEATH_MATCH_END).at(0).m_bCommander);
    EXPECT_FALSE(other.Heard<GAMEPROTO_SC_KINGS_DEATH_MATCH_END>(MSG_SC_KINGS_DEATH_MATCH_END).at(0).m_bCommander);
    const auto points = other.Heard<GAMEPROTO_SC_KINGS_POINT_CHANGE>(MSG_SC_KINGS_POINT_CHANGE).at(0);
    EXPECT_EQ(points.m_nPoints[0], 3 * 10 + 10) << "three kills, and the command";
    EXPECT_EQ(points.m_nPendingPoints[0], 40);
    EXPECT_EQ(points.m_nPoints[8], 0);
    other.Character().SendScoreBoardOnce();
    const auto board = other.Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES).at(0);
    EXPECT_TRUE(board.m_nTeamScores.empty());
    EXPECT_EQ(board.m_Rows[0].m_nModeValues[1], 40);

    RunTo(kKingsChoice);
    EXPECT_EQ(Role(0), kKingsCommander);
    EXPECT_EQ(Role(8), kKingsFollower);
    EXPECT_TRUE(other.Character().m_bAlive);
}

TEST_F(KingsMatchTest, OnlyTheCommanderChooses) {
    BeginKings();
    RunTo(kKingsCommanderFight);
    WinFight(0);
    RunTo(kKingsChoice);
    ForgetMessages();
    At(8).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = 1, .m_bFinal = true});
    EXPECT_EQ(Stage(), kKingsChoice);
    // 2 is the last valid place, 3 is the first beyond it, and -7 is below the range. Both invalid
    // ones are answered with -1 rather than ignored. The count of three answers also shows that
    // the follower's request above got none.
    for (const int offer : {2, 3, -7}) At(0).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = offer});
    const auto answers = At(8).Heard<Choice>(MSG_SC_KINGS_ACK_MISSION_CHOICE_CHANGE);
    ASSERT_EQ(answers.size(), 3u);
    EXPECT_EQ(answers[0].m_nOffer, 2);
    EXPECT_EQ(answers[1].m_nOffer, -1) << "there are three";
    EXPECT_EQ(answers[2].m_nOffer, -1);
    At(0).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = 1, .m_bFinal = true});
    EXPECT_EQ(Stage(), kKingsChoiceConfirmation);
    RunTo(kKingsChoice);  // after the mission
    ForgetMessages();
    // Nobody chooses during these eleven seconds, so the time for it runs out and one final choice
    // is made for the commander.
    Run(11);
    const auto automatic = At(8).Heard<Choice>(MSG_SC_KINGS_ACK_MISSION_CHOICE_CHANGE);
    ASSERT_EQ(automatic.size(), 1u) << "chance chooses for him";
    EXPECT_TRUE(automatic[0].m_bFinal);
}

TEST_F(KingsMatchTest, TheBestBecomesKing) {
    BeginKings();
    // Each round brings slot 0 the 40 points of a won fight. 40 aren't enough for a candidate, but
    // 80 are, so the stage after the loop depends on both rounds.
    for (int set = 0; set < 2; ++set) {
        RunTo(kKingsCommanderFight);
        WinFight(0);
        PassMissions(0);
    }
    ASSERT_EQ(Stage(), kKingsCandidatePreparation) << "he has enough points now";
    EXPECT_EQ(Role(0), kKingsCandidate);
    RunTo(kKingsBlockerFight);
    At(0).Shoot(At(1), 30);
    At(1).Shoot(At(0), 30);
    EXPECT_EQ(At(1).Character().m_nHealth + At(0).Character().m_nHealth, 200) << "candidates have no part in it";
    Kill(At(1), At(8));
    RunTo(kKingsKingFight);
    EXPECT_EQ(Role(1), kKingsBlocker);
    EXPECT_EQ(Role(8), kKingsContender);
    Kill(At(0), At(1));
    Kill(At(0), At(9));
    RunTo(kKingsKingAnnouncement);
    EXPECT_EQ(Role(0), kKingsKing);

    RunTo(kKingsCoronation);
    ForgetMessages();
    const GameEndImage report = RunToReport();
    const auto ends = At(1).Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
    EXPECT_EQ(report.m_nKing, 100);
    EXPECT_EQ(report.m_nRunnerUp, 0) << "nobody else had enough points";
    EXPECT_EQ(report.m_nMissions, 4);
    EXPECT_EQ(report.m_nCommanders, 2);
    EXPECT_TRUE(report.m_bWasKing[0]);
    EXPECT_EQ(report.m_nWasCommander[0], 2);
    // Two sets of 40 points, and 10 for each of the two kills in the king's fight: 80 + 20 = 100.
    // Slot 1 has the 10 for its kill in the blockers' fight.
    EXPECT_EQ(report.m_nKingsPoints[0], 80u + 20);
    EXPECT_EQ(report.m_nKingsPoints[1], 10u);
}

TEST_F(KingsMatchTest, ALostCommanderMakesRoomForTheNext) {
    BeginKings();
    RunTo(kKingsCommanderFight);
    WinFight(0);
    RunTo(kKingsChoice);
    At(0).Leave();
    Run(1);
    EXPECT_EQ(Stage(), kKingsCommanderLost);
    RunTo(kKingsCommanderPreparation);
    EXPECT_EQ(Role(8), kKingsContender);
    At(8).Leave();
    Run(1);
    EXPECT_EQ(Stage(), kKingsCommanderPreparation);
    ForgetMessages();
    At(9).Leave();  // nobody is left to fight
    EXPECT_EQ(RunToReport().m_nKing, 0);
}

TEST_F(KingsMatchTest, WhoeverOnlyWatchesCanLeave) {
    host::Room kings{.gameType = kGameTypeKings};
    kings.users = Users({0, 8, 9});
    kings.users[9].isObserver = true;
    Begin(kings);
    At(9).Leave();
    // There is no expectation after this: that the two players who remain still reach the fight is
    // the result.
    RunTo(kKingsCommanderFight);
}

TEST_F(KingsMatchTest, WhoeverComesLateWaitsForTheNextRole) {
    BeginKings();
    RunTo(kKingsCommanderFight);
    MatchClient& late = At(9);
    late.Leave();
    ForgetMessages();
    ASSERT_TRUE(late.Enter());
    Run(1);
    EXPECT_EQ(Role(9), kKingsWaiting);
    EXPECT_FALSE(late.Character().m_bAlive);
    const auto stages = late.Heard<GAMEPROTO_SC_KINGS_STAGE_CHANGE>(MSG_SC_KINGS_STAGE_CHANGE);
    ASSERT_FALSE(stages.empty());
    EXPECT_EQ(stages.back().m_nStage, kKingsCommanderFight);
    WinFight(0);
    RunTo(kKingsChoice);
    EXPECT_EQ(Role(9), kKingsFollower);
    EXPECT_TRUE(late.Character().m_bAlive);
    EXPECT_TRUE(late.HasWeapon(kTargetSlotPrimary));
}

TEST_F(KingsMatchTest, BeginsAnewWhenThePracticeIsOver) {
    host::Room kings{.gameType = kGameTypeKings, .startWithAnyPlayer = true};
    kings.users = Users({0});
    Begin(kings);
    RunTo(kKingsResult);
    RunTo(kKingsMission);
    const GameRule_KingsMode& rule = GameRule_KingsMode::GetInstance();
    // The expectations at the end only mean something if there is a card, a finished mission and
    // points to lose.
    ASSERT_TRUE(rule.GetCurrentCard() && rule.m_nMissionsDone > 0 && GetKingsPoints(&At(0).Character()) > 0);
    // The late user has to be ordered into slot 8 before his client connects. The client takes
    // part only after its first update, which is sent by hand here.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 8, {.id = "late", .number = 108}));
    const HCLIENT late = engine.AddClient("late");
    ASSERT_TRUE(engine.EnterWorld(late));
    Send(late, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    Run(1);
    EXPECT_EQ(Stage(), kKingsOpening);
    EXPECT_EQ(Role(0), kKingsContender);
    EXPECT_EQ(GetKingsPoints(&At(0).Character()), 0);
    EXPECT_EQ(rule.m_nMissionsDone, 0);
    EXPECT_FALSE(rule.GetCurrentCard()) << "his mission is over";
}

TEST_F(KingsMatchTest, WhoeverStillLoadsHasNoMission) {
    BeginKings();
    RunTo(kKingsCommanderFight);
    At(9).Leave();
    const HCLIENT client = engine.AddClient(At(9).Who().introduction);
    // He enters the world but sends no first update, so he is still loading while the fight is won
    // and the mission begins.
    ASSERT_TRUE(engine.EnterWorld(client));
    WinFight(0);
    RunTo(kKingsMission);
    Send(client, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    EXPECT_EQ(Role(9), kKingsWaiting);
    At(0).Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    EXPECT_EQ(Role(0), kKingsCommander) << "he only asks again";
}

TEST_F(KingsMatchTest, AFightThatNobodySurvivesIsFoughtAgain) {
    BeginKings({0, 1, 8});
    GameRule_KingsMode& rule = GameRule_KingsMode::GetInstance();
    CKingsPointMgr& book = CKingsPointMgr::GetInstance();
    RunTo(kKingsCommanderFight);
    // A kill is worth 10 points, so six make 60 for each of the two. That makes the king's fight
    // come after one set instead of two.
    for (const int slot : {0, 1}) book.AddPoints(&At(slot).Character(), kKingsPointUserKill, 6);
    WinFight(0);
    PassMissions(0);
    RunTo(kKingsKingFight);
    ForgetMessages();
    const std::uint16_t grenade = GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotThrowable1))->m_nWeaponId;
    // Each player is the source of the blasts at his own feet. The limit of ten keeps the loop
    // from running forever if somebody can't be hurt.
    for (const int slot : {0, 1, 8})
        for (int blast = 0; blast < 10 && At(slot).Character().m_bAlive; ++blast)
            At(slot).SufferExplosion(At(slot).Feet(), grenade, At(slot).Slot());
    EXPECT_EQ(GetPendingPoints(&At(8).Character()), 0) << "nobody earns anything for his own death";
    Run(1);
    EXPECT_EQ(rule.m_nStage, kKingsKingFight) << "its time isn't over";
    RunTo(kKingsCandidatePreparation);
    EXPECT_TRUE(At(0).Character().m_bAlive);
}

TEST_F(KingsMatchTest, AFightThatNobodySurvivesLeadsToMissionsWithoutACommander) {
    BeginKings({0, 1, 8});
    RunTo(kKingsCommanderFight);
    // 200 is twice the full health, and everyone is both source and target, so all die and nobody
    // is left as the winner.
    for (const int slot : {0, 1, 8})
        DamageStruct{.m_fDamageAmount = 200, .m_eDamageType = kDamageExplosion}.Send(At(slot).Object(),
                                                                                     At(slot).Object());
    RunTo(kKingsCommanderAnnouncement);
    RunTo(kKingsMission);
    for (const int slot : {0, 1, 8}) EXPECT_EQ(Role(slot), kKingsFollower);
    RunTo(kKingsResult);
    RunTo(kKingsSetEnd);
    RunTo(kKingsCommanderFight);
    WinFight(1);
    RunTo(kKingsChoice);
    EXPECT_EQ(Role(1), kKingsCommander);
}

struct Award {
    int kind, count;
    bool isLimited, isRandom;
    int points;
};
struct KingsPoints : KingsMatchTest, testing::WithParamInterface<Award> {};

TEST_P(KingsPoints, AreGivenAsTheScriptsSay) {
    BeginKings();
    const Award& award = GetParam();
    CKingsPointMgr& book = CKingsPointMgr::GetInstance();
    CCharacter& player = At(0).Character();
    // The flag lives in the shared point book, so it is cleared right after the call and before
    // the checks.
    book.m_bRandomMission = award.isRandom;
    book.AddPoints(&player, award.kind, award.count, award.isLimited);
    book.m_bRandomMission = false;
    EXPECT_EQ(GetPendingPoints(&player), award.points);
    EXPECT_EQ(GetKingsPoints(&player), 0);
    // A success counts as one whatever count was passed, even when it brings no points, as with
    // -3.
    EXPECT_EQ(FindKingsMember(&player)->m_nMissionSuccesses, award.kind == kKingsPointMissionSuccess);
}
// Three free kills bring 15, or 22 in a random mission, which is half as much again without the
// fraction. The limit stops nine blocked missions at 30. A negative count takes nothing away, and
// kind 10 brings nothing.
INSTANTIATE_TEST_SUITE_P(Awards, KingsPoints,
                         testing::Values(Award{kKingsPointFreeKill, 3, false, false, 15},
                                         Award{kKingsPointFreeKill, 3, false, true, 22},
                                         Award{kKingsPointBlockSuccess, 9, true, false, 30},
                                         Award{kKingsPointMissionSuccess, -3, false, false, 0},
                                         Award{10, 1, false, false, 0}));

TEST_F(KingsMatchTest, HandsOutAllStartsBeforeOneComesAgain) {
    BeginKings();
    GameStartPoint& starts = *GetGameStartPoint();
    starts.ShuffleStartSlots();
    // A place that comes twice is kept once, so the size only reaches 16 if no start was repeated.
    std::set<std::pair<float, float>> places;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const auto place = starts.GetStartPoint(slot);
        ASSERT_TRUE(place);
        places.emplace(place->m_vPosition.x, place->m_vPosition.z);
    }
    EXPECT_EQ(places.size(), 16u);
}

}  // namespace
