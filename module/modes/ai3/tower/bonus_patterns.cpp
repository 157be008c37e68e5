/*
 * Reads the numbered patterns of the bonus stage from the scripts and hands them out by number,
 * from 1. Each load replaces the whole set, so a pointer from GetBonusRoundPattern is good only
 * until the next one. The count may be higher than the number of patterns held, since numbers
 * without a script value are skipped but still counted.
 */
#include "modes/ai3/tower/bonus_patterns.h"

#include "modes/ai3/script_rows.h"
#include "script/script_host.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace {

std::map<int, std::vector<int>> s_Patterns;
int s_nPatterns = 0;

}  // namespace

void LoadBonusRoundPatterns() {
    constexpr int kMostPatterns = 100;
    constexpr std::size_t kMostNodes = 101;
    int count = 0;
    ReadScriptValues({{"AI3_RiveRariv_BonusRound_MaxPattern", &count}});
    // Bounds the loop below: a count of 250 becomes 100, a negative one 0.
    s_nPatterns = std::clamp(count, 0, kMostPatterns);
    s_Patterns.clear();
    for (int number = 1; number <= s_nPatterns; ++number) {
        const std::string name = "AI3_RiveRariv_BonusRound_Pattern" + std::to_string(number);
        if (!HasScriptValue(name)) continue;  // the count may be beyond all sense
        std::vector<std::string> nodes = ReadScriptRow(name);
        if (nodes.size() > kMostNodes) nodes.resize(kMostNodes);
        // Text that is no number becomes 0. A row without nodes gets no entry, as the entry is
        // made with its first node.
        for (const std::string& node : nodes) s_Patterns[number].push_back(std::atoi(node.c_str()));
    }
}

// Null for a number without a pattern, even one within the count, so callers have to check.
const std::vector<int>* GetBonusRoundPattern(int number) {
    const auto pattern = s_Patterns.find(number);
    return pattern == s_Patterns.end() ? nullptr : &pattern->second;
}

int GetBonusRoundPatternCount() { return s_nPatterns; }
