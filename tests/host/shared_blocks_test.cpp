/*
 * Checks named memory blocks shared between several holders, each a SharedBlocks object with the
 * same prefix. A block lives as long as somebody holds it, and a killed process counts as having
 * let go. Two holders in one process cover the plain cases; the last two tests fork a child and
 * kill it.
 */
#include "host/shared_blocks.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <filesystem>

using namespace host;

namespace {

class SharedBlocksTest : public testing::Test {
protected:
    ~SharedBlocksTest() override {
        m_Ours.ReleaseAll();
        m_Theirs.ReleaseAll();
        std::filesystem::remove_all("/dev/shm/" + m_Prefix + "-" + std::to_string(getuid()));
    }

    // Must come before the two holders, which are initialised from it. The process id keeps test
    // runs at the same time apart.
    std::string m_Prefix = "blocks-test-" + std::to_string(getpid());
    SharedBlocks m_Ours{m_Prefix}, m_Theirs{m_Prefix};
};

TEST_F(SharedBlocksTest, LiveUntilTheLastHolderReleasesThem) {
    EXPECT_TRUE(m_Ours.Find("Global\\Table 1").empty());
    const std::span<std::byte> ours = m_Ours.Create("Global\\Table 1", 5000);
    ASSERT_GE(ours.size(), 5000u);
    EXPECT_TRUE(std::ranges::all_of(ours, [](std::byte value) { return value == std::byte{0}; }));
    ours[4999] = std::byte{7};

    // An existing block doesn't grow: asking for 9000 bytes fails, while asking for 4000 yields
    // the whole block made for 5000.
    EXPECT_TRUE(m_Theirs.Create("Global\\Table 1", 9000).empty());  // it has no room for that
    const std::span<std::byte> theirs = m_Theirs.Create("Global\\Table 1", 4000);
    ASSERT_GE(theirs.size(), 5000u);
    EXPECT_EQ(theirs[4999], std::byte{7});

    m_Ours.Release("Global\\Table 1");
    // A second release must not use up the hold that m_Theirs still has.
    m_Ours.Release("Global\\Table 1");
    EXPECT_EQ(theirs[4999], std::byte{7});
    // Find makes m_Ours a holder again, so both have to release before the block goes.
    EXPECT_FALSE(m_Ours.Find("Global\\Table 1").empty());
    m_Ours.ReleaseAll();
    m_Theirs.ReleaseAll();
    EXPECT_TRUE(m_Ours.Find("Global\\Table 1").empty());
    EXPECT_EQ(m_Ours.Create("Global\\Table 1", 5000)[4999], std::byte{0});
}

TEST_F(SharedBlocksTest, SayOnceWhyThereIsNoRoom) {
    std::vector<std::string> told;
    m_Ours.onFailure = [&](std::string_view why) { told.emplace_back(why); };
    // One byte more than the whole file system holds, so it fails however much is free.
    const std::size_t tooMuch = std::filesystem::space("/dev/shm").capacity + 1;
    for (const char* const name : {"Table 1", "Table 2"}) EXPECT_TRUE(m_Ours.Create(name, tooMuch).empty());
    // Two attempts failed, but the reason is told once.
    EXPECT_EQ(told, std::vector{"Nothing can be shared in /dev/shm/" + m_Prefix + "-" + std::to_string(getuid()) +
                                ": No space left on device"});
    EXPECT_FALSE(m_Ours.Create("Table 1", 100).empty());
}

TEST_F(SharedBlocksTest, VanishWithAKilledServer) {
    int ready[2];
    // The child writes one byte when its block is ready; the parent's read waits for it, so Find
    // can't come too early.
    ASSERT_EQ(pipe(ready), 0);
    const pid_t server = fork();
    ASSERT_GE(server, 0);
    if (server == 0) {
        SharedBlocks blocks(m_Prefix);
        const std::span<std::byte> block = blocks.Create("table", 100);
        if (!block.empty()) block[0] = std::byte{9};
        const char made = !block.empty();
        if (write(ready[1], &made, 1) == 1) pause();
        // Leaves without running destructors or exit handlers, which in the child are copies of
        // the parent's.
        _exit(1);
    }
    char made = 0;
    ASSERT_EQ(read(ready[0], &made, 1), 1);
    EXPECT_TRUE(made);
    ASSERT_FALSE(m_Ours.Find("table").empty());
    EXPECT_EQ(m_Ours.Find("table")[0], std::byte{9});

    kill(server, SIGKILL);
    // kill returns before the child is gone; waiting makes sure that its hold has ended before the
    // next checks.
    waitpid(server, nullptr, 0);
    close(ready[0]);
    close(ready[1]);
    EXPECT_EQ(m_Theirs.Find("table")[0], std::byte{9});  // we still hold it
    m_Ours.ReleaseAll();
    m_Theirs.ReleaseAll();
    EXPECT_TRUE(m_Theirs.Find("table").empty());
}

TEST_F(SharedBlocksTest, AKilledServerAloneLeavesNothing) {
    const pid_t server = fork();
    ASSERT_GE(server, 0);
    if (server == 0) {
        SharedBlocks blocks(m_Prefix);
        if (blocks.Create("table", 100).empty()) _exit(1);
        raise(SIGKILL);
    }
    int status = 0;
    waitpid(server, &status, 0);
    // Tells the intended kill from _exit(1), which means that the child got no block.
    EXPECT_TRUE(WIFSIGNALED(status));
    EXPECT_TRUE(m_Ours.Find("table").empty());
    // Exactly 50 shows a new block; the one left by the child would have been made for 100.
    EXPECT_EQ(m_Ours.Create("table", 50).size(), 50u);
}

}  // namespace
