/*
 * Makes a player's call name from his team's text pattern and a number drawn for his place in the
 * team. LoadCallNamePatterns reads the patterns and CallNumbers::Draw fills the numbers; Get then
 * picks one by team and place, and MakeCallName puts it into the pattern. Before the first Draw
 * the numbers are all 0.
 */
#include "modes/team/spy/call_names.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"

#include <algorithm>

namespace Spy {

namespace {

/// Has it one place for a whole number of a sensible width, and no other?
bool TakesOneNumber(std::string_view pattern) {
    constexpr std::size_t kLongestOptions = 3;
    int places = 0;
    while (true) {
        const std::size_t place = pattern.find('%');
        if (place == pattern.npos) return places == 1;
        pattern.remove_prefix(place + 1);
        const std::size_t letter = pattern.find_first_not_of("-+ #0123456789.");
        // At most three characters may stand between the sign and its letter: %02d passes, %1000d
        // doesn't. A sign without a letter gives npos, which is refused here too, before
        // pattern[letter] is read.
        if (letter > kLongestOptions) return false;
        const bool isPercent = letter == 0 && pattern[0] == '%';
        if (!isPercent && !IsOneOf(pattern[letter], 'd', 'i', 'u', 'x', 'X')) return false;
        places += !isPercent;
        pattern.remove_prefix(letter + 1);
    }
}

}  // namespace

CallNamePatterns LoadCallNamePatterns() {
    const HostTable* const names = g_pServer->GetHostTable(kCallNameTable);
    if (!names) {
        PrintLog(PrintLevel::Error, "Host table %d is missing: nobody has a call name.", kCallNameTable);
        // Both patterns are empty then, so MakeCallName gives empty names.
        return {};
    }
    const auto read = [&](int key, const char* usual) {
        const HostRow row = names->FindRowById(key);
        return row ? row.Text(1) : std::string(usual);
    };
    return {read(1, "BlackList%02d"), read(2, "GlobalRisk%02d")};
}

void CallNumbers::Draw() {
    constexpr int kHighest = 16;
    for (auto& numbers : m_Numbers) {
        for (auto next = numbers.begin(); next != numbers.end(); ++next) {
            // Draws again until no earlier place of the team has the same number. This ends
            // because the range holds more numbers than a team has places.
            do {
                *next = GetRandomInt(0, kHighest);
            } while (std::find(numbers.begin(), next, *next) != next);
        }
        for (int& number : numbers) std::swap(number, numbers[static_cast<std::size_t>(GetRandomInt(0, kNumbers - 1))]);
    }
}

int CallNumbers::Get(std::uint8_t team, int place) const {
    return place < kNumbers ? m_Numbers[team == 0 ? 0 : 1][static_cast<std::size_t>(place)] : 0;
}

std::string MakeCallName(const CallNamePatterns& patterns, std::uint8_t team, int number) {
    const std::string& pattern = patterns[team == 0 ? 0 : 1];
    return TakesOneNumber(pattern) ? FormatLogText(pattern, {ToLogValue(number)}) : pattern;
}

}  // namespace Spy
