// What a match costs: the time that the module needs for a frame, from 2 to 16 players and in all matches of
// the sample, and the memory that another server process on the machine adds. All checks of what clients claim are on.
#include "host/demo_match.h"
#include "host/fixed_time.h"
#include "host/headless_engine.h"
#include "host/match_file.h"
#include "tests/support/read_file.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <numeric>

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

namespace {

constexpr float kFrame = 1.0f / 60;
constexpr int kRuns = 5;

// The limits, in microseconds and MB.
constexpr double kMostOnAverage = 10, kMoreForEachDriven = 1;  // the server drives monsters and bots
constexpr double kMostOfFrame = 100;                           // in 99.9 of 100 frames
constexpr double kMostMemory = 20;                             // of each further server

fs::path ProgramFolder() { return fs::read_symlink("/proc/self/exe").parent_path(); }
fs::path Sample() { return ProgramFolder() / "../../sample"; }

host::MatchDescription ReadMatch(const std::string& name) {
    const fs::path file = Sample() / "matches" / (name + ".txt");
    return host::ParseMatch(ReadFile(file), file.string());
}

std::vector<std::string> AllMatches() {
    std::vector<std::string> names;
    for (const fs::directory_entry& file : fs::directory_iterator(Sample() / "matches"))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

class Match {
public:
    /// `settings` come before the sample's.
    explicit Match(const host::MatchDescription& match, const fs::path& settings = {})
        : m_Engine(LoadModule(ProgramFolder() / "match_module.so")) {
        m_Engine.SetDataFolders({settings.empty() ? Sample() : settings, Sample() / "strict", Sample(),
                                 Sample() / "worlds", ProgramFolder() / "packed"});
        m_Engine.SetTableFolder(Sample() / "tables");
        m_Engine.calls.onPassage = [this](bool enters) {
            if (enters)
                m_Entered = Clock::now();
            else
                m_Inside += Clock::now() - m_Entered;
        };
        m_Engine.Start(0);
        const auto people = host::OrderMatch(m_Engine, match);
        host::Playground ground = host::MakePlayground(m_Engine, Sample(), match, [](std::string_view) {});
        ground.line = host::SlowLine(20, 80);  // as people's are: what all of them answer doesn't come in one frame
        m_pPlay = std::make_unique<host::DemoMatch>(std::move(ground), people);
    }
    /// Microseconds that the module has taken, with what it asked of the engine and what clients have sent since the
    /// last frame.
    double RunFrame() {
        m_Inside = {};
        m_pPlay->Update(kFrame);
        m_Engine.RunFrame(kFrame);
        return std::chrono::duration<double, std::micro>(m_Inside).count();
    }
    bool IsOver() const { return m_pPlay->IsOver(); }
    /// How many monsters and bots the server drives.
    double CountDriven() const {
        return static_cast<double>(std::ranges::count_if(m_Engine.objects.All(), [&](HOBJECT handle) {
            const host::GameObject& object = *m_Engine.objects.Find(handle);
            return object.active && (object.flags[static_cast<int>(FlagWord::Kind)] & (kKindMonster | kKindBot));
        }));
    }

private:
    HeadlessEngine m_Engine;
    std::unique_ptr<host::DemoMatch> m_pPlay;
    Clock::time_point m_Entered;
    Clock::duration m_Inside{};
};

using Numbers = std::vector<double>;

/// What `work` answers from a process of its own, which is gone when `work` returns.
template <class Work>
Numbers AskProcess(Work work) {
    int answer[2];
    if (pipe(answer) != 0) return {};
    std::fflush(stdout);  // or the other process writes it, too
    if (fork() == 0) {
        close(answer[0]);
        if (!std::freopen("/dev/null", "w", stdout)) _exit(1);  // the module shows the options that it reads
        work([&](const Numbers& numbers) {
            std::FILE* const out = fdopen(answer[1], "wb");
            std::fwrite(numbers.data(), sizeof(double), numbers.size(), out);
            std::fclose(out);
        });
        _exit(0);
    }
    close(answer[1]);
    std::FILE* const in = fdopen(answer[0], "rb");
    Numbers numbers;
    for (double number; std::fread(&number, sizeof number, 1, in) == 1;) numbers.push_back(number);
    std::fclose(in);
    return numbers;
}

// ---- Time

struct MatchCost {
    Numbers frames;
    double driven = 0;  ///< monsters and bots, on average
};

double Sum(const Numbers& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0.0); }

MatchCost Play(const host::MatchDescription& match, std::size_t most) {
    Numbers answered = AskProcess([&](const auto& answer) {
        Match played(match);
        Numbers frames, driven;
        while (frames.size() < most && !played.IsOver()) {
            frames.push_back(played.RunFrame());
            if (frames.size() % 60 == 1) driven.push_back(played.CountDriven());
        }
        if (!frames.empty()) frames.push_back(Sum(driven) / static_cast<double>(driven.size()));
        answer(frames);
    });
    if (answered.empty()) return {};
    const double driven = answered.back();
    answered.pop_back();
    return {std::move(answered), driven};
}

/// The same match is played several times, and the least cost of each frame counts: the rest is what else the machine
/// does.
MatchCost Measure(const host::MatchDescription& match, std::size_t most) {
    MatchCost least = Play(match, most);
    for (int run = 1; run < kRuns; ++run) {
        const Numbers frames = Play(match, most).frames;
        if (frames.size() != least.frames.size()) std::puts("The match went another way than before.");
        std::ranges::transform(least.frames, frames, least.frames.begin(),
                               [](double a, double b) { return std::min(a, b); });
    }
    return least;
}

void PrintCost(const std::string& what, MatchCost cost) {
    Numbers& frames = cost.frames;
    if (frames.empty()) {
        std::printf("%-24s can't be played\n", what.c_str());
        return;
    }
    const auto slowest = std::ranges::max_element(frames) - frames.begin();
    std::ranges::sort(frames);
    const double average = Sum(frames) / static_cast<double>(frames.size());
    const double most = kMostOnAverage + kMoreForEachDriven * cost.driven;
    const double nearlyAll = frames[frames.size() * 999 / 1000];
    std::printf("%-24s %8.1f %8.1f %8.1f %8.1f %9.1f", what.c_str(), average, nearlyAll, frames.back(),
                static_cast<double>(slowest) * kFrame, cost.driven);
    if (average > most) std::printf("   BREAKS %.0f on average", most);
    if (nearlyAll > kMostOfFrame) std::printf("   BREAKS %.0f in 99.9 %%", kMostOfFrame);
    std::puts("");
}

void MeasureGrowth() {
    for (const std::size_t players : {2, 4, 8, 16}) {
        host::MatchDescription match = ReadMatch("team-death-match");
        match.room.goal = 30000;
        match.room.respawnTime = 1;  // hardly anybody is absent
        auto& users = match.room.users;
        while (users.size() > players)  // the last one of each team in turn: those of team 1 have the higher slots
            users.erase(users.size() % 2 == 0 ? std::prev(users.end()) : std::prev(users.lower_bound(8)));
        PrintCost(std::to_string(players) + " players", Measure(match, 110 * 60));
    }
}

void MeasureTime(const std::vector<std::string>& matches) {
    std::puts("\nmicroseconds              a frame   99.9 %  slowest  at second  monsters and bots");
    if (matches.empty()) MeasureGrowth();
    for (const std::string& match : matches.empty() ? AllMatches() : matches)
        PrintCost(match, Measure(ReadMatch(match), 1200 * 60));
}

// ---- Memory

/// MB that no other process shares.
double PrivateMemory() {
    std::ifstream file("/proc/self/smaps_rollup");
    double sum = 0;
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("Private_")) sum += std::atoi(line.c_str() + line.find(':') + 1);
    return sum / 1024;
}

/// Of three servers, each of which is started while the ones before run.
void MeasureMemory(const char* what, const fs::path& settings) {
    int stay[2];
    if (pipe(stay) != 0) return;
    std::printf("%-24s", what);
    bool isTooMuch = false;
    for (int server = 1; server <= 3; ++server) {
        const Numbers memory = AskProcess([&](const auto& answer) {
            close(stay[1]);
            Match match(ReadMatch("team-death-match"), settings);
            for (int frame = 0; frame < 60 * 60; ++frame) match.RunFrame();
            answer({PrivateMemory()});
            char wait;
            while (read(stay[0], &wait, 1) > 0) continue;
        });
        std::printf(" %8.1f", memory.empty() ? -1 : memory.front());
        isTooMuch |= memory.empty() || (server > 1 && memory.front() >= kMostMemory);
    }
    std::puts(isTooMuch ? "   BREAKS 20 for a further server" : "");
    close(stay[0]);
    close(stay[1]);
    while (wait(nullptr) > 0) continue;
}

void MeasureMemory() {
    const fs::path settings = fs::temp_directory_path() / ("servers." + std::to_string(getpid()));
    fs::create_directories(settings);
    std::string text = ReadFile(Sample() / "Setting.ini");
    constexpr std::string_view kOff = "SharedMemoryEx = 0";
    text.replace(text.find(kOff), kOff.size(), "SharedMemoryEx = 1");
    std::ofstream(settings / "Setting.ini") << text;

    std::puts("private MB                 server   second    third");
    MeasureMemory("tables of its own", {});
    MeasureMemory("shared tables", settings);
    fs::remove_all(settings);
}

}  // namespace

/// Arguments: names of matches. Without any, all are played, and memory is measured, too.
int main(int count, char** arguments) try {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const std::vector<std::string> matches(arguments + 1, arguments + count);
    if (matches.empty()) MeasureMemory();
    MeasureTime(matches);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
