/*
 * Checks a table of timers that call functions bound under the same name. Run updates the table by
 * half a second at a time and logs the calls, so its text shows which update fired what. A timer
 * without a bound callback runs out silently.
 */
#include "ai/scripted/named_timers.h"

#include <gtest/gtest.h>

namespace {

struct NamedTimers : testing::Test {
    NamedTimerTable timers;
    std::string log;

    void Bind(const std::string& name) {
        timers.BindCallback(name, [this, name] { log += name; });
    }
    /// One letter for each call, a point for each update.
    std::string Run(int updates) {
        log.clear();
        for (int i = 0; i < updates; ++i) {
            timers.Update(0.5f);
            log += '.';
        }
        return log;
    }
};

TEST_F(NamedTimers, RunOutInOrderOfTheirNames) {
    Bind("b");
    Bind("a");
    timers.SetTimer(2, false, "b");
    timers.SetTimer(2, true, "a");
    timers.SetTimer(2, false, "silent");
    EXPECT_EQ(Run(4), "....") << "2 seconds aren't past 2 seconds";
    EXPECT_EQ(Run(1), "ab.");
    EXPECT_FALSE(timers.IsTimerRunning("b"));
    // The repeating timer counts from 0 again after each call, so it takes five updates each time.
    EXPECT_EQ(Run(10), "....a.....a.");
}

TEST_F(NamedTimers, EndWithTheNextUpdate) {
    Bind("a");
    timers.SetTimer(0, true, "a");
    // A kill just leaves a mark for the next update. The mark outlives Reset and takes the new
    // timer of that name with it.
    timers.KillTimer("a");
    timers.KillTimer("a");
    EXPECT_TRUE(timers.IsTimerRunning("a"));
    timers.Reset();
    Bind("a");
    timers.SetTimer(0, true, "a");
    EXPECT_EQ(Run(2), "..") << "killed before the reset";
    timers.SetTimer(0, true, "a");
    EXPECT_EQ(Run(2), "a.a.");
    timers.Clear();
    timers.SetTimer(0, true, "a");
    EXPECT_EQ(Run(2), "..") << "nothing is bound any more";
}

TEST_F(NamedTimers, MayBeChangedByTheirCallbacks) {
    Bind("c");
    // The callback replaces itself while it runs. 100 letters don't fit inside the string object
    // itself, so reading the text afterwards needs the running function to be kept alive until it
    // returns.
    timers.BindCallback("b", [this, text = std::string(100, 'b')] {
        timers.BindCallback("b", [] {});
        timers.SetTimer(0, false, "a");
        timers.SetTimer(0, false, "c");
        log += text.substr(99);
    });
    Bind("a");
    timers.SetTimer(0, false, "b");
    EXPECT_EQ(Run(2), "bc.a.") << "who comes later in the order is due at once";

    timers.BindCallback("a", [this] {
        log += 'a';
        timers.Clear();
    });
    Run(1);
    timers.SetTimer(0, true, "a");
    timers.SetTimer(0, true, "c");
    EXPECT_EQ(Run(3), "a...");
}

}  // namespace
