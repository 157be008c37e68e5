#include "modes/team/spy/call_names.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"

#include <algorithm>

namespace Spy {

namespace {

/// Has it one place for a whole number, and no other?
bool TakesOneNumber(std::string_view pattern) {
    int places = 0;
    while (true) {
        const std::size_t place = pattern.find('%');
        if (place == pattern.npos) return places == 1;
        pattern.remove_prefix(place + 1);
        const std::size_t letter = pattern.find_first_not_of("-+ 0123456789");
        if (letter == pattern.npos) return false;
        const bool isPercent = letter == 0 && pattern[0] == '%';
        if (!isPercent && !IsOneOf(pattern[letter], 'd', 'i', 'u', 'x', 'X')) return false;
        places += !isPercent;
        pattern.remove_prefix(letter + 1);
    }
}

}  // namespace

CallNamePatterns LoadCallNamePatterns() {
    const HostTable* const names = g_pServer->GetHostTable(kCallNameTable);
    if (!names) return {};
    const auto read = [&](int key, const char* usual) {
        const HostRow row = names->FindRowById(key);
        return row ? row.Text(1) : std::string(usual);
    };
    return {read(1, "BlackList%02d"), read(2, "GlobalRisk%02d")};
}

void CallNumbers::Draw() {
    constexpr int kHighest = 16;
    for (auto& numbers : m_Numbers) {
        const auto isTaken = [&](std::size_t count) {
            return std::find(numbers.begin(), numbers.begin() + count, numbers[count]) != numbers.begin() + count;
        };
        for (std::size_t i = 0; i < numbers.size(); ++i) do {
                numbers[i] = GetRandomInt(0, kHighest);
            } while (isTaken(i));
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
