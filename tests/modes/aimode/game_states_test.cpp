/*
 * Drives the queue of game states of an AI mode step by step and compares what begins and ends
 * with a written log. SmallMode adds " +n" and " -n" from the begin and end hooks. Play empties
 * that log, runs a frame and updates the mode, so its result holds one step alone. States are also
 * begun and queued from inside the hooks, where their order is easiest to break.
 */
#include "modes/aimode/ai_mode_rule_ex.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "tests/support/fighters.h"

#include <string>

namespace {

constexpr int kReplacedAtOnce = 7;

/// A small mode that writes down its states.
struct SmallMode : CGameRule_AIModeEx {
    void OnGameStateBegin(int state) override {
        m_Log += " +" + std::to_string(state);
        // Returning here skips the base class, so state 7 gets no time of its own, and the log has
        // no " -7" for it.
        if (state == kReplacedAtOnce) return BeginGameState(kStateLevelBreak);
        CGameRule_AIModeEx::OnGameStateBegin(state);
    }
    void OnGameStateTick(std::uint32_t remaining) override { m_nRemaining = remaining; }
    void OnGameStateEnd(int state) override {
        m_Log += " -" + std::to_string(state);
        if (m_bGoesOn && state == kStateLevelBreak) {
            // Cleared at once, or the end of the break queued here would start the same again.
            m_bGoesOn = false;
            QueueGameState(kStateLevelBreak);
            BeginGameState(kStateGameStart);
        }
    }
    std::string m_Log;
    std::uint32_t m_nRemaining = 0;
    bool m_bGoesOn = false;
};

class GameStates : public FightFixture {
protected:
    void SetUp() override {
        StartFight(kGameTypeAI3);
        mode.m_fLevelBreakTime = 2;
    }
    std::string Play(float seconds) {
        mode.m_Log.clear();
        engine.RunFrame(seconds);
        mode.UpdateGameState();
        return mode.m_Log;
    }
    SmallMode mode;
};

TEST_F(GameStates, FollowEachOtherAlsoWithoutAWait) {
    for (const int state : {kStateLevelBreak, kNoGameState, kStateGameEnd, kStateLevelBreak})
        mode.QueueGameState(state);
    EXPECT_EQ(mode.m_Log, " +1");
    EXPECT_TRUE(g_pRoundMgr->m_bGameStateRunning);
    EXPECT_EQ(Play(0.5f), "");
    EXPECT_EQ(mode.m_nRemaining, 1500u);
    // The 2 s of the break are over. State 2 has no wait, so it ends in the same update and the
    // next break begins. The queued kNoGameState leaves no trace.
    EXPECT_EQ(Play(1.5f), " -1 +2 -2 +1");
    EXPECT_TRUE(g_pRoundMgr->m_bGameStateRunning);
    EXPECT_EQ(Play(2), " -1");
    EXPECT_FALSE(g_pRoundMgr->m_bGameStateRunning);
    EXPECT_EQ(Play(2), "");
}

TEST_F(GameStates, BeginInsideOthers) {
    ASSERT_TRUE(RunScriptString("::AI2_WaitGameStartTime <- 1.5;"));
    mode.QueueGameState(kReplacedAtOnce);
    EXPECT_EQ(mode.m_Log, " +7 +1");
    mode.QueueGameState(kStateGameEnd);
    mode.m_bGoesOn = true;
    EXPECT_EQ(Play(2), " -1 +3") << "what was begun inside goes first";
    EXPECT_TRUE(g_pRoundMgr->m_bGameStateRunning);
    EXPECT_EQ(Play(1.5f), " -3 +2 -2 +1");
}

TEST_F(GameStates, EndWithTheirMatch) {
    mode.QueueGameState(kStateLevelBreak);
    mode.QueueGameState(kStateLevelBreak);
    mode.ReleaseMatchObjects();
    EXPECT_FALSE(g_pRoundMgr->m_bGameStateRunning);
    // Neither the running break nor the queued one may show up later.
    EXPECT_EQ(Play(3), "");
    mode.m_fLevelBreakTime = 1;
    mode.QueueGameState(kStateLevelBreak);
    EXPECT_EQ(Play(1), " -1");
}

}  // namespace
