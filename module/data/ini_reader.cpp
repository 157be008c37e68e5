/*
 * Parses settings into sections and keys in lower case and answers typed questions about them. All
 * getters go through Find, which marks the section and the key as known, even though it is const.
 * FindMistakes reports what has no mark, so it makes sense only after all readers have asked for
 * their keys. Parse replaces the earlier content and with it the marks.
 */
#include "data/ini_reader.h"

#include "data/text_values.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr std::string_view kBlanks = " \t\v\f\r\n";

std::string_view Trim(std::string_view text) {
    // In a text of blanks alone the search finds nothing, and the limit to the size then removes
    // the whole text.
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    // For an empty text the search gives npos, and npos + 1 wraps to 0, so the result is empty
    // too.
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

/// What a backslash and this letter stand for; nothing for a letter that means nothing.
std::string_view Escape(char letter) {
    // Both strings must keep the same order: "n" is at place 7 in the first, and the line feed is
    // at place 7 in the second.
    constexpr std::string_view kLetters = "\"#'\\abfnrtv";
    constexpr std::string_view kMeanings = "\"#'\\\a\b\f\n\r\t\v";
    const std::size_t place = kLetters.find(letter);
    return place == kLetters.npos ? std::string_view() : kMeanings.substr(place, 1);
}

/// What follows "=" on a line. False when a quote stays open: such a line counts for nothing.
bool ReadValue(std::string_view line, std::string& value) {
    bool quoted = false;
    std::size_t kept = 0;  // blanks behind it don't belong to the value
    for (std::size_t i = 0; i < line.size(); ++i) {
        const char c = line[i];
        if (c == '\\') {
            // An unknown letter vanishes together with its backslash, and so does a backslash at
            // the end of the line. Paths need doubled backslashes: C:\temp would give "C:", a tab
            // and "emp".
            value += Escape(++i < line.size() ? line[i] : '\0');
        } else if (c == '"' || c == '\'') {
            // Both kinds of quotes switch the same flag, so either one closes what the other
            // opened. To put a quote into a value, write a backslash before it.
            quoted = !quoted;
        } else if (!quoted && c == '#') {
            break;
        } else if (!quoted && kBlanks.find(c) != kBlanks.npos) {
            // Blanks are added for now, but "kept" isn't moved on, so they last only if something
            // follows. From " a b  # c" the value grows to "a b  " and is cut to the 3 characters
            // "a b". Blanks in quotes take the last branch and are kept.
            if (kept > 0) value += c;
            continue;
        } else {
            value += c;
        }
        kept = value.size();
    }
    value.resize(kept);
    return !quoted;
}

void Show(const std::string& section, const std::string& key, const std::string& value) {
    std::printf("[%s] %s = %s \n", section.c_str(), key.c_str(), value.c_str());
    std::printf("\t\t %s = %s \n", key.c_str(), value.c_str());
}

template <class Number, class Convert>
int ReadList(std::string_view text, std::span<Number> out, Convert convert) {
    // Without this an empty text would count as one number, because the loop takes a piece before
    // it looks for the end.
    if (text.empty()) return 0;
    std::size_t count = 0;
    // "1,2,3" with room for two numbers gives 2, and "1,2," with enough room gives 3, the last one
    // converted from an empty piece.
    for (std::size_t start = 0; start != text.npos && count < out.size(); ++count) {
        const std::size_t comma = text.find(',', start);
        // Without a further comma the length is far too large, and substr cuts it at the end of
        // the text.
        out[count] = static_cast<Number>(convert(text.substr(start, comma - start)));
        start = comma == text.npos ? comma : comma + 1;
    }
    return static_cast<int>(count);
}

}  // namespace

CIniReader& CIniReader::GetInstance() {
    static CIniReader object;
    return object;
}

void CIniReader::Parse(std::string_view text, Echo echo) {
    constexpr std::string_view kUnicodeMark = "\xEF\xBB\xBF";  // with which some editors begin a file
    Clear();
    // Left in place, the mark would stand before the first "[" and keep that section from being
    // recognised.
    if (text.starts_with(kUnicodeMark)) text.remove_prefix(kUnicodeMark.size());
    std::string section;
    for (int number = 1; !text.empty();) {
        // A line ends at either character, so "\r\n" yields an extra empty line, which is skipped
        // below.
        const std::size_t length = std::min(text.find_first_of("\r\n"), text.size());
        std::string_view line = Trim(text.substr(0, length));
        const int place = number;
        number += length < text.size() && text[length] == '\n';
        text.remove_prefix(std::min(length + 1, text.size()));
        while (line.starts_with('[') && line.find(']') != line.npos) {  // a key may follow on the same line
            const std::string_view name = Trim(line.substr(1, line.find(']') - 1));
            section = ToLowerCopy(name);
            // A section that comes again adds to the first one, which keeps its spelling and line
            // for messages.
            m_Sections.try_emplace(section, Section{.name = std::string(name), .line = place});
            line = Trim(line.substr(line.find(']') + 1));
        }
        if (line.empty() || line.starts_with('#')) continue;
        const std::size_t equals = line.find('=');
        // A line that starts with "=" has no key and is passed over without being noted as a
        // mistake.
        if (equals == 0) continue;
        std::string value;
        if (equals == line.npos) {
            m_BadLines[place] = "there is no \"=\"";
            continue;
        }
        if (!ReadValue(line.substr(equals + 1), value)) {
            m_BadLines[place] = "the quotes stay open";
            continue;
        }
        // Keys before the first header go into a section without a name. A key that is already
        // there keeps its first value, and the repeated one isn't shown either.
        const auto [entry, isNew] = m_Sections[section].values.try_emplace(
            ToLowerCopy(Trim(line.substr(0, equals))), Value{.text = std::move(value), .line = place});
        if (isNew && echo == Echo::On) Show(section, entry->first, entry->second.text);
    }
}

std::map<int, std::string> CIniReader::FindMistakes() const {
    std::map<int, std::string> mistakes = m_BadLines;
    for (const auto& [name, section] : m_Sections) {
        // Reported once for the whole section, not for each of its keys. The section without a
        // name has no header to complain about, so only its keys are checked.
        if (!section.isKnown && !name.empty()) {
            mistakes[section.line] = "there is no section [" + section.name + "]";
            continue;
        }
        for (const auto& [key, value] : section.values) {
            // An empty value counts as not set, so it is no mistake even if nobody asks for it.
            if (value.text.empty()) continue;
            if (!value.isKnown)
                mistakes[value.line] = "[" + section.name + "] doesn't read \"" + key + "\"";
            else if (value.isNoNumber)
                mistakes[value.line] = "\"" + key + "\" needs a number, not \"" + value.text + "\"";
        }
    }
    return mistakes;
}

const CIniReader::Value* CIniReader::Find(std::string_view section, std::string_view key) const {
    const auto keys = m_Sections.find(ToLowerCopy(section));
    if (keys == m_Sections.end()) return nullptr;
    // Marked before the key is looked up: asking for a missing key is enough to make the section
    // known.
    keys->second.isKnown = true;
    const auto value = keys->second.values.find(ToLowerCopy(key));
    if (value == keys->second.values.end()) return nullptr;
    value->second.isKnown = true;
    // The key is marked as known even if it is empty, but the caller gets null and so falls back
    // to its default.
    return value->second.text.empty() ? nullptr : &value->second;
}

const CIniReader::Value* CIniReader::FindNumber(std::string_view section, std::string_view key) const {
    const Value* const value = Find(section, key);
    // Only the getters for single numbers set this, so text read by GetString is never reported as
    // a bad number. The value is still converted by the caller.
    if (value) value->isNoNumber = !IsNumber(value->text);
    return value;
}

std::string CIniReader::GetString(std::string_view section, std::string_view key) const {
    const Value* const value = Find(section, key);
    return value ? value->text : std::string();
}

int CIniReader::GetInt(std::string_view section, std::string_view key, int otherwise) const {
    const Value* const value = FindNumber(section, key);
    return value ? ParseInt(value->text) : otherwise;
}

bool CIniReader::GetBool(std::string_view section, std::string_view key, bool otherwise) const {
    // The default goes through as 0 or 1, and a number other than 0 means true.
    return GetInt(section, key, otherwise) != 0;
}

double CIniReader::GetFloat(std::string_view section, std::string_view key, double otherwise) const {
    const Value* const value = FindNumber(section, key);
    return value ? ParseReal(value->text) : otherwise;
}

int CIniReader::GetIntList(std::string_view section, std::string_view key, std::span<int> out) const {
    // The text from GetString lives until the call is over, long enough for the views that
    // ReadList cuts from it. Entries of a list are not checked for being numbers.
    return ReadList(GetString(section, key), out, ParseInt);
}

int CIniReader::GetFloatList(std::string_view section, std::string_view key, std::span<float> out) const {
    return ReadList(GetString(section, key), out, ParseReal);
}
