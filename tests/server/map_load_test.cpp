/*
 * Sends the server the order to load a map and checks what comes of it: the answer to the server
 * application, the round manager and the values kept in the shell. The fixture writes a table of
 * three maps and registers levels before the start, because the start has to find them. Load()
 * then sends one order and returns the first answer, so a test can compare it as a short list of
 * numbers. The last test covers the table digests instead.
 */
#include "data/map_bute.h"
#include "protocol/presence.h"
#include "protocol/server_app.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "server/server_shell.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"

namespace {

constexpr auto kLoaded = static_cast<std::uint32_t>(AppNotice::MapLoaded);
constexpr auto kFailed = static_cast<std::uint32_t>(AppNotice::MapLoadFailed);

// Index 2 is the map that loads. Index 1 names a world for which SetUp registers no level. Indexes
// outside 0 to 2 have no row at all.
constexpr std::string_view kMaps =
    "(Map (MapIndex 0) (MapFileName \"worlds/closed.dat\"))"
    "(Map (MapIndex 1) (MapFileName \"worlds/none.dat\") (RevitalizeMap 1))"
    "(Map (MapIndex 2) (MapFileName \"worlds/tower.dat\") (RevitalizeMap 1) (MapRuleType 35)"
    "     (TeamToGiveExplosive 1))";

class MapLoad : public ServerFixture {
protected:
    using Answer = std::vector<std::uint32_t>;

    void SetUp() override {
        WriteFile("rez/butes/bf009.ltc", PackLikeSample(kMaps));
        engine.SetLevel("worlds/closed", {});
        engine.SetLevel("worlds/tower.dat", {});
        ASSERT_EQ(engine.Start(0), StartResult::Ok);
        ASSERT_EQ(GetMapButeCount(), 3);
    }

    /// What the server application hears: the number of the message, the map, and why it was refused.
    Answer Load(PROTO_SERVERAPPMSG_INIT order) {
        // Older messages go first, since the loop below takes the first one it finds for the
        // server application.
        ForgetMessages();
        MessageWriter message;
        order.Write(message);
        GetServerShell().OnMsg_ServerApp_Init(message);
        for (const SentMessage& sent : engine.sent.messages) {
            if (sent.to != SentMessage::To::ServerApp) continue;
            MessageReader reader = sent.Reader();
            // The fields are read in the order in which they were written: 8 bits, 16 bits, 8
            // bits. With 16 bits for the map, an index of -1 comes back as 65535.
            const std::uint32_t number = reader.ReadBits(8), map = reader.ReadBits(16);
            return {number, map, reader.ReadBits(8)};
        }
        // An empty answer means that the server application was told nothing.
        return {};
    }
};

TEST_F(MapLoad, StartsTheWorldOfTheMap) {
    // The order names no game type, yet the manager must end up with one. The bomb team of 1 is
    // the TeamToGiveExplosive of the map's row.
    EXPECT_EQ(Load({.m_nMapIndex = 2, .m_bLoadWorld = true, .m_nHostSlot = 4}), (Answer{kLoaded, 2, 0}));
    EXPECT_TRUE(g_pRoundMgr);
    EXPECT_EQ(GetServerShell().m_nManagerGameType, kGameTypeAI3);
    EXPECT_EQ(g_pSShell->m_nHostSlot, 4);
    EXPECT_EQ(GetRoomInfo()->nBombTeam, 1);
}

TEST_F(MapLoad, TellsWhyItFails) {
    // Reason 3 is for maps that have a row but don't load, reason 2 for an index without a row, be
    // it too high or negative.
    EXPECT_EQ(Load({.m_nMapIndex = 0, .m_bLoadWorld = true}), (Answer{kFailed, 0, 3}));
    EXPECT_EQ(Load({.m_nMapIndex = 1, .m_bLoadWorld = true}), (Answer{kFailed, 1, 3}));
    EXPECT_EQ(Load({.m_nMapIndex = 3, .m_bLoadWorld = true}), (Answer{kFailed, 3, 2}));
    EXPECT_EQ(Load({.m_nMapIndex = -1, .m_bLoadWorld = true}), (Answer{kFailed, 65535, 2}));
    EXPECT_EQ(g_pSShell->m_nMapIndex, -1);
}

TEST_F(MapLoad, WithoutALevelNothingIsPlayed) {
    SetUserInfos({});
    for (const std::uint8_t gameType : {kGameTypeWave, kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM}) {
        Load({.m_nMapIndex = 1, .m_nGameType = gameType, .m_bLoadWorld = true});
        const HCLIENT client = Join();
        ASSERT_TRUE(g_pServer->ClientObject(client)) << "clients still come in";
        // Joining may send messages of its own, so they are dropped before the silence is tested.
        ForgetMessages();
        Send(client, Pack(MSG_CS_LANDINGSTATE, GAMEPROTO_CS_LANDINGSTATE{.m_fValue = 50}));
        Send(client, Pack(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0}));
        RunFrames();
        EXPECT_TRUE(engine.sent.messages.empty());
        engine.RemoveClient(client);
    }
}

TEST_F(MapLoad, CanKeepTheValuesWithoutAWorld) {
    // Without m_bLoadWorld there is neither an answer nor a round manager, but the map and the
    // game type are kept for later. The host slot is -1 because the order gives none.
    EXPECT_EQ(Load({.m_nMapIndex = 2, .m_nGameType = kGameTypeKings}), Answer{});
    EXPECT_FALSE(g_pRoundMgr);
    EXPECT_EQ(g_pSShell->m_nMapIndex, 2);
    EXPECT_EQ(GetServerShell().m_nManagerGameType, kGameTypeKings);
    EXPECT_EQ(g_pSShell->m_nHostSlot, -1);
}

TEST_F(MapLoad, StartsAnotherWorldForAnotherRule) {
    Load({.m_nMapIndex = 2, .m_nGameType = kGameTypeTeamMatch, .m_bLoadWorld = true});
    ASSERT_TRUE(g_pRoundMgr);
    // The object of the manager tells whether the world was started anew. The same rule again
    // leaves it in place; another rule replaces it even without m_bLoadWorld, as a world is
    // already running here.
    const HOBJECT first = g_pRoundMgr->m_hObject;
    Load({.m_nMapIndex = 2, .m_nGameType = kGameTypeTeamMatch});
    EXPECT_EQ(g_pRoundMgr->m_hObject, first);
    Load({.m_nMapIndex = 2, .m_nGameType = kGameTypeKings});
    EXPECT_NE(g_pRoundMgr->m_hObject, first);
    EXPECT_EQ(g_pRoundMgr->m_nGameType, kGameTypeKings);
}

TEST_F(MapLoad, DigestsShowWhetherTablesAreTheSame) {
    // Room for 20 kinds of 128 bytes each. The arrays start uninitialised, so the zeros expected
    // below have to be written by ComputeTableDigests itself.
    std::array<std::byte, 2560> all, maps, others;
    GetServerShell().ComputeTableDigests(all, 7, 19);
    GetServerShell().ComputeTableDigests(maps, 7, 11);
    // 25 lies beyond the 20 entries, and the whole result must then be zero.
    GetServerShell().ComputeTableDigests(others, 7, 25);
    const auto isZero = [](std::byte value) { return value == std::byte{0}; };
    const auto entry = [](auto& digests, int kind) { return std::span(digests).subspan(kind * 128, 128); };
    EXPECT_TRUE(std::ranges::equal(entry(all, 11), entry(maps, 11)));
    EXPECT_FALSE(std::ranges::all_of(entry(maps, 11), isZero));
    // The last argument is the highest kind to compute: with 11, entry 11 is filled and entry 12
    // stays zero.
    EXPECT_TRUE(std::ranges::all_of(entry(maps, 12), isZero));
    EXPECT_TRUE(std::ranges::all_of(entry(all, 19), isZero));
    EXPECT_TRUE(std::ranges::all_of(others, isZero));
    // The number in the middle enters the digest, so the same table gives another result for 8
    // than for 7.
    GetServerShell().ComputeTableDigests(all, 8, 11);
    EXPECT_FALSE(std::ranges::equal(entry(all, 11), entry(maps, 11)));
}

}  // namespace
