/*
 * Parses one text with awkward lines and checks the getters on it: lookups ignore case, sections
 * of the same name are joined, and the first of two equal keys wins.
 */
#include "data/ini_reader.h"

#include <gtest/gtest.h>

namespace {

TEST(IniReader, ReadsKeysByTheirRules) {
    CIniReader ini;
    ini.Parse(R"(# comment
[ Common ]  first = 1
Version = 3   # new
= ignored
quoted = "  a # b " c
escaped = a\n\"\#\z
open = "never closed
x = 5
x = 6
empty =
)"
              "[other]\r\nlist = 1, 2,\r\n[common]\r\nlate = 9");
    const std::pair<const char*, std::string> cases[] = {
        {"FIRST", "1"},        {"version", "3"}, {"quoted", "  a # b  c"},
        {"escaped", "a\n\"#"}, {"open", ""},     {"x", "5"},
        {"late", "9"},         {"empty", ""},    {"", ""},
    };
    for (const auto& [key, value] : cases) EXPECT_EQ(ini.GetString("common", key), value) << key;

    EXPECT_EQ(ini.GetInt("Common", "empty", 7), 7);
    EXPECT_EQ(ini.GetInt("nowhere", "x", 8), 8);
    EXPECT_EQ(ini.GetInt("common", "quoted", 7), 0);

    std::array<int, 8> list{-1, -1, -1, -1};
    EXPECT_EQ(ini.GetIntList("Other", "List", list), 3);
    // The comma at the end of the list opens a third, empty entry, which reads as 0. The elements
    // behind it keep what they held.
    EXPECT_EQ(list, (std::array<int, 8>{1, 2, 0, -1}));
    EXPECT_EQ(ini.GetIntList("Other", "List", std::span(list).first(2)), 2);
    EXPECT_EQ(ini.GetIntList("Other", "none", list), 0);
}

}  // namespace
