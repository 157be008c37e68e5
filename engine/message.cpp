#include "engine/message.h"

#include <algorithm>

static_assert(std::endian::native == std::endian::little, "words are packed as they lie in memory");

std::uint32_t MessageReader::ReadLastBits(unsigned count) {
    const std::size_t left = m_nBits - m_nPosition;
    if (count > left) {
        m_bPastEnd = true;
        count = static_cast<unsigned>(left);
    }
    if (count == 0) return 0;

    // The last whole word, or all that there is.
    const std::size_t bytes = (m_nBits + 7) / 8;
    std::size_t first = 0;
    std::uint64_t word = 0;
    if (bytes >= sizeof word)
        word = WordAt(first = std::min(m_nPosition / 8, bytes - sizeof word));
    else
        std::memcpy(&word, m_pData, bytes);
    word >>= m_nPosition - first * 8;
    m_nPosition += count;
    return static_cast<std::uint32_t>(word & LowBits(count));
}

void MessageReader::ReadRaw(void* destination, std::size_t bitCount) {
    auto* out = static_cast<std::byte*>(destination);
    if (m_nPosition % 8 == 0 && bitCount <= m_nBits - m_nPosition && bitCount > 0) {
        const std::size_t bytes = (bitCount + 7) / 8;
        std::memcpy(out, m_pData + m_nPosition / 8, bytes);
        if (bitCount % 8 > 0) out[bytes - 1] &= static_cast<std::byte>(LowBits(bitCount % 8));
        m_nPosition += bitCount;
        return;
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

LTRotation MessageReader::ReadRotation() {
    LTRotation rotation;
    rotation.x = ReadFloat();
    rotation.y = ReadFloat();
    rotation.z = ReadFloat();
    rotation.w = ReadFloat();
    return rotation;
}

std::byte* MessageWriter::LargeRoomAt(std::size_t byte) {
    if (m_Large.empty()) {
        m_Large.resize(std::max(4 * m_Small.size(), byte + kRoom));
        std::ranges::copy(m_Small, m_Large.begin());
    } else if (byte + kRoom > m_Large.size()) {
        m_Large.resize(std::max(2 * m_Large.size(), byte + kRoom));
    }
    return m_Large.data() + byte;
}

void MessageWriter::WriteRaw(const void* source, std::size_t bitCount) {
    auto* in = static_cast<const std::byte*>(source);
    if (const std::size_t bytes = bitCount / 8; m_nBits % 8 == 0 && bytes > sizeof(std::uint64_t)) {
        const std::size_t first = m_nBits / 8;
        const bool isSmall = m_Large.empty() && first + bytes + kRoom <= m_Small.size();
        std::memcpy(isSmall ? m_Small.data() + first : LargeRoomAt(first + bytes) - bytes, in, bytes);
        m_nBits += bytes * 8;
        in += bytes;
        bitCount %= 8;
    }
    for (; bitCount >= 64; bitCount -= 64, in += 8) {
        std::uint64_t word;
        std::memcpy(&word, in, sizeof word);
        WriteBits64(word);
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
