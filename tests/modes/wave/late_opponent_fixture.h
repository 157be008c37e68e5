// A Wave match that begins for one team alone.
#pragma once

#include "shell/room_info.h"
#include "tests/support/played_match.h"

// Starts a match with slots 0 and 1 alone, which startWithAnyPlayer permits, and later brings in
// an opponent through the same steps a real client takes. BeginWithoutOpponents must run first.
class LateOpponentFixture : public PlayedMatch {
protected:
    void BeginWithoutOpponents() {
        Begin({.gameType = kGameTypeWave, .startWithAnyPlayer = true, .users = Users({0, 1})});
    }
    /// With him the match counts.
    HCLIENT LetOpponentIn() {
        const host::RoomUser late{
            .id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
        // The room has to expect him in slot 8 before his client connects under the same id.
        engine.ReceiveFromServerApp(host::OrderLateUser(room, 8, late));
        const HCLIENT client = engine.AddClient("late");
        EXPECT_TRUE(engine.EnterWorld(client));
        Send(client, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
        Run(1);
        return client;
    }
};
