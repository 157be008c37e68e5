/*
 * Asks CDistrictMgr where points lie, in a level whose districts overlap in pairs and again after
 * a change of world. Districts register with a single instance that outlives the level, so the
 * second test makes sure they are gone with it. The first also takes apart the list that a joining
 * client gets.
 */
#include "world/district.h"

#include "protocol/message_numbers.h"
#include "shell/math.h"
#include "tests/world/level_fixture.h"

namespace {

struct Districts : LevelFixture {};

TEST_F(Districts, AnswerWhereAPointIs) {
    StartLevel(R"(
DistrictObject
    Index     300
    Dims      300 200 0.5
DistrictObject
    Index     10500
    Dims      300 200 1
DistrictObject
    Index     14000
    Pos       5000 0 0
    Dims      100 100 100
DistrictObject
    Index     16000
    Pos       5000 0 0
    Rotation  0 90 0
    Dims      100 100 100
)");
    const CDistrictMgr& districts = CDistrictMgr::GetInstance();
    // The first of the Dims is the radius, so the 200 for y is no limit.
    EXPECT_EQ(districts.FindDistrictAt({0, 300, 0}), 300) << "a sphere reaches as far upwards";
    EXPECT_EQ(districts.FindDistrictAt({0, 300.1f, 0}), CDistrictMgr::kNoDistrict);
    // This corner is about 360.6 from the centre, beyond the sphere, so the box answers.
    EXPECT_EQ(districts.FindDistrictAt({300, 200, 1}), 10500) << "a face belongs to the box";
    EXPECT_EQ(districts.FindMarkedDistrictAt({0, 0, 0}), 10500);
    // The sphere still covers this point, but district 300 isn't a marked one.
    EXPECT_EQ(districts.FindMarkedDistrictAt({0, 0, 2}), -1);

    LTRotation rotation;
    EXPECT_FALSE(districts.GetSideRotationAt(0, {5000, 0, 0}, rotation)) << "14000 belongs to neither side";
    ASSERT_TRUE(districts.GetSideRotationAt(1, {5000, 0, 0}, rotation));
    EXPECT_NEAR(GetRotationForward(rotation).x, 1, 1e-5);
    LTVector minimum, maximum;
    EXPECT_TRUE(districts.GetDistrictBox(300, minimum, maximum));
    EXPECT_EQ(minimum, (LTVector{-300, -200, -0.5f}));
    EXPECT_FALSE(districts.GetDistrictBox(301, minimum, maximum));

    const HCLIENT client = Join();
    auto heard = Heard(client, MSG_SC_DISTRICTINFO);
    ASSERT_EQ(heard.size(), 1u);
    // Number and count take 16 bits each, a district two vectors of 96 and one byte.
    EXPECT_EQ(heard[0].BitCount(), 16 + 16 + 4 * (96 + 96 + 8));
    EXPECT_EQ(heard[0].ReadBits(16), 4u);
    for (int i = 0; i < 6; ++i) heard[0].ReadFloat();
    // The byte keeps the low 8 bits of the index: 300 - 256 = 44.
    EXPECT_EQ(heard[0].ReadBits(8), 44u);
}

TEST_F(Districts, EndWithTheirWorld) {
    StartLevel("DistrictObject\n    Dims 100 100 100\n");
    EXPECT_EQ(CDistrictMgr::GetInstance().FindDistrictAt({}), 0);
    engine.SetLevel("next", {});
    ASSERT_TRUE(engine.LoadWorld("next") && engine.StartWorld());
    EXPECT_EQ(CDistrictMgr::GetInstance().FindDistrictAt({}), CDistrictMgr::kNoDistrict);
}

}  // namespace
