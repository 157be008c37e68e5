// Tests for any message class that is handed over:
//
//     TEST(FireMessages, RoundTrip) { ExpectRoundTrips<GAMEPROTO_CS_CLIENTFIRE, GAMEPROTO_SC_FIRE>(); }
//
// Each is filled at random several times, written, and read back; cut short, which must be noticed; and read from
// nonsense, after which it must still be a message that can be written and read.
#pragma once

#include "protocol/message_class.h"

#include <random>
#include <typeinfo>

/// Gives every field a value that it can carry.
class FieldFiller : public ListFields<FieldFiller> {
public:
    static constexpr bool kReads = false;

    explicit FieldFiller(unsigned seed) : m_Random(seed) {}

    void Flag(bool& value) { value = Random(2) == 1; }
    template <BitField T>
    void Bits(T& value, BitWidth width) {
        Read([&](FieldReader ar) { ar.Bits(value, width); });
    }
    void Bits64(auto& value) {
        Read([&](FieldReader ar) { ar.Bits64(value); });
    }
    void Float(float& value) { value = static_cast<float>(Random(2000001)) / 100 - 10000; }
    void Whole(float& value, BitWidth width) {
        value = static_cast<float>(Random(1u << std::min(width.count - 1, 24u)));
    }
    void Player5(std::uint8_t& player) { player = static_cast<std::uint8_t>(Random(16)); }
    void Object(HOBJECT& object) { object.id = Random(100000); }
    template <std::size_t kCapacity>
    void Text(MessageText<kCapacity>& text) {
        text = std::string(Random(kCapacity + 1), static_cast<char>('a' + Random(26)));
    }
    void Position(LTVector& vector) { vector = {Number(), Number(), Number()}; }
    void Direction(LTVector& vector) { Position(vector); }
    void Rotation(LTRotation& rotation) { rotation = {Number(), Number(), Number(), Number()}; }
    void Raw(LTVector& vector) { Position(vector); }
    void Raw(LTRotation& rotation) { Rotation(rotation); }
    template <std::size_t kSize>
    void Raw(std::array<std::uint8_t, kSize>& bytes) {
        for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(Random(256));
    }
    template <class T, std::size_t kCapacity>
    std::uint32_t Count(MessageList<T, kCapacity>&, BitWidth width) {
        return Random(static_cast<std::uint32_t>(std::min<std::uint64_t>(kCapacity + 1, 1ull << width.count)));
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t count, const Layout& layout) {
        list.resize(count);
        for (T& element : list) layout(element);
    }

private:
    std::uint32_t Random(std::uint32_t below) {
        return below == 0 ? 0 : static_cast<std::uint32_t>(m_Random() % below);
    }
    float Number() {
        float value;
        Float(value);
        return value;
    }
    void Read(auto&& read) {
        MessageWriter bits;
        bits.WriteBits64(m_Random());
        MessageReader reader = bits;
        read(FieldReader(reader));
    }

    std::mt19937_64 m_Random;
};

inline std::vector<std::byte> BytesOf(MessageReader message) {
    std::vector<std::byte> bytes((message.BitCount() + 7) / 8);
    message.ReadRaw(bytes.data(), message.BitCount());
    return bytes;
}

/// Names the first byte that differs: of long messages a failure would show the beginning only.
inline void ExpectSameBytes(const MessageWriter& message, const MessageWriter& expected) {
    const std::vector<std::byte> now = BytesOf(message), then = BytesOf(expected);
    EXPECT_TRUE(now == then) << "byte " << std::ranges::mismatch(now, then).in1 - now.begin() << " of " << then.size();
}

template <class Message>
std::size_t BitsAfterNumber(Message message = {}) {
    return Pack(MSG_SC_BOMBSITES, message).BitCount() - 16;
}

/// Reads a whole message; `isRight` is what its class says to it.
template <class Message>
Message Unpack(MessageReader reader, bool& isRight) {
    Message message;
    reader.ReadBits(16);
    isRight = message.Read(reader);
    if (isRight) {
        EXPECT_EQ(reader.BitPosition(), reader.BitCount()) << "more was written than is read";
    }
    return message;
}

/// Writes and reads a message: nothing may change.
template <class Message>
MessageWriter ExpectSurvives(Message& sent) {
    const MessageWriter packed = Pack(MSG_SC_BOMBSITES, sent);
    bool isRight = false;
    Message received = Unpack<Message>(packed, isRight);
    EXPECT_TRUE(isRight);
    EXPECT_EQ(Describe(MSG_SC_BOMBSITES, received), Describe(MSG_SC_BOMBSITES, sent));
    ExpectSameBytes(Pack(MSG_SC_BOMBSITES, received), packed);
    return packed;
}

template <class Message>
void ExpectRoundTrip() {
    SCOPED_TRACE(typeid(Message).name());
    for (unsigned seed = 0; seed < 16 && !testing::Test::HasFailure(); ++seed) {
        Message sent;
        FieldFiller filler(seed);
        sent.BeforeHeader(filler);
        sent.Fields(filler);
        sent.AfterCheck(filler);
        const MessageWriter packed = ExpectSurvives(sent);

        bool isRight = false;
        if (packed.BitCount() > 16) {
            const std::vector<std::byte> bytes = BytesOf(packed);
            const std::size_t cut = 16 + (packed.BitCount() - 16) * seed / 16;
            Unpack<Message>({bytes.data(), cut}, isRight);
            EXPECT_FALSE(isRight) << cut << " of " << packed.BitCount() << " bits";
        }

        std::vector<std::byte> nonsense(4096, std::byte{0xFF});
        std::mt19937 random(seed);
        if (seed > 0) std::ranges::generate(nonsense, [&] { return static_cast<std::byte>(random()); });
        Message received;
        MessageReader reader(nonsense.data(), nonsense.size() * 8);
        received.Read(reader);
        Unpack<Message>(Pack(MSG_SC_BOMBSITES, received), isRight);
        EXPECT_TRUE(isRight);
    }
}

template <class... Messages>
void ExpectRoundTrips() {
    (ExpectRoundTrip<Messages>(), ...);
}
