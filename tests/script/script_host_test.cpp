/*
 * Runs Squirrel scripts through the host and checks what they leave behind, what they log and
 * whether the machine still works after an error. A test writes a file or passes a text, has it
 * run, and reads globals back with Int and Text, which themselves run a small script. So an answer
 * after a failure also proves that the machine survived it. Script errors are looked for in the
 * fixture's log, while complaints about unknown names go to standard output and are captured
 * there. Tests that wear out the compiler or the memory run as trials in a process of their own.
 */
#include "script/script_host.h"

#include "modes/defence/server_object.h"
#include "script/ai_mode_records.h"
#include "script/scramble.h"
#include "shell/random.h"
#include "tests/server/server_fixture.h"
#include "tests/support/trial.h"

namespace {

struct Script : ServerFixture {
    void SetUp() override {
        ASSERT_EQ(engine.Start(0), StartResult::Ok);
        // What the start has logged must not count, as some tests check the number of lines or
        // that there are none.
        log.clear();
    }

    /// Of the expression.
    int Int(const std::string& expression) const {
        // Stays if the answer can't be read as a number, and is a value that no test expects.
        int value = -12345;
        EXPECT_TRUE(RunScriptString("::answer <- " + expression));
        GetScriptInt("answer", value);
        return value;
    }
    std::string Text(const std::string& expression) const {
        std::string value;
        EXPECT_TRUE(RunScriptString("::answer <- " + expression));
        GetScriptString("answer", value);
        return value;
    }
    bool IsLogged(std::string_view part) const {
        return std::ranges::any_of(log, [=](const std::string& line) { return line.find(part) != line.npos; });
    }
};

template <class Action>
std::string ToStandardOutput(Action action) {
    // Only one capture can be open at a time, so calls of this must not be nested. A check that
    // fails within the action is printed into the captured text as well.
    testing::internal::CaptureStdout();
    action();
    return testing::internal::GetCapturedStdout();
}

/// In a process of its own: what the compiler held is lost.
TEST_F(Script, SlipsThatTheCompilerCantStandEndNoServer) {
    EXPECT_EQ(
        EndTrial(StartTrial(20,
                            [this] {
                                // The second line reads as a difference, Damage - 2, which is no
                                // place where a value could be put.
                                WriteFile("Script/Slip.nut", "Damage <- 4;\nDamage-2 <- 24;");
                                EXPECT_FALSE(LoadScriptFile("Script/Slip.nut"));
                                EXPECT_TRUE(IsLogged("Script/Slip.nut can't be compiled"));
                                EXPECT_EQ(Int("1 + 2"), 3);
                                // The compile functions that scripts can call themselves need the
                                // same protection as the loading of files.
                                EXPECT_FALSE(RunScriptString("compilestring(\"a - 2 = 3\", \"Own\")"));
                                EXPECT_TRUE(IsLogged("Own can't be compiled"));
                                EXPECT_FALSE(RunScriptString("dofile(\"" + folder.string() + "/Script/Slip.nut\")"));
                                EXPECT_FALSE(RunScriptString("compilestring(5)"));
                                // The compiler goes one call deeper for each open bracket, so a
                                // million of them would use up the stack if nothing stopped it.
                                WriteFile("Script/Deep.nut", "a <- " + std::string(1'000'000, '('));
                                EXPECT_FALSE(LoadScriptFile("Script/Deep.nut"));
                                EXPECT_TRUE(IsLogged("Script/Deep.nut can't be compiled"));
                                // Compiling from a script still has to give a function that takes
                                // arguments: 2 + 3 is 5.
                                EXPECT_EQ(Int("compilestring(\"return 2 + vargv[0]\")(3)"), 5);
                                InitScriptVM();
                                EXPECT_EQ(Int("1 + 3"), 4);
                            })),
        "");
}

TEST_F(Script, FilesLoadPlainAndScrambled) {
    const std::string letters = "+/9876543210zyxwvutsrqponmlkjihgfedcbaZYXWVUTSRQPONMLKJIHGFEDCBA";
    WriteFile("Setting.ini", "[GameMgmt]\nScriptKey = 5a\nScriptLetters = " + letters);
    // The machine was already started by SetUp, before the settings were written, so it is started
    // again to take over key and letters.
    InitScriptVM();

    WriteFile("Script/Plain.nut", "A <- 1;");
    // Only the file with .enc exists, yet it is loaded below by its plain name. Key and letters
    // must be those of the settings, or the text would come out wrong.
    WriteFile("Script/Hidden.nut.enc", ScrambleScript("B <- \"Ä\" + VERSION;", ParseScriptCipher("5a", letters)));
    EXPECT_TRUE(LoadScriptFile("Script/Plain.nut"));
    EXPECT_TRUE(LoadScriptFile("Script/Hidden.nut"));
    EXPECT_FALSE(LoadScriptFile("Script/Missing.nut"));
    EXPECT_EQ(Int("A"), 1);
    EXPECT_EQ(Text("B"), "Ä1.0.0");

    // The keywords have capitals too, so this compiles only because the whole text is made
    // lowercase, and the function is then called twice.
    WriteFile("Script/Capitals.nut", "FunCtion Twice(N) { Return N * 2 }");
    LoadScriptFileLowercase("Script/Capitals.nut");
    EXPECT_EQ(Int("twice(4)"), 8);
    // This also holds for the missing file above: it gives false, but no line in the log.
    EXPECT_TRUE(log.empty());
}

TEST_F(Script, ErrorsArePrintedWithFileAndLineAndDoNoHarm) {
    WriteFile("Script/Broken.nut", "A <- 1;\nfunction (");
    // The first line has taken effect when the third fails, and the fourth is never reached, so B
    // stays 1.
    WriteFile("Script/Fails.nut", "B <- 1;\n\nB.nothing();\nB = 2;");
    WriteFile("Script/Later.nut", "function Fail(n) {\n  return n.nothing;\n}");
    EXPECT_FALSE(LoadScriptFile("Script/Broken.nut"));
    EXPECT_TRUE(IsLogged("Script/Broken.nut line = (2)"));
    EXPECT_TRUE(IsLogged("Script/Broken.nut : "));

    log.clear();
    EXPECT_FALSE(LoadScriptFile("Script/Fails.nut"));
    EXPECT_TRUE(IsLogged("Script/Fails.nut line [3]"));
    EXPECT_EQ(Int("B"), 1);

    log.clear();
    // Loading only defines the function. The error comes at the call, and must still name the file
    // and the line within the function.
    EXPECT_TRUE(LoadScriptFile("Script/Later.nut"));
    CallScriptFunction("Fail", 5);
    EXPECT_TRUE(IsLogged("Script/Later.nut line [2]"));
    EXPECT_EQ(Int("7"), 7);
}

TEST_F(Script, LongLinesAreCutAndNoTextIsAFormat) {
    // Twelve doublings make 8192 characters of the two, which are cut to 2047. The short lines
    // show that a percent sign goes through as it is.
    RunScriptString(
        "local line = \"%s\"; log(line); print(line); for (local i = 0; i < 12; i++) line += line;"
        "print(line)");
    ASSERT_EQ(log.size(), 3u);
    EXPECT_EQ(log[0], "%s");
    EXPECT_EQ(log[1], "%s");
    EXPECT_EQ(log[2].size(), 2047u);
}

TEST_F(Script, ValuesAreConvertedAndMissingOnesKeepTheDefault) {
    RunScriptString(
        "A <- 2.9; B <- -2.9; C <- 5; D <- null; E <- \"text\"; F <- 1e20;"
        "class G { speed = 1.5; name = \"walker\"; nothing = null }");
    int number = 7;
    // Fractions are cut towards zero: 2.9 gives 2 and -2.9 gives -2.
    for (const auto& [name, value] : {std::pair("A", 2), {"B", -2}, {"C", 5}}) {
        EXPECT_TRUE(GetScriptInt(name, number));
        EXPECT_EQ(number, value);
    }
    float real = 0;
    EXPECT_TRUE(GetScriptFloat("C", real));
    EXPECT_EQ(real, 5);
    EXPECT_FALSE(GetScriptInt("E", number));
    // A global that is null is reported just like one that doesn't exist.
    EXPECT_EQ(ToStandardOutput([&] { EXPECT_FALSE(GetScriptInt("D", number)); }), "ERROR * Unkonwn Class: D");
    EXPECT_EQ(ToStandardOutput([&] { EXPECT_FALSE(GetScriptInt("Missing", number)); }),
              "ERROR * Unkonwn Class: Missing");
    // Still the value of C from the loop: the three readings that failed have not touched it.
    EXPECT_EQ(number, 5);
    std::string text;
    EXPECT_TRUE(GetScriptString("C", text));
    EXPECT_EQ(text, "5");

    EXPECT_TRUE(GetScriptClassFloat("G", "speed", real));
    EXPECT_TRUE(GetScriptClassInt("G", "speed", number));
    EXPECT_TRUE(GetScriptClassString("G", "name", text));
    EXPECT_FALSE(GetScriptClassInt("G", "nothing", number));
    EXPECT_FALSE(GetScriptClassInt("G", "missing", number));
    // The number is 1.5 cut to 1, and neither the null member nor the missing one has changed it.
    EXPECT_EQ(std::tuple(real, number, text), std::tuple(1.5f, 1, "walker"));
}

TEST_F(Script, ManyValuesAreReadAtOnceWithTheirDefaults) {
    RunScriptString("HP <- 300; Flies <- true; Range <- 2.5; class Wolf { HP = 70 }");
    struct {
        int hp = 1, kept = 2, usual = 3;
        bool flies = false;
        float range = 4;
        double reach = 5;
    } own;
    // An entry has a name, a place for the value, and if wanted a default and a factor. Without a
    // default the place keeps what it has. The factor applies to values and defaults alike: 2.5 *
    // 100 gives 250, and 1.5 * 100 gives 150. A default for a whole number is cut, 7.9 to 7.
    ReadScriptValues({{"HP", &own.hp, 50},
                      {"MissingKept", &own.kept},
                      {"MissingUsual", &own.usual, 7.9},
                      {"Flies", &own.flies, 0},
                      {"Range", &own.range, 1, 100},
                      {"MissingReach", &own.reach, 1.5, 100}});
    EXPECT_EQ(std::tuple(own.hp, own.kept, own.usual, own.flies), std::tuple(300, 2, 7, true));
    EXPECT_EQ(std::pair(own.range, own.reach), std::pair(250.0f, 150.0));
    EXPECT_TRUE(IsLogged("The scripts lack MissingKept, MissingUsual, MissingReach"));
    ReadScriptClassValues("Wolf", {{"HP", &own.hp, 50}, {"Speed", &own.usual, 60}});
    // A class that doesn't exist is treated like one without the member: the default is taken.
    ReadScriptClassValues("NoSuchWolf", {{"HP", &own.kept, 80}});
    EXPECT_EQ(std::tuple(own.hp, own.usual, own.kept), std::tuple(70, 60, 80));
}

TEST_F(Script, FunctionsAreCalledByName) {
    RunScriptString(
        "sum <- 0; notAFunction <- 3;"
        "function Add(a, b, c) { sum = a + b; text <- c }"
        "class Rule { static function Init(n) { ::sum = n; ::own <- this == Rule } }");
    // An unsigned 16-bit number must not turn negative on its way: 65535 + 0.5. The signed one
    // with the same bits arrives as -1 below.
    CallScriptFunction("Add", static_cast<std::uint16_t>(65535), 0.5f, "five%");
    EXPECT_EQ(Text("sum"), "65535.5");
    EXPECT_EQ(Text("text"), "five%");
    CallScriptFunction("Add", static_cast<std::int16_t>(0xFFFF), 0, std::string("x"));
    EXPECT_EQ(Int("sum"), -1);
    CallScriptMemberFunction("Rule", "Init", 8);
    EXPECT_EQ(Int("sum"), 8);
    EXPECT_EQ(Text("own"), "true");

    EXPECT_EQ(ToStandardOutput([] { CallScriptFunction("Missing"); }), "ERROR * Unknown Function: Missing");
    EXPECT_EQ(ToStandardOutput([] { CallScriptMemberFunction("Rule", "Missing"); }),
              "ERROR * Unknown Member Function: Missing");
    // The name exists but holds a number, which is logged instead of printed.
    CallScriptFunction("notAFunction");
    EXPECT_TRUE(IsLogged("notAFunction is no function"));
}

TEST_F(Script, AFunctionIsLookedForAtEachCall) {
    RunScriptString("n <- 0; function Less(by) { n -= by } function Count(by) { ::Count = Less; n += by }");
    // The first call runs to its end and adds 3, though the name already means Less. The second
    // call finds Less and takes 1 away, which leaves 2. A function remembered from the first call
    // would give 4.
    CallScriptFunction("Count", 3);  // replaces itself while it runs
    CallScriptFunction("Count", 1);
    EXPECT_EQ(Int("n"), 2);

    ReleaseScriptVM();
    // Releasing twice does no harm, and without a machine calls do nothing and texts fail.
    ReleaseScriptVM();
    CallScriptFunction("Count", 1);
    EXPECT_FALSE(RunScriptString("n = 1"));
}

TEST_F(Script, ALoopWithoutEndIsAnError) {
    WriteFile("Script/Loop.nut", "n <- 0;\nfunction Wait() {\n while (n < 1)\n  n = 0;\n}\n");
    ASSERT_TRUE(LoadScriptFile("Script/Loop.nut"));
    CallScriptFunction("Wait");
    EXPECT_TRUE(IsLogged("Script/Loop.nut line 4: Wait runs without end"));
    // On one line, where only the module's functions are counted.
    EXPECT_FALSE(RunScriptString("while (true) RAND(1)"));
    // The machine goes on with n still 0.
    EXPECT_EQ(Int("n + 2"), 2);
}

TEST_F(Script, AFunctionThatCallsItselfWithoutEndIsAnError) {
    // Deep has work left after its inner call, so its calls pile up. Last returns the inner call
    // directly, which Squirrel runs as a tail call without a deeper stack, so a limit on depth
    // alone would not notice it. Sum is an honest recursion that has to stay possible.
    WriteFile("Script/Endless.nut",
              "n <- 0;\nfunction Deep() { n++;\n return 1 + Deep() }\n"
              "function Last() {\n return Last() }\n"
              "function Sum(n) { return n == 0 ? 0 : n + Sum(n - 1) }");
    ASSERT_TRUE(LoadScriptFile("Script/Endless.nut"));
    CallScriptFunction("Deep");
    CallScriptFunction("Last");
    EXPECT_TRUE(IsLogged("Script/Endless.nut line 2: Deep calls itself without end"));
    EXPECT_TRUE(IsLogged("Script/Endless.nut line 5: Last calls itself without end"));
    EXPECT_GT(Int("n"), 1000);
    // 1000 * 1001 / 2, reached over 1001 nested calls.
    EXPECT_EQ(Int("Sum(1000)"), 500500);  // all else goes on

    InitScriptVM();
    EXPECT_EQ(Int("1 + 1"), 2);
}

/// In a process of its own, as above.
TEST_F(Script, TakingAllMemoryIsAnError) {
    // The first three ask for an impossible size at once, the last one grows bit by bit until
    // nothing is left.
    constexpr const char* kScripts[] = {
        "array(-1)",
        "array(1 << 40)",
        "blob(10).resize(1 << 40)",
        "local list = []; while (true) list.append(array(100))",
    };
    const auto play = [&] {
        for (const char* script : kScripts) {
            SCOPED_TRACE(script);
            log.clear();
            WriteFile("Script/Hungry.nut", std::string("\n") + script);
            EXPECT_FALSE(LoadScriptFile("Script/Hungry.nut"));
            EXPECT_TRUE(IsLogged("Script/Hungry.nut line 2: main needs too much memory"))
                << testing::PrintToString(log);
            // After each failure there must be memory again for a script of usual size.
            EXPECT_EQ(Int("array(1000).len()"), 1000);
        }
        InitScriptVM();
        EXPECT_EQ(Int("1 + 2"), 3);
    };
    EXPECT_EQ(EndTrial(StartTrial(60, play)), "");
}

/// What is left here is enough for the texts, but not for the machine's own table of them to double.
TEST_F(Script, TextsThatTakeAllMemoryLeaveTheMachineWhole) {
    const auto play = [&] {
        ASSERT_TRUE(RunScriptString("ballast <- array(15443000)"));
        EXPECT_FALSE(RunScriptString("names <- array(200000); foreach (i, n in names) names[i] = \"name\" + i"));
        // This drops the only reference to the ballast and so frees it. More texts than before
        // have to fit now, which they can only if the table of texts is still in order.
        RunScriptString("ballast = null");
        EXPECT_TRUE(RunScriptString("names = array(300000); foreach (i, n in names) names[i] = \"\" + i"));
    };
    EXPECT_EQ(EndTrial(StartTrial(60, play)), "");
}

/// A machine that was stopped is never closed, but what it holds is nobody's limit.
TEST_F(Script, MemoryOfAStoppedMachineDoesNotCount) {
    const auto play = [&] {
        // Each machine holds seven million places when it is stopped by the endless loop. Three
        // together are 21 million, more than the ballast of the test above that nearly fills one
        // machine, so the later rounds would fail if the old memory still counted.
        for (int i = 0; i < 3; ++i) {
            EXPECT_TRUE(RunScriptString("held <- array(7000000)")) << i;
            EXPECT_FALSE(RunScriptString("while (true) RAND(1)"));
            InitScriptVM();
        }
    };
    EXPECT_EQ(EndTrial(StartTrial(60, play)), "");
}

TEST_F(Script, AFunctionThatSuspendsItselfIsOver) {
    RunScriptString("n <- 0; function Wait() { n++; suspend(); n = 100 }");
    CallScriptFunction("Wait");
    // The second call starts from the top instead of going on after the suspend, which would have
    // set n to 100.
    CallScriptFunction("Wait");
    EXPECT_EQ(Int("n"), 2);
}

TEST_F(Script, RandomFunctionsAnswerForAnyArgument) {
    struct Case {
        const char* expression;
        int lowest, highest;
    };
    constexpr Case kCases[] = {
        {"RAND(6)", 0, 5},
        {"RAND(-6)", 0, 5},
        {"RAND(1)", 0, 0},
        {"RAND(0)", 0, 0},
        {"WRAND(\"5\")", 0, 0},
        {"WRAND(\"1,1\")", 0, 0},
        {"WRAND(\"0,0,0\")", 0, 1},
        {"WRAND(\"3,,2\")", 0, 1},
        {"WRAND(\"x,4\")", 0, 1},
        {"WRAND(\"\")", 0, 0},
        {"WRAND(\",,\")", 0, 0},
        {"WRAND(\"-1,1\")", 0, 0},
        {"WRAND(\"2000000000,2000000000\")", 0, 0},
    };
    // A fixed seed makes each run draw the same numbers.
    SRand(1);
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.expression);
        // Both lie outside of all the ranges above, so the first draw replaces them.
        int lowest = 100, highest = -100;
        for (int i = 0; i < 200; ++i) {
            const int value = Int(one.expression);
            lowest = std::min(lowest, value);
            highest = std::max(highest, value);
        }
        // Both ends must really have been drawn in the 200 tries, so a range that is too narrow
        // fails as well as one that is too wide.
        EXPECT_EQ(lowest, one.lowest);
        EXPECT_EQ(highest, one.highest);
    }
}

}  // namespace
