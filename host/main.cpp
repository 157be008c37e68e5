// matchhost: hosts a match with the module that lies beside this program.
#include "host/client_tables.h"
#include "host/data_check.h"
#include "host/data_files.h"
#include "host/demo_match.h"
#include "host/fixed_time.h"
#include "host/headless_engine.h"
#include "host/host_tables.h"
#include "host/match_file.h"
#include "host/packed_data.h"
#include "host/text_file.h"

#include <atomic>
#include <cerrno>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <thread>

#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Reads the command line into settings, then hosts either a match described in a file or a bare
// level, with made-up players in it, in steps of a sixtieth of a second. The host finds the data
// folder, links the module to an engine, checks and hands over the tables, and then runs the
// engine and the players in turn until the time is up, the match is over or a signal comes.
// Messages of the module pass through a filter that replaces its internal names with files a
// person can edit. The exit code tells how it went: 0 for well, 1 for a failure, 2 for a call that
// the user can mend.
constexpr float kFrame = 1.0f / 60;
constexpr int kMostPlayers = 16;

// An empty match, level or data means that the option wasn't given. What stands in for it is
// chosen later, so that ReadSettings can still tell which options were used together.
struct Settings {
    fs::path match;
    std::string level;  ///< instead of a match
    fs::path data;
    int players = 0;  ///< 0: as many as usual
    float seconds = 1200;
    bool isFast = false;
    bool isVerbose = false;
    bool wantsHelp = false;
};

/// Whatever the person who has called the program can mend.
struct UsageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The whole text must be the number, so "12x" is refused although its beginning can be read. The
// range is tested as "not inside" rather than "outside" because from_chars also reads "nan" as a
// float, and a comparison with that is false either way.
template <class Number>
void ReadNumber(std::string_view text, Number least, Number most, Number& out) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
    if (error != std::errc() || end != text.data() + text.size() || !(out >= least && out <= most)) {
        throw UsageError("\"" + std::string(text) + "\" is no number from " + std::to_string(static_cast<int>(least)) +
                         " to " + std::to_string(static_cast<int>(most)));
    }
}

// One row serves both ReadSettings and PrintHelp, so a new option needs no more than a new row. An
// empty value is what makes ReadSettings leave the next argument alone.
struct Option {
    std::string_view name;
    std::string_view value;  ///< what it stands for, empty for an option without one
    std::string_view help;
    void (*apply)(Settings&, std::string_view value);
};

constexpr Option kOptions[] = {
    {"--match", "NAME", "what is played, and who plays: one of the matches below, or a file (bomb)",
     [](Settings& s, std::string_view v) { s.match = v; }},
    {"--data", "FOLDER", "levels, models and tables (sample)", [](Settings& s, std::string_view v) { s.data = v; }},
    {"--level", "NAME", "instead of a match, only a level in the data folder's worlds/",
     [](Settings& s, std::string_view v) { s.level = v; }},
    {"--clients", "N", "made-up players in such a level, 1 to 16 (2)",
     [](Settings& s, std::string_view v) { ReadNumber(v, 1, kMostPlayers, s.players); }},
    {"--seconds", "N", "how long it lasts at most (1200)",
     [](Settings& s, std::string_view v) { ReadNumber(v, 1.0f, 86400.0f, s.seconds); }},
    {"--fast", "", "as fast as it can instead of in real time", [](Settings& s, std::string_view) { s.isFast = true; }},
    {"--verbose", "", "also show what the module prints", [](Settings& s, std::string_view) { s.isVerbose = true; }},
    {"--help", "", "show this", [](Settings& s, std::string_view) { s.wantsHelp = true; }},
};

// Goes through the arguments once; an option given twice keeps its last value. Throws UsageError
// for whatever doesn't fit, also if --help is among the arguments.
Settings ReadSettings(std::span<char*> arguments) {
    Settings settings;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        std::string_view name = arguments[i];
        if (name == "-h") name = "--help";
        const auto option = std::ranges::find(kOptions, name, &Option::name);
        if (option == std::end(kOptions)) throw UsageError("there is no option \"" + std::string(name) + "\"");
        const bool takesValue = !option->value.empty();
        if (takesValue && i + 1 == arguments.size()) throw UsageError(std::string(name) + " needs a value");
        // The increment skips the value, so that the loop doesn't take it for an option: for
        // "--seconds 60" it goes on behind the 60. The check above guarantees that there is one.
        option->apply(settings, takesValue ? arguments[++i] : "");
    }
    if (!settings.level.empty() && !settings.match.empty()) throw UsageError("--level goes without --match");
    if (settings.level.empty() && settings.players != 0)
        throw UsageError("--clients is for --level: a match says itself who plays");
    // Only now, since the check above takes anything but 0 as a sign that --clients was given.
    if (settings.players == 0) settings.players = 2;
    return settings;
}

// Asks the kernel where the program lies, so that its module and packed files are found from any
// working directory.
fs::path ProgramFolder() { return fs::read_symlink("/proc/self/exe").parent_path(); }

/// The sample folder beside the program or in a folder above it.
fs::path FindSample() {
    fs::path folder = ProgramFolder();
    while (!fs::is_directory(folder / "sample") && folder != folder.parent_path()) folder = folder.parent_path();
    // At the root the search stops, as that is its own parent. The folder named here then may not
    // exist, so whoever uses it has to check.
    return folder / "sample";
}

// An unreadable file counts as a mistake of the caller, hence exit code 2.
std::string ReadMatch(const fs::path& path) {
    std::optional<std::string> text = host::ReadFile(path);
    if (!text) throw UsageError(path.string() + " can't be read: " + std::strerror(errno));
    return std::move(*text);
}

/// The match with that name in the data folder, unless it is a file itself.
fs::path FindMatch(const fs::path& data, const fs::path& name) {
    // For "bomb" the order is: bomb as a path from the working directory, then matches/bomb, then
    // matches/bomb.txt. The ending is appended to the text, so a name with a dot in it keeps all
    // its parts. An absolute name replaces the folder before it.
    const fs::path known = data / "matches" / name;
    for (const fs::path& file : {name, known, fs::path(known.string() + ".txt")})
        if (fs::is_regular_file(file)) return file;
    throw UsageError("there is no match " + name.string() + " in " + (data / "matches").string() +
                     ", and no such file");
}

/// The first sentence of the comment that a match file begins with.
std::string WhatIsPlayed(const fs::path& match) {
    // For "# Two teams fight.\n# One has a bomb.\n\n..." the blank line ends the comment, the
    // lines are joined to "# Two teams fight. One has a bomb.", and the first full stop with a
    // blank behind it leaves "Two teams fight".
    std::string text = ReadMatch(match);
    // Before the search for the blank line, which would miss "\r\n\r\n".
    std::erase(text, '\r');
    if (text.starts_with(host::kUnicodeMark)) text.erase(0, host::kUnicodeMark.size());
    // Without a match find answers npos, the greatest size there is, so min keeps the whole text.
    // The same goes for the sentence below.
    text.resize(std::min(text.find("\n\n"), text.size()));
    for (std::size_t end; (end = text.find("\n# ")) != text.npos;) text.replace(end, 3, " ");
    text.resize(std::min(text.find(". "), text.size()));
    // A sentence that ends the comment has no blank behind its full stop, so the cut above has
    // left that in place.
    if (text.ends_with('.')) text.pop_back();
    return text.starts_with("# ") ? text.substr(2) : "";
}

void PrintHelp(const fs::path& data) {
    std::puts("Hosts a match with made-up players.\n");
    for (const Option& option : kOptions) {
        const std::string left = std::string(option.name) + " " + std::string(option.value);
        std::printf("  %-16s %.*s\n", left.c_str(), static_cast<int>(option.help.size()), option.help.data());
    }
    if (!fs::is_directory(data / "matches")) return;
    std::vector<fs::path> matches;
    for (const fs::directory_entry& entry : fs::directory_iterator(data / "matches"))
        if (entry.is_regular_file() && entry.path().extension() == ".txt") matches.push_back(entry.path());
    // A directory is listed in no particular order.
    std::ranges::sort(matches, {}, [](const fs::path& match) { return match.stem(); });
    std::printf("\nMatches in %s:\n\n", (data / "matches").c_str());
    for (const fs::path& match : matches)
        std::printf("  %-20s %s\n", match.stem().c_str(), WhatIsPlayed(match).c_str());
}

/// Puts a name in place of each number behind `before`, if there is one.
template <class Name>
void ReplaceNumbers(std::string& text, std::string_view before, Name name) {
    // The words in front go together with the number: with "Host table " before it, "Host table 27
    // is" becomes the name and " is". A number that is missing, too great for an int or without a
    // name leaves the text as it was.
    for (std::size_t at = 0; (at = text.find(before, at)) != text.npos;) {
        const char* const digits = text.data() + at + before.size();
        int number = 0;
        const auto [end, error] = std::from_chars(digits, text.data() + text.size(), number);
        const std::string known = error == std::errc() ? name(number) : "";
        if (!known.empty()) text.replace(at, static_cast<std::size_t>(end - (text.data() + at)), known);
        // Goes on behind what was put in, so that a name which contains the searched words itself
        // isn't replaced again without end.
        at += known.empty() ? before.size() : known.size();
    }
}

// Set in the signal handler and read by RunFrames before each frame, so a first signal lets the
// frame in progress finish and the match end in order.
std::atomic<bool> g_bInterrupted = false;

/// The first one ends the match. Should the module not come back from a frame, the second one ends the program.
void EndOnSignals() {
    for (const int signal : {SIGINT, SIGTERM}) {
        std::signal(signal, [](int number) {
            // exchange answers what was there before: false for the first signal, true from the
            // second one on, whichever of the two kinds they are. SIGINT then gives 130. _Exit
            // leaves at once, without destructors, which might wait for the stuck module.
            if (g_bInterrupted.exchange(true)) std::_Exit(128 + number);  // as a shell reports it
        });
    }
}

/// The build has packed the sample. A data folder without tables of its own plays with those.
fs::path FindPackedFiles(const fs::path& data) {
    // equivalent throws if a path is missing, so the sample is checked first, and the data folder
    // must have been checked by the caller.
    const fs::path sample = FindSample();
    const bool isSample = fs::is_directory(sample) && fs::equivalent(data, sample);
    return isSample || !fs::is_directory(data / "butes") ? ProgramFolder() / "packed"
                                                         : host::PackData(data, ProgramFolder());
}

/// What the module writes to the standard output itself is only shown to those who ask for it.
std::FILE* KeepOutput(bool isShared) {
    // Without sharing, the real output is duplicated before stdout is turned to /dev/null. In the
    // other order the copy would lead there too. From then on the host's own lines have to go
    // through the stream returned here, not through stdout.
    if (isShared) return stdout;
    std::FILE* const own = fdopen(dup(STDOUT_FILENO), "w");
    if (!own || !std::freopen("/dev/null", "w", stdout)) throw std::runtime_error("The output can't be written");
    return own;
}

// Made once and run once: Run loads the tables into the engine and starts it, then plays.
class Host {
public:
    explicit Host(const Settings& settings)
        : m_Settings(settings),
          m_Data(settings.data.empty() ? FindSample() : settings.data),
          m_Module(LoadModule(ProgramFolder() / "match_module.so")),
          m_Engine(m_Module) {
        // Comes first, so that complaints about the data reach Print as well. The function keeps
        // this, so the host must stay where it was made.
        m_Engine.onPrint = [this](PrintLevel level, std::string_view text) { Print(level, text); };
        // Has to precede FindPackedFiles, which compares this folder with the sample.
        if (!fs::is_directory(m_Data)) throw UsageError("there is no folder " + m_Data.string());
        // The map table names levels without their folder.
        m_Engine.SetDataFolders({m_Data, m_Data / "worlds", FindPackedFiles(m_Data)});
    }

    /// Answers whether all went well.
    bool Run() {
        host::MatchDescription match;
        if (m_Settings.level.empty()) {
            const fs::path file = FindMatch(m_Data, m_Settings.match.empty() ? "bomb" : m_Settings.match);
            match = host::ParseMatch(ReadMatch(file), file.string());
            // A match file may leave the kind of game to the map. It is settled here, before the
            // checks and the order to the module use it.
            if (match.room.gameType == kGameTypeOfMap) match.room.gameType = host::ReadMapGameType(m_Data, match.map);
        }
        // Without a readable description m_Objects stays empty, and messages merely lack the place
        // in the file. It is filled before the module starts, so that messages from loading
        // already get theirs.
        if (const auto level = match.map != 0 ? host::FindLevel(m_Data, match)
                                              : host::DataFiles({m_Data / "worlds"}).ReadDescription(m_Settings.level))
            m_Objects = host::FindObjects(*level);
        std::map<int, HostTable> tables = host::ReadHostTables(m_Data / "tables");
        // Mistakes are only reported; the match is tried all the same. This must happen before the
        // loop below, which moves the tables into the engine.
        for (const std::string& mistake : host::FindMistakes(m_Data, FindSample(), tables, match, m_Module.classes))
            Print(PrintLevel::Error, mistake);
        for (auto& [number, table] : tables) m_Engine.SetTable(number, std::move(table));
        if (m_Engine.Start(0) != StartResult::Ok) return Refuse("The module didn't start.");
        return m_Settings.level.empty() ? HostMatch(match) : TryLevel();
    }

    // The error mark of a stream stays set, so one question at the end covers each line that Tell
    // has written and flushed.
    bool HasToldAll() const { return !std::ferror(m_pOutput); }

private:
    using People = std::vector<host::Person>;

    bool HostMatch(const host::MatchDescription& match) {
        const People people = host::OrderMatch(m_Engine, match);
        if (people.empty()) return Refuse("Map " + std::to_string(match.map) + " could not be loaded.");
        Tell("Map " + std::to_string(match.map) + " has started.");
        const bool wentWell = Play(people, match);
        // By now Play has ended its DemoMatch. The frame afterwards gives the module a turn with
        // the order before the engine goes.
        m_Engine.ReceiveFromServerApp(host::OrderKickAll());
        m_Engine.RunFrame(kFrame);
        return wentWell;
    }

    bool TryLevel() {
        if (!m_Engine.LoadWorld("worlds/" + m_Settings.level)) return Refuse("The level could not be loaded.");
        if (!m_Engine.StartWorld()) return Refuse("The level could not be started.");
        Tell("The level \"" + m_Settings.level + "\" has started.");
        People people;
        // Teams take turns: the third player is "Player3" in slot 2 and team 0. The introduction
        // and the Person carry the same team and have to agree.
        for (int i = 0; i < m_Settings.players; ++i) {
            const std::string name = "Player" + std::to_string(i + 1);
            people.push_back(
                {name, "-UserName=" + name + " -Team=" + std::to_string(i % 2), static_cast<std::uint8_t>(i), i % 2});
        }
        return Play(people);
    }

    // A level without a match comes with an empty description. End comes before the verdict is
    // asked for.
    bool Play(const People& people, const host::MatchDescription& description = {}) {
        const auto tell = [this](std::string_view what) { Tell(what); };
        host::DemoMatch match(host::MakePlayground(m_Engine, m_Data, description, tell), people);
        RunFrames(match);
        match.End();
        return match.WentWell();
    }

    void RunFrames(host::DemoMatch& match) {
        const auto start = std::chrono::steady_clock::now();
        // The usual 1200 seconds are about 72000 frames. Even the longest time allowed, a day,
        // makes some 5.2 million, which a float still counts exactly below.
        const int frames = static_cast<int>(m_Settings.seconds / kFrame);
        for (int frame = 0; frame < frames && !g_bInterrupted && !match.IsOver(); ++frame) {
            // Multiplied rather than summed up, so that rounding errors don't pile up over a long
            // match.
            m_fTime = static_cast<float>(frame) * kFrame;
            // Waits for a moment counted from the start, not for a span. After a slow frame the
            // next ones don't wait until the delay is made up. With --fast only this wait is
            // dropped; the frames are as long as ever.
            if (!m_Settings.isFast) std::this_thread::sleep_until(start + std::chrono::duration<double>(m_fTime));
            m_Engine.RunFrame(kFrame);
            match.Update(kFrame);
        }
    }

    // Flushed line by line, so that someone reading from a pipe sees it as it happens and a failed
    // write is noticed.
    void Tell(std::string_view what) const {
        std::fprintf(m_pOutput, "%6.2f s  %.*s\n", m_fTime, static_cast<int>(what.size()), what.data());
        std::fflush(m_pOutput);
    }

    // Always false, so that callers can return it as their own result.
    static bool Refuse(const std::string& why) {
        std::fprintf(stderr, "%s\n", why.c_str());
        return false;
    }

    void Print(PrintLevel level, std::string_view text) const {
        // No errors, whatever their level says: the second one is about players without weapons, the third one about
        // hits in a time without death.
        const bool isChatter = text.starts_with("PlayerIn CharacterIndex") || text.ends_with("NO_SUCH_WEAPON") ||
                               text.starts_with("TEAM_MACTH DAMAGE_CHECK");
        if ((level != PrintLevel::Error || isChatter) && !m_Settings.isVerbose) return;
        // From the inside out: NameObject goes first since it compares the beginning of the
        // message, which must still be as the module wrote it.
        std::fprintf(stderr, "%s\n",
                     NameScripts(NameNumbers(NameReadableTable(NameObject(std::string(text))))).c_str());
    }

    /// "Host table 27" becomes "sample/tables/027_ai_levels.txt", and "game type 11" what match files call it.
    std::string NameNumbers(std::string text) const {
        const auto nameTable = [this](int number) { return host::FindTableFile(m_Data / "tables", number).string(); };
        ReplaceNumbers(text, "Host table ", nameTable);
        ReplaceNumbers(text, "host table ", nameTable);
        // An unknown type yields an empty name, for which ReplaceNumbers keeps the number.
        ReplaceNumbers(text, "game type ", [](int type) {
            const std::string_view name = host::NameOfGame(type);
            return name.empty() ? std::string() : "\"game " + std::string(name) + '"';
        });
        return text;
    }

    /// Of a message about an object of the level: "Bell: there is no ..." becomes "sample/worlds/arena.txt:12: Bell:
    /// ...".
    std::string NameObject(const std::string& text) const {
        // Without ": " this is the whole text, which the next line then returns unchanged.
        const std::string_view start = std::string_view(text).substr(0, text.find(": "));
        if (start.empty() || start.size() == text.size()) return text;
        auto place = m_Objects.find(start);
        const std::size_t blank = start.find(' ');  // the class may come before it
        // The full start is tried first, as a name may have a blank in it. Only then is "Door
        // Bell" looked up as "Bell".
        if (place == m_Objects.end() && blank != start.npos) place = m_Objects.find(start.substr(blank + 1));
        return place == m_Objects.end() ? text : place->second + text;
    }

    /// "Script/AI.nut.enc" becomes "sample/scripts/Script/AI.nut".
    std::string NameScripts(std::string text) const {
        constexpr std::string_view kPacked = ".nut.enc", kReadable = ".nut";
        for (std::size_t end; (end = text.find(kPacked)) != text.npos;) {
            text.replace(end, kPacked.size(), kReadable);
            // The path begins behind the last blank or quotation mark. If there is none, npos + 1
            // wraps to 0, the beginning of the text. Inserting comes after replacing, because it
            // would shift what end points to.
            text.insert(text.find_last_of(" \"", end) + 1, (m_Data / "scripts/").string());
        }
        return text;
    }

    /// The module knows its tables by their packed files, but the others are the ones to mend: "rez\\butes\\bf005.ltc"
    /// becomes "sample/butes/bf005-weapons.txt".
    std::string NameReadableTable(std::string text) const {
        constexpr std::string_view kFolder = "rez\\butes\\", kEnding = ".ltc";
        const std::size_t start = text.find(kFolder), end = text.find('.', start);
        if (start == text.npos || end == text.npos) return text;
        const std::string stem = text.substr(start + kFolder.size(), end - start - kFolder.size());
        std::error_code missing;
        // With an error code, a data folder without butes gives an empty loop instead of an
        // exception; the name below is used then.
        for (const fs::directory_entry& entry : fs::directory_iterator(m_Data / "butes", missing)) {
            const std::string name = entry.path().stem().string();
            // Only what stands before the first hyphen counts: "bf005-weapons" fits "bf005", and
            // so would a plain "bf005".
            if (entry.path().extension() == ".txt" && name.substr(0, name.find('-')) == stem)
                return text.replace(start, end + kEnding.size() - start, entry.path().string());
        }
        return text.replace(start, end + kEnding.size() - start, (m_Data / "butes" / stem).string() + ".txt");
    }

    // Members are made in this order, and it matters: the folder is taken from the settings, the
    // engine needs the module, and the output depends on the settings again.
    const Settings m_Settings;
    const fs::path m_Data;
    const ModuleLink& m_Module;
    HeadlessEngine m_Engine;
    host::ObjectPlaces m_Objects;  ///< of the level that is played
    float m_fTime = 0;
    std::FILE* const m_pOutput = KeepOutput(m_Settings.isVerbose);
};

}  // namespace

int main(int argc, char** argv) {
    try {
        const Settings settings = ReadSettings({argv + 1, argv + argc});
        // Before anything is loaded, so help also works where the module doesn't.
        if (settings.wantsHelp) {
            PrintHelp(settings.data.empty() ? FindSample() : settings.data);
            return 0;
        }
        EndOnSignals();
        Host host(settings);
        const bool wentWell = host.Run();
        // A match that went well still counts as failed if its report is incomplete, as on a full
        // disk.
        if (!host.HasToldAll()) throw std::runtime_error("Not all of the output could be written");
        return wentWell ? 0 : 1;
    } catch (const UsageError& error) {
        std::fprintf(stderr, "%s. See ./run --help\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
