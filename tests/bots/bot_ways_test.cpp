// The file of ways, which the servers of a machine share.
#include "bots/bot_path_finder.h"
#include "host/server_app.h"
#include "host/shared_blocks.h"
#include "shell/globals.h"
#include "shell/utils.h"
#include "tests/support/match_fixture.h"
#include "tests/support/packed_tables.h"

#include <unistd.h>
#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace {

using Words = std::vector<std::uint32_t>;
// The start stands in the low 16 bits and the end in the high 16: 7 * 65536 + 3 = 458755. The way
// back would be 3 << 16 | 7, so it is a different key.
constexpr std::uint32_t kKey = 7 << 16 | 3;  // from 3 to 7
// Stands where the next key would be and closes the list of entries, which take three words each.
constexpr std::uint32_t kEnd = 0xFFFFFFFF;
// The states of a shared block, kept in its second word behind the size in bytes.
constexpr std::uint32_t kFilling = 1, kComplete = 2;
constexpr const char* kBlock = "ZR_MemMap_Arena.dat";

/// One way over a single point with this value.
Words MakeWay(std::uint32_t value) { return {kKey, 16, 0, kEnd, 1, 0, 0, 0, value}; }

// Gives each test a prefix for shared blocks and a folder of its own, both named after the
// process, so that test processes running side by side don't read each other's ways.
class BotWays : public MatchFixture {
protected:
    BotWays() {
        engine.SetSharedPrefix(m_Name);
        std::filesystem::create_directories(m_Folder);
        engine.SetDataFolders({m_Folder, PackedTables(), "sample/worlds", "sample"});
        // The callback holds this fixture, so the destructor has to take it back before m_Log is
        // gone.
        engine.onPrint = [this](PrintLevel, std::string_view text) { m_Log += std::string(text) + "\n"; };
    }
    ~BotWays() override {
        // The finder goes first, while the prefix under which it shares its block is still set.
        AIBotPathFinder::DeleteInstance();
        engine.onPrint = {};
        engine.SetSharedPrefix("");  // releases what it shares
        std::filesystem::remove_all(m_Folder);
        std::filesystem::remove_all("/dev/shm/" + m_Name + "-" + std::to_string(getuid()));
    }
    void SetUp() override {
        ASSERT_EQ(engine.Start(kGameTypeBotTeamMatch), StartResult::Ok);
        ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(kGameTypeBotTeamMatch, kGameTypeBotTeamMatch)), 0u);
    }

    void WriteFile(const Words& words) const {
        std::ofstream(m_Folder / "Arena.apf", std::ios::binary)
            .write(reinterpret_cast<const char*>(words.data()), static_cast<std::streamsize>(words.size() * 4));
    }
    /// The value of the way from 3 to 7, its number of points when that is less than 1, or -1 for no way.
    int LoadWay() {
        // Each load starts with an empty log, so m_Log tells only of the last one.
        m_Log.clear();
        AIBotPathFinder::GetInstance().Load();
        const auto way = AIBotPathFinder::GetInstance().Lookup(3, 7);
        if (!way || way->count < 1) return way ? way->count : -1;
        std::uint32_t value = 0;
        // Copies the first four bytes unconverted, so the number comes back as MakeWay wrote it,
        // whatever type the finder gives to its values.
        std::memcpy(&value, way->values.data(), sizeof value);
        return static_cast<int>(value);
    }

    const std::string m_Name = "ways-test-" + std::to_string(getpid());
    // Built from m_Name, so it has to be declared after it.
    const std::filesystem::path m_Folder = std::filesystem::temp_directory_path() / m_Name;
    std::string m_Log;
};

TEST_F(BotWays, AreReadOnceForAllServers) {
    WriteFile(MakeWay(11));
    EXPECT_EQ(LoadWay(), 11);
    EXPECT_FALSE(AIBotPathFinder::GetInstance().Lookup(7, 3)) << "the way back is another one";
    // Plays the second server: it has the same prefix, and by finding the block it keeps a hold on
    // it.
    host::SharedBlocks other(m_Name);
    ASSERT_FALSE(other.Find(kBlock).empty());
    AIBotPathFinder::DeleteInstance();
    // From here on the file says 22, so an 11 can only come from the shared block.
    WriteFile(MakeWay(22));
    EXPECT_EQ(LoadWay(), 11) << "the other server still has them";
    AIBotPathFinder::DeleteInstance();
    // Now neither side holds the block, and the next load has to read the file again.
    other.ReleaseAll();
    EXPECT_EQ(LoadWay(), 22);
    EXPECT_EQ(m_Log, "");
}

TEST_F(BotWays, ComeFromTheFileWhileAnotherServerReadsIt) {
    WriteFile(MakeWay(11));
    // A block that is still being filled is passed over for the file's 11; a complete one is
    // taken, with its 33.
    for (const auto& [state, expected] : {std::pair{kFilling, 11}, {kComplete, 33}}) {
        host::SharedBlocks other(m_Name);
        Words block = MakeWay(33);
        // The size is that of the nine words of the way, 36 bytes, worked out before the two words
        // of the header go in front; the whole block then has 44.
        block.insert(block.begin(), {static_cast<std::uint32_t>(block.size() * 4), state});
        std::memcpy(other.Create(kBlock, block.size() * 4).data(), block.data(), block.size() * 4);
        EXPECT_EQ(LoadWay(), expected);
        AIBotPathFinder::DeleteInstance();
    }
}

TEST_F(BotWays, WithFaultsAreReportedByName) {
    struct Case {
        Words file;
        int way;
        bool isReported;
    };
    // Offsets count bytes from the start of the file: 12 is the fourth word, 16 the fifth.
    // 0x7FFFFFFF points of four bytes, or four bytes read at 0xFFFFFFFE, would overflow 32 bits.
    // In the last case the first entry's 16 hits the 20 of the second entry, which is then taken
    // for a number of points and exceeds the file.
    const Case cases[] = {
        {{}, -1, true},
        {{kKey}, -1, true},                              // cut
        {{kKey, 12, 0, 0}, 0, true},                     // no end: what was read counts
        {{kKey, 12, 0xFFFFFFFF, 0}, 0, true},            // leads beyond the file
        {{kKey, 20, 0, kEnd, 1, 0, 0, 0, 5}, 0, false},  // a way without points
        {{kKey, 16, 0, kEnd, 2, 0, 0, 0, 5}, -1, true},  // more points than there are
        {{kKey, 16, 0, kEnd, 0x7FFFFFFF, 0, 0}, -1, true},
        {{kKey, 0xFFFFFFFE, 0, kEnd}, -1, true},
        {{kKey, 16, 0, kKey, 20, 0, kEnd, 1, 0, 0, 0, 5}, -1, true},
    };
    for (const Case& each : cases) {
        WriteFile(each.file);
        EXPECT_EQ(LoadWay(), each.way) << testing::PrintToString(each.file);
        // Compared both ways: a fault must be reported, and a way that merely has no points must
        // not.
        EXPECT_EQ(m_Log.find("MappingName = ZR_MemMap_Arena.dat") != m_Log.npos, each.isReported) << m_Log;
        EXPECT_LE(std::ranges::count(m_Log, '\n'), 1) << m_Log;
        AIBotPathFinder::DeleteInstance();
    }
}

}  // namespace
