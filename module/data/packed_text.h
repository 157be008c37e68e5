// How table files are stored: the text is packed, and the packed bytes are scrambled with a key of 16 bytes.
//
// Packed data is a row of bits, the lowest of each byte first; numbers in it begin with their highest bit. After 32
// zero bits, a 1 comes before a literal byte (8 bits), and a 0 before a repetition: where it begins in the window of
// the last 4096 bytes (12 bits; 0 ends the text), and its length less 2 (4 bits). The first byte has place 1 in the
// window.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

inline constexpr std::size_t kPackWindow = 4096;
inline constexpr std::size_t kShortestRepetition = 2;
inline constexpr std::size_t kLongestRepetition = 17;

using PackKey = std::array<std::uint8_t, 16>;

/// From 32 hexadecimal digits. Without any the key is all zeros, which scrambles nothing.
PackKey ParsePackKey(std::string_view digits);

void Scramble(std::span<std::byte> bytes, const PackKey& key);  ///< twice gives the same bytes again

/// Nothing when the bytes don't begin like packed text of that key. Damaged data ends the text early; without the mark
/// at its end the text isn't whole.
std::optional<std::string> UnpackText(std::span<const std::byte> packed, const PackKey& key, bool* isWhole = nullptr);
