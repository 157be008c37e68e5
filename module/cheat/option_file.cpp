// How the blocks of options are read from the options file.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/ini_reader.h"
#include "data/text_values.h"
#include "shell/numbers.h"

#include <algorithm>
#include <numeric>

namespace {

// Also the cap on a game type count, so "all" followed by a full list gives at most 74 entries.
constexpr int kListedGameTypes = 37;          // "all" stands for 0 to 36
// A longer text comes back empty from GetString and so does not count as "all". Its numbers are
// still read, because GetIntArray does not have this limit.
constexpr std::size_t kGameTypesLength = 64;  // of a text that may say "all"
constexpr std::size_t kMostMaps = 256;
constexpr std::size_t kMostFilters = 20;
constexpr std::size_t kMostSubCodes = 260;
constexpr std::size_t kMostPairs = 10'000;

const CIniReader& File() { return CIniReader::GetInstance(); }

// Negative counts are raised to 0 before the value becomes unsigned; otherwise -1 would turn into
// a huge number and end up as the full capacity. With a most of 256, -1 gives 0, 12 gives 12 and
// 300 gives 256.
std::size_t ToCapacity(int count, std::size_t most) { return std::min<std::size_t>(std::max(count, 0), most); }

}  // namespace

ICheckHack::~ICheckHack() = default;

// Reads the keys that all blocks share, then lets ReadKeys fill the block's own fields. The result
// is true whatever the file holds, so it does not tell a caller that keys were missing.
bool ICheckHack::Load() {
    m_nCode = GetInt("code");
    m_bActive = GetBool("active");
    m_bKickUser = GetBool("kickUser");
    m_nLimitCount = GetInt("limitCount");

    const std::vector<int> filters = GetIntArray("KickoutFilters", kMostFilters);
    m_KickoutFilters = {filters.begin(), filters.end()};
    // A -1 in the list is only a filler, so IsKickoutFiltered(-1) is false.
    m_KickoutFilters.erase(-1);

    const std::size_t count = ToCapacity(GetInt("KickSubCodeCount"), kMostSubCodes);
    if (count > 0) {
        std::vector<int> subCodes(count, -1);
        File().GetIntList(SectionName(), "KickSubCode", subCodes);
        std::vector<float> points = GetFloatArray("KickPoint", count);
        // A list of points that is too short is padded with 0. With three sub codes and the points
        // 0.5 and 1, the third sub code gets 0 and not the 100 of an unlisted one.
        points.resize(count);
        m_KickPoints.clear();
        for (std::size_t i = 0; i < count; ++i) m_KickPoints.emplace(subCodes[i], points[i]);
    }
    ReadKeys();
    return true;
}

bool ICheckHack::IsKickoutFiltered(int subCode) const { return m_KickoutFilters.contains(subCode); }

// The file holds fractions and the result is in hundredths: 0.5 gives 50. A sub code without an
// entry counts in full, as 100.
int ICheckHack::GetKickPoint(int subCode) const {
    const auto point = m_KickPoints.find(subCode);
    return point == m_KickPoints.end() ? 100 : TruncateToInt32(point->second * 100.0);
}

// ---- Values

int ICheckHack::GetInt(const char* key, int fallback) const { return File().GetInt(SectionName(), key, fallback); }

bool ICheckHack::GetBool(const char* key, bool fallback) const { return File().GetBool(SectionName(), key, fallback); }

float ICheckHack::GetFloat(const char* key, float fallback) const {
    return static_cast<float>(File().GetFloat(SectionName(), key, fallback));
}

// The fallback is in seconds like the value in the file, so 10.0f gives 10000.
std::uint32_t ICheckHack::GetMilliseconds(const char* key, float fallback) const {
    return static_cast<std::uint32_t>(TruncateToInt32(GetFloat(key, fallback) * 1000.0));
}

// A text above the capacity is dropped as a whole, not cut: with a capacity of 79, 80 characters
// give an empty string.
std::string ICheckHack::GetString(const char* key, std::size_t capacity) const {
    std::string text = File().GetString(SectionName(), key);
    return text.size() <= capacity ? text : std::string();
}

// ---- Lists

std::vector<int> ICheckHack::GetIntArray(const char* key, std::size_t capacity) const {
    std::vector<int> numbers = ParseIntList(File().GetString(SectionName(), key));
    // The minimum keeps resize from padding a short list with zeros: at a capacity of 3, five
    // numbers become three, but two stay two.
    numbers.resize(std::min(numbers.size(), capacity));
    return numbers;
}

std::vector<float> ICheckHack::GetFloatArray(const char* key, std::size_t capacity) const {
    std::vector<float> numbers(capacity);
    // The buffer starts at full capacity and shrinks to the number of values the reader reports,
    // so no unused zeros remain.
    numbers.resize(static_cast<std::size_t>(File().GetFloatList(SectionName(), key, numbers)));
    return numbers;
}

// Reads the same key twice, as text and as numbers. A text that begins with "a" or "A" gives 0 to
// 36 whatever the count says; the count limits only the numbers added after them. Thus "1,4,9"
// with a count of 2 gives 1 and 4.
std::vector<int> ICheckHack::GetGameTypes(const char* countKey, const char* key) const {
    const std::string text = GetString(key, kGameTypesLength);
    std::vector<int> types(text.starts_with('a') || text.starts_with('A') ? kListedGameTypes : 0);
    std::iota(types.begin(), types.end(), 0);
    const std::vector<int> listed = GetIntArray(key, ToCapacity(GetInt(countKey), kListedGameTypes));
    types.insert(types.end(), listed.begin(), listed.end());
    return types;
}

// Here the count limits the whole result, "all" included: "all" with a count of 5 gives 0 to 4,
// and with a count of 0 nothing.
std::vector<int> ICheckHack::GetSkippedGameTypes(const char* countKey, const char* key) const {
    std::vector<int> types = GetGameTypes(countKey, key);
    types.resize(std::min(types.size(), ToCapacity(GetInt(countKey), kListedGameTypes)));
    return types;
}

std::vector<int> ICheckHack::GetMaps(const char* countKey, const char* key) const {
    return GetIntArray(key, ToCapacity(GetInt(countKey), kMostMaps));
}

// Reads numbered keys from 1 up to and including the count. An entry with fewer than two numbers
// is passed over without ending the loop, further numbers are ignored, and the first entry wins
// when two share a first number.
std::map<int, int> ICheckHack::GetPairs(const char* countKey, std::string_view keyStart) const {
    std::map<int, int> pairs;
    const std::size_t count = ToCapacity(GetInt(countKey), kMostPairs);
    for (std::size_t i = 1; i <= count; ++i) {
        const std::vector<int> pair = GetIntArray((std::string(keyStart) + std::to_string(i)).c_str(), 2);
        if (pair.size() == 2) pairs.emplace(pair[0], pair[1]);
    }
    return pairs;
}

// ---- Questions about lists

bool CFullbag::IsSkipMatchType(int gameType) const { return Lists(m_SkipMatchTypes, gameType); }

bool CHackMgrOption::IsSkipMatchType(int gameType) const { return Lists(m_SkipMatchTypes, gameType); }

// Map -1 does not pass even if the list contains -1.
bool CEarthHackOption::IsPassMap(int map) const { return map != -1 && Lists(m_PassMapIndex, map); }

// The count works as a switch, not as a length: -1 accepts every item, 0 none, and any other value
// the eight fixed items below.
bool CEditHackOption::IsFuncItemTarget(int item) const {
    if (m_nFuncItemTargetCount == -1) return true;
    return m_nFuncItemTargetCount != 0 && IsOneOf(item, 491, 440, 485, 486, 227, 228, 570, 206);
}

// A stored -1 looks the same to the caller as a missing entry.
static int FindValue(const std::map<int, int>& values, int index) {
    const auto entry = values.find(index);
    return entry == values.end() ? -1 : entry->second;
}

int CItemAbuseOption::GetCashWeapon(int weapon) const { return FindValue(m_CashWeapon, weapon); }

int CItemAbuseOption::GetNanoCharacter(int character) const { return FindValue(m_NanoCharactor, character); }
