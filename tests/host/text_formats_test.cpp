/*
 * Checks the text formats for levels, host tables and models. Well-formed texts are parsed and
 * compared with the expected data, and tables of faulty texts are paired with the beginning of the
 * message each must give. Such messages name the file and the line, counted from 1. Faults are
 * thrown as TextFileError, except that a level can also carry warnings and still load.
 */
#include "host/host_tables.h"
#include "host/level_file.h"
#include "host/model_file.h"
#include "host/text_file.h"

#include <gtest/gtest.h>

using namespace host;

namespace {

// The parser makes no objects, so these return null. They are two functions because their
// addresses must differ: that is how Fountain differs from its base.
BaseClass* MakeBase(void*) { return nullptr; }
BaseClass* MakeFountain(void*) { return nullptr; }

constexpr PropertyDef kFountainProperties[] = {
    {"Radius", PropertyType::Real, {}, 300},
    {"Basin", PropertyType::Vector, {1, 2, 3}, 0, "", kPropertyBox},
    {"Jets", PropertyType::LongInt},
    {"On", PropertyType::Bool},
};
const ClassDef kBase{"BaseClass", nullptr, 0, MakeBase};
const ClassDef kFountain{"Fountain", &kBase, kLevelClass, MakeFountain, nullptr, nullptr, 4, kFountainProperties};
// Has the same construct function as its parent and so counts as a class without code of its own.
// For such a class an unknown property is a warning instead of an error.
const ClassDef kWithoutCode{"Geyser", &kFountain, kLevelClass, MakeFountain};
const ClassDef* const kClasses[] = {&kBase, &kFountain, &kWithoutCode};

Level ReadLevel(std::string_view text) { return ParseLevel(text, "a.txt", kClasses); }

// Gives the message of a TextFileError, or "no error", which matches none of the expected
// beginnings, so a text that is wrongly accepted fails its case. Other exceptions pass through to
// the test.
template <class Read>
std::string ErrorOf(Read read) {
    try {
        read();
    } catch (const TextFileError& error) {
        return error.what();
    }
    return "no error";
}

TEST(LevelFile, ReadsGeometryAndObjects) {
    // Mixes both kinds of line ending, spaces and tabs, comments and an empty line, and writes
    // keywords in different letter case.
    const Level level = ReadLevel(
        "surface 7 # marble\r\n"
        "box 10 5 -1  -10 0 1\r\n"
        "triangle 0 0 0  1 0 0  0 0 1\n"
        "\n"
        "Fountain\n"
        "    name \"Old # well\"\n"
        "    Pos 100 0 -50\n"
        "    Rotation 0 90 0\n"
        "Geyser\n"
        "\tBasin 4 5 6\n"
        "\tHeat 90\n");

    ASSERT_EQ(level.boxes.size(), 1u);
    // The two corners may come in any order, as the smaller and larger value are taken for each
    // axis: 10 and -10 give a minimum of -10 and a maximum of 10.
    EXPECT_EQ(level.boxes[0].minimum, (LTVector{-10, 0, -1}));
    EXPECT_EQ(level.boxes[0].maximum, (LTVector{10, 5, 1}));
    // A surface line applies to the geometry after it.
    EXPECT_EQ(level.boxes[0].surface, 7u);
    ASSERT_EQ(level.triangles.size(), 1u);
    EXPECT_EQ(level.triangles[0].corners[2], (LTVector{0, 0, 1}));

    ASSERT_EQ(level.objects.size(), 2u);
    const LevelObject& fountain = level.objects[0];
    EXPECT_EQ(fountain.info.objectClass, &kFountain);
    // Within quotes a # belongs to the text and starts no comment.
    EXPECT_EQ(fountain.info.name, "Old # well");
    EXPECT_EQ(fountain.info.position, (LTVector{100, 0, -50}));
    EXPECT_NEAR(fountain.info.rotation.y, 0.70710678f, 1e-6f);
    EXPECT_EQ(fountain.dims, (LTVector{1, 2, 3}));  // the default of the class
    // Geyser gets Basin from Fountain, and the level's own value takes the place of the default 1
    // 2 3.
    EXPECT_EQ(level.objects[1].dims, (LTVector{4, 5, 6}));

    // The same kind of mistake in a Fountain is an error, as "Radios" shows in the next test.
    ASSERT_EQ(level.warnings.size(), 1u);  // the class of "Heat" has no code
    EXPECT_TRUE(level.warnings[0].starts_with("a.txt:11: ")) << level.warnings[0];
}

TEST(LevelFile, NamesFileAndLineOfWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"box 0 0 0 1 1 1\n\nFontain\n", "a.txt:3: there is no class \"Fontain\""},
        {"Fountain\n  Radios 5\n", "a.txt:2: class Fountain has no property \"Radios\""},
        {"Fountain\n  Jets 2.5\n", "a.txt:2: \"2.5\" is no whole number"},
        {"Fountain\n  Radius nan\n", "a.txt:2: \"nan\" is no number"},
        {"Fountain\n  On maybe\n", "a.txt:2: "},
        {"Fountain\n  Pos 1 2\n", "a.txt:2: expected: Pos and three numbers"},
        {"Fountain\n  Name a\n  NAME b\n", "a.txt:3: \"NAME\" is set twice"},
        {"  Name a\n", "a.txt:1: "},
        {"surface 64\n", "a.txt:1: "},
        {"box 0 0 0 1 1\n", "a.txt:1: expected: box "},
        {"Fountain\n  Name \"a\n", "a.txt:2: a double quote"},
    };
    for (const auto& [text, error] : cases) {
        const std::string actual = ErrorOf([&] { ReadLevel(text); });
        // Compares just the beginning. Cases that end after the line number leave the wording of
        // the message open.
        EXPECT_TRUE(actual.starts_with(error)) << text << "gives: " << actual;
    }
}

TEST(HostTableFile, ReadsRowsInOrderAndByName) {
    // An indented line continues the one above, both for the column names and for rows. Values go
    // to the columns in order until a column is named; from there on, names and values alternate.
    // skin_1..3 stands for three columns, skin_1 to skin_3.
    const HostTable table = ParseHostTable(
        "id:i name:t rate:f guns:i[]\n"
        "    skin_1..3:t  tags:t[]  # more columns\n"
        "5 \"Old rifle\" 1.5 10,-11,12 a b c x,,y\n"
        "-6\n"
        "    skin_2 d  rate 0.25\n"
        "    tags \"\"\n"
        "7 Knife\n"
        "    0.5  3,4\n"
        "    tags z\n",
        "t.txt");

    ASSERT_EQ(table.GetRowCount(), 3);
    // The row of 7 goes on in order on its second line: after id and name, 0.5 falls to rate and
    // 3,4 to guns.
    EXPECT_EQ(table.GetRowAt(2).Real("rate"), 0.5f);
    EXPECT_EQ(table.GetRowAt(2).Ints("guns"), (std::vector<std::int32_t>{3, 4}));
    const HostRow first = table.FindRowById(5), second = table.FindRowById(-6);
    EXPECT_EQ(first.Text("name"), "Old rifle");
    EXPECT_EQ(first.Real(2), 1.5f);
    EXPECT_EQ(first.Ints("guns"), (std::vector<std::int32_t>{10, -11, 12}));
    // Column 6 is skin_3: id, name, rate and guns take 0 to 3, and the skins 4 to 6.
    EXPECT_EQ(first.Text(6), "c");
    // An empty entry between two commas is kept, so x,,y has three entries.
    EXPECT_EQ(first.Texts("tags"), (std::vector<std::string>{"x", "", "y"}));
    EXPECT_EQ(second.Text("skin_2"), "d");
    EXPECT_EQ(second.Real("rate"), 0.25f);
    EXPECT_TRUE(second.Ints("guns").empty());
    // An empty text is a list without entries, not a list with one empty text.
    EXPECT_TRUE(second.Texts("tags").empty());
}

TEST(HostTableFile, NamesFileAndLineOfWhatIsWrong) {
    // Unlike the property names of a level, column names are compared with case: "ID" doesn't find
    // "id". A number must fill the whole value and fit its column, so "1x" and 99999999999 are
    // both refused.
    const std::pair<const char*, const char*> cases[] = {
        {"# nothing\n", "t.txt:1: the line of column names is missing"},
        {"id:i name\n", "t.txt:1: column \"name\" needs a type"},
        {"id:i a_2..1:i\n", "t.txt:1: "},
        {"..3:i\n", "t.txt:1: "},
        {"id:i a_1..2:i a_2:f\n", "t.txt:1: column name \"a_2\""},
        {"id:i\n1\n1x\n", "t.txt:3: column \"id\" can't hold \"1x\""},
        {"id:i\n99999999999\n", "t.txt:2: column \"id\" can't hold"},
        {"l:i[]\n1,b\n", "t.txt:2: column \"l\" can't hold \"1,b\""},
        {"id:i\n1 2\n", "t.txt:2: the row has 2 values, the table only 1 columns"},
        {"id:i\n1\n  ID 2\n", "t.txt:3: the table has no column \"ID\""},
        {"id:i\n1\n  id\n", "t.txt:3: column \"id\" gets no value"},
    };
    for (const auto& [text, error] : cases) {
        const std::string actual = ErrorOf([&] { ParseHostTable(text, "t.txt"); });
        EXPECT_TRUE(actual.starts_with(error)) << text << "gives: " << actual;
    }
}

TEST(ModelFile, ReadsAnimationsSocketsAndNodes) {
    const ModelData model = ParseModel(
        "animation Walk 1200  40 90 40\n"
        "    key Step 900 300\n"
        "    key Shoot 600\n"
        "socket \"Right hand\"\n"
        "node Root\n"
        "node Head 0 75 0  12 15 12\n",
        "m.txt");

    ASSERT_EQ(model.animations.size(), 1u);
    EXPECT_EQ(model.animations[0].length, 1200u);
    EXPECT_EQ(model.animations[0].dims, (LTVector{40, 90, 40}));
    // A key line may list several times and makes one key for each. The keys are sorted by time,
    // whatever their order in the text: Step at 300, Shoot at 600, Step at 900.
    ASSERT_EQ(model.animations[0].keys.size(), 3u);
    EXPECT_EQ(model.animations[0].keys[1].name, "Shoot");
    EXPECT_EQ(model.animations[0].keys[2].time, 900u);
    EXPECT_EQ(model.sockets, std::vector<std::string>{"Right hand"});
    // The numbers after a node's name may be left out, as for Root.
    ASSERT_EQ(model.nodes.size(), 2u);
    EXPECT_EQ(model.nodes[1].centre, (LTVector{0, 75, 0}));

    // An animation needs a length above 0, its keys must lie within that length, and a key line
    // needs an animation before it.
    const std::pair<const char*, const char*> cases[] = {
        {"animation Walk 0 1 1 1\n", "m.txt:1: an animation must last"},
        {"animation Walk 10 1 1 1\nkey Step 11\n", "m.txt:2: key time 11 lies outside"},
        {"key Step 1\n", "m.txt:1: "},
        {"bone Head\n", "m.txt:1: \"bone\" is neither"},
    };
    for (const auto& [text, error] : cases) {
        const std::string actual = ErrorOf([&] { ParseModel(text, "m.txt"); });
        EXPECT_TRUE(actual.starts_with(error)) << text << "gives: " << actual;
    }
}

}  // namespace
