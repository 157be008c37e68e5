/*
 * Sends the relay one rotation that names another player and one that names the sender himself,
 * and reads from the engine's recorded messages that the first is dropped and the second reaches
 * all clients unchanged.
 */
#include "host/headless_engine.h"
#include "host/server_interface.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "shell/globals.h"

#include <gtest/gtest.h>

TEST(BikeRelay, TellsEverybodyWhatAPlayerSaysOfHimself) {
    HeadlessEngine engine(ModuleLink{});
    // Recording has to be on before the first call, or the empty list after it would prove
    // nothing.
    engine.sent.isOn = true;
    g_pServer = &TheServer();
    CPlayerObj player;
    player.tCharacterIndex = 7;

    RelayBikePlayerRotation(player, {.m_nPlayer = 3});
    EXPECT_TRUE(engine.sent.messages.empty()) << "nobody leans for another";

    RelayBikePlayerRotation(player, {.m_nPlayer = 7, .m_vRotation = {1, 2, 3}});
    ASSERT_EQ(engine.sent.messages.size(), 1u);
    EXPECT_EQ(engine.sent.messages[0].to, SentMessage::To::AllClients);
    MessageReader reader = engine.sent.messages[0].Reader();
    EXPECT_EQ(reader.ReadBits(16), MSG_SC_BIKEPLAYER_ROTATION);
    GAMEPROTO_SC_BIKEPLAYER_ROTATION notice;
    EXPECT_TRUE(notice.Read(reader));
    EXPECT_EQ(notice.m_nPlayer, 7);
    EXPECT_EQ(notice.m_vRotation, (LTVector{1, 2, 3}));
}
