/*
 * Starts and stops the server under different settings and checks what it asks of the engine, how
 * it shares its tables and whom it lets in. The tests write Setting.ini before the start, because
 * the settings are read there, and then look at the log, the start result and the global server
 * objects. OnServerTerm ends a server so that another can start in the same process.
 */
#include "server/server_shell.h"
#include "shell/globals.h"
#include "tests/server/server_fixture.h"

namespace {

struct ServerStart : ServerFixture {
    /// The shell as the engine drives it.
    IServerShell& shell = GetServerShell();
};

TEST_F(ServerStart, AsksForItsFrameRateAndBandwidth) {
    std::vector<std::string> commands;
    // The callback is set before the start, since the commands are issued while the server starts.
    engine.onConsoleCommand = [&](std::string_view command) { commands.emplace_back(command); };
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(commands, (std::vector<std::string>{"+LockServerFPS 1", "+BandwidthTargetServer 4096000"}));
    EXPECT_EQ(CountLogged("CLTServerShell::OnServerInitialized()"), 1);
}

TEST_F(ServerStart, TablesAreSharedInOneWayAtMost) {
    WriteFile("Setting.ini", "[GameMgmt]\nSharedMemoryEx = 1\nSharedMemory = 1\n");
    engine.Start(0);
    // Both ways are switched on in the file. The shared block wins, and the table mapping stays
    // off.
    EXPECT_TRUE(TheServer().IsSharedBlockOn());
    EXPECT_FALSE(TheServer().IsTableMappingOn());
    EXPECT_EQ(CountLogged("<SharedMemory>Load Start"), 1);
    EXPECT_EQ(CountLogged("<SharedMemory>TableLoad End"), 1);
}

TEST_F(ServerStart, AServerThatIsNoneReadsNoSettings) {
    WriteFile("Setting.ini", "[GameMgmt]\nSharedMemoryEx = 1\nSharedMemory = 1\n");
    // The settings are the same as in the test before, so it is the arguments of the start that
    // keep both ways off.
    EXPECT_EQ(engine.Start(1, false, false), StartResult::Ok);
    EXPECT_FALSE(TheServer().IsSharedBlockOn());
    EXPECT_FALSE(TheServer().IsTableMappingOn());
}

TEST_F(ServerStart, WithoutItsTablesAServerTakesNobodyIn) {
    // This replaces the folders of the fixture and leaves out the packed tables, so loading has to
    // fail.
    engine.SetDataFolders({folder});
    WriteFile("Setting.ini", "[GameMgmt]\nSharedMemoryEx = 1\n");
    EXPECT_EQ(engine.Start(0), StartResult::TablesFailed);
    EXPECT_EQ(CountLogged("<SharedMemory><Load Fail>"), 1);
    const HCLIENT client = engine.AddClient();
    EXPECT_FALSE(engine.EnterWorld(client));
    // A server that failed to start must still get through a frame and the removal of a client.
    engine.RunFrame();
    engine.RemoveClient(client);
}

TEST_F(ServerStart, PublishersShareTheirTables) {
    shell.StartTablePublisher();
    EXPECT_TRUE(TheServer().IsTableMappingOn());
    shell.OnServerTerm();
}

TEST_F(ServerStart, NothingOfAMatchIsLeftInTheNext) {
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    // Both values differ from those of a fresh server, so anything carried over into the second
    // start would be seen.
    g_pSShell->m_bAbnormalState = true;
    GetServerShell().m_nMinimumPlayers = 5;
    shell.OnServerTerm();
    EXPECT_EQ(g_pSShell, nullptr);
    EXPECT_EQ(g_pCharacterMgr, nullptr);
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_FALSE(g_pSShell->m_bAbnormalState);
    EXPECT_EQ(GetServerShell().m_nMinimumPlayers, -1);
}

}  // namespace
