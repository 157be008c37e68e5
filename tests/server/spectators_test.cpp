/*
 * Checks what the server tells spectators about a match and what it tells the players about
 * spectators. Requests go in through Ask, and the answers are picked out of the messages that the
 * engine has recorded. Spectators get an answer only while all players are ready, and their number
 * is passed on to the players at intervals.
 */
#include "protocol/spectators.h"
#include "character/character_mgr.h"
#include "host/server_app.h"
#include "server/server_shell.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/support/match_fixture.h"

namespace {

class Spectators : public MatchFixture {
protected:
    void SetUp() override {
        StartMatch();
        engine.SetSpectatorsConnected(true);
    }
    // A request is always 16 bits of number and 32 bits of value, so one without a value sends 0.
    void Ask(std::uint16_t number, std::uint32_t value = 0) {
        MessageWriter message;
        message.WriteBits(number, 16);
        message.WriteBits(value, 32);
        engine.ReceiveFromSpectators(message);
    }
    std::vector<MessageReader> HeardBySpectators() const {
        std::vector<MessageReader> heard;
        for (const SentMessage& message : engine.sent.messages)
            if (message.to == SentMessage::To::Spectators) heard.push_back(message.Reader());
        return heard;
    }
};

TEST_F(Spectators, GetTheMatchOnceItRuns) {
    const HCLIENT player = Join("anna"), observer = Join("observer");
    const std::uint8_t slot = g_pCharacterMgr->GetCharacterByClient(player)->tCharacterIndex;
    g_pCharacterMgr->GetCharacterByClient(observer)->m_nCharacterKind = kCharacterObserver;
    UserInfo& user = *GetUserInfoSlot(slot);
    // A -1 is an empty place. Only places 1 and 3 have an item, which makes it visible whether the
    // places are kept when the list is packed.
    user.aDressItemInfoIndex = {-1, 20, -1, 40, -1, -1, -1};
    user.tClientBlock[33] = 77;
    g_pSShell->m_nMapIndex = 12;

    ForgetMessages();
    // Not all players are ready yet, so the request is dropped without an answer. The spectators
    // have to ask again.
    Ask(kSpectatorsAskForMatch);
    EXPECT_TRUE(HeardBySpectators().empty());

    g_pSShell->m_bAllPlayerReady = true;
    Ask(kSpectatorsAskForMatch);
    MessageReader match = HeardBySpectators().at(0);
    EXPECT_EQ(match.ReadBits(16), 1u);
    EXPECT_EQ(match.ReadBits(16), 12u);
    // Two people are in the match, but the observer isn't listed.
    ASSERT_EQ(match.ReadBits(8), 1u);
    CharacterInformation info;
    FieldReader ar(match);
    info.Fields(ar);
    EXPECT_EQ(info.m_nPlayer, slot);
    EXPECT_EQ(std::string_view(info.m_Name), "anna");
    ASSERT_EQ(info.m_Dress.size(), 2u);
    // The second entry carries its original place 3, not its index 1 in the shortened list.
    EXPECT_EQ(info.m_Dress[1].m_nPlace, 3);
    EXPECT_EQ(info.m_Dress[1].m_nItem, 40);
    EXPECT_EQ(info.m_ClientBlock[33], 77);
    // Nothing may be left over, which shows that the fields were read with the widths they were
    // written in.
    EXPECT_EQ(match.BitPosition(), match.BitCount());
}

/// Those who play it aren't there yet.
TEST_F(Spectators, WaitForTheNextMatchInTheSameWorld) {
    g_pSShell->m_bAllPlayerReady = true;
    // The flag is still set from the match before, and the room order has to take it back.
    engine.ReceiveFromServerApp(host::OrderRoom({.users = {{0, {.id = "anna", .number = 1}}}}));
    ForgetMessages();
    Ask(kSpectatorsAskForMatch);
    EXPECT_TRUE(HeardBySpectators().empty());
}

TEST_F(Spectators, AreCountedForThePlayers) {
    const HCLIENT player = Join();
    Ask(kSpectatorsReportCount, 300);
    RunFrames(1);
    ForgetMessages();
    // At exactly 5000 milliseconds nothing is sent yet. One more makes it 5001 and sends the
    // count, and the third call is silent because the interval has begun anew.
    engine.clock.milliseconds += 5000;  // the interval itself isn't enough
    SendSpectatorCountUpdate();
    engine.clock.milliseconds += 1;
    SendSpectatorCountUpdate();
    SendSpectatorCountUpdate();
    ASSERT_EQ(Heard(player, MSG_SC_UPDATE_SPECTATOR_COUNT).size(), 1u);
    EXPECT_EQ(Heard(player, MSG_SC_UPDATE_SPECTATOR_COUNT)[0].ReadBits(32), 300u);
}

}  // namespace
