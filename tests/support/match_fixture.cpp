/*
 * Runs a server inside the test process and searches the log of what it sends. The constructor
 * links the module and turns the log on, StartMatch brings up a world, and Join puts clients into
 * it. Both lookups share Find and differ in the recipients they accept and the number they look
 * for.
 */
#include "tests/support/match_fixture.h"

#include "character/character_mgr.h"
#include "shell/globals.h"
#include "tests/support/packed_tables.h"

#include <unistd.h>
#include <filesystem>

namespace {

/// Shared memory that test processes side by side don't share with each other.
struct OwnSharedMemory {
    std::string prefix = "match-test-" + std::to_string(getpid());
    ~OwnSharedMemory() {
        std::error_code ignored;
        std::filesystem::remove_all("/dev/shm/" + prefix + "-" + std::to_string(getuid()), ignored);
    }
};

template <class IsMeant>
std::vector<MessageReader> Find(const std::vector<SentMessage>& messages, std::uint32_t number, IsMeant isMeant) {
    std::vector<MessageReader> found;
    for (const SentMessage& message : messages) {
        MessageReader reader = message.Reader();
        // Reading the number moves the reader on, so a match is handed out standing at its first
        // field.
        if (isMeant(message) && reader.ReadBits(16) == number) found.push_back(reader);
    }
    return found;
}

}  // namespace

MatchFixture::MatchFixture() : engine(LinkModule(&SetMasterDatabase, &ObjectDLLSetup)) {
    // Static, so all fixtures of a process share one prefix, and the folder is removed only when
    // the process exits.
    static const OwnSharedMemory memory;
    engine.SetSharedPrefix(memory.prefix);
    engine.SetDataFolders({PackedTables(), "sample"});
    engine.sent.isOn = true;
}

void MatchFixture::StartMatch(std::uint8_t gameType, host::Level level) {
    // A failed ASSERT leaves only this method; the calling test goes on.
    ASSERT_EQ(engine.Start(gameType), StartResult::Ok);
    engine.SetLevel("test", std::move(level));
    ASSERT_TRUE(engine.LoadWorld("test"));
    ASSERT_TRUE(engine.StartWorld());
}

HCLIENT MatchFixture::Join(std::string_view name) {
    const int number = m_nJoined++;
    std::string line = name.empty() ? "Player" + std::to_string(number + 1) : std::string(name);
    // A known user id is passed on as it is. Any other name becomes an option line: the first
    // unnamed client gives "-UserName=Player1 -Team=0", the second Player2 in team 1. Known users
    // advance the count too.
    if (g_pCharacterMgr->FindUserSlotByUserId(line) == -1)
        line = "-UserName=" + line + " -Team=" + std::to_string(number % 2);
    const HCLIENT client = engine.AddClient(line);
    EXPECT_NE(engine.EnterWorld(client), nullptr);
    return client;
}

void MatchFixture::RunFrames(int count) {
    for (int i = 0; i < count; ++i) engine.RunFrame();
}

LTVector PlaceOf(HOBJECT object) {
    LTVector place;
    g_pServer->GetPosition(object, place);
    return place;
}

std::vector<MessageReader> FindHeard(const HeadlessEngine& engine, HCLIENT client, std::uint32_t number) {
    return Find(engine.sent.messages, number, [=](const SentMessage& message) {
        return message.to == SentMessage::To::AllClients || message.to == SentMessage::To::NearbyClients ||
               (message.to == SentMessage::To::Client && message.client == client);
    });
}

std::vector<MessageReader> MatchFixture::HeardByServerApp(AppNotice notice, std::uint8_t first) const {
    // The 16 bits compared hold the notice in the low byte and its first field in the high one:
    // first = 2 adds 0x200.
    return Find(engine.sent.messages, static_cast<std::uint32_t>(notice) | first << 8,
                [](const SentMessage& message) { return message.to == SentMessage::To::ServerApp; });
}
