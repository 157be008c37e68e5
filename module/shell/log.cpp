#include "shell/log.h"

#include "shell/globals.h"
#include "shell/numbers.h"

#include <algorithm>
#include <cstdio>

namespace {

/// One place for a value: '%', flags, width and precision, length, and the letter that says how it is shown.
struct Place {
    std::string options;  ///< with the '%'
    char letter = 0;      ///< 0 when the text ends too early
    std::size_t length = 0;
};

Place ReadPlace(std::string_view text) {
    const std::size_t length = std::min(text.find_first_not_of("-+ #0123456789.", 1), text.size());
    const std::size_t wide = text.substr(length).starts_with("I64") ? length + 3 : length;
    const std::size_t letter = std::min(text.find_first_not_of("hlzjt", wide), text.size());
    if (letter == text.size()) return {{}, 0, text.size()};
    return {std::string(text.substr(0, length)), text[letter], letter + 1};
}

template <class T>
std::string Print(const std::string& format, T value) {
    std::string text(std::snprintf(nullptr, 0, format.c_str(), value), '\0');
    std::snprintf(text.data(), text.size() + 1, format.c_str(), value);
    return text;
}

std::string ShowValue(const Place& place, const LogValue& value) {
    if (const auto* text = std::get_if<std::string_view>(&value))
        return Print(place.letter == 's' ? place.options + "s" : "%s", std::string(*text).c_str());

    const auto* const whole = std::get_if<std::int64_t>(&value);
    const double real = whole ? static_cast<double>(*whole) : std::get<double>(value);
    if (std::string_view("fFeEgG").find(place.letter) != std::string_view::npos)
        return Print(place.options + place.letter, real);
    if (place.letter == 's' && !whole) return Print("%g", real);

    const long long number = whole ? *whole : TruncateToInt32(real);
    const bool isHex = place.letter == 'x' || place.letter == 'X';
    return Print(place.options + "ll" + (isHex ? place.letter : 'd'), number);
}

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
            text += ShowValue(place, *next++);
    }
}

}  // namespace

std::string FormatLogText(std::string_view format, std::initializer_list<LogValue> values) {
    std::string text;
    AppendLogText(text, format, values);
    return text;
}

void PrintLogText(PrintLevel level, std::string_view format, std::initializer_list<LogValue> values) {
    static std::string text;  // keeps its memory: lines are also printed while a match runs
    text.clear();
    AppendLogText(text, format, values);
    g_pServer->Print(level, text);
}
