/*
 * Tests when a round is allowed to end, apart from the mode's own condition, which is replaced by
 * an event the tests switch by hand. Start fills the slots and attaches that event to the round
 * manager, and Check runs the default condition on a round marked as running. The outcome is read
 * from the answer, from m_LastResult and from whether the round still counts as started. The last
 * two tests cover the variant for bots and the list of conditions.
 */
#include "rules/round_end_checker.h"

#include "rules/round_end_event.h"
#include "rules/rule_selector.h"
#include "tests/rules/round_fixture.h"

namespace {

// Answers what the test has set and remembers the side it was told about, with -1 for none.
struct Event0 : IRoundEndEvent {
    bool CheckRoundEnd() override { return m_bOver; }
    void OnLastTeamStanding(std::uint8_t team) override { m_nLastTeam = team; }
    bool m_bOver = false;
    int m_nLastTeam = -1;
};

class RoundEndChecker : public RoundFixture {
protected:
    void Start(int gameType, std::initializer_list<int> slots) {
        StartFight(gameType);
        for (const int slot : slots) Enter(static_cast<std::uint8_t>(slot), TeamOfSlot(slot));
        // Comes after the entries, so the table holds exactly these counts.
        SetTeams(slots);
        g_pRoundMgr->SetRoundEndEvent(&m_Event);
    }
    // The manager keeps a plain pointer to m_Event, which dies before the base fixture does.
    // Clearing it leaves nothing dangling during the rest of the teardown.
    ~RoundEndChecker() override {
        if (g_pRoundMgr) g_pRoundMgr->m_pRoundEndEvent = nullptr;
    }
    // Changes the player counts of the team table alone; the characters stay where they are.
    static void SetTeams(std::initializer_list<int> slots) {
        auto& teams = g_pRoundMgr->m_TeamTable.m_Teams;
        for (auto& team : teams) team.m_nPlayers = 0;
        for (const int slot : slots) ++teams[TeamOfSlot(slot)].m_nPlayers;
    }
    static bool Check() {
        // A round that ended has cleared this flag, and without it the check answers false.
        g_pRoundMgr->m_bRoundStarted = true;
        return Event::RoundEnd_Default().Check();
    }

    Event0 m_Event;
};

TEST_F(RoundEndChecker, AsksTheEventWhileThereAreOpponents) {
    Start(kGameTypeTeamMatch, {0, 8});
    EXPECT_FALSE(Check());
    m_Event.m_bOver = true;
    m_Event.m_Result = {.m_nRoundWinner = 1, .m_nReason = RoundEndReason::Defused};
    // The event already says the round is over, yet this flag holds it back.
    g_pRoundMgr->m_bNoForceEnd = true;
    EXPECT_FALSE(Check());
    g_pRoundMgr->m_bNoForceEnd = false;
    EXPECT_TRUE(Check());
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 1);
    EXPECT_EQ(g_pRoundMgr->GetRoundEndReasonCount(RoundEndReason::Defused), 1);
    EXPECT_FALSE(Event::RoundEnd_Default().Check()) << "between rounds";
}

TEST_F(RoundEndChecker, TheSidesChangeOnceBeforeARoundEnds) {
    Start(kGameTypeEscape, {0, 8});
    GetRoomInfo()->bTeamChange = true;
    m_Event.m_bOver = true;
    // The first check uses the finished event to change sides and keeps the round running; the
    // second one ends it.
    EXPECT_FALSE(Check());
    EXPECT_TRUE(g_pRoundMgr->m_bTeamsChanged);
    EXPECT_TRUE(Check());
}

TEST_F(RoundEndChecker, WhoIsLeftAloneWins) {
    Start(kGameTypeTeamMatch, {8, 9});
    // The event still says no, so a side without opponents wins without its consent.
    EXPECT_TRUE(Check());
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 1);
    EXPECT_EQ(m_Event.m_nLastTeam, 1);
    SetTeams({});
    EXPECT_TRUE(Check());
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, kNoTeam);

    GetRoomInfo()->nGameType = kGameTypeNano;
    g_pCharacterMgr->GetCharacter(8)->m_bNano = true;
    EXPECT_TRUE(Check());
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 0) << "a mutant, in whatever slot";
}

TEST_F(RoundEndChecker, SomeRulesEndTheirRoundsThemselves) {
    Start(kGameTypeSheep, {0});
    EXPECT_FALSE(Check());
    // Here the answer is true although the round stays started, so the two have to be checked
    // separately.
    GetRoomInfo()->nGameType = kGameTypeVazu6;
    EXPECT_TRUE(Check());
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
}

TEST_F(RoundEndChecker, BotsDontHoldAMixedMatch) {
    Start(kGameTypeBotMixedMatch, {0, 8});
    const auto check = [] {
        g_pRoundMgr->m_bRoundStarted = true;
        return Event::RoundEnd_AIBotMix().Check();
    };
    EXPECT_FALSE(check());
    GetUserInfoSlot(8)->bComputer = true;
    EXPECT_TRUE(check());
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 0);
    // With bots on both sides, side 0 is the first found without a human, and the round goes to
    // side 1.
    GetUserInfoSlot(0)->bComputer = true;
    EXPECT_TRUE(check());
    EXPECT_EQ(g_pRoundMgr->m_LastResult.m_nRoundWinner, 1);
}

TEST_F(RoundEndChecker, StopsAtTheFirstConditionThatIsMet) {
    struct Condition : Event::RoundEndBase {
        explicit Condition(int& calls, bool isMet) : m_Calls(calls), m_bMet(isMet) {}
        bool Check() override { return ++m_Calls, m_bMet; }
        int& m_Calls;
        bool m_bMet;
    };
    int calls = 0;
    Event::RoundEndChecker checker;
    EXPECT_FALSE(checker.Check());
    for (const bool isMet : {false, true, true}) checker.AddCondition(std::make_unique<Condition>(calls, isMet));
    EXPECT_TRUE(checker.Check());
    // The first condition answers false and the second true, so the third is not asked.
    EXPECT_EQ(calls, 2);
}

}  // namespace
