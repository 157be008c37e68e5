// A server in the test's own process, with the real module. played_match.h has a whole match with its clients.
//
//     #include "protocol/combat.h"
//     #include "tests/support/match_fixture.h"
//
//     struct Sprint : MatchFixture {};
//     TEST_F(Sprint, IsToldToEverybody) {
//         StartMatch();
//         const HCLIENT runner = Join(), other = Join();
//         Send(runner, Pack(MSG_CS_REQ_SPRINT, GAMEPROTO_CS_REQ_SPRINT{}));
//         EXPECT_EQ(Heard(other, MSG_SC_RES_SPRINT).size(), 1u);
//     }
#pragma once

#include "host/headless_engine.h"
#include "host/server_interface.h"
#include "protocol/message_numbers.h"
#include "shell/numbers.h"

#include <gtest/gtest.h>

enum class AppNotice : std::uint8_t;

/// What a client has been sent under this number since the log was cleared, for the client alone or for all. The number
/// itself has been read. Good until the next message.
std::vector<MessageReader> FindHeard(const HeadlessEngine& engine, HCLIENT client, std::uint32_t number);

LTVector PlaceOf(HOBJECT object);
inline LTVector PlaceOf(const BaseClass& object) { return PlaceOf(object.m_hObject); }

class MatchFixture : public testing::Test {
protected:
    MatchFixture();

    /// Tables and rooms that the module reads at its start are set before.
    void StartMatch(std::uint8_t gameType = 0, host::Level level = {});

    /// Adds a client and lets it enter the world: as the user of that id, or as a test client, in team 0 and 1 in turn.
    HCLIENT Join(std::string_view name = "");
    void Send(HCLIENT client, MessageReader message) { engine.ReceiveFromClient(client, message); }
    void RunFrames(int count = 1);  ///< of a sixtieth of a second

    std::vector<MessageReader> Heard(HCLIENT client, std::uint32_t number) const {
        return FindHeard(engine, client, number);
    }
    template <class Message>
    std::vector<Message> Heard(HCLIENT client, std::uint32_t number) const {
        std::vector<Message> messages;
        for (MessageReader reader : FindHeard(engine, client, number))
            EXPECT_TRUE(messages.emplace_back().Read(reader)) << GetMessageName(static_cast<int>(number));
        return messages;
    }
    /// There must be exactly one.
    template <class Message>
    Message HeardOnce(HCLIENT client, std::uint32_t number) const {
        const std::vector<Message> messages = Heard<Message>(client, number);
        EXPECT_EQ(messages.size(), 1u) << GetMessageName(static_cast<int>(number));
        return messages.empty() ? Message{} : messages.front();
    }
    /// The notices whose fields begin with that byte, which has been read, too.
    std::vector<MessageReader> HeardByServerApp(AppNotice notice, std::uint8_t first = 0) const;
    void ForgetMessages() { engine.sent.Clear(); }

    HeadlessEngine engine;

private:
    int m_nJoined = 0;
};
