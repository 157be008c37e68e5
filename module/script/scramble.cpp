/*
 * Turns scripts into letters of 6 bits each and back, with a cipher that ParseScriptCipher makes
 * for both directions. Each direction gathers bits in a number and takes them out from the top, so
 * only the lowest "count" bits still matter and older ones may drop out.
 */
#include "script/scramble.h"

#include <array>
#include <charconv>

namespace {

constexpr std::string_view kUsualLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

// "1F" gives the key 31, while "1FF" doesn't fit a byte and leaves it 0. Scrambling needs all 64
// letters, so a list of another length is replaced whole.
ScriptCipher ParseScriptCipher(std::string_view key, std::string_view letters) {
    ScriptCipher cipher{.letters = std::string(letters.size() == kUsualLetters.size() ? letters : kUsualLetters)};
    std::from_chars(key.data(), key.data() + key.size(), cipher.key, 16);
    return cipher;
}

std::string DescrambleScript(std::string_view bytes, const ScriptCipher& cipher) {
    constexpr std::uint8_t kNoLetter = 255;
    std::array<std::uint8_t, 256> values;  // by byte
    values.fill(kNoLetter);
    for (std::size_t i = 0; i < cipher.letters.size(); ++i)
        values[static_cast<std::uint8_t>(cipher.letters[i] ^ cipher.key)] = static_cast<std::uint8_t>(i);

    std::string text;
    std::uint32_t bits = 0;
    int count = 0;
    for (const char byte : bytes) {
        const std::uint32_t value = values[static_cast<std::uint8_t>(byte)];
        if (value == kNoLetter) continue;
        bits = bits << 6 | value;
        count += 6;
        if (count < 8) continue;
        // With the usual cipher "TWE" is 19, 22, 4: 18 bits, which give "Ma" and 2 bits that are
        // dropped.
        count -= 8;
        text += static_cast<char>(bits >> count);
    }
    return text;
}

std::string ScrambleScript(std::string_view text, const ScriptCipher& cipher) {
    std::string bytes;
    std::uint32_t bits = 0;
    int count = 0;
    const auto add = [&](std::uint32_t value) { bytes += static_cast<char>(cipher.letters[value & 63] ^ cipher.key); };
    for (const char c : text) {
        bits = bits << 8 | static_cast<std::uint8_t>(c);
        for (count += 8; count >= 6;) add(bits >> (count -= 6));
    }
    // "Ma" leaves the 4 bits 0001, filled up with zeros to 000100, the letter E.
    if (count > 0) add(bits << (6 - count));
    return bytes;
}
