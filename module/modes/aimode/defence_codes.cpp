/*
 * Works out shop codes, prices and limits of defence weapons by arithmetic and constant tables
 * alone. SelectDefenceCode turns a weapon kind into a code, and GetDefenceCodeKind and
 * GetDefenceCodeRate look a code up in kDefenceCodes. The tables are indexed by enum values from
 * the header, so a change to the order or numbers there must be matched here.
 */
#include "modes/aimode/defence_codes.h"

#include <iterator>

namespace {

/// Where weapons have more grades, and a player may have more claymores.
constexpr bool IsGradedMode(int mode) { return mode == kModeShipyard || mode == kModeBattleShip; }

/// Codes of one kind of defence weapon: those for a buyer who has none yet begin with `first`, the others with
/// `firstOwned`. Grades count from 1; a grade without a code of its own gets the last one.
struct DefenceCodes {
    int grades;
    int first, last;
    int firstOwned, lastOwned;

    // With 4 grades and a first code of 0, grades 1 to 4 give codes 0 to 3, and grade 5 gets the
    // last one, 4. Grade 0 or a negative one also ends at the last code, not at the first.
    int Select(int grade, bool owned) const {
        const bool isGraded = grade >= 1 && grade <= grades;
        if (owned) return isGraded ? firstOwned + grade - 1 : lastOwned;
        return isGraded ? first + grade - 1 : last;
    }
};
/// By mode; without unlocked upgrades all are like the first.
constexpr DefenceCodes kSentryCodes[] = {
    {2, kShopSentryGun, kShopSentryGun + 2, kShopSentryUpgrade, kShopLastSentryUpgrade},
    {4, kShopSentryGun, kShopSentryGun + 4, kShopSentryUpgrade, kShopLastSentryUpgrade},
    {6, kShopSentryGun, kShopLastSentryGun, kShopSentryUpgrade, kShopLastSentryUpgrade},
};
constexpr DefenceCodes kShockerCodes = {2, kShopShocker, kShopLastShocker, kShopShockerUpgrade,
                                        kShopLastShockerUpgrade};

int SelectSentryCode(int mode, bool unlocked, int grade, bool owned) {
    // The table has rows only for modes 0 to 2. The Tower and the Canyon fall back to row 0
    // because IsGradedMode rejects them.
    return kSentryCodes[IsGradedMode(mode) && unlocked ? mode : kModeBrokenStation].Select(grade, owned);
}

int SelectShockerCode(int mode, int grade, bool owned) {
    if (IsGradedMode(mode)) return kShockerCodes.Select(grade, owned);
    return owned ? kShopLastShockerUpgrade : kShopShocker;
}

struct DefenceCode {
    int kind;
    int rate;         ///< percent
    int specialRate;  ///< of the Shipyard and the BattleShip
};
// One row per ShopCode, in its order; row 14 is the claymore. A row left out would shift those
// behind it and leave a zeroed one at the end, without a compile error.
constexpr DefenceCode kDefenceCodes[kShopNothing] = {
    {0, 40, 40}, {0, 60, 60}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 100, 100},
    {0, 60, 60}, {0, 80, 70}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 50, 50},
    {1, 30, 50}, {2, 60, 60}, {3, 60, 50},   {3, 70, 70},   {3, 80, 80},   {3, 70, 70},   {3, 80, 80},
    {3, 60, 50}, {4, 70, 70}, {5, 100, 100}, {6, 40, 40},
};

}  // namespace

int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned) {
    switch (kind) {
        case kDefenceSentryGun: return SelectSentryCode(mode, unlocked, grade, owned);
        case kDefenceAutoClaymore: return kShopClaymore;
        case kDefenceAirStrike: return kShopAirStrike;
        case kDefencePlasmaShocker: return SelectShockerCode(mode, grade, owned);
        case kDefenceHealingBase: return kShopHealingBase;
        case kDefenceRideTower: return kShopRideTower;
        case kDefenceLightningRod: return kShopLightningRod;
        default: return kShopNothing;
    }
}

int GetDefenceCodeKind(int code) { return code >= 0 && code < kShopNothing ? kDefenceCodes[code].kind : kDefenceNone; }

int GetDefenceCodeRate(int code, int placed, int prices) {
    if (code < 0 || code >= kShopNothing) return 0;
    const bool isSpecial = prices == kShipyardPrices || prices == kBattleShipPrices;
    // The first claymore costs 30 percent under every price list; with one placed, the Shipyard
    // and BattleShip lists ask 50.
    if (code == kShopClaymore && placed < 1) return kDefenceCodes[code].rate;
    return isSpecial ? kDefenceCodes[code].specialRate : kDefenceCodes[code].rate;
}

int GetDefenceMultiplier(int mode, int kind) { return IsGradedMode(mode) && kind == kDefenceAutoClaymore ? 2 : 1; }

int GetDefenceTypeValue(int mode, bool unlocked, int kind) {
    if (mode == kModeTower || mode == kModeCanyon) return 7;
    if (kind != kDefenceSentryGun) return IsGradedMode(mode) && kind == kDefencePlasmaShocker ? 3 : 1;
    // These limits are one above the grades of the matching kSentryCodes row: 3, 5 and 7 for 2, 4
    // and 6, as the highest grade uses the last code.
    return IsGradedMode(mode) && unlocked ? (mode == kModeShipyard ? 5 : 7) : 3;
}

int MapDropBoxKind(int kind) {
    constexpr int kKinds[] = {11, 12, 13, 14, 0, 15, 16};
    // Kind 5 maps to 0, a valid result, so callers have to compare with -1.
    return kind >= 1 && kind <= static_cast<int>(std::size(kKinds)) ? kKinds[kind - 1] : -1;
}
