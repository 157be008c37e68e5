#include "data/ini_reader.h"

#include "data/text_values.h"

#include <algorithm>

namespace {

constexpr std::string_view kBlanks = " \t\v\f\r\n";

std::string_view Trim(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

/// What a backslash and this letter stand for; nothing for a letter that means nothing.
std::string_view Escape(char letter) {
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
            value += Escape(++i < line.size() ? line[i] : '\0');
        } else if (c == '"' || c == '\'') {
            quoted = !quoted;
        } else if (!quoted && c == '#') {
            break;
        } else if (!quoted && kBlanks.find(c) != kBlanks.npos) {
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

template <class Number, class Convert>
int ReadList(std::string_view text, std::span<Number> out, Convert convert) {
    if (text.empty()) return 0;
    std::size_t count = 0;
    for (std::size_t start = 0; start != text.npos && count < out.size(); ++count) {
        const std::size_t comma = text.find(',', start);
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

void CIniReader::Parse(std::string_view text) {
    Clear();
    std::string section;
    while (!text.empty()) {
        const std::size_t length = std::min(text.find_first_of("\r\n"), text.size());
        std::string_view line = Trim(text.substr(0, length));
        text.remove_prefix(std::min(length + 1, text.size()));
        while (line.starts_with('[') && line.find(']') != line.npos) {  // a key may follow on the same line
            section = ToLowerCopy(Trim(line.substr(1, line.find(']') - 1)));
            line = Trim(line.substr(line.find(']') + 1));
        }
        const std::size_t equals = line.find('=');
        if (line.starts_with('#') || equals == 0 || equals == line.npos) continue;
        std::string value;
        if (ReadValue(line.substr(equals + 1), value)) {
            m_Sections[section].emplace(ToLowerCopy(Trim(line.substr(0, equals))), std::move(value));
        }
    }
}

std::string CIniReader::GetString(std::string_view section, std::string_view key) const {
    const auto keys = m_Sections.find(ToLowerCopy(section));
    if (keys == m_Sections.end()) return {};
    const auto value = keys->second.find(ToLowerCopy(key));
    return value == keys->second.end() ? std::string() : value->second;
}

int CIniReader::GetInt(std::string_view section, std::string_view key, int otherwise) const {
    const std::string value = GetString(section, key);
    return value.empty() ? otherwise : ParseInt(value);
}

bool CIniReader::GetBool(std::string_view section, std::string_view key, bool otherwise) const {
    return GetInt(section, key, otherwise) != 0;
}

double CIniReader::GetFloat(std::string_view section, std::string_view key, double otherwise) const {
    const std::string value = GetString(section, key);
    return value.empty() ? otherwise : ParseReal(value);
}

int CIniReader::GetIntList(std::string_view section, std::string_view key, std::span<int> out) const {
    return ReadList(GetString(section, key), out, ParseInt);
}

int CIniReader::GetFloatList(std::string_view section, std::string_view key, std::span<float> out) const {
    return ReadList(GetString(section, key), out, ParseReal);
}
