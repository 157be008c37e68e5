/*
 * Plays short matches of the light team mode with simulated clients and checks who carries the
 * bomb, how planting, defusing and wire cutting run, and what still holds once the match goes on
 * elsewhere. The steps that the tests share have an order: a round must run before a plant, and a
 * defusal needs the planted bomb, which is reached through the global g_pExplosive. Results are
 * read from the messages that clients heard and from the globals.
 */
#include "modes/team/light_team_match.h"
#include "cheat/options.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/team/light/player.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "protocol/items.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/running_game.h"
#include "protocol/weapon.h"
#include "protocol/wire_bomb.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

namespace {

constexpr const char* kSiteEverywhere = "C4AreaObject\n Name Site\n Pos 0 50 0\n Index 0\n Dims 2500 200 2500\n";
// The bomb's time is the longer one, so it can outlast the round. The waits in the tests are
// worked out from both.
constexpr float kTableRoundTime = 30, kTableBombTime = 35;  // of sample/tables/

class LightMatch : public PlayedMatch {
protected:
    void BeginRound(bool wireBomb = false) {
        Begin({.gameType = kGameTypeLightTeamMatch, .rounds = 1, .wireBomb = wireBomb}, kSiteEverywhere);
    }
    // Uses up 1 + 3.5 = 4.5 s of match time, which the tests' waits have to allow for. A failed
    // ASSERT leaves just this helper, not the calling test.
    void Plant(MatchClient& planter) {
        planter.TakeWeapon(kTargetSlotBomb);
        Run(1);
        planter.Animate("M-shoot-c4-upper", MatchClient::kUpperBody);
        Run(3.5f);
        ASSERT_EQ(g_pExplosive->m_nState, BombState::Planted);
    }
    // Needs a planted bomb, whose position tells where to stand. The ASSERT wants exactly one
    // answer among the messages kept, so a second attempt by the same client needs ForgetMessages
    // first.
    void StartDefusing(MatchClient& defuser) {
        defuser.StandAt(g_pExplosive->m_vPosition + LTVector{100, -90, 0});
        Run(0.1f);
        defuser.Say(MSG_CS_REQ_CANDEFUSEC4, GAMEPROTO_CS_REQ_CANDEFUSEC4{.m_fDefuseTime = 7});
        ASSERT_EQ(defuser.CountHeard(MSG_SC_ACK_CANDEFUSEC4), 1u);
    }
    bool IsLastOne(int slot) const {
        return dynamic_cast<GamePlayer_LightTeamMatch&>(At(slot).Character()).m_bLastOneMan;
    }
    static void Cut(MatchClient& player, int wire) {
        player.Say(MSG_CS_WIRE_C4_DEFUSE, WireRequest{.m_nWire = static_cast<std::uint8_t>(wire)});
    }
};

TEST_F(LightMatch, EveryAttackerHasABombUntilOneIsPlanted) {
    BeginRound();
    EXPECT_NEAR(g_pRoundMgr->m_fRoundTimeLeft, kTableRoundTime, 1);
    EXPECT_TRUE(At(0).HasWeapon(kTargetSlotBomb) && At(1).HasWeapon(kTargetSlotBomb));
    EXPECT_FALSE(At(8).HasWeapon(kTargetSlotBomb));
    At(1).TakeWeapon(kTargetSlotBomb);
    At(1).Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotBomb});
    EXPECT_TRUE(At(1).HasWeapon(kTargetSlotBomb)) << "not while it is in his hand";

    Plant(At(0));
    const auto planted = HeardOnce<GAMEPROTO_SC_EXPLOSIVE_PLANT>(At(8).Client(), MSG_SC_EXPLOSIVE_PLANT);
    EXPECT_EQ(planted.m_nPlayer, 0);
    EXPECT_EQ(planted.m_fTimeLeft, kTableBombTime);
    // He still held his bomb when his mate planted, so taking it away must also put another weapon
    // in his hand.
    EXPECT_FALSE(At(1).HasWeapon(kTargetSlotBomb));
    EXPECT_EQ(At(1).Character().GetCurrentWeaponSlot(), kTargetSlotPrimary);
    At(9).Leave();
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_SENDC4OBJECT), 1u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_EXPLOSIVE_PLANT), 1u);
    // 4.5 s of planting and these 22 s go past the 20 s mark, where 10 s are left and the
    // countdown would otherwise come.
    Run(kTableRoundTime - 8);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_C4PLANT_COUNTDOWN), 0u) << "nothing is left to plant";
}

TEST_F(LightMatch, TheTimeToPlantIsAnnouncedOnce) {
    BeginRound();
    // At 18 s there are 12 left and no notice yet, since it is due at 10. The next 14 s end the
    // round.
    Run(kTableRoundTime - 12);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_C4PLANT_COUNTDOWN), 0u);
    Run(14);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    engine.ReceiveFromServerApp(host::OrderLateUser(
        room, 12, {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}}));
    const auto notice = HeardOnce<GAMEPROTO_SC_C4PLANT_COUNTDOWN>(At(8).Client(), MSG_SC_C4PLANT_COUNTDOWN);
    EXPECT_NEAR(notice.m_fTimeLeft, 10, 0.6);
    ForgetMessages();
    const HCLIENT late = Join("late");
    Send(late, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    Run(6);
    EXPECT_TRUE(MatchFixture::Heard(late, MSG_SC_C4PLANT_COUNTDOWN).empty()) << "nobody plants in the pause";
}

/// Not first the room's, which is five times as long.
TEST_F(LightMatch, EachRoundShowsItsOwnTimeAtOnce) {
    Begin({.gameType = kGameTypeLightTeamMatch, .rounds = 2});
    // Forgetting the messages in the pause makes the count of 1 prove that no wrong time came
    // before the right one.
    RunUntil([] { return g_pRoundMgr->IsBetweenRounds(); });
    ForgetMessages();
    RunUntil([this] { return At(8).CountHeard(MSG_SC_ROUNDSTART) > 0; });
    const auto times = At(8).Heard<GAMEPROTO_SC_ROUNDTIMELEFT>(MSG_SC_ROUNDTIMELEFT);
    ASSERT_EQ(times.size(), 1u);
    EXPECT_EQ(times[0].m_fTimeLeft, kTableRoundTime);
    EXPECT_GT(times[0].m_nHealth[8], 0) << "everybody lives again";
}

TEST_F(LightMatch, ADefusalTakesItsTime) {
    BeginRound();
    Plant(At(0));
    StartDefusing(At(8));
    // The option is shared, so it is put back at the end. Up to there only EXPECT checks follow,
    // which go on after a failure and let the restoring line run.
    CC4KitAbuse& option = GetCheckOption<CC4KitAbuse>();
    const CC4KitAbuse before = option;
    option.m_bActive = option.m_bKickUser = true;
    // A claim counts after 7 - 2 = 5 s: the first, at 4 s, is too early, the second, at 5.5 s, is
    // accepted. The early one must neither mark him nor spoil his defusal.
    for (const auto& [seconds, isDone] : {std::pair(4.0f, false), {1.5f, true}}) {  // 7 s, with 2 s of tolerance
        Run(seconds);
        At(9).Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
        EXPECT_EQ(g_pExplosive->m_nState, BombState::Planted) << "that isn't his";
        At(8).Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
        EXPECT_EQ(g_pExplosive->m_nState != BombState::Planted, isDone) << seconds;
        EXPECT_FALSE(At(8).Character().m_bHackReported) << "he may say it again";
    }
    option = before;
}

TEST_F(LightMatch, ADefuseKitMakesItFaster) {
    constexpr int kDefuseKit = 144;  // an item of the sample: 3 s faster
    host::Room ordered{.gameType = kGameTypeLightTeamMatch, .rounds = 1, .users = Users({0, 1, 8, 9})};
    ordered.users[8].items = {{.id = kDefuseKit}};
    Begin(std::move(ordered), kSiteEverywhere);
    Plant(At(0));
    StartDefusing(At(8));
    // Without the kit 5 s would be needed, so 3.9 s is enough just because the kit cuts the 7 s to
    // 4, less the tolerance.
    Run(3.9f);
    At(8).Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
    EXPECT_NE(g_pExplosive->m_nState, BombState::Planted);
}

TEST_F(LightMatch, TheFirstTeamFindsTheBombOfTheSecond) {
    Begin({.gameType = kGameTypeLightTeamMatch, .rounds = 2}, kSiteEverywhere);
    // The first round has already dealt its bombs to the other team, so the test waits for the
    // second.
    GetRoomInfo()->nBombTeam = 1;  // as the map may say, from the next round on
    RunUntil([this] { return At(8).HasWeapon(kTargetSlotBomb); }, 60);
    Run(1);
    ForgetMessages();
    Plant(At(8));
    for (const int slot : {8, 9, 0, 1}) At(slot).StandAt(At(slot).Feet());
    for (const int slot : {0, 1}) EXPECT_EQ(At(slot).CountHeard(MSG_SC_C4DETECTED), 1u);
    for (const int slot : {8, 9}) EXPECT_EQ(At(slot).CountHeard(MSG_SC_C4DETECTED), 0u);
}

TEST_F(LightMatch, AnotherServerHearsOfThePlantedBombAndWhereTheDroppedOneLies) {
    BeginRound();
    // With the bomb in his hand the drop would be refused. The other attacker plants his own, so
    // one bomb is planted while another lies on the ground.
    At(1).TakeWeapon(kTargetSlotPrimary);
    At(1).Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotBomb});
    Run(0.1f);
    ASSERT_FALSE(At(1).HasWeapon(kTargetSlotBomb));
    Plant(At(0));
    LTVector place;
    ASSERT_TRUE(FindDroppedBombPosition(&place));
    engine.ReceiveFromServerApp(host::OrderHandOver());
    const auto state = HeardOnce<GAMEPROTO_SC_GAME_RUNNING_INFO>({}, MSG_SC_GAME_RUNNING_INFO);
    EXPECT_TRUE(state.m_Match.bBombPlanted && state.m_Match.bBombDropped);
    EXPECT_EQ(state.m_Match.bombPosition, place);
}

TEST_F(LightMatch, ElsewhereEverybodyKeepsHisBombAndNobodyIsTheLastOne) {
    BeginRound();
    Move();
    EXPECT_TRUE(At(0).HasWeapon(kTargetSlotBomb) && At(1).HasWeapon(kTargetSlotBomb));
    EXPECT_FALSE(FindDroppedBombPosition());
    for (const int slot : {0, 1, 8, 9}) EXPECT_FALSE(IsLastOne(slot)) << slot;
}

TEST_F(LightMatch, ElsewhereAMateWhoStillLoadsCountsAndTheFirstKillIsKnown) {
    BeginRound();
    At(0).TakeWeapon(kTargetSlotPrimary);
    Run(4);
    Kill(At(0), At(9));
    // With his mate away At(0) plays alone, yet the flag for the last one must stay off. The first
    // kill fell before the move, so the next one must not be reported as first again.
    away = {1, 9};
    Move();
    At(0).TakeWeapon(kTargetSlotPrimary);
    Kill(At(0), At(8));
    const auto death = At(0).Heard<GAMEPROTO_SC_PLAYERDIE>(MSG_SC_PLAYERDIE);
    ASSERT_EQ(death.size(), 1u);
    EXPECT_FALSE(death[0].m_bFirstKill);
    EXPECT_FALSE(IsLastOne(0));
}

TEST_F(LightMatch, ElsewhereThePlantedBombHasItsTimeAndAWire) {
    BeginRound(true);
    At(0).Say(MSG_CS_WIRE_C4_PLANT, WireRequest{.m_nWire = 1});
    Plant(At(0));
    Run(10);
    Move();
    // 10 of the bomb's 35 s are gone, so about 25 must be left; the move must not start the time
    // afresh.
    for (const auto& planted : Heard<GAMEPROTO_SC_EXPLOSIVE_PLANT>(At(8).Client(), MSG_SC_EXPLOSIVE_PLANT))
        EXPECT_NEAR(planted.m_fTimeLeft, kTableBombTime - 10, 1.5f);
    EXPECT_NEAR(g_pExplosive->m_fTimer, kTableBombTime - 10, 1.5f);
    for (const int slot : {0, 1, 8, 9}) EXPECT_EQ(At(slot).CountHeard(MSG_SC_WIRE_C4_PLANT_INFO), slot < 8 ? 1u : 0u);
    StartDefusing(At(8));
    // Without a chosen wire a cut brings no notice, so this one shows that the choice came along.
    Cut(At(8), 1);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_WIRE_C4_DEFUSE_INFO), 1u);
}

TEST_F(LightMatch, NobodyWhomTheBombHasKilledHasSurvivedTheRound) {
    BeginRound();
    Plant(At(0));
    for (const int slot : {1, 8, 9})
        At(slot).StandAt(g_pExplosive->m_vPosition + LTVector{static_cast<float>(50 * slot), -90, 100});
    // 400 steps of 0.1 s give 40 s, more than the bomb's 35, so a bomb that never goes off fails
    // the checks instead of hanging the test.
    for (int i = 0; i < 400 && g_pExplosive->m_nState == BombState::Planted; ++i) Run(0.1f);
    EXPECT_EQ(g_pRoundMgr->m_nRoundWinner, 0);
    for (const int slot : {0, 1, 8, 9}) {
        EXPECT_FALSE(At(slot).Character().m_bAlive) << slot;
        EXPECT_EQ(At(slot).Character().m_tScore[kScoreRoundsSurvived], 0) << slot;
    }
}

struct Wires : LightMatch, testing::WithParamInterface<int> {};

TEST_P(Wires, TheDefuserCutsTheRightOneOrTheWrongOne) {
    constexpr std::uint8_t kChosen = 2;
    BeginRound(true);
    At(0).Say(MSG_CS_WIRE_C4_PLANT, WireRequest{.m_nWire = 1});
    Plant(At(0));
    const auto told = At(1).Heard<WireNotice>(MSG_SC_WIRE_C4_PLANT_INFO);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].m_nWire, 1);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_WIRE_C4_PLANT_INFO), 0u) << "an enemy";

    At(0).Say(MSG_CS_WIRE_C4_PLANT, WireRequest{.m_nWire = kChosen});  // the latest choice counts
    StartDefusing(At(8));
    for (const int other : {0, 9}) Cut(At(other), GetParam());
    EXPECT_EQ(At(0).CountHeard(MSG_SC_WIRE_C4_DEFUSE_INFO), 0u) << "it is At(8) who defuses";
    Cut(At(8), GetParam());
    Cut(At(8), kChosen);  // the bomb is already lost, or defused
    EXPECT_EQ(At(0).CountHeard(MSG_SC_WIRE_C4_DEFUSE_INFO), 1u);
    Run(1);
    // Parameter 1 is the wrong wire: team 0 wins and the last two counts are 1, 0. With 2, team 1
    // wins and they are 0, 1.
    const bool isRight = GetParam() == kChosen;
    EXPECT_EQ(g_pRoundMgr->m_nRoundWinner, isRight ? 1 : 0);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWireBombRounds, (std::array<std::uint8_t, 4>{0, 0, !isRight, isRight}));
}
INSTANTIATE_TEST_SUITE_P(Light, Wires, testing::Values(1, 2));

TEST_F(LightMatch, WhereNoWireWasChosenNoneIsCut) {
    BeginRound(true);
    Plant(At(0));
    StartDefusing(At(8));
    for (const int wire : {1, 2}) Cut(At(8), wire);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_WIRE_C4_DEFUSE_INFO), 0u);
    // Longer than the 5 s a defusal takes, yet the bomb stays planted until the defuser reports
    // success.
    Run(6);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Planted);
    At(8).Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
    EXPECT_NE(g_pExplosive->m_nState, BombState::Planted) << "he can take his time";
}

TEST_F(LightMatch, TheLastOneManIsKnownByThreeKills) {
    host::Room room{.gameType = kGameTypeLightTeamMatch};
    room.users = Users({0, 1, 2, 8, 9, 10});
    Begin(room);
    At(0).TakeWeapon(kTargetSlotPrimary);  // he begins with the bomb in his hand
    Run(4);                                // at first nothing hurts
    Kill(At(8), At(1));
    At(2).Leave();
    // The check before each kill sees false after 0, 1 and 2 kills, and the one below the loop
    // sees true after the third.
    for (const int victim : {8, 9, 10}) {
        EXPECT_FALSE(IsLastOneManThreeKill(&At(0).Character()));
        Kill(At(0), At(victim));
    }
    EXPECT_TRUE(IsLastOneManThreeKill(&At(0).Character()));
    Run(8);
    EXPECT_FALSE(IsLastOneManThreeKill(&At(0).Character())) << "the next round has begun";
}

}  // namespace
