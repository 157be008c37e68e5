/*
 * Checks when a state controller changes its state and how the bonus round's patterns are read
 * from script variables. The first test fills a controller's table with recorder states that all
 * write into one string, a letter for the call and the kind's number, so the order of calls can be
 * compared as text after each step. ChangeState leaves a request that the next update carries out
 * at its end, while ChangeStateNow acts at once. The second test sets script variables, builds the
 * patterns and looks them up by number.
 */
#include "ai/states/controller.h"

#include "ai/states/node_states.h"
#include "script/script_host.h"
#include "tests/support/fighters.h"

namespace {

/// Writes down what it has to do.
class Recorder : public AIState {
public:
    Recorder(int kind, std::string& log) : AIState(true, kind, nullptr, nullptr), m_Log(log) {}

    void Start() override {}
    void Update() override { Note('u'); }
    void Enter() override { Note('e'); }
    void Exit() override { Note('x'); }

private:
    void Note(char step) { m_Log += step + std::to_string(m_eKind) + ' '; }

    std::string& m_Log;
};

struct RecordingController : AIObjectController {
    explicit RecordingController(std::initializer_list<int> kinds) : AIObjectController(nullptr) {
        // A kind not in the list gets no state here, which the request for 30 below relies on.
        for (const int kind : kinds) m_States[kind] = std::make_unique<Recorder>(kind, log);
    }
    std::string Take() { return std::exchange(log, {}); }

    // The recorders hold a reference to this string, so a controller must stay where it was built.
    std::string log;
};

TEST(AIObjectController, ChangesItsStateAtTheEndOfAnUpdate) {
    RecordingController controller{0, 2, kAIStateLastStand};
    EXPECT_TRUE(controller.ChangeState(2));
    controller.Update();
    EXPECT_EQ(controller.Take(), "e2 ");

    EXPECT_TRUE(controller.ChangeState(0));
    EXPECT_FALSE(controller.ChangeState(2)) << "the present state takes the request back";
    for (const int kind : {-1, 51, 52, 4711}) EXPECT_FALSE(controller.ChangeState(kind));
    controller.Update();
    // Had the request for 0 survived, this would read "u2 x2 e0 ".
    EXPECT_EQ(controller.Take(), "u2 ");

    EXPECT_TRUE(controller.ChangeStateNow(0));
    EXPECT_FALSE(controller.ChangeStateNow(0));
    // The immediate change also runs the new state's first update.
    EXPECT_EQ(controller.Take(), "x2 e0 u0 ");

    EXPECT_TRUE(controller.ChangeState(30)) << "a kind without a state";
    controller.Update();
    controller.Update();
    // The first update leaves state 0; the second has nothing to call.
    EXPECT_EQ(controller.Take(), "u0 x0 ");
    EXPECT_EQ(controller.GetCurrentStateKind(), 30);

    controller.ChangeStateNow(kAIStateLastStand);
    EXPECT_FALSE(controller.ChangeState(0)) << "nothing ends it";
    controller.ResetToNone();
    controller.Take();
    EXPECT_TRUE(controller.ChangeState(0));
    controller.Update();
    EXPECT_EQ(controller.Take(), "e0 ");
}

struct BonusRoundPatterns : FightFixture {};

TEST_F(BonusRoundPatterns, ComeFromTheScripts) {
    StartMatch();
    std::string many;
    // 150 numbers are offered, of which the pattern keeps the first 101.
    for (int point = 0; point < 150; ++point) many += std::to_string(point) + ",";
    RunScriptString(
        "AI_BossArena_BonusRound_MaxPattern <- 250; AI_BossArena_BonusRound_Pattern1 <- \"610,,612\";"
        "AI_BossArena_BonusRound_Pattern2 <- \"\"; AI_BossArena_BonusRound_Pattern100 <- \"" +
        many + "\"; AI_BossArena_BonusRound_Pattern101 <- \"1\"");
    engine.onPrint = [](PrintLevel, std::string_view) {};  // the scripts miss the others
    BuildBonusRoundPatterns();
    ASSERT_NE(FindBonusRoundPattern(1), nullptr);
    EXPECT_EQ(*FindBonusRoundPattern(1), (std::vector<int>{610, 612}));
    EXPECT_EQ(FindBonusRoundPattern(2), nullptr);
    ASSERT_NE(FindBonusRoundPattern(100), nullptr);
    EXPECT_EQ(FindBonusRoundPattern(100)->size(), 101u);
    EXPECT_EQ(FindBonusRoundPattern(101), nullptr);

    // Building again drops the former patterns, so number 1 is gone although its variable is still
    // set.
    RunScriptString("AI_BossArena_BonusRound_MaxPattern = -5");
    BuildBonusRoundPatterns();
    EXPECT_EQ(FindBonusRoundPattern(1), nullptr);
}

}  // namespace
