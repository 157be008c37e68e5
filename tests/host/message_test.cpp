/*
 * Checks that what a MessageWriter packs into a row of bits comes back unchanged from a
 * MessageReader made from it. The message doesn't say what its fields are, so a reader has to ask
 * for the same widths in the same order as they were written. Reading beyond the end gives zeros
 * and sets a flag that Rewind clears.
 */
#include "engine/message.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

namespace {

TEST(Message, PacksBitsLowestFirst) {
    MessageWriter writer;
    writer.WriteBits(0b101, 3);
    writer.WriteBits(0xFFFF0001, 16);  // more than it has room for: only its low bits count
    writer.WriteBits(1, 1);

    // The fields take up bits 0 to 2, 3 to 18 and 19. The 1 of the second field lands in bit 3,
    // and the last bit in bit 3 of the third byte (19 - 16).
    std::array<std::uint8_t, 3> bytes{};
    MessageReader reader = writer;
    ASSERT_EQ(reader.BitCount(), 20u);
    reader.ReadRaw(bytes.data(), 20);
    EXPECT_EQ(bytes, (std::array<std::uint8_t, 3>{0b00001101, 0, 0b1000}));
}

TEST(Message, ReadsAnyMixOfWidthsBack) {
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 50; ++round) {
        MessageWriter writer;
        std::vector<std::pair<std::uint32_t, unsigned>> fields;
        for (int i = 0; i < 40 * round; ++i) {  // the longer ones outgrow the writer's own memory
            // From 1 to 32. With 0, the shift below would be by 32, which is undefined for 32
            // bits.
            const unsigned count = random() % 32 + 1;
            const std::uint32_t value = static_cast<std::uint32_t>(random()) >> (32 - count);
            fields.emplace_back(value, count);
            writer.WriteBits(value, count);
        }
        MessageReader reader = writer;
        for (const auto& [value, count] : fields) ASSERT_EQ(reader.ReadBits(count), value);
        EXPECT_EQ(reader.BitPosition(), writer.BitCount());
        EXPECT_FALSE(reader.IsPastEnd());
    }
}

TEST(Message, CarriesEveryTypeAtAnyBit) {
    // Tries each position within a byte, and 8, where the fields are aligned again.
    for (unsigned before = 0; before < 9; ++before) {
        const LTVector vector{1.5f, -2, 3e20f};
        const LTRotation rotation{0.1f, 0.2f, 0.3f, 0.4f};
        std::vector<std::uint8_t> raw(700);
        for (std::size_t i = 0; i < raw.size(); ++i) raw[i] = static_cast<std::uint8_t>(i * 37);

        MessageWriter writer;
        if (before > 0) writer.WriteBits(0, before);
        writer.WriteRaw(&vector, 96);  // the same bits as a vector
        writer.WriteRotation(rotation);
        writer.WriteString("four");
        writer.WriteString("cut in two");
        writer.WriteString({"a\0b", 3});
        writer.WriteRaw(raw.data(), 5597);
        writer.WriteObject({0xFFFFFFFE});
        writer.WriteBits64(0x123456789ABCDEF0);

        MessageReader reader = writer;
        if (before > 0) reader.ReadBits(before);
        EXPECT_EQ(reader.ReadDirection(), vector);
        EXPECT_EQ(reader.ReadRotation(), rotation);
        EXPECT_EQ(reader.ReadString(100), "four");
        // The limit cuts the text, but the rest of it must be skipped, or the next field would
        // begin in its middle.
        EXPECT_EQ(reader.ReadString(3), "cut");
        EXPECT_EQ(reader.ReadString(3), "a");
        std::vector<std::uint8_t> rawBack(700);
        reader.ReadRaw(rawBack.data(), 5597);
        // 5597 bits are 699 bytes and 5 bits, so only the low 5 bits of the last byte were sent.
        raw.back() &= 0x1F;
        EXPECT_EQ(rawBack, raw);
        EXPECT_EQ(reader.ReadObject(), HOBJECT{0xFFFFFFFE});
        EXPECT_EQ(reader.ReadBits64(), 0x123456789ABCDEF0u);
        EXPECT_FALSE(reader.IsPastEnd());
    }
}

TEST(Message, ReadsZerosPastTheEnd) {
    const auto bytes = std::make_unique<std::byte[]>(2);  // its neighbours are guarded
    std::memset(bytes.get(), 0xFF, 2);
    // All 16 bits are ones but only 13 belong to the message, so the other three would show if
    // they were read.
    MessageReader reader(bytes.get(), 13);

    EXPECT_EQ(reader.ReadBits(8), 0xFFu);
    // The 5 bits that are left, with zeros above them.
    EXPECT_EQ(reader.ReadBits(32), 0x1Fu);
    EXPECT_TRUE(reader.IsPastEnd());
    std::array<std::uint8_t, 64> raw;
    // Filled with ones to show that ReadRaw writes its zeros and doesn't just leave the buffer
    // alone.
    raw.fill(1);
    reader.ReadRaw(raw.data(), 512);
    EXPECT_EQ(raw, (std::array<std::uint8_t, 64>{}));
    EXPECT_EQ(reader.BitPosition(), 13u);

    reader.Rewind();
    EXPECT_FALSE(reader.IsPastEnd());
    // The first character takes 8 bits, and the second the last 5 with zeros above. The zero after
    // that ends the text.
    EXPECT_EQ(reader.ReadString(10).size(), 2u);  // no end mark: it ends with the message
    EXPECT_TRUE(reader.IsPastEnd());
    EXPECT_EQ(MessageReader().ReadString(10), "");
}

}  // namespace
