/*
 * Checks how the properties of an ObjectCreateInfo and the rows of a HostTable are read. Read
 * converts a property's text, or a default from the class chain, to the type of the variable it is
 * given. The table test covers which row a lookup picks and what comes back when there is none.
 */
#include "engine/host_table.h"
#include "engine/object.h"

#include <gtest/gtest.h>

namespace {

PropertyDef Declared(const char* name, PropertyType type, LTVector vector, float real = 0, const char* text = "") {
    return {name, type, vector, real, text, 0};
}

TEST(ObjectCreateInfo, ReadsTheLevelsValueThenTheNearestDefault) {
    const PropertyDef parentProperties[] = {Declared("Radius", PropertyType::Real, {}, 300),
                                            Declared("Colour", PropertyType::Color, {255, 128, 0})};
    // The child declares the radius again in other letter case and with another type. Names are
    // compared without case and the search goes from the child up, so 20 hides the parent's 300.
    const PropertyDef childProperties[] = {Declared("radius", PropertyType::LongInt, {}, 20),
                                           Declared("Sound", PropertyType::String, {}, 0, "7 bells")};
    const ClassDef parent{"Parent", nullptr, 0, nullptr, nullptr, nullptr, 2, parentProperties};
    const ClassDef child{"Child", &parent, 0, nullptr, nullptr, nullptr, 2, childProperties};
    ObjectCreateInfo info;
    info.objectClass = &child;
    // 2147483647 is the largest 32-bit integer. A float can't hold it exactly and would round it
    // up to 2147483648, so whole numbers need a path of their own.
    info.properties = {{"Big", "2147483647"}, {"Rotation", "0 90 0"}, {"On", "True"}, {"Broken", "1e999, nan"}};

    float real = 0;
    EXPECT_TRUE(info.Read("RADIUS", real));
    EXPECT_EQ(real, 20);
    LTVector vector;
    EXPECT_TRUE(info.Read("Colour", vector));
    EXPECT_EQ(vector, (LTVector{255, 128, 0}));
    std::int32_t number = 0;
    EXPECT_TRUE(info.Read("big", number));
    EXPECT_EQ(number, 2147483647);
    // A text counts as a number by its beginning: "7 bells" gives 7.
    EXPECT_TRUE(info.Read("Sound", number));
    EXPECT_EQ(number, 7);
    bool on = false;
    EXPECT_TRUE(info.Read("On", on));
    EXPECT_TRUE(on);
    LTRotation rotation;
    EXPECT_TRUE(info.Read("Rotation", rotation));
    EXPECT_NEAR(rotation.y, std::sqrt(0.5f), 1e-6f);
    EXPECT_NEAR(rotation.w, std::sqrt(0.5f), 1e-6f);
    EXPECT_TRUE(info.Read("Broken", real));
    EXPECT_TRUE(std::isfinite(real));
    EXPECT_FALSE(info.Read("Missing", real));
    EXPECT_EQ(info.Find("Radius"), nullptr);  // a default, not the level's own value
}

TEST(HostTable, MissingRowsAndColumnsReadAsNothing) {
    HostTable table({"id", "rate", "name"});
    table.AddRow({5, 1.9f, std::string("first")});
    table.AddRow({7, -1.9f, std::string("other")});
    table.AddRow({5, 3.0f, std::string("second")});

    // The second argument counts the rows with that key from 0: key 5 has rows 0 and 1, so asking
    // for 2 below finds none.
    EXPECT_EQ(table.GetRowByKey(5, 1).Text("name"), "second");
    // Cut towards zero: -1.9 becomes -1, where rounding down would give -2.
    EXPECT_EQ(table.FindRowById(7).Int("rate"), -1);
    EXPECT_EQ(table.FindRowByKeyPair(5, 3).Text(2), "second");
    EXPECT_FALSE(table.GetRowByKey(5, 2));
    EXPECT_FALSE(table.GetRowAt(-1));
    EXPECT_EQ(table.FindRowByKey(99).Text(2), "second");  // the last one
    EXPECT_EQ(table.FindRowById(99).Real(1), 0);
    EXPECT_EQ(table.GetRowAt(0).Int("nothing"), 0);
    EXPECT_EQ(table.GetRowAt(0).Text(40), "");
    EXPECT_EQ(table.GetRowAt(0).Ints(0).size(), 0u);
}

}  // namespace
