// What a match costs: the time that the module needs for a frame, with 2 to 16 players who move 30 times a second and
// fight, and the memory that another server process on the machine adds.
#include "host/demo_match.h"
#include "host/headless_engine.h"
#include "host/match_file.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

namespace {

constexpr float kFrame = 1.0f / 60;
constexpr int kWarmUpFrames = 10 * 60, kFrames = 100 * 60;

struct Match {
    /// The sample's team death match with its first `players`, on settings of its own when there are some.
    explicit Match(std::size_t players, const fs::path& settings = {})
        : engine(LoadModule(Folder() / "match_module.so")) {
        const fs::path sample = Folder() / "../../sample";
        engine.SetDataFolders({settings.empty() ? sample : settings, sample, sample / "worlds", Folder() / "packed"});
        engine.SetTableFolder(sample / "tables");
        std::ifstream file(sample / "matches/team-death-match.txt");
        host::MatchDescription match =
            host::ParseMatch(std::string(std::istreambuf_iterator<char>(file), {}), "team-death-match.txt");
        match.room.goal = 30000;
        while (match.room.users.size() > players) {
            // The last one of each team in turn: those of team 1 have the higher slots.
            auto& users = match.room.users;
            const auto last = users.size() % 2 == 0 ? std::prev(users.end()) : std::prev(users.lower_bound(8));
            users.erase(last);
        }
        engine.Start(0);
        play = std::make_unique<host::DemoMatch>(
            host::Playground{.engine = engine, .weapons = host::ReadClientWeapons(sample / "butes/bf005-weapons.txt")},
            host::OrderMatch(engine, match), [](std::string_view) {});
    }
    void RunFrame() {
        engine.RunFrame(kFrame);
        play->Update(kFrame);
    }

    static fs::path Folder() { return fs::read_symlink("/proc/self/exe").parent_path(); }

    HeadlessEngine engine;
    std::unique_ptr<host::DemoMatch> play;
};

void MeasureTime(std::size_t players) {
    Match match(players);
    double inside = 0;  // microseconds in the current frame
    Clock::time_point entered;
    match.engine.calls.onPassage = [&](bool enters) {
        if (enters)
            entered = Clock::now();
        else
            inside += std::chrono::duration<double, std::micro>(Clock::now() - entered).count();
    };
    std::vector<double> frames;
    for (int frame = 0; frame < kWarmUpFrames + kFrames; ++frame) {
        inside = 0;
        match.RunFrame();
        if (frame >= kWarmUpFrames) frames.push_back(inside);
    }
    std::ranges::sort(frames);
    double sum = 0;
    for (const double frame : frames) sum += frame;
    std::printf("%7zu %12.1f %12.1f %12.1f\n", players, sum / kFrames, frames[kFrames * 999 / 1000], frames.back());
}

/// KB that no other process shares.
int PrivateMemory() {
    std::ifstream file("/proc/self/smaps_rollup");
    int sum = 0;
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("Private_")) sum += std::atoi(line.c_str() + line.find(':') + 1);
    return sum;
}

/// A server in a process of its own tells what it needs, and stays until the pipe is closed.
int StartServer(const fs::path& settings, int (&stay)[2]) {
    int answer[2];
    if (pipe(answer) != 0) return -1;
    if (fork() == 0) {
        close(stay[1]);
        Match match(16, settings);
        for (int frame = 0; frame < kWarmUpFrames; ++frame) match.RunFrame();
        const int memory = PrivateMemory();
        if (write(answer[1], &memory, sizeof memory) != sizeof memory) _exit(1);
        char wait;
        while (read(stay[0], &wait, 1) > 0) continue;
        match.play.reset();
        _exit(0);
    }
    close(answer[1]);
    int memory = -1;
    if (read(answer[0], &memory, sizeof memory) != sizeof memory) memory = -1;
    close(answer[0]);
    return memory;
}

void MeasureMemory() {
    const fs::path settings = fs::temp_directory_path() / ("servers." + std::to_string(getpid()));
    fs::create_directories(settings);
    std::ifstream usual(Match::Folder() / "../../sample/Setting.ini");
    std::string text(std::istreambuf_iterator<char>(usual), {});
    constexpr std::string_view kOff = "SharedMemoryEx = 0";
    text.replace(text.find(kOff), kOff.size(), "SharedMemoryEx = 1");
    std::ofstream(settings / "Setting.ini") << text;

    int stay[2];
    if (pipe(stay) != 0) return;
    std::printf("\nserver process   private memory, MB\n");
    for (int server = 1; server <= 3; ++server)
        std::printf("%14d %20.1f\n", server, StartServer(settings, stay) / 1024.0);
    close(stay[0]);
    close(stay[1]);
    while (wait(nullptr) > 0) continue;
    fs::remove_all(settings);
}

}  // namespace

int main() {
    MeasureMemory();  // first: a fork would take the measured matches along
    std::printf("\nplayers     us/frame       99.9 %%      slowest\n");
    for (const std::size_t players : {2, 4, 8, 16}) MeasureTime(players);
}
