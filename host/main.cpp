// matchhost: hosts a match with the module that lies beside this program.
#include "host/demo_match.h"
#include "host/headless_engine.h"

#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr float kFrame = 1.0f / 60;
constexpr int kMostPlayers = 16;

struct Settings {
    std::string map = "arena";
    fs::path data;
    int players = 2;
    float seconds = 3;
    bool isFast = false;
    bool isVerbose = false;
    bool wantsHelp = false;
};

/// Whatever the person who has called the program can mend.
struct UsageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

template <class Number>
void ReadNumber(std::string_view text, Number least, Number most, Number& out) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
    if (error != std::errc() || end != text.data() + text.size() || !(out >= least && out <= most)) {
        throw UsageError("\"" + std::string(text) + "\" is no number from " + std::to_string(static_cast<int>(least)) +
                         " to " + std::to_string(static_cast<int>(most)));
    }
}

struct Option {
    std::string_view name;
    std::string_view value;  ///< what it stands for, empty for an option without one
    std::string_view help;
    void (*apply)(Settings&, std::string_view value);
};

constexpr Option kOptions[] = {
    {"--map", "NAME", "a level in the data folder's worlds/ (arena)",
     [](Settings& s, std::string_view v) { s.map = v; }},
    {"--data", "FOLDER", "levels, models and tables (sample)", [](Settings& s, std::string_view v) { s.data = v; }},
    {"--clients", "N", "made-up players, 1 to 16 (2)",
     [](Settings& s, std::string_view v) { ReadNumber(v, 1, kMostPlayers, s.players); }},
    {"--seconds", "N", "how long the match lasts (3)",
     [](Settings& s, std::string_view v) { ReadNumber(v, 1.0f, 86400.0f, s.seconds); }},
    {"--fast", "", "as fast as it can instead of in real time", [](Settings& s, std::string_view) { s.isFast = true; }},
    {"--verbose", "", "also show what the module prints", [](Settings& s, std::string_view) { s.isVerbose = true; }},
    {"--help", "", "show this", [](Settings& s, std::string_view) { s.wantsHelp = true; }},
};

Settings ReadSettings(std::span<char*> arguments) {
    Settings settings;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const auto option = std::ranges::find(kOptions, name, &Option::name);
        if (option == std::end(kOptions)) throw UsageError("there is no option \"" + std::string(name) + "\"");
        const bool takesValue = !option->value.empty();
        if (takesValue && i + 1 == arguments.size()) throw UsageError(std::string(name) + " needs a value");
        option->apply(settings, takesValue ? arguments[++i] : "");
    }
    return settings;
}

void PrintHelp() {
    std::puts("Hosts a match with made-up players.\n");
    for (const Option& option : kOptions) {
        const std::string left = std::string(option.name) + " " + std::string(option.value);
        std::printf("  %-16s %.*s\n", left.c_str(), static_cast<int>(option.help.size()), option.help.data());
    }
}

fs::path ProgramFolder() { return fs::read_symlink("/proc/self/exe").parent_path(); }

/// The sample folder beside the program or in a folder above it.
fs::path FindSample() {
    fs::path folder = ProgramFolder();
    while (!fs::is_directory(folder / "sample") && folder != folder.parent_path()) folder = folder.parent_path();
    return folder / "sample";
}

std::atomic<bool> g_bInterrupted = false;

void EndOnSignals() {
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { g_bInterrupted = true; });
}

class Host {
public:
    explicit Host(const Settings& settings)
        : m_Settings(settings), m_Engine(LoadModule(ProgramFolder() / "match_module.so")) {
        m_Engine.onPrint = [this](PrintLevel level, std::string_view text) { Print(level, text); };
        const fs::path data = settings.data.empty() ? FindSample() : settings.data;
        if (!fs::is_directory(data)) throw UsageError("there is no folder " + data.string());
        // The map table names levels without their folder. The build has put the packed tables beside the program.
        m_Engine.SetDataFolders({data, data / "worlds", ProgramFolder() / "packed"});
        m_Engine.SetTableFolder(data / "tables");
    }

    /// Answers whether all went well.
    bool HostMatch() {
        if (m_Engine.Start(0) != StartResult::Ok) return Refuse("The module didn't start.");
        if (!m_Engine.LoadWorld("worlds/" + m_Settings.map)) return Refuse("The level could not be loaded.");
        if (!m_Engine.StartWorld()) return Refuse("The level could not be started.");
        Tell("The level \"" + m_Settings.map + "\" has started.");

        DemoMatch match(m_Engine, m_Settings.players, m_Settings.seconds,
                        [this](std::string_view what) { Tell(what); });
        RunFrames(match);
        match.End();
        m_Engine.RunFrame(kFrame);
        m_Engine.EndWorld();
        Tell(g_bInterrupted ? "The match was ended early." : "The match has ended.");
        return match.WentWell();
    }

private:
    void RunFrames(DemoMatch& match) {
        const auto start = std::chrono::steady_clock::now();
        const int frames = static_cast<int>(m_Settings.seconds / kFrame);
        for (int frame = 0; frame < frames && !g_bInterrupted; ++frame) {
            m_fTime = static_cast<float>(frame) * kFrame;
            if (!m_Settings.isFast) std::this_thread::sleep_until(start + std::chrono::duration<double>(m_fTime));
            m_Engine.RunFrame(kFrame);
            match.Update(m_fTime);
        }
    }

    void Tell(std::string_view what) const {
        std::printf("%6.2f s  %.*s\n", m_fTime, static_cast<int>(what.size()), what.data());
        std::fflush(stdout);
    }

    static bool Refuse(const char* why) {
        std::fprintf(stderr, "%s\n", why);
        return false;
    }

    void Print(PrintLevel level, std::string_view text) const {
        if (level != PrintLevel::Error && !m_Settings.isVerbose) return;
        std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
    }

    Settings m_Settings;
    HeadlessEngine m_Engine;
    float m_fTime = 0;
};

}  // namespace

int main(int argc, char** argv) {
    try {
        const Settings settings = ReadSettings({argv + 1, argv + argc});
        if (settings.wantsHelp) {
            PrintHelp();
            return 0;
        }
        EndOnSignals();
        return Host(settings).HostMatch() ? 0 : 1;
    } catch (const UsageError& error) {
        std::fprintf(stderr, "%s. See matchhost --help\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
