// MSG_SC_SHEEP_MESSAGE, which says in each of the two modes something else: kinds of their own are in their notices.h.
#pragma once

#include "engine/types.h"
#include "protocol/message_class.h"
#include "shell/senders.h"

#include <cstdint>

/// SheepNotice(kNoticeGoal).Int(50000).SendTo(client); a null client: to everybody.
class SheepNotice {
public:
    explicit SheepNotice(int kind) : m_Message(Pack(MSG_SC_SHEEP_MESSAGE)) { Byte(kind); }
    SheepNotice& Byte(int value) { return Write(static_cast<std::uint32_t>(value), 8); }
    template <class Number>
    SheepNotice& Int(Number value) {
        return Write(static_cast<std::uint32_t>(value), 32);
    }
    SheepNotice& Real(float value) {
        FieldWriter(m_Message).Float(value);
        return *this;
    }
    void SendTo(HCLIENT client) const { SendToClient(m_Message, client); }

private:
    SheepNotice& Write(std::uint32_t value, unsigned bits) {
        m_Message.WriteBits(value, bits);
        return *this;
    }

    MessageWriter m_Message;
};
