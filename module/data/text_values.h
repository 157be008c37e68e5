// Texts that people have written.
#pragma once

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Blanks and a sign may stand before a number, and what follows it doesn't count. A text without a number gives 0.

std::int64_t ParseWhole(std::string_view text);
std::int32_t ParseInt(std::string_view text);  ///< the nearest one when it doesn't fit
double ParseReal(std::string_view text);       ///< never infinite, and always a number
bool IsNumber(std::string_view text);          ///< the whole text is one, blanks around it aside

/// Texts with commas between them, without the empty ones.
std::vector<std::string_view> SplitList(std::string_view text);

/// Whole numbers with commas between them. Places without a text don't count.
std::vector<std::int32_t> ParseIntList(std::string_view text);

std::string ToLowerCopy(std::string_view text);

inline bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(
        a, b, [](unsigned char x, unsigned char y) { return x == y || std::tolower(x) == std::tolower(y); });
}
