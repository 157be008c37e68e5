/*
 * Tests a state machine whose states are sets of optional functions. Machine logs each begin,
 * update, end and change notice into one string, so a whole sequence is compared at once. A change
 * by order happens inside ChangeState, a timed one inside the Update that uses up the time. The
 * second test lets the functions themselves call back into the machine.
 */
#include "ai/states/fsm.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct Machine : FSM {
    std::string log;

    /// Writes a letter for each call: 'b', 'u' and 'e' with the state's number.
    FSMState Logged(int number) {
        // Captures the number by value because the functions outlive this call; they also keep the
        // machine's address.
        const auto write = [this, number](char call) {
            return [this, number, call] { log += call + std::to_string(number) + " "; };
        };
        return {.begin = write('b'), .update = write('u'), .end = write('e')};
    }
    void OnStateChanged(int index) override { log += "changed" + std::to_string(index) + " "; }
    std::string TakeLog() { return std::exchange(log, {}); }
};

TEST(StateMachine, ChangesByOrderAndByTime) {
    Machine machine;
    EXPECT_FALSE(machine.ChangeState(0));
    for (int number : {0, 1, 2}) machine.DefineState(number, machine.Logged(number));
    // A second definition of a number is ignored: the log below has b1, not b7.
    machine.DefineState(1, machine.Logged(7));
    EXPECT_FALSE(machine.ChangeState(3));
    EXPECT_FALSE(machine.ChangeState(-1));
    EXPECT_TRUE(machine.ChangeState(1));
    machine.Update(0.5f);
    EXPECT_EQ(machine.TakeLog(), "b1 changed1 u1 ");

    EXPECT_TRUE(machine.SetTimedNextState(2, 1));
    machine.Update(0.5f);
    machine.Update(0.5f);
    machine.Update(0.5f);
    // With one second to wait, the first half second still updates state 1, the next completes the
    // time and changes, and the third updates state 2.
    EXPECT_EQ(machine.TakeLog(), "u1 e1 b2 changed2 u2 ") << "no update in the frame of the change";

    // A time of 0 starts no countdown, so nine seconds later state 2 is merely updated.
    machine.SetTimedNextState(0, 0);
    machine.Update(9);
    machine.SetTimedNextState(0, 1);
    // Changing to the present state ends and begins it again.
    machine.ChangeState(2);
    machine.Update(9);
    EXPECT_EQ(machine.TakeLog(), "u2 e2 b2 changed2 u2 ") << "a change ends the countdown";
    // Drops the present state without calling its end, but keeps the definitions, as the last
    // change shows.
    machine.Reset(false);
    machine.Update(1);
    EXPECT_EQ(machine.TakeLog(), "");
    EXPECT_TRUE(machine.ChangeState(0));
}

TEST(StateMachine, SurvivesWhatItsFunctionsDo) {
    Machine machine;
    bool isRefused = false;
    // While begin runs, a direct change is refused but a timed one is accepted; that one leads to
    // state 3 below.
    machine.DefineState(4, {.begin = [&] { isRefused = !machine.ChangeState(0) && machine.SetTimedNextState(3, 1); },
                            .event = [](int event, int parameter) { return event == parameter; }});
    // Reset(true) throws away the definitions while one of their functions is running. Reading the
    // captured text afterwards shows that the function and its captures last until it returns. A
    // hundred characters make the string keep its text on the heap.
    machine.DefineState(5, {.update = [&, text = std::string(100, 'x')] {
                            machine.Reset(true);
                            machine.log += text.substr(99);
                        }});
    EXPECT_FALSE(machine.SendEvent(1, 1));
    EXPECT_TRUE(machine.ChangeState(0)) << "skipped numbers are the same state";
    EXPECT_TRUE(isRefused);
    EXPECT_TRUE(machine.SendEvent(1, 1));
    EXPECT_FALSE(machine.SendEvent(1, 2));
    machine.Update(1);
    EXPECT_EQ(machine.GetState(), 3);
    machine.TakeLog();

    EXPECT_TRUE(machine.ChangeState(5));
    EXPECT_EQ(machine.TakeLog(), "") << "a state without a begin isn't told";
    machine.Update(1);
    EXPECT_EQ(machine.TakeLog(), "x");
    EXPECT_FALSE(machine.ChangeState(0));
}

}  // namespace
