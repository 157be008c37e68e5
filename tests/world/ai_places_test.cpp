/*
 * Starts small levels written as text and asks the zone managers, the ladder table, the respawn
 * points and the map object registry what they made of them. These are reached through global
 * instances or pointers, so StartLevel has to fill them before a test asks. The throwing test
 * needs no level: it adds its points by hand and checks the arcs computed from them.
 */
#include "ai/level/ladder_area.h"
#include "ai/level/map_object_registry.h"
#include "ai/level/map_tables.h"
#include "ai/level/zones.h"
#include "protocol/world.h"
#include "tests/world/level_fixture.h"

namespace {

struct AIPlaces : LevelFixture {};

TEST_F(AIPlaces, AreZonesWithNeighbours) {
    StartLevel(R"(
CSubGravityZone
    Name            Water
    Dims            100 100 100
ActiveRespawnPoint
    Name            Yard
    Dims            100 100 100
    Index           3
    NearIndex2      5
AIDodgeZone
    Name            Seven
    Dims            100 100 100
    ZoneIndex       7
    NearZoneIndex0  18
    NearZoneIndex4  2
    NearZoneIndex9  19
AIDodgeZone
    Name            Two
    Dims            100 100 100
    ZoneIndex       2
    NearZoneIndex1  -5
AIDodgeZone
    Name            Unnumbered
    Pos             1000 0 0
    Dims            100 100 100
)");
    CCharacter& character = Add(0, 0);
    g_pServer->SetPosition(character.m_hObject, {50, 0, 0});
    EXPECT_EQ(character.GetActiveRespawnZone(), 3);
    EXPECT_EQ(character.FindDodgeZone(), 7) << "the first container counts";
    // Unnumbered lies here but has no ZoneIndex, so standing in it gives the same -1 as standing
    // in no zone.
    g_pServer->SetPosition(character.m_hObject, {1000, 0, 0});
    EXPECT_EQ(character.GetActiveRespawnZone(), -1);
    EXPECT_EQ(character.FindDodgeZone(), -1);

    // The nines show what gets written: the unknown index 4 leaves them alone, while index 3 fills
    // the array, with -1 for neighbours the level doesn't name. NearIndex2 arrives in near[1], so
    // these properties count from one.
    std::array<int, 4> near{9, 9, 9, 9};
    CActiveRespawnZoneMgr::GetInstance().GetNearIndices(4, near);
    EXPECT_EQ(near[0], 9);
    CActiveRespawnZoneMgr::GetInstance().GetNearIndices(3, near);
    EXPECT_EQ(near, (std::array{-1, 5, -1, -1}));

    std::array<int, 20> marks{};
    const auto& zones = CSubAIDodgeZoneMgr::GetInstance();
    // Zone 7 marks 18 and 2 but not itself. Its neighbour 19 is dropped because the span ends at
    // 18, the -5 of zone 2 is no index, and zone 4 doesn't exist.
    for (const int zone : {7, 2, 4}) zones.MarkNearZones(zone, std::span(marks).first(19));
    std::array<int, 20> expected{};
    expected[2] = expected[18] = 1;
    EXPECT_EQ(marks, expected) << "the last one isn't the caller's";
}

TEST_F(AIPlaces, AreLaddersAndTheirSurroundings) {
    std::string level;
    for (int i = 0; i < 20; ++i)
        level += "AIVolumeLadder\n    Pos " + std::to_string(i * 1000) + " 0 0\n    Dims 10 100 20\n";
    StartLevel(level);
    EXPECT_EQ(GetCreated(MSG_SC_LADDERAREA).size(), 20u);
    // The surroundings reach 300 beyond the Dims, limit included: 10 + 300 = 310, 100 + 300 = 400,
    // 20 + 300 = 320. At 311 the next ladder is still far, as its surroundings begin at 1000 - 310
    // = 690.
    EXPECT_TRUE(g_pLadderAreaTable->IsInLadderArea({310, 400, -320}));
    EXPECT_FALSE(g_pLadderAreaTable->IsInLadderArea({311, 0, 0}));
    EXPECT_TRUE(g_pLadderAreaTable->IsInLadderArea({19000, 0, 0}));
}

/// Only some game types have points for monsters.
struct AIRespawnPoints : LevelFixture {
    // The points of a level register while it starts, so the pointer has to be set before
    // StartLevel.
    AIRespawnPoints() { g_pAIRespawnPointManager = &m_Points; }
    // This runs before m_Points is destroyed and before the base fixture goes, so neither leaves a
    // dangling pointer behind.
    ~AIRespawnPoints() override { g_pAIRespawnPointManager = nullptr; }
    AIRespawnPointManager m_Points;
};

TEST_F(AIRespawnPoints, HaveTheirNumberInTheirName) {
    StartLevel(R"(
AIRespawnPoint
    Name  AIRespawnPoint12
    Pos   1 2 3
AIRespawnPoint
    Name  AIRespawnPoint
    Pos   4 5 6
AIRespawnPoint
    Name  AIRespawnPoint99999999999
)");
    ASSERT_TRUE(m_Points.FindRespawnPoint(12));
    EXPECT_EQ(m_Points.FindRespawnPoint(12)->m_vPosition, (LTVector{1, 2, 3}));
    // A name without digits counts as number 0.
    ASSERT_TRUE(m_Points.FindRespawnPoint(0));
    EXPECT_EQ(m_Points.FindRespawnPoint(0)->m_vPosition, (LTVector{4, 5, 6}));
    EXPECT_TRUE(m_Points.FindRespawnPoint(std::numeric_limits<int>::max())) << "the nearest number that there is";
}

TEST_F(AIRespawnPoints, ThrowMonstersAlongTheSameArcEachTime) {
    m_Points.AddRespawnPoint(1, {});
    m_Points.AddAeroRespawnInfo(5, {.m_nEndPoint = 1, .m_fAngle = 45});
    m_Points.AddAeroRespawnInfo(6, {.m_nEndPoint = 2, .m_fAngle = 45});
    m_Points.AddAeroRespawnInfo(7, {.m_nEndPoint = 1, .m_fAngle = AeroRespawnInfo::kLevelAngle});

    const AeroRespawnInfo& jump = *m_Points.FindAeroRespawnInfo(5);
    // At 45 degrees a speed of 98 carries 98 * 98 / 9.8 = 980 far, in 980 / (98 * cos 45) = 14.142
    // seconds. The second pass would differ if a result were used as input, such as the angle,
    // which goes in as 45 degrees and comes out as 0.7854 radians.
    for (int i = 0; i < 2; ++i) {
        m_Points.ComputeAeroLaunch(5, {980, 0, 0});
        EXPECT_NEAR(jump.m_fLaunchSpeed, 98, 0.01f);
        EXPECT_NEAR(jump.m_fLaunchAngle, 0.7854f, 0.0001f);
        EXPECT_NEAR(jump.m_fFlightTime, 14.142f, 0.001f);
    }
    // Straight up can't be reached at 45 degrees, so the earlier solution stays.
    m_Points.ComputeAeroLaunch(5, {0, 980, 0});
    EXPECT_EQ(jump.m_vTarget, (LTVector{980, 0, 0})) << "nothing gets there at this angle";

    m_Points.ComputeAeroLaunch(6, {980, 0, 0});
    EXPECT_EQ(m_Points.FindAeroRespawnInfo(6)->m_fLaunchSpeed, 0) << "its landing point is missing";
    // Falling 490 at 9.8 takes 10 seconds, and 490 / 10 gives 49. The angle of this throw is in
    // degrees.
    m_Points.ComputeAeroLaunch(7, {0, -490, 0});
    EXPECT_NEAR(m_Points.FindAeroRespawnInfo(7)->m_fLaunchSpeed, 49, 0.01f);
    EXPECT_EQ(m_Points.FindAeroRespawnInfo(7)->m_fLaunchAngle, -90);
    // Nothing was added under 8, and the call has to put up with that.
    m_Points.ComputeAeroLaunch(8, {});
}

TEST_F(AIPlaces, AreMarkedForStrikesAndEffects) {
    StartLevel(R"(
AIStrikePosition
    Index  2
    Pos    1 2 3
AIWallEffectZone
    Dims   10 20 30
)");
    EXPECT_EQ(g_pAIMapObjectRegistry->FindStrikePosition(2), (LTVector{1, 2, 3}));
    g_pAIMapObjectRegistry->SendWallEffectZones();
    EXPECT_EQ(Heard({}, MSG_SC_WALL_EFFECT_ZONE).size(), 1u);
}

}  // namespace
