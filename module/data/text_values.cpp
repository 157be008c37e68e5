/*
 * Turns text into numbers, lists and lower case, with 0 in place of an error where no number can
 * be read. SkipToNumber comes before each conversion, because std::from_chars accepts neither
 * leading blanks nor a plus sign. SplitList answers views into the caller's text, which has to
 * outlive them.
 */
#include "data/text_values.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

constexpr std::string_view kBlanks = " \t\r\n\v\f";

/// Without blanks and a plus sign before the number.
std::string_view SkipToNumber(std::string_view text) {
    // For a text of blanks alone the search gives npos, which the minimum turns into the whole
    // length.
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    // "+-5" keeps its plus, so that it counts as no number and not as -5.
    const bool hasPlus = text.starts_with('+') && !text.starts_with("+-");
    return hasPlus ? text.substr(1) : text;
}

/// Answers what follows the number, all of the text when there is none.
std::string_view ReadReal(std::string_view text, double& value) {
    double read = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // from_chars also reads "inf" and "nan". They are turned away here, and `value` keeps what it
    // had.
    if (error == std::errc::invalid_argument || !std::isfinite(read)) return text;
    value = read;
    return text.substr(static_cast<std::size_t>(stop - text.data()));
}

}  // namespace

std::int64_t ParseWhole(std::string_view text) {
    text = SkipToNumber(text);
    std::int64_t value = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // A text without a number also leaves through here, with the 0 from above.
    if (error != std::errc::result_out_of_range) return value;
    return text.starts_with('-') ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

std::int32_t ParseInt(std::string_view text) {
    using Limits = std::numeric_limits<std::int32_t>;
    // ParseWhole has already stopped at the 64-bit limits, so the clamp works for any length:
    // "3000000000" gives 2147483647.
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(ParseWhole(text), Limits::min(), Limits::max()));
}

double ParseReal(std::string_view text) {
    double value = 0;
    ReadReal(SkipToNumber(text), value);
    return value;
}

bool IsNumber(std::string_view text) {
    text = SkipToNumber(text);
    double value = 0;
    const std::string_view rest = ReadReal(text, value);
    // A shorter rest means that something was read. "12 " passes, while "12x" and an empty text
    // don't.
    return rest.size() < text.size() && rest.find_first_not_of(kBlanks) == rest.npos;
}

std::vector<std::string_view> SplitList(std::string_view text) {
    std::vector<std::string_view> pieces;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find(','));
        if (!piece.empty()) pieces.push_back(piece);
        // Steps over the piece and its comma. The last piece has no comma, hence the minimum.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return pieces;
}

std::vector<std::int32_t> ParseIntList(std::string_view text) {
    std::vector<std::int32_t> numbers;
    // A piece that is no number still takes a place: "1,x,3" gives 1, 0, 3, but "1,,3" gives 1, 3.
    for (const std::string_view piece : SplitList(text)) numbers.push_back(ParseInt(piece));
    return numbers;
}

std::string ToLowerCopy(std::string_view text) {
    std::string lower(text);
    // std::tolower is undefined for negative values, which a plain char may have.
    for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return lower;
}
