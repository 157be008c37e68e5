/*
 * Checks the answers of composite nodes tick by tick against texts of s, f and r. Actor plays a
 * child from such a text, and Run ticks a node and writes its answers in the same letters. A node
 * keeps its place between ticks, so a later call of Run goes on where the last one ended. Nodes
 * own their children, and tests that count a child's ticks keep a reference to it.
 */
#include "ai/scripted/behavior_tree.h"

#include "ai/scripted/controller_ex.h"
#include "shell/random.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

namespace {

constexpr auto kSuccess = BehaviorStatus::Success, kFailure = BehaviorStatus::Failure,
               kRunning = BehaviorStatus::Running;

/// Answers by a text: s, f or r for each tick, the last one for ever. A restart begins anew.
struct Actor : BehaviorTreeNode {
    explicit Actor(std::string text) : answers(std::move(text)) {}
    // ticks isn't reset here, so it counts the calls across restarts.
    void Restart(AIObjectControllerEx&) override { tick = 0; }
    BehaviorStatus Tick(AIObjectControllerEx&) override {
        ++ticks;
        // The text needs at least one letter. For rs the answers are r, s, s and so on.
        const char answer = answers[std::min(tick++, answers.size() - 1)];
        return answer == 's' ? kSuccess : answer == 'f' ? kFailure : kRunning;
    }

    std::string answers;
    std::size_t tick = 0;
    int ticks = 0;
};

class BehaviorTrees : public testing::Test {
protected:
    AIObjectControllerEx controller{nullptr};

    /// What the node answers to as many ticks as the text is long.
    std::string Run(BehaviorTreeNode& node, int ticks) {
        std::string answers;
        // Rests on the values Success 0, Failure 1 and Running 2.
        for (int i = 0; i < ticks; ++i) answers += "sfr"[static_cast<int>(node.Tick(controller))];
        return answers;
    }
};

TEST_F(BehaviorTrees, RunInSequenceAndByPriority) {
    SequentialNode sequence;
    EXPECT_EQ(Run(sequence, 1), "s");
    for (const char* answers : {"s", "rs", "s"}) sequence.Add<Actor>(answers);
    // One child answers per tick, and a success before the last child reads as running: s, r and s
    // give rrr, then the last s gives f. The second round has the r of rs again, so the children
    // are restarted.
    EXPECT_EQ(Run(sequence, 8), "rrrfrrrf") << "it fails at its end, and begins again";
    sequence.Add<Actor>("f");
    EXPECT_EQ(Run(sequence, 5), "rrrrf");
    Run(sequence, 2);
    sequence.Initialise(controller);
    EXPECT_EQ(Run(sequence, 5), "rrrrf") << "a new life begins at the first child";

    PriorityNode priority;
    priority.Add<Actor>("f");
    priority.Add<Actor>("s");
    Actor& last = priority.Add<Actor>("s");
    EXPECT_EQ(Run(priority, 2), "rr");
    EXPECT_EQ(last.ticks, 0);
}

TEST_F(BehaviorTrees, RunSideBySide) {
    using enum ParallelNode::Policy;
    struct Case {
        ParallelNode::Policy failure, success;
        std::vector<std::string> children;
        std::string answers;
    };
    // {f, s} and {fs, s} differ in their first tick although both begin with the same answers, so
    // a failed child is asked again within one tick.
    const Case cases[] = {
        {OnAll, OnAll, {"rs", "s"}, "rsrs"}, {OnAll, OnAll, {"f", "f"}, "ff"},  {OnAll, OnAll, {"fs", "s"}, "ss"},
        {OnAll, OnAll, {"f", "s"}, "rr"},    {OnAll, OnOne, {"r", "rs"}, "rs"}, {OnOne, OnAll, {"s", "rf"}, "rf"},
        {OnOne, OnOne, {"rs", "r"}, "rs"},   {OnAll, OnAll, {}, "f"},
    };
    for (const Case& test : cases) {
        ParallelNode node(test.failure, test.success);
        for (const std::string& answers : test.children) node.Add<Actor>(answers);
        EXPECT_EQ(Run(node, static_cast<int>(test.answers.size())), test.answers)
            << test.failure << test.success << " " << testing::PrintToString(test.children);
    }
}

TEST_F(BehaviorTrees, DrawByWeight) {
    SeedRandom(1);
    ProbabilityNode node;
    EXPECT_EQ(Run(node, 1), "f");
    auto rare = std::make_unique<Actor>("s"), usual = std::make_unique<Actor>("s"),
         never = std::make_unique<Actor>("s");
    const Actor &first = *rare, &second = *usual, &third = *never;
    node.AddChild(std::move(rare), 10).AddChild(std::move(usual), 90).AddChild(std::move(never), 0);
    Run(node, 1000);
    // Weights of 10 and 90 make about 100 and 900 of 1000 draws. The tolerance of 40 is some four
    // standard deviations, as sqrt(1000 * 0.1 * 0.9) is 9.5.
    EXPECT_NEAR(first.ticks, 100, 40);
    EXPECT_NEAR(second.ticks, 900, 40);
    EXPECT_EQ(third.ticks, 0);

    ProbabilityNode slow;
    Actor& one = slow.Add<Actor>("rrrrrrrrs");
    Actor& other = slow.Add<Actor>("rrrrrrrrs");
    EXPECT_EQ(Run(slow, 9), "rrrrrrrrs");
    EXPECT_EQ(std::max(one.ticks, other.ticks), 9) << "the one that runs isn't drawn again";
}

}  // namespace
