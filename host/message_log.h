// What the module has sent, in order, for tests and for whoever looks on. Without a listener nothing is kept.
#pragma once

#include "engine/message.h"
#include "engine/server.h"

#include <boost/container/small_vector.hpp>

#include <memory>
#include <vector>

struct SentMessage {
    enum class To { Client, AllClients, NearbyClients, ServerApp, Spectators };

    To to = To::Client;
    HCLIENT client;  ///< of To::Client
    Delivery delivery = Delivery::Guaranteed;
    LTVector position;                                    ///< of To::NearbyClients
    HOBJECT object;                                       ///< whose creation message it is
    boost::container::small_vector<std::byte, 64> bytes;  ///< most fit in
    std::size_t bitCount = 0;

    MessageReader Reader() const { return {bytes.data(), bitCount}; }
};

class MessageLog {
public:
    bool isOn = false;
    std::vector<SentMessage> messages;
    std::vector<SentMessage> creationMessages;  ///< they go out at the end of the frame, of each object the newest

    void Add(SentMessage::To to, MessageReader message, HCLIENT client = {}, Delivery delivery = Delivery::Guaranteed,
             const LTVector& position = {}) {
        if (isOn) Copy(message, messages.emplace_back(to, client, delivery, position));
    }
    void AddCreation(HOBJECT object, MessageReader message) {
        if (!isOn) return;
        std::erase_if(m_Waiting, [=](const SentMessage& sent) { return sent.object == object; });
        Copy(message,
             m_Waiting.emplace_back(SentMessage::To::AllClients, HCLIENT{}, Delivery::Guaranteed, LTVector{}, object));
    }
    /// `find` answers what the engine knows of an object, null when it is gone.
    template <class Find>
    void EndFrame(Find find) {
        for (SentMessage& sent : m_Waiting) {
            auto* const object = find(sent.object);
            if (!object) continue;
            object->creation = std::make_unique<SentMessage>(sent);
            creationMessages.push_back(std::move(sent));
        }
        m_Waiting.clear();
    }
    void Clear() { messages.clear(), creationMessages.clear(); }

private:
    std::vector<SentMessage> m_Waiting;

    static void Copy(MessageReader message, SentMessage& sent) {
        message.Rewind();
        sent.bitCount = message.BitCount();
        sent.bytes.resize((sent.bitCount + 7) / 8, boost::container::default_init);
        message.ReadRaw(sent.bytes.data(), sent.bitCount);
    }
};
