/*
 * Puts the round manager into chosen states and checks how it decides a match, names the top
 * escaper, sets the goal of the second side, reports the time and ends a cut scene. What it has
 * done is read from two places: its own fields and the messages that a client has heard. A client
 * is therefore added before the calls whose messages count. HeardOnce serves where one message is
 * due, also after a repeated call.
 */
#include "protocol/match_course.h"
#include "protocol/round.h"
#include "rules/round_result.h"
#include "shell/shell_state.h"
#include "tests/rules/round_fixture.h"

namespace {

struct RoundNotices : RoundFixture {};

struct MatchDecided : RoundFixture {
    /// The winner of the match, if it is decided; `roundWinner` is none while the round goes on.
    struct Case {
        int gameType;
        std::array<int, 2> wins;
        std::array<std::int32_t, 2> handicap;
        int roundWinner;
        int winner;
        bool mayEndEarly = false;
        int limit = 3;
        std::int16_t round = 1;
    };
    // Both are -1 but belong to different members of a case: kRuns stands in roundWinner,
    // kUndecided in winner. Neither is a team, and a round that has ended without a winner is
    // given as kNoTeam instead.
    static constexpr int kRuns = -1, kUndecided = -1;

    // Writes room and team table from the case, runs the check once and reads the verdict.
    // m_bForceEndAtLimit is the sign that the match is decided, so it has to be lowered first, or
    // one decided case would make the next look decided too.
    int Decide(const Case& c) {
        RoomInfo& room = *GetRoomInfo();
        room.nGameType = c.gameType;
        room.bFixedStarts = room.bHandicap = true;
        room.bMayEndEarly = c.mayEndEarly;
        room.anTeamHandicap = c.handicap;
        room.nRoundLimit = c.limit;
        room.nGoal = 50;
        g_pRoundMgr->m_iCurrentRoundNum = c.round;
        g_pRoundMgr->m_bForceEndAtLimit = false;
        for (const int team : {0, 1}) {
            g_pRoundMgr->m_TeamTable.m_Teams[team].m_nRoundWins = c.wins[team];
            g_pRoundMgr->m_TeamTable.m_Teams[team].m_nPlayers = 1;
        }
        m_bRoundOver = c.roundWinner != kRuns;
        RoundResult result;
        if (m_bRoundOver) result.m_nRoundWinner = static_cast<std::uint8_t>(c.roundWinner);
        g_pRoundMgr->CheckMatchDecided(m_bRoundOver, result);
        return g_pRoundMgr->m_bForceEndAtLimit ? result.m_nGameWinner : kUndecided;
    }

    // Kept outside Decide because CheckMatchDecided can change it, and a test wants to see that
    // afterwards.
    bool m_bRoundOver = false;
};

TEST_F(MatchDecided, BeforeItsLastRound) {
    StartFight(kGameTypeTeamMatch);
    for (auto& team : g_pRoundMgr->m_TeamTable.m_Teams) team.m_nPlayers = 1;
    // Wins and handicap are added per team. In team deathmatch 1+3 against 0 decides at once, 11
    // against 5 does not while the round runs; after a round 5 beats 4, but 4 against 4 stays
    // open. With a limit of 3 a team match needs 3 wins, or 2 if it may end early.
    const Case cases[] = {
        // Scores of both parts count together, and the round may end for it.
        {kGameTypeTeamDeathMatch, {1, 0}, {3, 0}, kRuns, 0},
        {kGameTypeTeamDeathMatch, {9, 2}, {2, 3}, kRuns, kUndecided},
        {kGameTypeTeamDeathMatch, {1, 4}, {3, 1}, 1, 1},
        {kGameTypeTeamDeathMatch, {1, 3}, {3, 1}, 1, kUndecided},
        // Rounds to win.
        {kGameTypeTeamMatch, {0, 2}, {0, 0}, 1, 1, true},
        {kGameTypeTeamMatch, {0, 1}, {0, 0}, 1, kUndecided, true},
        {kGameTypeCaptainMatch, {2, 0}, {0, 0}, 1, kUndecided},
        {kGameTypeTeamMatch, {1, 0}, {2, 0}, 0, 0},
        {kGameTypeTeamMatch, {1, 0}, {1, 0}, 0, kUndecided},
        {kGameTypeTeamMatch, {9, 9}, {9, 9}, kRuns, kUndecided},
        {kGameTypeTeamMatch, {0, 0}, {0, 0}, 0, kUndecided, true, 65535},
        // A lead that the rounds left can't make up for.
        {kGameTypeTagging, {2, 0}, {0, 0}, 0, kUndecided, false, 5},
        {kGameTypeTagging, {3, 0}, {0, 0}, 0, 0, false, 5},
        {kGameTypeTagging, {0, 4}, {0, 0}, kNoTeam, 1, false, 5},
        {kGameTypeEscapeTeamMatch, {9, 0}, {0, 0}, 0, kUndecided},
    };
    for (const Case& c : cases) EXPECT_EQ(Decide(c), c.winner) << "case " << &c - cases << ", game type " << c.gameType;
    // This case goes in with the round still running, so the flag can be true afterwards only
    // because the check has ended the round along with the match.
    Decide(cases[0]);
    EXPECT_TRUE(m_bRoundOver);
}

TEST_F(RoundNotices, TopEscaperIsToldWhenHeChanges) {
    StartFight(kGameTypeEscape);
    const HCLIENT client = engine.AddClient();
    Enter(0, 0).m_tScore[kScoreDeaths] = 1;
    Enter(1, 0);
    Enter(8, 1);
    g_pRoundMgr->UpdateTopEscapeUser();
    EXPECT_TRUE(Heard(client, MSG_SC_TOP_ESCAPE_USER).empty()) << "nobody has a point";
    // All three now have equal kills. Slot 0 is behind through his one death, while 1 and 8 differ
    // only in slot and team.
    for (const int slot : {0, 1, 8}) g_pCharacterMgr->GetCharacter(slot)->m_tScore[kScoreKills] = 2;
    g_pRoundMgr->UpdateTopEscapeUser();
    // Nothing has changed since the last call, so this one must stay silent.
    g_pRoundMgr->UpdateTopEscapeUser();
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_TOP_ESCAPE_USER>(client, MSG_SC_TOP_ESCAPE_USER).m_nUserNumber, 101);
}

TEST_F(RoundNotices, TheSecondSideNeedsAsManyEscapesAsTheFirstHasMade) {
    StartFight(kGameTypeEscape);
    GetRoomInfo()->nGoal = 5;
    // The count of the first side runs down from the goal of 5: with 2 left it has made 3, so the
    // second needs 3. With 5 left it has made none, and the need is raised from 0 to 1.
    for (const auto& [left, needed] : {std::pair{5, 1}, {4, 1}, {2, 3}, {0, 5}}) {
        g_pRoundMgr->m_TeamTable.SetTeamRecord(0, left, 0, 0, 0);
        g_pRoundMgr->m_TeamTable.SetTeamRecord(1, 5, 0, 0, 0);
        g_pRoundMgr->StartEscapeSecondPhase();
        EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(1), needed);
    }
}

TEST_F(RoundNotices, TimeFollowsTheGameType) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    Enter(3, 0).m_nHealth = 40;
    g_pRoundMgr->m_fRoundPlayTime = 61.9f;
    // Lowered by hand, so that finding it raised shows that the restart itself has sent the time.
    g_pRoundMgr->m_bTimeLeftSent = false;
    g_pRoundMgr->RestartRoundTimer(90);
    EXPECT_TRUE(g_pRoundMgr->m_bTimeLeftSent);
    const auto left = HeardOnce<GAMEPROTO_SC_ROUNDTIMELEFT>(client, MSG_SC_ROUNDTIMELEFT);
    EXPECT_EQ(left.m_fTimeLeft, 90);
    EXPECT_EQ(left.m_nHealth[3], 40);
    GetRoomInfo()->nGameType = kGameTypeAI2;
    // The same manager now reports time passed instead of time left. 61.9 is cut to 61, not
    // rounded, and the restart with 90 has not touched the play time.
    g_pRoundMgr->SendRoundTime();
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_ROUNDPASSEDTIME>(client, MSG_SC_ROUNDPASSEDTIME).m_nSeconds, 61);
}

TEST_F(RoundNotices, CutSceneEndsAfterItsTime) {
    StartFight(kGameTypeAI);
    const HCLIENT client = engine.AddClient();
    g_pSShell->m_bEventHold = true;
    g_pRoundMgr->StartCutSceneTimer(1, 0.5f);
    engine.RunFrame(0.4f);
    g_pRoundMgr->UpdateCutSceneTimer();
    EXPECT_TRUE(g_pSShell->m_bEventHold);
    // 0.4 and 0.2 make 0.6 seconds, past the 0.5 asked for. The first update lets go of the hold,
    // and the second must not send the flag again.
    engine.RunFrame(0.2f);
    g_pRoundMgr->UpdateCutSceneTimer();
    g_pRoundMgr->UpdateCutSceneTimer();
    EXPECT_FALSE(g_pSShell->m_bEventHold);
    EXPECT_EQ(Heard(client, MSG_SC_AI_CUT_SCENE_ALLSTOP_FLAG).size(), 1u);
}

}  // namespace
