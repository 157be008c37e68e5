/*
 * Answers questions about an object's class and kind, looks for ground with rays, and converts
 * times, colours and texts. The class questions end in IsKindOf with a ClassDef that static
 * storage remembers, which saves the server repeated searches by name. Ground is found through
 * CastDown, and Trim is put together from its two halves. g_pServer has to be set before the class
 * questions and the rays are used.
 */
#include "shell/utils.h"

#include "data/ep_bute.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"

#include <algorithm>
#include <array>
#include <cstdarg>
#include <cstdio>
#include <string>
#include <vector>

namespace {

// A carriage return isn't among them, so "a\r\n" is trimmed to "a\r".
constexpr std::string_view kBlanks = " \t\v\n";

constexpr std::array<std::uint16_t, 256> kCrc16Table = [] {
    std::array<std::uint16_t, 256> table{};
    for (unsigned n = 0; n < table.size(); ++n) {
        unsigned value = n << 8;
        // Bit 15 decides before the shift whether the polynomial goes in; what moves above bit 15
        // is cut off by the cast below. For n = 1 seven shifts lead from 0x100 to 0x8000, and the
        // eighth leaves 0x8005.
        for (int bit = 0; bit < 8; ++bit) value = value & 0x8000 ? value << 1 ^ 0x8005 : value << 1;
        table[n] = static_cast<std::uint16_t>(value);
    }
    return table;
}();

bool IsKindOf(HOBJECT object, const ClassDef* objectClass) {
    // A class that wasn't found is null here and matches no object.
    return objectClass && g_pServer->IsKindOf(object, objectClass);
}

/// The name of a class as an argument of a template.
template <std::size_t kSize>
struct ClassName {
    consteval ClassName(const char (&name)[kSize]) { std::copy_n(name, kSize, text); }
    // It has to be public: a type whose values are template arguments may have no private members.
    char text[kSize];
};

/// These questions are asked all the time, so that each looks its classes up only once.
template <ClassName... names>
bool IsOneOfClasses(HOBJECT object) {
    // There is one array for each list of names, filled at the first question. A class the server
    // can't find at that moment stays null for good, so the first question must not come too
    // early.
    static const std::array classes{g_pServer->FindClass(names.text)...};
    return std::ranges::any_of(classes, [=](const ClassDef* one) { return IsKindOf(object, one); });
}

}  // namespace

std::uint32_t ToMilliseconds(double seconds) {
    // The cut at 0 comes before the cast, since -1 would otherwise turn into 4294967295. 1.2345
    // seconds give 1234.
    return static_cast<std::uint32_t>(std::max(TruncateToInt32(seconds * 1000), 0));
}

bool IsSubZoneGameType() { return IsSubZoneGameTypeNumber(GetGameType()); }

std::uint8_t GetTeamOfSlot(int gameType, std::uint8_t team) {
    // The comparison itself is the answer: of sixteen slots 0 to 7 give 0, and 8 to 15 give 1.
    return IsSlotTeamGameType(gameType) ? team >= kMaxPlayers / 2 : team;
}

bool IsObjectOfClass(std::string_view className, HOBJECT object) {
    static std::vector<std::pair<std::string, const ClassDef*>> s_Known;  // few, and asked for all the time
    for (const auto& [name, known] : s_Known)
        if (name == className) return IsKindOf(object, known);
    const ClassDef* const found = g_pServer->FindClass(className);
    // Failures aren't remembered, unlike in IsOneOfClasses, so a name that is unknown now is
    // looked up again next time.
    if (found) s_Known.emplace_back(className, found);
    return IsKindOf(object, found);
}

bool IsDoorObject(HOBJECT object) { return IsOneOfClasses<"Door">(object); }
bool IsBreakableObject(HOBJECT object) { return IsOneOfClasses<"Breakable">(object); }
bool IsCharacterObject(HOBJECT object) { return IsOneOfClasses<"CCharacter">(object); }
bool IsPlayerObject(HOBJECT object) { return IsOneOfClasses<"CPlayerObj">(object); }
bool IsAIServerObject(HOBJECT object) { return IsOneOfClasses<"AIServerObject">(object); }
bool IsAIFlyNode(HOBJECT object) { return IsOneOfClasses<"AIFlyNode">(object); }
bool IsWaveStructure(HOBJECT object) {
    return IsOneOfClasses<"Wave_BaseCamp", "Wave_Tower", "Wave_OneWayTower", "Wave_HummerTower",
                          "Wave_OneWayHummerTower">(object);
}

bool HasObjectKindFlags(std::uint32_t mask, HOBJECT object) {
    // An empty mask is true for every object.
    return (g_pCommon->Flags(object, FlagWord::Kind) & mask) == mask;
}

TargetKind GetObjectKind(HOBJECT object) {
    constexpr std::pair<ObjectKind, TargetKind> kKinds[] = {
        {kKindPlacedWeapon, kTargetTower}, {kKindPlayer, kTargetPlayer},   {kKindMonster, kTargetMonster},
        {kKindCore, kTargetCore},          {kKindRideTower, kTargetTower},
    };
    // The order of the table decides when an object has several kinds: a placed weapon that is
    // also a monster counts as a tower.
    for (const auto& [flag, kind] : kKinds)
        if (HasObjectKindFlags(flag, object)) return kind;
    return kTargetOther;
}

bool IsSpecialFireType(int fireType) { return IsOneOf(fireType, 4, 5, 6, 12, 14, 15, 17); }
bool IsSpecialWeaponSlotKind(int kind) { return IsOneOf(kind, 2, 4, 6); }
const std::int32_t* GetEPModeBlock() { return GetEPSection(EPSection::AIMatch); }

int GetCurrentMapIndex() { return g_pSShell ? g_pSShell->m_nMapIndex : -1; }
LTVector GetShellMapOffset() { return g_pSShell ? g_pSShell->m_vMapOffset : LTVector{}; }

HOBJECT FindFirstObject(std::string_view name) {
    const std::vector<HOBJECT> found = g_pServer->FindObjects(name);
    return found.empty() ? HOBJECT{} : found.front();
}

std::optional<CastHit> CastDown(const LTVector& point, float height, std::uint32_t flags, const ObjectFilter& stops) {
    return g_pServer->CastRay(point + LTVector{0, height, 0}, {0, -1, 0}, flags, stops);
}

std::optional<LTVector> FindGround(const LTVector& point) {
    if (const auto hit = CastDown(point, 0, kCastIgnoreNonSolid, RayFilterObjectType2)) return hit->point;
    // Now objects count too, and the start moves up step by step in case the point lies below the
    // ground. If nothing is under a point 150 below the floor, the starts at 0 and 100 miss and
    // the one at 200 hits. Lower starts go first, so that a higher floor isn't taken needlessly.
    for (const float height : {0.0f, 100.0f, 200.0f, 300.0f})
        if (const auto hit = CastDown(point, height, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2))
            return hit->point;
    return {};
}

LTVector FindGroundBelow(const LTVector& point) { return FindGround(point).value_or(point); }

std::uint16_t PackRGB565(const LTVector& color) {
    const int red = TruncateToInt32(color.x), green = TruncateToInt32(color.y), blue = TruncateToInt32(color.z);
    // Keeps the upper 5, 6 and 5 bits: (255, 128, 64) becomes 0xF800 | 0x0400 | 0x0008 = 0xFC08.
    // Bits above 255 are masked away, so a red of 256 counts as 0.
    return static_cast<std::uint16_t>((red & 0xF8) << 8 | (green & 0xFC) << 3 | (blue >> 3 & 0x1F));
}

LTVector UnpackRGB565(std::uint16_t color) {
    // The bits lost in packing come back as 0: 0xFC08 gives (248, 128, 64), and white gives (248,
    // 252, 248).
    return {static_cast<float>(color >> 8 & 0xF8), static_cast<float>(color >> 3 & 0xFC),
            static_cast<float>((color & 0x1F) * 8)};
}

std::string FormatString(const char* format, ...) {
    std::array<char, 512> text{};
    std::va_list values;
    va_start(values, format);
    // Cuts what doesn't fit and still ends the text with a zero, which the returned string relies
    // on to find its length.
    std::vsnprintf(text.data(), text.size(), format, values);
    va_end(values);
    return text.data();
}

// The answer is a view into the caller's characters, which must outlive it.
std::string_view TrimLeft(std::string_view text) {
    const std::size_t first = text.find_first_not_of(kBlanks);
    return first == text.npos ? text : text.substr(first);
}

std::string_view TrimRight(std::string_view text) {
    const std::size_t last = text.find_last_not_of(kBlanks);
    return last == text.npos ? text : text.substr(0, last + 1);
}

std::string_view Trim(std::string_view text) { return TrimLeft(TrimRight(text)); }

// Has to be called again after m_Text has changed, as nothing else here renews the hash.
void HashedName::ComputeHash() {
    m_nHash = 0;
    for (const char c : m_Text) {
        // Only a to z are folded, whatever the locale. The cast makes bytes from 0x80 on negative
        // on every platform, so that the hash doesn't depend on the sign of char. "ab" gives 65 *
        // 31 + 66 = 2081.
        const int upper = c >= 'a' && c <= 'z' ? c - 'a' + 'A' : static_cast<signed char>(c);
        m_nHash = m_nHash * 31 + static_cast<std::uint32_t>(upper);
    }
}

std::uint16_t UpdateCrc16(std::uint16_t crc, std::span<const std::byte> bytes) {
    // The index stays within 0 to 255, as both sides of the xor are one byte. Data may come in
    // pieces: the answer for one is the `crc` for the next, and an empty piece changes nothing.
    for (const std::byte byte : bytes)
        crc = static_cast<std::uint16_t>(crc << 8 ^ kCrc16Table[crc >> 8 ^ std::to_integer<unsigned>(byte)]);
    return crc;
}
