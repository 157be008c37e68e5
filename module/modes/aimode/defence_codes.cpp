#include "modes/aimode/defence_codes.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int kNoDefenceCode = 25;
constexpr int kNoDefenceKind = 14;

/// Codes of one kind of defence weapon: those for a buyer who has none yet begin with `first`, the others with
/// `firstOwned`. Grades count from 1; a grade without a code of its own gets the last one.
struct DefenceCodes {
    int grades;
    int first, last;
    int firstOwned, lastOwned;

    int Select(int grade, bool owned) const {
        const bool isGraded = grade >= 1 && grade <= grades;
        if (owned) return isGraded ? firstOwned + grade - 1 : lastOwned;
        return isGraded ? first + grade - 1 : last;
    }
};
constexpr DefenceCodes kSentryGunCodes[] = {{2, 0, 2, 7, 13}, {4, 0, 4, 7, 13}, {6, 0, 6, 7, 13}};  // by mode
constexpr DefenceCodes kWallCodes = {2, 16, 18, 19, 21};

int SelectSentryGunCode(int mode, bool unlocked, int grade, bool owned) {
    const bool isGradedMode = mode == 1 || mode == 2;
    const int code = kSentryGunCodes[isGradedMode ? mode : 0].Select(grade, owned);
    if (!isGradedMode || unlocked) return code;
    return owned ? (code >= 9 ? 13 : code) : std::min(code, 2);
}

struct DefenceCode {
    int kind;
    int rate;         ///< percent
    int specialRate;  ///< in the modes 11 and 12
};
constexpr DefenceCode kDefenceCodes[kNoDefenceCode] = {
    {0, 40, 40}, {0, 60, 60}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 100, 100},
    {0, 60, 60}, {0, 80, 70}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 50, 50},
    {1, 30, 50}, {2, 60, 60}, {3, 60, 50},   {3, 70, 70},   {3, 80, 80},   {3, 70, 70},   {3, 80, 80},
    {3, 60, 50}, {4, 70, 70}, {5, 100, 100}, {6, 40, 40},
};

}  // namespace

int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned) {
    switch (kind) {
        case 0: return SelectSentryGunCode(mode, unlocked, grade, owned);
        case 1: return 14;
        case 2: return 15;
        case 3: return mode == 1 || mode == 2 ? kWallCodes.Select(grade, owned) : owned ? 21 : 16;
        case 4: return 22;
        case 5: return 23;
        case 6: return 24;
        default: return kNoDefenceCode;
    }
}

int GetDefenceCodeKind(int code) {
    return code >= 0 && code < kNoDefenceCode ? kDefenceCodes[code].kind : kNoDefenceKind;
}

int GetDefenceCodeRate(int code, int placed, int mode) {
    if (code < 0 || code >= kNoDefenceCode) return 0;
    const bool isSpecial = mode == 11 || mode == 12;
    if (code == 14 && placed < 1) return kDefenceCodes[code].rate;
    return isSpecial ? kDefenceCodes[code].specialRate : kDefenceCodes[code].rate;
}

int GetDefenceMultiplier(int mode, int kind) { return (mode == 1 || mode == 2) && kind == 1 ? 2 : 1; }

int GetDefenceTypeValue(int mode, bool unlocked, int kind) {
    if (mode == 3 || mode == 4) return 7;
    const bool isGradedMode = mode == 1 || mode == 2;
    if (kind != 0) return isGradedMode && kind == 3 ? 3 : 1;
    return isGradedMode && unlocked ? (mode == 1 ? 5 : 7) : 3;
}

int MapDropBoxKind(int kind) {
    constexpr int kKinds[] = {11, 12, 13, 14, 0, 15, 16};
    return kind >= 1 && kind <= static_cast<int>(std::size(kKinds)) ? kKinds[kind - 1] : -1;
}
