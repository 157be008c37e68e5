/*
 * Fills printf-like formats with typed values. AppendLogText walks through the format, ReadPlace
 * cuts out each place, and AppendValue picks the way to show the value by its real type as well as
 * by the letter, so a wrong letter never makes snprintf read an argument of another type. Common
 * cases avoid snprintf; the others go through Print.
 */
#include "shell/log.h"

#include "shell/globals.h"
#include "shell/numbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>

namespace {

/// One place for a value: '%', flags, width and precision, length, and the letter that says how it is shown.
struct Place {
    std::string_view options;  ///< with the '%'
    char letter = 0;           ///< 0 when the text ends too early
    std::size_t length = 0;
};

// The text must begin with '%'. Length letters are skipped and left out of the options, because
// the callers add the one that fits their value: "%-8I64d" gives the options "%-8", the letter 'd'
// and length 7.
Place ReadPlace(std::string_view text) {
    if (text.size() > 1 && IsOneOf(text[1], 'd', 's')) return {text.substr(0, 1), text[1], 2};  // nearly all
    const std::size_t length = std::min(text.find_first_not_of("-+ #0123456789.", 1), text.size());
    const std::size_t wide = text.substr(length).starts_with("I64") ? length + 3 : length;
    const std::size_t letter = std::min(text.find_first_not_of("hlzjt", wide), text.size());
    if (letter == text.size()) return {{}, 0, text.size()};
    return {text.substr(0, length), text[letter], letter + 1};
}

// snprintf returns the full length even when it cuts the text off. With 100 characters, the first
// call leaves 63 usable ones, so the string grows to 100 and is printed again in place; the last
// zero falls on the string's own terminator. A failed call counts as length 0.
template <class T>
void Print(std::string& text, std::string_view options, std::string_view kind, T value) {
    const std::string format = std::string(options).append(kind);
    std::array<char, 64> shown;
    const int length = std::max(std::snprintf(shown.data(), shown.size(), format.c_str(), value), 0);
    const std::size_t end = text.size();
    text.append(shown.data(), std::min<std::size_t>(length, shown.size() - 1));
    if (text.size() == end + length) return;
    text.resize(end + length);
    std::snprintf(text.data() + end, length + 1, format.c_str(), value);
}

void AppendText(std::string& text, const Place& place, std::string_view value) {
    // Ends the text where "%s" would, so both branches below show the same characters. The copy
    // further down supplies the terminator that a string_view may lack.
    value = value.substr(0, value.find('\0'));
    if (place.letter == 's' && place.options != "%")
        Print(text, place.options, "s", std::string(value).c_str());
    else
        text += value;
}

void AppendNumber(std::string& text, const Place& place, long long number) {
    if (place.letter == 'x') return Print(text, place.options, "llx", number);
    if (place.letter == 'X') return Print(text, place.options, "llX", number);
    if (place.options != "%") return Print(text, place.options, "lld", number);
    // The longest 64-bit number takes 20 characters with its sign, so this cannot run out of room.
    std::array<char, 24> digits;
    const char* const end = std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr;
    text.append(digits.data(), static_cast<std::size_t>(end - digits.data()));
}

/// The usual ways to show a position, without snprintf: it takes longer than all else that a line needs.
bool AppendPlainReal(std::string& text, const Place& place, double value) {
    constexpr int kUsualDigits = 6;
    const std::string_view digits = place.options.substr(1);
    const bool isPlain =
        digits.empty() || (digits.size() == 2 && digits[0] == '.' && digits[1] >= '0' && digits[1] <= '9');
    if (place.letter != 'f' || !isPlain) return false;
    std::array<char, 64> shown;
    const auto [end, error] = std::to_chars(shown.data(), shown.data() + shown.size(), value, std::chars_format::fixed,
                                            digits.empty() ? kUsualDigits : digits[1] - '0');
    // A huge value does not fit into 64 characters. Nothing has been appended yet, so the caller
    // can still use Print.
    if (error != std::errc()) return false;
    text.append(shown.data(), end);
    return true;
}

// Whole numbers become real ones for a place like "%.1f", so 3 shows as 3.0. A real number at "%s"
// is shown with "%g"; at other letters for whole numbers it is truncated first.
void AppendValue(std::string& text, const Place& place, const LogValue& value) {
    if (const auto* words = std::get_if<std::string_view>(&value)) return AppendText(text, place, *words);
    const auto* const whole = std::get_if<std::int64_t>(&value);
    const double real = whole ? static_cast<double>(*whole) : std::get<double>(value);
    if (AppendPlainReal(text, place, real)) return;
    if (std::string_view("fFeEgG").find(place.letter) != std::string_view::npos)
        Print(text, place.options, {&place.letter, 1}, real);
    else if (place.letter == 's' && !whole)
        Print(text, "%", "g", real);
    else
        AppendNumber(text, place, whole ? *whole : TruncateToInt32(real));
}

// "%%" uses up no value. A place without a value vanishes, and values left over are ignored. Each
// place takes at least its '%' off the format, so the loop ends.
void AppendLogText(std::string& text, std::string_view format, std::initializer_list<LogValue> values) {
    const LogValue* next = values.begin();
    while (!format.empty()) {
        const std::size_t plain = std::min(format.find('%'), format.size());
        text += format.substr(0, plain);
        format.remove_prefix(plain);
        if (format.empty()) break;

        const Place place = ReadPlace(format);
        format.remove_prefix(place.length);
        if (place.letter == '%')
            text += '%';
        else if (place.letter != 0 && next != values.end())
            AppendValue(text, place, *next++);
    }
}

}  // namespace

std::string FormatLogText(std::string_view format, std::initializer_list<LogValue> values) {
    std::string text;
    AppendLogText(text, format, values);
    return text;
}

// Needs g_pServer, unlike FormatLogText. All calls share the one buffer, so the text handed to
// Print holds only until the next line.
void PrintLogText(PrintLevel level, std::string_view format, std::initializer_list<LogValue> values) {
    static std::string text;  // keeps its memory: lines are also printed while a match runs
    text.clear();
    AppendLogText(text, format, values);
    g_pServer->Print(level, text);
}
