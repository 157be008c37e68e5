/*
 * Searches small host tables that are written out in the tests: item abilities, replacements of
 * weapons and changes of health, plus the keys of stage rows. The functions get a table or a row
 * and keep nothing between calls, so a table has to live only as long as the search that uses it.
 */
#include "data/table_searches.h"

#include "host/host_tables.h"

#include <gtest/gtest.h>

using host::ParseHostTable;

namespace {

TEST(TableSearches, FindItemAbilitiesByWhatTheRowAsksFor) {
    const HostTable table = ParseHostTable(
        "id:i a:i b:i c:i d:i unused:i level:i\n"
        "5 1 1 3 0 0 7\n"
        "5 1 1 -1 2 0 0\n"
        "5 2 1 -1 0 0 1\n",
        "abilities");
    const auto find = [&](int id, int a, int b, int c, int d, int level) {
        const HostRow row = FindRowMatch(&table, id, a, b, c, d, level);
        // Puts a and level into one number, 1 * 100 + 7 = 107, since the first two rows differ in
        // level but not in a.
        return row ? row.Int("a") * 100 + row.Int("level") : -1;
    };
    EXPECT_EQ(find(5, 1, 1, 3, 0, 9), 107);  // levels above 7 count as 7
    EXPECT_EQ(find(5, 1, 1, 4, 2, 9), 100);  // -1 in a row fits every weapon class
    // The second row fits class 4 but asks for 2 in column d, and 3 was given.
    EXPECT_EQ(find(5, 1, 1, 4, 3, 9), -1);
    EXPECT_EQ(find(5, 0, 0, -1, 3, 1), 201);  // and 0 asks for nothing
    EXPECT_EQ(find(0, 0, 0, -1, 0, 0), -1);
    EXPECT_FALSE(FindRowMatch(nullptr, 5, 0, 0, -1, 0, 0));
}

TEST(TableSearches, FindReplacementsOfWeapons) {
    const HostTable table = ParseHostTable("weapon:i replacement:i\n12 30\n13 70000\n", "replacements");
    EXPECT_EQ(FindReplacement(&table, 12), 30);
    // 70000 is cut to 16 bits: 70000 - 65536 = 4464.
    EXPECT_EQ(FindReplacement(&table, 13), 4464);
    EXPECT_EQ(FindReplacement(&table, 14), -1);
    EXPECT_TRUE(IsReplacement(&table, 30));
    // 12 stands in the weapon column, and the search looks at replacements.
    EXPECT_FALSE(IsReplacement(&table, 12));
}

TEST(TableSearches, ApplyNanoHealthByItsMode) {
    const auto apply = [](int mode, bool keep) {
        const HostTable table =
            ParseHostTable("type:i min:i max:i mode:i base_health:i floor_health:i added_health:i\n1 2 3 " +
                               std::to_string(mode) + " 100 20 5",
                           "health");
        int health = 10, maximum = 50;
        // 3 is the upper end of the row's range 2 to 3, which still belongs to it.
        ApplyRowModifier(FindRowInRange(&table, 1, 3), keep, health, maximum);
        return std::pair(health, maximum);
    };
    EXPECT_EQ(apply(0, false), std::pair(20, 20));
    // Mode 1 starts from the base, 100 + 5. With keep set it adds the 5 to the present values
    // instead, as mode 2 does.
    EXPECT_EQ(apply(1, false), std::pair(105, 105));
    EXPECT_EQ(apply(1, true), std::pair(15, 55));
    EXPECT_EQ(apply(2, false), std::pair(15, 55));
    // An unknown mode changes nothing.
    EXPECT_EQ(apply(3, false), std::pair(10, 50));

    int health = 10, maximum = 50;
    const HostTable damaged = ParseHostTable("mode:i added_health:i\n2 2147483647\n", "health");
    ApplyRowModifier(damaged.GetRowAt(0), false, health, maximum);
    // 10 + 2147483647 would overflow, so the sum stops at the largest int.
    EXPECT_EQ(health, 2147483647);
}

TEST(TableSearches, KeysOfStageRows) {
    EXPECT_EQ(StageRowKey(20, 4), 25);
    EXPECT_EQ(StageRowKey(0, 2), 2);
    EXPECT_EQ(StageRowKey(7, 4), 101);
    EXPECT_EQ(StageRowKey(9, 0x7FFFFFFF), 0x7FFFFFFF) << "an order may say anything";
}

}  // namespace
