// Servers that share tables and log texts are killed at any moment. For a long run, and one with other moments:
//
//     KILLED_SERVERS=5000 DAMAGE_SEED=7 ./test '*KilledServers*'

#include "data/table_memory.h"
#include "shell/globals.h"
#include "tests/server/server_fixture.h"
#include "tests/support/settings.h"
#include "tests/support/trial.h"

#include <csignal>
#include <functional>
#include <random>

namespace {

class KilledServers : public ServerFixture, public testing::WithParamInterface<const char*> {
protected:
    // The parameter names the option to switch on. One character after the equals sign is
    // overwritten, so the option needs a one-digit value there. The " = " in the search text keeps
    // "SharedMemory" from matching the start of "SharedMemoryEx".
    void SetUp() override {
        std::string settings = ReadFile(PackedTables() / "Setting.ini");
        const std::string wanted = std::string(GetParam()) + " = ";
        settings.replace(settings.find(wanted) + wanted.size(), 1, "1");
        WriteFile("Setting.ini", settings);
    }

    /// What a server knows after its start, as a number.
    static std::string Digest() {
        std::string known;
        for (int kind = 0; kind <= kTablePrivateItems5; ++kind) {
            const std::span<const std::byte> table = GetTableMemory(kind);
            known.append(reinterpret_cast<const char*>(table.data()), table.size());
        }
        const std::span<const std::byte> text = g_pServer->FindSharedBlock("App_LogData-0");
        known.append(reinterpret_cast<const char*>(text.data()), text.size());
        // The size goes in front so that a server that found nothing shows as "0 ...", which a
        // hash alone wouldn't reveal.
        return std::to_string(known.size()) + " " + std::to_string(std::hash<std::string>()(known));
    }
    /// It writes what it knows into a file, and ends.
    pid_t StartServer(const std::string& file) {
        return StartTrial(60, [&] {
            ASSERT_EQ(engine.Start(0), StartResult::Ok);
            WriteFile(file, Digest());
            engine.Shell()->OnServerTerm();
            engine.SetSharedPrefix("");
        });
    }
};

TEST_P(KilledServers, LeaveTheOthersWholeTables) {
    ASSERT_EQ(EndTrial(StartServer("alone")), "");
    const std::string expected = ReadFile(folder / "alone");
    // Without this check, servers that all know nothing would agree with each other and pass.
    ASSERT_FALSE(expected.starts_with("0 "));

    // The default seed is fixed, so a plain run draws the same delays again.
    std::mt19937 random(static_cast<unsigned>(Setting("DAMAGE_SEED", 1)));
    for (int i = Setting("KILLED_SERVERS", 1); i > 0; --i) {
        const pid_t killed = StartServer("killed"), other = StartServer("other");
        // Microseconds: the kill comes up to 0.7 seconds after the two starts, at a different
        // point of them each round.
        usleep(random() % 700'000);
        kill(killed, SIGKILL);
        EndTrial(killed);
        // This one starts after the kill and meets whatever was left behind, while "other" was
        // starting beside the killed one. Both must still end up with the digest of the
        // undisturbed server.
        const pid_t next = StartServer("next");
        EXPECT_EQ(EndTrial(other), "");
        EXPECT_EQ(EndTrial(next), "");
        EXPECT_EQ(ReadFile(folder / "other"), expected);
        EXPECT_EQ(ReadFile(folder / "next"), expected);
    }
}
INSTANTIATE_TEST_SUITE_P(Ways, KilledServers, testing::Values("SharedMemoryEx", "SharedMemory"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
