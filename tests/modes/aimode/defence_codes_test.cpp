/*
 * Checks the functions that turn a choice in the defence shop into a code, and a code into its
 * kind, its price and its type value. They are called with plain numbers, so no match is needed.
 */
#include "modes/aimode/defence_codes.h"

#include <gtest/gtest.h>

TEST(DefenceCodes, TheShopOfTheDefenceMaps) {
    struct Case {
        int mode;
        bool unlocked;
        int kind, grade;
        bool owned;
        int code;
    };
    // The columns are those of Case, with the expected code last. In mode 0, for example, a locked
    // item of grade 3 that isn't owned gives 2, while one of grade 2 that is owned gives 8
    // although it is locked too. A failure prints the two codes but not the row.
    for (const Case& c : {Case{0, true, 0, 1, false, 0},
                          {0, false, 0, 3, false, 2},
                          {0, false, 0, 2, true, 8},
                          {1, false, 0, 3, true, 13},
                          {1, false, 0, 4, false, 2},
                          {1, true, 0, 4, true, 10},
                          {2, true, 0, 9, false, 6},
                          {2, false, 0, 2, true, 8},
                          {2, true, 0, 6, true, 12},
                          {1, true, 3, 2, true, 20},
                          {3, true, 3, 2, true, 21},
                          {0, true, 7, 1, false, 25}})
        EXPECT_EQ(SelectDefenceCode(c.mode, c.unlocked, c.kind, c.grade, c.owned), c.code);

    EXPECT_EQ(GetDefenceCodeKind(kShopLastShockerUpgrade), kDefencePlasmaShocker);
    EXPECT_EQ(GetDefenceCodeKind(kShopNothing), kDefenceNone);
    EXPECT_EQ(GetDefenceCodeRate(kShopClaymore, 0, kShipyardPrices), 30);
    // The price depends on the list as well: the claymore costs 30 in the shipyard and 50 here.
    EXPECT_EQ(GetDefenceCodeRate(kShopClaymore, 1, kBattleShipPrices), 50);
    EXPECT_EQ(GetDefenceCodeRate(8, 1, kUsualPrices), 80);
    // The type value depends on the map too, so both modes are tried.
    EXPECT_EQ(GetDefenceTypeValue(kModeBattleShip, true, kDefenceSentryGun), 7);
    EXPECT_EQ(GetDefenceTypeValue(kModeShipyard, true, kDefencePlasmaShocker), 3);
}
