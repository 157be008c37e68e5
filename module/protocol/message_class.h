// What all message classes share. A class lists its fields once, in wire order, in `Fields`; reading, writing and
// printing run through that list:
//
//     /// Tells everybody who is slowed down, and by how much.
//     struct GAMEPROTO_SC_SLOWED : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SLOWED, Check::Off> {
//         std::uint8_t m_nPlayer = kNoPlayer;
//         MessageList<SlowedPart, 50> m_Parts;  // a static_vector; SlowedPart has `Fields` of its own
//
//         template <class Archive> void Fields(Archive& ar) {
//             ar.Bits(m_nPlayer, 8);
//             ar.List(m_Parts, 8);
//         }
//     };
//
// `Fields` may use `if` and `for` over fields that stand before. What it can call:
//
//     Flag(bool)                  1 bit
//     Bits(number, n)             1 to 32 bits of a whole number, enum or bool. A signed member gets its sign back, so
//                                 a number that is never negative wants an unsigned member.
//     Bits64(number)              64 bits
//     Float(float)                32 bits, as it stands
//     Whole(float, n)             n bits of the float's whole part, cut toward zero
//     Player5(player)             a player slot in 5 bits; nobody (255) travels as 31
//     Object(HOBJECT)             an engine object
//     Text(MessageText<N>)        a text of at most N letters
//     Position(LTVector), Direction(LTVector), Rotation(LTRotation)   in the engine's own encodings
//     Raw(value)                  an LTVector, an LTRotation or a std::array of std::uint8_t, as it stands
//     List(MessageList, n)        the number of elements in n bits, then each element's `Fields`
//     List(MessageList, n, [&](auto& element) { ar.Bits(element, 16); })   the same for elements without `Fields`
//     BoundedList(…)              like List, where no more elements travel than the list holds, whatever is announced
//     Count(MessageList, n), Elements(MessageList, count, [&](auto& element) { … })
//                                 the two halves of List, where other fields stand between them
//     Archive::kReads             true while a message is read, for the rare field that is worked out
//
// Reading a list takes in every announced element, as far as the message goes, and keeps what fits.
//
// Where a class differs, it has one of these beside `Fields`:
//
//     std::uint8_t BodySum() const                              what the check byte covers besides header and length
//     template <class Archive> void BeforeHeader(Archive& ar)   fields in front of the header
//     template <class Archive> void AfterCheck(Archive& ar)     fields behind the check byte
//
// A message class never derives from another one to add fields: only the first one's layout would run. Both take the
// common fields from a plain struct with `Fields`, as a member: `m_Common.Fields(ar);`. Message classes have no
// constructors, so that a sender can write
//
//     g_pServer->SendToAllClients(Pack(MSG_SC_SLOWED, GAMEPROTO_SC_SLOWED{.m_nPlayer = 3}), Delivery::Guaranteed);
#ifndef PROTOCOL_MESSAGE_CLASS_H
#define PROTOCOL_MESSAGE_CLASS_H

#include "engine/message.h"
#include "protocol/message_fields.h"
#include "protocol/message_numbers.h"
#include "shell/numbers.h"

#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

/// Whether a message ends with a check byte.
enum class Check {
    Off,
    On,
    HostKey,  ///< the match's host key takes the place of BodySum
};

struct GAMEPROTO_COMMON {
    std::uint8_t m_nSequence = 0;  ///< a client's running count of its messages; 0 in messages without header
};

/// The match's secret byte, `CRoundMgr::m_nHostKey`; 0 without a match.
std::uint8_t GetHostKey();

void WriteMessageHeader(MessageWriter& message, std::uint8_t sequence);
std::uint8_t ReadMessageHeader(MessageReader& message);
void WriteCheckByte(MessageWriter& message, std::uint8_t sequence, std::uint8_t bodySum);
bool VerifyCheckByte(MessageReader& message, std::uint8_t sequence, std::uint8_t bodySum);

template <class Self, bool kHasHeader, Check kCheck>
struct MessageClass : GAMEPROTO_COMMON {
    using LayoutOwner = Self;

    /// Reads what follows the message number. False when the check byte is wrong or the message too short; the fields
    /// that were there are read all the same, and the others are 0.
    bool Read(MessageReader& message) {
        FieldReader ar(message);
        Self& self = static_cast<Self&>(*this);
        self.BeforeHeader(ar);
        if constexpr (kHasHeader) m_nSequence = ReadMessageHeader(message);
        self.Fields(ar);
        bool isRight = true;
        if constexpr (kCheck != Check::Off) isRight = VerifyCheckByte(message, m_nSequence, self.BodySum());
        self.AfterCheck(ar);
        return isRight && !message.IsPastEnd();
    }

    /// Writes what follows the message number.
    void Write(MessageWriter& message) {
        FieldWriter ar(message);
        Self& self = static_cast<Self&>(*this);
        self.BeforeHeader(ar);
        if constexpr (kHasHeader) WriteMessageHeader(message, m_nSequence);
        self.Fields(ar);
        if constexpr (kCheck != Check::Off) WriteCheckByte(message, m_nSequence, self.BodySum());
        self.AfterCheck(ar);
    }

    // What a class has that says nothing else.
    std::uint8_t BodySum() const { return kCheck == Check::HostKey ? GetHostKey() : 0; }
    template <class Archive>
    void BeforeHeader(Archive&) {}
    template <class Archive>
    void AfterCheck(Archive&) {}
};

/// Most messages to clients: neither header nor check byte.
template <class Self, Check kCheck = Check::Off>
using GAMEPROTO_SC_COMMON = MessageClass<Self, false, kCheck>;

/// Most messages from clients: a header with the sequence, and a check byte.
template <class Self, Check kCheck = Check::On>
using GAMEPROTO_CS_COMMON = MessageClass<Self, true, kCheck>;

/// A message ready to be sent. More fields can be written behind it.
template <class Message>
MessageWriter Pack(MessageNumber number, Message&& message) {
    using Class = std::remove_cvref_t<Message>;
    static_assert(
        std::is_same_v<decltype(&Class::template Fields<FieldWriter>), void (Class::LayoutOwner::*)(FieldWriter&)>,
        "a message class can't add fields to another one");
    MessageWriter packed;
    packed.WriteBits(number, 16);
    message.Write(packed);
    return packed;
}

/// A message without fields.
inline MessageWriter Pack(MessageNumber number) {
    MessageWriter packed;
    packed.WriteBits(number, 16);
    return packed;
}

/// A message for a log line: its name and its values in wire order.
template <class Message>
std::string Describe(MessageNumber number, Message&& message) {
    FieldPrinter ar(GetMessageName(number));
    message.BeforeHeader(ar);
    message.Fields(ar);
    message.AfterCheck(ar);
    return std::move(ar).Result();
}

#endif
