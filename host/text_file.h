// The lines of the engine's text files, and the errors that name file and line. All of them follow the same rules: "#"
// begins a comment, blanks separate words, and a word with blanks, "#" or nothing in it stands in double quotes.
#pragma once

#include "engine/types.h"

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace host {

/// Bad input. Its text reads "FILE:LINE: what is wrong".
class TextFileError : public std::runtime_error {
public:
    TextFileError(std::string_view file, int line, std::string_view message);
};

/// "FILE:LINE: message", also for warnings.
std::string AtLine(std::string_view file, int line, std::string_view message);

struct TextLine {
    int number = 0;  ///< the first line of a file is 1
    bool indented = false;
    std::vector<std::string> words;  ///< at least one
};

/// With which some editors begin a file.
inline constexpr std::string_view kUnicodeMark = "\xEF\xBB\xBF";

/// Leaves out empty lines and comments.
std::vector<TextLine> SplitLines(std::string_view text, std::string_view file);

/// One of the engine's text files with its name, for readers that take line after line apart.
struct TextFile {
    std::string name;
    std::vector<TextLine> lines;

    TextFile(std::string_view text, std::string_view fileName) : name(fileName), lines(SplitLines(text, fileName)) {}

    [[noreturn]] void Fail(const TextLine& line, std::string_view message) const {
        throw TextFileError(name, line.number, message);
    }

    // Each fails unless the whole word is such a number.
    float Real(const TextLine& line, std::string_view word) const;
    std::int32_t Int(const TextLine& line, std::string_view word) const;
    LTVector Vector(const TextLine& line, std::size_t firstWord) const;

    /// `form` shows how such a line is written.
    void ExpectWords(const TextLine& line, std::size_t count, std::string_view form) const;
};

}  // namespace host
