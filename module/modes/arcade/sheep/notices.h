// What the clients of a sheep match are told beside the messages that it shares with the coin mode.
#pragma once

#include "engine/types.h"
#include "protocol/message_class.h"
#include "shell/senders.h"

#include <cstdint>

enum SheepNoticeKind : int {
    kNoticeGoldPhase = 0,
    kNoticeHealed = 1,
    kNoticeFull = 2,  ///< he can't have more sheep
    kNoticeGoal = 3,
    kNoticeShieldGone = 4,
    kNoticeWanted = 9,
    kNoticeMinigame = 10,
    kNoticeCursePoint = 12,
    kNoticeCurseTaken = 13,
    kNoticeReward = 14,
    kNoticeShieldHit = 99,
    kNoticeView = 100,
};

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
