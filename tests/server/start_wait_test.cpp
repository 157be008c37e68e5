/*
 * Steps a started match frame by frame with its start wait switched on and reads the server's
 * decision from the log. Each case of the table sets the players, the minimum and the resumed
 * flags first, then counts the seconds until a line beginning like a decision turns up. The later
 * tests drive the same wait with computer players, across a change of world, and beside the hold
 * on forced ends.
 */
#include "character/character_mgr.h"
#include "rules/round_mgr.h"
#include "server/server_shell.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"

#include <optional>

namespace {

constexpr const char* kForced = "Forcing to start game - Calling Set Everybody ready. Maxtime : ";
constexpr const char* kResumed = "Forcing to start game - Resumed Game";
constexpr const char* kGivenUp = "Game Ended :: MAX_TIME_PASSED_SINCE_SET_ROOM_INFO is passed";

struct WaitCase {
    const char* name;
    int players;
    std::optional<int> minimum;
    bool resumed;
    const char* line;  ///< null: nothing happens
    float seconds;     ///< when it comes
};

class StartWait : public ServerFixture, public testing::WithParamInterface<WaitCase> {};

TEST_P(StartWait, EndsInTime) {
    const WaitCase& wait = GetParam();
    StartMatch();
    for (int i = 0; i < wait.players; ++i) Join("-UserName=player" + std::to_string(i) + " -Team=0");
    GetServerShell().m_StartWait = {.bActive = true};
    // Without a minimum the flag is off and the number is -1, so a case can't inherit either from
    // the fixture.
    g_pSShell->m_bStartWithMinimum = wait.minimum.has_value();
    GetServerShell().m_nMinimumPlayers = wait.minimum.value_or(-1);
    GetRoomExtInfo()->bResumed = GetRoomExtInfo()->bRoundInProgress = wait.resumed;

    // Joining and starting may have logged already; a decision must come from the frames below.
    log.clear();
    const auto isDecision = [](const std::string& line) {
        return line.starts_with("Forcing to start") || line.starts_with("Game Ended");
    };
    float seconds = 0;
    // Forty seconds lie well past the longest expected wait of 30, so TooFew shows that nothing
    // comes at all.
    while (seconds < 40 && std::ranges::none_of(log, isDecision)) {
        engine.RunFrame(0.5f);
        seconds += 0.5f;
    }
    const auto decision = std::ranges::find_if(log, isDecision);
    // This has to be an ASSERT, since the iterator is dereferenced below.
    ASSERT_EQ(decision != log.end(), wait.line != nullptr);
    if (!wait.line) return;
    EXPECT_TRUE(decision->starts_with(wait.line)) << *decision;
    // The frame that reaches the decision is counted too: 30 seconds means the 61st frame, with
    // seconds at 30.5. Halves are exact in a float, so equality is fine.
    EXPECT_EQ(seconds, wait.seconds + 0.5f);
    EXPECT_EQ(GetServerShell().m_StartWait.bActive, wait.players > 0);
}

INSTANTIATE_TEST_SUITE_P(, StartWait,
                         testing::Values(WaitCase{"Players", 1, {}, false, kForced, 30},
                                         WaitCase{"NobodyThere", 0, {}, false, kGivenUp, 30},
                                         WaitCase{"OneIsEnough", 1, 1, false, kForced, 6},
                                         WaitCase{"TooFew", 1, 2, false, nullptr, 0},
                                         WaitCase{"Resumed", 1, {}, true, kResumed, 0},
                                         WaitCase{"ResumedByNobody", 0, {}, true, kGivenUp, 15}),
                         [](const auto& test) { return test.param.name; });

TEST_F(ServerFixture, ComputerPlayersBeginAMatchToWhichNobodyComes) {
    StartMatch();
    Join("-UserName=bot -Team=0");
    g_pCharacterMgr->GetCharacter(0)->m_nCharacterKind = kCharacterComputer;
    GetServerShell().m_StartWait = {.bActive = true};
    // One long frame takes the wait past its 30 seconds in a single step.
    engine.RunFrame(35);
    EXPECT_TRUE(g_pRoundMgr->m_bEverybodyReady);
}

/// The next match gets its room a while after its world.
TEST_F(ServerFixture, TheWaitOfOneMatchDoesntEndTheNext) {
    StartMatch();
    GetServerShell().m_StartWait = {.bActive = true, .fSeconds = 29};
    ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
    // Ten half seconds would carry an inherited 29 to 34, past the limit of 30, and end the new
    // match.
    for (int i = 0; i < 10; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(g_pRoundMgr->m_bGameEndAlreadySent);
}

TEST_F(ServerFixture, AResumedMatchIsHeldUntilAllMayHaveCome) {
    StartMatch();
    g_pRoundMgr->m_bNoForceEnd = true;
    GetServerShell().m_ForcedEndHold.bActive = true;
    // Thirty frames make exactly 15 seconds, at which the hold still stands; the next frame lifts
    // it.
    for (int i = 0; i < 30; ++i) engine.RunFrame(0.5f);
    EXPECT_TRUE(g_pRoundMgr->m_bNoForceEnd);
    engine.RunFrame(0.5f);
    EXPECT_FALSE(g_pRoundMgr->m_bNoForceEnd);
}

}  // namespace
