// Whole matches, from the orders of the server application to the report. The test decides how most rounds end.
#include "data/host_tables.h"
#include "equipment/explosive.h"
#include "host/server_app.h"
#include "protocol/game_end.h"
#include "protocol/round.h"
#include "rules/game_end_record.h"
#include "rules/round_end_checker.h"
#include "rules/rule_selector.h"
#include "tests/rules/round_fixture.h"
#include "tests/support/packed_tables.h"
#include "tests/support/reports.h"

#include <optional>

namespace {

// Stands in for the real condition of a round's end. Check answers false until a test has put a
// result into m_Result. The exchange empties it before EndRound runs, so one result ends one round
// and the next round goes on until a test decides again.
class Decision : public Event::EventCheckerBase {
public:
    bool Check() override {
        if (!m_Result) return false;
        g_pRoundMgr->EndRound(*std::exchange(m_Result, {}));
        return true;
    }
    std::optional<RoundResult> m_Result;
};

class RoundCycle : public RoundFixture {
protected:
    static constexpr float kStep = kRoundUpdateInterval;

    // Puts both users into the room under the ids that EnterWorld joins with, on slots 0 and 8. It
    // is called again for each further match on the same server.
    void Order(host::Room room) {
        room.users = {{0, {.id = "anna", .number = 11}}, {8, {.id = "ben", .number = 12, .team = 1}}};
        engine.ReceiveFromServerApp(OrderRoom(room));
        // Set after the order has been handled, and again with each order, so the new match is
        // under the test's control whatever checker it came with.
        g_pRoundMgr->m_pEventChecker->m_Checkers[Event::EventChecker::kRoundEnd] = m_pDecision;
    }
    /// On the sample level, with two players who are in the world.
    void Play(const host::Room& room) {
        // The steps build on each other: tables and world first, then the match, the map, the room
        // with its users, and at last the players. A failed assertion leaves Play but not the test
        // that called it.
        engine.SetDataFolders({PackedTables(), "sample/worlds", "sample"});
        StartMatch();
        ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(1, static_cast<std::uint8_t>(room.gameType))), 0u);
        Order(room);
        EnterWorld();
    }
    // Needs a room from Order, since the ids and the slots are the ones given there. The first
    // update is delivered by hand for both characters.
    void EnterWorld() {
        m_Anna = Join("anna");
        m_Ben = Join("ben");
        for (const int slot : {0, 8}) g_pCharacterMgr->GetCharacter(slot)->OnMsgFirstUpdate();
    }
    /// Answers after how many updates of the round manager it was so.
    template <class Done>
    int RunUntil(Done done) {
        int updates = 0;
        // The condition is tested before each frame, so 0 means it already held. The limit of 200
        // keeps a condition that never comes true from hanging the test; the caller then gets 200
        // and has to check the state itself.
        for (; updates < 200 && !done(); ++updates) engine.RunFrame(kStep);
        return updates;
    }
    int RunUntilRound() {
        return RunUntil([] { return g_pRoundMgr->m_bRoundStarted; });
    }
    // Hands over the result and runs a single frame, in which Decision has to pick it up. It needs
    // a running round to mean anything.
    void EndRound(std::uint8_t winner, bool byClock = false) {
        m_pDecision->m_Result = {.m_nRoundWinner = winner, .m_bTimeOver = byClock};
        engine.RunFrame(kStep);
        EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    }
    std::size_t CountReports() const { return CountNotices(engine, AppNotice::MatchReport); }

    // Shared with the event checker of the round manager. Keeping a reference here lets one object
    // serve all matches of a test.
    const std::shared_ptr<Decision> m_pDecision = std::make_shared<Decision>();
    HCLIENT m_Anna, m_Ben;
};

TEST_F(RoundCycle, ABombMatchGoesToTheFirstWithTwoRounds) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 2});
    RunUntilRound();
    EXPECT_TRUE(g_pRoundMgr->m_bCountedRound);
    EXPECT_EQ(CountNotices(engine, AppNotice::FirstRound), 1u);
    EXPECT_TRUE(HeardOnce<GAMEPROTO_SC_ROUNDSTART>(m_Anna, MSG_SC_ROUNDSTART).m_bStarts);
    for (const int slot : {0, 8}) EXPECT_TRUE(g_pCharacterMgr->GetCharacter(slot)->m_bAlive);

    EndRound(0);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_ROUNDEND>(m_Anna, MSG_SC_ROUNDEND).m_nWinner, 0);
    EXPECT_EQ(RunUntilRound(), 12) << "a wait of 5 seconds runs until it is below 0";
    EndRound(1);
    // Two rounds have been played and each side has won one. The number is 1 because it follows
    // the wins of the leading side and not the rounds played.
    EXPECT_EQ(g_pRoundMgr->m_iCurrentRoundNum, 1) << "won by the leader";
    RunUntilRound();
    EndRound(1);
    // The second win of side 1 decides the match, but the report goes out when the game ends, some
    // updates after the round.
    EXPECT_EQ(CountReports(), 0u);
    RunUntil([] { return g_pRoundMgr->m_bGameEnded; });
    EXPECT_EQ(g_pRoundMgr->m_nGameWinner, 1);
    EXPECT_EQ(g_pRoundMgr->m_nGameEndReason, 0);
    EXPECT_EQ(CountReports(), 1u);
    EXPECT_EQ(CountNotices(engine, AppNotice::FirstRound), 1u);
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(8)->m_tScore[kScoreRoundsWon], 2);
}

TEST_F(RoundCycle, ARoundEndsWithTheLastOneOfASide) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 1});
    // Replaces the Decision that Order has installed, so here the real conditions end the round.
    g_pRoundMgr->m_pEventChecker->m_Checkers[Event::EventChecker::kRoundEnd] = CreateRoundEndChecker();
    RunUntilRound();
    EXPECT_NE(g_pCharacterMgr->GetCharacter(0)->GetWeaponSlotItem(kTargetSlotBomb), kNoWeapon);
    // One update with both sides alive must leave the round running, or the hit below would prove
    // nothing.
    engine.RunFrame(kStep);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);

    CCharacter &anna = *g_pCharacterMgr->GetCharacter(0), &ben = *g_pCharacterMgr->GetCharacter(8);
    ben.m_bSuperMode = false;
    Hit(anna, ben, 1000);
    // The test runs no frame after the hit: the death itself leads to the check that ends the
    // round.
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 0);
    RunUntil([] { return g_pRoundMgr->m_bGameEnded; });
    EXPECT_EQ(g_pRoundMgr->m_nGameWinner, 0);
    EXPECT_EQ(CountReports(), 1u);
}

// Both passes use the same round manager. The second one shows that a new order leaves nothing
// behind from the first match.
TEST_F(RoundCycle, ADeathMatchOfTeamsEndsByTheClockAndAnotherOneFollows) {
    const host::Room room{.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 1, .respawnTime = 3};
    Play(room);
    for (int match = 0; match < 2; ++match) {
        SCOPED_TRACE(match);
        RunUntilRound();
        CRoundMgr& rounds = *g_pRoundMgr;
        // A goal of 1 in a match won by time gives a round of 60 seconds.
        EXPECT_EQ(rounds.m_fRoundTimeLimit, 60);
        EXPECT_TRUE(rounds.m_bCountedRound);
        EXPECT_EQ(rounds.m_TeamTable.GetRoundWins(0), 0);

        CCharacter& ben = *g_pCharacterMgr->GetCharacter(8);
        ben.m_bAlive = false;
        rounds.OnPlayerDie(8, 0, 0);
        EXPECT_EQ(RunUntil([&] { return ben.m_bAlive; }), 6);
        // Measures how much of the clock was gone before this loop. Ben's respawn took 3 seconds
        // of the 60, so about 57 have to be left.
        EXPECT_NEAR(60 - RunUntil([&] { return rounds.m_fRoundTimeLeft <= 0; }) * kStep, 3, 1);

        EndRound(0, true);
        RunUntil([&] { return rounds.m_bGameEnded; });
        EXPECT_EQ(rounds.m_nGameEndReason, 1);
        EXPECT_EQ(rounds.m_nGameWinner, 0);
        EXPECT_EQ(CountReports(), match + 1u);

        if (match == 1) break;
        // From here on the state is made dirty on purpose: flags, AI result and a planted bomb.
        // The order below has to clear it. The reference stays in use after that order, which
        // therefore has to reset the manager in place.
        rounds.m_bTeamsChanged = rounds.m_bHostExitReqSent = true;
        rounds.m_nAIResultFlags = 1;
        EXPECT_GT(rounds.GetMatchTime(), 0);
        EXPECT_TRUE(g_pExplosive->Plant({}, {}, 0, 11, true));
        for (const HCLIENT client : {m_Anna, m_Ben}) engine.RemoveClient(client);
        Order(room);
        EXPECT_FALSE(rounds.m_bGameEnded || rounds.m_bHostExitReqSent);
        EXPECT_FALSE(rounds.m_bEverybodyReady);
        EXPECT_EQ(rounds.m_nAIResultFlags, 0);
        EXPECT_EQ(GetUserInfoSlot(0)->fJoinTime, 0);
        EXPECT_EQ(g_pExplosive->m_nState, BombState::None);
        EXPECT_TRUE(rounds.m_EPMgr.m_Records.empty()) << "their number counts for the best player";
        EXPECT_TRUE(rounds.m_GPAwardTable.m_Records.empty());
        EnterWorld();
    }
}

TEST_F(RoundCycle, EachMatchIsReportedOnceWhoeverDoesIt) {
    const host::Room room{.gameType = kGameTypeTeamMatch, .rounds = 5};
    Play(room);
    // He stays connected through both matches, so the game ends he hears add up: 1 after the first
    // pass and 2 after the second.
    const HCLIENT watcher = engine.AddClient();
    for (const std::size_t match : {1, 2}) {
        SCOPED_TRACE(match);
        RunUntilRound();
        GetRoomExtInfo()->tSlot[3] = {.bInUse = true, .nUserNumber = 11};  // from another server, for this match
        // The report is sent by hand in the middle of a round. The order to kick everybody and the
        // departure of both players follow, and together they must still leave one report for each
        // match.
        const auto report = NewGameEndReport();
        SendGameEndToClients(*report);
        SendGameEndToServerApp(*report);
        EndRound(0);
        EXPECT_FALSE(GetRoomExtInfo()->tSlot[3].bInUse);
        RunUntilRound();
        engine.ReceiveFromServerApp(host::OrderKickAll());
        for (const HCLIENT client : {m_Anna, m_Ben}) engine.RemoveClient(client);
        EXPECT_EQ(CountReports(), match);
        EXPECT_EQ(Heard(watcher, MSG_SC_GAMEEND).size(), match);
        Order(room);
        EnterWorld();
    }
}

TEST_F(RoundCycle, AMatchEndsWhenOneSideIsEmpty) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 5});
    RunUntilRound();
    EndRound(0);
    g_pRoundMgr->m_TeamTable.RemovePlayerFromTeam(8);
    // Waiting for either flag makes a round that starts by mistake fail at once in the next line,
    // without running to the limit.
    RunUntil([] { return g_pRoundMgr->m_bGameEnded || g_pRoundMgr->m_bRoundStarted; });
    EXPECT_TRUE(g_pRoundMgr->m_bGameEnded);
    EXPECT_EQ(g_pRoundMgr->m_nGameEndReason, 2);
}

TEST_F(RoundCycle, EachRoundOfATransformationMatchHasItsMutants) {
    for (const int gameType : {kGameTypeNano, kGameTypeNanoSpecial}) {
        Play({.gameType = gameType, .rounds = 3});
        for (int round = 0; round < 2; ++round) {
            RunUntilRound();
            // The countdown takes the same 47 updates in the second round, so it has to be set
            // anew when a round starts.
            EXPECT_EQ(RunUntil([] { return g_pRoundMgr->m_fNanoCountdown < 0; }), 47) << gameType;
            EndRound(0);
        }
    }
}

TEST_F(RoundCycle, TheSidesChangeInAPause) {
    Play({.gameType = kGameTypeEscape, .goal = 3});
    RunUntilRound();
    CRoundMgr& rounds = *g_pRoundMgr;
    // The change of sides is put in place by hand in a running round. The override of 77 has to
    // show up as the round time in the message below.
    rounds.m_bTeamChange = rounds.m_bTeamsChanged = true;
    rounds.m_fRoundTimeOverride = 77;
    ForgetMessages();
    EXPECT_EQ(RunUntil([&] { return rounds.m_bTeamChangeRoundStarted; }), 26);
    const auto start = HeardOnce<GAMEPROTO_SC_ROUNDSTART>(m_Anna, MSG_SC_ROUNDSTART);
    EXPECT_TRUE(start.m_bTeamChange && start.m_bTeamChangeRoundStarted);
    EXPECT_EQ(start.m_fRoundTime, 77);
    EXPECT_EQ(CountNotices(engine, AppNotice::RoundReached), 1u);
    // The pause ends 10 updates after its round start was announced. Its end has a message of its
    // own, so the count of round starts stays at 1.
    EXPECT_EQ(RunUntil([&] { return !rounds.m_bTeamChange; }), 10);
    EXPECT_EQ(Heard(m_Anna, MSG_SC_TEAM_CHANGE_END).size(), 1u);
    EXPECT_EQ(Heard(m_Anna, MSG_SC_ROUNDSTART).size(), 1u);
}

TEST_F(RoundCycle, AMatchThatEndsInThatPauseStaysOver) {
    Play({.gameType = kGameTypeEscape, .goal = 3});
    RunUntilRound();
    CRoundMgr& rounds = *g_pRoundMgr;
    rounds.m_bTeamChange = rounds.m_bTeamsChanged = true;
    rounds.m_TeamTable.RemovePlayerFromTeam(8);
    EndRound(0);
    RunUntil([&] { return rounds.m_bGameEnded; });
    // No round may start any more, so this is expected to run through all 200 updates.
    RunUntilRound();
    EXPECT_FALSE(rounds.m_bRoundStarted);
    EXPECT_EQ(CountReports(), 1u);
}

TEST_F(RoundCycle, WhoComesLateIsSpawnedInTheFirstThirtySeconds) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 5});
    RunUntilRound();
    for (const bool isEarly : {true, false}) {
        SCOPED_TRACE(isEarly);
        // 29 is still early and 30 is already too late, so the limit itself is excluded.
        g_pRoundMgr->m_fRoundPlayTime = isEarly ? 29 : 30;
        // The first pass spawns him, so the list is emptied and he is marked dead again. Without a
        // respawn time, entering the world is what can bring him back.
        g_pRoundMgr->m_RespawnedUsers.clear();
        g_pRoundMgr->m_RespawnInfo[8].m_bDead = true;
        g_pRoundMgr->m_RespawnInfo[8].m_fTimeToRespawn = kNoRespawn;
        g_pRoundMgr->OnPlayerEnteredWorld(8);
        engine.RunFrame(kStep);
        EXPECT_EQ(g_pRoundMgr->m_RespawnInfo[8].m_bDead, !isEarly);
    }
}

TEST_F(RoundCycle, WithoutLivesAGameEndsOnce) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 5});
    RunUntilRound();
    // The type is switched while the round runs, so the match starts by the ordinary rules and
    // goes on by those of the AI mode.
    GetRoomInfo()->nGameType = kGameTypeAI;
    HostTable levels({"map"});  // without levels nobody gets a result of his own
    levels.AddRow({1});
    engine.SetTable(kAILevelTable, levels);
    RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[0];
    record.m_bDead = true;
    record.m_fTimeToRespawn = kNoRespawn;
    record.m_fReviveCountdown = 1;
    ForgetMessages();
    // Respawns are updated by hand before each frame. Ten passes leave time for a second game end
    // to be heard if the first did not stop it.
    for (int i = 0; i < 10; ++i) g_pRoundMgr->UpdateRespawns(), engine.RunFrame(kStep);
    EXPECT_EQ(Heard(m_Anna, MSG_SC_GAMEEND).size(), 1u);
}

TEST_F(RoundCycle, TheHostKeyChangesEveryHalfMinute) {
    Play({.gameType = kGameTypeTeamMatch, .rounds = 5});
    // Starting from a zero counter and with no messages makes the 62 updates independent of what
    // Play has run before.
    g_pRoundMgr->m_nHostKeyCounter = 0;
    ForgetMessages();
    EXPECT_EQ(RunUntil([&] { return !Heard(m_Anna, MSG_SC_HOSTKEY_BROADCAST).empty(); }), 62);
}

}  // namespace
