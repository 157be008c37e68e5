/*
 * Starts a server on a definitions file made by the test and reads the shared memory blocks that
 * it publishes. One block holds the number of texts, and one block per key holds a text. A second
 * handle on the same blocks plays another server: it can publish before the start, let go
 * afterwards, or just look. What matters is who publishes, who keeps the blocks alive, and what a
 * damaged file or block leads to.
 */
#include "shell/shared_log.h"
#include "tests/server/server_fixture.h"

namespace {

constexpr const char* kDefinitions = "rez/NationMsz/MSG_DEFINE_ServerApp_Log.msz";

template <class Number>
void Append(std::string& bytes, Number number) {
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// The file is the number of texts and the size of all records, 4 bytes each, then the records: an
// 8 byte key, a 4 byte length in UTF-16 units, and the units. A single "text" takes 8 + 4 + 8
// bytes after the 8 of the header.
std::string MakeDefinitions(const std::vector<std::pair<std::int64_t, std::u16string>>& texts) {
    std::string records;
    for (const auto& [key, text] : texts) {
        Append(records, key);
        Append(records, static_cast<std::uint32_t>(text.size()));
        for (const char16_t unit : text) Append(records, unit);
    }
    std::string file;
    Append(file, static_cast<std::uint32_t>(texts.size()));
    Append(file, static_cast<std::uint32_t>(records.size()));
    return file + records;
}

class SharedLog : public ServerFixture {
protected:
    ~SharedLog() override { otherServer.ReleaseAll(); }

    // Reads up to the terminating zero, and gives "none" if there is no such block.
    std::string ReadShared(std::string_view name) {
        const std::span<std::byte> block = otherServer.Find(name);
        return block.empty() ? "none" : std::string(reinterpret_cast<const char*>(block.data()));
    }
    // The lowest byte is enough for the few texts used here.
    std::uint32_t ReadCount() {
        const std::span<std::byte> block = otherServer.Find("App_LogDataSize");
        return block.empty() ? 0 : std::to_integer<std::uint32_t>(block[0]);
    }

    // Uses the fixture's prefix, so that both sides mean the same blocks.
    host::SharedBlocks otherServer{sharedPrefix};
};

TEST_F(SharedLog, TheFirstServerPublishesItsTexts) {
    // Key 1 comes twice and the later text wins, so four records make three texts. A backslash
    // followed by n becomes a line break, any other backslash stays, a zero ends the text, and 600
    // characters are cut to 511.
    WriteFile(kDefinitions, MakeDefinitions({{1, u"no"},
                                             {0, u"a\\nb \\ caf\u00e9 \U0001F600"},
                                             {2, std::u16string(600, u'x')},
                                             {1, std::u16string(u"yes\0no", 6)}}));
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(ReadCount(), 3u);
    EXPECT_EQ(ReadShared("App_LogData-0"), "a\r\nb \\ caf\u00e9 \U0001F600");
    EXPECT_EQ(ReadShared("App_LogData-1"), "yes");
    EXPECT_EQ(ReadShared("App_LogData-2"), std::string(511, 'x'));
}

TEST_F(SharedLog, TheFileSaysHowManyTextsCount) {
    std::string file = MakeDefinitions({{0, u"text"}, {1, u"left over"}});
    // The lowest byte of the count goes from 2 to 1; the second record is still there but isn't
    // read.
    file[0] = 1;
    WriteFile(kDefinitions, file);
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(ReadCount(), 1u);
}

TEST_F(SharedLog, LaterServersKeepThemAliveAndNeedNoFile) {
    otherServer.Create("App_LogDataSize", 512)[0] = std::byte{1};
    otherServer.Create("App_LogData-0", 512)[0] = std::byte{'t'};
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    // The block outlives its creator only if the started server has opened it as well.
    otherServer.ReleaseAll();
    EXPECT_EQ(ReadShared("App_LogData-0"), "t");
    EXPECT_EQ(CountLogged("Logger Object::Init Failed : ErrCode[1]"), 0);
}

TEST_F(SharedLog, APublisherThatDiedIsReplacedAtOnce) {
    // The count is still zero, which marks the publisher as unfinished.
    otherServer.Create("App_LogDataSize", 512);  // all that it had done
    WriteFile(kDefinitions, MakeDefinitions({{0, u"text"}}));
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(ReadCount(), 1u);
    EXPECT_EQ(ReadShared("App_LogData-0"), "text");
}

TEST_F(SharedLog, TextsThatAreGoneArePublishedAgain) {
    // The count promises two texts, but neither has a block.
    otherServer.Create("App_LogDataSize", 512)[0] = std::byte{2};
    WriteFile(kDefinitions, MakeDefinitions({{0, u"text"}, {1, u"other"}}));
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(ReadShared("App_LogData-1"), "other");
}

TEST_F(SharedLog, TextsThatCantBeSharedAreNotHeld) {
    otherServer.Create("App_LogData-1", 8);  // too small for a text
    WriteFile(kDefinitions, MakeDefinitions({{0, u"text"}, {1, u"other"}}));
    EXPECT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(CountLogged("Logger Object::Init Failed : ErrCode[2]"), 1);
    // The first text did fit; it is let go again along with the failure.
    EXPECT_EQ(ReadShared("App_LogData-0"), "none");
}

TEST_F(SharedLog, WithoutTextsTheServerStartsAllTheSame) {
    WriteFile(kDefinitions, "");
    EXPECT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(CountLogged("Logger Object::Init Failed : ErrCode[1]"), 1);
    EXPECT_EQ(ReadCount(), 0u);
}

TEST_F(SharedLog, LengthsInTheFileCanLie) {
    std::string file = MakeDefinitions({{0, u"good"}, {1, u"cut off"}});
    // The last character of the second text is missing, and the size of the records is set to its
    // maximum. The whole first text must survive, and the cut one is dropped.
    file.resize(file.size() - 2);
    file.replace(4, 4, "\xFF\xFF\xFF\xFF");
    WriteFile(kDefinitions, file);
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    EXPECT_EQ(ReadCount(), 1u);
    EXPECT_EQ(ReadShared("App_LogData-0"), "good");
}

}  // namespace
