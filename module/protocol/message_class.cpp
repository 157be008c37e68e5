/*
 * Frames messages with a header and a check byte, and holds the longer functions of the field
 * archives. Writer and reader mirror each other: mark bits and sequence come first, and the check
 * byte is worked out from the sequence, the body sum and the length so far. Because the length
 * counts, the check byte must be written and verified at the same place in the message.
 */
#include "protocol/message_class.h"

#include <cstdio>

namespace {

constexpr std::uint32_t kHeaderMark = 0x15;  // 5 bits that nobody compares
constexpr std::uint8_t kUnnamedPlayer = 31;  // how kNoPlayer travels in 5 bits

// 0x12 becomes 0x21. Doing it twice gives the old value back, so writer and reader share it.
std::uint8_t SwapHalves(std::uint8_t value) { return static_cast<std::uint8_t>(value << 4 | value >> 4); }

/// Covers the sequence as it travels, chosen fields, and the length up to here with the message number.
std::uint8_t CheckByte(std::uint8_t sequence, std::uint8_t bodySum, std::size_t bitCount) {
    // The cast keeps the low 8 bits. Sequence 1, body sum 2 and 37 bits give (0x10 * 5 + 0x5B) ^ 6
    // ^ 259, which is 0x1AE and travels as 0xAE.
    return static_cast<std::uint8_t>((SwapHalves(sequence) * 5 + 0x5B) ^ (bodySum * 3) ^ (bitCount * 7));
}

}  // namespace

void WriteMessageHeader(MessageWriter& message, std::uint8_t sequence) {
    message.WriteBits(kHeaderMark, 5);
    message.WriteBits(SwapHalves(sequence), 8);
}

std::uint8_t ReadMessageHeader(MessageReader& message) {
    message.ReadBits(5);
    return SwapHalves(static_cast<std::uint8_t>(message.ReadBits(8)));
}

void WriteCheckByte(MessageWriter& message, std::uint8_t sequence, std::uint8_t bodySum) {
    message.WriteBits(CheckByte(sequence, bodySum, message.BitCount()), 8);
}

bool VerifyCheckByte(MessageReader& message, std::uint8_t sequence, std::uint8_t bodySum) {
    // Worked out before the check byte is read, since reading moves the position and the writer
    // counted only the bits in front of it.
    const std::uint8_t expected = CheckByte(sequence, bodySum, message.BitPosition());
    return message.ReadBits(8) == expected;
}

void FieldReader::Player5(std::uint8_t& player) {
    player = static_cast<std::uint8_t>(m_Message.ReadBits(5));
    if (player == kUnnamedPlayer) player = kNoPlayer;
}

void FieldWriter::Whole(float value, BitWidth width) {
    // Going through a signed number keeps negative values: -2.7 becomes -2, in 8 bits 0xFE, which
    // FieldReader::Whole turns back into -2.
    m_Message.WriteBits(static_cast<std::uint32_t>(TruncateToInt32(value)), width.count);
}

void FieldPrinter::Position(const LTVector& vector) {
    for (const float value : {vector.x, vector.y, vector.z}) AddFloat(value);
}

void FieldPrinter::Rotation(const LTRotation& rotation) {
    for (const float value : {rotation.x, rotation.y, rotation.z, rotation.w}) AddFloat(value);
}

void FieldPrinter::AddWhole(std::int64_t value) { m_Text += ' ' + std::to_string(value); }

void FieldPrinter::AddFloat(float value) {
    char text[32];
    std::snprintf(text, sizeof text, " %g", static_cast<double>(value));
    m_Text += text;
}

void FieldPrinter::AddText(std::string_view text) {
    m_Text += " \"";
    // Without the cast, letters above 127 could count as negative and turn into question marks.
    for (const char letter : text) m_Text += static_cast<unsigned char>(letter) < ' ' ? '?' : letter;  // stays one line
    m_Text += '"';
}
