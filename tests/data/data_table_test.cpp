/*
 * Loads the distribution box table from a packed file, from a host table and from memory shared
 * with other servers, and checks that the records agree and that failures leave their message in
 * server.errors. A test writes the file, starts a server, sets its options or sharing and then
 * loads, in that order, because the load depends on what is in place by then. Blocks are found
 * through the fixture's m_Name, so a SharedBlocks of that name sees what a server published. A
 * small table of its own tries the reading rules field by field, and the last test loads the
 * packed sample tables.
 */
#include "data/data_table.h"

#include "data/distribution_box_bute.h"
#include "data/host_tables.h"
#include "data/table_memory.h"
#include "host/host_tables.h"
#include "shell/globals.h"
#include "tests/support/packed_tables.h"
#include "tests/support/table_fixture.h"

namespace fs = std::filesystem;
using host::ParseHostTable;
using host::SharedBlocks;

namespace {

struct DataTables : TableFixture {};

/// "type:bonus/number/weapon" of all boxes.
std::string ShowBoxes() {
    std::string text;
    // The walk ends at the first index that gives null, so the text also shows how many records
    // count. Each entry ends in a space, and so do the expected strings.
    for (int i = 0; const DistributionBoxBute* box = GetDistributionBoxBute(i); ++i) {
        text += std::to_string(box->BoxType) + ":" + std::to_string(box->BonusType) + "/" +
                std::to_string(box->NumberOfDistribution) + "/" + std::to_string(box->WeaponType) + " ";
    }
    return text;
}

constexpr const char* kBoxFile = "bf037.ltc";
// One key is in small letters and box 1 comes before box 0: both lists have to be read, and the
// records come out by BoxType, not in the order of the file.
constexpr const char* kTwoBoxes =
    "(distributionbox (BoxType 1) (BonusType 2) (NumberOfDistribution 3))"
    "(DistributionBox (BoxType 0) (BonusType 1) (WeaponType 12))";

TEST_F(DataTables, AnswerTheSameFromFileHostAndOtherServers) {
    const std::string boxes = "0:1/0/12 1:2/3/0 ";
    WriteTable(kBoxFile, kTwoBoxes);
    {
        TableServer server = Start();
        server->SetTable(kOptionsTable, ParseHostTable("name:t value:i\nUSE_BUTETABLEDATA 1", "options"));
        ASSERT_TRUE(LoadDistributionBoxTable());  // there is no such host table, so the file counts
        EXPECT_EQ(ShowBoxes(), boxes);

        // WeaponType keeps 16 bits, so 65548 - 65536 = 12 gives the same box 0 as the file. Box 99
        // adds a third, blank record at the end.
        server->SetTable(kSupplyBoxTable, ParseHostTable("a:i b:i c:i d:i\n1 2 3 0\n0 1 0 65548\n99 1 1 1", "boxes"));
        ASSERT_TRUE(LoadDistributionBoxTable());
        EXPECT_EQ(ShowBoxes(), boxes + "0:0/0/0 ");  // a row without a place counts as well
        EXPECT_EQ(server.errors, "");
    }
    // Both ways of sharing go through the same round: one server reads the file and publishes it,
    // then the file is moved away and a second server has to get its boxes from the shared memory.
    for (const bool inBlocks : {true, false}) {
        const auto share = [=] { inBlocks ? g_pServer->SetSharedBlockOn(true) : g_pServer->SetTableMappingOn(); };
        SharedBlocks other(m_Name);  // keeps the memory while the servers come and go
        {
            TableServer first = Start();
            share();
            ASSERT_TRUE(LoadDistributionBoxTable());
            EXPECT_EQ(ShowBoxes(), boxes);
            // Which blocks exist depends on the way of sharing, so the names of both ways are
            // tried. They have to be opened while the first server still runs.
            for (const char* name : {"", ".info", "Mapping"}) other.Find(std::string("CDistributionBoxButeMgr") + name);
        }
        fs::rename(m_Folder / "rez/butes" / kBoxFile, m_Folder / "away");
        {
            TableServer second = Start();
            share();
            EXPECT_TRUE(LoadDistributionBoxTable());
            EXPECT_EQ(ShowBoxes(), boxes);
        }
        fs::rename(m_Folder / "away", m_Folder / "rez/butes" / kBoxFile);
    }
}

TEST_F(DataTables, KeepTheirOwnRecordsWhenSharedOnesDoNotFit) {
    WriteTable(kBoxFile, kTwoBoxes);
    struct Case {
        const char* block;
        std::vector<std::uint32_t> words;
    };
    const std::vector<std::uint32_t> records(16 * 4, 7);
    // A box takes 16 bytes, so the two boxes of the file need 32. The first word of a Mapping
    // block is a size in bytes: 20 is one box and a quarter, and 1000 is more than the 16 bytes
    // that follow. The fives would turn up in ShowBoxes if such a block were believed.
    const Case cases[] = {
        {"Mapping", {32, 1, 5, 5, 5, 5, 5, 5, 5, 5}},  // still being filled: ours are the same
        {"Mapping", {1000, 2, 5, 5, 5, 5}},            // larger than its memory
        {"Mapping", {20, 2, 5, 5, 5, 5, 5}},           // no whole records
        {"Mapping", {16, 1, 5, 5, 5, 5}},              // made for fewer records
        {".info", {5}},                                // more than there are in the other block
        {".info", {0}},
        {".info", {0xFFFFFFFF}},
    };
    for (const Case& each : cases) {
        // Declared before the server, so the blocks exist when it loads and outlive it.
        SharedBlocks other(m_Name);
        const std::span<const std::byte> bytes = std::as_bytes(std::span(each.words));
        std::ranges::copy(bytes,
                          other.Create(std::string("CDistributionBoxButeMgr") + each.block, bytes.size()).begin());
        // 48 bytes hold three boxes, so a count of 5 in .info goes past the end.
        other.Create("CDistributionBoxButeMgr", 48);
        TableServer server = Start();
        if (each.block == std::string("Mapping"))
            g_pServer->SetTableMappingOn();
        else
            g_pServer->SetSharedBlockOn(true);
        EXPECT_TRUE(LoadDistributionBoxTable());
        EXPECT_EQ(ShowBoxes(), "0:1/0/12 1:2/3/0 ");
    }
}

TEST_F(DataTables, AreNotSharedAfterABadRead) {
    const fs::path file = m_Folder / "rez/butes" / kBoxFile;
    // The server lives to the end of the lambda, so the last check looks for the block while its
    // maker still runs: an empty result means that nothing was published, not that the memory has
    // gone already.
    const auto load = [&](int count, const char* error) {
        TableServer server = Start();
        g_pServer->SetTableMappingOn();
        EXPECT_TRUE(LoadDistributionBoxTable());
        EXPECT_EQ(GetDistributionBoxCount(), count);
        EXPECT_NE(server.errors.find(error), std::string::npos) << server.errors;
        EXPECT_TRUE(SharedBlocks(m_Name).Find("CDistributionBoxButeMgrMapping").empty());
    };
    std::ofstream(file) << "no packed table";
    load(0, "bf037.LTC:1: this is no packed table");
    WriteTable(kBoxFile, std::string(kTwoBoxes) + "(DistributionBox (BoxType 2))");
    // The third list is there to lose its end. The two before it stay whole, so the count is 2.
    fs::resize_file(file, fs::file_size(file) - 20);
    load(2, "is never closed");
    WriteTable(kBoxFile, kTwoBoxes);
    fs::resize_file(file, fs::file_size(file) - 1);  // all of the text is there, but not its end mark
    load(2, "the file is cut off here");
    WriteTable(kBoxFile, "");
    load(0, ":1: there is no \"DistributionBox\" in it");
}

TEST_F(DataTables, AreSharedWithMistakesThatDoNotSpread) {
    // The file is complete here, so the stray bracket is reported but the boxes are still shared,
    // unlike those of a file that is cut off.
    WriteTable(kBoxFile, std::string(kTwoBoxes) + ") (Note " + std::string(2000, 'x') + ")");
    TableServer server = Start();
    g_pServer->SetTableMappingOn();
    EXPECT_TRUE(LoadDistributionBoxTable());
    EXPECT_NE(server.errors.find("never opened"), std::string::npos) << server.errors;
    EXPECT_FALSE(SharedBlocks(m_Name).Find("CDistributionBoxButeMgrMapping").empty());
}

TEST_F(DataTables, FailWithoutASource) {
    TableServer server = Start();
    EXPECT_FALSE(LoadDistributionBoxTable());
    EXPECT_NE(server.errors.find("DISTRIBUTIONBOX_BUTE_FILE Loading Failed"), std::string::npos);
    EXPECT_FALSE(LoadAllTables());

    WriteTable(kBoxFile, kTwoBoxes);
    // USE_TABLEDATA makes the host table a must, so the file written above doesn't help. With
    // USE_BUTETABLEDATA, in the first test, the file did stand in for it.
    server->SetTable(kOptionsTable, ParseHostTable("name:t value:i\nUSE_TABLEDATA 1", "options"));
    EXPECT_FALSE(LoadDistributionBoxTable());  // the hosting server has to have it
    EXPECT_NE(server.errors.find("Host table 35 is missing or empty"), std::string::npos) << server.errors;
}

TEST_F(DataTables, SayWhatIsWrongAndKeepTheRest) {
    WriteTable(kBoxFile,
               "(DistributionBox (BoxType 0)\n (BonusType two)\n (Wepon 5))\n"
               "(DistributionBox (BoxType 15))\n"
               "(DistributionBox (BonusType 1))\n"
               "(DistributionBox (BoxType 1) (WeaponType 70000))\n"
               "(DistributionBox (BoxType 1) (BonusType 2)");
    TableServer server = Start();
    ASSERT_TRUE(LoadDistributionBoxTable());
    // 70000 is reported, yet its lower 16 bits stay: 70000 - 65536 = 4464. The last list names box
    // 1 again and sets BonusType 2 without touching that WeaponType. Three lists have a place, 0,
    // 1 and 1 once more, and three records show, the third one blank.
    EXPECT_EQ(ShowBoxes(), "0:0/0/0 1:2/0/4464 0:0/0/0 ");
    for (const char* error : {":2: \"BonusType\" can't hold \"two\"", ":3: \"DistributionBox\" has no field \"Wepon\"",
                              ":4: there is no place", ":5: there is no place",
                              ":6: \"WeaponType\" can't hold \"70000\"", ":7: the bracket of \"DistributionBox\""}) {
        EXPECT_NE(server.errors.find(std::string("rez\\butes\\bf037.LTC") + error), std::string::npos)
            << error << " is missing in:\n"
            << server.errors;
    }
}

struct Sampler {
    std::array<float, 3> Values{9, 9, 9};
    std::array<std::array<float, 2>, 2> Grid{};
    std::array<std::int32_t, 2> Ids{-1, -1};
    std::array<FixedText<4>, 2> Names;
    std::array<float, 2> Second{};
    float Angle = 0;
    std::uint8_t Count = 0;
    bool Flag = false;
};

TEST_F(DataTables, ReadFieldsByTypeAndRule) {
    class SamplerTable : public DataTable<Sampler> {
    public:
        SamplerTable()
            : DataTable({.file = "rez\\butes\\sampler.ltc", .key = "Sampler", .failure = "", .hostTable = 7}) {}
        // The third argument is the host column where a field starts: Values take 0 to 2, Id is 3,
        // Name 4 and 5, Angle 6 and Flag 7. Fields with kNoColumn have no place in a host row.
        void Read(RecordReader& from, Sampler& record) override {
            from.Read(record.Values, "Values", 0, {.times = 100});
            from.Read(record.Grid, "Grid", kNoColumn, {.exactly = 2});
            from.Read(record.Ids, "Id", 3, {.first = 2, .numbered = true, .firstNumber = 0});
            from.Read(record.Names, "Name", 4, {.lower = true, .repeated = true});
            from.Read(record.Second, "Second", kNoColumn, {.preset = "Values"});
            from.Read(record.Angle, "Angle", 6, {.needs = 1, .degrees = true});
            from.Read(record.Count, "Count", kNoColumn, {.key = "Values", .counts = 3});
            from.Read(record.Flag, "Flag", 7);
        }
    } table;
    WriteTable("sampler.ltc",
               "(Sampler (Values 0.5 2) (Grid1 1 2) (Grid2 1 2 3) (Id1 8 9) (Name ABCDE) (Name x) (Name y) (Second 4)"
               " (Angle 180) (Flag 2)) (Sampler (Values 1 2 3 4))");
    TableServer server = Start();
    ASSERT_TRUE(table.Load());
    const Sampler& first = *table.Get(0);
    // Values are multiplied by 100. The list has two of them, so the third keeps its preset 9.
    EXPECT_EQ(first.Values, (std::array<float, 3>{50, 200, 9}));
    // Grid2 has three values where exactly two are allowed, so its row stays 0.
    EXPECT_EQ(first.Grid, (std::array<std::array<float, 2>, 2>{{{1, 2}, {0, 0}}}));
    // Numbering starts at 0, so Id1 is the second element, and .first = 2 takes the second value
    // of its list, 9. There is no Id0, so -1 stays.
    EXPECT_EQ(first.Ids, (std::array<std::int32_t, 2>{-1, 9}));
    // FixedText<4> has room for three letters and the end, so ABCDE becomes abc.
    EXPECT_EQ(first.Names[0], "abc");
    EXPECT_EQ(first.Names[1], "x");
    // Second starts from Values as written, 0.5 and 2, not from the scaled 50 and 200. Its own
    // list then replaces the first by 4.
    EXPECT_EQ(first.Second, (std::array<float, 2>{4, 2}));
    EXPECT_FLOAT_EQ(first.Angle, 3.14159265f);
    // Count is how many Values the list has, up to 3: two here, and 3 for the four in the next
    // record.
    EXPECT_EQ(first.Count, 2);
    EXPECT_TRUE(first.Flag);
    EXPECT_EQ(table.Get(1)->Count, 3);
    EXPECT_EQ(table.Get(2), nullptr);

    server->SetTable(kOptionsTable, ParseHostTable("name:t value:i\nUSE_TABLEDATA 1", "options"));
    server->SetTable(kModelNodeTable,
                     ParseHostTable("v_1..3:f ids:i[] name_1..2:t angle:f flag:i\n1 2 3 7,8 A B 0.5 1", "sampler"));
    ASSERT_TRUE(table.Load());
    const Sampler& row = *table.Get(0);
    // Scale and degrees are rules for the file: the host's 1 2 3 and 0.5 arrive unchanged, while
    // names are still put in lower case.
    EXPECT_EQ(row.Values, (std::array<float, 3>{1, 2, 3}));
    EXPECT_EQ(row.Ids, (std::array<std::int32_t, 2>{7, 8}));
    EXPECT_EQ(row.Names[1], "b");
    EXPECT_EQ(row.Angle, 0.5f);
    EXPECT_TRUE(row.Flag);
}

TEST(SampleTables, LoadWithoutAComplaint) {
    TableServer server(PackedTables(), "sample-tables-test");
    EXPECT_TRUE(LoadAllTables());
    EXPECT_EQ(server.errors, "");
}

}  // namespace
