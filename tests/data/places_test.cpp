/*
 * Loads start points and box places from table files written by the tests and reads them back by
 * name or by number. A load moves the places by the given offset and drops those of the load
 * before it, even when it finds nothing itself.
 */
#include "data/distribution_box_bute.h"
#include "data/start_points.h"
#include "shell/globals.h"
#include "tests/support/packed_tables.h"
#include "tests/support/table_fixture.h"

namespace {

struct Places : TableFixture {
    TableServer server = Start();
};

TEST_F(Places, OfStartTakeWhatTheyLackFromTheOneBefore) {
    WriteTable("Yard.old.ltc",
               "(StartPoint (Rot 0 1 0)) (StartPoint (Name First) (Pos 1 2 3)) (startpoint (Name Second))"
               "(StartPoint (Name FIRST) (Pos 7 8 9)) (Other (Name Third))");
    // The .dat name leads to the .ltc file, and list names match in either case, so "startpoint"
    // is the third of four points and "Other" is none.
    EXPECT_EQ(LoadStartPointTable("Yard.old.dat", "StartPoint", {10, 0, -5}), 4);
    const LTRotation turned = g_pServer->Common()->EulerToRotation(0, 1, 0);
    // The offset goes to points with a position of their own; this one has none and stays at zero.
    EXPECT_EQ(FindStartPointInfo("")->m_vPosition, LTVector());
    EXPECT_EQ(FindStartPointInfo("fiRst")->m_vPosition, (LTVector{11, 2, -2}));
    // The position taken over is (1, 2, 3) + (10, 0, -5) = (11, 2, -2), with the offset added once
    // and not again for the second point.
    EXPECT_EQ(FindStartPointInfo("Second")->m_vPosition, (LTVector{11, 2, -2}));
    EXPECT_EQ(FindStartPointInfo("Second")->m_rRotation, turned);
    EXPECT_FALSE(FindStartPointInfo("Third"));
    EXPECT_FALSE(GetNanoStartPointInfo("First")) << "mutants have places of their own";
    EXPECT_EQ(server.errors, "");

    EXPECT_EQ(LoadStartPointTable("Yard.old.dat", "Nobody", {}), 0);
    EXPECT_FALSE(FindStartPointInfo("First"));
    EXPECT_EQ(LoadNanoStartPointTable("Nowhere.dat", "StartPoint", {}), 0);
    EXPECT_NE(server.errors.find("GAMESTARTINGPOINTINFO_BUTE_FILE Loading Failed"), std::string::npos);
}

TEST_F(Places, OfBoxesAreTwentyAtMost) {
    std::string lists = "(BoxStartPoint (Pos 1 2 3) (Rot 0 1 0))";
    for (int i = 1; i < 25; ++i) lists += "(BoxStartPoint (Pos 0 0 " + std::to_string(i) + "))";
    WriteTable("boxes.ltc", lists);
    ASSERT_TRUE(LoadBoxStartPoints("rez\\butes\\boxes.ltc", {10, 20, 30}));
    EXPECT_EQ(GetBoxStartPointCount(), 20);
    EXPECT_EQ(GetBoxStartPoint(0)->m_vPosition, (LTVector{11, 22, 33}));
    EXPECT_EQ(GetBoxStartPoint(0)->m_rRotation, g_pServer->Common()->EulerToRotation(0, 1, 0));
    // The last box that fits is number 19: (0, 0, 19) + (10, 20, 30) = (10, 20, 49).
    EXPECT_EQ(GetBoxStartPoint(19)->m_vPosition, (LTVector{10, 20, 49}));
    EXPECT_FALSE(GetBoxStartPoint(20) || GetBoxStartPoint(-1));

    EXPECT_FALSE(LoadBoxStartPoints("rez\\butes\\none.ltc", {}));
    EXPECT_EQ(GetBoxStartPointCount(), 0);
}

TEST_F(Places, OfTheSampleAreRead) {
    server->SetDataFolders({PackedTables()});
    EXPECT_EQ(LoadStartPointTable("DStartPoint_Arena.dat", "DGameStartPoint", {}), 16);
    EXPECT_TRUE(LoadBoxStartPoints("rez\\butes\\BoxStartPoint_Arena.ltc", {}));
    EXPECT_GT(GetBoxStartPointCount(), 0);
    EXPECT_EQ(server.errors, "");
}

}  // namespace
