/*
 * Cuts text into lines of words and reads numbers out of the words. SplitLines hands each line to
 * SplitWords and keeps those that have words, with their number in the file. The readers of
 * TextFile then check single words and report through Fail, so that their errors carry file and
 * line.
 */
#include "host/text_file.h"

#include <charconv>
#include <cmath>

namespace host {

namespace {

// With the carriage return among the blanks, lines that end in one read the same as others.
constexpr bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\r'; }

std::vector<std::string> SplitWords(std::string_view line, std::string_view file, int number) {
    std::vector<std::string> words;
    bool inWord = false, quoted = false;
    for (const char c : line) {
        if (!quoted && (IsBlank(c) || c == '#')) {
            if (c == '#') break;
            inWord = false;
            continue;
        }
        // Begins the word before the quote is looked at, so that "" makes an empty word. Quotes
        // only switch the meaning of blanks and #: a"b c"d is the single word ab cd.
        if (!inWord) words.emplace_back();
        inWord = true;
        if (c == '"')
            quoted = !quoted;
        else
            words.back() += c;
    }
    if (quoted) throw TextFileError(file, number, "a double quote is opened and not closed");
    return words;
}

template <class Number>
bool ReadWhole(std::string_view word, Number& out) {
    const char* end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, out);
    // The whole word must be used up: 12x stops at x and is refused, as is a number too large for
    // the type.
    return error == std::errc() && stop == end;
}

}  // namespace

std::string AtLine(std::string_view file, int line, std::string_view message) {
    return std::string(file) + ":" + std::to_string(line) + ": " + std::string(message);
}

TextFileError::TextFileError(std::string_view file, int line, std::string_view message)
    : std::runtime_error(AtLine(file, line, message)) {}

std::vector<TextLine> SplitLines(std::string_view text, std::string_view file) {
    std::vector<TextLine> lines;
    if (text.starts_with(kUnicodeMark)) text.remove_prefix(kUnicodeMark.size());
    for (int number = 1; !text.empty(); ++number) {
        const std::string_view line = text.substr(0, text.find('\n'));
        // The last line may have no newline to skip.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        std::vector<std::string> words = SplitWords(line, file, number);
        if (!words.empty()) lines.push_back({number, IsBlank(line.front()), std::move(words)});
    }
    return lines;
}

float TextFile::Real(const TextLine& line, std::string_view word) const {
    float value = 0;
    // from_chars also accepts inf and nan, which the second test refuses.
    if (!ReadWhole(word, value) || !std::isfinite(value)) Fail(line, "\"" + std::string(word) + "\" is no number");
    return value;
}

std::int32_t TextFile::Int(const TextLine& line, std::string_view word) const {
    std::int32_t value = 0;
    if (!ReadWhole(word, value)) Fail(line, "\"" + std::string(word) + "\" is no whole number");
    return value;
}

LTVector TextFile::Vector(const TextLine& line, std::size_t firstWord) const {
    if (line.words.size() < firstWord + 3) Fail(line, "three numbers are needed");
    return {Real(line, line.words[firstWord]), Real(line, line.words[firstWord + 1]),
            Real(line, line.words[firstWord + 2])};
}

void TextFile::ExpectWords(const TextLine& line, std::size_t count, std::string_view form) const {
    if (line.words.size() != count) Fail(line, "expected: " + std::string(form));
}

}  // namespace host
