/*
 * Runs the program matchhost as a child process and judges it by its exit status and by what it
 * prints. MatchHost starts the child and collects its output. A test may wait for a piece of text,
 * send a signal, then call Wait and search the whole text. Tests that change game data work on a
 * SampleCopy in the temporary folder, and OwnSample gives each of its tests a new one. The sample
 * is found relative to the working directory, but matchhost relative to the test program.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

/// The program matchhost, with everything it prints.
class MatchHost {
public:
    // Takes the arguments by value, because the program's own path is put before them and execv
    // wants pointers to writable characters.
    explicit MatchHost(std::vector<std::string> arguments) {
        int output[2];
        EXPECT_EQ(pipe(output), 0);
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "matchhost";
        arguments.insert(arguments.begin(), program);
        // These point into the strings of arguments, which must not change from here on. The null
        // pointer at the end tells execv where the list stops.
        std::vector<char*> pointers;
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        pointers.push_back(nullptr);
        m_nProcess = fork();
        if (m_nProcess == 0) {
            // Both streams go into one pipe, so a test finds errors and ordinary lines in the same
            // text.
            dup2(output[1], STDOUT_FILENO);
            dup2(output[1], STDERR_FILENO);
            close(output[0]);
            execv(program.c_str(), pointers.data());
            // Reached only if execv fails. _exit leaves out the exit handlers and the buffered
            // output that the child has inherited from the test program.
            _exit(127);
        }
        // As long as this process holds the writing end too, reading would never come to an end.
        // It is closed before another host can be forked, so no later child inherits it either.
        close(output[1]);
        m_pOutput = fdopen(output[0], "r");
    }
    // Closes the pipe but doesn't wait for the child: that is left to Wait. A copy of a MatchHost
    // would close the same FILE a second time, so hosts are built in place.
    ~MatchHost() { fclose(m_pOutput); }

    // Blocks until the text has been printed or the output ends, and reads nothing if the text is
    // already there. The search covers all that was read so far, so a text longer than one piece
    // from fgets is found too.
    void ReadUntil(std::string_view text) {
        char line[1024];
        while (m_Text.find(text) == m_Text.npos && fgets(line, sizeof line, m_pOutput)) m_Text += line;
    }
    void Signal(int signal) const { kill(m_nProcess, signal); }

    // Gives the exit status, or -1 if a signal killed the child. A test that expects more than 0
    // therefore fails on a crash as well.
    int Wait() {
        // Lines are appended as C strings, so m_Text never holds a zero byte and this search goes
        // on until the pipe closes. Reading comes before waitpid because a child that faces a full
        // pipe would never exit.
        ReadUntil(std::string_view("\0", 1));  // to the end
        int status = 0;
        waitpid(m_nProcess, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    const std::string& Text() const { return m_Text; }

private:
    pid_t m_nProcess = -1;
    FILE* m_pOutput = nullptr;
    std::string m_Text;
};

TEST(MatchHost, HostsAMatchToItsResultsAndTheSameOneAgain) {
    MatchHost host({"--fast"});
    EXPECT_EQ(host.Wait(), 0) << host.Text();
    // Each search starts where the last one found its line, so the lines have to come in this
    // order.
    std::size_t place = 0;
    for (const char* line : {"Map 1 has started", "Anna enters", "Ben enters", "The match may start", "Round 1 begins",
                             " with the ", "has won the round", "The match is over", "headshots"}) {
        place = host.Text().find(line, place);
        ASSERT_NE(place, std::string::npos) << line << " is missing in:\n" << host.Text();
    }
    // The second run must print the same text to the byte, so nothing that changes from run to
    // run, such as the time of day, may get into this output.
    MatchHost again({"--fast"});
    EXPECT_EQ(again.Wait(), 0);
    EXPECT_EQ(again.Text(), host.Text());
}

TEST(MatchHost, InventsNoResultsOfATestRoom) {
    // The process number keeps test programs that run side by side apart, and the blank shows that
    // such a path works.
    const fs::path match = fs::temp_directory_path() / ("test room." + std::to_string(getpid()));
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // the host starts.
    std::ofstream(match) << "map 2\ngame team-death-match\nminutes 1\ntest-room 1\nplayer Anna 0";
    MatchHost host({"--match", match, "--fast"});
    EXPECT_EQ(host.Wait(), 0);
    fs::remove(match);
    EXPECT_NE(host.Text().find("The match is over. It has no results."), std::string::npos) << host.Text();
}

TEST(MatchHost, NamesWhoIsUnarmedUnlessTheMatchFileSaysSo) {
    const fs::path match = fs::temp_directory_path() / ("unarmed." + std::to_string(getpid()));
    // Neither player is given a weapon, but "weapons -1" says so outright for Ben. Only Anna may
    // be reported.
    std::ofstream(match) << "map 1\ngame bomb\nplayer Anna 0\nplayer Ben 1\n    weapons -1";  // the bomb is Anna's
    MatchHost host({"--match", match, "--fast", "--seconds", "10"});
    EXPECT_EQ(host.Wait(), 0);
    fs::remove(match);
    EXPECT_NE(host.Text().find("Anna is unarmed"), std::string::npos) << host.Text();
    EXPECT_EQ(host.Text().find("Ben is unarmed"), std::string::npos) << host.Text();
}

TEST(MatchHost, AnInterruptEndsTheMatchProperly) {
    MatchHost host({});
    // The signal waits until Anna is in the match, so that there is somebody to leave and to be
    // listed.
    host.ReadUntil("Anna enters");
    host.Signal(SIGINT);
    EXPECT_EQ(host.Wait(), 0);
    EXPECT_NE(host.Text().find("Anna leaves"), std::string::npos) << host.Text();
    // Anna is named earlier in the text as well, so the table is searched for only behind this
    // place.
    const std::size_t end = host.Text().find("ended early");
    ASSERT_NE(end, std::string::npos) << host.Text();
    EXPECT_NE(host.Text().find("  Anna ", end), std::string::npos) << "the table as it stands:\n" << host.Text();
}

TEST(MatchHost, SaysWhatIsWrong) {
    // A data folder with a single level, whose second line names an unknown class. That is where
    // the 2 in "broken.txt:2" comes from.
    const std::filesystem::path data = std::filesystem::temp_directory_path() / ("broken." + std::to_string(getpid()));
    std::filesystem::create_directories(data / "worlds");
    FILE* const level = fopen((data / "worlds/broken.txt").c_str(), "w");
    fputs("surface 1\nNoSuchThing\n", level);
    fclose(level);

    const std::string match = data / "broken.match";
    // The unknown word stands in the second line, hence "broken.match:2" below.
    std::ofstream(match) << "map 1\nmop 2\n";

    // Arguments, and a part of the message they must lead to. 17 is the first number above the
    // range that is allowed.
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{"--clients", "17"}, "\"17\" is no number from 1 to 16"},
        {{"--clients", "3"}, "--clients is for --level"},
        {{"--level", "arena", "--match", "bomb"}, "--level goes without --match"},
        {{"--seconds"}, "--seconds needs a value"},
        {{"--jump"}, "there is no option \"--jump\". See ./run --help"},
        {{"--data", "/nowhere"}, "there is no folder /nowhere"},
        {{"--data", data, "--level", "broken"}, "broken.txt:2: there is no class \"NoSuchThing\""},
        {{"--match", match}, "broken.match:2: there is no setting \"mop\""},
        {{"--match", "checkers"}, "there is no match checkers in "},
    };
    for (const auto& [arguments, error] : cases) {
        MatchHost host(arguments);
        // More than 0 rules out success as well as the -1 that Wait gives for a death by signal.
        EXPECT_GT(host.Wait(), 0);
        EXPECT_NE(host.Text().find(error), std::string::npos) << host.Text();
    }
    std::filesystem::remove_all(data);
}

/// A copy of the sample with one level, for a test that changes it.
class SampleCopy {
public:
    // Needs the folder "sample" in the working directory. Of its levels only arena.txt is kept, so
    // a test that plays another one has to copy or write it first.
    SampleCopy() {
        fs::copy("sample", folder, fs::copy_options::recursive);
        fs::remove_all(folder / "worlds");
        fs::create_directory(folder / "worlds");
        fs::copy("sample/worlds/arena.txt", folder / "worlds");
    }
    ~SampleCopy() {
        fs::remove_all(folder);
        // The host keeps its packed tables beside the program, under the path of the data folder:
        // /tmp/x has them in packed_for/tmp/x. Without relative_path, joining an absolute path
        // would discard everything to the left of it.
        fs::remove_all(fs::read_symlink("/proc/self/exe").parent_path() / "packed_for" / folder.relative_path());
    }

    // Appends to the file, or creates it if its folder exists. The line break at the end lets the
    // next Add begin on a line of its own. To replace a file, tests open it themselves.
    void Add(const std::string& file, std::string_view text) const {
        std::ofstream(folder / file, std::ios::app) << text << '\n';
    }

    // Named by the process alone, so only one copy may exist at a time in a test program. The
    // blank in the name also tries paths that contain one.
    const fs::path folder = fs::temp_directory_path() / ("sample copy." + std::to_string(getpid()));
};

TEST(MatchHost, MadeUpPlayersWithEmptyGunsTakeTheirKnives) {
    const SampleCopy copy;
    // A gun with one round per magazine and a damage of 1, too little to decide a round by.
    copy.Add(
        "butes/bf005-weapons.txt",
        "(Weapon (WeaponIndex 21) (WeaponName Flare) (TargetSlot 1) (AmmoPerMagazine 1) (AmmoDamage 1) (Range 50))");
    // Item 121 leads to the gun above: its ItemIndexInBute, 21, is that record's WeaponIndex. The
    // match file hands out the item by its number, 121.
    copy.Add("butes/bf011-items.txt",
             "(Item (ItemIndex 121) (PeriodCount 1) (ItemID FLARE) (ItemButeType 3) (ItemIndexInBute 21))");
    copy.Add("matches/flares.txt",
             "map 1\ngame bomb\nrounds 1\nplayer Anna 0\n weapons 121 110\nplayer Ben 1\n weapons 121 110");
    // A match is named without its folder and ending: "flares" stands for matches/flares.txt in
    // the data folder.
    MatchHost host({"--data", copy.folder, "--match", "flares", "--fast"});
    EXPECT_EQ(host.Wait(), 0);
    EXPECT_NE(host.Text().find("with the Field knife"), std::string::npos) << host.Text();
}

TEST(MatchHost, ASecondInterruptEndsAScriptThatNeverReturns) {
    const SampleCopy copy;
    // The printed line shows that the script is running. After it the script never gives control
    // back, so the host can't end the match in the ordinary way.
    copy.Add("scripts/Script/Exp.nut", "print(\"It has begun\\n\"); while (true) {}");
    MatchHost host({"--data", copy.folder, "--verbose"});
    host.ReadUntil("It has begun");
    host.Signal(SIGINT);
    // A different signal from the first: two of the same kind may merge into one while the first
    // is still pending.
    host.Signal(SIGTERM);
    // Wait gives -1 for a process that a signal killed, so the host has to exit by itself, with a
    // status above 128.
    EXPECT_GT(host.Wait(), 128) << host.Text();
}

TEST(MatchHost, PacksItsTablesWhoeverElseDoesSoAndWhateverStoppedIt) {
    const SampleCopy copy;
    const std::vector<std::string> arguments{"--data", copy.folder, "--fast", "--seconds", "1"};
    // The same place that ~SampleCopy clears away.
    const fs::path packed =
        fs::read_symlink("/proc/self/exe").parent_path() / "packed_for" / copy.folder.relative_path();
    {
        MatchHost killed(arguments);
        // Looks every 10 ms, for 10 s at most (1000 times 10,000 microseconds), until one packed
        // table is there. The kill is then meant to hit the host while it packs.
        for (int i = 0; i < 1000 && !fs::exists(packed / "rez/butes/bf005.ltc"); ++i) usleep(10'000);
        // SIGKILL can't be caught, so the host has no chance to tidy up. How it ended doesn't
        // matter, so the result of Wait is ignored.
        killed.Signal(SIGKILL);
        killed.Wait();
    }
    fs::remove(packed / "rez/butes/bf009.ltc");  // as if it hadn't come so far
    fs::remove(packed / "Setting.ini");
    // All three are started before the first is waited for, so they find the same half-packed
    // folder and mend it at the same time.
    MatchHost hosts[] = {MatchHost(arguments), MatchHost(arguments), MatchHost(arguments)};
    for (MatchHost& host : hosts) {
        EXPECT_EQ(host.Wait(), 0) << host.Text();
        EXPECT_NE(host.Text().find("Anna enters"), std::string::npos) << host.Text();
    }
    const fs::path weapons = copy.folder / "butes/bf005-weapons.txt";
    // With the old time put back, the change can't be noticed by the time of the file alone.
    const fs::file_time_type before = fs::last_write_time(weapons);
    copy.Add("butes/bf005-weapons.txt", "(Weapon (WeaponIndex 11) (AmmoColour 3))");
    fs::last_write_time(weapons, before);  // like a backup that is copied back
    MatchHost host(arguments);
    host.Wait();
    // The new record has a field that doesn't exist. The complaint about it proves that the
    // changed table was read again and not taken from what was packed before.
    EXPECT_NE(host.Text().find("AmmoColour"), std::string::npos) << host.Text();
}

/// Each test changes a sound copy of the sample and reads what the server says of it.
class OwnSample : public testing::Test {
protected:
    /// What is printed when it hosts the first second of a match.
    std::string Play(const std::string& match, int result = 0) const {
        // One second with --fast is enough, because the tests look for what is said about the data
        // rather than for how the match goes.
        MatchHost host({"--data", copy.folder, "--match", match, "--fast", "--seconds", "1"});
        EXPECT_EQ(host.Wait(), result) << host.Text();
        return host.Text();
    }
    // The lines may be parts of lines and may come in any order. Each missing one is reported, not
    // just the first.
    static void ExpectLines(const std::string& text, const std::vector<const char*>& lines) {
        for (const char* const line : lines)
            EXPECT_NE(text.find(line), std::string::npos) << line << " is missing in:\n" << text;
    }

    // GoogleTest builds a new fixture for each test, so the changes of one test never reach
    // another. It is const because Add changes files and no member.
    const SampleCopy copy;
};

TEST_F(OwnSample, IsPlayedWithItsOwnTables) {
    // An item that doesn't exist is reported, but the match is still hosted: Play expects the exit
    // status 0.
    copy.Add("matches/mine.txt", "map 1\nplayer Anna 0\n    items 999");
    fs::remove_all(copy.folder / "ways");  // which only maps with bots need
    ExpectLines(Play("mine"), {"Anna enters", "there is no item 999, which Anna should have"});
}

/// A file from another editor, things that share a name, a bomb game without a bomb, and small letters, by which names
/// of objects differ and keys of records don't.
TEST_F(OwnSample, MayBeUnusual) {
    // Replaces the file with one that begins with the UTF-8 byte order mark and ends its lines
    // with CR LF.
    std::ofstream(copy.folder / "GameOption.ini") << "\xEF\xBB\xBF# Mine\r\n[Common]\r\nversion = 1\r\n";
    // Makes four objects with two names, which nothing added here targets. In AreNamedInAMap a
    // trigger targets a doubled name, and there it is reported.
    for (int i = 0; i < 2; ++i)
        copy.Add("worlds/arena.txt", "Breakable\n    Name 1\n    Filename Crate\nBreakable\n    Name Crate");
    // Two different objects. If case didn't count in names, this would be a doubled name that the
    // trigger below targets.
    copy.Add("worlds/arena.txt", "WorldModel\n    Name Gate\nWorldModel\n    Name gate");
    copy.Add("worlds/arena.txt", "Trigger\n    TargetObj0 Gate\n    TargetObj1 gate");
    copy.Add("butes/bf005-weapons.txt", "(weapon (WeaponIndex 900) (AmmoDamage 5))");
    copy.Add("butes/bf011-items.txt", "(item (ItemIndex 900) (ItemButeType 3) (ItemIndexInBute 900))");
    // The copy has no pitch.txt, so this creates it: a floor with its top at height 0 and a goal
    // zone. Without that zone the match "ball" would get a complaint, as
    // AreNamedWhereALevelLacksWhatAModeNeeds shows.
    copy.Add("worlds/pitch.txt", "box -900 -50 -900  900 0 900\nCSoccerGoalZone");
    copy.Add("matches/ball.txt", "map 37\ngame bomb\nrounds 1\nplayer Anna 0");
    for (const char* const match : {"bomb", "ball"}) {
        const std::string text = Play(match);
        // Complaints about a line of a file contain ".txt:", so a text without these three pieces
        // has none of that kind.
        for (const char* const mistake : {".txt:", ".ini", "plant a bomb"})
            EXPECT_EQ(text.find(mistake), std::string::npos) << text;
    }
}

TEST_F(OwnSample, ShowsItsMatchesInOrder) {
    copy.Add("matches/ball.txt", "# With a ball");
    // In byte order "ball-again.txt" comes before "ball.txt", because '-' is 0x2D and '.' is 0x2E.
    // The list must therefore be ordered by the names without their endings.
    copy.Add("matches/ball-again.txt", "# The same again");
    // A folder among the match files, which must not spoil the list.
    fs::create_directory(copy.folder / "matches/old");
    MatchHost help({"--data", copy.folder, "-h"});
    EXPECT_EQ(help.Wait(), 0);
    // The blank after the name keeps "ball" from being found in "ball-again".
    const std::size_t first = help.Text().find("  ball "), second = help.Text().find("  ball-again ");
    // If "ball" is missing, first is npos, the greatest value there is, and the comparison fails
    // as it should.
    EXPECT_TRUE(first < second && second != std::string::npos) << help.Text();
}

// The same fixture under a second name, which groups the tests of faulty data in the test report.
struct SampleMistakes : OwnSample {};

TEST_F(SampleMistakes, AreNamedInRecords) {
    // One record with several mistakes, each to be named: reading must not stop at the first one.
    copy.Add("butes/bf005-weapons.txt", "(Weapon (WeaponIndex 1) (AmmoDamage -5) (AmmoColour 3) Range (AmmoDamage 5))");
    copy.Add("butes/bf005-weapons.txt", "(Weapon (WeaponIndex 9999) (TargetSlot 9) (GunAttributes))");
    // Unchanged copies as editors leave them behind. If they were read as tables, their names
    // could turn up in the output.
    for (const char* const backup : {"butes/bf005-weapons.txt.bak", "butes/bf005-weapons.txt~"})
        fs::copy_file("sample/butes/bf005-weapons.txt", copy.folder / backup);
    const std::string text = Play("bomb");
    ExpectLines(text, {"\"AmmoDamage\" can't be negative", "\"AmmoDamage\" is set twice",
                       "\"Range\" stands in no brackets: fields look like (Name value)",
                       "another \"Weapon\" has the same \"WeaponIndex\"", "\"Weapon\" has no field \"AmmoColour\"",
                       "\"TargetSlot\" is a number from 0 to 7", "a gun never hits without \"Range\"",
                       "a gun never shoots without \"AmmoPerMagazine\""});
    // Messages have to name the text files that people edit, not the packed tables made from them.
    EXPECT_EQ(text.find(".ltc"), std::string::npos) << text;
    EXPECT_EQ(text.find("bf005-weapons.txt.bak"), std::string::npos) << text;
    EXPECT_EQ(text.find("bf005-weapons.txt~"), std::string::npos) << text;
}

TEST_F(SampleMistakes, AreNamedInAMap) {
    copy.Add("butes/bf009-maps.txt",
             "(Map (MapIndex 200) (MapName A map) (MapFileName Mine.dat) (MapNaviFileName Mime.nav))");
    copy.Add("worlds/mine.txt",
             "Door\n    Name Gate\nDoor\n    Name Gate\nTrigger\n    Name Bell\n    TargetObj0 Gate\n"
             "GameStartPoint\n    Name GameStartPoint0\n    Pos 0 -10 0");
    copy.Add("matches/mine.txt", "map 200\ngame monsters\nvariant 5\nplayer Anna 0");
    // Unlike most mistakes in records, these keep the match from being hosted, hence the exit
    // status 1.
    ExpectLines(Play("mine", 1),
                {"\"MapName\" holds one text: with blanks it needs double quotes", "\"Mime.nav\" is made of no level",
                 "worlds/mine.txt:3: another object above is also called \"Gate\"",
                 "map 200 can't be played without (RevitalizeMap 1)", "who starts at GameStartPoint0 dies at once",
                 "no monster comes to map 200 without (MapRuleType 12)",
                 "025_ai_control.txt: no row lets monsters come to map 200"});
}

TEST_F(SampleMistakes, AreNamedInLevels) {
    const char* const bell = "Trigger\n    Name Bell\n    TargetObj0 Rope";
    // The messages for arena.txt are expected without a line number, since that depends on how
    // long the sample's level is.
    copy.Add("worlds/arena.txt", bell);
    copy.Add("worlds/arena.txt", "C4AreaObject\n    Name Other");
    fs::copy_file("sample/worlds/station.txt", copy.folder / "worlds/station.txt");
    copy.Add("worlds/station_hard.txt", bell);
    ExpectLines(Play("bomb"), {": C4AreaObject Other: it takes the place of another bomb site 0",
                               ": C4AreaObject Other: nobody can plant a bomb there without Dims",
                               ": Bell: there is no object \"Rope\""});
    ExpectLines(Play("broken-station-hard"), {"worlds/station_hard.txt:1: Bell: there is no object \"Rope\""});
}

TEST_F(SampleMistakes, AreNamedWhereALevelLacksWhatAModeNeeds) {
    // arena.txt is already in the copy, and copy_file would fail on it without overwrite_existing.
    for (const char* const level : {"arena.txt", "pitch.txt", "front.txt"})  // a harbour has nothing of that
        fs::copy_file("sample/worlds/harbour.txt", copy.folder / "worlds" / level,
                      fs::copy_options::overwrite_existing);
    copy.Add("matches/ball.txt", "map 37\ngame bomb\nrounds 1\nplayer Anna 0");
    copy.Add("matches/blind.txt", "map 1\ngame bots-kills\nplayer Anna 0");
    const std::pair<const char*, const char*> missing[] = {
        {"bots-bomb", "an AIBotPathPoint whose name begins with \"Flag\""},
        {"captains", "nobody can plant a bomb without a C4AreaObject"},
        {"ball", "nobody can score without a CSoccerGoalZone"},
        {"front", "nobody can win without a WaveTowerFactory"},
        {"blind", "monsters and bots can't walk there without \"MapNaviFileName\""},
    };
    for (const auto& [match, line] : missing) ExpectLines(Play(match), {line});
}

TEST_F(SampleMistakes, AreNamedInMatchFiles) {
    const std::pair<const char*, std::vector<const char*>> matches[] = {
        {"map 1\ngame monsters\nvariant 5\nkills 9\ncomputer 1\nplayer Ben 0\n    character 101\n    weapons 10",
         {"item 101 has no (ItemType 2), but Ben has it as a character",
          "item 10 has no (ItemButeType 3), but Ben has it as a weapon", "\"game monsters\" has no computer players",
          "\"game monsters\" needs a variant in the match file: 5 easy, 6 normal, 7 hard. \"kills\", "}},
        {"map 4\ngame free-for-all\nrounds 2\nplayer Anna 0",
         {"\"game free-for-all\" ends by \"kills\" or \"minutes\""}},
        {"map 6\ngame limited-weapons\nwins 2\nplayer Anna 0", {"\"game limited-weapons\" ends by \"rounds\""}},
    };
    // Each round replaces mine.txt, so the matches don't mix.
    for (const auto& [match, lines] : matches) {
        std::ofstream(copy.folder / "matches/mine.txt") << match;
        ExpectLines(Play("mine"), lines);
    }
}

TEST_F(SampleMistakes, AreNamedInScriptsAndWays) {
    copy.Add("scripts/Script/Exp.nut", "x = = 1");
    // The file is still there, but under a name that nobody asks for, so AI.nut counts as missing.
    fs::rename(copy.folder / "scripts/Script/AI.nut", copy.folder / "scripts/Script/IA.nut");
    // The second line has the letter O in place of a zero.
    std::ofstream(copy.folder / "ways/arena.txt") << "1 2  0 0 0\n1 3  0 O 0";
    std::ofstream(copy.folder / "ways/arena.txt~") << "a backup, which isn't packed";
    fs::remove(copy.folder / "butes/DStartPoint_Arena.txt");
    const std::string text = Play("free-for-all");
    ExpectLines(text, {"scripts/Script/Exp.nut line = (", "scripts of the sample are missing: Script/AI.nut",
                       "ways/arena.txt:2: expected: POINT POINT  X Y Z", "butes/DStartPoint_Arena.txt"});
    EXPECT_EQ(text.find("arena.txt~"), std::string::npos) << text;
}

TEST_F(SampleMistakes, AreNamedInHostTables) {
    copy.Add("tables/021_ai_models.txt", "250 1 Models\\Unicorn.ltb");
    copy.Add("tables/022_ai_object_types.txt", "99 Unicorn");
    // Earns two messages: the id 1 is taken, and there is no weapon 7777.
    copy.Add("tables/026_ai_weapons.txt", "1 Horn \"\" 7777");
    // A misspelt column in the head of a table is only reported, and the match still starts.
    std::ofstream(copy.folder / "tables/023_ai_strength.txt") << "id:i helth:f\n1 2";
    ExpectLines(Play("bomb"), {"021_ai_models.txt: row 250: there is no model \"Models\\Unicorn.ltb\"",
                               "there is no class \"Unicorn\"", "026_ai_weapons.txt: row 1: there is no weapon 7777",
                               "026_ai_weapons.txt: row 1: another row has the same id",
                               "023_ai_strength.txt: nobody reads a column \"helth\""});
    // Indented, so it continues row 99, which was added last. A column that the table lacks is
    // fatal here: the exit status is 1 and no match starts.
    copy.Add("tables/022_ai_object_types.txt", "    heath 5");
    const std::string text = Play("bomb", 1);
    ExpectLines(text, {"the table has no column \"heath\""});
    EXPECT_EQ(text.find("has started"), std::string::npos) << text;
}

TEST_F(SampleMistakes, AreNamedWhereTooFewMonstersCome) {
    // By the messages below, this is map 11, control_set 0 and round 4, with a kill_quota of 8.
    copy.Add("tables/027_ai_levels.txt", "11 0 4  8 3 180");
    const std::pair<const char*, const char*> coming[] = {
        {"", "no row lets monsters come to map 11 with control_set 0 in round 4"},
        {"198 11 0 4 0  1 1 7 1 1",
         "only 7 monsters come to map 11 with control_set 0 in round 4, but its kill_quota is 8"},
        {"199 11 0 0 2  1 1 1 1 1", nullptr},  // called by an event, in any round
    };
    // The rows add up, as Add appends them: the last round has both row 198, with 7 monsters, and
    // row 199, which ends the complaint. The exit status is 1 each time, even when the table is in
    // order.
    for (const auto& [row, line] : coming) {
        copy.Add("tables/025_ai_control.txt", row);
        const std::string text = Play("monsters", 1);
        ExpectLines(text, {line ? line : "Map 11 could not be loaded"});
        // The table must be named exactly when a complaint about it is expected.
        EXPECT_EQ(text.find("025_ai_control.txt") == std::string::npos, !line) << text;
    }
}

}  // namespace
