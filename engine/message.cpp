#include "engine/message.h"

#include <algorithm>
#include <bit>
#include <cstring>

static_assert(std::endian::native == std::endian::little, "words are packed as they lie in memory");

namespace {

constexpr std::uint64_t LowBits(unsigned count) { return (std::uint64_t{1} << count) - 1; }

}  // namespace

std::uint32_t MessageReader::ReadBits(unsigned count) {
    const std::size_t left = m_nBits - m_nPosition;
    if (count > left) {
        m_bPastEnd = true;
        count = static_cast<unsigned>(left);
    }
    if (count == 0) return 0;

    const std::size_t first = m_nPosition / 8;
    const std::size_t bytesLeft = (m_nBits + 7) / 8 - first;
    std::uint64_t word = 0;
    if (bytesLeft >= sizeof word) {
        std::memcpy(&word, m_pData + first, sizeof word);
    } else {
        for (std::size_t i = 0; i < bytesLeft; ++i) word |= std::to_integer<std::uint64_t>(m_pData[first + i]) << 8 * i;
    }
    const unsigned shift = m_nPosition % 8;
    m_nPosition += count;
    return static_cast<std::uint32_t>(word >> shift & LowBits(count));
}

std::uint64_t MessageReader::ReadBits64() {
    const std::uint64_t low = ReadBits(32);
    return low | std::uint64_t{ReadBits(32)} << 32;
}

float MessageReader::ReadFloat() { return std::bit_cast<float>(ReadBits(32)); }

void MessageReader::ReadRaw(void* destination, std::size_t bitCount) {
    auto* out = static_cast<std::byte*>(destination);
    if (m_nPosition % 8 == 0 && bitCount <= m_nBits - m_nPosition && bitCount >= 8) {
        const std::size_t bytes = bitCount / 8;
        std::memcpy(out, m_pData + m_nPosition / 8, bytes);
        m_nPosition += bytes * 8;
        out += bytes;
        bitCount %= 8;
    }
    while (bitCount > 0) {
        const auto count = static_cast<unsigned>(std::min<std::size_t>(bitCount, 32));
        const std::uint32_t bits = ReadBits(count);
        std::memcpy(out, &bits, (count + 7) / 8);
        out += 4;
        bitCount -= count;
    }
}

std::string MessageReader::ReadString(std::size_t capacity) {
    std::string text;
    while (const std::uint32_t letter = ReadBits(8)) {
        if (text.size() < capacity) text.push_back(static_cast<char>(letter));
    }
    return text;
}

LTVector MessageReader::ReadDirection() {
    LTVector vector;
    vector.x = ReadFloat();
    vector.y = ReadFloat();
    vector.z = ReadFloat();
    return vector;
}

LTVector MessageReader::ReadPosition() { return ReadDirection(); }

LTRotation MessageReader::ReadRotation() {
    LTRotation rotation;
    rotation.x = ReadFloat();
    rotation.y = ReadFloat();
    rotation.z = ReadFloat();
    rotation.w = ReadFloat();
    return rotation;
}

HOBJECT MessageReader::ReadObject() { return {ReadBits(32)}; }

std::byte* MessageWriter::RoomAt(std::size_t byte, std::size_t count) {
    const std::size_t needed = byte + count;
    if (m_Large.empty()) {
        if (needed <= m_Small.size()) return m_Small.data() + byte;
        m_Large.resize(std::max(2 * m_Small.size(), needed + kWord));
        std::copy_n(m_Small.begin(), (m_nBits + 7) / 8, m_Large.begin());
    } else if (needed > m_Large.size()) {
        m_Large.resize(std::max(2 * m_Large.size(), needed + kWord));
    }
    return m_Large.data() + byte;
}

void MessageWriter::WriteBits(std::uint32_t value, unsigned count) {
    std::byte* const place = RoomAt(m_nBits / 8, kWord);
    const unsigned shift = m_nBits % 8;
    std::uint64_t word = (value & LowBits(count)) << shift;
    if (shift != 0) word |= std::to_integer<std::uint64_t>(*place) & LowBits(shift);
    std::memcpy(place, &word, sizeof word);
    m_nBits += count;
}

void MessageWriter::WriteBits64(std::uint64_t value) {
    WriteBits(static_cast<std::uint32_t>(value), 32);
    WriteBits(static_cast<std::uint32_t>(value >> 32), 32);
}

void MessageWriter::WriteFloat(float value) { WriteBits(std::bit_cast<std::uint32_t>(value), 32); }

void MessageWriter::WriteRaw(const void* source, std::size_t bitCount) {
    auto* in = static_cast<const std::byte*>(source);
    if (m_nBits % 8 == 0 && bitCount >= 8) {
        const std::size_t bytes = bitCount / 8;
        std::memcpy(RoomAt(m_nBits / 8, bytes), in, bytes);
        m_nBits += bytes * 8;
        in += bytes;
        bitCount %= 8;
    }
    while (bitCount > 0) {
        const auto count = static_cast<unsigned>(std::min<std::size_t>(bitCount, 32));
        std::uint32_t bits = 0;
        std::memcpy(&bits, in, (count + 7) / 8);
        WriteBits(bits, count);
        in += 4;
        bitCount -= count;
    }
}

void MessageWriter::WriteString(std::string_view text) {
    text = text.substr(0, text.find('\0'));  // or the reader would take the rest for the next fields
    WriteRaw(text.data(), text.size() * 8);
    WriteBits(0, 8);
}

void MessageWriter::WriteDirection(const LTVector& vector) {
    WriteFloat(vector.x);
    WriteFloat(vector.y);
    WriteFloat(vector.z);
}

void MessageWriter::WritePosition(const LTVector& vector) { WriteDirection(vector); }

void MessageWriter::WriteRotation(const LTRotation& rotation) {
    WriteFloat(rotation.x);
    WriteFloat(rotation.y);
    WriteFloat(rotation.z);
    WriteFloat(rotation.w);
}

void MessageWriter::WriteObject(HOBJECT object) { WriteBits(object.id, 32); }
