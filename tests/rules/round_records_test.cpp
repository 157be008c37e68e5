/*
 * Checks the records that the round manager keeps during a match: times, respawns, votes, counts
 * of users, the checker and the event at the end of a round, and the figures of single modes.
 * StartFight comes first, then the tests write many of the fields directly to reach a state
 * without playing up to it. Several repeat a call, because the second one must neither count nor
 * announce anything again.
 */
#include "host/host_tables.h"
#include "protocol/match_course.h"
#include "rules/round_end_checker.h"
#include "rules/round_end_event.h"
#include "tests/rules/round_fixture.h"

namespace {

struct RoundRecords : RoundFixture {};

TEST_F(RoundRecords, TimePlayedIsRoundedAtItsFirstDecimal) {
    StartFight(kGameTypeTeamMatch);
    g_pRoundMgr->m_fMatchPlayTime = 100;
    g_pRoundMgr->m_fRoundPlayTime = 20;
    // Match and round time add up to 120, and the argument is taken off that. 130 would give -10
    // and is held at 0; 12.46 becomes 12, and 12.5 becomes 13.
    EXPECT_EQ(g_pRoundMgr->GetRoundTimeLeft(130), 0);
    EXPECT_EQ(g_pRoundMgr->GetRoundTimeLeft(107.54f), 12);
    EXPECT_EQ(g_pRoundMgr->GetRoundTimeLeft(107.5f), 13);
}

TEST_F(RoundRecords, MatchIsOverAfterItsLastRound) {
    StartFight(kGameTypeTeamMatch);
    // The number of the current round is compared with the limit, and reaching it is enough: round
    // 3 of 3 ends the match, round 2 does not.
    const auto isOver = [](int limit, std::int16_t finished) {
        GetRoomInfo()->nRoundLimit = limit;
        g_pRoundMgr->m_iCurrentRoundNum = finished;
        return g_pRoundMgr->IsGameOver();
    };
    g_pRoundMgr->m_bGameEnded = false;
    EXPECT_FALSE(isOver(3, 2));
    EXPECT_TRUE(isOver(3, 3));
    EXPECT_FALSE(isOver(-1, 100)) << "without a limit";
    EXPECT_FALSE(isOver(65535, 100)) << "the same, as the room's message has it";
    // The flag alone ends the match, even without a limit and with no round played.
    g_pRoundMgr->m_bGameEnded = true;
    EXPECT_TRUE(isOver(-1, 0));
}

TEST_F(RoundRecords, RespawnTimesStayWithinTheSlots) {
    StartFight(kGameTypeTeamMatch);
    CRoundMgr& rounds = *g_pRoundMgr;
    // kNoRespawn is a mark and not a time, so adding to it must leave it alone. The -1 further
    // down is an ordinary time, and adding 5 makes it 4.
    rounds.SetTimeToRespawn(3, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
    rounds.AddTimeToRespawn(3, 5);
    EXPECT_EQ(rounds.GetTimeToRespawn(3), kNoRespawn);
    rounds.SetTimeToRespawn(3, -1, CRoundMgr::kRespawnTimeFixed);
    rounds.AddTimeToRespawn(3, 5);
    EXPECT_EQ(rounds.GetTimeToRespawn(3), 4);
    // 16 is the first number past the slots and kNoPlayer stands for nobody. Each call has to
    // return without touching a record, and GetRespawnInfo answers null, which its callers must
    // expect.
    for (const std::uint8_t slot : {std::uint8_t{16}, kNoPlayer}) {
        rounds.SetTimeToRespawn(slot, 1, CRoundMgr::kRespawnTimeWithItems);
        rounds.AddTimeToRespawn(slot, 1);
        rounds.SetRespawnSlotState(1, slot);
        rounds.AddDecisionVote(slot);
        EXPECT_EQ(rounds.GetRespawnInfo(slot), nullptr);
    }
}

TEST_F(RoundRecords, WhoComesBackWithAllOthersDoesSoOnce) {
    StartFight(kGameTypeTeamDeathMatch);
    const CCharacter &dead = Enter(0, 0), &loading = Enter(1, 0);
    for (const int slot : {0, 1}) g_pRoundMgr->m_RespawnInfo[slot].m_bDead = true;
    // A respawn time of his own is still pending. Coming back with the others has to clear m_bDead
    // as well, or that time would respawn him a second time.
    g_pRoundMgr->m_RespawnInfo[0].m_fTimeToRespawn = 4;
    g_pRoundMgr->m_RespawnInfo[1].m_bReady = false;
    g_pRoundMgr->RespawnAllOnce();
    // Slot 0 is no longer dead and slot 1 is still not ready, so the second call finds nobody to
    // bring back and the counts stay at 1 and 0.
    g_pRoundMgr->RespawnAllOnce();
    EXPECT_EQ(std::pair(dead.m_nRespawnCount, loading.m_nRespawnCount), std::pair(1u, 0u))
        << "who loads still has to come in";
    EXPECT_FALSE(g_pRoundMgr->m_RespawnInfo[0].m_bDead) << "his own time would bring him back again";
    EXPECT_TRUE(g_pRoundMgr->m_RespawnInfo[1].m_bDead);
}

TEST_F(RoundRecords, MoreThanHalfOfThePlayersDecide) {
    StartFight(kGameTypeTeamMatch);
    for (const std::uint8_t slot : {0, 1, 2, 8, 9}) Enter(slot, TeamOfSlot(slot));
    g_pRoundMgr->StartDecisionVote();
    // Five votes from slot 8 count as one. With slot 0 that makes 2 of 5, where 3 are needed.
    for (int i = 0; i < 5; ++i) g_pRoundMgr->AddDecisionVote(8);
    g_pRoundMgr->AddDecisionVote(0);
    EXPECT_FALSE(g_pRoundMgr->m_bDecisionReached) << "everybody has one vote";
    // His vote goes with him, which leaves 1 of 4. Slot 1 then makes it 2 of 4, exactly half and
    // not yet more.
    g_pRoundMgr->RemovePlayer(0);
    g_pRoundMgr->AddDecisionVote(1);
    EXPECT_FALSE(g_pRoundMgr->m_bDecisionReached) << "a leaver takes his along";
    // Nobody votes here: 2 votes of 4 become 2 of 3, so RemovePlayer has to count anew by itself.
    g_pRoundMgr->RemovePlayer(2);
    EXPECT_TRUE(g_pRoundMgr->m_bDecisionReached) << "two of three";
}

/// Like the set-up of the next match, which can follow from the end of a round.
struct ReplacesTheChecker : Event::EventCheckerBase {
    int m_nAnswer = 1;
    bool Check() override {
        // This drops the map's own reference to the checker that is running, and m_nAnswer is read
        // after it. CheckRoundEnd must therefore hold a shared_ptr of its own during the call and
        // may not go on with an iterator into the map.
        g_pRoundMgr->m_pEventChecker->m_Checkers.clear();
        return m_nAnswer == 1;
    }
};

TEST_F(RoundRecords, CheckerMayBeReplacedWhileItRuns) {
    StartFight(kGameTypeTeamMatch);
    auto& checkers = g_pRoundMgr->m_pEventChecker->m_Checkers;
    checkers[Event::EventChecker::kRoundEnd] = std::make_shared<ReplacesTheChecker>();
    // The checker would empty the map if it ran. One entry left shows that CheckRoundEnd has
    // turned back before asking it.
    GetRoomInfo()->nGameType = kGameTypeKings;
    EXPECT_FALSE(g_pRoundMgr->CheckRoundEnd()) << "this mode ends its rounds itself";
    EXPECT_EQ(checkers.size(), 1u);
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    EXPECT_TRUE(g_pRoundMgr->CheckRoundEnd());
    EXPECT_TRUE(checkers.empty());
}

struct AnswersSeven : IRoundEndEvent {
    std::uint32_t OnObjectMessage(HOBJECT, MessageReader) override { return 7; }
};

TEST_F(RoundRecords, RoundEndEventAnswersObjectMessages) {
    StartFight(kGameTypeTeamMatch);
    // Without an event the manager answers object messages itself, with 1.
    g_pRoundMgr->m_pRoundEndEvent = nullptr;
    EXPECT_EQ(g_pRoundMgr->ObjectMessageFn({}, MessageWriter()), 1u);
    AnswersSeven event;
    g_pRoundMgr->SetRoundEndEvent(&event);
    // Null does not take the event away: it keeps its owner and goes on answering with 7.
    g_pRoundMgr->SetRoundEndEvent(nullptr);
    EXPECT_EQ(event.m_pOwner, g_pRoundMgr);
    EXPECT_EQ(g_pRoundMgr->ObjectMessageFn({}, MessageWriter()), 7u);

    AnswersSeven next;
    next.m_Result.m_nRoundWinner = 1;  // of an earlier match
    // Setting an event wipes the result it brings along and clears the owner of the one before, so
    // the old event no longer points to the manager.
    g_pRoundMgr->SetRoundEndEvent(&next);
    EXPECT_EQ(next.GetResult().m_nRoundWinner, kNoTeam);
    EXPECT_EQ(event.m_pOwner, nullptr) << "it would outlive the round manager";
    // The event lives on the stack of this test and the manager holds a bare pointer to it.
    // SetRoundEndEvent would ignore a null, so the field is cleared directly.
    g_pRoundMgr->m_pRoundEndEvent = nullptr;
}

TEST_F(RoundRecords, AceIsAnnouncedOnce) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    g_pRoundMgr->SetSyncValue173(42);
    g_pRoundMgr->SetSyncValue173(42);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_PRESENT_ACEUSER>(client, MSG_SC_PRESENT_ACEUSER).m_nUserNumber, 42);
}

TEST_F(RoundRecords, ObserversAndBotsAreCountedApart) {
    StartFight(kGameTypeBotTeamMatch);
    for (const std::uint8_t slot : {0, 1, 2, 3}) Enter(slot, 0);
    GetUserInfoSlot(1)->bComputer = true;
    GetUserInfoSlot(2)->bObserver = true;
    GetUserInfoSlot(3)->bInUse = false;
    EXPECT_EQ(g_pRoundMgr->CountPresentCharacters(), 3);
    EXPECT_EQ(g_pRoundMgr->CountPresentUsers(), 1);
    EXPECT_EQ(g_pRoundMgr->CountFlaggedUsers(), 1);
    // Only the game type changes, yet both counts rise by one, from 3 to 4 and from 1 to 2. The
    // same slots are counted differently in each mode.
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    EXPECT_EQ(g_pRoundMgr->CountPresentCharacters(), 4);
    EXPECT_EQ(g_pRoundMgr->CountPresentUsers(), 2);
}

TEST_F(RoundRecords, GhostSettingsComeFromTheHostingServer) {
    // The values 1 to 10 equal the column positions once 3..4 and 0..1 are spread into two columns
    // each. The costs are not in the order of the classes, so a mix-up shows: class 1 costs 5, and
    // class 9, which has no column, takes the 7 of shot_cost_other.
    engine.SetTable(
        66, host::ParseHostTable("fourth_level:f shot_cost_3..4:f shot_cost_2:f shot_cost_1:f shot_cost_5:f "
                                 "shot_cost_other:f shot_threshold_0..1:f decay_delay_0:f\n1 2 3 4 5 6 7 8 9 10\n",
                                 "66"));
    StartFight(kGameTypeGhostElimination);
    g_pRoundMgr->LoadGhostMatchSettings();
    constexpr int kOther = 9;
    const int classes[] = {3, 4, 2, 1, 5, kOther};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(g_pRoundMgr->GetShotCost(classes[i]), i + 2) << classes[i];
    EXPECT_EQ(g_pRoundMgr->GetShotThreshold(1), 9);
    EXPECT_EQ(g_pRoundMgr->GetShotDecayDelay(0), 10);
}

TEST_F(RoundRecords, BossMarksAreTakenOnce) {
    StartFight(kGameTypeAI);
    engine.SetMilliseconds(1000);
    g_pRoundMgr->StartStopwatchB();
    // Times count from the stopwatch's start at 1000. 69 percent sets the first mark at 500 and 39
    // the second at 1000; 38 brings no new one, so 1500 appears nowhere. 5 sets the third at 2000,
    // and the last entry holds the latest percentage.
    const std::pair<std::uint32_t, int> hits[] = {{1500, 69}, {2000, 39}, {2500, 38}, {3000, 5}};
    for (const auto& [now, percent] : hits) {
        engine.SetMilliseconds(now);
        g_pRoundMgr->RecordBossHealthMarks(percent);
    }
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_anBossHealth, (std::array<std::uint32_t, 4>{500, 1000, 2000, 5}));
    // 70000 is capped at the largest 16-bit value, and the smaller hit after it must not replace
    // it.
    for (const float damage : {70000.0f, 9000.0f}) g_pRoundMgr->RecordBiggestHit(damage, 1);
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_nBiggestHit, 65535) << "as much as the report can hold";
}

}  // namespace
