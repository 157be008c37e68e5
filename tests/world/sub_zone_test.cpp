/*
 * Loads levels written as text and checks which zone governs a place, what clients are told of
 * zones, and how water weakens shots. PropsAt moves one visitor about and asks the zone manager
 * for the properties that hold where he stands. Changes made by events are kept by the manager,
 * which can send them again and later drop them, and the tests count the messages to see this.
 */
#include "world/sub_zone.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "protocol/level_events.h"
#include "protocol/world_machines.h"
#include "tests/support/allocations.h"
#include "tests/world/level_fixture.h"

namespace {

struct SubZones : LevelFixture {
    CSubZoneMgr& zones = CSubZoneMgr::GetInstance();

    SubZoneProps PropsAt(const LTVector& position) {
        // The visitor is added at the first call and stays where he was last put, so a later
        // question about his acceleration concerns that place.
        if (!m_pVisitor) m_pVisitor = &Add(0, 0);
        g_pServer->SetPosition(m_pVisitor->m_hObject, position);
        SubZoneProps props;
        zones.GetObjectZoneProps(m_pVisitor->m_hObject, props);
        return props;
    }

    CCharacter* m_pVisitor = nullptr;
};

TEST_F(SubZones, GovernByTheirPriority) {
    StartLevel(R"(
CSubGravityZone
    Name           Wide
    Dims           1000 1000 1000
    Gravity        0 -100 0
    fZonePriority  5
CSubGravityZone
    Name           Equal
    Dims           100 100 100
    fZonePriority  5
CSubGravityZone
    Name           Strong
    Pos            500 0 0
    Dims           100 100 100
    Accelation     0 2 0
    fZonePriority  6
    SoundPath      Snd\Ambience\Wind\strong.wav
CSubGravityZone
    Name           Never
    Pos            5000 0 0
    Dims           100 100 100
    fZonePriority  -999
)");
    EXPECT_EQ(PropsAt({}).m_sName, "Wide") << "the first of equals";
    // Equal sets no gravity, so this value shows that the properties come from Wide and aren't
    // mixed from both zones.
    EXPECT_EQ(PropsAt({}).m_vGravity, (LTVector{0, -100, 0}));
    EXPECT_FALSE(zones.IsInAccelerationZone(m_pVisitor->m_hObject));
    EXPECT_EQ(PropsAt({500, 0, 0}).m_sName, "Strong");
    EXPECT_TRUE(zones.IsInAccelerationZone(m_pVisitor->m_hObject));
    EXPECT_EQ(CountAllocations([&] { zones.IsInAccelerationZone(m_pVisitor->m_hObject); }), 0);
    // This place is outside Wide, and a priority of -999 keeps the zone around it from governing,
    // so there is none.
    EXPECT_TRUE(PropsAt({5000, 0, 0}).m_bNoZone);
    EXPECT_FALSE(zones.HasWater());

    // Events change the priority by a float, and switch the acceleration off as if there were water.
    using Change = GAMEPROTO_SC_CHANGE_ZONE_PROPS;
    zones.ChangeZoneProps(Find("Strong"), {.m_nProperty = 22, .m_nType = Change::kFlag, .m_bValue = true}, {});
    PropsAt({500, 0, 0});
    EXPECT_FALSE(zones.IsInAccelerationZone(m_pVisitor->m_hObject));
    zones.ChangeZoneProps(Find("Strong"), {.m_nProperty = 18, .m_nType = Change::kFloat, .m_fValue = 4.5f}, {});
    // 4.5 is just below the 5 of Wide, which also covers this place.
    EXPECT_EQ(PropsAt({500, 0, 0}).m_sName, "Wide");
    zones.ChangeZoneProps(m_pVisitor->m_hObject, {}, {});
    EXPECT_EQ(Heard({}, MSG_SC_CHANGE_ZONE_PROPS).size(), 2u) << "only of zones";

    ForgetMessages();
    zones.SendChanges({});
    EXPECT_EQ(Heard({}, MSG_SC_CHANGE_ZONE_PROPS).size(), 2u) << "for newcomers, too";
    // The values from the level have to survive the changes, since priority 6 and the acceleration
    // come back here without loading it again.
    zones.ForgetChanges();
    EXPECT_EQ(PropsAt({500, 0, 0}).m_sName, "Strong") << "as the next match begins";
    EXPECT_TRUE(zones.IsInAccelerationZone(m_pVisitor->m_hObject));
}

TEST_F(SubZones, TellClientsWhatTheyDo) {
    StartLevel(R"(
CSubGravityZone
    Name                            Pool
    bWater                          1
    fMovementSpeedRate              0.5
    fJumpLandedMovePenaltyMoveRate  3
    fSoundLoop                      2.7
    FxName                          bubbles
    FxParentObject                  Pump
WorldModel
    Name                            Pump
    Pos                             1 2 3
CSubGravityZone
    Name                            Broken
    FxParentObject                  Nothing
)");
    EXPECT_TRUE(zones.HasWater());
    EXPECT_NE(m_Log.find("Broken: there is no object \"Nothing\""), std::string::npos);
    // Broken is announced as well: a missing parent is logged but doesn't stop the zone. Pool
    // finds its parent although Pump comes later in the level.
    ASSERT_EQ(GetCreated(MSG_SC_SUBGRAVITYZONE).size(), 2u);
    GAMEPROTO_SC_SUBGRAVITY_ZONE told;
    ASSERT_TRUE(told.Read(GetCreated(MSG_SC_SUBGRAVITYZONE)[0]));
    EXPECT_EQ(told.m_fRates.front(), 0.5f);
    // A rate that the level leaves out is 1, which changes nothing when multiplied.
    EXPECT_EQ(told.m_fRates[1], 1);
    EXPECT_EQ(told.m_fRates.back(), 3);
    EXPECT_TRUE(told.m_bCanMoveInAir);
    // The fraction of 2.7 is cut off, not rounded.
    EXPECT_EQ(told.m_fSoundLoop, 2);
    EXPECT_EQ(told.m_vFxPosition, (LTVector{1, 2, 3}));
}

TEST_F(SubZones, OfWaterTakeSomeOfAShotsForce) {
    engine.SetTable(kWaterDamageTable, host::ParseHostTable("into_water:f out_of_water:f\n0.5 0.25\n", "water"));
    StartLevel(R"(
CSubGravityZone
    Name    Pool
    Pos     1000 0 0
    Dims    100 100 100
    bWater  1
)");
    CCharacter& ashore = Add(0, 0);
    CCharacter& swimmer = Add(8, 1);
    g_pServer->SetPosition(ashore.m_hObject, {500, 0, 0});
    g_pServer->SetPosition(swimmer.m_hObject, {1000, 0, 0});
    ashore.UpdateCurrentZone();
    swimmer.UpdateCurrentZone();
    Hit(ashore, swimmer, 40);
    // Into the water half of the force is left: 40 * 0.5 = 20 off 100. Out of it a quarter is
    // left, 40 * 0.25 = 10, which gives the 90 below.
    EXPECT_EQ(swimmer.m_nHealth, 80);
    Hit(swimmer, ashore, 40);
    EXPECT_EQ(ashore.m_nHealth, 90);
    g_pServer->SetPosition(swimmer.m_hObject, {500, 0, 0});
    // UpdateCurrentZone isn't called after this move, so the hit has to notice by itself that he
    // is ashore. The full 40 then leaves 50 of 90.
    Hit(swimmer, ashore, 40);
    EXPECT_EQ(ashore.m_nHealth, 50) << "he has just come out";
}

}  // namespace
