/*
 * Turns the stored bytes of a table file back into text. UnpackText removes the scrambling from a
 * copy, then takes literals and repetitions from a BitReader until the end mark or the end of the
 * data.
 */
#include "data/packed_text.h"

#include <charconv>
#include <vector>

namespace {

class BitReader {
public:
    explicit BitReader(std::span<const std::byte> bytes) : m_Bytes(bytes) {}

    // Read doesn't check the end itself, so each call needs this question first.
    bool Has(std::size_t bits) const { return m_nPosition + bits <= m_Bytes.size() * 8; }

    // The first bit read becomes the highest of the number: a byte 0x01 read as 8 bits gives 0x80.
    std::uint32_t Read(int bits) {
        std::uint32_t value = 0;
        for (; bits > 0; --bits, ++m_nPosition) {
            const auto byte = std::to_integer<std::uint32_t>(m_Bytes[m_nPosition / 8]);
            value = value << 1 | (byte >> m_nPosition % 8 & 1);
        }
        return value;
    }

private:
    std::span<const std::byte> m_Bytes;
    std::size_t m_nPosition = 0;
};

}  // namespace

PackKey ParsePackKey(std::string_view digits) {
    PackKey key{};
    // Missing digits leave the rest of the key at zero, and a single digit at the end is ignored.
    for (std::size_t i = 0; i < key.size() && digits.size() >= 2; ++i, digits.remove_prefix(2)) {
        std::from_chars(digits.data(), digits.data() + 2, key[i], 16);
    }
    return key;
}

void Scramble(std::span<std::byte> bytes, const PackKey& key) {
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= std::byte{key[i % key.size()]};
}

std::optional<std::string> UnpackText(std::span<const std::byte> packed, const PackKey& key, bool* isWhole) {
    std::vector<std::byte> bytes(packed.begin(), packed.end());
    Scramble(bytes, key);
    BitReader bits(bytes);
    // A wrong key hardly ever leaves 32 zero bits here, so this also tests the key.
    if (!bits.Has(32) || bits.Read(32) != 0) return {};

    std::string text;
    std::array<char, kPackWindow> window{};
    std::size_t place = 1;
    const auto add = [&](char c) {
        text += c;
        window[place] = c;
        place = (place + 1) % kPackWindow;
    };
    while (bits.Has(1 + 8)) {
        if (bits.Read(1) == 1) {
            add(static_cast<char>(bits.Read(8)));
            continue;
        }
        if (!bits.Has(12)) break;
        std::size_t from = bits.Read(12);
        // This is only ever set to true, so the caller has to start with false.
        if (from == 0 && isWhole) *isWhole = true;
        if (from == 0 || !bits.Has(4)) break;
        // Each byte goes into the window before the next is taken, so a repetition may run into
        // itself: after "ab", place 1 and length 5 add "ababa".
        for (std::size_t length = bits.Read(4) + kShortestRepetition; length > 0; --length) {
            add(window[from]);
            from = (from + 1) % kPackWindow;
        }
    }
    return text;
}
